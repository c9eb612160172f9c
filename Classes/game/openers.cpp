// The buttons of the main menu that open a window.
#include "engine/director.h"
#include "game/steps.h"
#include "menus/awards.h"
#include "menus/news.h"
#include "menus/options.h"
#include "menus/ranking.h"
#include "missions/raids_and_orders.h"
#include "missions/request_window.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/mission_modes.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"
#include "shop/crystal_shop.h"
#include "shop/gacha_main.h"
#include "shop/premium_menu.h"
#include "social/board.h"
#include "social/event_window.h"
#include "social/friend_window.h"
#include "town/objects.h"
#include "widgets/button_anm.h"

namespace {

// Written into the raid ids once a raid has been started. It has to lie beyond the last position
// in master_raid, because the raid button uses raid_standby_id as an index whenever it is in
// range.
constexpr int kNoRaid = 100'000;
constexpr float kGachaFade = 0.1f;

// Also while the start shows its news, but not over a dialog.
bool takesTapAtStart(gameScene& town)
{
    // Takes two checks: the first is handed BLOCK_START while the news of the start is open, and 0
    // otherwise. The second then still turns the tap down if a dialog is up.
    return town.takesMenuTap(mynetdata->popup_check == START_NEWS_OPEN ? unsigned{BLOCK_START} : 0) &&
           town.isFreeOf(BLOCK_DIALOG);
}

void openCrystalShop(gameScene& town)
{
    // Does not look at the blocks itself; both callers test them first, each with its own mask. In
    // any other scene mode the tap passes without a window or a sound.
    const SceneMode mode = mydata->scene_mode;
    if (mode == SCENE_PLAY || mode == SCENE_BUILD_LIST) {
        town.add(gameClystalShop::create(), Z_WINDOW);
        playSound(SE_POP);
    }
}

// All that most buttons do.
template <class Window> void openNew(gameScene& town)
{
    // Window needs a static create() whose result openOver accepts. Use it for a button that has
    // nothing to reset or ask for first; the others have their own handlers.
    if (town.takesMenuTap()) {
        town.openOver(Window::create(), Z_WINDOW);
        playSound(SE_POP);
    }
}

} // namespace

void gameScene::button_premium_Action(engine::Widget*)
{
    if (takesMenuTap()) {
        add(gamePremiumMenu::create(), Z_WINDOW);
        playSound(SE_POP);
    }
}

void gameScene::button_gasha_Action(engine::Widget*)
{
    if (!takesMenuTap()) {
        return;
    }
    // Without a scene nothing is pushed, yet the tap still gets its sound.
    if (const auto gacha = gachaMain::createScene()) {
        engine::director().push(gacha, kGachaFade);
    }
    playSound(SE_DECIDE);
}

void gameScene::button_news_Action(engine::Widget*)
{
    if (takesTapAtStart(*this)) {
        openOver(gameNotification::create(), Z_NEWS);
        playSound(SE_DECIDE);
    }
}

void gameScene::button_mission_Action(engine::Widget*)
{
    if (takesMenuTap()) {
        // Takes the count off the button, the same count that showBadges sets from the saved
        // settings after a "user_get".
        mission_count_change(0);
        openOver(gameMissionList::create(), Z_WINDOW);
        playSound(SE_DECIDE);
    }
}

void gameScene::button_order_mission_Action(engine::Widget*)
{
    if (takesTapAtStart(*this)) {
        openOver(gameMissionDialog::create(MISSION_ORDER), Z_WINDOW);
        playSound(SE_DECIDE);
    }
}

void gameScene::openOrderHelp()
{
    add(gameMissionDialog::create(MISSION_ORDER_HELP), Z_WINDOW);
}

void gameScene::button_option_Action(engine::Widget*)
{
    openNew<gameOption>(*this);
}

// With its mark on, a raid stands by: the tap lets it begin, where there is a city hall for it.
void gameScene::button_raid_mission_Action(engine::Widget*)
{
    if (!takesTapAtStart(*this)) {
        return;
    }
    // Stays null when the button or its child is missing, which counts below as a mark that is
    // off.
    const engine::Node* mark = widgets->Button_Raid ? widgets->Button_Raid->child("btn_new_shop") : nullptr;
    const int raid = mydata->raid_standby_id;
    // Three outcomes: with the mark off or no city hall the list opens; with both there, a valid
    // raid in play mode starts; otherwise just the sound is heard. The index is tested at both
    // ends because raid_standby_id may hold kNoRaid.
    if (!mark || !mark->visible() || !cityHall()) {
        openOver(gameMissionDialog::create(MISSION_LIST), Z_WINDOW);
    } else if (mydata->scene_mode == SCENE_PLAY && raid >= 0 && raid < std::ssize(master_raid)) {
        setIndicator(0);
        // raid_standby_id is a position in master_raid, while the request wants the raid_id found
        // there. With position 2 it sends master_raid[2]->raid_id. Both ids are then set to
        // kNoRaid, so that a second tap cannot start the same raid.
        game_cont->raid_start(master_raid[std::size_t(raid)]->raid_id, shown_town.map_id);
        mydata->raid_starting = true;
        mydata->raid_start_id = mydata->raid_standby_id = kNoRaid;
        mission_raid_count_change(0);
    }
    playSound(SE_DECIDE);
}

void gameScene::button_message_Action(engine::Widget*)
{
    if (takesMenuTap()) {
        message_count_change(0);
        openOver(gameBoard::create(kOwn, false), Z_CARD);
        playSound(SE_DECIDE);
    }
}

void gameScene::button_friend_Action(engine::Widget*)
{
    if (takesMenuTap()) {
        friend_count_change(0);
        openOver(gameFriend::create(kOwn), Z_CARD);
        playSound(SE_DECIDE);
    }
}

void gameScene::button_ranking_Action(engine::Widget*)
{
    if (takesMenuTap()) {
        openOver(gameRanking::create(kOwn), Z_CARD);
        playSound(SE_DECIDE);
    }
}

void gameScene::button_event_Action(engine::Widget*)
{
    if (!takesMenuTap()) {
        return;
    }
    if (isVisit()) { // the reply opens it
        // Set before the request goes out, so that the reply finds what the tap was for.
        mynetdata->event_tap_state = EVENT_TAP_WINDOW;
        setIndicator(0);
        game_cont->event_count();
    } else {
        openOver(gameEvent::create(kOwn), Z_CARD);
    }
    playSound(SE_DECIDE);
}

// The awards; the button has kept the name of what stood there before.
void gameScene::button_ScreenShot_Action(engine::Widget*)
{
    if (takesMenuTap()) {
        if (const auto awards = awardMain::create(kOwn)) {
            awards->set_layout();
            openOver(awards, Z_CARD);
        }
        playSound(SE_DECIDE);
    }
}

// The reply opens the window.
void gameScene::button_profile_Action(engine::Widget*)
{
    if (takesMenuTap() && mydata->scene_mode == SCENE_PLAY) {
        setIndicator(0);
        // Asks about the owner of the town on screen, who on a visit is not the player.
        game_cont->event_result(shown_town.disp_user_id);
        playSound(SE_DECIDE);
    }
}

// Also beside the small list of buildings.
void gameScene::button_clystal_Action(engine::Widget*)
{
    // BLOCK_LIST joins the mask just for the big list, so the small one does not hold the tap
    // back.
    const unsigned list = mydata->list_big ? unsigned{BLOCK_LIST} : 0;
    if (isFreeOf(BLOCK_LESSON | BLOCK_REPLY | BLOCK_WINDOW | BLOCK_SHOW | list)) {
        openCrystalShop(*this);
    }
}

void gameScene::button_clystal_Action_build(engine::Widget*)
{
    // Unlike button_clystal_Action it leaves out BLOCK_SHOW and BLOCK_LIST, so the big list does
    // not stop it.
    if (isFreeOf(BLOCK_LESSON | BLOCK_REPLY | BLOCK_WINDOW)) {
        openCrystalShop(*this);
    }
}

// ---- which button opens what ----

namespace {

// Turns a member handler into the plain function that a row holds. The handler gets a null widget,
// so one that is put into the table must not use its argument.
template <auto action> void call(gameScene& town)
{
    (town.*action)(nullptr);
}

// A new window is a row here, its button a child of the panel in "mainemenu.csd":
//     {&TownWidgets::Button_Menu, "Button_Atlas", openNew<gameAtlas>},
constexpr engine::Button* TownWidgets::*kScreen = nullptr;
// A row with kScreen is looked up in the main menu layout itself, the others below the named
// panel. The order of the rows has no effect.
constexpr struct
{
    engine::Button* TownWidgets::*panel;
    const char* button;
    void (*open)(gameScene& town);
} kOpeners[] = {
    {kScreen, "Button_Mission", call<&gameScene::button_mission_Action>},
    {kScreen, "Button_Event", call<&gameScene::button_event_Action>},
    {kScreen, "Button_Raid", call<&gameScene::button_raid_mission_Action>},
    {kScreen, "Button_Order", call<&gameScene::button_order_mission_Action>},
    {kScreen, "Button_ScreenShot", call<&gameScene::button_ScreenShot_Action>},
    {kScreen, "Button_clystal", call<&gameScene::button_clystal_Action>},
    {&TownWidgets::Button_Menu, "Button_Option", call<&gameScene::button_option_Action>},
    {&TownWidgets::Button_Menu, "Button_Premium", call<&gameScene::button_premium_Action>},
    {&TownWidgets::Button_Menu, "Button_Gasha", call<&gameScene::button_gasha_Action>},
    {&TownWidgets::Button_Menu, "Button_News", call<&gameScene::button_news_Action>},
    {&TownWidgets::Button_Social, "Button_Friend", call<&gameScene::button_friend_Action>},
    {&TownWidgets::Button_Social, "Button_Ranking", call<&gameScene::button_ranking_Action>},
    {&TownWidgets::Button_Social, "Button_Message", call<&gameScene::button_message_Action>},
};

} // namespace

void bindOpeners(gameScene& town)
{
    for (const auto& row : kOpeners) {
        // The widgets and their panels have to be in place before this runs: a row whose panel or
        // button is not found is passed over in silence and its button stays dead.
        const engine::Node* panel = row.panel ? (*town.widgets).*row.panel : town.mainMenuLayout;
        if (auto* button = panel ? panel->find<engine::Button>(row.button) : nullptr) {
            // The click keeps a reference to the town, which therefore has to outlive its buttons;
            // the function pointer is copied out of the row.
            button->onClick([&town, open = row.open](engine::Widget&) { open(town); });
            button->onTouch(ButtonAnm::normal_anm);
        }
    }
}
