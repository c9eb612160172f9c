/*
 * Plays short scenes one after another from the queue shows_to_come. beginShow adds to it,
 * beginNext moves an entry into the scene mode once the town is quiet, and runShows calls the
 * frame function of that mode until the mode changes. mission_counter holds the frames played so
 * far and tells at the end whether a show was cut short.
 */
#include "scene/shows.h"

#include "records/lessons.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <utility>

namespace {

constexpr struct Show
{
    SceneMode mode;
    void (*frame)(gameScene& town); // ends it, too
    bool isNews = false;            // that nothing else tells: it waits until the player is at home
} kShows[] = {
    {SCENE_SITE_EFFECT, runSiteEffect},
    {SCENE_RAID_START, showRaidStart, true},
    {SCENE_RAID_LEAVE, showRaidLeave},
    {SCENE_ORDER_START, [](gameScene& town) { town.update_order(); }, true},
};

const Show* showOf(SceneMode mode)
{
    const auto* show = std::ranges::find(kShows, mode, &Show::mode);
    return show == std::end(kShows) ? nullptr : show;
}

const Show* runningShow()
{
    return showOf(mydata->scene_mode);
}

bool isNews(SceneMode mode)
{
    const Show* show = showOf(mode);
    return show && show->isNews;
}

void beginNext()
{
    auto& waiting = mydata->shows_to_come;
    const gameScene* town = gameScene::sharedGameScene();
    // During a visit news is passed over but stays queued, so a later show may overtake it.
    const auto next = town && town->isVisit() ? std::ranges::find_if_not(waiting, isNews) : waiting.begin();
    if (next != waiting.end() && mydata->scene_mode == SCENE_PLAY && mydata->mission_wait == 0 && isQuiet() &&
        !(town && town->isChildLayer())) {
        mydata->scene_mode = *next;
        mydata->mission_counter = 0;
        waiting.erase(next);
    }
}

} // namespace

void beginShow(SceneMode show)
{
    mydata->shows_to_come.push_back(show);
    beginNext();
}

void leaveShows()
{
    // What remains is the news alone, in its old order.
    std::erase_if(mydata->shows_to_come, std::not_fn(isNews));
}

void endShow()
{
    mydata->scene_mode = SCENE_PLAY;
    mydata->mission_counter = 0;
}

void runShows(gameScene& town)
{
    if (mydata->mission_wait > 0) {
        --mydata->mission_wait;
    }
    beginNext();
    const Show* show = runningShow();
    if (show && !isDialogOpen()) { // a notice is read first
        // A frame function sees 1 on its first call; the count stands still while a dialog is
        // open.
        ++mydata->mission_counter;
        show->frame(town);
    }
    // endShow sets the counter to 0, so a count left over means that the mode was changed without
    // it. Swapping in 0 makes the clean-up run only once.
    if (!runningShow() && std::exchange(mydata->mission_counter, 0) > 0) { // cut short
        removeShow(town);
    }
}

bool isShowOn(const gameScene& town)
{
    return runningShow() || town.child(TAG_EVENT_START);
}

bool isQuiet()
{
    return tutorialDone() && !isSwiping() && !isDialogOpen() && mynetdata->celebration_pending <= 0 &&
           mydata->mission_clear_on <= 0 && !mydata->result_effect;
}
