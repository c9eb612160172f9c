// The pictures that other players have chosen: a citizen's head on a coloured card.

#include "characters.h"

namespace art {

namespace {

constexpr int kPlayers = 120; // as many as the server has other players
constexpr int kSide = 96;
constexpr double kCorner = 15; // that of the name card when the picture stands on it
constexpr int kFirstInvented = 501;

// Everybody who lives in a town, but neither the guide nor a villain; then such as could live there.
std::vector<int> models()
{
    std::vector<int> ids;
    for (const Person& person : allPersons()) {
        if (person.id > 1 && person.id < 10000 && (person.wear & kSly) == 0) {
            ids.push_back(person.id);
        }
    }
    for (int id = kFirstInvented; ids.size() < kPlayers; ++id) {
        if (personOf(id).hair != Hair::bald || id % 4 == 0) {
            ids.push_back(id);
        }
    }
    return ids;
}

void addCard(Plan& plan, const std::string& name, int id, const Colour& wall)
{
    plan.picture(name, kSide, kSide, [id, wall](Canvas& c) {
        c.boxPath(0, 0, kSide, kSide, kCorner);
        cairo_clip(c.cairo());
        c.boxPath(0, 0, kSide, kSide, 0);
        c.fillDown(0, kSide, wall, wall.light(0.55));
        figure(c, id, 49, 151, 1.85);
    });
}

} // namespace

void addFaces(Plan& plan)
{
    const Colour walls[] = {0x9fd8f5, 0xffd48a, 0xbfe39a, 0xf9b4c8, 0xd5c2f0, 0xffe88f, 0xa8e5d6};
    const std::vector<int> ids = models();
    for (int i = 0; i < kPlayers; ++i) {
        // Neighbours in the lists are no relatives: the models come in steps.
        addCard(plan, "players/" + std::to_string(i + 1), ids[i * 7 % kPlayers], walls[i % std::size(walls)]);
    }
    // Until a picture has come, and for those who have none.
    plan.picture("res/profile/face_0", kSide, kSide, [](Canvas& c) {
        c.boxPath(0, 0, kSide, kSide, kCorner);
        cairo_clip(c.cairo());
        c.boxPath(0, 0, kSide, kSide, 0);
        c.fill(0xdde6ee);
        const Colour shade = 0xb4c3d1;
        c.ovalPath(48, 42, 20, 22);
        c.fill(shade);
        c.ovalPath(48, 102, 38, 34);
        c.fill(shade);
    });
}

} // namespace art
