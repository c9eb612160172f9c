/*
 * Gives a citizen its animated figure and chooses the motion to play. The constructor loads the
 * character's data, starts a first motion and sets the node on its tile; later changes go through
 * setSprAnimation, which builds a motion name from kind, direction and state. State has to be set
 * before that call, as walkOn does.
 */
#include "engine/animation.h"
#include "records/build_object.h"
#include "records/people_object.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr float kScale = 0.85f;
constexpr float kRaise = 10; // from the lower corner of the tile
constexpr int kFirstDirection = 2;

// Higher states share the last column. A new kind needs a row in both tables below.
constexpr int kStates = 19;
constexpr const char* W = "wait";
constexpr const char* G = "walk";
constexpr const char* R = "reaction";
// By kind and state.
constexpr const char* kMotions[3][kStates] = {
    {W, W, G, G, R, W, W, W, W, G, G, R, G, W, W, G, W, W, G},
    {W, W, G, G, W, W, W, W, W, G, G, R, G, W, W, G, W, W, G},
    {G, G, G, G, G, G, G, G, G, G, G, G, G, W, W, G, W, W, G},
};
// By kind and direction. Walkers are only drawn from the front.
constexpr const char* kFolders[3][4] = {
    {"dl/", "dr/", "dr/", "dl/"},
    {"ul/", "ur/", "dr/", "dl/"},
    {"ul/", "ur/", "dl/", "dr/"},
};

constexpr int kHurried[] = {26, 27, 10011, 10012, 10013, 10014, 10015};

} // namespace

int People_Object::idCnt = 0;

// Cell (5, 3) lies (5 - 3) / 2 = 1 tile width across and (5 + 3) / 2 = 4 tile heights up.
People_Object::People_Object(int x, int y, PeopleKind kind, int charaId)
    : id(idCnt++), chara_id(charaId), kind(kind), screen_x((x - y) * kTileWidth / 2),
      screen_y((x + y) * kTileHeight / 2), grid_x(x), grid_y(y)
{
    player = ss::Player::create();
    ss::ResourceManager::getInstance()->addData("res/human_ss5/chara_" + to_stringEX_(charaId) + ".ssbp");
    player->setScale(kind == PEOPLE_VISITOR ? 1.0f : kScale);
    setSprAnimation(0, kFirstDirection);
    node = engine::make<engine::Node>();
    standWhereItIs();
}

void People_Object::standWhereItIs()
{
    node->setPosition(engine::Vec2{float(screen_x), float(screen_y) + kRaise} + kFieldOffset);
}

std::string People_Object::to_stringEX_(int value)
{
    return std::to_string(value);
}

// The first parameter is ignored. Kind 0 with direction 2 and state 0 plays "motion_dr/wait", or
// "motion2_dr/wait" for kGuide. Directions outside 0 to 3 are clamped to the nearest.
void People_Object::setSprAnimation(int, int direction)
{
    std::string motion = chara_id == kGuide ? "motion2_" : "motion_";
    motion += kFolders[kind][std::clamp(direction, 0, 3)];
    motion += kMotions[kind][std::min(int{state}, kStates - 1)];
    player->setData("chara_" + to_stringEX_(chara_id));
    player->play(motion);
    if (std::find(std::begin(kHurried), std::end(kHurried), chara_id) != std::end(kHurried)) {
        // Repeated at every change of motion, so a speed given to these characters earlier doesn't
        // last.
        speed = 0;
    }
}

void People_Object::walkOn()
{
    state = PEOPLE_WALK;
    anim_counter = 0;
    setSprAnimation(0, direction);
}
