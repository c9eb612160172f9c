// Raids ask before they take stamina: for entering one, for calling a helper, for helping a friend.
#include "dialogs/kinds.h"
#include "missions/older_window.h"
#include "missions/raids_and_orders.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/mission_modes.h"
#include "records/people_object.h"
#include "records/raid_records.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "town/citizens.h"
#include "town/flight.h"
#include "town/objects.h"
#include "town/raids.h"

#include <algorithm>

namespace {

// Fills the question of a raid call with the counts and stamina before and after it, then sends
// the call or the help once it is agreed to. The amounts lie in mydata: raid_entry_point and
// raid_entry_point_rare say how much is added, raid_entry_rarity which of them counts, so they
// must be set before the question is built. callForRaid checks stamina and completion before it
// acts; enterRaid acts without these checks. The helper waiting in the town is known by the state
// PEOPLE_RAID_DIALOG: sendHelper changes it, helperNotNeeded removes the person.
struct Counts
{
    int normal = 0, normalGoal = 0, rare = 0, rareGoal = 0;
};

// What the call under way adds.
Counts afterCall(Counts counts, bool rare)
{
    // The reference picks which count grows; counts itself is a copy, so the caller keeps the
    // numbers from before the call. A total stops at its goal: 9 of 10 with 3 to add makes 12 and
    // is cut to 10. Without a raid both goals are 0, which gives 0/0.
    int& count = rare ? counts.rare : counts.normal;
    count += rare ? mydata->raid_entry_point_rare : mydata->raid_entry_point;
    counts.normal = std::min(counts.normal, counts.normalGoal);
    counts.rare = std::min(counts.rare, counts.rareGoal);
    return counts;
}

std::string share(int count, int goal)
{
    return std::to_string(count) + "/" + std::to_string(goal);
}

void closeMissionWindow()
{
    if (gameMission* window = gameMission::sharedGameMission()) {
        window->close();
    }
    if (gameMissionDialog* window = gameMissionDialog::sharedGameMissionDialog()) {
        window->close();
    }
}

void helpFriend(gameScene& town)
{
    closeMissionWindow();
    // At least 1 rare point goes out: 0 becomes 1, while 3 stays 3. The raised value also stays in
    // mydata, where isComplete reads it.
    mydata->raid_entry_point_rare = std::max(mydata->raid_entry_point_rare, 1);
    town.setIndicator(0);
    game_cont->raid_help(shown_town.disp_user_id, std::to_string(mydata->raid_entry_point_rare), "1");
}

// The first time nobody has been called yet.
void actOnRaid(gameScene& town, const MASTER_RAID& raid)
{
    // At step 0 the three entry values are cleared before the points are chosen, so a first call
    // sends 0 and 0. Later, with entry points 2 and rare points 5, rarity 0 sends the 2 and any
    // other rarity sends the 5.
    mydata->raid_call_index = indexOf(raid);
    if (raid.raid_step == 0) {
        mydata->raid_entry_point = mydata->raid_entry_point_rare = mydata->raid_entry_rarity = 0;
    }
    const int points =
        mydata->raid_entry_rarity != 0 ? mydata->raid_entry_point_rare : mydata->raid_entry_point;
    town.setIndicator(0);
    game_cont->raid(std::to_string(points), std::to_string(mydata->raid_entry_rarity));
}

auto waitingHelper()
{
    // Gives the first such person, or end() when nobody waits, which both callers test before use.
    // Because the return type is deduced, this must stay defined above them.
    return std::ranges::find_if(people_objects,
                                [](const auto& person) { return person->state == PEOPLE_RAID_DIALOG; });
}

void sendHelper()
{
    const auto helper = waitingHelper();
    const Build_Object* hall = cityHall();
    if (helper != people_objects.end()) {
        (*helper)->state = PEOPLE_RAID_FLY;
        // Without a city hall the flight goes to a default Cell. The new state is set already, so
        // waitingHelper no longer finds this person.
        flyTo(**helper, hall ? Cell{hall->grid_x, hall->grid_y} : Cell{}, kHelperFlight);
    }
}

bool lacksStamina(const gameScene& town, const MASTER_RAID& raid)
{
    // Help counts here only on a visit, when the shown town's raid is this very one and its field
    // character is 0 or higher. Then the larger cost decides: 5 for oneself and 8 for help need 8,
    // otherwise 5 is enough.
    const bool helping = town.isVisit() && shown_town.raid_mission > 0 &&
                         shown_town.raid_mission == raid.raid_id && raid.field_character_id >= 0;
    return mynetdata->stamina < std::max(raid.raid_stamina_self, helping ? raid.raid_stamina_help : 0);
}

// Others were faster.
bool isComplete(const MASTER_RAID& raid)
{
    // A full count matters only if this player has points of that kind: a full normal count with
    // raid_entry_point 0 doesn't stop a rare call.
    return (raid.raid_point >= raid.clear_condition_count && mydata->raid_entry_point > 0) ||
           (raid.raid_point_rare >= raid.clear_condition_count_rare && mydata->raid_entry_point_rare > 0);
}

} // namespace

void buildRaidCall(gameDialog& dialog)
{
    const MyNetData& net = *mynetdata;
    const bool helping = dialog.m_type == DIALOG_RAID_HELP;
    // Null is allowed here: counts and cost then stay 0 and the dialog is still filled.
    const MASTER_RAID* raid = raidById(helping ? shown_town.raid_mission : net.active_raid_id);
    Counts counts;
    int stamina = 0;
    if (raid) {
        counts = {raid->raid_point, raid->clear_condition_count, raid->raid_point_rare,
                  raid->clear_condition_count_rare};
        stamina = helping ? raid->raid_stamina_help : raid->raid_stamina_self;
    }
    dialog.setText("Message_text", dialog.m_message);
    dialog.setTexts({{"Message_text_2", "ls01990", "フレンドはレアキャラクターの招集のみ協力が可能"}});
    dialog.setText("Message_text_3", formatText(localText("ls03125", "召集状況: ノーマル:%d/%d"),
                                                counts.normal, counts.normalGoal));
    dialog.setText("Message_rare_before",
                   formatText(localText("ls03134", "レア:%d/%d"), counts.rare, counts.rareGoal));
    // Help adds to the rare count whatever raid_entry_rarity holds.
    const Counts after = afterCall(counts, helping || mydata->raid_entry_rarity != 0);
    dialog.setText("Message_text_4", share(after.normal, after.normalGoal));
    dialog.setText("Message_rare_after", share(after.rare, after.rareGoal));
    dialog.setText("Message_text_Stamina",
                   [] { return formatText(localText("ls03131", "スタミナ:%d"), mynetdata->stamina); });
    // The cost is captured by value, since the local variable is gone once this function returns.
    dialog.setText("Message_text_Stamina_after",
                   [stamina] { return std::to_string(mynetdata->stamina - stamina); });
}

int enterRaid(gameDialog& dialog)
{
    // m_buildObjectX carries the raid's index, m_buildObjectID the page that the player came from.
    const MASTER_RAID* raid = raidAt(dialog.m_buildObjectX);
    if (!dialog.m_scene || !raid) {
        return SE_DECIDE;
    }
    const int page = dialog.m_buildObjectID;
    if (page == MISSION_RAID_FRIEND || page == MISSION_RAID_OUTBREAKDETAIL) {
        helpFriend(*dialog.m_scene);
    } else {
        closeMissionWindow();
        actOnRaid(*dialog.m_scene, *raid);
    }
    return SE_DECIDE;
}

int callForRaid(gameDialog& dialog)
{
    gameScene* town = dialog.m_scene;
    const MASTER_RAID* raid = raidAt(dialog.m_buildObjectX);
    if (!town || !raid) {
        return releaseRaidCharacters(dialog);
    }
    // Stamina is tested for DIALOG_RAID_CALL alone and comes first, so a player who lacks it sees
    // that notice even if the raid is complete too.
    if (dialog.m_type == DIALOG_RAID_CALL && lacksStamina(*town, *raid)) {
        showNotice(town, Z_OUTCOME, shortageNotice(Short::Stamina));
        releaseRaidCharacters(dialog);
    } else if (isComplete(*raid)) {
        const std::string reason =
            formatText(localText("ls03112", "他のプレイヤーの行動により\n召集が完了しています。"),
                       raid->raid_stamina_self);
        gameDialog::create(DIALOG_RAID_COMPLETE, localText("ls03110", "召集実行エラー"), reason)
            ->showOn(town, Z_OUTCOME);
    } else if (dialog.m_type == DIALOG_RAID_HELP) {
        helpFriend(*town);
    } else {
        actOnRaid(*town, *raid);
        sendHelper();
    }
    return SE_DECIDE;
}

int helperNotNeeded(gameDialog&)
{
    const auto helper = waitingHelper();
    if (helper != people_objects.end()) {
        // removeCitizen takes a position in people_objects, so the iterator becomes an index right
        // here, before the list can change.
        removeCitizen(std::size_t(helper - people_objects.begin()));
    }
    return SE_DECIDE;
}
