#include "folders.h"
#include "records/list_records.h"
#include "records/player_state.h"
#include "records/reply_kinds.h"
#include "scene/game_scene.h"
#include "social/friend_popups.h"
#include "social/friend_window.h"
#include "social/trades.h"
#include "standin/desktop/way_in.h"
#include "standin/server/player.h"

#include <gtest/gtest.h>

#include <sys/mman.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <cstdlib>
#include <ctime>
#include <filesystem>

// The program is killed within a second of a gift, a trade's offer, its answer and its approval, and started
// again on the same server. KILLS=50 build/check/tests/test_whole --gtest_filter='Killed*' does it more
// often.

namespace {

constexpr int kKills = 8; // without KILLS
constexpr int kFrames = 30;
constexpr int kPause = 20 * 60; // seconds; the friends answer and begin something
constexpr int kItems = 5, kRowsInSight = 2;
constexpr const char* kFriend = "20000001";

enum Deal { GiveGift, OfferTrade, AnswerOffer, ApproveAnswer, Deals };

using Counts = std::array<int, kItems>;

// What one run of the program tells before it dies.
struct Told
{
    bool inTown;
    Counts held;
    bool done; // the tap that the deal needs was taken
};

// One run of the program, in a process of its own.
class Session
{
public:
    Session(const std::string& config, const std::string& folder, const std::string& date, Told& told)
        : m_told(told), m_game({.date = date, .dataDir = folder, .configUrl = config})
    {
    }

    // All that is listed was loaded, and what is over is gone.
    void open()
    {
        m_told.inTown = bool(standin::enterTown(m_game)) &&
                        m_game.until([] { return gameScene::sharedGameScene()->takesMenuTap(); });
        for (int item = 0; item < kItems; ++item) {
            m_told.held[std::size_t(item)] = std::max(searchItemVolume(item + 1), 0);
        }
        settle();
        gameScene::sharedGameScene()->button_friend_Action();
        settle();
        m_game.settle(); // reports that are over go behind the lists
        m_game.frames(20);
    }
    void deal(Deal deal, const standin::Player& town, int item)
    {
        StFriendData other;
        other.disp_user_id = kFriend;
        const std::string row = std::to_string(item);
        switch (deal) {
        case GiveGift:
            gameFriend::sharedInstance()->add(friendGiftPopup::create(other, 0), 5);
            tapAll({"more" + row, "choose" + row}, "Button_dialog_ok");
            break;
        case OfferTrade:
            gameFriend::sharedInstance()->add(
                friendTradePopup::create(other, TRADE_PROPOSE, 0, 0, std::string(), 0), 5);
            tapAll({"more" + row, "choose" + row}, "Button_dialog_ok_L");
            break;
        case AnswerOffer:
            if (show("trade_request", town)) {
                tapAll({"btn_confirmation_mini", "Button_dialog_ok2", "more" + row, "choose" + row},
                       "Button_dialog_ok_L");
            }
            break;
        case ApproveAnswer:
            if (show("trade_confirm", town)) {
                tapAll({"btn_confirmation_mini", "Button_dialog_ok2"}, "Button_dialog_ok");
            }
            break;
        default: // only looks
            break;
        }
    }
    void frames(int count) { m_game.frames(count); }

private:
    void settle()
    {
        m_game.frames(12);
        m_game.settle();
        m_game.frames(24);
    }
    void tapAll(const std::vector<std::string>& names, const char* last)
    {
        settle();
        for (const std::string& name : names) {
            m_game.tap(name);
            settle();
        }
        m_told.done = bool(m_game.tap(last));
    }
    // Only the first report of this kind, so that its button lies in sight.
    bool show(const std::string& code, const standin::Player& town)
    {
        for (const standin::Notification& one : town.notifications) {
            if (one.notice_code == code) {
                StNotificationData report;
                report.notice_code = code;
                report.notification_id = one.noification_id;
                report.external_id = one.external_id;
                report.disp_user_id = one.disp_user_id;
                gameFriend::sharedInstance()->setNotificationList({report});
                gameFriend::sharedInstance()->setServerEnd(SERVER_END_TRADES);
                settle();
                return true;
            }
        }
        return false;
    }

    Told& m_told;
    standin::Driver m_game;
};

class Killed : public testing::Test
{
protected:
    Killed()
        : m_folder(std::filesystem::temp_directory_path() / ("killed" + std::to_string(getpid()))),
          m_server({.masterDir = BRICKHAVEN_MASTER,
                    .town = "small",
                    .now = [this] { return m_now; },
                    .resourceDir = BRICKHAVEN_RESOURCES "/"})
    {
        m_server.start(); // has its address from now on
        m_server.stop();
    }
    ~Killed() override { std::filesystem::remove_all(m_folder); }

    standin::Player town() const { return m_server.player(); }

    // Lives until so many frames after the deal's last tap. The server only runs meanwhile: a child is born
    // with every lock that another thread holds at that moment, and nobody opens it there.
    Told runAndKill(Deal deal, int item, int frames)
    {
        void* shared = mmap(nullptr, sizeof(Told), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
        Told& told = *new (shared) Told{};
        const standin::Player before = town();
        const pid_t child = fork();
        if (child == 0) {
            raise(SIGSTOP);
            Session run(m_server.configUrl(), m_folder, date(), told);
            run.open();
            run.deal(deal, before, item);
            run.frames(frames);
            raise(SIGKILL);
        }
        waitpid(child, nullptr, WUNTRACED);
        m_server.start();
        kill(child, SIGCONT);
        waitpid(child, nullptr, 0);
        m_server.stop();
        const Told result = told;
        munmap(shared, sizeof(Told));
        return result;
    }
    std::string date() const
    {
        const std::time_t local = m_now + 9 * 3600;
        char text[32];
        std::strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", std::gmtime(&local));
        return text;
    }

    // What the player holds, and what is on its way from him.
    static Counts held(const standin::Player& town)
    {
        Counts held{};
        for (const standin::Item& item : town.item) {
            add(held, item.item_id, item.volume);
        }
        return held;
    }
    static Counts owned(const standin::Player& town)
    {
        Counts owned = held(town);
        for (const standin::Gift& gift : town.gifts) {
            if (gift.sent) {
                add(owned, gift.gift_key, gift.gift_volume);
            }
        }
        for (const standin::Trade& trade : town.trades) {
            const std::string& status = trade.trade_status;
            const int exchanged = std::atoi(trade.exchange_item_id.c_str());
            if (trade.sent && status != "stop") {
                add(owned, trade.send_item_id, trade.send_volume);
            }
            if (trade.sent && status == "done") { // for the friend's
                add(owned, exchanged, -trade.exchange_volume);
            }
            if (!trade.sent && status != "offer" && status != "fail") {
                add(owned, exchanged, trade.exchange_volume);
            }
        }
        return owned;
    }
    static void add(Counts& counts, int item, int volume)
    {
        if (item >= 1 && item <= kItems) {
            counts[std::size_t(item - 1)] += volume;
        }
    }
    // Trades that wait for the player, but for no report that leads to them; reports that lead nowhere.
    static int stuck(const standin::Player& town)
    {
        std::vector<int> waiting, reported;
        for (const standin::Trade& trade : town.trades) {
            if (trade.trade_status == (trade.sent ? "confirm" : "offer")) {
                waiting.push_back(trade.trade_id);
            }
        }
        for (const standin::Notification& report : town.notifications) {
            if (report.notice_code == "trade_request" || report.notice_code == "trade_confirm") {
                reported.push_back(report.external_id);
            }
        }
        std::ranges::sort(waiting);
        std::ranges::sort(reported);
        std::vector<int> different;
        std::ranges::set_symmetric_difference(waiting, reported, std::back_inserter(different));
        return int(different.size());
    }

    std::string m_folder;
    std::int64_t m_now = 1477947600; // 2016-11-01 06:00 in Japan
    standin::GameServer m_server;
};

TEST_F(Killed, NothingIsLostDoubledOrStuck)
{
    const char* asked = std::getenv("KILLS");
    const int kills = asked ? std::atoi(asked) : kKills;
    runAndKill(Deals, 0, 0); // registers
    for (int item = 1; item <= kItems; ++item) {
        m_server.setPlayerNumber("item_" + std::to_string(item), 100);
    }
    const Counts all = owned(town());
    std::array<int, Deals> dealt{};
    for (int i = 0; i < kills; ++i) {
        SCOPED_TRACE(i);
        const Counts before = held(town());
        const Deal deal = Deal(i % Deals);
        const Told told = runAndKill(deal, i / Deals % kRowsInSight, i * 7 % kFrames);
        dealt[deal] += told.done;
        EXPECT_TRUE(told.inTown);
        EXPECT_EQ(told.held, before);
        EXPECT_EQ(owned(town()), all);
        m_now += kPause;
    }
    EXPECT_GT(std::ranges::min(dealt), 0) << "of each deal";
    runAndKill(Deals, 0, kFrames); // looks at the reports once more
    EXPECT_EQ(stuck(town()), 0);
}

} // namespace
