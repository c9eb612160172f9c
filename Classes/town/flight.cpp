/*
 * Moves people in a straight line to a cell, one step a call. flyTo sets the velocity once, and
 * fly then uses it on each call until it reports arrival, so flyTo has to come first. Positions
 * are whole pixels; the fractions are carried in the person.
 */
#include "town/flight.h"

#include "engine/node.h"
#include "records/effect_records.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "town/citizens.h"
#include "town/effect_pool.h"

#include <cmath>
#include <cstdlib>

namespace {

constexpr int kTrailFrames = 10;

void leaveTrail(gameScene& town, const People_Object& person)
{
    // The countdown belongs to the town, so all who fly share it. After a mark ten calls pass
    // without one.
    if (town.trail_countdown-- > 0) {
        return;
    }
    town.trail_countdown = kTrailFrames;
    startEffect(effect_Objects, EFFECT_TRAIL, person.screen_x, person.screen_y);
}

// Keeps the fraction for the next call: a velocity of 2.5 gives 2, then 3, so rounding doesn't
// bend the path.
int takeWhole(double& carried, double velocity)
{
    carried += velocity;
    const int whole = int(carried);
    carried -= whole;
    return whole;
}

} // namespace

void flyTo(People_Object& person, Cell target, int speed)
{
    const engine::Vec2 goal = fieldPointOf(target);
    const int dx = int(goal.x) - person.screen_x, dy = int(goal.y) - person.screen_y;
    const int across = std::abs(dx) / speed, up = std::abs(dy) / speed;
    person.direction = dx > 0 ? (dy > 0 ? 1 : 2) : (dy > 0 ? 0 : 3);
    person.velocity_x = person.velocity_y = person.carry_x = person.carry_y = 0;
    // The longer way runs at full speed and the other in proportion. With dx 300, dy 100 and speed
    // 30, across is 10, and the velocity is 30 and 10. Neither branch can divide by 0.
    if (across > up) {
        person.velocity_x = dx < 0 ? -speed : speed;
        person.velocity_y = double(dy) / across;
    } else if (up > 0) {
        person.velocity_x = double(dx) / up;
        person.velocity_y = dy < 0 ? -speed : speed;
    } else { // less than a step away
        person.velocity_x = dx;
        person.velocity_y = dy;
    }
    person.setSprAnimation(person.anim_counter / 2 % 4, person.direction);
}

bool fly(gameScene& town, People_Object& person, Cell target)
{
    const double step = std::hypot(person.velocity_x, person.velocity_y);
    const engine::Vec2 goal = fieldPointOf(target);
    const auto left = [&] {
        return std::hypot(goal.x - float(person.screen_x), goal.y - float(person.screen_y));
    };
    const double before = left();
    person.screen_x += takeWhole(person.carry_x, person.velocity_x);
    person.screen_y += takeWhole(person.carry_y, person.velocity_y);
    person.standWhereItIs();
    leaveTrail(town, person);
    return left() <= step * 1.5 || left() >= before; // past it, when the building was moved meanwhile
}

void vanish(gameScene& town, std::size_t index)
{
    const People_Object& person = *people_objects[index];
    const engine::Vec2 place =
        town.fieldLayer->toStage(engine::Vec2{float(person.screen_x), float(person.screen_y)} + kFieldOffset);
    // The place must be read before removeCitizen, after which person is no longer valid.
    town.setEffectSingleShine(EFFECT_VANISHED, int(place.x), int(place.y), 0, 0);
    removeCitizen(index);
}
