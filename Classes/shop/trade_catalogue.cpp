// The catalogue of buildings and items that points and money buy.
#include "engine/actions.h"
#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/catalogue_lookups.h"
#include "records/master_data.h"
#include "records/player_state.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "shop/premium_menu.h"
#include "widgets/cells.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"
#include "widgets/scroll_bar.h"

#include <algorithm>

namespace {

constexpr int kColumns = 5;
constexpr float kRowGap = 20;
constexpr int kCellZ = 100;
constexpr const char* kCellPicture = "res/mainmenu/big_list_state.png";
constexpr engine::Color kPressed{192, 192, 192}, kOtherTab{192, 192, 192};
constexpr engine::Color kPrice{174, 72, 16, 255};
constexpr float kIconWidth = 20;
constexpr engine::Size kItemPicture{100, 58}; // between name and price

// Tints only the background but scales the whole cell, so picture and texts shrink along with it.
// It relies on the background being the first child, as addCell() arranges.
void pressCell(engine::Widget& cell, engine::TouchPhase phase)
{
    engine::Node* back = cell.children().front().get();
    switch (phase) {
    case engine::TouchPhase::Began:
        back->setColor(kPressed);
        cell.run(engine::scaleTo(0.05f, 0.9f));
        break;
    case engine::TouchPhase::Ended:
        back->setColor(engine::kWhite);
        // Grows a little past full size and settles at 1, so the release is felt as a bounce.
        cell.run(engine::sequence({engine::scaleTo(0.05f, 1.15f), engine::scaleTo(0.08f, 1)}));
        break;
    // A touch that turns into scrolling ends here and not in Ended; without this case the cell
    // would stay small and grey.
    case engine::TouchPhase::Cancelled:
        back->setColor(engine::kWhite);
        cell.run(engine::scaleTo(0.05f, 1));
        break;
    default:
        break;
    }
}

void addPrice(engine::Sprite& cell, int price, const std::string& currency)
{
    std::string picture;
    searchShopTypeIconName(picture, currency);
    engine::Sprite& icon = addCellPicture(cell, picture, {25, 24});
    // A picture without width would mean a division by zero. Otherwise the icon is scaled to a
    // width of 20: one 40 wide gets a scale of 0.5.
    if (icon.size().width > 0) {
        icon.setScale(kIconWidth / icon.size().width);
    }
    // Anchored at its right edge, so longer prices grow to the left, towards the icon, and not out
    // of the cell.
    addCellText(cell, formatNumber(price), 17, {cell.size().width - 20, 24}, kPrice).setAnchor(1, 0.5f);
}

void fillBuildingCell(engine::Sprite& cell, const ShopData& offer)
{
    const int id = offer.object_id;
    const engine::Vec2 middle{cell.size().width / 2, cell.size().height / 2 + 3};
    // Shown at level 1. The object's own offset is added to the middle of the cell, which lies 3
    // above the true centre.
    engine::Sprite& picture = addCellObject(cell, id, 1, 1, middle + searchOffset(id, 1));
    setThumbnailScale(&picture, id, 100, 64, searchListRate(id, 1));
    addCellName(cell, searchImageBuildName(id));
    addPrice(cell, offer.object_price, offer.shop_type);
    addSpecialMark(cell, id, kLargeMark);
}

} // namespace

void gamePremiumMenu::fillTicketCell(engine::Sprite& cell, const itemShopData& offer)
{
    std::string picture;
    searchItemName(picture, offer.item_id);
    fitPicture(addCellPicture(cell, picture, {cell.size().width / 2, cell.size().height / 2}), kItemPicture,
               100);
    addCellName(cell, itemName(offer.item_id));
    addPrice(cell, offer.item_price, offer.shop_type);
}

std::string gamePremiumMenu::itemName(int item_id)
{
    std::string name;
    searchItemNameStr(name, item_id);
    return name;
}

// Fills item_shop_data and connects the tabs and arrows. It appends without clearing, so a second
// call would list every offer twice.
void gamePremiumMenu::wireCatalogue()
{
    for (const picojson::value& row : masterRows("master_item_shop")) {
        // A missing price becomes -1 and thus can't be mistaken for a price of 0.
        const itemShopData offer{columnInt(row, "item_shop_display_id"), columnInt(row, "item_id"),
                                 columnText(row, "shop_type"), columnInt(row, "item_price", -1),
                                 columnInt(row, "item_purchaselimit")};
        // Offers in an unknown currency or for an item that master_item lacks are left out here,
        // so the cells and dialogs never meet them.
        if (hasPrice(offer) && findMasterRow("master_item", "item_id", offer.item_id)) {
            item_shop_data.push_back(offer);
        }
    }
    for (const auto& [name, tab] :
         {std::pair{"Button_itemBuilding", Buildings}, {"Button_itemTicket", Tickets}}) {
        setButtonIn(m_tradePanel, name, [this, tab](engine::Widget*) {
            // Tabs react only while the catalogue itself is on show, not during a trade dialog. A
            // tap on the current tab does nothing and keeps the page.
            if (m_state != tab && (m_state == Buildings || m_state == Tickets)) {
                // Must come before openCatalogue(), which draws the list for the page set here.
                m_page = 0;
                openCatalogue(tab);
                playSound(SE_DECIDE);
            }
        });
    }
    setButtonIn(m_tradePanel, "Button_left", [this](engine::Widget*) { turnPage(-1); });
    setButtonIn(m_tradePanel, "Button_right", [this](engine::Widget*) { turnPage(1); });
}

// Starts with the buildings but leaves the page number alone; set_itemTradeList() brings it back
// into range if needed.
void gamePremiumMenu::button_itemTrade_Action(engine::Widget*)
{
    if (acceptService()) {
        openCatalogue(Buildings);
        playSound(SE_DECIDE);
    }
}

void gamePremiumMenu::openCatalogue(State tab)
{
    // m_state moves on when a dialog opens, while m_backState keeps the tab. The list and its
    // cells therefore go by m_backState.
    m_state = m_backState = tab;
    for (const auto& [name, shows] :
         {std::pair{"Button_itemBuilding", Buildings}, {"Button_itemTicket", Tickets}}) {
        if (engine::Node* button = m_tradePanel ? m_tradePanel->child(name) : nullptr) {
            button->setColor(shows == tab ? engine::kWhite : kOtherTab);
        }
    }
    show("ItemTrade_panel", true);
    set_itemTradeList();
}

void gamePremiumMenu::turnPage(int by)
{
    // Rounded up: if a page held 12 cells, 25 rows would give 36 / 12 = 3 pages. Without rows
    // there are 0 pages and neither direction passes the check.
    const int pages = (int(m_rows.size()) + kPageCells - 1) / kPageCells;
    if (m_page + by >= 0 && m_page + by < pages) {
        m_page += by;
        set_itemTradeList();
    }
    playSound(SE_DECIDE);
}

// Only the cells of the page on show are made.
void gamePremiumMenu::set_itemTradeList()
{
    m_rows.clear();
    if (m_backState == Buildings) { // the rarest first, here and in the building shop
        // Sorts the shared shopdata itself, and m_rows then holds positions in that order.
        // Anything that reorders shopdata later makes these rows point to other buildings, so they
        // are collected anew after each sort. Equal rarities keep their order.
        std::ranges::stable_sort(shopdata, ShopData::rared_up);
        for (int row = 0; row < std::ssize(shopdata); ++row) {
            if (shopdata[std::size_t(row)]->shop_type == "citymedal") {
                m_rows.push_back(row);
            }
        }
    } else {
        // Items are cut off at one page, so this tab has no second page to turn to.
        for (int row = 0; row < std::min<int>(int(item_shop_data.size()), kPageCells); ++row) {
            m_rows.push_back(row);
        }
    }
    // At least one page even for an empty list: the text then reads 1 / 1, and the clamp below
    // gets a valid range.
    const int count = int(m_rows.size()), pages = std::max((count + kPageCells - 1) / kPageCells, 1);
    // The list may have become shorter since the page was chosen, so the number is corrected
    // before the arrows and the text use it.
    m_page = std::clamp(m_page, 0, pages - 1);
    showIn(m_tradePanel, "Button_left", m_page > 0);
    showIn(m_tradePanel, "Button_right", m_page + 1 < pages);
    setChildText(m_tradePanel, "Text_45", formatNumber(m_page + 1) + " / " + formatNumber(pages));

    auto* list = m_tradePanel ? m_tradePanel->find<engine::ScrollView>("ScrollView_itemList") : nullptr;
    if (!list) {
        return;
    }
    // The last page may be partly filled: with 12 cells per page, 25 rows leave one cell on the
    // third. An empty list gives 0, and no cell is made.
    const int first = m_page * kPageCells, shown = std::min(count - first, kPageCells);
    // Has to run before the cells are added, because it removes the old ones and sets the inner
    // height from which addCell() measures.
    layCells(*list, shown);
    for (int place = 0; place < shown; ++place) {
        addCell(*list, place, m_rows[std::size_t(first + place)]);
    }
}

// Rows of five; below the last one the bar with the wallet keeps its place.
void gamePremiumMenu::layCells(engine::ScrollView& list, int cells)
{
    // This sprite is made only to measure a cell and isn't added to the list.
    const engine::Size cell = engine::make<engine::Sprite>(kCellPicture)->size(), view = list.size();
    const engine::Node* bar = m_tradePanel->child("Panel_19");
    list.removeAllChildren();
    // Rows are rounded up, so 12 cells make (12 + 4) / 5 = 3 rows. Each takes its height plus one
    // gap; half a gap is taken off again, and the height of the bar is added below.
    list.setInnerSize({view.width, (bar ? bar->size().height : 0) - kRowGap / 2 +
                                       float((cells + kColumns - 1) / kColumns) * (kRowGap + cell.height)});
    list.jumpToTop();
    // The bar is replaced with each new list, since it has to match the new inner size.
    if (m_scrollBar) {
        m_scrollBar->removeFromParent();
    }
    m_scrollBar = ScrollBarView::create(&list, 0, 1);
    list.onScroll([this](engine::ScrollView&, engine::ScrollEvent event) {
        // The bar is held weakly, so it is tested before use: the list can still scroll after the
        // bar is gone.
        if (event == engine::ScrollEvent::Scrolling && m_scrollBar) {
            m_scrollBar->refresh();
        }
    });
}

void gamePremiumMenu::addCell(engine::ScrollView& list, int place, int row)
{
    auto back = engine::make<engine::Sprite>(kCellPicture);
    const engine::Size size = back->size();
    // The spare width is shared among the columns, with half a gap at either edge. In a list 700
    // wide with cells of 120 the gap is 20, and the centres lie at 70, 210 and so on up to 630.
    const float gap = (list.size().width - kColumns * size.width) / kColumns;
    auto cell = engine::make<engine::Button>();
    cell->setSize(size);
    cell->setAnchor(0.5f, 0.5f);
    // Places run from left to right and then down: place 7 is the third column of the second row.
    // Heights count from the bottom, so each row is subtracted from the inner height.
    cell->setPosition((size.width + gap) * (float(place % kColumns) + 0.5f),
                      list.innerSize().height - kRowGap / 2 -
                          float(place / kColumns) * (size.height + kRowGap) - size.height / 2);
    back->setPosition(size.width / 2, size.height / 2);
    // Added first, because pressCell() tints the first child.
    cell->add(back);
    if (m_backState == Buildings) {
        fillBuildingCell(*back, *shopdata[std::size_t(row)]);
    } else {
        fillTicketCell(*back, item_shop_data[std::size_t(row)]);
    }
    cell->onTouch(pressCell);
    // Keeps the row in the offer table, not the place on the page, so the dialog finds the right
    // offer on later pages too.
    cell->onClick([this, row](engine::Widget&) {
        set_itemDialog(row);
        playSound(SE_DECIDE);
    });
    list.add(cell, kCellZ, row);
}
