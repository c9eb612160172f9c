// Changing the own profile: picture, nickname, comment and the colour of the frame.
#include "engine/base64.h"
#include "engine/edit_box.h"
#include "engine/sprite.h"
#include "engine/timers.h"
#include "menus/profile.h"
#include "net/connection.h"
#include "phone/bridges.h"
#include "phone/game_sound.h"
#include "records/limits.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "widgets/layout_helpers.h"
#include "widgets/profile_images.h"

#include <string_view>

namespace {

constexpr int kToSend = 1, kSent = 2, kRefused = 99; // profile_name_state, profile_comment_state
constexpr int kPictureFrames = 30, kPictureSide = 256;

constexpr const char* kField = "editBox";
constexpr const char* kTooLong = "over_error";
constexpr engine::Size kInputSize{400, 50};
constexpr engine::Insets kFieldInsets{8, 8, 8, 8};
// The field itself takes up to 99. The limit of each text is checked when OK is tapped, so a text
// that is too long can be typed and is then turned down with a notice.
constexpr int kFieldFont = 20, kFieldLength = 99;
constexpr engine::Color kBrown{114, 90, 64, 255};

// Called ahead of the text and colour requests, but not for the picture. Without a game scene it
// does nothing.
void awaitAnswer()
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->setIndicator(0);
    }
}

// What differs between the two inputs, so that one method can build both. The longest length goes
// to checkStringLimit.
struct Input
{
    const char *titleKey, *title, *limitKey, *limit, *hintKey, *hint;
    int longest, noticeFont;
};
constexpr Input kNicknameInput{"ls00289",    "ニックネーム編集",
                               "ls00295",    "ニックネームの登録文字数は最大7文字までです。",
                               "ls00292",    "ニックネームを入力してください",
                               kLongestName, 20};
constexpr Input kCommentInput{"ls00290",       "プロフィール文章編集",
                              "ls00296",       "プロフィール文章編集の登録文字数は最大45文字までです。",
                              "ls00293",       "メッセージを入力してください",
                              kLongestProfile, 18};

} // namespace

static std::string savedNickname()
{
    // The same fallback as on the card. save compares with this value, so a player without a
    // nickname who changes nothing doesn't send the user ID as a name.
    return shown_town.nickname.empty() ? shown_town.disp_user_id : shown_town.nickname;
}

static std::string savedComment()
{
    // The greeting stands in for an empty comment. Left as it is, or typed in exactly, it counts
    // as no change.
    return shown_town.profile_comment.empty() ? localText("ls00291", "私の街へようこそ！")
                                              : shown_town.profile_comment;
}

void gameProfile::bindEditing()
{
    const auto bind = [this](engine::Node* panel, const char* name,
                             std::function<void(engine::Widget*)> tapped) {
        // The button is returned, null if the layout lacks it, so the caller can look for a text
        // inside it.
        auto* button = panel->find<engine::Button>(name);
        if (button) {
            wire(*button, std::move(tapped));
        }
        return button;
    };
    // Several pages share these two handlers; m_view decides at the tap what OK and cancel mean.
    const auto ok = [this](engine::Widget* sender) { button_ok_Action(sender); };
    const auto cancel = [this](engine::Widget* sender) { button_cancel_Action(sender); };
    bind(m_edit, "Button_picEdit", [this](engine::Widget* sender) { button_picEdit_Action(sender); });
    bind(m_edit, "Button_blue", [this](engine::Widget*) { button_color_Action(0); });
    bind(m_edit, "Button_red", [this](engine::Widget*) { button_color_Action(1); });
    bind(m_edit, "Button_ok", ok);
    bind(m_edit, "Button_cancel", cancel);
    bind(m_edit, "Button_message", [this](engine::Widget*) { openInput(Comment); });
    if (auto* button = bind(m_edit, "Button_nickname", [this](engine::Widget*) { openInput(Nickname); })) {
        m_nameText = button->find<engine::Text>("Text_nickname");
    }
    m_commentText = m_edit->find<engine::Text>("Text_message");

    bind(m_input, "Button_close", [this](engine::Widget* sender) { button_close_Action(sender); });
    bind(m_input, "Button_ok", ok);
    bind(m_input, "Button_error_ok", ok);
    bind(m_input, "Button_cancel", cancel);
}

// --- the page --------------------------------------------------------------------------------------

void gameProfile::button_edit_Action(engine::Widget*)
{
    // The editing methods use both labels without a check. This is the gate that keeps the page
    // shut when either is missing.
    if (m_nameText && m_commentText) {
        setProfileEdit();
        playSound(SE_DECIDE);
    }
}

void gameProfile::setProfileEdit()
{
    m_view = Edit;
    m_card->setVisible(false);
    show("Button_close", false);
    m_edit->setVisible(true);
    setText("Title_text", "ls00288", "プロフィール変更");
    setChildText(m_edit->child("Button_nickname"), "xxchild_Text_nickname_Copy",
                 localText("ls00289", "ニックネーム編集"));
    setChildText(m_edit->child("Panel_edit_color"), "xxchild_Text_nickname_Copy_Copy",
                 localText("ls05235", "枠色変更"));
    setChildText(m_edit->child("Button_message"), "xxchild_Text_nickname_Copy_Copy_Copy",
                 localText("ls00290", "プロフィール文章編集"));
    // Whatever an earlier, cancelled visit left in the labels is overwritten with the stored
    // texts.
    restoreTexts();
    showPicture(m_edit);
    // Likewise the colour starts from the stored one, or save would take a cancelled choice for a
    // change.
    m_color = shown_town.profile_color;
    setProfileColor(true, m_color);
}

// What the server has.
void gameProfile::restoreTexts()
{
    m_nickname = savedNickname();
    m_comment = savedComment();
    m_nameText->setText(m_nickname);
    m_commentText->setText(m_comment);
}

void gameProfile::setProfileColor(bool editing, int color)
{
    const auto file = [color](const char* name) {
        // Colour 1 turns "prf_bg" into "res/profile/prf_bg_pink.png"; any other value gives
        // "res/profile/prf_bg.png".
        return std::string("res/profile/") + name + (color == 1 ? "_pink.png" : ".png");
    };
    const auto setPanel = [&](engine::Node* parent, const char* panel, const char* name) {
        if (auto* found = parent->find<engine::Panel>(panel)) {
            found->setPicture(file(name));
        }
    };
    const auto setPictures = [&](const char* button, const char* name) {
        if (auto* found = m_edit->find<engine::Button>(button)) {
            found->setPictures(file(name), file(name));
        }
    };
    // The card has one coloured panel. While editing, the panels and buttons of the edit page are
    // coloured and the card is left alone.
    if (!editing) {
        setPanel(m_main, "Panel_prof", "prf_bg");
        return;
    }
    setPanel(m_edit, "Panel_flame", "prf_humbnail_bg");
    setPanel(m_edit, "Panel_edit_color", "prf_colorchange_bg");
    setPictures("Button_nickname", "prf_name_bg");
    setPictures("Button_message", "prf_comment_bg");
}

void gameProfile::button_color_Action(int color)
{
    // Just a choice so far: shown_town gets it in save.
    m_color = color;
    setProfileColor(true, color);
    playSound(SE_DECIDE);
}

// --- typing a text ---------------------------------------------------------------------------------

void gameProfile::openInput(View view)
{
    // Set first, because setProfileInput reads it to choose between nickname and comment.
    m_view = view;
    setProfileInput();
    playSound(SE_DECIDE);
}

void gameProfile::setProfileInput()
{
    const bool name = m_view == Nickname;
    const Input& input = name ? kNicknameInput : kCommentInput;
    m_input->setVisible(true);
    setChildText(m_input, "Text_title", localText(input.titleKey, input.title));
    setChildText(m_input, "Text_Limit", localText(input.limitKey, input.limit));
    // Undoes what showInputError has shown, since this method also runs on the way back from the
    // error.
    for (const char* hidden : {"Button_close", "Button_error_ok", "Text_error"}) {
        showIn(m_input, hidden, false);
    }
    showIn(m_input, "Button_ok", true);
    showIn(m_input, "Button_cancel", true);
    // Clears the earlier field and notice before a new field is added, so they don't pile up.
    putFieldAway();

    auto field = engine::make<engine::EditBox>(kInputSize, "res/profile/text_bg.png", kFieldInsets);
    if (const engine::Node* place = m_input->child("Panel_input")) {
        field->setPosition(place->position());
    }
    field->setFont(engine::kGameFont, kFieldFont);
    field->setTextColor(kBrown);
    field->setPlaceholder(localText(input.hintKey, input.hint));
    field->setPlaceholderFont(engine::kGameFont, kFieldFont);
    field->setMaxLength(kFieldLength);
    field->setCapitalSentences(true);
    field->setText(name ? m_nickname : m_comment);
    // Typing holds off the return to the title after a long pause.
    field->onBegan = [](engine::EditBox&) { mydata->text_input_active = true; };
    field->onEnded = [](engine::EditBox&) { mydata->text_input_active = false; };
    // Keeps name from the time the field was built, as m_view may change while the window lives.
    // Each change goes straight into the member, so acceptInput doesn't have to ask the field.
    field->onChanged = [this, name](engine::EditBox& box) { (name ? m_nickname : m_comment) = box.text(); };
    m_field = m_input->add(field, 0, kField);
}

void gameProfile::putFieldAway()
{
    mydata->text_input_active = false; // a field that goes while it is typed in doesn't tell
    // Both are weak pointers that turn null when their node is gone, so this can be called at any
    // time, even twice.
    for (const auto& node : {m_field, m_tooLong}) {
        if (node) {
            node->removeFromParent();
        }
    }
}

void gameProfile::acceptInput()
{
    const bool name = m_view == Nickname;
    const std::string& typed = name ? m_nickname : m_comment;
    // An empty nickname is an error, but an empty comment is not: it passes the length check and
    // leaves with keepTyped false, so the comment on the page stays as it was.
    if (name && typed.empty()) {
        showInputError();
    } else if (checkStringLimit(typed.c_str(), name ? kNicknameInput.longest : kCommentInput.longest)) {
        showTooLong();
    } else {
        leaveInput(!typed.empty());
    }
}

// Back to the page, with what was typed or without it.
void gameProfile::leaveInput(bool keepTyped)
{
    if (keepTyped) {
        (m_view == Nickname ? m_nameText : m_commentText)
            ->setText(m_view == Nickname ? m_nickname : m_comment);
    }
    // Both strings are read back from the labels. After a cancel this drops what was typed; after
    // an OK it changes nothing.
    m_nickname = m_nameText->text();
    m_comment = m_commentText->text();
    putFieldAway();
    m_input->setVisible(false);
    // Comes last because the lines above still need to know which text was open.
    m_view = Edit;
}

void gameProfile::showInputError()
{
    // Remembered before m_view is overwritten, so that OK can lead back to the same input.
    m_inputBeforeError = m_view;
    m_view = InputError;
    putFieldAway();
    setChildText(m_input, "Text_title", localText("ls00068", "エラー"));
    if (auto* error =
            setChildText(m_input, "Text_error", localText("ls00294", "ニックネームが入力されていません"))) {
        error->setTextColor(kBrown);
        error->setVisible(true);
    }
    showIn(m_input, "Button_ok", false);
    showIn(m_input, "Button_cancel", false);
    showIn(m_input, "Button_error_ok", true);
}

void gameProfile::showTooLong()
{
    const Input& input = m_view == Nickname ? kNicknameInput : kCommentInput;
    // A second tap on OK replaces the notice. The field and m_view stay, so the player can shorten
    // the text at once.
    if (m_tooLong) {
        m_tooLong->removeFromParent();
    }
    auto* label =
        m_input->add(createLabel(localText(input.limitKey, input.limit), input.noticeFont), 0, kTooLong);
    label->setTextColor(kBrown);
    label->setPosition(m_input->size().width * 0.5f, m_input->size().height * 0.4f);
    m_tooLong = label;
}

void gameProfile::button_ok_Action(engine::Widget*)
{
    switch (m_view) {
    case Nickname:
    case Comment:
        acceptInput();
        break;
    case InputError:
        m_view = m_inputBeforeError;
        // Builds the whole input again, as the error had taken its field away.
        setProfileInput();
        break;
    case Edit:
        // While save has to wait, the tap has no effect and no sound.
        if (!save()) {
            return;
        }
        break;
    case Card:
        break;
    }
    playSound(SE_DECIDE);
}

void gameProfile::button_cancel_Action(engine::Widget*)
{
    if (m_view == Edit) {
        showCard();
    } else if (m_view == Nickname || m_view == Comment) {
        leaveInput(false);
    }
    playSound(SE_CANCEL);
}

// --- saving ----------------------------------------------------------------------------------------

// False while earlier requests are under way: the player taps again.
bool gameProfile::save()
{
    // The labels on the page are compared, not the strings, since leaveInput has put the accepted
    // texts there.
    const bool name = m_nameText->text() != savedNickname();
    const bool comment = m_commentText->text() != savedComment();
    const bool color = m_color != shown_town.profile_color;
    if (!name && !comment && !color) {
        showCard();
        return true;
    }
    // followSaving takes an empty queue as the sign that its replies are there. Requests from
    // before would blur that, so saving starts with none.
    if (connection::get_picoobjSize() > 0) {
        return false;
    }
    profile_name_state = name ? kToSend : 0;
    profile_comment_state = comment ? kToSend : 0;
    if (color) {
        // The colour is stored and sent at once. It has no state like the two texts, and a refused
        // text doesn't bring the old colour back.
        shown_town.profile_color = m_color;
        awaitAnswer();
        game_cont->profile_color(m_color == 1 ? "red" : "blue");
    }
    m_saving = true;
    // Sends the first text in this call already. With both changed, the nickname goes now, the
    // comment in the next frame without a picture on its way, and later frames wait.
    followSaving();
    return true;
}

// One request a frame, the nickname first; then until all replies are there.
void gameProfile::followSaving()
{
    // The order of the branches is the sequence: texts to send come first, then a refusal ends the
    // saving, and an empty queue finishes it. If just the colour was changed, both states are 0
    // and the last branch alone does the waiting.
    if (profile_name_state == kToSend) {
        awaitAnswer();
        game_cont->profile_name(m_nameText->text());
        profile_name_state = kSent;
    } else if (profile_comment_state == kToSend) {
        awaitAnswer();
        game_cont->profile_comment(m_commentText->text());
        profile_comment_state = kSent;
    } else if (profile_name_state == kRefused || profile_comment_state == kRefused) {
        // The label of the refused text has been put back by refused, so the page stays open as it
        // is.
        profile_name_state = profile_comment_state = 0;
        m_saving = false;
    } else if (connection::get_picoobjSize() == 0) {
        checkProfileChange();
    }
}

void gameProfile::nicknameSaved()
{
    profile_name_state = 0;
    // Taken from the label, the place from which followSaving sent it.
    ownTown().nickname = m_nameText->text();
    // The name also stands in the town's own display, if that is there.
    if (gameScene* town = gameScene::sharedGameScene(); town && town->widgets->xxchild_Text_userLevel) {
        town->widgets->xxchild_Text_userLevel->setText(shown_town.nickname);
    }
}

void gameProfile::commentSaved()
{
    profile_comment_state = 0;
    ownTown().profile_comment = m_commentText->text();
}

// The card may be open again by now.
void gameProfile::pictureSaved()
{
    showPicture(m_main);
}

void gameProfile::pictureRefused()
{
    // Loads the stored picture again, over the preview that uploadPicture put on the edit page.
    showPicture(m_edit);
}

bool gameProfile::refused(const std::string& api)
{
    const bool name = api == "profile_name";
    if (!name && api != "profile_comment") {
        return false;
    }
    // With the window closed there is nothing to put back, but the request still counts as handled
    // and the result is true.
    if (gameProfile* window = sharedGameProfile()) {
        (name ? window->profile_name_state : window->profile_comment_state) = kRefused;
        std::string& typed = name ? window->m_nickname : window->m_comment;
        typed = name ? savedNickname() : savedComment();
        (name ? window->m_nameText : window->m_commentText)->setText(typed);
    }
    return true;
}

// What was given up comes back; the page stays for another try.
void gameProfile::checkProfileChange()
{
    m_saving = false;
    profile_name_state = profile_comment_state = 0;
    // A text that was taken has become the stored one, so equal texts mean success and the card
    // opens.
    if (m_nameText->text() == savedNickname() && m_commentText->text() == savedComment()) {
        showCard();
    } else {
        restoreTexts();
    }
}

// --- the picture -----------------------------------------------------------------------------------

void gameProfile::button_picEdit_Action(engine::Widget*)
{
    // The choice doesn't come back from this call: setEditImageCpp delivers it later.
    PhotoBridge::openPhotoLibrary(0);
    playSound(SE_DECIDE);
}

void gameProfile::setAndroidEditImage(const std::string& base64)
{
    m_picture = trim(base64);
    // Zero makes the next update send it. A second pick during the wait starts over with the new
    // picture, and an empty one is ignored by update.
    m_pictureFrames = 0;
}

void gameProfile::uploadPicture()
{
    // The first call shows and sends the picture; the ones after it count. The counter reaches 31
    // in the 31st call, which empties m_picture and lets the saving of texts go on.
    if (m_pictureFrames++ == 0) {
        std::string sent = m_picture;
        // Base64 may come broken into lines. Spaces and breaks inside it are taken out before
        // decoding; trim has dealt with the ends.
        std::erase_if(sent,
                      [](char c) { return std::string_view(" \t\n\v\r").find(c) != std::string_view::npos; });
        auto* shown = m_edit->find<engine::Sprite>("Sprite_picture");
        // The reduced photo is both shown and sent, so the preview matches what is uploaded.
        const std::string photo = engine::Texture::smallerPhoto(engine::base64Decode(sent), kPictureSide);
        const auto picture = engine::Texture::fromImage(photo);
        if (!shown || !picture) {
            m_picture.clear(); // the old one stays
            return;
        }
        showFace(*shown, picture);
        // Base64 can contain plus signs; each goes out as a marker, so "a+b" becomes
        // "a###plus###b".
        game_cont->profile_image(Replace(engine::base64Encode(photo), "+", "###plus###"), 0);
    } else if (m_pictureFrames > kPictureFrames) {
        m_picture.clear();
    }
}

void setEditImageCpp(const std::string& base64)
{
    // The text is copied into the closure because the caller's string may be gone when it runs.
    // The window is looked up then as well, and if the player has closed it, the picture is
    // dropped.
    engine::post([base64] {
        if (gameProfile* profile = gameProfile::sharedGameProfile()) {
            profile->setAndroidEditImage(base64);
        }
    });
}
