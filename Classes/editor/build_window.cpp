/*
 * Fills and opens the list of things to build, and opens the card of the entry that is tapped. The
 * shop's entries are sorted into a shared table with a row for each place and a column for each
 * tab; the window draws its cells from the column of the current tab, and a tap looks up its
 * object there by row. The scene mode ties the steps together: playing leads to the list and the
 * list to the card, and while the card is open the table is not refilled. The tab must be set
 * before the table is filled, because the count returned is that of the current tab.
 */
#include "editor/edit.h"
#include "editor/list_window.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "scene/tutorial.h"
#include "widgets/button_anm.h"
#include "widgets/cells.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>

// What can be built, by tabs.

namespace {

// Indexed by building category, so the order must follow the category numbers: 5 gives the roads,
// 6 the plants, and 7 to 11 all fall under decorations.
constexpr int kTabOfCategory[] = {TAB_HOUSES,      TAB_SHOPS,       TAB_FACTORIES,   TAB_PUBLIC,
                                  TAB_DECORATIONS, TAB_ROADS,       TAB_PLANTS,      TAB_DECORATIONS,
                                  TAB_DECORATIONS, TAB_DECORATIONS, TAB_DECORATIONS, TAB_DECORATIONS};
// A shortcut may name categories 0 to 6, each of which has a tab to itself. Higher ones share the
// decorations' tab.
constexpr int kShortcutCategories = 7;

constexpr engine::Color kPrice{0, 160, 160, 255}, kLockedPrice = kCellText;
constexpr engine::Color kWallet{255, 109, 136, 255};

struct PriceLook
{
    float icon;
    engine::Vec2 iconPlace;
    int size;
    engine::Vec2 fromRight; // of the price's right end
};
constexpr PriceLook kStripPrice{16, {3, 11}, 12, {5, 11}};
constexpr PriceLook kLargePrice{23, {16, 19}, 17, {17, 19}};
constexpr float kPriceGap = 3, kPriceHeight = 26;

// Sorts the shop's own list in place. The sort is stable, so entries with the same level limit
// keep the order they had.
template <class Shop> void sortByLevel(OwnedList<Shop>& shop)
{
    std::ranges::stable_sort(shop, {}, [](const auto& entry) { return entry->object_purchaselimit; });
}

// The server has yet to agree; then it is recommended no more.
bool isBeingBuilt(int object_id)
{
    return std::ranges::any_of(build_objects, [object_id](const auto& object) {
        return object->instance_id == kIdBuilt && object->object_id == object_id;
    });
}

// Fills the columns of the shop's tabs. Returns how many entries the tab on show has.
int listShop()
{
    // Every column is emptied first, as a zero marks the end of a tab's entries. An old id left
    // behind would be counted by entriesOnShow.
    for (auto& row : build_list_objects) {
        row.fill(0);
    }
    std::array<int, kListTabs> counts{};
    // Puts an entry in the next free row of its tab, so that the columns have no gaps. Entries
    // outside their time of sale, for which check_difftime is negative, are dropped, and so are
    // those that come after the column is full.
    const auto offer = [&](int tab, const auto& entry) {
        int& count = counts[std::size_t(tab)];
        if (count < kListRows && ServerTime::check_difftime(entry.sell_start_at, entry.sell_end_at) >= 0) {
            build_list_objects[std::size_t(count++)][std::size_t(tab)] = entry.object_id;
        }
    };
    sortByLevel(shopdata);
    sortByLevel(recommend_shop_list);
    const auto isForMoney = [](const auto& entry) {
        return entry->shop_type == "coin" || entry->shop_type == "cristal";
    };
    for (const auto& entry : recommend_shop_list) {
        const auto sold =
            std::ranges::find(shopdata, entry->object_id, [](const auto& row) { return row->object_id; });
        // A recommendation is shown only if the shop itself sells the object for coins or crystals
        // and none is waiting to be confirmed. The test against end() must come first, because
        // sold is dereferenced next.
        if (sold != shopdata.end() && isForMoney(*sold) && !isBeingBuilt(entry->object_id)) {
            offer(TAB_RECOMMENDED, *entry);
        }
    }
    for (const auto& entry : shopdata) {
        // A tab of 0 means that the category has no place in the shop, so the entry is left out.
        const int tab = shopTabOf(entry->object_id);
        if (tab > 0 && isForMoney(entry)) {
            offer(tab, *entry);
        }
    }
    return counts[std::size_t(mydata->list_tab)];
}

// Under the card of an entry all keep their rows.
int entriesOnShow()
{
    // Refilling the table while a card is open could move the rows, for instance when a sale ends,
    // and the chosen index would point at another object. The entries already there are counted
    // instead: a column of 40, 52, 0 has two.
    if (mydata->scene_mode != SCENE_BUILD_CONFIRM) {
        return listShop();
    }
    const auto end = std::ranges::find_if(
        build_list_objects, [](const auto& row) { return row[std::size_t(mydata->list_tab)] <= 0; });
    return int(end - build_list_objects.begin());
}

void showWallet(gameScene& town, engine::Node* header)
{
    if (!header) {
        return;
    }
    header->setVisible(true);
    setChildText(header, "Text_lv", formatNumber(mynetdata->city_lv, 999));
    for (engine::Text* text : {followText(header, "Text_coin", getFormatedCoinStr),
                               followText(header, "Text_crystal", getFormatedCrystalSmallStr)}) {
        if (text) {
            text->setTextColor(kWallet);
        }
    }
    if (auto* more = header->find<engine::Button>("Button_crystal")) {
        // The handler keeps a reference to the town, so the button must not outlive the scene.
        more->onClick([&town](engine::Widget& tapped) { town.button_clystal_Action_build(&tapped); });
        more->onTouch(ButtonAnm::normal_anm);
    }
}

void addPrice(engine::Sprite& cell, int object_id, const PriceLook& look, bool locked)
{
    engine::Sprite& icon =
        addCellPicture(cell,
                       searchImageShopType(object_id) == CURRENCY_CRYSTAL ? "res/mainmenu/big_crystal.png"
                                                                          : "res/mainmenu/bldlist_coin.png",
                       look.iconPlace);
    icon.setAnchor(0, 0.5f);
    // Scaled by width, so that pictures of different sizes all give an icon as wide as the look
    // asks for.
    icon.setScale(look.icon / icon.size().width);

    const float right = cell.size().width - look.fromRight.x;
    engine::Text& text = addCellText(cell, formatNumber(searchImageBuildCost(object_id)), look.size,
                                     {right, look.fromRight.y}, locked ? kLockedPrice : kPrice);
    text.setAnchor(1, 0.5f);
    text.setAlign(engine::Align::Right, engine::VAlign::Center);
    // The number grows leftwards from its right end and may use the room up to the icon. In a
    // strip cell 90 wide the right end is at 85, and 85 - 3 - 16 - 3 leaves 63.
    text.setArea({right - look.iconPlace.x - look.icon - kPriceGap, kPriceHeight});
}

void fillStripCell(engine::Sprite& cell, int object_id, bool locked)
{
    constexpr float kRoadSize = 35;
    constexpr engine::Size kPicture{60, 55}, kLock{78, 94};
    const engine::Vec2 middle{cell.size().width / 2, cell.size().height / 2};
    addPrice(cell, object_id, kStripPrice, locked);
    engine::Sprite& picture =
        addCellObject(cell, object_id, 1, 1, middle + engine::Vec2{0, 10} + searchOffset(object_id, 0));
    fitPicture(picture, kPicture, searchListRate(object_id, 0));
    if (mydata->list_tab != TAB_ROADS) {
        addSpecialMark(cell, object_id, kStripMark);
    }
    drawRoadThumbnail(&picture, object_id, kRoadSize);
    if (locked) {
        engine::Sprite& lock = addCellPicture(cell, "res/mainmenu/key.png", middle);
        // Width and height are scaled separately, so the lock fills 78 by 94 whatever the
        // proportions of its picture.
        lock.setScale(kLock.width / lock.size().width, kLock.height / lock.size().height);
    }
}

// A crossing with its four ends.
void addRoads(engine::Sprite& cell, int object_id, engine::Vec2 place)
{
    constexpr float kSize = 45;
    struct Piece
    {
        int roadIndex;
        float dx, dy;
    };
    // The first piece is the crossing itself, and the others lie half a tile away along both axes:
    // {2, -1, -1} puts road piece 2 at -21.6, -10.8 from the middle.
    for (const Piece& piece : {Piece{15, 0, 0}, {2, -1, -1}, {1, 1, -1}, {3, -1, 1}, {4, 1, 1}}) {
        engine::Sprite& road = addCellObject(
            cell, object_id, 1, 1, place + engine::Vec2{piece.dx * 21.6f, piece.dy * 10.8f}, piece.roadIndex);
        road.setScale(kSize / road.size().width);
    }
}

void fillLargeCell(engine::Sprite& cell, int object_id, bool locked)
{
    const engine::Vec2 middle{cell.size().width / 2, cell.size().height / 2};
    const engine::Vec2 place = middle + engine::Vec2{0, 3};
    // Judged by the object and not by the tab on show, so a road among the recommended ones is
    // drawn as a crossing too.
    if (shopTabOf(object_id) == TAB_ROADS) {
        addRoads(cell, object_id, place);
    } else {
        engine::Sprite& picture = addCellObject(cell, object_id, 1, 1, place + searchOffset(object_id, 1));
        setThumbnailScale(&picture, object_id, 100, 64, searchListRate(object_id, 1));
        addSpecialMark(cell, object_id, kLargeMark);
    }
    addCellName(cell, searchImageBuildName(object_id));
    addPrice(cell, object_id, kLargePrice, locked);
    if (locked) {
        addCellPicture(cell, "res/mainmenu/key.png", middle);
    }
}

} // namespace

// A category outside the table, such as -1 or 12, gives 0, which listShop takes as not for sale in
// any tab.
int shopTabOf(int object_id)
{
    const int category = searchImageBuildCategoryType(object_id);
    return category >= 0 && category < int(std::size(kTabOfCategory)) ? kTabOfCategory[category] : 0;
}

void gameScene::button_build_Action(engine::Widget*)
{
    MyNetData& net = *mynetdata;
    // Both tests come before any change, so a refused tap leaves the lesson, the camera and the
    // stored shortcut untouched.
    if (!takesMenuTap(BLOCK_LESSON) || !mayBuild()) {
        return;
    }
    tutorial_check(lesson().waits == FOR_SHOP);
    if (!tutorialDone()) { // to free ground
        const bool first = lesson().id <= LESSON_PLACE_HOUSE;
        mydata->camera_x = first ? 120.0f : -320.0f;
        mydata->camera_y = first ? -580.0f : -680.0f;
    }
    showMark(widgets->Button_Build, false);
    // The lesson, the camera and the mark are dealt with in any mode, but the list opens only from
    // play. A second tap while it is open does not reset the tab.
    if (mydata->scene_mode != SCENE_PLAY) {
        return;
    }
    deselectAll();
    mydata->scene_mode = mydata->list_mode = SCENE_BUILD_LIST;
    // Set before listShop is called below, which counts the entries of the current tab.
    mydata->list_tab = TAB_RECOMMENDED;
    // The index is taken and reset to -1 in one step, so a shortcut works once and the next plain
    // tap starts at the recommended tab. An index of 3 opens the public buildings; -1 or anything
    // above 6 counts as no shortcut.
    if (const int category = std::exchange(net.shortcut_index, -1);
        category >= 0 && category < kShortcutCategories) {
        mydata->list_tab = kTabOfCategory[category];
    } else if (listShop() == 0) { // all that was recommended is built
        mydata->list_tab = TAB_HOUSES;
    }
    set_listSize(1);
    playSound(SE_DECIDE);
}

void gameScene::set_buildwindow()
{
    // entriesOnShow runs first and, unless a card is open, refills the table that the loop below
    // reads.
    ListWindow list(*this, entriesOnShow());
    showWallet(*this, list.panel(PANEL_HEADER));
    for (int row = list.first(); row < list.end(); ++row) {
        const int object_id = build_list_objects[std::size_t(row)][std::size_t(mydata->list_tab)];
        // A building above the city's level is still listed, with a key over it and its price in
        // another colour.
        const bool locked = mynetdata->city_lv < searchImagePurchaseLimit(object_id);
        engine::Sprite& cell = list.addCell(row, row);
        if (list.large()) {
            fillLargeCell(cell, object_id, locked);
        } else {
            fillStripCell(cell, object_id, locked);
        }
    }
    list.show();
}

void gameScene::select_buildConfirm(int x, int y, int row)
{
    const int tab = mydata->list_tab;
    // The row is checked before it is used as an index. The mode check lets through only taps on
    // the open list: once a card is shown the mode is SCENE_BUILD_CONFIRM, so a second tap cannot
    // open another.
    if (row < 0 || row >= kListRows || mydata->scene_mode != SCENE_BUILD_LIST) {
        return;
    }
    const int object_id = build_list_objects[std::size_t(row)][std::size_t(tab)];
    // A lesson that names a building accepts only that one, and an id of 0 leaves the choice free.
    if (const int wanted = lesson().building.object_id; wanted != 0 && object_id != wanted) {
        return;
    }
    auto dialog = gameDialog::create(DIALOG_BUILD, searchImageBuildName(object_id), "");
    // The place and the object are handed over before the card is shown.
    dialog->buildObjectX(x);
    dialog->buildObjectY(y);
    dialog->buildObjectID(object_id);
    dialog->showOn(this, Z_CARD);
    // From here on entriesOnShow keeps the rows as they are. backToBuildList in the dialogs undoes
    // this and the next line when the card is left.
    mydata->scene_mode = SCENE_BUILD_CONFIRM;
    mydata->list_index = row;
    tutorial_check(lesson().waits == FOR_CARD);
}
