/*
 * Lays out a town's field layer: the ground and its markers from a table, pools of hidden effects,
 * clouds, a tile for each listed cell of the map, and the key objects. Later calls find these
 * things again by tag or in shared lists, so the order matters: changeBG looks for the four ground
 * sprites that addFieldDecorations added, and setGridAreaSiteCheck goes through the tiles that
 * addMapTiles made. Both the tiles and the key objects depend on shown_town.map_id, which must be
 * set before.
 */
#include "town/field.h"

#include "engine/actions.h"
#include "engine/audio.h"
#include "engine/platform.h"
#include "engine/sprite.h"
#include "engine/text.h"
#include "records/build_object.h"
#include "records/effect_records.h"
#include "records/grid.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "town/land.h"
#include "widgets/heights.h"

// The ground, its markers, the tiles of the map and the pools of effects.

namespace {

// One row of the table below. A row that names only its picture and place is opaque, hidden and
// still.
struct Decoration
{
    int tag;
    const char* picture;
    int z;
    engine::Vec2 anchor, position;
    int opacity = 255;
    bool shown = false, bounces = false;
};
constexpr engine::Vec2 kFoot{0.5f, 0};
constexpr engine::Vec2 kCityHallPlace{1148, 1364}, kFlagPlace{2324, 1340};
// The four quarters of the ground must keep consecutive tags, since changeBG finds them by
// TAG_BACKGROUND plus 0 to 3. The second is anchored at its right edge and the third at its left,
// both at x 788, so they meet there without a gap.
constexpr Decoration kDecorations[] = {
    {TAG_BACKGROUND, "res/bg/field_0_0.png", 0, {1, 0.5f}, {-369, 1340}, 255, true},
    {TAG_BACKGROUND + 1, "res/bg/field_0_1.png", 0, {1, 0.5f}, {788, 1340}, 255, true},
    {TAG_BACKGROUND + 2, "res/bg/field_0_2.png", 0, {0, 0.5f}, {788, 1340}, 255, true},
    {TAG_BACKGROUND + 3, "res/bg/field_0_3.png", 0, {0, 0.5f}, {1937, 1340}, 255, true},
    {TAG_CITYHALL_BASE, "res/road/road_central_base_4x4.png", 1, kFoot, kCityHallPlace, 255, true},
    {TAG_CITYHALL_FRAME, "res/road/road_central_frame_4x4.png", 1, kFoot, kCityHallPlace, 128},
    {TAG_TARGET_MARK, "res/road/move_target.png", 1, kFoot, kCityHallPlace, 230},
    {TAG_FLAG_START, "res/flag_start.png", 18003, kFoot, kFlagPlace},
    {TAG_FLAG_END, "res/flag_end.png", 18002, kFoot, kFlagPlace},
    {TAG_FLAG_START_ARROW, "res/flag_arrow.png", 18001, kFoot, kFlagPlace, 255, false, true},
    {TAG_FLAG_END_ARROW, "res/flag_arrow.png", 18000, kFoot, kFlagPlace, 255, false, true},
    {TAG_CELL_MARK, "res/road/road_dummy_b.png", 7999, kFoot, {0, 0}, 128},
};
constexpr int kTileZ = 1, kTileOpacity = 64;

constexpr int kEffectZ = 10000, kScreenEffectZ = 100;
constexpr std::size_t kEffects = 15, kScreenEffects = 40;
constexpr int kClouds = 10, kCloudZ = 8000, kCloudOpacity = 128;

constexpr Cell kOffTheField{-10, -20};

// A jump over no distance, 20 high in half a second, ends where it began, so repeating it never
// moves the sprite away.
engine::Ref<engine::Action> bounce()
{
    return engine::repeatForever(engine::jumpBy(0.5f, {0, 0}, 20, 1));
}

// Fills a pool; its sprites are hidden until somebody takes one.
void fillPool(OwnedList<effect_Object>& pool, std::size_t count, engine::Node& parent, int z, bool labels)
{
    // The pool is emptied first, so it holds exactly count effects afterwards.
    pool.clear();
    for (std::size_t i = 0; i < count; ++i) {
        auto& effect = *pool.emplace_back(std::make_unique<effect_Object>(0, 0, 0));
        parent.add(effect.sprite, z, TAG_EFFECT);
        // Only pools whose effects show text put their labels on the parent.
        if (labels) {
            for (const auto& label : effect.labels) {
                parent.add(label, z, TAG_EFFECT);
            }
        }
    }
}

void addCloud(engine::Node& field)
{
    auto& cloud = *effect_Objects_croud.emplace_back(std::make_unique<cloud_Object>());
    cloud.sprite = engine::make<engine::Sprite>(engine::random31() % 2 ? "res/common/cloud_002.png"
                                                                       : "res/common/cloud_001.png");
    // Gives x from -2600 to 1999 and y from -1500 to 1499.
    cloud.x = float(engine::random31() % 4600 - 2600);
    cloud.y = float(engine::random31() % 3000 - 1500);
    cloud.sprite->setPosition(cloud.x, cloud.y);
    // The division is in whole numbers: 0 to 19 add 0, 20 to 39 add 1 and 40 to 49 add 2, so a
    // cloud is scaled by 4, 5 or 6.
    cloud.sprite->setScale(float(4 + engine::random31() % 50 / 20));
    cloud.sprite->setOpacity(kCloudOpacity);
    field.add(cloud.sprite, kCloudZ, TAG_CLOUD);
}

// The map on which the site's key object stands.
int baseMapOf(int site_unlock_id)
{
    // Stays 0 for a site without a row; with several rows the last one counts.
    int map = 0;
    for (const picojson::value& site : masterRows("master_site_unlock_condition")) {
        if (columnInt(site, "site_unlock_id") == site_unlock_id) {
            map = columnInt(site, "base_map_id");
        }
    }
    return map;
}

// A site id of 0 or more marks a key object. One is enough, because placeKeyObjects sets them all
// in one go.
bool keyObjectsStand()
{
    return std::any_of(build_objects.begin(), build_objects.end(),
                       [](const auto& object) { return object->site_mission_id >= 0; });
}

} // namespace

void addFieldDecorations(gameScene& town)
{
    for (const Decoration& decoration : kDecorations) {
        auto sprite = engine::make<engine::Sprite>(decoration.picture);
        sprite->setAnchor(decoration.anchor.x, decoration.anchor.y);
        sprite->setPosition(decoration.position);
        sprite->setOpacity(decoration.opacity);
        sprite->setVisible(decoration.shown);
        if (decoration.bounces) {
            sprite->run(bounce());
        }
        town.fieldLayer->add(sprite, decoration.z, decoration.tag);
    }
    // The arrow hangs on the town itself and not on the field layer, so it doesn't move along with
    // the map.
    town.tutorialArrow = town.add(engine::make<engine::Sprite>("res/mainmenu/tutorial_arrow.png"), Z_ARROW,
                                  TAG_TUTORIAL_ARROW);
    town.tutorialArrow->setAnchor(0.47f, 0);
    town.tutorialArrow->setVisible(false);
    town.tutorialArrow->run(bounce());
}

void addEffectPools(gameScene& town)
{
    // Loaded ahead, so that the first time they are played doesn't have to wait for the file.
    for (const char* sound : {"Sound/se_build2.mp3", "Sound/se_cancel.mp3", "Sound/se_decide1.mp3"}) {
        engine::audio().preload(sound);
    }
    fillPool(effect_Objects, kEffects, *town.fieldLayer, kEffectZ, false);
    fillPool(effect_Objects_c, kEffects, *town.fieldLayer, kEffectZ, true);
    fillPool(effect_Objects2, kEffects, *town.fieldLayer, kEffectZ, false);
    fillPool(effect_Objects_stamina_recover, kEffects, *town.fieldLayer, kEffectZ, true);
    // These belong to the town, not to the field, and keep their place on the screen while the map
    // moves.
    fillPool(effect_Objects_s, kScreenEffects, town, kScreenEffectZ, false);
    // addCloud only appends, so the clouds of an earlier town have to go first.
    effect_Objects_croud.clear();
    for (int i = 0; i < kClouds; ++i) {
        addCloud(*town.fieldLayer);
    }
}

void addMapTiles(gameScene& town)
{
    // Cells without a row in the table stay empty, and nothing is left of the map shown before.
    view_grid_obj.fill({});
    for (const picojson::value& row : masterRows("master_map_grid")) {
        if (columnInt(row, "map_id") != shown_town.map_id) {
            continue;
        }
        const int x = columnInt(row, "grid_x"), y = columnInt(row, "grid_y");
        const int area = columnInt(row, "area_id"), site = columnInt(row, "site_id");
        // Must come before cellIndex, which is used as an index into view_grid_obj.
        if (!isOnGrid(x, y)) {
            continue;
        }
        // Area and site are narrowed to 8 bits here, so ids above 127 don't fit.
        view_grid_obj[cellIndex(x, y)] = {1, std::int8_t(area), std::int8_t(site)};
        const auto& tile = view_grid_objects.emplace_back(
            std::make_shared<Build_Object>(0, 0, x, y, x, y, 1, 1, kGhostTag, BUILD_TILE, 0, area, site));
        // Made faint and hidden; a tile is there from the start but not seen until something shows
        // it.
        tile->sprite->setOpacity(kTileOpacity);
        tile->sprite->setVisible(false);
        town.fieldLayer->add(tile->sprite, kTileZ, TAG_TILE);
    }
    // The tiles are new, so whatever was drawn for the former ones no longer counts.
    town.overlay_synced = false;
}

void gameScene::setGridAreaSiteCheck()
{
    // A tile isn't a building: its color and grade are passed on as the area and site to be
    // judged, and moved holds the answer, true where the site is open.
    for (const auto& tile : view_grid_objects) {
        tile->moved = siteIsOpen(area_check, shown_town.map_id, tile->color, tile->grade);
    }
}

// The buildings under construction whose sites open the land. Those of other maps wait off the field.
void placeKeyObjects(gameScene& town)
{
    // Key objects that already stand are not placed twice, but the check at the end runs in either
    // case.
    if (!keyObjectsStand()) {
        for (const picojson::value& row : masterRows("master_key_object")) {
            const int site = columnInt(row, "site_unlock_id");
            // Those of other maps are created too, so the list holds every key object whichever
            // map is shown.
            const Cell place = baseMapOf(site) == shown_town.map_id
                                   ? Cell{columnInt(row, "x"), columnInt(row, "y")}
                                   : kOffTheField;
            // The returned object gets its site id at once; this is what keyObjectsStand looks
            // for.
            town.set_buildObject_init(kIdClientMade, columnInt(row, "object_id"), place.x, place.y,
                                      columnInt(row, "direction"), 1, 1)
                .site_mission_id = site;
        }
    }
    town.checkAreaBuildIn();
}

void gameScene::changeBG(int id)
{
    // An id below 1 asks for the map's default, which is also remembered in shown_town. An id
    // given by the caller is shown but not stored here.
    if (id < 1) {
        if (const picojson::value* map = findMasterRow("master_map", "map_id", shown_town.map_id)) {
            id = shown_town.background_id = columnInt(*map, "default_background_id");
        }
    }
    // Neither the caller nor the map named a background, so the present one stays.
    if (id < 1) {
        return;
    }
    for (int quarter = 0; quarter < 4; ++quarter) {
        if (auto* ground = fieldLayer->find<engine::Sprite>(TAG_BACKGROUND + quarter)) {
            // Ids count from 1 and files from 0: id 3 with quarter 2 gives res/bg/field_2_2.png.
            ground->setTexture("res/bg/field_" + std::to_string(id - 1) + "_" + std::to_string(quarter) +
                               ".png");
            if (ground->texture()) { // who drags the map must not wait for it
                ground->texture()->prepare();
            }
        }
    }
}
