#pragma once

#include "engine/object.h"
#include "records/owned.h"

#include <array>
#include <cstdint>
#include <map>

// What flies, shines and drops over the town.

namespace engine {
class Sprite;
class Text;
} // namespace engine

// A pooled animation; free while its sprite is hidden.
struct effect_Object
{
    effect_Object(int type, int x, int y);
    ~effect_Object();
    effect_Object(const effect_Object&) = delete;
    effect_Object& operator=(const effect_Object&) = delete;

    void updateAnimetion();

    int end_mark = -1;
    int x, y;
    int type; // 0 to 36
    int frame = 1;
    int life = 15;        // last frame; -1 endless
    int flight_mode = 0;  // target of a flight over the screen
    int delay = 0;        // frames before it starts
    int scale_factor = 1; // types 11 to 16
    int image_id = 1;     // number in the file name, types 30 and 36
    engine::Ref<engine::Sprite> sprite;
    std::array<engine::Ref<engine::Text>, 4> labels; // of point effects
    int carried_amount = 0;                          // coins
};

// A drop that waits on the map.
struct item_effect_Object
{
    item_effect_Object(int type, int gx, int gy, int tag);
    ~item_effect_Object();
    item_effect_Object(const item_effect_Object&) = delete;
    item_effect_Object& operator=(const item_effect_Object&) = delete;

    void updateAnimetion();

    int tag;
    int x, y;
    int type; // ItemId
    int age = 0;
    int volume = 1; // what picking it up adds
    engine::Ref<engine::Sprite> sprite;
};

struct cloud_Object
{
    cloud_Object();
    ~cloud_Object();
    cloud_Object(const cloud_Object&) = delete;
    cloud_Object& operator=(const cloud_Object&) = delete;

    float x = 0, y = 0;
    float vx = 4.0f, vy = 4.0f;
    engine::Ref<engine::Sprite> sprite;
};

// What a collect-all brought. Items by their id.
struct AllHarvest
{
    std::int64_t coins_before = 0;
    std::map<int, int> items_before{};
    std::int64_t coins_after = 0;
    std::map<int, int> items_after{};
    int wait = 0;
    int settle = 0;
    std::int64_t handler = 0; // that asked for it
    bool active = false;
};

extern OwnedList<effect_Object> effect_Objects;
extern OwnedList<effect_Object> effect_Objects2;
extern OwnedList<effect_Object> effect_Objects_c; // point texts
extern OwnedList<effect_Object> effect_Objects_stamina_recover;
extern OwnedList<effect_Object> effect_Objects_s; // over the screen
extern OwnedList<cloud_Object> effect_Objects_croud;
extern OwnedList<item_effect_Object> item_effect_objects; // drops
extern AllHarvest all_harvest;
