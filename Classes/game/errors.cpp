/*
 * Decides what follows when a request fails: which notice appears, what state the connection is
 * left in, and whether the failed request keeps its place in the queue. Codes for town requests go
 * through a table that turns them into a treatment, login codes through a switch of their own.
 * Failed menu requests and a lost connection leave the game queue alone here and mainly lead to a
 * notice. In the town and at login, game_state and the head of the queue are settled in the same
 * call.
 */
#include "net/game.h"

#include "engine/settings.h"
#include "menus/profile.h"
#include "net/envelope.h"
#include "net/game_queue.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/purchase.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/loading_screen.h"
#include "scene/notice.h"
#include "start/login.h"

#include <picojson.h>

#include <algorithm>
#include <iterator>

namespace {
Notice serverNotice(DialogKind kind, const std::string& api, int code)
{
    return {
        .kind = kind, .title = localText("ls00068", "エラー"), .message = errorText(api, code), .code = code};
}

// Every treatment but TryAgain ends in townError with refuseGameHead. TryAgain leaves the request
// at the head and the state at CONNECT_ERROR.
enum class Treatment {
    Maintenance,
    SiteIsFull,    // friends were called to a site that has all its workers
    WorkersCalled, // the same at home
    NoConnection,
    PurchaseVoid,
    Silent,
    Message,  // the server's text
    TryAgain, // the request stays
};

// Both ends belong to the range, so a single code is written as first and last alike.
struct Range
{
    int first, last;
    Treatment treatment;
};

// The first row that holds the code wins. No two rows overlap, so their order is free for now; a
// wider range added later would have to stand behind the single codes inside it.
constexpr Range kTownErrors[] = {
    {20000, 20001, Treatment::Maintenance}, {2171, 2171, Treatment::SiteIsFull},
    {2172, 2172, Treatment::WorkersCalled}, {1225, 1225, Treatment::Silent},
    {1224, 1224, Treatment::NoConnection},  {2301, 2302, Treatment::PurchaseVoid},
    {1029, 1029, Treatment::Silent},        {1113, 1113, Treatment::Silent},
    {701, 701, Treatment::Silent},          {412, 412, Treatment::Silent},
    {2110, 2110, Treatment::Silent},        {201, 213, Treatment::Message},
    {1010, 1011, Treatment::Message},       {10003, 10003, Treatment::Message},
    {1219, 1219, Treatment::Message},       {1204, 1204, Treatment::Message},
    {1250, 1251, Treatment::Message},       {2040, 2040, Treatment::Message},
    {2218, 2218, Treatment::Message},
};

// A code without a row becomes TryAgain. For the three requests named below, everything except
// maintenance does too: 1225 is Silent for other requests, but for user_get it raises the error
// notice and keeps the request.
Treatment treatmentOf(const std::string& api, int code)
{
    const auto row = std::find_if(std::begin(kTownErrors), std::end(kTownErrors), [code](const Range& range) {
        return code >= range.first && code <= range.last;
    });
    const Treatment treatment = row == std::end(kTownErrors) ? Treatment::TryAgain : row->treatment;
    // Without these three there is no town to go on with.
    const bool needed = api == "get_master" || api == "user_get" || api == "friend_get";
    return needed && treatment != Treatment::Maintenance ? Treatment::TryAgain : treatment;
}

// Fulfils the current step of the site mission by setting its count to the number it needs, before
// checkAreaBuild looks at the town. An area_step outside the list changes no count, but the rest
// still runs.
void completeSiteStep(gameScene* town)
{
    const int step = mynetdata->area_step;
    if (step >= 0 && step < static_cast<int>(master_site_mission.size())) {
        master_site_mission[step]->step_count = master_site_mission[step]->step_num;
    }
    if (town) {
        town->checkAreaBuild();
        if (town->isVisit()) {
            showNotice(town, Z_FRONT, workersNotice());
        }
    }
    shown_town.unlock_called = false;
}

// The answer to an earlier change may have been lost: one of the passwords sent since is the old one now.
bool tryPasswordSent()
{
    // The list starts with the current password, followed by those in passwords_sent, and the
    // waiting request moves one place on from the old password it carries. With A current and B
    // and C sent, a request refused with A gets B, then C; after that the result is false.
    const engine::Settings& settings = engine::settings();
    std::vector<std::string> known{percentEnc(settings.getString("password"))}; // each once, as it travels
    for (const std::string& sent : split(settings.getString("passwords_sent"), ' ')) {
        // A duplicate would lead the search below back to its first place. In A, B, A, C the
        // second A would give B again, and C would never be tried.
        if (std::ranges::find(known, sent) == known.end()) {
            known.push_back(sent);
        }
    }
    picojson::value& old = picoobj.front().members.at("old_pass");
    const auto tried = std::ranges::find(known, old.to_str());
    // Neither an unknown password nor the last one has a successor. The first test must come
    // first, because std::next may not be taken from the end.
    if (tried == known.end() || std::next(tried) == known.end()) {
        return false;
    }
    // old is a reference into the queued request, so this changes the request in place.
    old = picojson::value(*std::next(tried));
    mynetdata->game_state = CONNECT_IDLE;
    return true;
}
} // namespace

void townError(const std::string& api, int code)
{
    constexpr int kWrongPassword = 103;
    // A retry returns before any treatment, with the request still at the head. Once no password
    // is left, 103 has no row in the table and ends as TryAgain.
    if (api == "change_pass" && code == kWrongPassword && tryPasswordSent()) {
        return;
    }
    gameScene* town = gameScene::sharedGameScene();
    const Treatment treatment = treatmentOf(api, code);
    mynetdata->game_state = treatment == Treatment::TryAgain ? CONNECT_ERROR : CONNECT_END;

    switch (treatment) {
    case Treatment::Maintenance:
        showNotice(town, Z_NOTICE, maintenanceNotice());
        break;
    case Treatment::SiteIsFull:
        completeSiteStep(town);
        break;
    case Treatment::WorkersCalled:
        showNotice(town, Z_FRONT, workersNotice());
        break;
    case Treatment::NoConnection:
        showNotice(town, Z_OUTCOME,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls00436", "接続エラー"),
                    .message = localText("ls00437", "接続エラーが発生致しました。")});
        break;
    case Treatment::PurchaseVoid:
        purchaseAnswered();
        break;
    case Treatment::Silent:
        break;
    case Treatment::Message:
        // refused stands first and so is called for each Message code. The notice is left out only
        // if it returns true while a dialog is open.
        if (!gameProfile::refused(api) || !isDialogOpen()) {
            showNotice(town, Z_NOTICE, serverNotice(DIALOG_NOTICE, api, code));
        }
        break;
    case Treatment::TryAgain:
        showNotice(town, Z_NOTICE, serverNotice(DIALOG_CONNECT_ERROR, api, code));
        // Returns past refuseGameHead, so the request stays where it is.
        return;
    }
    refuseGameHead();
}

// Unlike in the town, the failed request leaves the queue in every case. An unlisted code keeps
// the title and sets CONNECT_ERROR; the listed ones end in CONNECT_END and freeTitle.
void loginError(const std::string& api, int code)
{
    constexpr int kTransferred = 11;
    constexpr int kUnknownPlayer = 102;
    constexpr int kWrongTransferCode = 103;

    gameLogin* title = gameLogin::sharedLoginScene();
    const auto tell = [&](const char* key, const char* japanese) {
        showNotice(title, Z_NOTICE,
                   {.kind = DIALOG_NOTICE,
                    .title = localText("ls00068", "エラー"),
                    .message = localText(key, japanese)});
    };
    mynetdata->game_state = CONNECT_END;
    switch (code) {
    case 20000:
    case 20001:
        showNotice(title, Z_NOTICE, maintenanceNotice());
        dropGameHead(); // the login behind the request for a key goes too
        break;
    case kUnknownPlayer:
        tell("ls00459", "ユーザー情報の取得に失敗しました。");
        break;
    case kWrongTransferCode:
        tell("ls01122",
             "ユーザー情報の取得に失敗しました。\n引継コードとパスワードを確認の上\n再入力して下さい。");
        break;
    case kTransferred:
        tell("ls01141", "既に引継が完了している端末\nなのでご利用できません。");
        resetAccount();
        break;
    default:
        showNotice(title, Z_NOTICE, serverNotice(DIALOG_CONNECT_ERROR, api, code));
        mynetdata->game_state = CONNECT_ERROR;
        dropGameHead();
        return;
    }
    dropGameHead();
    freeTitle();
}

void connectionLost(bool in_town, bool lacks_room)
{
    engine::Node* town = gameScene::sharedGameScene();
    showNotice(in_town ? town : gameLogin::sharedLoginScene(), Z_NOTICE,
               lacks_room ? noRoomNotice() : connectionErrorNotice());
}

// The notice hangs on the window that asked, or on the town if a visit failed without a window or
// its answer was unreadable. Maintenance is always told on the town. A visit that is not lost
// cancels the loading first, so that the early return for maintenance has done so too.
void menuRequestFailed(engine::Node* window, const std::string& api, Failure failure, int code)
{
    const bool visit = api == "friend_get";
    // A visit that can't be read has cost the town already: the loading screen stays, the notice above it.
    const bool lost = visit && failure == Failure::Unreadable;
    if (visit && !lost) {
        cancelLoading();
    }
    engine::Node* town = gameScene::sharedGameScene();
    if (failure == Failure::Maintenance) {
        showNotice(town, Z_NOTICE, maintenanceNotice());
        return;
    }
    Notice notice = connectionErrorNotice();
    notice.message =
        localText("ls00473", "通信エラーが発生しました。電波の届かない場所にいる可能性があります");
    if (failure == Failure::Refused) {
        notice = serverNotice(DIALOG_NOTICE, api, code);
    }
    // Set only here, because a refusal has replaced the whole notice and would have wiped an
    // earlier mark.
    notice.from_menu_queue = true;
    showNotice(lost || (visit && !window) ? town : window, Z_NOTICE, notice);
}
