/*
 * Turns touches on the list's cells into actions, and taps on its tabs into a change of what is
 * listed. listenToTaps hangs began, moved and ended onto a view; they share scrolls, which began
 * clears, moved sets and ended reads. A tap that holds goes from ended to choose, which picks the
 * action by mydata->scene_mode. Tabs are no part of the view, so tapLists tests them on its own
 * and refills the window through set_listSize.
 */
#include "editor/list_window.h"
#include "editor/presents.h"
#include "engine/actions.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/items.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "widgets/layout_helpers.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

// Taps on the cells and tabs of the list window.

namespace {

constexpr engine::Color kPressed{192, 192, 192};
constexpr float kPressedScale = 1.1f, kPressSeconds = 0.05f;
constexpr float kTapWay = 20; // farther, and the finger scrolls

bool scrolls = false; // the finger in the list has gone too far for a tap

// What the current tab holds at this row, or 0 if the row or the tab lies outside the table.
int entry(int row)
{
    const int tab = mydata->list_tab;
    return row >= 0 && row < kListRows && tab >= 0 && tab < kListTabs
               ? build_list_objects[std::size_t(row)][std::size_t(tab)]
               : 0;
}

// The city has not grown enough to buy it.
bool isLocked(int row)
{
    // Only the shop locks. A limit equal to the city's level is already open: at level 5 an object
    // with limit 5 can be bought, one with limit 6 can't.
    return mydata->scene_mode == SCENE_BUILD_LIST &&
           mynetdata->city_lv < searchImagePurchaseLimit(entry(row));
}

engine::Node* cellAt(const engine::ScrollView& view, engine::Vec2 screenPoint)
{
    // The point is taken into the coordinates of the inner node, which moves as the list scrolls,
    // so a cell is found where it is seen. Children with a negative tag aren't cells; the tag of a
    // cell is its row.
    const engine::Vec2 point = view.inner().fromStage(screenPoint);
    for (const auto& cell : view.inner().children()) {
        if (cell->tag() >= 0 && cell->box().contains(point)) {
            return cell;
        }
    }
    return nullptr;
}

void press(engine::Node& cell)
{
    cell.setColor(kPressed);
    cell.run(engine::scaleTo(kPressSeconds, kPressedScale));
}

// The spared cell is the one that was chosen: it stays pressed until wobble brings it back, so
// that two scalings don't run on it at once. Without an exception all cells go back.
void release(const engine::ScrollView& view, const engine::Node* except = nullptr)
{
    for (const auto& cell : view.inner().children()) {
        if (cell.get() != except) {
            cell->setColor(engine::kWhite);
            cell->run(engine::scaleTo(kPressSeconds, 1));
        }
    }
}

void wobble(engine::Node& cell)
{
    cell.setColor(engine::kWhite);
    // The last step ends at scale 1, which also undoes the 1.1 of press.
    cell.run(
        engine::sequence({engine::scaleTo(kPressSeconds, 0.9f, 1.3f),
                          engine::scaleTo(kPressSeconds, 1.2f, 0.8f), engine::scaleTo(kPressSeconds, 1, 1)}));
}

// ---- what a tap does ----

void tellUnlock(gameScene& town, int object_id)
{
    // The limit is a city level, but players are told the population that belongs to it. If the
    // level has no row, 0 is shown.
    const picojson::value* level =
        findMasterRow("master_city_lv", "city_lv", searchImagePurchaseLimit(object_id));
    gameDialog::create(DIALOG_NOTICE, searchImageBuildName(object_id),
                       localText("ls00056", "街の人口") +
                           formatNumber(level ? columnInt(*level, "population") : 0) +
                           localText("ls00057", "人達成で解放されます。"))
        ->showOn(&town, Z_WINDOW);
}

void useItem(gameScene& town, const Item& item)
{
    const auto ask = [&](DialogKind kind, const std::string& title, const std::string& message) {
        gameDialog::create(kind, title, message)->showOn(&town, Z_WINDOW);
    };
    std::string description;
    switch (item.use) {
    case ItemUse::Draw:
        town.setModeGame();
        town.button_gasha_Action();
        break;
    case ItemUse::Scout:
        ask(DIALOG_NOTICE, nameOf(item),
            localText("ls01035", "イベント中、町に来たキャラクターを\nタップするとスカウトに使えます。"));
        break;
    case ItemUse::Drink:
        // The drink's own entry names the kind of dialog to ask with, so an item without an entry
        // in drinks() asks nothing.
        if (const auto drink = std::ranges::find(drinks(), item.id, &Drink::item_id);
            drink != drinks().end()) {
            ask(drink->question, localText("ls00157", "回復確認"),
                localText("ls00062", "スタミナを回復しますか？"));
        }
        break;
    default:
        searchItemDetailStr(description, item.id);
        ask(DIALOG_NOTICE, nameOf(item), description);
        break;
    }
}

void useBackground(gameScene& town, int code)
{
    // Backgrounds are stored under their id plus kBackgroundIds, while the master data knows the
    // bare id.
    const int id = storedKind(code).id - kBackgroundIds;
    const picojson::value* row = findMasterRow("master_background", "background_id", id);
    const int map = row ? columnInt(*row, "map_id") : shown_town.map_id;
    // An unknown background falls back to the town's own map, so this branch is entered only with
    // a row, and row can be read here. The land may still be unknown; then its name stays empty.
    if (map != shown_town.map_id) {
        const picojson::value* land = findMasterRow("master_map", "map_id", map);
        gameDialog::create(DIALOG_NOTICE, columnLocalText(*row, "background_name"),
                           formatText(localText("ls10250", "別の土地の背景です：%s"),
                                      land ? columnLocalText(*land, "map_name") : ""))
            ->showOn(&town, Z_WINDOW);
    } else if (row && id != shown_town.background_id) {
        // A tap on the background that is already shown changes nothing.
        town.changeBgAction(id);
    }
}

void receivePresent(gameScene& town, int row)
{
    if (row < 0 || row >= int(present_list.size())) {
        return;
    }
    const PRESENT_LIST& present = *present_list[std::size_t(row)];
    // Whether there is room is asked first: a present that doesn't fit is never unsealed, and the
    // player gets a notice instead.
    if (fitsStorage(present)) {
        town.setIndicator(0);
        game_cont->present_unseal(0, present.present_id);
        mydata->present_receive_index = row;
    } else {
        gameDialog::create(DIALOG_NOTICE, localText("ls04010", "受け取りエラー"),
                           localText("ls04011", "倉庫に入りきらない\nプレゼントがあります。"))
            ->showOn(&town, Z_TALK);
    }
}

void choose(gameScene& town, int row, engine::Vec2 point)
{
    // What a row means depends on the mode: an index into present_list for presents, a line of the
    // current tab for storage, where the tab decides too. Items and backgrounds are used on the
    // spot, all else goes to select_storageConfirm.
    const int x = int(point.x), y = int(point.y);
    switch (mydata->scene_mode) {
    case SCENE_BUILD_LIST:
        town.select_buildConfirm(x, y, row);
        break;
    case SCENE_STORAGE_LIST:
        if (mydata->list_tab == TAB_ITEMS) {
            useItem(town, itemStoredAs(storedKind(entry(row)).id));
        } else if (mydata->list_tab == TAB_BACKGROUNDS) {
            useBackground(town, entry(row));
        } else {
            town.select_storageConfirm(x, y, row);
        }
        break;
    case SCENE_PRESENTS:
        receivePresent(town, row);
        break;
    case SCENE_STOCK_LIST:
        town.select_tmpstockObject(x, y, row);
        break;
    default:
        break;
    }
}

// ---- tabs ----

// Only a drink is looked for.
bool isShut(int tab)
{
    return mydata->scene_mode == SCENE_STORAGE_LIST && mydata->list_lock && tab != TAB_ITEMS;
}

bool hits(const engine::Node& tab, int x, int y)
{
    // The tab's position is taken as its middle, and its edge still counts. Half the width is cut
    // to a whole number before scaling: a tab 101 wide at scale 2 reaches 50 * 2 = 100 to each
    // side.
    return std::abs(x - int(tab.x())) <= int(tab.size().width / 2) * tab.scaleX() &&
           std::abs(y - int(tab.y())) <= int(tab.size().height / 2) * tab.scaleY();
}

// ---- the finger ----

void began(const engine::ScrollView& view, bool large, const engine::Touch& touch)
{
    // The flag outlives the gesture and is shared by all views, so without this a drag would
    // swallow the next tap.
    scrolls = false;
    engine::Node* cell = isListMode(large) ? cellAt(view, touch.location) : nullptr;
    // In the large list, stored things and locked ones don't light up under the finger. Their taps
    // still count in ended.
    if (cell && !(large && (mydata->scene_mode == SCENE_STORAGE_LIST || isLocked(cell->tag())))) {
        press(*cell);
    }
}

void moved(const engine::Touch& touch)
{
    const engine::Vec2 way = touch.location - touch.start;
    // Once set it stays set: a finger that wanders off and comes back to its start has scrolled,
    // not tapped.
    scrolls = scrolls || std::fabs(way.x) > calcScreenScaleWidth(kTapWay) ||
              std::fabs(way.y) > calcScreenScaleHeight(kTapWay);
}

void ended(gameScene& town, const engine::ScrollView& view, bool large, const engine::Touch& touch)
{
    town.list_took_tap = scrolls; // a drag may end over a tab
    // The Ref holds on to the cell, because choose may fill the list anew, which removes the cells
    // from the view, and wobble still needs this one afterwards.
    engine::Ref<engine::Node> cell(scrolls || !view.hitBy(touch.location) ? nullptr
                                                                          : cellAt(view, touch.location));
    // Until the lesson allows leaving, the large list takes taps on row 0 alone.
    const bool refused = !lesson().allows(MAY_LEAVE) && large && cell && cell->tag() != 0;
    // The mode is asked again, as it may have changed since the finger went down.
    if (!cell || refused || !isListMode(large)) {
        release(view);
        return;
    }
    town.list_took_tap = true;
    release(view, cell);
    const int row = cell->tag();
    if (isLocked(row)) {
        // This time the tapped cell goes back too, as it won't wobble.
        release(view);
        tellUnlock(town, entry(row));
        return;
    }
    choose(town, row, touch.location);
    ignoreGesture(false);
    wobble(*cell);
}

} // namespace

bool isListMode(bool large)
{
    const SceneMode mode = mydata->scene_mode;
    return mode == SCENE_BUILD_LIST || mode == SCENE_STORAGE_LIST || mode == SCENE_STOCK_LIST ||
           (large && mode == SCENE_PRESENTS);
}

void tapLists(gameScene& town, int x, int y)
{
    // Presents are left out here, having a single tab. Touches beside the panel are left to
    // others.
    if (!isListMode(false) || !town.checkPanelTouch(x, y)) {
        return;
    }
    // If not, no tab is tried, but the touch still reaches ignoreGesture below, as does one that
    // hits no tab.
    const bool reacts = cameraRests() && tutorialDone();
    for (int tab = 0; tab < TAB_COUNT && reacts; ++tab) {
        const engine::Sprite* sprite = spriteOfTab(*town.main_Build_UI, tab, mydata->list_big);
        if (sprite && sprite->visible() && !isShut(tab) && hits(*sprite, x, y)) {
            mydata->list_tab = tab;
            mydata->list_page = mydata->list_page_count = 1;
            // Any size above 2 keeps the window as large as it is and only refills it. It must
            // come after list_tab, which decides what is filled in.
            town.set_listSize(99);
            playSound(SE_DECIDE);
            break;
        }
    }
    ignoreGesture(true);
}

void listenToTaps(gameScene& town, engine::ScrollView& view)
{
    // Noted when the list is filled, so the handlers go on treating this view as what it was then,
    // even if list_big changes.
    const bool large = mydata->list_big;
    // The same view is filled again and again; the old listener goes before a new one comes. The
    // handlers refer to town and view, which must both outlive the listening.
    view.stopListening();
    view.listen(engine::TouchListener{
        .began =
            [&view, large](const engine::Touch& touch) {
                began(view, large, touch);
                return true;
            },
        .moved = moved,
        .ended = [&town, &view, large](const engine::Touch& touch) { ended(town, view, large, touch); },
        .cancelled = [&view](const engine::Touch&) { release(view); },
    });
}
