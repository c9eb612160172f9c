/*
 * Plays the friend card, the search conditions and the text dialogs by tapping buttons in a
 * running town and watching both the screen and the requests that reach the server. A test fills
 * in the fixture's player, hands it to open() and reads the popup's closing word from the result.
 * Since open() empties that result first, a check speaks of the popup opened last. The search and
 * text dialogs report other values than one bool, so those tests attach their own callbacks.
 */
#include "engine/button.h"
#include "popups_test.h"
#include "records/actions.h"
#include "records/town.h"
#include "social/friend_popups.h"
#include "social/friend_search_detail.h"
#include "social/text_input.h"
#include "social/wide_use.h"

namespace {

using Friends = PopupTest;

TEST_F(Friends, RequestsAreConfirmedSentOnceAndTold)
{
    const struct
    {
        FriendDetailMode mode;
        const char *button, *api, *id, *before;
        bool closes;
        const char* after; // the button in its place
    } cases[] = {
        {DETAIL_FOUND, "Button_req", "friend_offer", "20000030", "", false, "Button_del_2"},
        {DETAIL_FOUND, "Button_del_2", "friend_cancel", "20000030", "Request", false, "Button_req"},
        {DETAIL_ASKING, "Button_admit", "friend_reply", "20000005", "Receive", true, ""},
        {DETAIL_STRANGER, "Button_refuse", "friend_refuse", "20000006", "Receive", true, ""},
        {DETAIL_FRIEND, "Button_del", "friend_del", "20000001", "Agree", true, ""},
    };
    // Each api stands in one row alone, which is why the counts can start at 0 and end at 1. The
    // first two rows concern the same player: the offer comes before its withdrawal, so keep their
    // order.
    for (const auto& [mode, button, api, id, before, closes, after] : cases) {
        other.disp_user_id = id;
        other.friend_request_status = before;
        open(friendDetailPopup::create(other, mode, 0));
        tap(button);
        tap("Button_dialog_cancel");
        EXPECT_EQ(sent(api), 0) << api;
        // The reply gets lost and the confirmation is tapped twice, yet a single request may be
        // counted.
        game.server()->failNext(api, {Fault::LoseReply});
        tap(button);
        tapTwice("Button_dialog_ok");
        EXPECT_EQ(sent(api), 1);
        EXPECT_EQ(told(api, "disp_user_id"), id);
        tap("Button_dialog_ok");
        // A card that stays open has to show the opposite button at once, and is closed by hand so
        // that it can report its result.
        if (!closes) {
            EXPECT_TRUE(game.find(after)->visible()) << api;
            tap("Button_close");
        }
        EXPECT_EQ(result, true) << api;
    }
}

TEST_F(Friends, EachPlayerHasHisButtons)
{
    const struct
    {
        FriendDetailMode mode;
        const char* status;
        std::vector<std::string> shown;
    } cases[] = {
        {DETAIL_FRIEND, "Agree", {"Button_visit", "Button_gift", "Button_exchange", "Button_del"}},
        {DETAIL_EVENT_FRIEND, "Agree", {"Button_visit", "Button_exchange", "Button_del"}},
        {DETAIL_ASKING, "Receive", {"Button_visit_2", "Button_admit", "Button_refuse"}},
        {DETAIL_FOUND, "", {"Button_visit_3", "Button_req"}},
        {DETAIL_FOUND, "Request", {"Button_visit_3", "Button_del_2"}},
        {DETAIL_FOUND, "Agree", {"Button_visit", "Button_gift", "Button_exchange", "Button_del"}},
        {DETAIL_FOUND, "Receive", {"Button_visit_2", "Button_admit", "Button_refuse"}},
    };
    for (const auto& [mode, status, shown] : cases) {
        other.friend_request_status = status;
        const auto popup = open(friendDetailPopup::create(other, mode, 0));
        std::vector<std::string> found;
        // Only direct children beside the panel are looked at, and their names are gathered in
        // child order. The lists above therefore fix the order of the buttons as well as the
        // choice.
        for (const auto& child : game.find("Panel_prof")->parent()->children()) {
            if (child->visible() && dynamic_cast<engine::Button*>(child.get())) {
                found.push_back(child->name());
            }
        }
        EXPECT_EQ(found, shown);
        popup->removeFromParent();
    }
}

TEST_F(Friends, AVisitLeavesFromTheCard)
{
    open(friendDetailPopup::create(other, DETAIL_FRIEND, 0));
    EXPECT_TRUE(game.tap("Button_visit"));
    arrive(true);
    EXPECT_EQ(shown_town.nickname, other.nickname);
    // The list is kept in a local so that the iterator found in it and its end() belong to the
    // same living vector.
    const std::vector<standin::Award> awards = booked().award;
    const auto visits = std::ranges::find(awards, int(AWARD_VISITED), &standin::Award::award_id);
    ASSERT_NE(visits, awards.end());
    EXPECT_EQ(visits->award_step, 1);
}

TEST_F(Friends, TheBackKeyTakesOneAtATime)
{
    open(friendDetailPopup::create(other, DETAIL_FRIEND, 0));
    tap("Button_gift");
    ASSERT_TRUE(friendGiftPopup::sharedInstance());
    // The gift popup lies over the card. One press may close only the upper one; the second
    // reaches the card, which then reports false.
    game.key("back");
    settle();
    EXPECT_FALSE(friendGiftPopup::sharedInstance());
    EXPECT_TRUE(friendDetailPopup::sharedInstance());
    game.key("back");
    settle();
    EXPECT_FALSE(friendDetailPopup::sharedInstance());
    EXPECT_EQ(result, false);
}

TEST_F(Friends, ConditionsOfASearch)
{
    std::string level, language;
    bool search = false;
    auto popup = friendSearchDetail::create("near", "fr"); // a language that isn't offered stays
    // This callback takes three values, so open(), which attaches one taking a single bool, can't
    // be used here.
    popup->pop_end = [&](const std::string& chosenLevel, const std::string& chosenLanguage, bool ok) {
        level = chosenLevel;
        language = chosenLanguage;
        search = ok;
    };
    gameScene::sharedGameScene()->add(popup, 100);
    settle();
    tap("Button_level");
    // Dropping the level condition turns "near" into "*", while the untouched language comes back
    // as it was given.
    tap("指定なし");
    tap("Button_ok");
    EXPECT_EQ(level, "*");
    EXPECT_EQ(language, "fr");
    EXPECT_TRUE(search);
}

TEST_F(Friends, TextsHaveTheLengthOfTheirKind)
{
    const struct
    {
        TextInputMode mode;
        int length;
    } cases[] = {{INPUT_CODE, 10}, {INPUT_NAME, 8}, {INPUT_NUMBER, 4}, {INPUT_COMMENT, 30}};
    for (const auto& [mode, length] : cases) {
        std::string typed = "none";
        auto input = socialInputDialog::create("", "", mode);
        input->pop_end = [&](const std::string& text) { typed = text; };
        gameScene::sharedGameScene()->add(input, 100);
        game.frames(3);
        EXPECT_TRUE(mydata->text_input_active);
        // Forty digits exceed every limit in the table, so what arrives is cut to 10, 8, 4 or 30.
        // Digits take one byte each, which makes size() a count of characters, and the newline
        // ends the entry.
        game.type(std::string(40, '7') + "\n");
        game.frames(5);
        EXPECT_EQ(typed.size(), length);
        EXPECT_FALSE(mydata->text_input_active);
    }
}

} // namespace
