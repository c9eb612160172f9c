/*
 * Shows what is stored as a list under tabs and gives it up for coins or recycle points. A stored
 * thing is packed into one int code of id, colour and grade. set_stragewindow writes the codes of
 * the open tab into build_list_objects, folds equal ones into cells and draws them.
 * select_storageConfirm reads the code back from a table row and opens the dialog for it.
 * storage_sell and storage_point then take matching objects out of strage_objects, send one
 * request for those that were paid for, and return to the list.
 */
#include "editor/edit.h"
#include "editor/list_window.h"
#include "engine/lifetime.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/items.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "widgets/cells.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>

// The storage: what it holds, by tabs, and what is given up for coins or points.

namespace {

// showCount picks a pair by tab minus one, so the pairs must keep the order of the tabs up to the
// items. Tabs above the items have no notice.
constexpr ListWindow::Notice kNotices[][2] = {
    {{"Text_6_Copy", "ls04014", "※建物全般タブには格納数が設定されており、"},
     {"Text_6_Copy_Copy", "ls04015", "制限を超えて格納することはできません。"}},
    {{"Text_6_Copy", "ls04016", "※装飾品タブには格納数が設定されており、"},
     {"Text_6_Copy_Copy", "ls04017", "制限を超えて格納することはできません。"}},
    {{"Text_6_Copy", "ls04018", "※道路タブには格納数が設定されており、"},
     {"Text_6_Copy_Copy", "ls04019", "制限を超えて格納することはできません。"}},
    {{"Text_6_Copy", "ls04020", "※カスタムパーツタブには格納数が設定されており、"},
     {"Text_6_Copy_Copy", "ls04021", "制限を超えて格納することはできません。"}},
    {{"Text_6_Copy", "ls04022", "※アイテムには所持制限数が設定されており、"},
     {"Text_6_Copy_Copy", "ls04023", "制限を超えて所持することはできません。"}},
};

constexpr int kMost = 999;   // of each
constexpr int kNewItems = 2; // "new_strage"

// The first tabs stand in the order of the storage's counts.
int tabOf(const Build_Object& object)
{
    // A negative storage class ends up below TAB_STORED_BUILDINGS, where set_stragewindow draws
    // nothing.
    return storageClass(object.object_id) + TAB_STORED_BUILDINGS;
}

// Roads have no look of their own.
int codeOf(const Build_Object& object)
{
    // The code decides what counts as equal, both when cells are gathered and when giveUp looks
    // for matches. Roads get colour 1 and grade 1 whatever they hold, so all roads of one id share
    // a cell and are given up together.
    return tabOf(object) == TAB_STORED_ROADS
               ? StoredKind{object.object_id, 1, 1}.code()
               : StoredKind{object.object_id, object.color, object.grade}.code();
}

int codeOfBackground(int background_id)
{
    // Backgrounds are moved up by kBackgroundIds so that they fit into the same codes as objects.
    // They carry no colour or grade of their own.
    return StoredKind{kBackgroundIds + background_id}.code();
}

int firstFilledTab()
{
    // TAB_ITEMS is both the upper bound of the search and the mark that no object was found below
    // it. With roads and custom parts stored, the roads win as the lower tab; with neither objects
    // nor items, the buildings open.
    int first = TAB_ITEMS;
    for (const auto& object : strage_objects) {
        // Objects without a storage class must not pull the result below the first real tab.
        if (const int tab = tabOf(*object); tab > 0) {
            first = std::min(first, tab);
        }
    }
    const bool items =
        std::ranges::any_of(storageItems(), [](const Item& item) { return searchItemVolume(item.id) > 0; });
    return first == TAB_ITEMS && !items ? TAB_STORED_BUILDINGS : first;
}

int tabToOpen()
{
    // Reading the shortcut also resets it to -1, so it steers one opening and the next one chooses
    // for itself again.
    if (std::exchange(mynetdata->shortcut_index, -1) == CATEGORY_CUSTOM_PART) {
        return TAB_CUSTOM_PARTS;
    }
    return engine::settings().getInt("new_strage") == kNewItems ? int(TAB_ITEMS) : firstFilledTab();
}

// ---- the list ----

std::vector<int> listItems()
{
    std::vector<int> codes;
    for (const Item& item : storageItems()) {
        // Under list_lock only drinks are offered; otherwise each item with a volume above zero
        // is. The codes are sorted afterwards, so the order doesn't hang on that of storageItems.
        if (searchItemVolume(item.id) > 0 && (item.use == ItemUse::Drink || !mydata->list_lock)) {
            codes.push_back(StoredKind{item.stored_as}.code());
        }
    }
    std::ranges::sort(codes);
    return codes;
}

std::vector<int> listBackgrounds()
{
    std::vector<int> codes;
    for (const picojson::value& row : masterRows("master_background")) {
        // Only backgrounds of maps that the town has an entry for are listed: with three entries
        // in background_by_map, those with map_id 0 to 2.
        if (columnInt(row, "map_id") < int(shown_town.background_by_map.size())) {
            codes.push_back(codeOfBackground(columnInt(row, "background_id")));
        }
    }
    return codes;
}

// Buildings by kind, then the large and the good ones first; of everything else the newest first.
std::vector<int> listObjects(int tab)
{
    std::vector<int> codes;
    // The limit counts single objects, before equal ones are folded into a cell. A negative
    // max_storage is raised to 0 first, since the cast to an unsigned type would turn it into a
    // huge limit.
    const std::size_t most =
        std::size_t(tab == TAB_STORED_BUILDINGS ? std::max(mynetdata->max_storage, 0) : kMost);
    for (const auto& object : strage_objects) {
        if (tabOf(*object) == tab && codes.size() < most) {
            codes.push_back(codeOf(*object));
        }
    }
    if (tab != TAB_STORED_BUILDINGS) {
        // New objects are appended to strage_objects, so turning the list round puts the newest in
        // front.
        std::ranges::reverse(codes);
        return codes;
    }
    // Area and grade are negated to sort downwards while category and colour go up. Within a
    // category a 2 by 3 building of grade 1 (-6) comes before a 2 by 2 one of grade 5 (-4), as
    // area is compared before grade.
    std::ranges::stable_sort(codes, {}, [](int code) {
        const auto [id, color, grade] = storedKind(code);
        const engine::Size size = searchImageGridSize(id);
        return std::tuple(searchImageBuildCategory(id), -int(size.width * size.height), -grade, color);
    });
    return codes;
}

// Writes the open tab's codes into its column of build_list_objects and returns how many rows were
// used, equal ones counted singly. What doesn't fit into the table is left off.
int fillTable()
{
    const int tab = mydata->list_tab;
    std::vector<int> codes;
    if (tab == TAB_ITEMS) {
        codes = listItems();
    } else if (!mydata->list_lock) {
        codes = tab == TAB_BACKGROUNDS ? listBackgrounds() : listObjects(tab);
    }
    // The whole table is cleared, not just this column, so no code from a tab opened earlier or
    // from a longer list stays behind.
    for (auto& row : build_list_objects) {
        row.fill(0);
    }
    const std::size_t count = std::min(codes.size(), build_list_objects.size());
    for (std::size_t row = 0; row < count; ++row) {
        build_list_objects[row][std::size_t(tab)] = codes[row];
    }
    return int(count);
}

// Equal objects share a cell, which stands for the first of them.
struct ListCell
{
    int row, code, count;
};

std::vector<ListCell> gatherCells(int entries)
{
    std::vector<ListCell> cells;
    std::unordered_map<int, std::size_t> known;
    for (int row = 0; row < entries; ++row) {
        const int code = build_list_objects[std::size_t(row)][std::size_t(mydata->list_tab)];
        // cells.size() is the index the new cell is about to get, so known maps a code to its
        // cell. The codes A, A, B give the cells {0, A, 2} and {2, B, 1}, in the order of first
        // sight.
        const auto [place, isNew] = known.try_emplace(code, cells.size());
        if (isNew) {
            cells.push_back({row, code, 0});
        }
        ++cells[place->second].count;
    }
    // An item has one row however many the player owns, so the counted rows are replaced by its
    // volume.
    if (mydata->list_tab == TAB_ITEMS) {
        for (ListCell& cell : cells) {
            cell.count = searchItemVolume(itemStoredAs(storedKind(cell.code).id).id);
        }
    }
    return cells;
}

bool isBackgroundInUse(int code)
{
    return std::ranges::any_of(shown_town.background_by_map, [code](const auto& used) {
        // For the map on show the current background_id is asked instead of the map's entry in
        // background_by_map, so the mark follows what is seen now.
        const int id = used.first == shown_town.map_id ? shown_town.background_id : used.second;
        return code == codeOfBackground(id);
    });
}

void fillCell(engine::Sprite& cell, const ListCell& content, bool large)
{
    const auto [id, color, grade] = storedKind(content.code);
    const engine::Size size = cell.size();
    const engine::Vec2 middle{size.width / 2, size.height / 2};
    engine::Sprite& picture = addCellObject(
        cell, id, grade, color, middle + engine::Vec2{0, large ? 3.0f : 10.0f} + searchOffset(id, grade));
    fitPicture(picture, large ? engine::Size{100, 60} : engine::Size{60, 50}, searchListRate(id, grade));
    drawRoadThumbnail(&picture, id, large ? 45 : 35);
    if (large) {
        addCellName(cell, searchImageBuildName(id));
    }
    // Backgrounds aren't counted: they get the mark of use at most, and no number, badge or
    // special mark.
    if (mydata->list_tab == TAB_BACKGROUNDS) {
        if (isBackgroundInUse(content.code)) {
            addCellPicture(cell, "res/mainmenu/bg_used.png", middle).setScale(large ? 1 : 0.6f);
        }
        return;
    }
    addCellText(cell, localText("ls03094", "×") + formatNumber(content.count, kMost), large ? 20 : 12,
                {size.width / 2, large ? 17.0f : 13.0f}, kCellText);
    if (mydata->list_tab == TAB_STORED_BUILDINGS) {
        addCellBadges(cell, color, grade);
        addSpecialMark(cell, id, large ? kLargeMark : kStripMark);
    }
}

// entries is the number before folding: three equal houses fill one cell but count as three
// against the limit. The small list has no room given to notice or count.
void showCount(const ListWindow& list, int entries)
{
    const int tab = mydata->list_tab;
    if (!list.large() || tab > TAB_ITEMS) {
        return;
    }
    const auto& lines = kNotices[tab - 1];
    list.showNotice("Panel_noticeBuild", {lines[0], lines[1]});
    if (engine::Node* panel = list.panel("Panel_storage_count")) {
        panel->setVisible(true);
        setChildText(panel, "Text_storage_cout",
                     formatNumber(entries, kMost) + " / " +
                         formatNumber(tab == TAB_STORED_BUILDINGS ? mynetdata->max_storage : kMost, kMost));
    }
}

void openStorage(gameScene& town, int tab)
{
    deselectAll();
    // set_stragewindow refuses other modes and takes the tab from mydata, so both are set before
    // the list gets its size.
    mydata->scene_mode = mydata->list_mode = SCENE_STORAGE_LIST;
    mydata->list_tab = tab;
    town.set_listSize(1);
    playSound(SE_DECIDE);
}

// ---- giving up what is stored ----

// Takes as many as there are and the stamina allows; their server ids.
std::vector<int> giveUp(gameScene& town, int code, int count, int action, const Price& each, Price& total)
{
    std::vector<int> ids;
    for (auto object = strage_objects.begin(); object != strage_objects.end() && int(ids.size()) < count;) {
        if (codeOf(**object) != code) {
            ++object;
            continue;
        }
        // It is told whether an earlier object of this run has already been given up, and lives
        // until this object's turn ends.
        const SomeDone some(!ids.empty(), action);
        // Payment comes before removal. If it is refused, the object stays stored and the run ends
        // with what was done so far: asked for 3 with stamina for 2, two ids come back and total
        // holds two shares.
        if (!town.pays(each)) {
            break;
        }
        // The id and the record of the object's state are taken before erase, which may destroy
        // the object. erase returns the next one, so the loop doesn't step on by itself.
        ids.push_back((*object)->instance_id);
        total += each;
        total.changes.push_back(asItStands(**object));
        object = strage_objects.erase(object);
    }
    return ids;
}

// Called after giving up, also when nothing could be paid for, so the confirm mode is left in
// either case. The list keeps the size it had.
void backToList(gameScene& town)
{
    mydata->list_index = -1;
    mydata->scene_mode = SCENE_STORAGE_LIST;
    town.set_listSize(mydata->list_big);
}

} // namespace

void gameScene::button_strage_Action(engine::Widget*)
{
    if (!takesMenuTap() || mydata->scene_mode != SCENE_PLAY) {
        // A tap that isn't taken drops the lock too; otherwise it would narrow the next ordinary
        // opening to drinks.
        mydata->list_lock = false;
        return;
    }
    // A locked opening goes straight to the items and leaves a waiting shortcut untouched.
    openStorage(*this, mydata->list_lock ? int(TAB_ITEMS) : tabToOpen());
    storage_count_change(0);
    mydata->storage_seen_by = engine::HandlerScope::number();
    // Cleared only after tabToOpen has read it, so the items tab is preferred once for new items.
    engine::settings().setInt("new_strage", 0);
    engine::settings().flush();
}

void gameScene::central_strage_action()
{
    if (!tutorialDone() || mydata->scene_mode != SCENE_PLAY) {
        return;
    }
    // The camera goes to a fixed place first, whatever part of the town was in view.
    mydata->camera_x = -320;
    mydata->camera_y = -680;
    openStorage(*this, TAB_CUSTOM_PARTS);
}

void gameScene::set_stragewindow()
{
    const SceneMode mode = mydata->scene_mode;
    const int tab = mydata->list_tab;
    // The list is also drawn behind the confirm dialog and while a stored object is being placed.
    // The tab check keeps the column index within what fillTable can fill.
    if ((mode != SCENE_STORAGE_LIST && mode != SCENE_STORAGE_CONFIRM && mode != SCENE_STORAGE_PLACE) ||
        tab < TAB_STORED_BUILDINGS || tab > TAB_BACKGROUNDS) {
        return;
    }
    const int entries = fillTable();
    const std::vector<ListCell> cells = gatherCells(entries);
    ListWindow list(*this, int(cells.size()));
    for (int place = list.first(); place < list.end(); ++place) {
        const ListCell& content = cells[std::size_t(place)];
        // The cell is given its table row, not its place in the list. After A, A, B the second
        // cell has place 1 but row 2, and the row is what finds the code of B.
        fillCell(list.addCell(place, content.row), content, list.large());
    }
    list.show();
    list.tellEmpty("ls02007", "現在、このカテゴリーには何も格納されていません。");
    showCount(list, entries);
}

void gameScene::select_storageConfirm(int x, int y, int row)
{
    // The row is checked before it indexes the table. Since the mode changes below, a second tap
    // can't open another dialog over the first.
    if (row < 0 || row >= kListRows || mydata->scene_mode != SCENE_STORAGE_LIST) {
        return;
    }
    const int code = build_list_objects[std::size_t(row)][std::size_t(mydata->list_tab)];
    auto dialog = gameDialog::create(DIALOG_STORED_OBJECT, searchImageBuildName(storedKind(code).id), "");
    dialog->buildObjectX(x);
    dialog->buildObjectY(y);
    dialog->buildObjectID(code);
    dialog->showOn(this, Z_CARD);
    mydata->scene_mode = SCENE_STORAGE_CONFIRM;
    mydata->list_index = row;
    mydata->placing_code = code; // the list may change before the object is taken out
}

void gameScene::storage_sell(int code, int count, int price)
{
    // A Price is a cost, so what the player gains is negative: an object sold for 100 enters as
    // -100 coins, beside the stamina it takes.
    const Price each{.coins = -price,
                     .stamina = check_stamina_use(ACTION_SELL),
                     .awards = {{AWARD_SOLD, 1}},
                     .actions = doneTo(storedKind(code).id, ACTION_SELL)};
    Price total;
    const std::vector<int> sold = giveUp(*this, code, count, ACTION_SELL, each, total);
    // Without a single paid object there is nothing to report, and no request is sent.
    if (!sold.empty()) {
        game_cont->user_build_sell(sold, total);
    }
    backToList(*this);
}

void gameScene::storage_point(int code, int count, int points)
{
    // Works like storage_sell, but the gain is in recycle points and no award is counted.
    const Price each{.recycle_points = -points,
                     .stamina = check_stamina_use(ACTION_EXCHANGE),
                     .actions = doneTo(storedKind(code).id, ACTION_EXCHANGE)};
    Price total;
    const std::vector<int> exchanged = giveUp(*this, code, count, ACTION_EXCHANGE, each, total);
    if (!exchanged.empty()) {
        game_cont->user_build_rpoint(exchanged, total);
    }
    backToList(*this);
}
