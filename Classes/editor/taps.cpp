/*
 * Finds the object a finger means and opens what belongs to it. select_designObject sorts taps by
 * scene mode; in play tapBuilding finds the object, waits if it has no server id yet, and passes
 * it to tapFriends on a visit or to tapOwn at home. From there an icon, a site mission, an event
 * or a dialog answers. objectUnder does the search and takes a filter that decides which objects
 * may be hit. select_cityhall reaches the city hall's card without a tap on the town.
 */
#include "editor/taps.h"

#include "editor/edit.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "town/harvest.h"
#include "town/objects.h"
#include "town/raid_characters.h"
#include "town/town_index.h"

#include <limits>

// Taps on placed objects: what they mean, and what a building answers in play.

namespace {

// Decorations and ground don't count, though they may have the same build type; objectUnder lets
// buildings go before them.
bool isBuilding(const Build_Object& object)
{
    return object.build_type == BUILD_BUILDING && !isDecor(object.object_id) && !isGround(object);
}

// A repair icon may stand over the neighbours, so it is asked first.
Build_Object* tappedObject(engine::Vec2 screen)
{
    const engine::Vec2 point = fieldPointAt(screen);
    for (const auto& object : build_objects) {
        // Objects not yet numbered are passed over here. They can still be found by the ordinary
        // search below, and awaitsNumber deals with them.
        if (object->icon_state == ICON_BROKEN && object->instance_id >= kIdClientMade &&
            isOnIcon(*object, point)) {
            return object.get();
        }
    }
    return objectUnder(screen, [](const Build_Object&) { return true; });
}

struct Info
{
    std::string labels, values;
};

// labels and values are two columns of eight lines each, shown side by side, so a line added to
// one needs its partner at the same place in the other.
Info infoOf(const Build_Object& object)
{
    const int id = object.object_id, grade = object.grade;
    // Power made decides the second line: a building that makes 50 shows 50 as output, one that
    // makes none shows its use instead.
    const int made = searchImageElcMake(id, grade);
    const engine::Size size = searchImageGridSize(id);
    const auto text = [](const char* key, const char* japanese) { return localText(key, japanese); };
    const auto number = [](int value) { return std::to_string(value); };
    return {text("ls00075", "建築レベル：\n") +
                (made > 0 ? text("ls00076", "発電量：\n") : text("ls00077", "消費電力：\n")) +
                text("ls00078", "サイズ：\n") + text("ls00079", "収益：\n") + text("ls00080", "カラー：\n") +
                text("ls00081", "回収時間：\n") + text("ls00082", "売却額：\n") +
                text("ls00083", "ポイント変換額："),
            number(grade) + " / 5\n" + number(made > 0 ? made : searchImageElcUse(id, grade)) + "\n" +
                number(int(size.width)) + text("ls00072", "×") + number(int(size.height)) + "\n" +
                number(searchImageCoinIn(id, grade, 0)) + "\n" + number(object.color) + "\n" +
                getStringTime(searchImageCreatetime(id, grade, 0) - object.work_frames) + "\n" +
                number(searchImageCoinSell(id, grade)) + "\n" + number(searchImagePointsSell(id, grade))};
}

// The server knows how the event stands; its reply opens the dialog.
void askForEvent(gameScene& town, const Build_Object& object, EventTap what, const Info& info)
{
    town.setIndicator(0);
    // The texts and the id are put by in mynetdata because the dialog only opens with the reply.
    // They must be there before the request goes out.
    mynetdata->event_tap_state = what;
    mynetdata->event_tap_value = object.object_id;
    mynetdata->event_chara_str1 = info.values;
    mynetdata->event_chara_str2 = info.labels;
    game_cont->event_count();
}

void showInfo(gameScene& town, const Build_Object& object)
{
    const int id = object.object_id;
    const Info info = infoOf(object);
    if (isDialogOpen()) {
        return;
    }
    // The event building and the factory come before the test for damage, so they ask the server
    // even when broken.
    if (id == mynetdata->event_object) {
        askForEvent(town, object, EVENT_TAP_BUILDING, info);
    } else if (id == mynetdata->factory_object_id) {
        askForEvent(town, object, EVENT_TAP_FACTORY, info);
    } else if (object.icon_state == ICON_BROKEN) {
        auto dialog = gameDialog::create(DIALOG_REPAIR, localText("ls00158", "修理"), "");
        dialog->buildObjectID(id);
        dialog->showOn(&town, Z_QUESTION);
    } else {
        auto dialog = gameDialog::create(DIALOG_BUILDING, searchImageBuildName(id), info.values, info.labels);
        dialog->buildObjectID(id);
        dialog->showOn(&town, Z_CARD);
    }
}

void showCityHall(gameScene& town, const Build_Object& hall)
{
    auto dialog = gameDialog::create(DIALOG_CITYHALL, searchImageBuildName(hall.object_id), "");
    // The dialog gets the id of the city hall in use, not that of the placed object, which gives
    // only the title.
    dialog->buildObjectID(shown_town.cityHallInUse().cityhall_id);
    dialog->set_upgrade(hall.grade);
    dialog->showOn(&town, Z_CARD);
}

// While a raid is on, nothing but the city hall answers, and it only when nobody in the streets does.
void tapFriends(gameScene& town, const Build_Object& object)
{
    if (!visitsFriend()) {
        return;
    }
    if (const MASTER_RAID* raid = raidInTown(town)) {
        if (raid->raid_generator_id <= 0 &&
            searchImageBuildCategory(object.object_id) == SUBCATEGORY_CITYHALL) {
            askForRaid(town);
        }
    } else if (object.site_mission_id >= 0) {
        town.setAreaBuild(object.node_tag);
    }
}

void tapOwn(gameScene& town, Build_Object& object, int x, int y)
{
    // While the lesson waits for the product card, a tap on anything but a factory would lead away
    // from it.
    if (lesson().waits == FOR_PRODUCT_CARD &&
        searchImageBuildCategoryType(object.object_id) != CATEGORY_FACTORY) {
        return;
    }
    if (searchImageBuildCategory(object.object_id) == SUBCATEGORY_CITYHALL) {
        selectOnly(object);
        showCityHall(town, object);
    }
    // An icon is handled at once, without the object being selected for it. A broken building goes
    // on instead, to be selected and get the question about repair in showInfo.
    if (object.icon_state != ICON_NONE && object.icon_state != ICON_BROKEN) {
        tapIcon(town, object, tapAt(x, y));
        return;
    }
    selectOnly(object);
    if (object.site_mission_id >= 0) {
        town.setAreaBuild(object.node_tag);
    } else {
        showInfo(town, object);
    }
}

} // namespace

bool isOnPicture(const Build_Object& object, engine::Vec2 screen)
{
    const engine::Vec2 point = fieldPointAt(screen) + kFieldOffset;
    // The box is the quick test; only a point inside it is looked up in the picture, where
    // transparent parts don't count as hit.
    return object.sprite->box().contains(point) && object.sprite->showsAt(object.sprite->fromStage(screen));
}

// First looks at the objects in the cell under the finger, then, if no building stands there, at
// the pictures of buildings that rise over it. accepts is a plain function, so a filter can't
// carry captured values.
Build_Object* objectUnder(engine::Vec2 screen, bool accepts(const Build_Object&))
{
    Build_Object* found = nullptr;
    bool building = false, meant = false;
    townIndex().eachAt(cellAt(screen), [&](int index) {
        Build_Object& object = *build_objects[std::size_t(index)];
        const bool here = isBuilding(object), accepted = accepts(object);
        // The first accepted object is kept until an accepted building turns up, which then isn't
        // replaced. meant tells that found is such a building.
        if (accepted && (!found || (here && !meant))) {
            found = &object;
            meant = here;
        }
        // Refused buildings count here too. They close the cell: the search ends with null instead
        // of reaching for a decoration or a building behind.
        building = building || here;
    });
    if (building) {
        return meant ? found : nullptr;
    }
    // Starts at the depth of what the cell gave. With a road at z 10, buildings showing at 12 and
    // 15 give the one at 15, while one at 8 leaves the road. With nothing found, any depth will
    // do.
    int front = found ? found->sprite->z() : std::numeric_limits<int>::min();
    for (const auto& object : build_objects) {
        // Depth, kind and filter are asked before the picture, which is the costlier test and runs
        // only for objects that could still win.
        if (object->sprite->z() > front && isBuilding(*object) && accepts(*object) &&
            isOnPicture(*object, screen)) {
            found = object.get();
            front = object->sprite->z();
        }
    }
    return found;
}

void gameScene::select_designObject(int x, int y)
{
    if (!isFreeOf(BLOCK_GESTURE) || mydata->title_return_pending != TITLE_RETURN_NONE ||
        (widgets->Button_design_color1 && widgets->Button_design_color1->visible())) {
        return;
    }
    if (mydata->design_moved || // the drag is saved or put back first
        (objectInHand() && (!tutorialDone() || !mynetdata->design_switch_on))) {
        return;
    }
    switch (mydata->scene_mode) {
    case SCENE_PLAY:
        tapBuilding(*this, x, y);
        break;
    case SCENE_DESIGN:
    case SCENE_DESIGN_SELECTED:
    case SCENE_BUILD_LIST:
    case SCENE_STORAGE_LIST:
    case SCENE_STOCK_LIST:
        tapSelection(*this, x, y);
        break;
    default:
        break;
    }
}

bool awaitsNumber(gameScene& town, const Build_Object& object)
{
    if (object.instance_id >= kIdClientMade) {
        return false;
    }
    if (connection::get_picoobjSize() > 0) { // the indicator goes with the reply
        town.setIndicator(10);
    }
    return true;
}

void tapBuilding(gameScene& town, int x, int y)
{
    const bool coinLesson = lesson().waits == FOR_COIN; // the house will do for its coin
    // The coin lesson lifts its own block, or the tap it waits for would be refused. In return the
    // test below lets only objects with a coin icon through.
    if (!town.isFreeOf((coinLesson ? 0u : BLOCK_LESSON) | BLOCK_START | BLOCK_SHOW) || !cameraRests()) {
        return;
    }
    const engine::Vec2 screen{float(x), float(y)};
    Build_Object* object = tappedObject(screen);
    if (!object || (coinLesson && object->icon_state != ICON_COIN)) {
        return;
    }
    // Asked before deselectAll, so a tap on an object without a number leaves the selection as it
    // was.
    if (awaitsNumber(town, *object)) {
        return;
    }
    deselectAll();
    if (town.isVisit()) {
        tapFriends(town, *object);
    } else {
        tapOwn(town, *object, x, y);
    }
}

void gameScene::select_cityhall()
{
    if (lesson().waits == FOR_PRODUCT_CARD) {
        return;
    }
    Build_Object* hall = cityHall();
    if (!hall) {
        return;
    }
    // A raid without somebody walking in the town sits on it.
    if (const MASTER_RAID* raid = raidInTown(*this); raid && raid->raid_generator_id <= 0) {
        askForRaid(*this);
        return;
    }
    selectOnly(*hall);
    showCityHall(*this, *hall);
}
