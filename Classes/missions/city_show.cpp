/*
 * Plays a short scene in the town and then opens a page of the mission window. playShow is called
 * once a frame and keeps no stage of its own: it reads from the nodes present whether to begin, to
 * follow the banner with the actor, or to finish. The shield marks a show as begun and holds back
 * touches until removeShow takes it away. Skipping and finishing both go through endWithPage.
 */
#include "missions/city_show.h"

#include "engine/animation.h"
#include "engine/button.h"
#include "engine/director.h"
#include "missions/raids_and_orders.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/lessons.h"
#include "records/scene_data.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/shows.h"
#include "town/objects.h"
#include "widgets/button_anm.h"
#include "widgets/figures.h"
#include "widgets/heights.h"

namespace {

constexpr int kActorZ = 12345;
constexpr float kBannerScale = 0.8f;
constexpr float kHeadroom = 56; // that the camera looks above the place
constexpr float kSkipHeight = 40;
constexpr int kHallMiddle = 2; // cells from its corner

constexpr const char* kShield = "no_touch_raid";
constexpr const char* kSkip = "skip";
constexpr const char* kBanner = "raid_start_ssbp";
constexpr const char* kActor = "city_in";

engine::Vec2 middleOfScreen()
{
    const engine::Size screen = engine::director().visibleSize();
    return {screen.width / 2, screen.height / 2};
}

engine::Ref<ss::Player> playerOf(const std::string& data, const std::string& animation)
{
    auto player = makePlayer("res/mission/" + data);
    // No frames are dropped, and the animation runs once, so a loop count above 0 means that it
    // has finished.
    player->setFrameSkipEnabled(false);
    player->play(animation, 1);
    return player;
}

// One that was taken away counts too, so that nothing waits for it.
bool isOver(const ss::Player* player)
{
    return !player || player->getLoopCount() > 0;
}

void addShield(gameScene& town, MissionMode page)
{
    auto shield = engine::make<engine::Panel>();
    shield->setTouchable(true);
    shield->setSize(engine::director().visibleSize());
    shield->setAnchor(0.5f, 0.5f);
    shield->setPosition(middleOfScreen());
    auto skip = engine::make<engine::Button>("res/gasya/skip_button.png", "res/gasya/skip_button_on.png");
    skip->setAnchor(0.5f, 0);
    skip->setPosition(middleOfScreen().x, kSkipHeight);
    // The button is there from the start but hidden; addActor decides whether it appears.
    skip->setVisible(false);
    skip->onTouch(ButtonAnm::normal_anm);
    // The page is copied into the handler, because the show passed to playShow needn't live until
    // the click.
    skip->onClick([&town, page](engine::Widget&) { endWithPage(town, page); });
    shield->add(skip, 0, kSkip);
    town.add(shield, Z_SHOW, kShield);
}

void addBanner(gameScene& town, const std::string& data)
{
    // The animation's name follows from the data's name: for data "abc" it is "abc_00/anime_1".
    auto banner = playerOf(data, data + "_00/anime_1");
    banner->setPosition(middleOfScreen());
    banner->setScale(kBannerScale);
    town.add(banner, Z_SHOW, kBanner);
    playSound(SE_RAID);
}

void addActor(gameScene& town, const CityShow& show, engine::Vec2 place)
{
    auto actor = playerOf(show.actor, show.animation);
    actor->setPosition(place);
    // The actor stands in the field and not on the screen, so he moves with the camera. removeShow
    // therefore has to look for him in the field layer.
    town.fieldLayer->add(actor, kActorZ, kActor);
    // The shield has to be in the town before this, as it is used without a check. A show without
    // a banner keeps its button hidden.
    if (engine::Node* skip = town.child(kShield)->child(kSkip)) {
        skip->setVisible(!show.banner.empty());
    }
}

void takeAway(engine::Node& parent, const char* name)
{
    if (engine::Node* child = parent.child(name)) {
        child->removeFromParent();
    }
}

} // namespace

void playShow(gameScene& town, const CityShow& show)
{
    // The city hall is looked up only when no place is given. If there is none either, the show is
    // left out and the page opens at once, so the player still gets there.
    const Build_Object* hall = show.from ? nullptr : cityHall();
    if (!show.from && !hall) {
        endWithPage(town, show.page);
        return;
    }
    const engine::Vec2 place =
        show.from ? show.from->position()
                  : fieldPointOf({hall->grid_x + kHallMiddle, hall->grid_y + kHallMiddle}) + kFieldOffset;
    // Set on each call, which holds the camera on the place while the show runs. For a place 100
    // right of and 50 above kFieldOffset, camera_x becomes -100 and camera_y -106.
    mydata->camera_x = kFieldOffset.x - place.x;
    mydata->camera_y = kFieldOffset.y - place.y - kHeadroom;
    mydata->zoom = 1;

    const auto* banner = town.find<ss::Player>(kBanner);
    // One step is taken per call. The banner was looked up before this, so one added now is first
    // seen in the next frame.
    if (!town.child(kShield)) {
        addShield(town, show.page);
        if (show.banner.empty()) {
            addActor(town, show, place);
        } else {
            addBanner(town, show.banner);
        }
    } else if (banner && isOver(banner)) {
        // The banner has to go before the actor comes: while it is there, the last branch can't be
        // reached and the show wouldn't end.
        takeAway(town, kBanner);
        addActor(town, show, place);
    } else if (!banner && isOver(town.fieldLayer->find<ss::Player>(kActor))) {
        endWithPage(town, show.page);
    }
}

void endWithPage(gameScene& town, MissionMode page)
{
    // The show's nodes are cleared away before the page is added, so the shield doesn't lie in its
    // way.
    removeShow(town);
    endShow();
    town.add(gameMissionDialog::create(page), Z_TALK);
}

void removeShow(gameScene& town)
{
    // Parts that aren't there are passed over, so this works at any stage of the show.
    takeAway(town, kShield);
    takeAway(town, kBanner);
    takeAway(*town.fieldLayer, kActor);
}

bool mayBegin(const gameScene& town)
{
    // All of these have to hold at once; in particular, no raid may be starting or standing by,
    // for which -1 stands for none.
    return tutorialDone() && !town.isVisit() && mydata->mission_clear_on <= 0 && !mydata->result_effect &&
           !mydata->raid_starting && mydata->raid_standby_id == -1;
}
