/*
 * Applies the server's replies about the running event to the session's records and then shows the
 * result in the town. Set-up moves an event on from state to state as the factory and count
 * replies come in, and the count reply ends by opening what the player tapped. Scouting and
 * collecting update points, levels and products, queue reached rewards in lvup_object_list and
 * start the flight or the step-up dialogs. mynetdata, event_data and event_products are shared by
 * these handlers, so old values needed for a comparison are read before they are overwritten.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"
#include "town/objects.h"
#include "town/reply_town.h"

#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "social/event_window.h"
#include "town/flight.h"

#include <algorithm>

// The running event: its factory, its building, its characters.

namespace {
constexpr int kPointTextHeight = 50; // above the character
constexpr std::size_t kProductKinds = 5;

// Moves on the first event found in the state from. If there is none, nothing changes, so a later
// reply of the same kind does not set a finished event back.
void goOnWithSetUp(EventState from, EventState to)
{
    const auto event = std::find_if(event_data.begin(), event_data.end(),
                                    [from](const auto& row) { return row->event_state == from; });
    if (event != event_data.end()) {
        (*event)->event_state = to;
    }
}

void setFactoryLevel(int level)
{
    // The record is kept even when no town is on screen.
    mynetdata->factory_level = level;
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setEventFactoryLevel(level);
    }
}

// --- what a tap on something of the event opens ---

void showBuilding(gameScene& town, DialogKind kind)
{
    const MyNetData& net = *mynetdata;
    auto dialog = gameDialog::create(kind, searchImageBuildName(net.event_tap_value), net.event_chara_str1,
                                     net.event_chara_str2);
    dialog->buildObjectID(net.event_tap_value);
    dialog->showOn(&town, Z_CARD);
}

void openTapped(gameScene& town)
{
    // The tap was noted in mynetdata before the reply came, so this runs on what is stored there
    // now. A state without a case opens nothing.
    switch (mynetdata->event_tap_state) {
    case EVENT_TAP_FACTORY:
        if (!isDialogOpen()) { // another came while the reply was awaited
            showBuilding(town, DIALOG_FACTORY);
        }
        break;
    case EVENT_TAP_BUILDING:
        showBuilding(town, DIALOG_STEPUP);
        break;
    case EVENT_TAP_CHARACTER:
    case EVENT_TAP_FRIEND_CHARACTER:
        showNotice(
            &town, Z_CARD,
            {.kind = mynetdata->event_tap_state == EVENT_TAP_CHARACTER ? DIALOG_SCOUT : DIALOG_SCOUT_FRIEND,
             .title = localText("ls01028", "スカウトしよう！")});
        break;
    case EVENT_TAP_WINDOW:
        if (const auto window = gameEvent::create("123456789")) {
            town.openOver(window, Z_CARD);
        }
        break;
    default:
        break;
    }
}

// --- rewards and steps ---

struct Milestone
{
    int point, key;
    std::string type;
};

std::vector<Milestone> readMilestones(const ReplyObject& data)
{
    std::vector<Milestone> rewards;
    // Without a step-up the list stays empty, and announce then queues nothing.
    if (data.number("stepup") > 0) {
        for (const ReplyObject& reward : data.objects("stepup_rewards")) {
            rewards.push_back({reward.number("point"), reward.number("key"), reward.text("type")});
        }
    }
    return rewards;
}

void announce(const std::vector<Milestone>& rewards)
{
    for (const Milestone& reward : rewards) {
        // Nothing is shown here: each reward becomes an entry in the level-up queue. For 500
        // points the name joins the heading, the line with 500 and the line with the goods' name.
        lvup_object_list.push_back(std::make_unique<SHOP_LV>(
            SHOP_LV{.name = localText("ls03016", "イベントポイント") +
                            formatText(localText("ls03017", "%s点達成！\n"), formatNumber(reward.point)) +
                            formatText(localText("ls03018", "%sを獲得しました！"),
                                       nameOf(Goods{reward.type, reward.key})),
                    .entry_kind = LEVELUP_EVENT}));
    }
}

// False when none stands in this town.
bool stepUpBuildings(gameScene& town, int level)
{
    bool risen = false;
    for (const auto& object : build_objects) {
        // The loop goes on after a match, so every building with the event's object id gets the
        // new grade and a dialog of its own.
        if (object->object_id != mynetdata->event_object) {
            continue;
        }
        object->grade = level;
        refreshPicture(town, *object);
        auto dialog =
            gameDialog::create(DIALOG_STEPUP_DONE, localText("ls08005", "ステップアップ"),
                               localText("ls08006", "イベント建物の建築段階が\nステップアップしました！"));
        dialog->set_production(object->production_type - 1);
        dialog->buildObjectID(object->object_id);
        dialog->set_upgrade(level);
        dialog->showOn(&town, Z_CARD);
        risen = true;
    }
    return risen;
}

// --- the scouted character flies to the event building ---

bool sendScouted(int points)
{
    // Picks the first person waiting for this reply; false means that nobody was. The new state
    // takes him out of later searches.
    const auto person = std::find_if(people_objects.begin(), people_objects.end(),
                                     [](const auto& other) { return other->state == PEOPLE_EVENT_REPLY; });
    if (person == people_objects.end()) {
        return false;
    }
    People_Object& scouted = **person;
    scouted.state = PEOPLE_EVENT_FLY;
    const auto target = std::find_if(build_objects.begin(), build_objects.end(), [](const auto& object) {
        return object->object_id == mynetdata->event_object;
    });
    if (target != build_objects.end()) {
        flyTo(scouted, {(*target)->grid_x, (*target)->grid_y}, kHelperFlight);
        // With 0 points he flies without a number. Otherwise it appears 50 above him: at a
        // screen_y of 300 it stands at 350.
        if (gameScene* town = gameScene::sharedGameScene(); town && points != 0) {
            town->setEffectEventPoint(scouted.screen_x, scouted.screen_y + kPointTextHeight, points,
                                      mynetdata->scout_target_friend == 1);
        }
    }
    playSound(SE_EFFECT);
    return true;
}
} // namespace

void eventInitReply(GameReply& reply)
{
    const int id = reply.data().object("EventInit").number("ActiveEventId");
    const auto event = std::find_if(event_data.begin(), event_data.end(),
                                    [id](const auto& row) { return row->event_id == id; });
    if (event != event_data.end()) {
        (*event)->event_state = EVENT_KNOWN;
    }
}

void eventFactoryInfoReply(GameReply& reply)
{
    const ReplyObject data = reply.data();
    for (std::size_t slot = 0; slot < mynetdata->factory_info_a.size(); ++slot) {
        // Slots are named "0", "1" and so on in the reply. Each is read in a step of its own, so
        // one that fails is reported and the loop goes on.
        if (!guardedStep([&] { readFactorySlot(slot, data.object(std::to_string(slot).c_str())); })) {
            rowLeftOut("event factories");
        }
    }
    goOnWithSetUp(EVENT_FACTORY_ASKED, EVENT_FACTORY_KNOWN);
    // A level of 0 becomes 1 here, while a higher one stays.
    mynetdata->factory_level = std::max(mynetdata->factory_level, 1);
}

void eventCountReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const ReplyObject data = reply.data();
    // Kept before the reply overwrites it. If it was 2 and the reply says 3, the factory details
    // are asked for again below.
    const int known = net.factory_level;
    ownTown().event_level = data.number("current_level");
    net.factory_level = data.number("factory_level");
    net.scout_count = data.number("scout_count");
    net.event_point = data.number("event_point");
    net.scout_point = data.number("scout_point");
    event_products.clear();
    readEach(data.objects("event_products"), "event products", [](const ReplyObject& product) {
        event_products.push_back(
            std::make_unique<EVENT_PRODUCTS>(EVENT_PRODUCTS{product.number("id"), product.number("volume")}));
    });
    goOnWithSetUp(EVENT_COUNT_ASKED, EVENT_READY);
    setFactoryLevel(net.factory_level);
    if (net.factory_level > known) { // hires counted before it could rise: now it makes more
        game_cont->event_factory_info(net.event_id);
    }
    // Comes last, so that what opens finds the new points, products and factory level in place.
    if (gameScene* town = gameScene::sharedGameScene()) {
        openTapped(*town);
    }
}

void eventFactoryUpgradeReply(GameReply& reply)
{
    setFactoryLevel(reply.data().number("new_lv"));
}

void eventCharacterReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const ReplyObject data = reply.data();
    // Equal ids mean the player scouted for himself. For a friend the points come from the other
    // field, and neither event_point nor the rewards change.
    const bool own = data.real("user_id") == data.real("target_id");
    const int points = data.number(own ? "overflow_point_self" : "overflow_point_friend");
    const std::vector<Milestone> rewards =
        own && points > 0 ? readMilestones(data) : std::vector<Milestone>{};
    const int scouts = data.number("scout_count");
    const int risen = data.number("upgrade");
    const int level = data.number("new_lv");

    // Must be set before sendScouted, which reads it for the point effect.
    net.scout_target_friend = own ? 0 : 1;
    if (own) {
        // Added as a double, since the sum of two ints could overflow before toInt sees it.
        net.event_point = toInt(double(net.event_point) + points);
    }
    announce(rewards);
    net.scout_count = scouts;
    net.event_update_value = risen;
    setFactoryLevel(level);
    // Without a character on its way nothing would ever end the state: what it has brought is shown at once.
    net.event_chara_state = sendScouted(points) ? EVENT_CHARA_FLYING : EVENT_CHARA_UPGRADE;
}

void eventCollectReply(GameReply& reply)
{
    MyNetData& net = *mynetdata;
    const ReplyObject data = reply.data();
    const int before = data.number("org_lv"), level = data.number("new_lv");
    // The level known so far, read before the next line replaces it.
    const int known = ownTown().event_level;
    const bool collected = data.number("event_point_add") > 0;
    const std::vector<Milestone> rewards = readMilestones(data);
    ownTown().event_level = level;
    net.event_point = data.number("event_point_new");

    // Factories count from 1 in the reply: 3 gives slot 2, and 0 or less gives -1, which the test
    // below rejects. Cutting at 0 first also keeps the subtraction from overflowing.
    const int slot = std::max(data.number("factory_id"), 0) - 1;
    if (collected && slot >= 0 && slot < std::ssize(net.factory_info_b)) {
        net.event_tables[0][slot] = data.number("next_product1_id");
        net.event_tables[1][slot] = data.number("next_product2_id");
        // Production type 1 takes its value from table 2, any other type from table 3.
        net.factory_info_b[slot] = net.event_tables[net.factory_production_type[slot] == 1 ? 2 : 3][slot];
    }
    if (collected || before != level) {
        // After a change of level the volumes stand in a different object of the reply. They
        // replace the stored ones and are not added to them.
        const ReplyObject held = data.object(before != level ? "wrk_production" : "crnt_production");
        std::vector<int> products = data.numbers("production_id_list");
        // Cuts a longer list to five; a shorter one keeps its length, as min never makes it grow.
        products.resize(std::min(products.size(), kProductKinds));
        for (const int id : products) {
            const int volume = held.number(std::to_string(id).c_str());
            auto product = std::find_if(event_products.begin(), event_products.end(),
                                        [id](const auto& row) { return row->id == id; });
            if (product == event_products.end()) {
                event_products.push_back(std::make_unique<EVENT_PRODUCTS>(EVENT_PRODUCTS{id, 0}));
                // push_back may move the vector's storage, so the iterator is taken anew.
                product = event_products.end() - 1;
            }
            (*product)->volume = volume;
        }
    }
    gameScene* town = kept_town ? nullptr : gameScene::sharedGameScene(); // a friend's building is none of it
    // Tells of a step made by this collection, one made before it that was not known here, or one
    // still untold. If the level goes from 2 to 3 in a friend's town, town is null and 3 is
    // remembered. The next collection at home with 3 before and after matches that 3, shows the
    // dialogs and sets -1.
    if (before != level || before > known || level == net.event_step_untold) {
        net.event_step_untold = town && stepUpBuildings(*town, level) ? -1 : level;
    }
    announce(rewards);
}
