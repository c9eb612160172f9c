/*
 * Tests dialogs on their own, over an empty layer instead of a town. A test opens a kind of
 * dialog, taps its buttons or calls their actions directly, and looks at what is shown, at the
 * shared count of open dialogs and at the scene state that leaving restores. The fixture first
 * creates the login scene, because that sets up the session which the dialogs use, and then
 * replaces it with the bare layer. Tests that expect requests read them from the queue picoobj,
 * where they wait in order.
 */
#include "dialogs/kinds.h"
#include "engine/audio.h"
#include "engine/settings.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/people_object.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "standin/desktop/driver.h"
#include "start/download.h"
#include "start/login.h"

#include <gtest/gtest.h>

namespace {

// Dialogs over an empty screen, with the session of a title that nobody sees.
class Dialogs : public testing::Test
{
protected:
    Dialogs() : game(standin::DriverOptions{.http = std::make_shared<standin::ScriptedHttp>()})
    {
        gameLogin::createScene();
        // Drops the connection made along with the scene, so that a test starts without one. The
        // pointer is cleared too, since it is global and would otherwise point at freed memory.
        delete cont;
        cont = nullptr;
        // Past the end of the tutorial, as some dialogs refuse to close during its steps.
        mynetdata->tutorial_num = TUTORIAL_MAX;
        mydata->reset();
        m_layer = engine::make<engine::Layer>();
        engine::director().replace(engine::Scene::with(m_layer));
        game.frames(2);
    }

    engine::Ref<gameDialog> open(DialogKind kind, const std::string& message = "message",
                                 const std::string& extra = "extra",
                                 const std::function<void(gameDialog&)>& set = {})
    {
        auto dialog = gameDialog::create(kind, "title", message, extra);
        // Runs before the dialog is shown, so that hooks and codes are in place when it decides
        // which parts to show. An empty function counts as false and is skipped.
        if (set) {
            set(*dialog);
        }
        dialog->showOn(m_layer, 101);
        game.frames(12);
        return dialog;
    }
    bool shown(const char* name)
    {
        // A part that doesn't exist counts as not shown, just like one that is hidden.
        engine::Node* node = game.find(name);
        return node && node->visible();
    }
    void clear()
    {
        // Takes the dialogs away without closing them, as a change of scene would. Their count has
        // to fall all the same.
        m_layer->removeAllChildren();
        game.frames(1);
    }

    // Declared before the layer, so it is destroyed after it: the layer can still rely on the
    // running engine when it goes.
    standin::Driver game;
    engine::Ref<engine::Layer> m_layer;
};

// What holds for every kind, also for those to come.
TEST_F(Dialogs, AreCountedOnceHoweverTheyEnd)
{
    using End = std::function<void(gameDialog&)>;
    // Close and destroy may both happen to one dialog, and the last way skips both by emptying the
    // layer. The count has to return to 0 in each case, neither staying at 1 nor dropping to -1.
    const End ends[] = {
        [](gameDialog& dialog) { dialog.close(); },
        [](gameDialog& dialog) { dialog.destroy(); },
        [](gameDialog& dialog) {
            dialog.close();
            dialog.destroy();
        },
        [this](gameDialog&) { clear(); },
    };
    std::vector<DialogType> types(dialogTypes().begin(), dialogTypes().end());
    types.push_back({.kind = DialogKind(999)}); // an unknown one can be closed too
    for (const DialogType& type : types) {
        const DialogKind kind = type.kind;
        for (const End& end : ends) {
            // The Ref returned by open() ends with this statement, so the test itself doesn't keep
            // the dialog alive and clearing the layer can really be its end.
            gameDialog* dialog = open(kind).get();
            EXPECT_EQ(mynetdata->dialog_count, 1) << kind;
            // A kind without a layout has nothing to open, but it is still counted and can be
            // ended.
            EXPECT_TRUE(dialog->isOpen() || !type.layout) << kind;
            EXPECT_EQ(dialog->scale(), 1) << kind;
            end(*dialog);
            clear();
            EXPECT_EQ(mynetdata->dialog_count, 0) << kind;
        }
    }
}

TEST_F(Dialogs, HooksComeFirst)
{
    int asked = 0;
    bool answer = true;
    const auto dialog = open(DIALOG_QUESTION, "?", "", [&](gameDialog& made) {
        // One hook serves both buttons. Returning true means that it has dealt with the press and
        // the dialog stays; false lets the usual closing follow.
        made.m_okCallback = made.m_cancelCallback = [&](engine::Widget* sender) {
            asked += sender != nullptr;
            return answer;
        };
    });
    game.tap("Button_dialog_ok");
    game.tap("Button_dialog_cancel");
    EXPECT_EQ(asked, 2);
    EXPECT_TRUE(dialog->isOpen());
    answer = false;
    game.tap("Button_dialog_ok");
    EXPECT_FALSE(dialog->isOpen());
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

TEST_F(Dialogs, TheTutorialHoldsSomeOpen)
{
    struct Case
    {
        int step;
        bool cancels, closes;
    };
    // The flags tell whether the raid question can be cancelled and whether the account dialog can
    // be closed at that step. At 13 the question stays and the account closes, at 21 it is the
    // other way round, and at 22 both stay. The quit dialog can be left at all of these steps.
    for (Case c : {Case{5, false, false},
                   {6, true, true},
                   {13, false, true},
                   {15, false, true},
                   {17, false, true},
                   {20, true, true},
                   {21, true, false},
                   {22, false, false}}) {
        mynetdata->tutorial_num = c.step;
        const auto question = open(DIALOG_RAID_RUN);
        question->button_dialog_cancel_Action();
        EXPECT_EQ(!question->isOpen(), c.cancels) << c.step;
        const auto quit = open(DIALOG_QUIT);
        quit->button_dialog_cancel_Action();
        EXPECT_FALSE(quit->isOpen()) << c.step;
        const auto account = open(DIALOG_ACCOUNT);
        account->button_dialog_close_Action();
        EXPECT_EQ(!account->isOpen(), c.closes) << c.step;
        // Some dialogs were held open on purpose; they must be gone before the next step is tried.
        clear();
    }
}

TEST_F(Dialogs, LeavingPutsTheTownBack)
{
    // The dialog is never shown: cancelling alone has to restore the shared state, which is what
    // is compared.
    auto cancel = [&](DialogKind kind, int object = 0) {
        auto dialog = gameDialog::create(kind, "", "");
        dialog->buildObjectID(object);
        dialog->button_dialog_cancel_Action();
    };
    mydata->list_index = 4;
    cancel(DIALOG_BUILD);
    EXPECT_EQ(mydata->scene_mode, SCENE_BUILD_LIST);
    EXPECT_EQ(mydata->list_index, -1);
    cancel(DIALOG_STORAGE_SELL);
    EXPECT_EQ(mydata->scene_mode, SCENE_STORAGE_LIST);
    mydata->scene_mode = SCENE_STORAGE_CONFIRM;
    cancel(DIALOG_STAMINA_SHORT);
    EXPECT_EQ(mydata->scene_mode, SCENE_STORAGE_LIST);

    const std::pair<DialogKind, PeopleState> people[] = {{DIALOG_SCOUT, PEOPLE_EVENT_REPLY},
                                                         {DIALOG_RAID_CALL, PEOPLE_RAID_FLY}};
    for (auto [kind, state] : people) {
        people_objects.push_back(std::make_shared<People_Object>(0, 0, PEOPLE_CITIZEN, 2));
        people_objects.back()->state = state;
        cancel(kind);
        EXPECT_EQ(people_objects.back()->state, PEOPLE_WALK) << kind;
    }
    // The lists of people and buildings are global, so what was added here is taken out again for
    // the tests that follow.
    people_objects.clear();

    build_objects.push_back(std::make_shared<Build_Object>());
    build_objects.back()->moved = true;
    build_objects.back()->object_id = 7;
    // The dialog carries the look to return to: the building wears 7 while trying it on and gets 3
    // back, and it no longer counts as moved.
    cancel(DIALOG_CITYHALL_LOOK, 3);
    EXPECT_EQ(build_objects.back()->object_id, 3);
    EXPECT_FALSE(build_objects.back()->moved);
    build_objects.clear();
}

TEST_F(Dialogs, ConnectionErrorsOfWindowsCannotBeSentAgain)
{
    open(DIALOG_CONNECT_ERROR);
    EXPECT_TRUE(shown("Button_dialog_ok"));
    clear();
    const auto second =
        open(DIALOG_CONNECT_ERROR, "", "", [](gameDialog& made) { made.m_menuQueueError = 1; });
    EXPECT_FALSE(shown("Button_dialog_ok"));
    // With OK hidden the remaining button stands at 400, midway between the 250 and 550 that a
    // pair of buttons takes.
    EXPECT_EQ(second->part<engine::Button>("Button_dialog_cancel")->x(), 400);

    // Giving up forgets all that is open.
    const auto other = open(DIALOG_NOTICE);
    second->button_dialog_cancel_Action();
    // One press brings the count to 0 although two dialogs were open. The notice left over from
    // before may still be closed later, but that must not be subtracted from the count of newer
    // ones.
    EXPECT_EQ(mynetdata->dialog_count, 0);
    open(DIALOG_NOTICE);
    other->close();
    EXPECT_EQ(mynetdata->dialog_count, 1) << "an old dialog takes nothing from a new one";
}

TEST_F(Dialogs, MessagesShowWhatTheirKindTells)
{
    open(DIALOG_PANEL_CRYSTALS, "open?", "red note");
    EXPECT_EQ(game.text("Message_text_red").text, "red note");
    clear();
    for (auto [code, shortcut] : {std::pair{14, true}, {2, false}}) {
        // The code is set before showing, because it decides which of the two buttons is visible:
        // 14 has a shortcut, 2 has none.
        open(DIALOG_SHORTCUT, "help", "", [code = code](gameDialog& made) { made.buildObjectID(code); });
        EXPECT_EQ(shown("Button_dialog_shortcut"), shortcut) << code;
        EXPECT_EQ(shown("Button_dialog_ok"), !shortcut) << code;
        clear();
    }
    for (const DialogKind kind : {DIALOG_PANEL_OPENED, DIALOG_ORDERS_COMPLETE}) {
        const auto dialog = open(kind);
        EXPECT_EQ(dialog->part<engine::Button>("Button_dialog_ok")->x(), 250);
        EXPECT_EQ(dialog->part<engine::Button>("Button_dialog_ok_sub")->x(), 550);
        EXPECT_TRUE(shown("Button_dialog_ok_sub"));
        clear();
    }
    open(DIALOG_STEPUP_DONE);
    EXPECT_FALSE(shown("Button_dialog_ok_sub"));
}

TEST_F(Dialogs, LinksOpenOnlyWhenTheyAreAddresses)
{
    const std::pair<const char*, bool> links[] = {
        {"https://a.example/", true}, {"market://details", true}, {"file:///etc/passwd", false}, {"", false}};
    for (auto [link, opened] : links) {
        // Forgets the calls for the previous link, so the count below concerns this one alone.
        game.phone().clearCalls();
        open(DIALOG_APP_TOO_OLD)->m_linkUrl = link;
        game.tap("Button_dialog_ok");
        EXPECT_EQ(game.phone().calls("onOpenURL").size(), opened ? 1u : 0u) << link;
        clear();
    }
}

// --- account ---------------------------------------------------------------------------------------

TEST_F(Dialogs, TermsWantATickBeforeTheyRegister)
{
    // The fixture removed the connection; registering needs one again.
    cont = new connection;
    const auto terms = open(DIALOG_TERMS, "terms");
    EXPECT_FALSE(terms->m_okButton->enabled());
    // Ticked, cleared and ticked again, so the button is seen to follow the box in both directions
    // before it is used.
    game.tap("Button_check");
    EXPECT_TRUE(terms->m_okButton->enabled() && terms->m_okButton->bright());
    game.tap("Button_check");
    EXPECT_FALSE(terms->m_okButton->enabled() || terms->m_okButton->bright());
    game.tap("Button_check");
    game.tap("Button_dialog_ok");
    ASSERT_EQ(picoobj.size(), 2u);
    EXPECT_EQ(picoobj[0].api, "get_request_data");
    EXPECT_EQ(picoobj[1].api, "register");
    // Empties the queue, since the second half expects it to hold nothing at all.
    connection::json_clear();
    clear();

    // An empty message opens the terms merely for reading: there is no box to tick, and OK sends
    // nothing.
    open(DIALOG_TERMS, "");
    for (const char* hidden : {"Button_check", "Text_4", "Image_check", "Button_dialog_cancel"}) {
        EXPECT_FALSE(shown(hidden)) << hidden;
    }
    game.tap("Button_dialog_ok");
    EXPECT_TRUE(picoobj.empty());
}

TEST_F(Dialogs, TransferLoginNeedsCodeAndPassword)
{
    // Held here for the whole test, because the login state checked at the end lives in this
    // scene. The dialog itself still opens over the fixture's layer.
    engine::Ref<engine::Scene> title = gameLogin::createScene();
    mynetdata->tutorial_num = TUTORIAL_MAX;
    const auto dialog = open(DIALOG_TRANSFER_LOGIN, "");
    game.tap("pass1");
    game.type("code\n");
    game.tap("Button_Login");
    EXPECT_TRUE(dialog->isOpen());
    // A code without a password must not reach the queue; the dialog stays and a notice joins it,
    // which makes two.
    EXPECT_TRUE(picoobj.empty());
    EXPECT_EQ(mynetdata->dialog_count, 2) << "the notice";
    game.tap("pass2");
    game.type("secret\n");
    game.tap("Button_Login");
    EXPECT_FALSE(dialog->isOpen());
    ASSERT_EQ(picoobj.size(), 2u);
    EXPECT_EQ(picoobj[0].api, "get_request_data");
    EXPECT_EQ(picoobj[1].api, "login_migration");
    EXPECT_EQ(gameLogin::sharedLoginScene()->login_state, LOGIN_SENT);
}

TEST_F(Dialogs, AccountShowsThePasswordMasked)
{
    engine::settings().setString("private_user_id", "code1234");
    // The height is measured without a password and again with one. The text stands 20 lower once
    // there is a password and the caution is gone; 未登録 means "not registered".
    float high = open(DIALOG_ACCOUNT)->part<engine::Text>("Text_4")->y();
    EXPECT_EQ(game.text("Text_password").text, "未登録");
    EXPECT_TRUE(shown("Text_coution"));
    clear();
    engine::settings().setString("password", "secret");
    float low = open(DIALOG_ACCOUNT)->part<engine::Text>("Text_4")->y();
    EXPECT_EQ(game.text("Text_password").text, "******");
    EXPECT_EQ(game.text("Text_transfer_code").text, "code1234");
    EXPECT_FALSE(shown("Text_coution"));
    EXPECT_EQ(high - low, 20);
    game.tap("Button_close");
    EXPECT_EQ(mynetdata->dialog_count, 0);
}

} // namespace
