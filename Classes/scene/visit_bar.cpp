/*
 * Switches the town screen between the player's own menu and the bar used in a friend's town.
 * showVisitBar and showOwnBar are the two ways through: both call showOwnWidgets, then set the
 * visit buttons. No flag records the visit; isVisit reads it from the return button, so that
 * button must be shown and hidden only along with the whole bar.
 */
#include "records/build_object.h"
#include "records/event_records.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"

#include <algorithm>

// The main menu gives way to the visit bar in a friend's town.

namespace {

void setShareButton(engine::Button* button, const std::string& icon)
{
    if (button) {
        // "icon_share" gives res/mainmenu/icon_share.png, and icon_share_on.png as the second
        // picture.
        button->setPictures("res/mainmenu/" + icon + ".png", "res/mainmenu/" + icon + "_on.png");
        button->setVisible(true);
    }
}

bool eventRuns()
{
    // The range is tested before the index is used; a negative event_no would turn into a huge
    // std::size_t.
    return event_no >= 0 && event_no < int(event_data.size()) &&
           event_data[std::size_t(event_no)]->event_state == EVENT_RUNNING;
}

// The own town's lists, kept during the visit.
void dropKeptTown()
{
    // A filled my_area_check is the sign that a town is kept. Without it the worker fields stay
    // untouched too, so calling this again does no harm.
    if (my_area_check.empty()) {
        return;
    }
    my_area_check.clear();
    my_master_site_mission.clear();
    my_build_objects.clear();
    my_people_objects.clear();
    mydata->friend_worker_chance = true;
    mydata->friend_worker_sent = false;
    mydata->friend_worker_count = 0;
}

} // namespace

bool gameScene::isVisit() const
{
    return Button_Fri_return && Button_Fri_return->visible();
}

void gameScene::showOwnWidgets(bool own)
{
    showNodes({Button_Menu, Button_Social, Button_ScreenShot, Button_Mission, Text_Coin, Text_Clystal,
               Text_Electricity, mainmenu_alpha13, mainmenu_alpha13_Copy, mainmenu_alpha13_Copy_Copy,
               mainmenu_alpha13_Copy_Copy_0, btn_plus, Button_grid},
              own);
    // A layout without the stamina button counts as full. At home exactly one of the two texts is
    // asked for, on a visit neither.
    const bool full = !Button_stamina || Button_stamina->bright();
    showNodes({Text_Stamina}, own && full);
    showNodes({Text_Stamina_time}, own && !full);
    showNodes({visit_maeesage, visit_message_panel}, !own);
}

void gameScene::showEventButton()
{
    showNodes({Button_Event}, eventRuns());
}

void gameScene::showVisitBar()
{
    showOwnWidgets(false);
    showNodes({Button_Event, Button_Raid, Button_Order}, false);
    // One opened area with a map_id above 0 is enough to offer the land button.
    const bool newLand =
        std::any_of(area_check.begin(), area_check.end(), [](const auto& open) { return open->map_id > 0; });
    showNodes({Button_Fri_land}, newLand);
    showNodes({Button_Fri_return, Button_Fri_message, Button_Fri_ranking, Button_Fri_friend, Button_Fri_good,
               Button_Fri_question},
              true);
    showRelation();
}

void gameScene::showRelation()
{
    const std::string& relation = mynetdata->visit_friend.friend_request_status;
    showNodes({Button_Fri_refuse, Button_Fri_gift}, relation == "Agree");
    showNodes({Button_Fri_accept, Button_Fri_denial}, relation == "Receive");
    // Hidden first, because setShareButton only ever shows it. With "Agree", "Receive" or an
    // unknown status it stays hidden.
    showNodes({Button_Fri_share}, false);
    if (relation.empty()) {
        setShareButton(Button_Fri_share, "icon_share");
    } else if (relation == "Request") {
        setShareButton(Button_Fri_share, "icon_sharestop");
    }
}

void gameScene::showOwnBar()
{
    showOwnWidgets(true);
    showNodes({Button_Fri_return, Button_Fri_land, Button_Fri_message, Button_Fri_refuse, Button_Fri_share,
               Button_Fri_ranking, Button_Fri_friend, Button_Fri_good, Button_Fri_question, Button_Fri_gift,
               Button_Fri_accept, Button_Fri_denial},
              false);
    showEventButton();
    update_mission_button();
    dropKeptTown();
}
