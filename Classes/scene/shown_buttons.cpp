/*
 * Turns the scene mode into a set of bits, one for each group of buttons, and shows or hides the
 * groups by it. showButtons does this afresh on each call and remembers nothing but what it reads
 * back from the visibility of the menu and event buttons. A visit overrides the mode and leaves
 * the profile and, while one runs, the event. showVisitBar and showOwnBar switch between a
 * friend's town and the own one: they set the status bar and the friend's buttons, which
 * showButtons does not touch, and end with a call of it.
 */
#include "records/event_records.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/steps.h"
#include "scene/town_widgets.h"

#include <algorithm>

// Which buttons the town shows: in each mode of the own one, and in a friend's.

namespace {

enum Bar : unsigned {
    BAR_MENU = 1 << 0, // with the buttons of events, raids and orders when there are any
    BAR_CRYSTALS = 1 << 1,
    BAR_PROFILE = 1 << 2,
    BAR_GRID = 1 << 3,
    BAR_LISTS = 1 << 4,
    BAR_BACK = 1 << 5,
    BAR_PARKING = 1 << 6,
    BAR_TOOLS = 1 << 7, // beside what is in hand; which of them, its feature decides
};
constexpr unsigned kPlay = BAR_MENU | BAR_CRYSTALS | BAR_PROFILE | BAR_GRID;
constexpr unsigned kDesign = BAR_PROFILE | BAR_GRID | BAR_LISTS | BAR_BACK | BAR_PARKING;
constexpr unsigned kShop = kDesign | BAR_CRYSTALS;
constexpr unsigned kInHand = BAR_PROFILE | BAR_GRID | BAR_BACK | BAR_TOOLS;

struct ModeBars
{
    SceneMode mode;
    unsigned bars;
    // A row that leaves this out shows the same bars whether the list is large or not. The default
    // reads the member before it, so bars must stay declared first.
    unsigned underLargeList = bars;
};
constexpr ModeBars kModes[] = {
    {SCENE_DESIGN, kDesign},
    {SCENE_DESIGN_SELECTED, kInHand},
    {SCENE_BUILD_LIST, kShop, BAR_LISTS},
    {SCENE_BUILD_CONFIRM, kShop, BAR_LISTS},
    {SCENE_BUILD_PLACE, kInHand},
    {SCENE_STORAGE_LIST, kDesign, BAR_LISTS},
    {SCENE_STORAGE_CONFIRM, kDesign, BAR_LISTS},
    {SCENE_STORAGE_PLACE, kInHand},
    {SCENE_STORAGE_ROAD, kInHand},
    {SCENE_PRESENTS, BAR_LISTS},
    {SCENE_PARKING, BAR_PROFILE | BAR_GRID | BAR_PARKING},
    {SCENE_STOCK_LIST, kDesign, BAR_LISTS},
    {SCENE_STOCK_PLACE, kInHand},
};

// The other modes are moments of play.
unsigned barsOf(SceneMode mode)
{
    if (mode == SCENE_DESIGN && !tutorialDone()) { // a lesson is about one house
        return BAR_PROFILE | BAR_GRID | BAR_BACK;
    }
    const auto row = std::ranges::find(kModes, mode, &ModeBars::mode);
    // A mode without a row counts as play. SCENE_BUILD_LIST gives kShop with the small list, but
    // BAR_LISTS alone when list_big is set.
    return row == std::end(kModes) ? kPlay : mydata->list_big ? row->underLargeList : row->bars;
}

// Each text directly below the button gets the label, and the button becomes visible; showRelation
// therefore hides it first and calls this only for the states that need it.
void setShareButton(engine::Button* button, const std::string& icon, const std::string& label)
{
    if (button) {
        for (const auto& child : button->children()) {
            if (auto* text = dynamic_cast<engine::Text*>(child.get())) {
                text->setText(label);
            }
        }
        button->setPictures("res/mainmenu/" + icon + ".png", "res/mainmenu/" + icon + "_on.png");
        button->setVisible(true);
    }
}

bool eventRuns()
{
    // The range of event_no is tested before it is used as an index, so -1 or an empty list just
    // means that no event runs.
    return mynetdata->event_id > 0 && shown_town.in_event && event_no >= 0 &&
           event_no < int(event_data.size()) &&
           event_data[std::size_t(event_no)]->event_state == EVENT_RUNNING;
}

void showStatusBar(gameScene& town, bool shown)
{
    TownWidgets& widgets = *town.widgets;
    // A bright stamina button stands for full: then the amount is shown, else the time. Without
    // the button it counts as full.
    const bool full = !widgets.Button_stamina || widgets.Button_stamina->bright();
    showNodes({widgets.Text_Coin, widgets.Text_Clystal, widgets.Text_Electricity,
               widgets.mainmenu_alpha13_Copy, widgets.mainmenu_alpha13_Copy_Copy},
              shown);
    showNodes({widgets.Text_Stamina}, shown && full);
    showNodes({widgets.Text_Stamina_time}, shown && !full);
    showNodes({widgets.visit_maeesage, widgets.visit_message_panel}, !shown);
}

} // namespace

// Each frame, so that no way from one mode to another can leave a wrong button.
void showButtons(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    if (!town.mainMenuLayout) {
        return;
    }
    const unsigned bars = town.isVisit() ? unsigned{BAR_PROFILE} : barsOf(mydata->scene_mode);
    // Both states are read before showNodes changes them, since the steps below act on a button
    // that has just appeared.
    const bool menu = bars & BAR_MENU, menuWasShown = widgets.Button_Menu && widgets.Button_Menu->visible();
    const bool event = (menu || town.isVisit()) && eventRuns();
    const bool eventWasShown = widgets.Button_Event && widgets.Button_Event->visible();
    showNodes({widgets.Button_Menu, widgets.Button_Social, widgets.Button_Mission, widgets.Button_ScreenShot},
              menu);
    showNodes({widgets.Button_Event}, event);
    // The place is set only when the button appears. In a visit it takes the height of the
    // screenshot button, which is hidden there with the rest of the menu.
    if (event && !eventWasShown && widgets.Button_Event) {
        widgets.Button_Event->setPosition(widgets.eventButtonHome.x, town.isVisit()
                                                                         ? widgets.screenShotButtonHomeY
                                                                         : widgets.eventButtonHome.y);
    }
    // The row is refreshed at once when the menu appears or the event button comes or goes, and
    // otherwise once in kFramesPerSecond steps, not each frame.
    if (!menu) {
        showNodes({widgets.Button_Raid, widgets.Button_Order}, false);
    } else if (!menuWasShown || event != eventWasShown || mydata->frame_step % kFramesPerSecond == 0) {
        town.update_mission_button(); // they stand in a row, and come and go with their periods
    }
    showNodes({widgets.Button_clystal, widgets.btn_plus}, bars & BAR_CRYSTALS);
    showNodes({widgets.Button_Profile, widgets.Button_Profile_dummy}, bars & BAR_PROFILE);
    showNodes({widgets.Button_grid}, bars & BAR_GRID);
    showNodes({town.main_Build_UI}, bars & BAR_LISTS);
    showNodes({widgets.Button_Ok}, (bars & BAR_BACK) && lesson().allows(MAY_LEAVE));
    showNodes({widgets.Button_temp_mode}, (bars & BAR_PARKING) && tutorialDone());
    showNodes({widgets.parking_hint}, mydata->scene_mode == SCENE_PARKING);
    // Tools are only hidden here. With BAR_TOOLS set, their state is left as the feature in hand
    // made it, or this would undo it each frame. The combine button needs its own line because
    // hideTools leaves it alone.
    if (!(bars & BAR_TOOLS)) {
        hideTools(town);
        showNodes({widgets.Button_design_combine}, false);
    }
}

void hideTools(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    showNodes({widgets.Button_design_end, widgets.Button_design_rotate, widgets.Button_design_delete,
               widgets.Button_design_add, widgets.Button_design_sell, widgets.Button_design_coin,
               widgets.Button_design_color, widgets.Button_design_strage, widgets.text_road_build_up},
              false);
}

// ---- a friend's town ----

bool gameScene::isVisit() const
{
    return kept_town.has_value();
}

bool gameScene::isVisiting()
{
    const gameScene* town = sharedGameScene();
    return town && town->isVisit();
}

void showVisitBar(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    showStatusBar(town, false);
    // One entry with a map_id above 0 is enough; an empty list hides the land button.
    const bool newLand =
        std::any_of(area_check.begin(), area_check.end(), [](const auto& open) { return open->map_id > 0; });
    showNodes({widgets.Button_Fri_land}, newLand);
    showNodes({widgets.Button_Fri_return, widgets.Button_Fri_message, widgets.Button_Fri_ranking,
               widgets.Button_Fri_friend, widgets.Button_Fri_good, widgets.Button_Fri_question},
              true);
    town.showRelation();
    showButtons(town);
}

void gameScene::showRelation()
{
    const std::string& relation = mynetdata->visit_friend.friend_request_status;
    showNodes({widgets->Button_Fri_refuse, widgets->Button_Fri_gift}, relation == kIsFriend);
    showNodes({widgets->Button_Fri_accept, widgets->Button_Fri_denial}, relation == kIsAsking);
    // Hidden first, and shown again by setShareButton when nothing links the two players or the
    // player's own request is pending. For a friend, or one who asks, it stays hidden and the
    // pairs above take its place.
    showNodes({widgets->Button_Fri_share}, false);
    if (relation.empty()) {
        setShareButton(widgets->Button_Fri_share, "icon_share", localText("ls10202", "申請"));
    } else if (relation == kIsAsked) {
        setShareButton(widgets->Button_Fri_share, "icon_sharestop", localText("ls10203", "取消"));
    }
}

void showOwnBar(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    showStatusBar(town, true);
    showNodes({widgets.Button_Fri_return, widgets.Button_Fri_land, widgets.Button_Fri_message,
               widgets.Button_Fri_refuse, widgets.Button_Fri_share, widgets.Button_Fri_ranking,
               widgets.Button_Fri_friend, widgets.Button_Fri_good, widgets.Button_Fri_question,
               widgets.Button_Fri_gift, widgets.Button_Fri_accept, widgets.Button_Fri_denial},
              false);
    showButtons(town);
}
