/*
 * Fills present_list from the server and hands over the presents that were received. Both list
 * replies clear the list and build it anew through readPresent, then add the fields that belong to
 * their own box. Receiving works from asked_presents, whose front is the present that the reply
 * answers: objects go into storage, other goods to receive(). When all are being received,
 * receiveNext drops the present and lets the town go on; otherwise a notice tells the player why
 * he got it.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "menus/news.h"
#include "records/award_records.h"
#include "records/dialog_kinds.h"
#include "records/event_records.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_records.h"
#include "records/order_records.h"
#include "records/player_records.h"
#include "records/raid_records.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/notice.h"

#include <algorithm>

// Two boxes share present_list: the operators' presents in the news window, and the town's present box.

namespace {

// 2016-05-01 10:00:00 as 2016/05/01.
std::string dayOf(const std::string& date)
{
    // A date shorter than ten characters passes whole, and an empty one stays empty, since substr
    // from 0 doesn't throw.
    constexpr std::size_t kDayLength = 10;
    return Replace(date.substr(0, kDayLength), "-", "/");
}

// Reads what both boxes have in common. The titles and dates, or the reason, are left to the
// caller, so a field needed by one box alone belongs there.
std::unique_ptr<PRESENT_LIST> readPresent(const ReplyObject& row)
{
    auto present = std::make_unique<PRESENT_LIST>();
    present->present_id = row.number("present_id");
    present->present_type = row.text("present_type");
    present->present_key = row.number("present_key");
    present->present_volume = row.number("present_volume");
    present->present_message = row.text("present_message");
    present->present_message_en = row.text("present_message_en");
    return present;
}

// --- receiving ---

template <class List, class Row>
std::string nameIn(const List& list, int Row::*id, int wanted, std::string Row::*name)
{
    // Searching from the back makes the last row win when an id occurs twice. The rows are held by
    // pointer, hence the extra dereference here and the double one below.
    const auto row =
        std::find_if(list.rbegin(), list.rend(), [&](const auto& one) { return (*one).*id == wanted; });
    // An unknown id gives an empty name, which reasonOf takes as the sign to fall back on plain
    // thanks.
    return row == list.rend() ? "" : (**row).*name;
}

std::string awardName(int id)
{
    return nameIn(master_award.awards, &StMasterAward::award_id, id, &StMasterAward::award_name);
}

std::string missionName(int id)
{
    return nameIn(master_mission, &MASTER_MISSION::mission_id, id, &MASTER_MISSION::mission_name);
}

std::string eventName(int id)
{
    return nameIn(event_data, &EVENT_DATA::event_id, id, &EVENT_DATA::event_name);
}

std::string raidName(int id)
{
    return nameIn(master_raid, &MASTER_RAID::raid_id, id, &MASTER_RAID::raid_name);
}

std::string orderName(int id)
{
    return nameIn(master_order_mission, &MASTER_ORDER_MISSION::order_mission_id, id,
                  &MASTER_ORDER_MISSION::order_mission_name);
}

std::string boardName(int id)
{
    // Boards and populations are looked up in the raw master tables by column name, unlike the
    // names above, which come from lists of records.
    const picojson::value* row = findMasterRow("master_raid_panel", "board_id", id);
    return row ? columnLocalText(*row, "board_name") : "";
}

std::string population(int level)
{
    const picojson::value* row = findMasterRow("master_city_lv", "city_lv", level);
    return row ? formatNumber(columnInt(*row, "population")) : "";
}

std::string plainNumber(int number)
{
    // This is never empty, so a reason that uses it always gets its own text, even for the number
    // 0.
    return std::to_string(number);
}

// What the text of a reason speaks of.
const std::map<int, std::string (*)(int)> kReasonNames{
    {2, awardName}, {3, missionName}, {4, eventName},  {5, eventName},    {6, population}, {7, boardName},
    {8, raidName},  {13, raidName},   {14, eventName}, {19, plainNumber}, {20, orderName}, {21, orderName},
};
// The text for these is returned as it stands, with no name put in. -1 and 0 lie below
// kFirstReason, so for them it is the message that came with the present.
constexpr int kPlainReasons[] = {-1, 0, 1, 9, 10, 11, 12, 15};
constexpr int kFirstReason = 1, kLastReason = 21;

// Why the player got the present; a word of thanks when there is nothing to say.
std::string reasonOf(const PRESENT_LIST& present)
{
    const std::string received = localText("ls04004", "プレゼントを受け取りました。");
    const int reason = present.reason_id;
    // This message survives to the end only for reasons outside 1 to 21; within that range the
    // next step replaces it.
    std::string text = inEnglish() ? present.present_message_en : present.present_message;
    if (reason >= kFirstReason && reason <= kLastReason) {
        const std::string number = std::to_string(reason);
        // Pads the number to two digits: 7 gives ls09007 and 21 gives ls09021. The range check
        // keeps the number at one or two digits, so the subtraction can't wrap around.
        text = localText(("ls090" + std::string(2 - number.size(), '0') + number).c_str(), "");
    }
    if (std::ranges::find(kPlainReasons, reason) != std::end(kPlainReasons)) {
        return text;
    }
    // Reasons 16 to 18 are in neither table and end with an empty name, as does a number above 21.
    // They get the general thanks, not a text with a gap in it.
    const auto named = kReasonNames.find(reason);
    const std::string name = named == kReasonNames.end() ? "" : named->second(present.reason_param);
    // For reason 3 and the id of a known mission, the text ls09003 is filled with that mission's
    // name; if the mission isn't known, the player reads the thanks.
    return name.empty() ? received : formatText(text, name);
}

void store(int object, const std::vector<int>& ids)
{
    // One present can bring several objects, and each id from the server is entered separately
    // with the same object kind. Without a town nothing is entered here.
    if (gameScene* town = gameScene::sharedGameScene()) {
        for (const int id : ids) {
            town->set_strageObject_init(id, object, 1, 1, 0);
        }
    }
}

void showReceived(const std::string& title, const std::string& message)
{
    showNotice(gameScene::sharedGameScene(), Z_OUTCOME,
               {.kind = DIALOG_PRESENTS_RECEIVED, .title = title, .message = message});
}

// Takes the present off the list; the town asks for the next one, or ends the receiving.
void receiveNext(int received)
{
    MyData& data = *mydata;
    const auto row =
        std::ranges::find(present_list, received, [](const auto& one) { return one->present_id; });
    if (row != present_list.end()) {
        // The index is left one before the gap, so that after the erase the present that followed
        // stands at index + 1. Taking off place 3 leaves 2, and taking off place 0 leaves -1. It
        // has to be worked out before the erase, which invalidates the iterator.
        data.present_receive_index = int(row - present_list.begin()) - 1;
        present_list.erase(row);
    }
    // The town is called even if the present was no longer in the list, so the run isn't left
    // hanging. With no town to carry on, the run is ended here.
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->button_all_receive_Action();
    } else {
        data.present_receive_all = false;
    }
}
} // namespace

void adminPresentListReply(GameReply& reply)
{
    const std::vector<ReplyObject> rows = reply.data().objects("AdminPresentList");
    gameScene* town = gameScene::sharedGameScene();
    // The same request also serves for a mere count. That path leaves present_list as it is,
    // because the list may hold the contents of the other box.
    if (reply.from.present_list_check) {
        int waiting = 0;
        readEach(rows, "presents",
                 [&](const ReplyObject& row) { waiting += row.number("flg_present_receive") != 1; });
        if (town) {
            town->news_count_change(waiting);
        }
        return;
    }
    // From here on the list holds the operators' presents, and whatever the town's box had put
    // there is gone.
    present_list.clear();
    int waiting = 0;
    readEach(rows, "presents", [&](const ReplyObject& row) {
        auto present = readPresent(row);
        present->present_title = row.text("present_title");
        present->present_title_en = row.text("present_title_en");
        present->present_start_date = dayOf(row.text("present_start_at"));
        present->flg_present_receive = row.number("flg_present_receive");
        // The comparison adds 1 for a present that is still waiting and 0 otherwise.
        waiting += present->flg_present_receive == 0;
        present_list.push_back(std::move(present));
    });
    if (gameNotification* window = gameNotification::sharedGameNotification()) {
        window->presentsArrived(waiting);
    }
}

void adminPresentUnsealReply(GameReply&)
{
    if (gameNotification* window = gameNotification::sharedGameNotification()) {
        // Sets the dialog again for the present at which the window already stands; the reply
        // itself isn't read.
        window->setPresentDialog(window->presentIndex());
    }
}

void presentListReply(GameReply& reply)
{
    present_list.clear();
    readEach(reply.data().objects("PresentList"), "presents", [](const ReplyObject& row) {
        auto present = readPresent(row);
        present->reason_id = row.number("reason_id");
        present->reason_param = row.number("reason_param");
        present_list.push_back(std::move(present));
    });
    std::reverse(present_list.begin(), present_list.end()); // the newest first
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->set_presentBox();
    }
}

void presentUnsealReply(GameReply& reply)
{
    // With nothing asked for, there is no present to match the reply to. The run is stopped as
    // well, or its flag would stay set.
    if (asked_presents.empty()) {
        mydata->present_receive_all = false;
        return;
    }
    // A copy, because the entry is erased below while its id and reason are still needed.
    const PRESENT_LIST present = asked_presents.front();
    // A present that is an object has ids of its own in the reply; objectOf gives 0 for the rest,
    // which are booked without them.
    if (const int object = objectOf(goodsOf(present))) {
        store(object, reply.data().object("PresentData").numbers("user_object_id"));
    } else {
        receive(goodsOf(present));
    }
    asked_presents.erase(asked_presents.begin()); // a reply that can't be read comes again
    // During a run no notice is shown here for the single present; the town is asked to go on
    // instead.
    if (mydata->present_receive_all) {
        receiveNext(present.present_id);
    } else {
        showReceived(localText("ls04003", "プレゼント受取確認"), reasonOf(present));
    }
}
