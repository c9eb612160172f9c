/*
 * Starts the town's short effects: pictures on buildings, rising texts and things that fly over
 * the screen. What stands in the field is placed in field coordinates, flights in screen
 * coordinates, which is why some methods take both a cell and a screen point. Texts that must not
 * cover each other go through startText and share effect_Objects_c. The methods that return an int
 * give a place in a pool, or -1 when nothing was started.
 */
#include "engine/sprite.h"
#include "engine/text.h"
#include "records/actions.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/effect_records.h"
#include "records/player_records.h"
#include "records/text.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "town/effect_pool.h"

#include <algorithm>

// Starting the short effects of the town. What finds its pool used up is left out.

namespace {

constexpr int kLowered = -60; // pictures that stand on the ground
constexpr int kTextLeft = 8, kTextHeight = 22;
constexpr float kPicturedHeight = 80; // of a text with its picture above
constexpr int kCoinsLife = 21;
constexpr int kCoinsApart = 2; // frames
constexpr int kProductRaise = 36;
constexpr engine::Color kBonus{255, 99, 0}, kPoints{0, 255, 255}, kManyPoints{255, 255, 128};

// How far above its cell an effect stands on an object of that many tiles.
int raiseFor(int type, int size)
{
    constexpr int high = kTileHeight, half = kTileHeight / 2;
    switch (type) {
    case EFFECT_PUT:
        return (2 - size) * high;
    case EFFECT_TAKEN_BACK:
        return (2 - size) * high + (size - 1) * half;
    case EFFECT_SOLD:
    case EFFECT_SOLD_FOR_POINTS:
        return size == 1 ? high : (size - 1) * half;
    case EFFECT_RECOLORED:
        return (size - 1) * half;
    }
    return 0;
}

// Moves y on in steps of kTextHeight until no fresh text is too close, then starts there. With one
// at y 100 and scale 1, a new text for 100 goes to 122, as a distance of 22 is no longer below the
// height. Beside a pictured one, which needs 80, it takes four steps, to 188. The loop ends
// because y only grows and the pool is finite.
effect_Object* startText(int type, int x, int y, const std::string& text, engine::Color color, float scale)
{
    // One that starts there at the same moment would hide it.
    const auto inTheWay = [&](const auto& other) {
        const float height = other->type == EFFECT_EVENT_PRODUCT
                                 ? kPicturedHeight
                                 : kTextHeight * std::max(other->labels[0]->scaleY(), 1.0f);
        // Frame 1 is what take sets, so just those that have not moved on yet count. Scales below
        // 1 still claim the full kTextHeight.
        return other->sprite->visible() && other->frame == 1 && std::abs(other->x - x) <= kTextLeft &&
               float(std::abs(other->y - y)) < height;
    };
    while (std::ranges::any_of(effect_Objects_c, inTheWay)) {
        y += kTextHeight;
    }
    effect_Object* effect = startEffect(effect_Objects_c, type, x, y);
    if (effect) {
        setEffectTexts(*effect, {text, color}, {}, scale);
    }
    return effect;
}

} // namespace

// A row of action_data with positive points comes first. Without one, an id of -2 or less carries
// the points itself: -5 gives 5, while -1 gives 0.
int cityhallPointsOf(int action_id)
{
    const auto action = std::find_if(action_data.begin(), action_data.end(), [&](const auto& row) {
        return row->action_id == action_id && row->cityhall_point > 0;
    });
    if (action != action_data.end()) {
        return (*action)->cityhall_point;
    }
    return action_id <= -2 ? -action_id : 0;
}

int pointsOfBuilding(int object_id)
{
    return isDecor(object_id) ? 0 : cityhallPointsOf(ACTION_BUILD);
}

// Drawn twice: the second one makes it brighter.
int gameScene::setEffectSingle(int type, int gx, int gy, int dx, int dy, int size)
{
    const engine::Vec2 point = fieldPointOf({gx, gy});
    const engine::Vec2 shift{float(dx), float(dy + kLowered)};
    int taken = -1;
    for (auto* pool : {&effect_Objects, &effect_Objects2}) {
        // The raise goes into the effect's own y, whereas dx, dy and kLowered shift just the
        // picture.
        const effect_Object* effect = startEffect(
            *pool, type, int(point.x), int(point.y) + raiseFor(type, size), kEffectLife, shift, size);
        // The place in the second pool wins; that of the first is kept when the second has nothing
        // free.
        taken = effect ? placeInPool(*pool, effect) : taken;
    }
    return taken;
}

int gameScene::setEffectSingleShine(int type, int x, int y, int dx, int dy)
{
    // The type doubles as the flight mode, so the two enums must agree: EFFECT_CITYHALL_FLIGHT and
    // FLIGHT_TO_CITYHALL are both 6, EFFECT_EVENT_FLIGHT and FLIGHT_TO_EVENT_OBJECT both 4. Shines
    // have types above FLIGHT_NONE and therefore stay.
    effect_Object* effect = startFlight(type, type, {float(x), float(y)});
    if (effect) {
        effect->sprite->setPosition(float(x + dx), float(y + dy));
    }
    return placeInPool(effect_Objects_s, effect);
}

// A harvest: coins spring up, the amount rises, and some coins fly to the counter.
void gameScene::setEffect(int type, int x, int y, int dx, int dy, int target_x, int target_y, int amount,
                          int rate)
{
    const engine::Vec2 shift{float(dx), float(dy)};
    startEffect(effect_Objects, type, x, y, type == EFFECT_COINS ? kCoinsLife : kEffectLife, shift);
    startText(EFFECT_TEXT, x - kTextLeft, y, "+" + formatNumber(amount), engine::kWhite, 1);

    // A rate of 0 gives 2 coins, 25 gives 2 + 3 = 5.
    const int coins = rate == 0 ? 2 : rate / 10 + 3;
    int carried = amount;
    for (int i = 0; i < coins; ++i) {
        if (effect_Object* coin =
                startFlight(EFFECT_FLYING_COIN, FLIGHT_TO_COINS, {float(target_x), float(target_y)})) {
            coin->delay = kCoinsApart * i;
            // The first coin that gets an effect carries the whole amount and the exchange leaves
            // 0 for the rest, so the amount is not counted once per coin.
            coin->carried_amount = std::exchange(carried, 0);
        }
    }
}

int gameScene::setEffectProduct(int x, int y, int product_id, int volume, int bonus, bool raised)
{
    if (volume <= 0) {
        return -1;
    }
    // The bonus is part of the number and also changes its colour: volume 3 with bonus 2 shows 5
    // in kBonus. A bonus without volume shows nothing, as the check above looks at volume alone.
    effect_Object* effect =
        startText(EFFECT_PRODUCT_TEXT, x, raised ? y + kProductRaise : y, "+" + to_stringEX(volume + bonus),
                  bonus > 0 ? kBonus : engine::kWhite, 1);
    if (effect) {
        effect->image_id = product_id;
        // startEffect has already set the picture, but before image_id was known, so it has to be
        // done again.
        effect->updateAnimetion();
    }
    return placeInPool(effect_Objects_c, effect);
}

int gameScene::setEffectEventPoint(int x, int y, int points, bool highlight)
{
    if (points == 0) {
        return -1;
    }
    return placeInPool(effect_Objects_c,
                       startText(EFFECT_TEXT, x - kTextLeft, y, "POINT+" + formatNumber(points),
                                 highlight ? kManyPoints : kPoints, 0.8f));
}

void gameScene::setEffectCentralPoint(int gx, int gy, int x, int y, int action_id)
{
    const int points = cityhallPointsOf(action_id);
    if (points == 0) {
        return;
    }
    const engine::Vec2 point = fieldPointOf({gx, gy});
    // The flight to the city hall starts only together with the text; with no free text effect
    // both are left out.
    if (startText(EFFECT_CITYHALL_TEXT, int(point.x), int(point.y), "+" + formatNumber(points),
                  engine::kWhite, 1)) {
        setEffectSingleShine(EFFECT_CITYHALL_FLIGHT, x, y, 0, 0);
    }
}

// Passes the building's cell for the text and derives the screen point from the same cell for the
// flight.
void showPoints(gameScene& town, const Build_Object_Dummy& building, int action)
{
    const engine::Vec2 place = screenPointOf({building.grid_x, building.grid_y});
    town.setEffectCentralPoint(building.grid_x, building.grid_y, int(place.x), int(place.y), action);
}

// Type -1 matches every effect of this pool. Hiding also frees them, so a place returned earlier
// may soon belong to another text.
void gameScene::SetVisibleEffectObject_C(bool, int type)
{
    for (const auto& effect : effect_Objects_c) {
        if (type == -1 || effect->type == type) {
            hideEffect(*effect);
        }
    }
}
