// How a character is put together: its looks, and the parts its animations move.
#pragma once

#include "people.h"

#include <span>

namespace art {

enum class Hair { crop, longHair, bun, curls, bald, tail, none };
enum class Hat {
    none,
    cap,
    straw,
    chef,
    helmet,
    beret,
    nurse,
    band,
    horns,
    bicorne,
    topHat,
    hood,
    leaf,
    foxMask
};
enum Wear { kSkirt = 1, kApron = 2, kBeard = 4, kGlasses = 8, kBag = 16, kSly = 32, kWings = 64, kTie = 128 };
enum class Face { plain, talking, asleep, surprised };

struct Person
{
    int id;
    Hair hair;
    uint32_t hairColour;
    Hat hat;
    uint32_t hatColour;
    uint32_t top;
    uint32_t bottom;
    int wear;
    const char* prop = nullptr; // carried in the near hand
    uint32_t skin = 0xffdcb8;
};

// What is no person: one picture that bobs along.
struct Thing
{
    int id;
    const char* kind;
    double height; // above the ground
};

std::span<const Person> allPersons();
std::span<const Thing> allThings();
Person personOf(int id);

// Cells of a character's picture, in its own units; the origin is where the part hangs.
struct Cell
{
    double x, y, w, h, originX, originY;
};
constexpr Cell kHead{0, 0, 52, 64, 26, 54};
constexpr Cell kHeadBack{52, 0, 52, 64, 26, 54};
constexpr Cell kBody{0, 64, 54, 36, 24, 32};
constexpr Cell kBodyBack{54, 64, 54, 36, 27, 32};
constexpr Cell kArm{108, 64, 12, 24, 6, 4};
constexpr Cell kLeg{120, 64, 16, 22, 8, 3};
constexpr Cell kPropArm{136, 64, 26, 34, 10, 4};
constexpr Cell kFaces[] = {
    kHead, {104, 0, 52, 64, 26, 54}, {156, 0, 52, 64, 26, 54}, {208, 0, 52, 64, 26, 54}};
constexpr int kSheetWidth = 162;
constexpr int kGuideSheetWidth = 260;
constexpr int kSheetHeight = 100;

// All parts of a person in their cells; the guide has faces of its own besides.
void drawSheet(Canvas& canvas, const Person& person, double scale, bool guide);
void drawThing(Canvas& canvas, std::string_view kind);

} // namespace art
