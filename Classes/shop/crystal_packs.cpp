// The packs of crystals, and what the player confirms before the store takes over.
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/purchase.h"
#include "records/request_queues.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/notice.h"
#include "shop/crystal_shop.h"
#include "widgets/layout_helpers.h"
#include "widgets/scroll_bar.h"

#include <algorithm>

namespace {

// Indexed by product_index, so the order counts and there must be at least kPacks names.
constexpr const char* kPackNames[] = {"Button_10pcs",  "Button_30pcs",  "Button_50pcs",
                                      "Button_100pcs", "Button_300pcs", "Button_500pcs"};
constexpr int kNotesId = 3; // of master_static_text
constexpr float kNotesSize = 14;
constexpr engine::Color kInk{114, 90, 64, 255};

// The first schedule row for which check_difftime gives 0 or more decides the group, and later
// rows that overlap it are ignored. With none the result is 0, so the packs of group 0 are shown.
int runningSale()
{
    for (const picojson::value& sale : masterRows("master_cristal_schedule")) {
        if (ServerTime::check_difftime(columnText(sale, "start_at"), columnText(sale, "end_at")) >= 0) {
            return columnInt(sale, "product_group");
        }
    }
    return 0;
}

// Both the page and the purchase pick rows with this test, so what is bought matches what was
// shown.
bool isSold(const picojson::value& pack, int group)
{
    return columnText(pack, "os") == "Android" && columnInt(pack, "product_group") == group;
}

std::string pieces(int count)
{
    return formatNumber(count) + localText("ls00064", "個");
}

// The texts of each button are named after those of the one before.
std::string copied(const std::string& name, int times)
{
    // With times 2, "xxchild_Text_18" becomes "xxchild_Text_18_Copy_Copy"; 0 or less returns the
    // name unchanged.
    std::string copy = name;
    for (; times > 0; --times) {
        copy += "_Copy";
    }
    return copy;
}

} // namespace

void gameClystalShop::fillPacks()
{
    for (int pack = 0; pack < kPacks; ++pack) {
        m_packButtons[std::size_t(pack)] = setButton(kPackNames[pack], [this, pack](engine::Widget*) {
            // Taps on a pack count only while the packs are on show, so the choice can't change
            // under an open confirmation.
            if (m_state == Packs) {
                clystalBuyConfirm(pack);
                playSound(SE_POP);
            }
        });
    }
    // Kept in a member because crystalBuyProcessing looks the chosen pack up again by this group.
    m_productGroup = runningSale();
    for (const picojson::value& row : masterRows("master_cristal")) {
        const int pack = columnInt(row, "product_index", -1);
        // A row without product_index reads as -1 and is skipped here; the range test also
        // protects the array access below.
        if (!isSold(row, m_productGroup) || pack < 0 || pack >= kPacks) {
            continue;
        }
        engine::Button* button = m_packButtons[std::size_t(pack)];
        const int bonus = columnInt(row, "cristal_bonus_volume");
        setChildText(button, copied("xxchild_Text_18", pack), pieces(columnInt(row, "cristal_volume")));
        // The price sits one copy further than the amount: for pack 2 the amount ends in two
        // "_Copy", the price in three.
        setChildText(button, copied("xxchild_Text_18", pack + 1),
                     localText("ls00065", "¥") + formatNumber(columnInt(row, "cristal_price")));
        // Packs 0 and 1 both use the plain name and copies start with pack 2, hence pack - 1 held
        // at 0. Without a bonus the text is emptied instead of showing "+0".
        setChildText(button, copied("xxchild_Text_18_Copy_Copy_0", std::max(pack - 1, 0)),
                     bonus > 0 ? "+" + pieces(bonus) : "");
    }
}

void gameClystalShop::clystalBuyConfirm(int pack)
{
    // Checked at the tap, before a pack is selected; when sales are off the page stays on the
    // packs.
    if (!mynetdata->sale_on) {
        showNotice(this, Z_FRONT,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls00066", "クリスタル購入"),
                    .message = localText("ls08605", "クリスタルの販売は\n終了しました。")});
        return;
    }
    m_selectedPack = pack;
    setChildText(m_confirmPanel, "Text_55", localText("ls02029", "購入について"));
    setButtonIn(m_confirmPanel, "Button_ok", &gameClystalShop::button_buyconfirm_ok_Action);
    setButtonIn(m_confirmPanel, "Button_cancel", &gameClystalShop::button_buyconfirm_cancel_Action);
    showPage(Confirming);
    showIn(m_confirmPanel, "Button_close", false);
    if (auto* view = m_confirmPanel ? m_confirmPanel->find<engine::ScrollView>("ScrollView") : nullptr) {
        showNotes(*view);
    }
}

void gameClystalShop::showNotes(engine::ScrollView& view)
{
    const picojson::value* notes = findMasterRow("master_static_text", "text_id", kNotesId);
    auto text = engine::make<engine::Text>(notes ? columnLocalText(*notes, "text_detail")
                                                 : localText("ls00073", "⚫︎購入時の注意"),
                                           kNotesSize);
    text->setTextColor(kInk);
    // The width is set before the height is read below, since the wrapping decides how tall the
    // scrolled area must be.
    text->setArea({view.size().width, 0});
    text->setAnchor(0.5f, 1);
    // This runs at each confirmation, so the text of the last one has to go first.
    view.removeAllChildren();
    view.setInnerSize({view.size().width, text->size().height});
    // The anchor is the middle of the text's top edge, so this height puts its first line at the
    // top of the scrolled area.
    text->setPosition(view.size().width / 2, view.innerSize().height);
    view.add(text);
    view.jumpToTop();
    view.onScroll([this](engine::ScrollView&, engine::ScrollEvent event) {
        // The bar is created only after this handler is set, so it may still be null here.
        if (event == engine::ScrollEvent::Scrolling && m_scrollBar) {
            m_scrollBar->refresh();
        }
    });
    m_scrollBar = ScrollBarView::create(&view, 0, 1);
}

void gameClystalShop::button_buyconfirm_cancel_Action(engine::Widget*)
{
    if (m_state == Confirming) {
        showPage(Packs);
        playSound(SE_CANCEL);
    }
}

void gameClystalShop::button_buyconfirm_ok_Action(engine::Widget*)
{
    // While another request is queued the tap does nothing and the confirmation stays open.
    if (m_state == Confirming && connection::get_picoobjSize() == 0) {
        crystalBuyProcessing();
        leave();
        playSound(SE_DECIDE);
    }
}

// The reply hands over to the store.
void gameClystalShop::crystalBuyProcessing()
{
    const picojson::array& packs = masterRows("master_cristal");
    const auto pack = std::ranges::find_if(packs, [&](const picojson::value& row) {
        return isSold(row, m_productGroup) && columnInt(row, "product_index", -1) == m_selectedPack;
    });
    // If no row matches the group and the selected index, no request is made. Otherwise the pack
    // is kept before the request goes out.
    if (pack != packs.end()) {
        keepPack(*pack);
        game_cont->cristal_prebuy(columnInt(*pack, "cristal_id"));
    }
}
