// Opening up land: a site is started, workers come step by step, then it is opened.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

// Keeps the progress of building sites, the player's own and those of friends, from the first
// request to the opened land. An own site has an entry in site_steps while work goes on; workers,
// a followed call for help or crystals raise its count up to the row's step_num. Opening moves the
// site to city_site, gives its points and drops the entry. For a friend's site there is no entry,
// only a counter in the relation.
constexpr int kNotStarted = -1;
constexpr int kCompleteWithCrystals = 49; // row of master_action

Row condition(const Call& call)
{
    return call.world.master.find("master_site_unlock_condition", "site_unlock_id",
                                  call.number("site_unlock_id"));
}

// Null means that the site was not started, which differs from an entry with count 0. The pointer
// goes into the vector, so adding or erasing entries can make it invalid.
SiteStep* step(Player& player, int siteUnlockId)
{
    for (SiteStep& step : player.site_steps) {
        if (step.site_unlock_id == siteUnlockId) {
            return &step;
        }
    }
    return nullptr;
}

// The first request starts the site, each further one brings a worker.
void work(Call& call)
{
    Row site = condition(call);
    int id = site.number("site_unlock_id");
    // The qualified name is needed: the new variable already hides the function in its own
    // initialiser.
    SiteStep* step = standin::step(call.player, id);
    if (!step) {
        // The pointer is taken after push_back, which may move the entries.
        call.player.site_steps.push_back({id, 0, ""});
        step = &call.player.site_steps.back();
    } else {
        // With step_num 3 the requests yield 0, 1, 2, 3 and then stay at 3.
        step->step_count = std::min(step->step_count + 1, site.number("step_num"));
    }
    call.world.useStamina(site.number("consume_stamina"));
    call.data["step_count"] = toJson(step->step_count);
    call.data["next_step_at"] = Json(step->next_step_at);
}

void count(Call& call)
{
    Row site = condition(call);
    // An empty user id asks for the player's own site, any other for that friend's. The choice
    // also decides which stamina column is reported.
    bool own = call.text("disp_user_id").empty();
    int steps = kNotStarted;
    if (own) {
        if (SiteStep* step = standin::step(call.player, site.number("site_unlock_id"))) {
            // One call brings one worker: the flag is cleared as the count rises. A site that
            // isn't started or is already complete leaves the flag set.
            if (call.player.unlock_called != 0 && step->step_count < site.number("step_num")) {
                ++step->step_count; // a friend has followed the call
                call.player.unlock_called = 0;
            }
            steps = step->step_count;
        }
    } else {
        steps = friendSiteSteps(call.world.relation(call.text("disp_user_id")));
    }
    call.data["CitySiteUnlockStepData"] = Json(
        Array{object({{"site_unlock_id", toJson(site.number("site_unlock_id"))},
                      {"step_count", toJson(steps)},
                      {"consume_stamina", toJson(site.number(own ? "consume_stamina" : "cooperate_stamina"))},
                      {"next_step_at", Json("")}})});
}

void help(Call& call)
{
    Row site = condition(call);
    Relation& relation = call.world.relation(call.text("disp_user_id"));
    ++relation.friendship_point;
    // Raised before the reply is made, so that the reply counts this help: the first one answers
    // 2.
    ++relation.site_helped;
    call.world.useStamina(site.number("cooperate_stamina"));
    call.data["step_count"] = toJson(friendSiteSteps(relation));
    call.data["next_step_at"] = Json("");
}

void finishWithCrystals(Call& call)
{
    Row site = condition(call);
    int goal = site.number("step_num");
    SiteStep* step = standin::step(call.player, site.number("site_unlock_id"));
    // One crystal for each step not done: with 5 steps and 2 done it is 3, and 5 if the site was
    // never started. It has to be worked out before the count is set to the goal.
    int missing = goal - (step ? step->step_count : 0);
    if (step) {
        step->step_count = goal;
        step->bought = true;
    } else {
        call.player.site_steps.push_back({site.number("site_unlock_id"), goal, "", true});
    }
    call.world.pay("cristal", missing);
    call.world.useStaminaFor(kCompleteWithCrystals);
    call.data["consume_cristal"] = toJson(missing);
}

void open(Call& call)
{
    Row row = condition(call);
    Site site{row.number("map_id"), row.number("area_id"), row.number("site_id")};
    // A site that is open already brings no second points and costs no stamina; only the clearing
    // below still happens.
    if (row && !call.world.siteOpen(site)) {
        call.player.city_site.push_back(site);
        call.world.openMap(site.map_id);
        // Steps paid with crystals were charged under their own action, so bought sites skip the
        // stamina here. The entry must still exist at this point, hence the erasing comes last.
        if (const SiteStep* step = standin::step(call.player, row.number("site_unlock_id"));
            step && !step->bought) {
            call.world.useStamina(row.number("consume_stamina"));
        }
        call.world.give("cityhall_point", 0, row.number("cityhall_point"));
    }
    std::erase_if(call.player.site_steps,
                  [&](const SiteStep& step) { return step.site_unlock_id == row.number("site_unlock_id"); });
    call.player.unlock_called = 0;
}

constexpr Api kApis[] = {
    {"unlock_site_step", "site_unlock_id", work},
    {"unlock_site_step_count", "site_unlock_id disp_user_id", count},
    {"unlock_site_step_friend", "site_unlock_id disp_user_id", help},
    {"unlock_site_step_crystal", "site_unlock_id", finishWithCrystals},
    {"unlock_site_step_call", "site_unlock_id", [](Call& call) { call.player.unlock_called = 1; }},
    {"unlock_site_complete", "site_unlock_id", open},
};

} // namespace

std::span<const Api> siteApis()
{
    return kApis;
}

// The number belongs to the relation and not to a site: after two helps, 3 is reported for
// whichever site of that friend is asked about.
int friendSiteSteps(const Relation& relation)
{
    return 1 + relation.site_helped; // the friend has begun already
}

} // namespace standin
