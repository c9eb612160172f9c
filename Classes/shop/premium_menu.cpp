/*
 * Runs the premium menu as a state machine in m_state: the main panel, the harvest, extension and
 * trade panels, and dialogs loaded from a second layout. The constructor wires the panels'
 * buttons, and button_close_Action() finds the way back from the present state, for the close
 * buttons as well as for the back key. Dialogs return to Main after Storing and otherwise to
 * m_backState. openDialog() closes the dialog before it, so at most one is up at a time.
 */
#include "shop/premium_menu.h"

#include "engine/director.h"
#include "engine/lifetime.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "shop/crystal_shop.h"
#include "widgets/heights.h"
#include "widgets/layout_helpers.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace {

constexpr int kSparkles = 14;
constexpr const char* kDialogPanels[] = {"Panel_all_storage", "Panel_build",       "Panel_build_comp",
                                         "Panel_ticket",      "Panel_ticket_comp", "Panel_error"};
constexpr const char* kDialogButtons[] = {"Button_dialog_close", "Button_dialog_storage",
                                          "Button_dialog_decide", "Button_dialog_cancel", "Button_dialog_ok"};

// Unlike the other panels it doesn't keep the design's size.
void coverScreen(engine::Node& panel, const engine::Node& root)
{
    // The root is scaled, so the screen's size is divided by that scale first. With a screen of
    // 1200 × 600, a scale of 1.25 and a design of 800 × 480 the panel becomes 960 × 480 at x -80,
    // reaching equally far beyond the design on both sides.
    const engine::Size screen = engine::director().visibleSize(), design = root.size();
    const engine::Size size{screen.width / root.scale(), screen.height / root.scale()};
    panel.setSize(size);
    panel.setPosition((design.width - size.width) / 2, (design.height - size.height) / 2);
}

} // namespace

gamePremiumMenu::gamePremiumMenu()
{
    load("premiumMenu.csd");
    m_mainPanel = part<engine::Node>("Main_panel");
    m_harvestPanel = part<engine::Node>("Harvest_panel");
    m_tradePanel = part<engine::Node>("ItemTrade_panel");
    m_extensionPanel = part<engine::Node>("Storage_extension");
    if (m_tradePanel) {
        coverScreen(*m_tradePanel, *m_root);
    }
    for (int i = 1; i <= kSparkles; ++i) {
        showIn(m_mainPanel, "Sprite_" + std::to_string(i), false);
    }
    for (const char* panel : {"Harvest_panel", "ItemTrade_panel", "Storage_extension"}) {
        show(panel, false);
    }

    // Buttons are looked up within their panel, because names repeat: Button_plus is wired in both
    // the main and the trade panel.
    const std::tuple<engine::Node*, const char*, Handler> buttons[] = {
        {m_mainPanel, "Button_close", &gamePremiumMenu::button_close_Action},
        {m_mainPanel, "Button_harvest", &gamePremiumMenu::button_allHarvest_Action},
        {m_mainPanel, "Button_storage", &gamePremiumMenu::button_allStorage_Action},
        {m_mainPanel, "Button_trade", &gamePremiumMenu::button_itemTrade_Action},
        {m_mainPanel, "Button_extension", &gamePremiumMenu::button_extStorage_Action},
        {m_mainPanel, "Button_plus", &gamePremiumMenu::button_crystalPlus_Action},
        {m_harvestPanel, "Button_harvest_run", &gamePremiumMenu::button_allHarvest_run_Action},
        {m_harvestPanel, "Button_harvest_cancel", &gamePremiumMenu::button_close_Action},
        {m_extensionPanel, "Button_ok", &gamePremiumMenu::button_extend_Action},
        {m_extensionPanel, "Button_cancel", &gamePremiumMenu::button_close_Action},
        {m_tradePanel, "Button_itemtrade_close", &gamePremiumMenu::button_close_Action},
        {m_tradePanel, "Button_plus", &gamePremiumMenu::button_crystalPlus_Action},
    };
    for (const auto& [panel, name, tapped] : buttons) {
        setButtonIn(panel, name, tapped);
    }
    showIn(m_harvestPanel, "Button_harvest_close", false);
    wireCatalogue();
    setChildText(m_mainPanel, "Title_text", localText("ls05230", "プレミアムメニュー"));
    followText(m_mainPanel, "Text_medal", getFormatedRecyclePointStr);
    followText(m_mainPanel, "Text_crystal", getFormatedCrystalSmallStr);
    followText(m_tradePanel, "recycle_point", getFormatedRecyclePointStr);
    followText(m_tradePanel, "user_crystal", getFormatedCrystalSmallStr);
    listenBackKey([this] { button_close_Action(nullptr); });
    m_asDialog.open();

    // The index is reset before the catalogue opens, so that a shortcut works once and the menu
    // starts at its main panel until the index is set again.
    if (mynetdata->shortcut_index >= 0) {
        mynetdata->shortcut_index = -1;
        openCatalogue(Buildings);
    }
}

// The services share the tap lock of the town's menu.
bool gamePremiumMenu::acceptService(bool overCatalogue)
{
    const bool free = m_state == Main || (overCatalogue && (m_state == Buildings || m_state == Tickets));
    return onStage() && free;
}

// Builds the dialog from a fresh layout in which only the named panel and the listed buttons are
// visible. It doesn't touch m_state, which decides where the dialog leads on closing, so that has
// to be set separately. The returned panel belongs to the layout and goes with it in
// closeDialog().
engine::Node* gamePremiumMenu::openDialog(const char* panel, const std::string& title,
                                          std::initializer_list<const char*> buttons)
{
    closeDialog();
    // Kept so that closeNewsOf() can tell whether this dialog belongs to a refused price.
    m_dialogHandler = engine::HandlerScope::number();
    m_dialogLayout = load("dialogPremiumMenu.csd");
    for (const char* name : kDialogPanels) {
        showIn(m_dialogLayout, name, name == std::string_view(panel));
    }
    for (const char* name : kDialogButtons) {
        showIn(m_dialogLayout, name, std::ranges::find(buttons, std::string_view(name)) != buttons.end());
    }
    setButtonIn(m_dialogLayout, "Button_dialog_storage", &gamePremiumMenu::button_storeAll_Action);
    setButtonIn(m_dialogLayout, "Button_dialog_decide", &gamePremiumMenu::button_decide_Action);
    setButtonIn(m_dialogLayout, "Button_dialog_cancel", &gamePremiumMenu::button_cancel_Action);
    setButtonIn(m_dialogLayout, "Button_dialog_ok", &gamePremiumMenu::button_ok_Action);
    setChildText(m_dialogLayout, "Title_text", title);
    m_dialogPanel = m_dialogLayout->child(panel);
    return m_dialogPanel;
}

void gamePremiumMenu::closeDialog()
{
    // The members are cleared before the node goes, so that a call without an open dialog does
    // nothing and m_dialogPanel, a child of that node, isn't left dangling.
    if (engine::Node* old = std::exchange(m_dialogLayout, nullptr)) {
        m_dialogPanel = nullptr;
        old->removeFromParent();
    }
}

void gamePremiumMenu::close()
{
    // Comes first, because leaving the parent may destroy this menu and m_asDialog with it.
    m_asDialog.close();
    removeFromParent();
}

void gamePremiumMenu::button_close_Action(engine::Widget*)
{
    switch (m_state) {
    case Main:
        close();
        break;
    case Harvesting:
    case Extending:
        show("Harvest_panel", false);
        show("Storage_extension", false);
        m_state = Main;
        break;
    case Buildings:
    case Tickets:
        show("ItemTrade_panel", false);
        m_state = Main;
        break;
    default: // a dialog; only the back key leads here
        closeDialog();
        // Storing leads back to Main, other dialogs to m_backState; unless that is Main too, the
        // list is built anew.
        m_state = m_state == Storing ? Main : m_backState;
        if (m_state != Main) {
            set_itemTradeList();
        }
        break;
    }
    playSound(SE_CANCEL);
}

void gamePremiumMenu::button_cancel_Action(engine::Widget*)
{
    // Unlike the back key's path this leaves the catalogue's list as it stands.
    closeDialog();
    m_state = m_state == Storing ? Main : m_backState;
    playSound(SE_CANCEL);
}

void gamePremiumMenu::backToCatalogue()
{
    closeDialog();
    m_state = m_backState;
    set_itemTradeList();
}

void gamePremiumMenu::closeNewsOf(const Price& refused)
{
    // The number outlives closeDialog(), so the layout is checked as well. A dialog opened under
    // another number stays up when a refusal comes late.
    if (m_dialogLayout && m_dialogHandler == refused.handler) {
        backToCatalogue();
    }
}

// After a trade, or a refused one.
void gamePremiumMenu::button_ok_Action(engine::Widget*)
{
    backToCatalogue();
    playSound(SE_DECIDE);
}

void gamePremiumMenu::button_crystalPlus_Action(engine::Widget*)
{
    // Passes true since the trade panel has a plus button too.
    if (acceptService(true)) {
        add(gameClystalShop::create(), Z_WINDOW);
        playSound(SE_DECIDE);
    }
}
