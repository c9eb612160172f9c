/*
 * Edits the player's profile and checks what is sent, what is shown meanwhile and what remains
 * after a refusal. Setup leaves the edit page open; the tests write texts, choose a colour or hand
 * in a picture, then save and wait for the open requests to end. What the server refuses must
 * return to its former value, while what it accepted stays. Texts and colours are sent on saving,
 * but a picture goes out as soon as it is handed in.
 */
#include "engine/base64.h"
#include "engine/files.h"
#include "engine/sprite.h"
#include "menus/profile.h"
#include "net/connection.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"
#include "tests/town_player.h"

namespace {

class Profile : public TownPlayer
{
protected:
    void SetUp() override
    {
        enter();
        town().button_profile_Action();
        ASSERT_TRUE(game.until([] { return gameProfile::sharedGameProfile() != nullptr; }));
        game.frames(10);
        tap("Button_edit");
    }
    void settle() override { game.frames(10); } // nothing is sent while he edits
    // Runs through the input page as a player does. Sixty backspaces clear what the field held
    // before, so the new text replaces it instead of being appended.
    void write(const char* button, const std::string& text)
    {
        tap(button);
        tap("editBox");
        game.type(std::string(60, '\b') + text);
        tap("Profile_input/Button_ok");
    }
    // Forgets earlier requests first, so that sent() afterwards counts this save alone. The
    // further frames after the last answer give the page time to close.
    void save()
    {
        game.server()->clearReceived();
        tap("Profile_edit/Button_ok");
        game.until([] { return connection::get_picoobjSize() == 0; });
        game.frames(45);
    }
    bool editing() const { return game.find("Profile_edit")->visible(); }
};

TEST_F(Profile, SavesWhatWasChangedAndShowsTheCard)
{
    // The longest name that fits; eight characters are refused further down. Characters count
    // here, not bytes.
    write("Button_nickname", "町長さんです！"); // seven characters
    write("Button_message", "Hello");
    tap("Profile_edit/Button_red");
    save();
    EXPECT_FALSE(editing());
    EXPECT_EQ(sent("profile_name"), 1);
    EXPECT_EQ(sent("profile_comment"), 1);
    EXPECT_EQ(sent("profile_color"), 1);
    EXPECT_EQ(game.text("xxchild_Text_nickname").text, "町長さんです！");
    EXPECT_EQ(shown_town.profile_comment, "Hello");
    tap("Button_close");
    EXPECT_FALSE(gameProfile::sharedGameProfile());
}

// The back key is pressed twice while the answer is under way. Neither press may lose the name
// that is being saved.
TEST_F(Profile, StaysOpenUntilItIsSaved)
{
    write("Button_nickname", "Hana");
    game.delayAnswer("profile_name", 2);
    tap("Profile_edit/Button_ok");
    for (int press = 0; press < 2; ++press) {
        game.key("back");
        game.frames(10);
    }
    game.until([] { return connection::get_picoobjSize() == 0; });
    EXPECT_EQ(shown_town.nickname, "Hana");
}

TEST_F(Profile, NothingIsTypedWhileAColourIsSaved)
{
    tap("Profile_edit/Button_red");
    game.delayAnswer("profile_color", 2);
    tap("Profile_edit/Button_ok");
    // While the colour is being saved the text buttons take no taps, since a text begun now would
    // be lost when the page closes.
    EXPECT_FALSE(game.tap("Button_nickname")) << "the answer closes the page";
    EXPECT_TRUE(game.until([&] { return !editing(); }));
    tap("Button_close");
    EXPECT_FALSE(gameProfile::sharedGameProfile());
}

TEST_F(Profile, ARefusedPictureOrColourIsGone)
{
    constexpr int kRefused = 205;
    const auto* face = dynamic_cast<engine::Sprite*>(game.find("Profile_edit/Sprite_picture"));
    ASSERT_TRUE(face);
    // Holding a reference keeps the old texture alive. Its address then cannot be reused by a new
    // one, which the pointer comparisons below rely on.
    const engine::Ref<engine::Texture> before(face->texture());
    const std::string photo = engine::files().read("res/profile/face_0.png").value_or("");
    game.server()->failNext("profile_image", {standin::Fault::ErrorCode, kRefused});
    gameProfile::sharedGameProfile()->setAndroidEditImage(engine::base64Encode(photo));
    // The new picture is shown before the refusal has been dealt with, and the old one comes back
    // once the notice is closed.
    EXPECT_TRUE(game.until([&] { return face->texture() != before.get(); }));
    game.until([] { return mynetdata->dialog_count > 0; });
    tap("Button_dialog_ok");
    EXPECT_EQ(face->texture(), before.get());

    const int color = shown_town.profile_color;
    tap("Profile_edit/Button_red");
    game.server()->failNext("profile_color", {standin::Fault::ErrorCode, kRefused});
    save();
    // A refused colour closes the page all the same, but the town keeps its former colour.
    EXPECT_FALSE(editing());
    EXPECT_EQ(shown_town.profile_color, color);
}

// Saving closes the edit page though the picture's answer is still out. The card behind it must
// change to the picture when that answer comes.
TEST_F(Profile, TheCardShowsAPictureThatIsSavedLater)
{
    const auto* face = dynamic_cast<engine::Sprite*>(game.find("Panel_main/Sprite_picture"));
    ASSERT_TRUE(face);
    const engine::Ref<engine::Texture> before(face->texture());
    const std::string photo = engine::files().read("res/profile/face_0.png").value_or("");
    game.delayAnswer("profile_image", 2);
    gameProfile::sharedGameProfile()->setAndroidEditImage(engine::base64Encode(photo));
    game.frames(10);
    tap("Profile_edit/Button_ok");
    EXPECT_FALSE(editing());
    EXPECT_TRUE(game.until([&] { return face->texture() != before.get(); }));
}

// Two texts are saved together and the server refuses the name. The page stays open, the name
// falls back to the old one, and the message remains because it was accepted.
TEST_F(Profile, OnlyTheRefusedTextComesBack)
{
    const std::string before = game.text("Text_nickname").text;
    write("Button_nickname", "Rude");
    write("Button_message", "Hello");
    game.server()->failNext("profile_name", {standin::Fault::ErrorCode, kRefusedWord});
    tap("Profile_edit/Button_ok");
    game.until([] { return mynetdata->dialog_count > 0; });
    tap("Button_dialog_ok");
    game.settle();
    game.frames(45);
    EXPECT_TRUE(editing());
    EXPECT_EQ(game.text("Text_nickname").text, before);
    EXPECT_EQ(game.text("Text_message").text, "Hello");
    EXPECT_EQ(shown_town.profile_comment, "Hello");
    tap("Button_nickname");
    // The input page must also start from the old name, not from the refused one.
    EXPECT_EQ(text("editBox"), before);
    tap("Profile_input/Button_cancel");
    // Both texts now equal what the server has, so saving sends neither and just closes the page.
    save(); // nothing is left to send
    EXPECT_EQ(sent("profile_name") + sent("profile_comment"), 0);
    EXPECT_FALSE(editing());
}

// Eight characters are one too many and bring up a warning. An empty name is caught on confirming,
// and closing that error leads back to the field.
TEST_F(Profile, RefusesNamesThatAreEmptyOrTooLong)
{
    write("Button_nickname", "12345678");
    EXPECT_TRUE(game.find("over_error"));
    tap("Profile_input/Button_cancel");
    write("Button_nickname", "");
    EXPECT_TRUE(game.find("Button_error_ok")->visible());
    tap("Button_error_ok");
    EXPECT_TRUE(game.find("editBox")) << "the player may try again";
}

TEST_F(Profile, PictureThatCannotBeReadIsNotSent)
{
    // Text that yields no picture is dropped within the game, so no request goes out.
    gameProfile::sharedGameProfile()->setAndroidEditImage("no picture");
    game.frames(40);
    EXPECT_EQ(sent("profile_image"), 0);
    const std::string face = engine::files().read("res/profile/face_0.png").value_or("");
    // A line break after the encoded data must not spoil it; the picture is sent once.
    gameProfile::sharedGameProfile()->setAndroidEditImage(engine::base64Encode(face) + "\n");
    game.frames(40);
    EXPECT_EQ(sent("profile_image"), 1);
}

} // namespace
