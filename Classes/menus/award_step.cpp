/*
 * Watches the awards while the town runs and starts the celebration when one has enough steps for
 * its next rank. The first popup opens the second when it ends, and the end of the second raises
 * the rank. Several ranks reached at once are therefore celebrated one by one.
 */
#include "menus/awards.h"
#include "records/award_records.h"
#include "records/effect_records.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"

#include <algorithm>
#include <memory>

// Ranks that were reached are celebrated, one after the other.

namespace {

// Only the next rank counts, and meeting the number exactly is enough: at rank 1, a condition of
// rank "2" with 50 times is met by an agreed_step of 50.
bool reachesNextRank(const StMasterAward& award)
{
    return std::ranges::any_of(master_award.conditions, [&](const auto& condition) {
        return condition->award_id == award.award_id &&
               stoiEX(condition->award_condition_rank) == award.award_rank + 1 &&
               condition->award_condition_times <= award.agreed_step;
    });
}

void celebrate(gameScene& town, StMasterAward& award)
{
    // A copy, so both popups see the rank as it was before the raise.
    const StAwardInfo info{.award_name = award.award_name,
                           .award_detail = award.award_detail,
                           .award_id = award.award_id,
                           .award_rank = award.award_rank,
                           .award_step = award.award_step};
    popup_flg = true;
    auto counted = std::make_shared<DialogCount>();
    counted->open();
    auto reached = engine::make<awardCompPopup>(info);
    // The town and the award are held by reference and must outlive both popups; the shared count
    // lives on in the callbacks.
    reached->pop_end = [&town, &award, info, counted] {
        auto given = engine::make<awardCustomMaterialPopup>(info);
        given->pop_end = [&award, counted] {
            popup_flg = false;
            counted->close();
            // Raised last, since until then reachesNextRank would still find this award.
            ++award.award_rank;
        };
        town.add(given, Z_AWARD);
    };
    town.add(reached, Z_AWARD);
}

} // namespace

// One award a frame. What is open has popups of its own, and a harvest tells its result first.
void gameScene::update_award()
{
    const int awards = int(master_award.awards.size());
    if (!isFreeOf(BLOCK_DIALOG | BLOCK_WINDOW | BLOCK_SHOW) || !lesson().allows(MAY_HEAR) ||
        all_harvest.active || awards == 0) {
        return;
    }
    // Takes the awards in turn: with 5 awards, frame_step 12 looks at index 2. The test for 0
    // above also keeps this from dividing by zero.
    StMasterAward& award = *master_award.awards[std::size_t(mydata->frame_step % awards)];
    if (reachesNextRank(award)) {
        celebrate(*this, award);
    }
}
