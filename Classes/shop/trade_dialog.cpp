// One offer of the catalogue: what it is, how many, and the trade itself. The town has it at once; the server
// follows.
#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "scene/notice.h"
#include "shop/premium_menu.h"
#include "town/building_panel.h"
#include "town/building_texts.h"
#include "widgets/celebration.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kHighestLevel = 5;
// The first is the upper end of the count chooser. The second is compared with what the player
// holds before the trade, so the trade is refused from 999 pieces on.
constexpr int kMostAtOnce = 99, kMostHeld = 998;
constexpr int kSparkles = 8;
constexpr engine::Size kPicture{144, 0};

// What can be paid with: its part of a price, what the player has, and how much of a price its label shows.
struct Purse
{
    const char* shop_type;
    // A pointer to member: priceOf fills the matching field of Price through it, so a further
    // currency needs a row in the table and no new branch.
    std::int64_t Price::*part;
    std::string (*text)();
    // Limits the cost in the label alone. The price that is checked, taken and sent comes uncapped
    // from priceOf.
    int cap;
};
// The first column is compared with the shop_type of an offer, letter for letter. An offer of
// another type finds no purse, and hasPrice turns it down.
constexpr Purse kPurses[] = {
    {"coin", &Price::coins, getFormatedCoinStr, 999'999'999},
    {"cristal", &Price::crystals, getFormatedCrystalSmallStr, 9'999},
    {"citymedal", &Price::recycle_points, getFormatedRecyclePointStr, 9'999'999},
    {"cityhall_point", &Price::cityhall_points, getFormatedCentralPointStr, 9'999'999},
};

// Returns null for an unknown currency. The result points into the constant table, so a callback
// may keep it after the call. The string_views make it a comparison of contents, not of addresses.
const Purse* purseOf(const itemShopData& offer)
{
    const auto purse = std::ranges::find(kPurses, std::string_view(offer.shop_type),
                                         [](const Purse& one) { return std::string_view(one.shop_type); });
    return purse == std::end(kPurses) ? nullptr : purse;
}

// Widened before the multiplication: a price of 50,000,000 times 99 is 4,950,000,000, which does
// not fit 32 bits.
std::int64_t costOf(const itemShopData& offer, int count)
{
    return std::int64_t{offer.item_price} * count;
}

// Describes both sides of the trade in one Price. The goods are an item amount with a minus: 3
// pieces at 50 coins each give coins = 150 and items = {id, -3}. The check, the booking and the
// request in tradeTicket all work on this one value.
Price priceOf(const itemShopData& offer, int count)
{
    Price price{.items = {{offer.item_id, -count}}};
    if (const Purse* purse = purseOf(offer)) {
        price.*purse->part = costOf(offer, count);
    }
    return price;
}

// Asks shortOf about the same price that tradeTicket will check, so the count chooser and the
// trade judge alike.
bool affords(const itemShopData& offer, int count)
{
    return shortOf(priceOf(offer, count)) == Short::Nothing;
}

// Counts down from the upper end to the first count that can be paid. With 100 coins and a price
// of 30, 99 down to 4 fail and 3 (90 coins) is returned. The result is 1 even when a single piece
// is too dear; tradeTicket then tells the shortage.
int mostAffordable(const itemShopData& offer)
{
    int count = kMostAtOnce;
    while (count > 1 && !affords(offer, count)) {
        --count;
    }
    return count;
}

// Does nothing when the panel or its sprite is missing, so callers may pass on what openDialog
// gave them.
void showObject(engine::Node* panel, int object_id, int level)
{
    if (auto* sprite = panel ? panel->find<engine::Sprite>("Sprite_item") : nullptr) {
        setObjectPicture(*sprite, object_id, level, 1, kPicture, searchDetailRate(object_id, level));
    }
}

} // namespace

// Zero counts as a price; a negative price or a currency without a purse does not.
bool gamePremiumMenu::hasPrice(const itemShopData& offer)
{
    return purseOf(offer) && offer.item_price >= 0;
}

// Opens the dialog for a row of the list on show. The states of the two lists are the only ones
// accepted, and each branch leaves its state at once, so a second tap while a dialog is open does
// nothing.
void gamePremiumMenu::set_itemDialog(int row)
{
    if (m_state == Buildings && row >= 0 && row < std::ssize(shopdata)) {
        m_state = TradingBuilding;
        // Set before the dialog is filled, as showLevel finds the building through this index;
        // setTicketCount does the same for items.
        m_selectIndex = row;
        askForBuilding(*shopdata[std::size_t(row)]);
    } else if (m_state == Tickets && row >= 0 && row < std::ssize(item_shop_data)) {
        m_state = TradingTicket;
        m_selectIndex = row;
        askForTicket(item_shop_data[std::size_t(row)]);
    }
}

// --- a building ------------------------------------------------------------------------------------

void gamePremiumMenu::askForBuilding(const ShopData& offer)
{
    const int id = offer.object_id;
    engine::Node* panel =
        openDialog("Panel_build", searchImageBuildName(id), {"Button_dialog_decide", "Button_dialog_cancel"});
    // One pair of text fields serves both cases: a plant gets the title for power produced, any
    // other building the one for power used.
    const bool plant = searchImageBuildCategoryType(id) == CATEGORY_PLANT;
    for (const auto& [name, text] :
         {std::pair<const char*, std::string>{"Text_42_Copy", localText("ls02051", "価格：")},
          {"Text_42_Copy_Copy", localText("ls00029", "カテゴリ:")},
          {"Text_42_Copy_Copy_Copy_Copy", localText("ls00032", "サイズ:")},
          {"Text_42_Copy_Copy_Copy_Copy_Copy", localText("ls00034", "収益:")},
          {"Text_elec_title", plant ? localText("ls00102", "発電量:") : localText("ls04005", "消費電力:")},
          {"Text_time_title", localText("ls04006", "回収時間:")},
          {"Text_value", formatNumber(offer.object_price)},
          {"Text_stamina", searchImageBuildCategoryName(id)},
          {"Text_size", sizeText(id)}}) {
        setChildText(panel, name, text);
    }
    // The arrows ask for the neighbouring level without a check of their own; showPreviewLevel
    // drops what is out of range.
    setButtonIn(panel, "Button_left", [this](engine::Widget*) { showPreviewLevel(m_previewLevel - 1); });
    setButtonIn(panel, "Button_right", [this](engine::Widget*) { showPreviewLevel(m_previewLevel + 1); });
    if (panel) {
        showBonusNotice(panel, id);
        if (engine::Node* picture = panel->child("Sprite_item")) {
            // The offset is added to the position from the layout, once per dialog. In showLevel
            // it would add up with each change of level.
            picture->setPosition(picture->position() + searchOffset(id, 1));
        }
    }
    // The dialog before may have been left at another level.
    m_previewLevel = 1;
    showLevel();
}

// Outside 1 to 5 nothing happens, not even the sound.
void gamePremiumMenu::showPreviewLevel(int level)
{
    if (level >= 1 && level <= kHighestLevel) {
        m_previewLevel = level;
        showLevel();
        playSound(SE_DECIDE);
    }
}

// Redraws what depends on the level, with the building taken from m_selectIndex. Decor has no
// arrows at all; other buildings lose the left one at level 1 and the right one at level 5.
void gamePremiumMenu::showLevel()
{
    const int id = shopdata[std::size_t(m_selectIndex)]->object_id;
    const bool grows = !isDecor(id);
    showIn(m_dialogPanel, "Button_left", grows && m_previewLevel > 1);
    showIn(m_dialogPanel, "Button_right", grows && m_previewLevel < kHighestLevel);
    showLevelFigures(m_dialogPanel, id, m_previewLevel);
    showObject(m_dialogPanel, id, m_previewLevel);
}

// Checks first, books afterwards: a return before the slot is filled leaves the player's goods and
// points as they were. Buildings are paid for with recycle points, whatever the purses list.
void gamePremiumMenu::tradeBuilding(const ShopData& offer)
{
    const Price price{.recycle_points = offer.object_price};
    if (const Short lack = shortOf(price); lack != Short::Nothing) {
        refuseTrade(lack);
        return;
    }
    auto& pending = mydata->pending_storage_objects;
    // A 0 marks a free place in the list of objects waiting for storage. Without one, or with the
    // storage itself full, the trade is refused.
    const auto slot = std::ranges::find(pending, 0);
    if (slot == pending.end() || !fitsStorage(offer.object_id, 1)) {
        closeDialog();
        // Back to the list state, or set_itemDialog would ignore the next tap on a row.
        m_state = Buildings;
        showNotice(this, Z_FRONT,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls04008", "格納エラー"),
                    .message = localText("ls04009", "格納制限数を超えています。\n格納を行えません。")});
        return;
    }
    *slot = offer.object_id;
    game_cont->exchange_object(offer.object_shop_display_id, 1, price);
    take(price);
    // Opens the panel of the finished trade; the picture and the stars below belong on that one
    // and so come after it.
    tradeDone("Panel_build_comp", searchImageBuildName(offer.object_id));
    showObject(m_dialogPanel, offer.object_id, 1);
    for (int i = 1; i <= kSparkles; ++i) {
        if (engine::Node* star =
                m_dialogPanel ? m_dialogPanel->child("Sprite_" + std::to_string(i)) : nullptr) {
            twinkle(*star);
        }
    }
}

// --- items -----------------------------------------------------------------------------------------

void gamePremiumMenu::showTicket(const itemShopData& offer, const char* cellName)
{
    // The cell is filled with the offer, so the panel's plain name, value and picture give way to
    // it.
    for (const char* name : {"Text_name", "Text_value", "Sprite_image"}) {
        showIn(m_dialogPanel, name, false);
    }
    if (auto* cell = m_dialogPanel ? m_dialogPanel->find<engine::Sprite>(cellName) : nullptr) {
        fillTicketCell(*cell, offer);
    }
}

void gamePremiumMenu::askForTicket(const itemShopData& offer)
{
    engine::Node* panel =
        openDialog("Panel_ticket", itemName(offer.item_id), {"Button_dialog_decide", "Button_dialog_cancel"});
    showTicket(offer, "Sprite_panel");
    showIn(panel, "Sprite_12", false);
    if (auto* icon = panel ? panel->find<engine::Sprite>("Sprite_12_Copy") : nullptr) {
        // The size the layout gave the icon, read before the texture is replaced; fitPicture fits
        // the new picture to it.
        const engine::Size box = icon->size();
        std::string picture;
        searchShopTypeIconName(picture, offer.shop_type);
        icon->setTexture(picture);
        fitPicture(*icon, box, 100);
    }
    setChildText(panel, "Text_10_Copy_Copy",
                 localText("ls02096", "アイテム交換したチケットは\nアイテム倉庫に格納されます。"));
    // Both arrow callbacks refer to the element of item_shop_data itself, so the list must not be
    // rebuilt while they can be called. The count goes round in a ring: with 100 coins and a price
    // of 30, left from 1 gives 3.
    setButtonIn(panel, "Button_left", [this, &offer](engine::Widget*) {
        setTicketCount(m_ticketCount > 1 ? m_ticketCount - 1 : mostAffordable(offer));
        playSound(SE_DECIDE);
    });
    setButtonIn(panel, "Button_right", [this, &offer](engine::Widget*) {
        const int more = m_ticketCount + 1;
        // The other way round the ring: in that example 4 pieces cost 120, so right from 3 leads
        // back to 1.
        setTicketCount(more <= kMostAtOnce && affords(offer, more) ? more : 1);
        playSound(SE_DECIDE);
    });
    setTicketCount(1);
}

void gamePremiumMenu::setTicketCount(int count)
{
    m_ticketCount = count;
    const itemShopData& offer = item_shop_data[std::size_t(m_selectIndex)];
    setChildText(m_dialogPanel, "Text_count", formatNumber(count));
    if (const Purse* purse = purseOf(offer)) {
        // The cost is worked out now and kept in the callback, while the player's holding is read
        // whenever the callback runs.
        followText(m_dialogPanel, "Text_point", [purse, cost = costOf(offer, count)] {
            return formatNumber(cost, purse->cap) + " / " + purse->text();
        });
    }
}

void gamePremiumMenu::tradeTicket(const itemShopData& offer)
{
    const Price price = priceOf(offer, m_ticketCount);
    if (const Short lack = shortOf(price); lack != Short::Nothing) {
        refuseTrade(lack);
        return;
    }
    if (searchItemVolume(offer.item_id) > kMostHeld) {
        closeDialog();
        // The offers can be tapped again once the notice is gone.
        m_state = Tickets;
        showNotice(this, Z_FRONT,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls04025", "アイテム入手エラー"),
                    .message = localText("ls04024",
                                         "アイテム所持制限数を超えています。\nアイテムを入手できません。")});
        return;
    }
    take(price);
    game_cont->exchange_item(offer.item_shop_display_id, m_ticketCount, price);
    tradeDone("Panel_ticket_comp", itemName(offer.item_id));
    showTicket(offer, "Sprite_panel_Copy");
    showIn(m_dialogPanel, "Sprite_12_Copy", false);
}

// --- both ------------------------------------------------------------------------------------------

void gamePremiumMenu::button_decide_Action(engine::Widget*)
{
    // The state decides which list m_selectIndex belongs to. A finished or refused trade leaves
    // TradeOver, so another press cannot trade twice and makes no sound.
    if (m_state == TradingBuilding) {
        tradeBuilding(*shopdata[std::size_t(m_selectIndex)]);
    } else if (m_state == TradingTicket) {
        tradeTicket(item_shop_data[std::size_t(m_selectIndex)]);
    } else {
        return;
    }
    playSound(SE_DECIDE);
}

void gamePremiumMenu::tradeDone(const char* panel, const std::string& title)
{
    m_state = TradeOver;
    setChildText(
        openDialog(panel, title, {"Button_dialog_ok"}), "Text_10_Copy_Copy_Copy",
        localText("ls01700", "アイテム交換が完了しました。\n交換したアイテムは、倉庫へ格納されます。"));
}

void gamePremiumMenu::refuseTrade(Short lack)
{
    const Notice notice = shortageNotice(lack);
    // Crystals differ from the other shortages: the dialog is cancelled and the notice stands over
    // the menu, instead of an error panel in the dialog.
    if (lack == Short::Crystals) { // with the way to their shop
        button_cancel_Action(nullptr);
        showNotice(this, Z_FRONT, notice);
        return;
    }
    m_state = TradeOver;
    setChildText(openDialog("Panel_error", notice.title, {"Button_dialog_ok"}), "Text_10_Copy_Copy",
                 notice.message);
}
