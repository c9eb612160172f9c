/*
 * Takes award progress from server replies into master_award and passes it to the awards window.
 * awardListReply first gathers the steps by award id, then works out rank and next goal for each
 * known award; awardClearReply records a single reported award. The stored steps are updated even
 * when no window is open.
 */
#include "net/connection.h"
#include "net/reply_handlers.h"

#include "menus/awards.h"
#include "records/award_records.h"
#include "records/list_records.h"
#include "records/text.h"

#include <algorithm>
#include <map>

// How far the player has come with each award.

namespace {
StAwardInfo awardInfo(StMasterAward& award, const int* step)
{
    const int agreed = step ? *step : 0; // what else was done brings no rank yet
    StAwardInfo info{
        .award_name = award.award_name, .award_detail = award.award_detail, .award_id = award.award_id};
    if (step) {
        // The local step never falls back to a lower one from the server, while agreed_step takes
        // the server's value as it is.
        award.award_step = std::max(award.award_step, *step);
        award.agreed_step = *step;
        info.award_step = award.award_step;
    }
    // Relies on the conditions of an award coming in rising rank. With 10 times for rank 1 and 20
    // for rank 2, a step of 12 reaches rank 1, and the next condition, rank 2, sets the goal to
    // 20. At kTopRank the goal stays that of the top rank.
    for (const auto& condition : master_award.conditions) {
        if (condition->award_id != award.award_id) {
            continue;
        }
        const int rank = stoiEX(condition->award_condition_rank);
        if (agreed >= condition->award_condition_times) {
            info.award_rank = rank;
        }
        if (rank == std::min(info.award_rank + 1, kTopRank)) {
            info.next_condition_times = condition->award_condition_times;
        }
    }
    return info;
}
} // namespace

void awardListReply(MenuReply& reply)
{
    std::map<int, int> steps;
    readEach(reply.data().object("UserStatusData").objects("award"), "awards", [&](const ReplyObject& row) {
        // If an award comes twice, the first row counts.
        steps.try_emplace(row.number("award_id"), row.number("award_step"));
    });
    awardMain* window = awardMain::sharedInstance();
    for (const auto& award : master_award.awards) {
        const auto step = steps.find(award->award_id);
        // An award the reply doesn't name gets null, which leaves its stored steps untouched.
        const StAwardInfo info = awardInfo(*award, step == steps.end() ? nullptr : &step->second);
        if (window) {
            window->setAward(info);
        }
    }
    if (window) {
        window->setServerEnd();
    }
}

// The badges follow the award just reported.
void awardClearReply(GameReply& reply)
{
    for (const auto& award : master_award.awards) {
        if (award->award_id == reply.asked("award_id")) {
            award->agreed_step = reply.asked("achievement_value");
        }
    }
    reply.from.notification_get_check();
}
