/*
 * Measures the friend window with long lists: turning pages of 500 reports and of 200 friends, and
 * what the open window costs at rest. Lists and pictures are put in directly where the server
 * would have sent them. The user ids tie the data together: reports, friends and cached pictures
 * all use "p" and a number. The town's cost is taken before the window opens, so that it can be
 * set beside the cost with the window at the end.
 */
#include "bench.h"

#include "engine/base64.h"
#include "engine/button.h"
#include "engine/files.h"
#include "engine/loop.h"
#include "records/list_records.h"
#include "records/reply_kinds.h"
#include "scene/game_scene.h"
#include "social/friend_window.h"
#include "standin/desktop/way_in.h"
#include "widgets/profile_images.h"

#include <algorithm>
#include <cstdio>

namespace {

constexpr int kFriends = 200, kReports = 500, kWithPicture = 120, kTurns = 16;
constexpr double kFrame = 1.0 / 30;

// From the tap to the picture of the new page.
double turnPage(standin::Driver& game, const char* button)
{
    // Lets the turn before come to rest, so that its remaining work isn't counted with this one.
    game.frames(10);
    auto* area = game.find<engine::Button>(button);
    const double before = bench::workOfThisThread();
    area->click();
    engine::frame(kFrame);
    return bench::workOfThisThread() - before;
}

// Four pages on, then back over the same ones.
void measurePages(standin::Driver& game, const char* list)
{
    std::vector<double> turns;
    for (int i = 0; i < kTurns; ++i) {
        // Turns 0 to 3 go right, 4 to 7 left, 8 to 11 right and 12 to 15 left. So the second half
        // shows pages that have been seen before.
        turns.push_back(turnPage(game, i / 4 % 2 == 0 ? "Turn_right" : "Turn_left"));
    }
    char name[64];
    std::snprintf(name, sizeof name, "friend window, a page of %s", list);
    bench::limit(name, bench::median(turns), 33);
    bench::limit("  the slowest", *std::max_element(turns.begin(), turns.end()), 33);
}

// Thirty times the median of 90 frames, which is a second's worth at 30 frames a second. A few
// slow frames among them don't change it.
double second()
{
    std::vector<double> frames;
    for (int i = 0; i < 90; ++i) {
        frames.push_back(bench::milliseconds([] { engine::frame(kFrame, false); }));
    }
    return 30 * bench::median(frames);
}

void showFriends(gameFriend& window)
{
    // The ids run from p0 to p199. Only the first 120 have a picture in the cache, so the list
    // holds friends with and without one.
    std::vector<StFriendData> friends(kFriends);
    for (int i = 0; i < kFriends; ++i) {
        StFriendData& other = friends[std::size_t(i)];
        other.list_index = i;
        other.disp_user_id = "p" + std::to_string(i);
        other.nickname = "Mayor " + std::to_string(i);
        other.profile_comment = "My streets are never empty.";
    }
    window.setFriendLists(friends, {});
}

} // namespace

BENCH(social)
{
    standin::Driver game({.drawnEach = 30, .date = "2016-11-01 12:00:00"});
    standin::enterTown(game);
    game.until([] { return gameScene::sharedGameScene()->takesMenuTap(); });
    game.frames(60);
    game.settle();
    const double town = second();

    // Read and encoded once, then shared by all the entries; a missing file gives an empty text.
    const std::string face =
        engine::base64Encode(engine::files().read("res/profile/face_0.png").value_or(""));
    for (int i = 0; i < kWithPicture; ++i) {
        addProfileImageCache(profileImageUrl("p" + std::to_string(i), ""), face);
    }
    gameScene::sharedGameScene()->button_friend_Action();
    // Taken only after the action that opens the window, as the pointer is followed at once.
    gameFriend& window = *gameFriend::sharedInstance();
    game.frames(15);
    game.settle();
    game.frames(30);

    std::vector<StNotificationData> reports(kReports);
    for (int i = 0; i < kReports; ++i) {
        reports[std::size_t(i)].notification_id = 1'000'000 + i;
        reports[std::size_t(i)].notice_code = "clean_help";
        // The 500 reports are spread over the 200 friends: report 250 comes from p50.
        reports[std::size_t(i)].disp_user_id = "p" + std::to_string(i % kFriends);
    }
    window.setNotificationList(reports);
    window.setServerEnd(SERVER_END_REPORTS); // asks for the friends
    game.settle();
    // The friends go in before the list is reported as ended, so that the window has the senders
    // of the reports by then.
    showFriends(window);
    window.setServerEnd(SERVER_END_LIST);
    game.frames(60);
    measurePages(game, "500 reports");

    game.tap("Tab_list");
    game.settle();
    game.frames(30);
    // Changing the tab is followed by the list being given anew, in the same order: first the
    // friends, then the end of the list.
    showFriends(window);
    window.setServerEnd(SERVER_END_LIST);
    measurePages(game, "200 friends");
    game.frames(60);
    // Taken with the list of friends still open, after 60 frames to let the last turn come to
    // rest.
    bench::compare("  a second of it at rest", second(), "town alone", town, 1.1);
}
