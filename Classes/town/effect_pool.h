#pragma once

#include "engine/geometry.h"
#include "records/effect_records.h"
#include "records/owned.h"

#include <string>

class gameScene;
struct Build_Object_Dummy;

// Taking effects out of their pools. Null when all are in use: then there is simply none.

inline constexpr int kEffectLife = 15; // frames

// The types that the code asks for; effect_looks.cpp has them all.
enum EffectType : int {
    EFFECT_PRODUCT_COINS = 0,
    EFFECT_DROP_FLIGHT = 2,
    EFFECT_EVENT_FLIGHT = 4,
    EFFECT_VANISHED = 5,
    EFFECT_CITYHALL_FLIGHT = 6,
    EFFECT_TEXT = 10, // nothing but its texts
    EFFECT_PUT = 11,
    EFFECT_TAKEN_BACK = 12,
    EFFECT_SOLD = 13,
    EFFECT_SOLD_FOR_POINTS = 14,
    EFFECT_UPGRADED = 15,
    EFFECT_RECOLORED = 16,
    EFFECT_REPAIRED = 17,
    EFFECT_BONUS_COINS = 18,
    EFFECT_DROP_TAKEN = 20,
    EFFECT_CLEANED = 22,
    EFFECT_STAMINA_SHINE = 23,
    EFFECT_CRYSTAL_SHINE = 24,
    EFFECT_COINS = 28,
    EFFECT_FLYING_COIN = 29,
    EFFECT_EVENT_PRODUCT = 30,
    EFFECT_TRAIL = 31,
    EFFECT_COIN_SHINE = 33,
    EFFECT_CITYHALL_TEXT = 34,
    EFFECT_HEART = 35,
    EFFECT_PRODUCT_TEXT = 36,
};

// Where an effect over the screen goes.
enum FlightMode : int {
    FLIGHT_TO_COINS = 0,
    FLIGHT_TO_CRYSTALS = 1,
    FLIGHT_TO_STORAGE = 2,
    FLIGHT_TO_EVENT_OBJECT = 4,
    FLIGHT_TO_MENU = 5,
    FLIGHT_TO_CITYHALL = 6,
    FLIGHT_NONE = 10, // and above: it stays
};

// At a point of the field, relative to cell (0, 0); the shift is that of the picture alone.
effect_Object* startEffect(OwnedList<effect_Object>& pool, int type, int x, int y, int life = kEffectLife,
                           engine::Vec2 shift = {}, int size = 1);
// From a point of the screen to where effects of that flight mode go.
effect_Object* startFlight(int type, int flight_mode, engine::Vec2 from);
// The glitter behind what flies over the screen.
effect_Object* startTrail(const effect_Object& flying, int opacity);

int placeInPool(const OwnedList<effect_Object>& pool, const effect_Object* effect); // -1 none

// What a deed at the building brings the city hall; `action` as in setEffectCentralPoint.
void showPoints(gameScene& town, const Build_Object_Dummy& building, int action);

// A text that rises with an effect, with a dark one behind it for contrast.
struct EffectText
{
    std::string text; // empty hides it
    engine::Color color = engine::kWhite;
};
void setEffectTexts(effect_Object& effect, const EffectText& large, const EffectText& small, float scale);
void hideEffect(effect_Object& effect);

int cityhallPointsOf(int action_id); // contribution points that an action earns; 0 none
int pointsOfBuilding(int object_id); // that its building earns
