// Terms of use, account information, and the code and password that move an account to another phone.
#include "dialogs/kinds.h"
#include "engine/settings.h"
#include "engine/utf8.h"
#include "menus/options.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/request_queues.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "start/login.h"
#include "widgets/scroll_bar.h"

#include <algorithm>
#include <functional>
#include <utility>

namespace {

// Compared with std::string::size(), so a character that takes three bytes in UTF-8 counts as
// three: two of them reach the minimum, five make 15 and are over the maximum.
constexpr std::size_t kShortestPassword = 6, kLongestPassword = 14; // bytes

constexpr engine::Color kBrown{114, 90, 64, 255};
constexpr engine::Color kGrey{192, 192, 192, 255};

// Places at 800 × 480.
constexpr engine::Vec2 kTermsPlace{400, 255};
// The width also serves as the width of the text area, so the terms wrap inside the list.
constexpr engine::Size kTermsSize{480, 160};
constexpr float kTermsFont = 12;
constexpr float kMiddle = 400;

constexpr float kFieldFont = 20;
// Counted in characters by the edit box, for the transfer code as well as for passwords.
constexpr int kFieldLength = 14; // characters

// The shift is relative, so calls for the same part add up: buildAccount moves "Text_password" by
// -20 and then by 4, which leaves it 16 lower. A part the layout lacks is skipped.
void moveBy(gameDialog& dialog, std::string_view name, float y)
{
    if (auto* node = dialog.part<engine::Node>(name)) {
        node->setPosition(node->x(), node->y() + y);
    }
}

// The title is the same for every notice; only the message varies. The parent is the dialog or the
// login scene, whichever should carry it.
void notice(engine::Node* parent, const char* key, const char* message)
{
    showNotice(
        parent, Z_FRONT,
        {.kind = DIALOG_NOTICE, .title = localText("ls00068", "エラー"), .message = localText(key, message)});
}

// Takes the place of the layout's field.
engine::EditBox* makeField(gameDialog& dialog, std::string_view over, const char* name,
                           const std::string& hint, bool masked)
{
    // The layout's widget only lends its size, anchor and position. It is hidden, not removed, and
    // without it there is no field, so callers have to expect null.
    auto* place = dialog.part<engine::Widget>(over);
    if (!place) {
        return nullptr;
    }
    place->setVisible(false);
    auto field = engine::make<engine::EditBox>(place->size(), "res/mainmenu/clear.png");
    field->setAnchor(place->anchor().x, place->anchor().y);
    field->setPosition(place->position());
    field->setFont(engine::kGameFont, kFieldFont);
    field->setTextColor(kBrown);
    field->setPlaceholder(hint);
    field->setPlaceholderFont(engine::kGameFont, kFieldFont);
    field->setPlaceholderColor(kGrey);
    field->setMaxLength(kFieldLength);
    field->setMasked(masked);
    // Only an unmasked field, the one for the transfer code, gets the e-mail keyboard.
    field->setKeyboard(masked ? engine::Keyboard::SingleLine : engine::Keyboard::Email);
    return dialog.m_root->add(field, 0, name);
}

std::string codeHint()
{
    return localText("ls00120", "引継コード");
}

std::string passwordHint()
{
    return localText("ls00121", "パスワード");
}

// The checks run in order: both fields equal, then the length, then the connection. A refusal
// leaves the dialog open with its fields for another try; it closes only after the request has
// been handed over.
void changePassword(gameDialog& dialog)
{
    if (!dialog.m_editBox1 || !dialog.m_editBox2) {
        return;
    }
    std::string password = dialog.m_editBox1->text();
    if (password != dialog.m_editBox2->text()) {
        notice(&dialog, "ls00164", "パスワードとパスワード確認用が異なっています。");
    } else if (password.size() < kShortestPassword || password.size() > kLongestPassword) {
        notice(&dialog, "ls00165", "パスワードは６文字以上〜１４文字以下で入力してください。");
    } else if (game_cont) {
        if (dialog.m_scene) {
            dialog.m_scene->setIndicator(0);
        }
        // The old password comes from the settings and is not asked for. The new one is not stored
        // here.
        game_cont->change_pass(engine::settings().getString("password"), password);
        dialog.close();
    }
    playSound(SE_DECIDE);
}

} // namespace

// --- terms -----------------------------------------------------------------------------------------

// With a message the player has to agree, without one the terms are only shown.
void buildTerms(gameDialog& dialog)
{
    auto list = engine::make<engine::ListView>();
    list->setAnchor(0.5f, 0.5f);
    list->setPosition(kTermsPlace);
    list->setSize(kTermsSize);
    // The handler keeps a reference to the dialog, so the list must not outlive it. The bar is
    // created only after the list, which is why it is tested before each refresh.
    list->onScroll([&dialog](engine::ScrollView&, engine::ScrollEvent event) {
        if (event == engine::ScrollEvent::Scrolling && dialog.m_scrollBar) {
            dialog.m_scrollBar->refresh();
        }
    });
    dialog.m_listView = dialog.m_root->add(list, 0, 1);
    for (const char* key : {"ls01501", "ls01502"}) {
        auto text = engine::make<engine::Text>(localText(key, ""), kTermsFont);
        text->setTextColor(kBrown);
        text->setArea({kTermsSize.width, 0});
        text->setAlign(engine::Align::Left, engine::VAlign::Top);
        text->setAnchor(0, 0);
        list->append(text);
    }
    // Comes after both texts are in the list, so that reading starts at the first one.
    list->jumpToTop();
    dialog.m_scrollBar = ScrollBarView::create(dialog.m_listView, 0, 1);

    dialog.setTexts({{"Text_4", "ls00433", "利用規約に同意しました。"}});
    dialog.setCheckBox();
    // An empty message means reading only: the check box, its label and cancel go away. With
    // nothing left to tick, OK is enabled here by hand and moved to the middle.
    if (dialog.m_message.empty()) {
        for (const char* name : {"Button_check", "Text_4", "Image_check", "Button_dialog_cancel"}) {
            dialog.show(name, false);
        }
        if (dialog.m_okButton) {
            dialog.m_okButton->setEnabled(true);
            dialog.m_okButton->setBright(true);
            dialog.m_okButton->setPosition(kMiddle, dialog.m_okButton->y());
        }
    }
}

// The result is the sound for the answer. Closing terms that were only shown sounds like a cancel
// and sends nothing.
int agreeToTerms(gameDialog& dialog)
{
    if (dialog.m_message.empty()) {
        return SE_CANCEL;
    }
    // Registration needs a connection and a bright OK button; otherwise just the sound is
    // returned.
    if (cont && dialog.m_okBright) {
        cont->get_request_data();
        // No name is asked for at this point, so the account starts with the localized text for a
        // nameless player.
        cont->_register(localText("ls00163", "名無し"), "20150101", "", 0, "");
    }
    return SE_DECIDE;
}

// --- account ---------------------------------------------------------------------------------------

void buildAccount(gameDialog& dialog)
{
    dialog.setTexts({
        {"Text_4", "ls05031", "招待コード"},
        {"Text_4_Copy", "ls00120", "引継コード"},
        {"Text_4_Copy_Copy", "ls00121", "パスワード"},
        {"Text_coution", "ls01622", "※引継パスワードを登録してください。"},
        {"Text_coution_2", "ls01623", "※引継パスワードを登録しないと引継できません。"},
    });
    dialog.setText("Text_invite_code", ownTown().disp_user_id);
    dialog.setText("Text_transfer_code", engine::settings().getString("private_user_id"));

    const std::string password = engine::settings().getString("password");
    // Continuation bytes are left out, so the stars match the characters and not the bytes: "あい1"
    // has seven bytes and gives three stars.
    const auto length = std::ranges::count_if(password, std::not_fn(engine::isContinuation)); // characters
    dialog.setText("Text_password",
                   password.empty() ? localText("ls01621", "未登録") : std::string(std::size_t(length), '*'));
    // Both warnings belong to an account without a password. Once there is one they are hidden,
    // and the rows below move into the space.
    dialog.show("Text_coution", password.empty());
    dialog.show("Text_coution_2", password.empty());
    if (!password.empty()) {
        for (const char* name :
             {"Text_4", "Text_4_Copy", "Text_4_Copy_Copy", "Panel_5", "Panel_5_Copy", "Panel_5_Copy_0",
              "Text_invite_code", "Text_transfer_code", "Text_password"}) {
            moveBy(dialog, name, -20);
        }
    }
    // Fine adjustment of the three values against their boxes, made with or without a password and
    // on top of the shift above: with one, the code ends at -20 + 2 = -18.
    for (auto [name, raise] :
         {std::pair{"Text_invite_code", 2}, {"Text_transfer_code", 2}, {"Text_password", 4}}) {
        moveBy(dialog, name, float(raise));
    }

    // The close button takes the look of an OK button and stands in the middle, since logout is
    // hidden below.
    if (auto* close = dialog.setButton("Button_close", [&dialog](engine::Widget* sender) {
            dialog.button_dialog_close_Action(sender);
        })) {
        close->setPictures("res/login/ok.png", "res/login/ok_on.png");
        close->setPosition(kMiddle, close->y());
    }
    dialog.show("Button_logout", false);
}

void buildPassword(gameDialog& dialog)
{
    // The second field repeats the first, and changePassword compares the two. buildTransferLogin
    // uses the same members differently: there the first one holds the transfer code.
    dialog.m_editBox1 = makeField(dialog, "TextField_1", "pass1", passwordHint(), true);
    dialog.m_editBox2 = makeField(dialog, "TextField_1_Copy", "pass2", passwordHint(), true);
    dialog.setTexts({
        {"Text_15_Copy", "ls02085", "データ引継ぎ用のパスワードを登録してください。"},
        {"Text_15_Copy_Copy", "ls02077", "※6文字以上14文字以下で入力してください。"},
        {"Text_4", "ls00121", "パスワード"},
        {"Text_4_Copy", "ls02084", "確認用"},
        {"Message_text_Emoji", "ls01620", "※絵文字は使用しないでください。"},
    });
    // The click goes straight to changePassword, which decides itself whether the dialog closes.
    dialog.setButton("Button_dialog_ok", [&dialog](engine::Widget*) { changePassword(dialog); });
}

void buildPasswordDone(gameDialog& dialog)
{
    // Whoever opens this dialog passes the transfer code as the message and the password as the
    // extra text. Both are shown in full, so that the player can write them down.
    dialog.setText("TextField_login_id", dialog.m_message);
    dialog.setText("TextField_password", dialog.m_extra);
    dialog.setTexts({
        {"Text_4", "ls00120", "引継コード"},
        {"Text_4_Copy", "ls00121", "パスワード"},
        {"Text_9", "ls02033",
         "パスワードの登録が完了しました。\n引継コードとパスワードは機種変更をした時や\n"
         "ユーザーサポートを受ける時に必ず必要となりますので\nスクリーンショットやメモを\n"
         "取る等して大切に保管してください。"},
    });
}

int passwordNoted(gameDialog&)
{
    // Sends the login scene back to its start state. Without such a scene only the sound remains.
    if (gameLogin* title = gameLogin::sharedLoginScene()) {
        title->login_state = LOGIN_START;
    }
    return SE_DECIDE;
}

// --- taking an account over ------------------------------------------------------------------------

void buildTransferLogin(gameDialog& dialog)
{
    dialog.m_editBox1 = makeField(dialog, "TextField_1", "pass1", codeHint(), false);
    dialog.m_editBox2 = makeField(dialog, "TextField_1_Copy", "pass2", passwordHint(), true);
    dialog.setTexts({
        {"Text_4_Copy_0", "ls02076", "引継コードとパスワードを入力してください。"},
        {"Text_4_Copy_1", "ls02077", "※6文字以上14文字以下で入力してください。"},
        {"Text_4", "ls00120", "引継コード"},
        {"Text_4_Copy", "ls00121", "パスワード"},
        {"Message_text_Emoji", "ls01620", "※絵文字は使用しないでください。"},
    });
}

int transferLogin(gameDialog& dialog)
{
    gameLogin* title = gameLogin::sharedLoginScene();
    // A field that could not be made counts as empty and ends in the notice below.
    std::string code = dialog.m_editBox1 ? dialog.m_editBox1->text() : "";
    std::string password = dialog.m_editBox2 ? dialog.m_editBox2->text() : "";
    if (code.empty() || password.empty()) {
        notice(title, "ls00151", "引継コードと\nパスワードを入力してください。");
    } else if (cont && title) {
        // The same order as in agreeToTerms: get_request_data first, then the request itself.
        cont->get_request_data();
        cont->login_migration(code, password);
        // Marks the request as under way; transferDone later moves the state on to LOGIN_ACCEPTED.
        // The dialog closes only on this path, so after the notice the player can go on typing.
        title->login_state = LOGIN_SENT;
        dialog.close();
    }
    return SE_DECIDE;
}

int transferDone(gameDialog&)
{
    if (gameLogin* title = gameLogin::sharedLoginScene()) {
        title->login_state = LOGIN_ACCEPTED;
    }
    return SE_DECIDE;
}
