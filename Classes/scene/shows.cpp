#include "scene/shows.h"

#include "missions/city_show.h"
#include "missions/raid_show.h"
#include "records/lessons.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "scene/land.h"
#include "widgets/taps.h"

#include <algorithm>
#include <iterator>
#include <utility>

namespace {

constexpr struct Show
{
    SceneMode mode;
    void (*frame)(gameScene& town); // ends it, too
} kShows[] = {
    {SCENE_SITE_EFFECT, runSiteEffect},
    {SCENE_RAID_START, showRaidStart},
    {SCENE_RAID_LEAVE, showRaidLeave},
    {SCENE_ORDER_START, [](gameScene& town) { town.update_order(); }},
};

const Show* runningShow()
{
    const auto* show = std::ranges::find(kShows, mydata->scene_mode, &Show::mode);
    return show == std::end(kShows) ? nullptr : show;
}

void beginNext()
{
    auto& next = mydata->shows_to_come;
    const gameScene* town = gameScene::sharedGameScene();
    if (!next.empty() && mydata->scene_mode == SCENE_PLAY && mydata->mission_wait == 0 && isQuiet() &&
        !(town && town->isChildLayer())) {
        mydata->scene_mode = next.front();
        mydata->mission_counter = 0;
        next.erase(next.begin());
    }
}

} // namespace

void beginShow(SceneMode show)
{
    mydata->shows_to_come.push_back(show);
    beginNext();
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
        ++mydata->mission_counter;
        show->frame(town);
    }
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
