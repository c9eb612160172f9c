/*
 * Moves the town's effects on by one frame. moveEffect() goes through the pools in turn: effects
 * that play in place, those that fly over the screen, rising texts and drifting clouds. Except for
 * the clouds, a visible sprite marks an effect as running, and hiding it ends the effect. Flights
 * look up their goal through Targets, and their arrival sets off what was waiting for it, such as
 * the coin counter or the storage count.
 */
#include "engine/actions.h"
#include "engine/platform.h"
#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/effect_records.h"
#include "records/lessons.h"
#include "records/session.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "town/effect_pool.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>

// The town's effects, a frame on.

namespace {

constexpr int kSoundFrame = 6;
constexpr int kTurn = 10; // degrees a frame

// A homing flight: rises first, then turns to its target and gets faster.
constexpr int kRisingFrames = 40, kFadeWay = 150, kTrailPace = 6;
constexpr float kAtCounter = 4, kAtBuilding = 64;
constexpr int kCoinsRunUpFrom = 50; // of coin_pending_step

// An easing flight: a fifth of the way with each frame.
constexpr int kEasingFrames = 14, kEasingFadeWay = 64;

// rise() hides an effect once its frame passes this number, so 59 means that the 60th call ends
// it.
constexpr int kTextFrames = 59, kStaminaFrames = 49;

// Of the picture and the four texts; the dark texts stand a little lower.
using Places = std::array<engine::Vec2, 5>;
constexpr Places kTextPlaces{{{-50, 0}, {16, -16}, {14, -14}, {6, -36}, {5, -35}}};
constexpr Places kEventProductPlaces{{{-35, 18}, {35, -14}, {34, -12}, {6, -44}, {5, -43}}};
constexpr Places kStaminaPlaces{{{-50, 0}, {1, -41}, {-1, -39}, {-9, -61}, {-10, -60}}};

constexpr float kCloudRight = 1800, kCloudTop = 1400;
constexpr float kCloudRaise = 10;

// A missing node or one without a parent gives the point (0, 0), so callers needn't check.
engine::Vec2 whereOnScreen(const engine::Node* node)
{
    return node && node->parent() ? node->parent()->toStage(node->position()) : engine::Vec2{};
}

engine::Vec2 middleOf(const Build_Object* object)
{
    return object ? screenPointOf({object->grid_x + 1, object->grid_y + 1}) : engine::Vec2{};
}

// Returns null if nothing fits; the object still belongs to build_objects.
template <class Test> Build_Object* firstObject(Test test)
{
    const auto found =
        std::find_if(build_objects.begin(), build_objects.end(), [&](const auto& o) { return test(*o); });
    return found == build_objects.end() ? nullptr : found->get();
}

Build_Object* eventObject()
{
    return firstObject([](const Build_Object& o) { return o.object_id == mynetdata->event_object; });
}

// Where the flights of this frame go: each target is looked for once.
class Targets
{
public:
    // Keeps a reference to the town and caches places, so it is made anew each frame; held longer,
    // it would miss a moved camera or an opened menu.
    explicit Targets(const gameScene& town) : m_town(town) {}
    engine::Vec2 operator[](int mode)
    {
        // A mode without a slot gives (0, 0) instead of reaching past the array.
        if (mode < 0 || mode >= int(m_places.size())) {
            return {};
        }
        auto& place = m_places[std::size_t(mode)];
        // An optional, so that a target that wasn't found is remembered as well and not searched
        // for again in this frame.
        if (!place) {
            place = find(mode);
        }
        return *place;
    }

private:
    engine::Vec2 find(int mode) const
    {
        switch (mode) {
        case FLIGHT_TO_COINS:
            return whereOnScreen(m_town.widgets->Text_Coin);
        case FLIGHT_TO_CRYSTALS:
            return whereOnScreen(m_town.widgets->Text_Clystal);
        case FLIGHT_TO_STORAGE:
            // With the menu closed the flight goes to the button that opens it.
            return whereOnScreen(m_town.menuOpen ? m_town.widgets->Button_Strage
                                                 : m_town.widgets->Button_Menu);
        case FLIGHT_TO_MENU:
            return whereOnScreen(m_town.widgets->Button_Menu);
        case FLIGHT_TO_EVENT_OBJECT:
            return middleOf(eventObject());
        case FLIGHT_TO_CITYHALL:
            return middleOf(firstObject([](const Build_Object& o) {
                return searchImageBuildCategory(o.object_id) == SUBCATEGORY_CITYHALL;
            }));
        }
        return {};
    }
    const gameScene& m_town;
    // Sized by FLIGHT_TO_CITYHALL, so a target mode numbered above it would need a larger array.
    std::array<std::optional<engine::Vec2>, FLIGHT_TO_CITYHALL + 1> m_places;
};

// One more frame of its picture; false when it is over.
bool play(effect_Object& effect)
{
    effect.updateAnimetion();
    ++effect.frame;
    // Checked after counting up: a life of 15 shows frames 0 to 14. A life of -1 runs until
    // something else hides the sprite.
    return effect.life == -1 || effect.frame < effect.life;
}

void playAll(const OwnedList<effect_Object>& pool)
{
    for (const auto& effect : pool) {
        if (effect->sprite->visible() && !play(*effect)) {
            effect->end_mark = -1;
            effect->sprite->setVisible(false);
        }
    }
}

// The counter may run up now.
void coinArrives(gameScene& town, effect_Object& coin, engine::Vec2 counter)
{
    mynetdata->coin_pending_step = mynetdata->coin_pending > 0 ? kCoinsRunUpFrom : 0;
    coin.carried_amount = 0;
    town.setEffectSingleShine(EFFECT_COIN_SHINE, int(counter.x), int(counter.y), -10, 10);
}

// Squeezes and stretches the sprite and ends at scale 1. If the event object isn't in the town,
// nothing happens.
void eventObjectBounces()
{
    if (const Build_Object* object = eventObject()) {
        object->sprite->run(engine::easeBounceOut(
            engine::sequence({engine::scaleTo(0.1f, 0.9f, 1.3f), engine::scaleTo(0.1f, 0.7f, 1.5f),
                              engine::scaleTo(0.55f, 1)})));
    }
}

void flyHome(gameScene& town, effect_Object& effect, engine::Vec2 target)
{
    const int frame = ++effect.frame;
    const engine::Vec2 way = target - engine::Vec2{float(effect.x), float(effect.y)};
    const float distance = std::hypot(way.x, way.y);
    // Fades over the last 150 pixels: at a distance of 75 the opacity is 127.
    const int opacity = distance < kFadeWay ? int(distance * 255 / kFadeWay) : 255;
    effect.sprite->setOpacity(opacity);
    // Leaves a trail at frames 1, 7, 13 and so on, as faint as the effect itself is by then.
    if (frame % kTrailPace == 1) {
        startTrail(effect, opacity);
    }

    // The way shortened to length 1; at distance 0 it stays zero, which avoids a division by zero.
    engine::Vec2 heading = distance > 0 ? way * (1 / distance) : engine::Vec2{};
    if (frame < kRisingFrames) {
        const float turned = float(frame) / kRisingFrames;
        // Blends from straight up to straight at the target: at frame 10 a quarter of the heading
        // is towards the target and three quarters are up.
        heading = heading * turned + engine::Vec2{0, 1 - turned};
    }
    // Gains a pixel of speed every two frames, 30 at frame 60, but never goes further than the
    // distance left, so it can't shoot past the target.
    const float step = float(std::min(frame / 2, int(distance)));
    effect.x = int(float(effect.x) + step * heading.x);
    effect.y = int(float(effect.y) + step * heading.y);
    effect.sprite->setPosition(float(effect.x), float(effect.y));
    effect.sprite->setRotation(float(frame * kTurn));
    effect.sprite->setScale(effect.flight_mode == FLIGHT_TO_CITYHALL ? 0.5f : 1.0f);

    // distance was measured before this step, so an effect that reaches its target now is ended a
    // frame later.
    if (distance >= (effect.flight_mode == FLIGHT_TO_COINS ? kAtCounter : kAtBuilding)) {
        return;
    }
    effect.sprite->setVisible(false);
    if (effect.flight_mode == FLIGHT_TO_COINS) {
        coinArrives(town, effect, target);
    } else if (effect.flight_mode == FLIGHT_TO_EVENT_OBJECT) {
        eventObjectBounces();
    }
}

// Moves a fifth of the remaining way each frame and stops after a fixed number of frames, wherever
// it is by then.
void easeTo(gameScene& town, effect_Object& effect, engine::Vec2 target)
{
    const int frame = ++effect.frame;
    const float distance = std::hypot(target.x - float(effect.x), target.y - float(effect.y));
    int opacity = 255;
    if (distance < kEasingFadeWay) {
        opacity = int(distance * 255 / kEasingFadeWay);
    } else if (frame % 2 == 1) {
        startTrail(effect, opacity);
    }
    // Whole numbers: from 100 pixels away the steps are 20, then 16, and below 5 pixels they are
    // 0. The effect may stop short of its target, which is why frames and not distance end the
    // flight.
    effect.x += (int(target.x) - effect.x) / 5;
    effect.y += (int(target.y) - effect.y) / 5;
    effect.sprite->setPosition(float(effect.x), float(effect.y));
    effect.sprite->setRotation(float(frame * kTurn));
    effect.sprite->setScale(2);
    effect.sprite->setOpacity(opacity);
    if (frame > kEasingFrames) {
        effect.sprite->setVisible(false);
        // The item counts as stored on arrival. auto_itemget() in drops.cpp counts it itself if no
        // flight could start.
        if (effect.flight_mode == FLIGHT_TO_STORAGE) {
            town.storage_count_change(1);
        }
    }
}

void moveOverScreen(gameScene& town, effect_Object& effect, Targets& targets)
{
    // Tested before the frame is counted up, so the sound comes once. Trails are silent, since a
    // flight leaves many of them.
    if (effect.type != EFFECT_TRAIL && effect.frame == kSoundFrame) {
        playSound(effect.type == EFFECT_STAMINA_SHINE ? SE_RISE : SE_EFFECT);
    }
    switch (effect.flight_mode) {
    case FLIGHT_TO_COINS:
        // Coins change their picture in flight. This must come before flyHome(), whose rotation
        // and scale it would otherwise overwrite.
        effect.updateAnimetion();
        [[fallthrough]];
    case FLIGHT_TO_EVENT_OBJECT:
    case FLIGHT_TO_CITYHALL:
        flyHome(town, effect, targets[effect.flight_mode]);
        break;
    default:
        // Modes below FLIGHT_NONE that have no case above ease to their target; the rest stay in
        // place and play until their life is over.
        if (effect.flight_mode < FLIGHT_NONE) {
            easeTo(town, effect, targets[effect.flight_mode]);
        } else if (!play(effect)) {
            effect.sprite->setVisible(false);
        }
    }
}

void flyOverScreen(gameScene& town)
{
    Targets targets(town);
    for (const auto& effect : effect_Objects_s) {
        if (!effect->sprite->visible()) {
            continue;
        }
        // A delay of 3 holds the effect for three frames and lets it move in the fourth. The count
        // then goes on below 0, which changes nothing.
        if (effect->delay < 1) {
            moveOverScreen(town, *effect, targets);
        }
        --effect->delay;
    }
}

// A picture and its texts rise by a pixel; false when their time is over.
bool rise(effect_Object& effect, const Places& places, int frames)
{
    effect.updateAnimetion();
    ++effect.frame;
    ++effect.y;
    const engine::Vec2 point = engine::Vec2{float(effect.x), float(effect.y)} + kFieldOffset;
    effect.sprite->setPosition(point + places[0]);
    for (std::size_t i = 0; i < effect.labels.size(); ++i) {
        // The first place belongs to the picture, so text i takes place i + 1.
        effect.labels[i]->setPosition(point + places[i + 1]);
    }
    if (effect.frame <= frames) {
        return true;
    }
    hideEffect(effect);
    return false;
}

void risePointTexts(gameScene& town)
{
    for (const auto& effect : effect_Objects_c) {
        const Places& places = effect->type == EFFECT_EVENT_PRODUCT ? kEventProductPlaces : kTextPlaces;
        if (effect->sprite->visible() && !rise(*effect, places, kTextFrames)) {
            // Reports each text or event product that has finished rising; the argument is true
            // just for a plain text that ends while the lesson waits for a coin.
            town.tutorial_check(lesson().waits == FOR_COIN && effect->type == EFFECT_TEXT);
        }
    }
}

void riseStaminaTexts()
{
    for (const auto& effect : effect_Objects_stamina_recover) {
        if (effect->sprite->visible()) {
            // The result isn't needed, as rise() has hidden the effect itself.
            rise(*effect, kStaminaPlaces, kStaminaFrames);
        }
    }
}

void driftClouds()
{
    for (const auto& cloud : effect_Objects_croud) {
        cloud->x += cloud->vx / 10;
        cloud->y += cloud->vy / 10;
        cloud->sprite->setPosition(engine::Vec2{cloud->x, cloud->y + kCloudRaise} + kFieldOffset);
        // Only the right and upper edges are tested, so this relies on clouds that drift right or
        // up.
        if (cloud->x < kCloudRight && cloud->y < kCloudTop) {
            continue;
        }
        if (engine::randomBelow(2) == 1) { // comes back from below, else from the left
            cloud->x = float(engine::randomBelow(3000) - 1800);
            cloud->y = float(engine::randomBelow(200) - 1400);
        } else {
            cloud->x = float(-1800 - engine::randomBelow(200));
            cloud->y = float(engine::randomBelow(2000) - 1000);
        }
    }
}

} // namespace

// To be called once a frame: frames, delays and steps all count calls, so a second call would
// double the speed of everything here.
void gameScene::moveEffect()
{
    playAll(effect_Objects);
    playAll(effect_Objects2);
    flyOverScreen(*this);
    risePointTexts(*this);
    riseStaminaTexts();
    driftClouds();
}
