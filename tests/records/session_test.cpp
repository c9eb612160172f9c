/*
 * Checks the player's session and what it rests on: settings on disk, raid boards, server time and
 * the cipher. The tests of damaged and kept settings use Settings objects of their own on
 * temporary files, where opening a file again plays the restart of the game. The Session tests
 * work on the global mynetdata from the fixture. Time comes from the fixture's clock until
 * server_time is set; from then on that value counts.
 */
#include "engine/base64.h"
#include "records_test.h"

#include "engine/settings.h"
#include "phone/cipher.h"
#include "records/panel_records.h"
#include "records/server_time.h"
#include "records/session.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

using Session = RecordsTest;

TEST_F(Session, TakesOverTheSettings)
{
    engine::settings().setInt("sound_use", 0);
    engine::settings().setString("server_url", "https://game.example/");
    mynetdata->readSettings();
    EXPECT_FALSE(mynetdata->sound_use);
    EXPECT_EQ("https://game.example/", mynetdata->server_url);
    EXPECT_EQ(-1, mynetdata->event_help_kakunin);
}

TEST(Settings, ADamagedFileGivesWayToTheOneBefore)
{
    const std::string path = testing::TempDir() + "settings-" + std::to_string(getpid());
    engine::Settings settings;
    settings.open(path);
    settings.setString("login_id", "me");
    settings.flush();
    // The second flush is needed: it leaves a good earlier copy beside the file, which open falls
    // back to when the file itself is damaged.
    settings.flush();
    // Once empty, once cut off: the record announces a name of 8 characters, and "login_" has 6.
    for (const char* damaged : {"", "brickhaven settings 1\ns 8 2\nlogin_"}) {
        std::ofstream(path, std::ios::binary) << damaged;
        settings.open(path);
        EXPECT_EQ(settings.getString("login_id"), "me");
        settings.flush(); // and leaves the good copy where it is
    }
    std::filesystem::remove(path);
    std::filesystem::remove(path + ".old");
}

TEST(Settings, WhatIsKeptOutlivesAKilledGame)
{
    const std::string path = testing::TempDir() + "kept-" + std::to_string(getpid());
    // after plays the restarted game: it knows just what settings has put on disk.
    engine::Settings settings, after;
    settings.open(path);
    settings.setInt("coins", 1);
    settings.flush();
    for (const int coins : {2, 3}) {
        settings.setInt("coins", coins);
        // keep puts a single value on disk without a flush. Of 2 and 3 the later one must win on
        // reading.
        EXPECT_TRUE(settings.keep("coins"));
    }
    // The torn record promises a name of 5 characters and has 2; the whole records before it must
    // still be read.
    std::ofstream(path + ".since", std::ios::app) << "i 5 1\nco"; // the power went
    after.open(path);
    EXPECT_EQ(after.getInt("coins"), 3);

    settings.setInt("coins", 4);
    // A flush outranks what was kept before it: the 3 must not come back over the 4.
    settings.flush();
    after.open(path);
    EXPECT_EQ(after.getInt("coins"), 4);
    std::filesystem::remove(path);
    std::filesystem::remove(path + ".old");
}

TEST_F(Session, KnowsTheBoardInPlay)
{
    EXPECT_FALSE(mynetdata->getChallengingPanelData());
    for (const int id : {4, 6}) {
        mynetdata->user_panel_data.push_back(std::make_unique<UserPanelData>());
        mynetdata->user_panel_data.back()->board_id = id;
    }
    // With no raid board set, the first of the list is in play.
    EXPECT_EQ(4, mynetdata->getChallengingPanelData()->board_id);
    mynetdata->raid_board_0 = 6;
    EXPECT_EQ(6, mynetdata->getChallengingPanelData()->board_id);
    mynetdata->clear();
    EXPECT_FALSE(mynetdata->getChallengingPanelData());
}

TEST_F(Session, LeavesABoardWithItsSixthPanel)
{
    for (const int id : {4, 6}) {
        mynetdata->user_panel_data.push_back(std::make_unique<UserPanelData>());
        mynetdata->user_panel_data.back()->board_id = id;
    }
    UserPanelData& first = *mynetdata->user_panel_data.front();
    first.panel_order = {1, 2, 3, 4, 5}; // however many are listed
    // Five open panels leave board 4 in play; the sixth moves board 6 up into its place. Both raid
    // fields are set anew in each round because countPanels changes them.
    for (const auto& [open, board] : {std::pair{5, 4}, {6, 6}}) {
        mynetdata->raid_board_0 = 4;
        mynetdata->raid_board_1 = 6;
        first.panel_count = open;
        mynetdata->countPanels();
        EXPECT_EQ(board, mynetdata->raid_board_0) << open;
    }
}

TEST_F(Session, ComparesDatesWithTheServersClock)
{
    const std::string start = "2016-12-01 12:00:00", end = "2016-12-01 13:00:00";
    const int at = ServerTime::change_timestr(start);
    EXPECT_EQ(1480561200, at);
    EXPECT_EQ(at, ServerTime::change_timestr("2016/12/01 12.00.00"));
    EXPECT_EQ(-1, ServerTime::check_difftime(start, end)); // by the device: exactly the start

    mynetdata->server_time = at + 1;
    // One second after the start, 3600 - 1 remain. Start and end themselves lie outside, hence the
    // -1 when the present time equals either.
    EXPECT_EQ(3599, ServerTime::check_difftime(start, end));
    EXPECT_EQ(3599, ServerTime::check_difftime(at, at + 3600));
    EXPECT_EQ(-1, ServerTime::check_difftime(at, at + 1));
    EXPECT_EQ(1, ServerTime::sub_time(start));
    // A difference of 0 gives -1 as well.
    EXPECT_EQ(-1, ServerTime::sub_time(at + 1));
    EXPECT_EQ(3599, ServerTime::sub_time2(end));
    // The argument counts frames, 30 to a second: 45 make one whole second, added to 12:00:01.
    EXPECT_EQ("2016-12-01 12:00:02", ServerTime::add_time(45));

    std::tm unlock{};
    mynetdata->server_time = at + 3601;
    // The start plus one hour is 13:00:00, which passed a second ago, so no wait is left.
    EXPECT_EQ(0, ServerTime::check_unlocktime(start, kOpenEnd, 1, &unlock)); // -1 means outside
    EXPECT_EQ(13, unlock.tm_hour);
    EXPECT_EQ(-1, ServerTime::check_unlocktime(start, end, 1, nullptr));
}

TEST(Cipher, AgreesWithOtherTools)
{
    const std::string key = "AAECAwQFBgcICQoLDA0ODw==", iv = "EBESExQVFhcYGRobHB0eHw==";
    const std::string sealed = rijndaelEncrypt("{\"a\":\"1\"}", key, iv);
    EXPECT_EQ("buxShMkizMHiz6UMrg0x7A==", engine::base64Encode(sealed));
    EXPECT_EQ(std::string("{\"a\":\"1\"}") + '\0', rijndaelDecrypt(sealed, key, iv));
    // A zero byte is appended first, then padding of at least one byte up to a multiple of 16: 14
    // + 1 + 1 fits one block, 15 + 1 + 1 needs two.
    for (const auto& [length, size] : {std::pair{0, 16}, {14, 16}, {15, 32}, {16, 32}}) {
        EXPECT_EQ(size, static_cast<int>(rijndaelEncrypt(std::string(length, 'x'), key, iv).size()));
    }
    EXPECT_EQ("abc", rijndaelEncrypt("abc", "", iv));
    EXPECT_EQ("abc", rijndaelDecrypt("abc", "", iv));
    // Never plain text by mistake.
    EXPECT_EQ("", rijndaelEncrypt("abc", "AAEC", iv));
    EXPECT_EQ("", rijndaelEncrypt("abc", "???", iv));
    EXPECT_EQ("", rijndaelEncrypt("abc", key, ""));
    EXPECT_EQ("", rijndaelDecrypt("abc", key, iv));
    EXPECT_EQ("", rijndaelDecrypt("", key, iv));
}
