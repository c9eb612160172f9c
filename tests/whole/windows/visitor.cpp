/*
 * Leads the running game to a page, a dialog or a guide, and back to the bare town afterwards.
 * waitForTitle() and enterTown() come first; enterTown() remembers what the town's scene holds by
 * itself, and goBack() removes everything else. After each action frames are run until the game
 * has come to rest. The open methods don't clean up after themselves, so goBack() belongs between
 * two pages.
 */
#include "visitor.h"

#include "engine/widget.h"
#include "missions/raids_and_orders.h"
#include "net/connection.h"
#include "records/award_records.h"
#include "records/catalogue_lookups.h"
#include "records/mission_modes.h"
#include "records/order_records.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "standin/desktop/way_in.h"
#include "steps.h"

#include <algorithm>
#include <utility>

namespace {

// All of these are numbers of frames to run.
constexpr int kOpening = 25, kAppearing = 14, kShow = 500, kEventStart = 400;
// Compared with frame_step, not run as frames.
constexpr int kTownShown = 120; // frame_step // frames
constexpr int kSomeBuilding = 1;
constexpr char kStepSign = '>';

// A copy of the list, so that children can be removed from the node while it is walked through.
std::vector<engine::Ref<engine::Node>> childrenOf(const engine::Node& node)
{
    return {node.children().begin(), node.children().end()};
}

struct Words
{
    std::string message, extra;
};

bool isTalk(int kind)
{
    return kind == DIALOG_CITIZEN_TALK || kind == DIALOG_BUILD_HINT;
}

// Gives a dialog text of the form that its kind expects, as the same two strings serve for
// different things.
Words wordsFor(int kind)
{
    const auto is = [kind](std::initializer_list<int> kinds) {
        return std::count(kinds.begin(), kinds.end(), kind) > 0;
    };
    // Values and labels are two columns of eight lines that must keep the same order: the third
    // value, 3×3, belongs to the third label, サイズ.
    if (is({DIALOG_BUILDING, DIALOG_CITYHALL, DIALOG_FACTORY, DIALOG_STEPUP})) {
        return {"5 / 5\n12345\n3×3\n123456\n4\n12:34:56\n1234567\n12345", "建築レベル：\n消費電力：\n"
                                                                          "サイズ：\n収益：\nカラー："
                                                                          "\n回収時間：\n売却額：\n"
                                                                          "ポイント変換額："};
    }
    // The second string stays empty here, as it does for the names of buildings below.
    if (is({15, 17, 71, 95, 96})) {
        return {"123"};
    }
    if ((kind >= 9 && kind <= 13) || is({16, 19, 21, 50, 53, 55, 67, 74, 107}) ||
        (kind >= 39 && kind <= 47)) {
        return {searchImageBuildName(kSomeBuilding)};
    }
    if (isTalk(kind)) {
        return {"メッセージ。\nもう一つの行。", "chara_2"};
    }
    return {"メッセージ。\nもう一つの行。", "123"};
}

// The id of the building that a dialog is about; kinds not named here get building 1.
int objectFor(int kind)
{
    return isTalk(kind)                                              ? 0 // somebody who walks
           : kind == DIALOG_STEPUP                                   ? mynetdata->event_object
           : kind == DIALOG_FACTORY                                  ? mynetdata->factory_object_id
           : kind == DIALOG_CITYHALL || kind == DIALOG_CITYHALL_LOOK ? shown_town.cityHallInUse().cityhall_id
                                                                     : kSomeBuilding;
}

} // namespace

void Visitor::waitForTitle()
{
    game.until([this] { return game.find("Button_Login2") != nullptr; });
    pause();
}

void Visitor::enterTown()
{
    standin::enterTown(game);
    // Must happen before anything is opened, or goBack() would take a window for a part of the
    // town.
    for (const auto& child : childrenOf(*gameScene::sharedGameScene())) {
        m_always.insert(child.get());
    }
    game.frames(kEventStart);
    game_cont->order_mission_get(); // which the town asks for after a tap
    game.settle();
    // Clears away whatever has come up by itself during these frames.
    goBack();
}

void Visitor::pause()
{
    game.frames(kOpening);
    game.settle();
    // Before there is a town this is true at once; afterwards it waits until the town has run 120
    // steps.
    game.until([] { return !gameScene::sharedGameScene() || mydata->frame_step >= kTownShown; });
    game.frames(10);
}

// Out of sight or not, a button does what it does.
std::string Visitor::open(const std::vector<std::string>& way)
{
    // Follows the names in order and returns the first that can't be followed, or an empty string
    // when all went well. A name such as ">down" is the step "down"; any other is a widget to be
    // clicked.
    for (const std::string& name : way) {
        if (name.starts_with(kStepSign)) {
            if (!takeStep(game, name.substr(1))) {
                return name;
            }
        } else if (auto* button = game.find<engine::Widget>(name)) {
            button->click();
        } else {
            return name;
        }
        pause();
    }
    return {};
}

void Visitor::openDialog(DialogKind kind)
{
    const Words words = wordsFor(kind);
    auto dialog = gameDialog::create(kind, "Title", words.message, words.extra);
    dialog->buildObjectID(objectFor(kind));
    dialog->set_upgrade(1);
    // Without any orders the dialog keeps the values that it was created with.
    if (!master_order_mission.empty()) {
        const MASTER_ORDER_MISSION& order = *master_order_mission.front();
        dialog->m_values = {kind == DIALOG_ORDER_REWARD ? order.clear_reward_id : order.order_mission_id,
                            order.clear_reward_id};
    }
    dialog->showOn(gameScene::sharedGameScene(), Z_FRONT);
    game.frames(kAppearing);
}

void Visitor::openGuide(MissionMode page)
{
    // These pages show a raid, so one is started first and given time to play its opening before
    // the window is made.
    if ((page >= MISSION_RAID_OUTBREAK && page <= MISSION_RAID_CALLED) || page == MISSION_RAID_RESULT) {
        mydata->raid_starting = true;
        mydata->raid_start_id = 0;
        game_cont->raid_start(master_raid[0]->raid_id, shown_town.map_id);
        pause();
        game.frames(kShow);
    }
    auto window = gameMissionDialog::create(page);
    gameScene::sharedGameScene()->openOver(window, Z_TALK);
    if (page == MISSION_REQUEST || page == MISSION_REQUEST_DETAIL || page == MISSION_REQUEST_CLEARED) {
        MASTER_MISSION& request = *master_mission.front();
        // For the cleared page the first request passes as reached just while the window takes in
        // its details. For the other two the same status is written back, so nothing changes.
        const int status =
            std::exchange(request.status, page == MISSION_REQUEST_CLEARED ? MISSION_REACHED : request.status);
        window->setMissionDetail(0);
        // Put back at once, or later pages would find the request reached.
        request.status = status;
    }
    pause();
}

void Visitor::goBack()
{
    gameScene* town = gameScene::sharedGameScene();
    // On a visit nothing is cleared away.
    if (town->isVisit()) {
        return;
    }
    // Other scenes may lie on top of the town's; they are taken off one at a time, with 20 frames
    // for each change.
    while (engine::director().runningScene() != town->scene()) {
        engine::director().pop();
        game.frames(20);
    }
    town->removeChildLayer();
    for (const auto& child : childrenOf(*town)) {
        // Known children are told by their address alone, which holds as long as the town keeps
        // them.
        if (!m_always.count(child.get())) {
            town->removeChild(child.get());
        }
    }
    // From here on it is state outside the scene that is reset, since removing the windows doesn't
    // cover it and the next page would start with what this one left.
    DialogCount::forgetAll();
    mydata->order_start_state = ORDER_START_IDLE;
    mydata->shows_to_come.clear();
    endShow();
    for (const auto& award : master_award.awards) {
        award->agreed_step = 0; // nor is one reached by what is tapped here
    }
    mynetdata->popup_check = START_MODE_MAX;
    town->removeIndicator();
    // Frames run before and after settling, so that the removals take effect before the next page
    // is opened.
    game.frames(8);
    game.settle();
    game.frames(8);
}
