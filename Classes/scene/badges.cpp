/*
 * Shows and hides the "btn_new_shop" child of the town's buttons according to the counts that
 * callers report. Each count handler ends in showMark, directly or through keepMark, which also
 * stores whether there is something new. showPanelMarks reads the marks inside a panel back from
 * their visibility, so it has to run after those were set. A missing button or mark is passed
 * over.
 */
#include "engine/actions.h"
#include "engine/settings.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "scene/steps.h"
#include "scene/town_widgets.h"

#include <algorithm>

// The "new" marks of the town's buttons.

namespace {

engine::Node* markOf(const engine::Node* button)
{
    return button ? button->child("btn_new_shop") : nullptr;
}

bool marked(std::initializer_list<const engine::Node*> buttons)
{
    return std::any_of(buttons.begin(), buttons.end(), [](const engine::Node* button) {
        const engine::Node* mark = markOf(button);
        return mark && mark->visible();
    });
}

// Eight steps of 0.2 seconds and a rest of 2 make a round of 3.6 seconds. The last step returns to
// scale 1, so the mark rests at its normal size.
engine::Ref<engine::Action> pulse()
{
    std::vector<engine::Ref<engine::Action>> steps;
    for (float scale : {1.4f, 1.2f, 1.3f, 1.1f, 1.2f, 1.05f, 1.1f, 1.0f}) {
        steps.push_back(engine::scaleTo(0.2f, scale));
    }
    steps.push_back(engine::delay(2));
    return engine::repeatForever(engine::sequence(std::move(steps)));
}

// Also after the next start, until the player has looked.
void keepMark(engine::Node* button, const char* key, int count)
{
    showMark(button, count > 0);
    engine::Settings& settings = engine::settings();
    // Only a change between none and some is written, as 1 or 0. Going from 3 to 5 costs no flush.
    if ((settings.getInt(key) > 0) != (count > 0)) {
        settings.setInt(key, count > 0);
        settings.flush();
    }
}

} // namespace

void showMark(engine::Node* button, bool shown)
{
    if (engine::Node* mark = markOf(button)) {
        mark->setVisible(shown);
    }
}

void markStorage(int tab)
{
    // Without a town scene there is no button to mark, but the setting is still kept.
    // storage_count_change stores nothing itself, hence the separate call below.
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->storage_count_change(1);
    }
    keepStorageMark(tab);
}

void keepStorageMark(int tab)
{
    engine::settings().setInt("new_strage", tab);
    engine::settings().flush();
}

void refreshStorage(gameScene& town)
{
    // In other modes the storage window isn't on show and needs no rebuilding.
    if (mydata->scene_mode == SCENE_STORAGE_LIST || mydata->scene_mode == SCENE_STORAGE_CONFIRM) {
        town.set_stragewindow();
    }
}

// A closed panel's button carries the marks of those inside.
void showPanelMarks(gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    // An open panel shows its own buttons with their marks, so the outer one goes out.
    showMark(widgets.Button_Social,
             !town.socialOpen && marked({widgets.Button_Friend, widgets.Button_Message}));
    showMark(widgets.Button_Menu, !town.menuOpen && marked({widgets.Button_Strage, widgets.Button_Present,
                                                            widgets.Button_News, widgets.Button_Build}));
}

void gameScene::present_count_change(int count)
{
    keepMark(widgets->Button_Present, "new_present", count);
}

void gameScene::news_count_change(int count)
{
    showMark(widgets->Button_News, count > 0);
}

void gameScene::friend_count_change(int count)
{
    keepMark(widgets->Button_Friend, "new_friend", count);
}

void gameScene::message_count_change(int count)
{
    keepMark(widgets->Button_Message, "new_message", count);
}

void gameScene::mission_count_change(int count)
{
    keepMark(widgets->Button_Mission, "new_mission", count);
}

void gameScene::event_count_change(int count)
{
    showMark(widgets->Button_Event, count > 0);
}

void gameScene::storage_count_change(int count)
{
    showMark(widgets->Button_Strage, count > 0);
}

void gameScene::land_count_change(int count)
{
    showMark(widgets->Button_Land, count > 0);
}

void gameScene::mission_raid_count_change(int count)
{
    if (engine::Node* mark = markOf(widgets->Button_Raid); mark && count > 0) {
        // Each call would otherwise lay another endless pulse over the one that still runs.
        mark->stopActions();
        mark->run(pulse());
    }
    showMark(widgets->Button_Raid, count > 0);
}

bool gameScene::get_event_count_change() const
{
    // The visible mark is the only record of the event count; the number itself isn't kept.
    return marked({widgets->Button_Event});
}
