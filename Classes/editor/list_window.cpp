/*
 * Builds the list window in its two shapes, a strip or a large list in pages, and keeps tabs,
 * pages and scrolling in step with it. gameScene::set_listSize opens or changes a list: it settles
 * shape and tab, then calls the filling method of the mode. Page turns and refreshList fill again
 * through fillAgain and keep the tab. A filling method makes a ListWindow, whose constructor
 * empties and measures, then adds cells and calls show. What must last between fillings lives in
 * mydata, since a ListWindow serves for one filling only.
 */
#include "editor/list_window.h"

#include "editor/presents.h"
#include "phone/game_sound.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "scene/town_widgets.h"
#include "widgets/cells.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"
#include "widgets/scroll_bar.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kLargeTag = 40, kBackingTag = 158;
constexpr int kColumns = 5;
constexpr int kCellZ = 101;
constexpr float kStripGap = 10, kRowGap = 20;
constexpr float kArrowStep = 88; // a cell of the strip and its gap
constexpr engine::Color kChosenTab{255, 255, 255}, kOtherTab{128, 128, 128};

bool isOfShop(SceneMode mode)
{
    return mode == SCENE_BUILD_LIST || mode == SCENE_BUILD_CONFIRM || mode == SCENE_BUILD_PLACE;
}

bool isOfStorage(SceneMode mode)
{
    return mode == SCENE_STORAGE_LIST || mode == SCENE_STORAGE_CONFIRM || mode == SCENE_STORAGE_PLACE;
}

bool isStorageTab(int tab)
{
    return tab >= TAB_STORED_BUILDINGS && tab <= TAB_BACKGROUNDS;
}

bool modeHasTab(SceneMode mode, int tab)
{
    // The comparisons rest on the order of the tabs' numbers, so a tab put in between or moved
    // changes which modes show it.
    switch (mode) {
    case SCENE_DESIGN:
    case SCENE_DESIGN_SELECTED:
        return false;
    case SCENE_BUILD_LIST:
    case SCENE_BUILD_PLACE:
        return tab >= TAB_RECOMMENDED;
    case SCENE_STORAGE_LIST:
    case SCENE_STORAGE_PLACE:
        return isStorageTab(tab);
    case SCENE_STOCK_LIST:
    case SCENE_STOCK_PLACE:
        return tab > TAB_RECOMMENDED;
    case SCENE_PRESENTS:
        return tab == TAB_PRESENTS;
    default:
        return tab != TAB_PRESENTS;
    }
}

void showTabs(const engine::Node& window)
{
    const SceneMode mode = mydata->scene_mode;
    for (int tab = 0; tab < TAB_COUNT; ++tab) {
        // Both pictures of a tab are set each time, so the one of the other shape disappears. With
        // a strip, tab 3 shows its small picture and hides its large one; the tab of presents
        // shows only its large one.
        for (const bool large : {false, true}) {
            engine::Sprite* sprite = spriteOfTab(window, tab, large);
            if (sprite) {
                sprite->setVisible(modeHasTab(mode, tab) &&
                                   large == (mydata->list_big || tab == TAB_PRESENTS));
                sprite->setColor(tab == mydata->list_tab || tab == TAB_PRESENTS ? kChosenTab : kOtherTab);
            }
        }
    }
}

// The tab that the tutorial wants, else the one that was shown.
int buildTab()
{
    const int wanted = lesson().building.tab;
    // A wanted tab of 0 means that the lesson doesn't care. Tabs below TAB_RECOMMENDED aren't
    // shown in the shop, so a tab left over from another list is raised to it.
    return wanted != 0 ? wanted : std::max(mydata->list_tab, int(TAB_RECOMMENDED));
}

void setBright(engine::Button* button, bool bright)
{
    if (button) {
        // A dark button stays enabled: it shows where one is, but still takes taps.
        button->setEnabled(true);
        button->setBright(bright);
    }
}

// Null if any step on the way is missing from the layout, as with largeView. Who asks has to
// check.
engine::ScrollView* stripView(const gameScene& town)
{
    engine::Node* strip = town.main_Build_UI ? town.main_Build_UI->child(kStripTag) : nullptr;
    return strip ? strip->find<engine::ScrollView>("ScrollView_small") : nullptr;
}

engine::ScrollView* largeView(const engine::Node* window)
{
    const engine::Node* holder = window ? window->child("ScrollView_null") : nullptr;
    return holder ? holder->find<engine::ScrollView>("ScrollView_big") : nullptr;
}

engine::ScrollView* viewOnShow(const gameScene& town)
{
    const engine::Node* lists = town.main_Build_UI;
    return mydata->list_big ? largeView(lists ? lists->child(kLargeTag) : nullptr) : stripView(town);
}

// By one view, ending with a whole cell at the edge.
void jumpStrip(const gameScene& town, int way)
{
    engine::ScrollView* view = stripView(town);
    const SceneMode mode = mydata->scene_mode;
    if (view && (mode == SCENE_DESIGN || mode == SCENE_BUILD_LIST || mode == SCENE_STORAGE_LIST ||
                 mode == SCENE_STOCK_LIST)) {
        // The inner node moves left as the list scrolls right, so its x is negative and is turned
        // round here.
        const float width = view->size().width, scrolled = -view->innerPosition().x;
        float target = scrolled + float(way) * width;
        if (target > 0 && target < view->innerSize().width - width) {
            // The start is rounded to whole cells, then the way is added. With a width of 500 and
            // 100 scrolled, 100 / 88 rounds to 1 cell, so the jump goes to 88 + 500 = 588 instead
            // of 600. Targets at or beyond either end aren't rounded.
            target = std::floor(scrolled / kArrowStep + 0.5f) * kArrowStep + float(way) * width;
        }
        view->setInnerPosition({-target, view->innerPosition().y});
    }
    playSound(SE_DECIDE);
}

// The storage may no longer hold what an open card is about.
void leaveEmptyCard()
{
    const int code = mydata->placing_code;
    const auto [id, color, grade] = storedKind(code);
    // If none is left, the cards about it close, and the mode returns to the list, as there is
    // nothing to confirm.
    if (searchStrageObject_id(id, grade, color) == 0) {
        gameDialog::closeAll([code](const gameDialog& dialog) { return dialog.m_buildObjectID == code; });
        mydata->list_index = -1;
        mydata->scene_mode = SCENE_STORAGE_LIST;
    }
}

void fillAgain(gameScene& town)
{
    switch (mydata->scene_mode) {
    case SCENE_BUILD_LIST:
    // While a card is open the list behind it is filled as well.
    case SCENE_BUILD_CONFIRM:
        town.set_buildwindow();
        break;
    case SCENE_STORAGE_CONFIRM:
        // It has to come before the filling, because it may change the mode.
        leaveEmptyCard();
        town.set_stragewindow();
        break;
    case SCENE_STORAGE_LIST:
        town.set_stragewindow();
        break;
    case SCENE_STOCK_LIST:
        town.set_tmpstockwindow();
        break;
    case SCENE_PRESENTS:
        town.set_presentBox();
        break;
    default:
        break;
    }
}

void turnPage(gameScene& town, int way)
{
    const int page = mydata->list_page + way;
    // The page before the first and the one after the last are refused without a sound, as is any
    // turn during the tutorial.
    if (!tutorialDone() || page < 1 || page > mydata->list_page_count) {
        return;
    }
    // It is set before the filling, where lay reads it to find the first cell.
    mydata->list_page = page;
    fillAgain(town);
    playSound(SE_DECIDE);
}

} // namespace

// ---- filling a list ----

ListWindow::ListWindow(gameScene& town, int entries)
    : m_town(town), m_strip(town.main_Build_UI->child(kStripTag)),
      m_window(town.main_Build_UI->child(kLargeTag)),
      m_view(mydata->list_big ? largeView(m_window) : stripView(town)),
      m_cell(engine::make<engine::Sprite>(mydata->list_big ? "res/mainmenu/big_list_state.png"
                                                           : "res/mainmenu/small_list_state.png")
                 ->size()),
      m_entries(entries), m_end(m_view ? entries : 0), m_large(mydata->list_big)
{
    // Without a view m_end stays 0, so the filling loop never runs and addCell, which needs the
    // view, isn't reached.
    if (m_view) {
        m_view->removeAllChildren();
        // A longer list from before would otherwise leave its scroll range behind.
        m_view->setInnerSize(m_view->size());
    }
    if (town.scrollBar) {
        // The pointer is cleared along with the bar, because the scroll handler and refreshList
        // use it whenever it isn't null.
        std::exchange(town.scrollBar, nullptr)->removeFromParent();
    }
    // All that only some lists need is hidden first, so each list just shows its own. Panels must
    // therefore be shown after the constructor, not before.
    showNodes({m_strip, m_window, town.main_Build_UI->child(kBackingTag), panel(PANEL_EMPTY),
               panel(PANEL_HEADER), panel("Panel_noticePresent"), panel("Panel_noticeBuild"),
               panel("Panel_storage"), panel("Panel_storage_count")},
              false);
    showNodes(
        {town.widgets->Button_Cancel, town.widgets->Button_Big_Cancel, town.widgets->Button_change_build,
         town.widgets->Button_change_strage, town.widgets->Button_Switch, town.widgets->Button_change_temp,
         town.widgets->Button_Big_change_build, town.widgets->Button_Big_change_strage,
         town.widgets->Button_Big_change_temp, town.widgets->Button_Debug, town.widgets->Button_build_close,
         town.widgets->Button_design_rotate, town.widgets->Button_design_add},
        false);
    lay();
}

engine::Node* ListWindow::panel(int tag) const
{
    return m_window ? m_window->child(tag) : nullptr;
}

engine::Node* ListWindow::panel(std::string_view name) const
{
    return m_window ? m_window->child(name) : nullptr;
}

// Makes room for the cells that are shown.
void ListWindow::lay()
{
    if (!m_view) {
        return;
    }
    if (!m_large) {
        // Each cell takes its width and one gap, half of it on either side. Cells 78 wide take 88
        // each: three entries need 264, and addCell puts their middles at 44, 132 and 220.
        m_view->setInnerSize({float(m_entries) * (m_cell.width + kStripGap), m_view->size().height});
        m_view->jumpToLeft();
        return;
    }
    // Rounded up: one entry more than kPageCells gives 2 pages. An empty list still has 1, so that
    // the clamp below has a valid range.
    mydata->list_page_count = std::max((m_entries + kPageCells - 1) / kPageCells, 1);
    // Entries may have gone since the last filling, and with them the page that was shown.
    mydata->list_page = std::clamp(mydata->list_page, 1, mydata->list_page_count);
    m_first = (mydata->list_page - 1) * kPageCells;
    m_end = std::min(m_entries, m_first + kPageCells);
    // The header lies over the view's lower end. On flat screens two rows get smaller to fit above it.
    const engine::Node* header = panel(PANEL_HEADER);
    // The header's size counts even though the constructor has just hidden it.
    const float covered = header ? header->size().height : 0;
    const engine::Size room = m_view->size();
    const float twoRows = 2 * (m_cell.height + kRowGap) - kRowGap / 2;
    // Two rows have to fit above the header, and the list is never enlarged. With cells 200 high
    // two rows need 2 * 220 - 10 = 430; a view 500 high with 113 covered leaves 387, so the scale
    // is 0.9.
    const float scale = std::min(1.0f, (room.height * m_view->scale() - covered) / twoRows);
    // The size grows as the scale shrinks, so the view fills the same area on the stage: 500 / 0.9
    // = 555.6, drawn at 0.9. As the old scale is multiplied in first, filling again starts from
    // 500 and gives the same result.
    m_view->setSize({room.width * m_view->scale() / scale, room.height * m_view->scale() / scale});
    m_view->setScale(scale);
    m_view->setInnerSize(m_view->size());
    // The tutorial's list stands still.
    if (m_entries > kColumns && lesson().allows(MAY_LEAVE)) {
        const int rows = (m_end - m_first + kColumns - 1) / kColumns;
        // The covered part is added in the view's own units, so that the last row can be scrolled
        // clear of the header. With the numbers above, two rows give 113 / 0.9 - 10 + 440 = 555.6,
        // just the height of the view.
        m_view->setInnerSize(
            {m_view->size().width, covered / scale - kRowGap / 2 + float(rows) * (kRowGap + m_cell.height)});
    }
    m_view->jumpToTop();
}

engine::Sprite& ListWindow::addCell(int place, int row)
{
    auto cell = engine::make<engine::Sprite>(m_large ? "res/mainmenu/big_list_state.png"
                                                     : "res/mainmenu/small_list_state.png");
    if (m_large) {
        const int onPage = place - m_first;
        // Large cells hang from their top edge. The eighth cell of a page, onPage 7, lands in
        // column 2 of row 1, both counted from 0. The height comes from the inner size, so lay
        // must have run.
        cell->setAnchor(0.5f, 1);
        cell->setPosition(m_view->size().width / kColumns * (float(onPage % kColumns) + 0.5f),
                          m_view->innerSize().height - kRowGap / 2 -
                              float(onPage / kColumns) * (m_cell.height + kRowGap));
    } else {
        cell->setPosition((m_cell.width + kStripGap) * (float(place) + 0.5f), m_view->size().height / 2);
    }
    // The row becomes the tag, by which cellAt tells cells from other children and a tap finds its
    // entry.
    return *m_view->add(cell, kCellZ, row);
}

void ListWindow::show()
{
    if (m_large) {
        showNodes({m_window, m_town.main_Build_UI->child(kBackingTag), m_town.widgets->Button_build_close},
                  true);
        // While the list is locked, this button is missing from the large list.
        showNodes({m_town.widgets->Button_Big_Cancel}, !mydata->list_lock);
        showPages();
    } else {
        showNodes({m_strip, m_town.widgets->Button_Debug, m_town.widgets->Button_Cancel,
                   m_town.widgets->Button_change_build, m_town.widgets->Button_change_strage,
                   m_town.widgets->Button_change_temp},
                  true);
    }
    const SceneMode mode = mydata->scene_mode;
    // The button of the list that is open goes dark, the others stay bright.
    setBright(m_town.widgets->Button_change_build, !isOfShop(mode));
    setBright(m_town.widgets->Button_change_strage, !isOfStorage(mode));
    setBright(m_town.widgets->Button_change_temp, mode != SCENE_STOCK_LIST && mode != SCENE_STOCK_PLACE);

    if (!m_view) {
        return;
    }
    listenToTaps(m_town, *m_view);
    m_town.scrollBar = ScrollBarView::create(m_view, 0, 1);
    // It keeps hold of the town and not of this object, which is gone once the list is filled. The
    // bar is tested each time, since the next filling takes it away before it makes a new one.
    m_view->onScroll([&town = m_town](engine::ScrollView&, engine::ScrollEvent event) {
        if (event == engine::ScrollEvent::Scrolling && town.scrollBar) {
            town.scrollBar->refresh();
        }
    });
}

void ListWindow::tellEmpty(const char* key, const char* japanese) const
{
    // It does nothing for a list with entries, so it can be called without asking first.
    if (m_entries > 0 || !m_view) {
        return;
    }
    const std::string text = localText(key, japanese);
    if (!m_large) {
        constexpr int kSize = 16;
        // With no entries lay has made the strip 0 wide; the label needs the full width to stand
        // in the middle.
        m_view->setInnerSize(m_view->size());
        auto* label = m_view->add(createLabel(text, kSize), kCellZ);
        label->setTextColor(kCellText);
        label->setPosition(m_view->size().width / 2, m_view->size().height / 2);
    } else if (engine::Node* empty = panel(PANEL_EMPTY)) {
        setChildText(empty, "Text_6", text);
        empty->setVisible(true);
    }
}

void ListWindow::showNotice(std::string_view panelName, std::initializer_list<Notice> lines) const
{
    if (engine::Node* notice = panel(panelName)) {
        notice->setVisible(true);
        for (const Notice& line : lines) {
            setChildText(notice, line.name, localText(line.key, line.japanese));
        }
    }
}

void ListWindow::showPages()
{
    engine::Node* pages = panel(PANEL_PAGES);
    if (!pages) {
        return;
    }
    pages->setVisible(true);
    const char* of = isOfShop(mydata->scene_mode) ? "/" : " / ";
    setChildText(pages, "Text_page",
                 formatNumber(mydata->list_page) + of + formatNumber(mydata->list_page_count));
    // The arrows vanish at the first and the last page. As in show, the handler keeps the town
    // alone, because a click comes long after this object is gone.
    const auto bind = [&](const char* name, void (gameScene::*handler)(engine::Widget*), bool shown) {
        if (auto* button = pages->find<engine::Button>(name)) {
            button->setVisible(shown);
            button->onClick([&town = m_town, handler](engine::Widget& tapped) { (town.*handler)(&tapped); });
        }
    };
    bind("Button_pageLeft", &gameScene::button_list_left_Action, mydata->list_page > 1);
    bind("Button_pageRight", &gameScene::button_list_right_Action,
         mydata->list_page < mydata->list_page_count);
}

// ---- the window itself ----

engine::Sprite* spriteOfTab(const engine::Node& window, int tab, bool large)
{
    // The two shapes differ only in the first letter: tab 3 is "Tab_3" in the large list and
    // "tab_3" in the strip.
    return window.find<engine::Sprite>((large ? "Tab_" : "tab_") + std::to_string(tab));
}

void gameScene::set_listSize(int size)
{
    const SceneMode mode = mydata->scene_mode;
    // While a card asks for confirmation, or without any list, size and tab stay as they are.
    if (!main_Build_UI || mode == SCENE_PLAY || mode == SCENE_BUILD_CONFIRM ||
        mode == SCENE_STORAGE_CONFIRM) {
        return;
    }
    mydata->list_page = mydata->list_page_count = 1;
    if (size <= 2) {
        // 1 makes it large, 2 swaps the shape, anything lower makes it a strip. Sizes above 2 skip
        // this and keep the shape, as the 99 from a tapped tab does.
        mydata->list_big = size == 2 ? !mydata->list_big : size == 1;
    }
    switch (mode) {
    case SCENE_BUILD_LIST:
    case SCENE_BUILD_PLACE:
        mydata->list_tab = buildTab();
        set_buildwindow();
        break;
    case SCENE_STORAGE_LIST:
    case SCENE_STORAGE_PLACE:
        // A tab left over from the shop has no place in the storage, so its first tab is taken.
        if (!isStorageTab(mydata->list_tab)) {
            mydata->list_tab = TAB_STORED_BUILDINGS;
        }
        set_stragewindow();
        break;
    case SCENE_STOCK_LIST:
    case SCENE_STOCK_PLACE:
        // Only opening as a strip picks the tab anew; otherwise the tab that was tapped would be
        // overruled.
        if (size == 0) {
            mydata->list_tab = parkedTab();
        }
        set_tmpstockwindow();
        break;
    case SCENE_DESIGN:
    case SCENE_DESIGN_SELECTED:
        set_dasignwindow();
        break;
    case SCENE_PRESENTS:
        askForPresents(*this);
        break;
    default:
        break;
    }
    // Tabs come after the filling, when list_tab and list_big are settled.
    showTabs(*main_Build_UI);

    const bool strip = !mydata->list_big && (mode == SCENE_BUILD_LIST || mode == SCENE_BUILD_PLACE ||
                                             mode == SCENE_STORAGE_LIST || mode == SCENE_STORAGE_PLACE);
    if (widgets->Button_Ok) {
        const char* picture = strip ? "res/mainmenu/btn_peke.png" : "res/mainmenu/btn_back.png";
        widgets->Button_Ok->setPictures(picture, picture);
    }
    showButtons(*this);
}

// Who has scrolled stays where he is.
void gameScene::refreshList()
{
    engine::ScrollView* view = viewOnShow(*this);
    const engine::Vec2 place = view ? view->innerPosition() : engine::Vec2{};
    const float height = view ? view->innerSize().height : 0;
    fillAgain(*this);
    if (view) { // with as much above it as before
        // Cells hang from the top, but the position counts from the bottom, so the change in
        // height is made up for. From y -300 at height 900 to height 680: -300 + 900 - 680 = -80,
        // and y plus height is 600 before and after.
        view->setInnerPosition({place.x, place.y + height - view->innerSize().height});
    }
    // The bar was made during the filling, before the place was restored, and has to catch up.
    if (scrollBar) {
        scrollBar->follow();
    }
}

void gameScene::button_list_left_Action(engine::Widget*)
{
    turnPage(*this, -1);
}

void gameScene::button_list_right_Action(engine::Widget*)
{
    turnPage(*this, 1);
}

void gameScene::button_arrow_left_Action(engine::Widget*)
{
    jumpStrip(*this, -1);
}

void gameScene::button_arrow_right_Action(engine::Widget*)
{
    jumpStrip(*this, 1);
}

void gameScene::button_build_cancel_Action(engine::Widget*)
{
    if (tutorialDone()) {
        playSound(SE_DECIDE);
        // 2 swaps between strip and large list; the list stays open.
        set_listSize(2);
    }
}

bool gameScene::checkPanelTouch(int x, int y)
{
    if (!main_Build_UI) {
        return false;
    }
    const engine::Node* strip = main_Build_UI->child(kStripTag);
    if (mydata->list_big || !strip) {
        // A large list takes every touch, wherever it is. Without a strip, a small one takes none.
        return mydata->list_big;
    }
    const float dx = float(x) - std::trunc(strip->x()), dy = float(y) - std::trunc(strip->y());
    // The strip's x is its middle, and the edges don't count. If scaling changes nothing, a strip
    // at 480, 60 takes x from 181 to 779 and y from 21 to 159.
    return std::fabs(dx) < calcScreenScaleWidth(300) && dy > -calcScreenScaleHeight(40) &&
           dy < calcScreenScaleHeight(100);
}
