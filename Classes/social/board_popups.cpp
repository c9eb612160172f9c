/*
 * Holds the popups of the message board: one to write a message, one to show a post, and one to
 * confirm a reply, a deletion or a report. Writing and detail share the input and rules buttons of
 * boardLinePopup, which keeps the typed line in m_text. The writing popup sends straight from its
 * OK button, while the detail popup sends a reply or deletion only after the question has come
 * back with yes. When the server has answered, setServerEnd or setServerEnd2 closes the popup or
 * tells of success first. The value given to finish tells the opener whether to reload.
 */
#include "social/board_popups.h"

#include "engine/settings.h"
#include "net/connection.h"
#include "phone/bridges.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "social/text_input.h"
#include "social/wide_use.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

namespace {

constexpr int kPopupZ = 2;
constexpr int kRulesText = 1; // master_static_text
constexpr float kPictureSeconds = 1, kPictureWidth = 81;
constexpr engine::Vec2 kPicturePlace{142, 336};
constexpr engine::Color kGrey{128, 128, 128, 255}, kRed{255, 92, 92, 255}, kBrown{114, 90, 64, 255};

std::string lengthHint()
{
    return localText("ls00002", "メッセージは３０文字まで書き込むことができます。");
}

std::string emptyHint()
{
    return localText("ls00376", "文字を入力して下さい。");
}

// Both callers hand in finish as onRead, so the popup underneath is not closed by the code that
// shows the message.
void tellWritten(engine::Node& over, std::function<void()> onRead)
{
    tellPlayer(over, localText("ls00377", "完了"), localText("ls00378", "書き込み完了しました。"),
               std::move(onRead));
}

// The parameters are appended directly to the address from the table, so that must already end
// where a first parameter can follow. The language goes in twice: as number, 2 for English and 1
// for all others, and as code.
std::string reportPage()
{
    const auto& settings = engine::settings();
    return searchWebSite("REPORT_SITE_URL") + "private_id=" + settings.getString("private_user_id") +
           "&user_id=" + settings.getString("disp_user_id") +
           "&app_version=0&os=Android&language_id=" + (inEnglish() ? "2" : "1") + "&lang=" + languageCode();
}

} // namespace

// Takes the rules from the master data and falls back on a built-in text, so there is something to
// show even without that row.
std::string boardRules()
{
    const picojson::value* row = findMasterRow("master_static_text", "text_id", kRulesText);
    return row ? columnLocalText(*row, "text_detail")
               : localText("ls00043",
                           "みなさんが気持ちよく使えるように、思いやりのある書き込みをお願いします。");
}

// --- writing ---------------------------------------------------------------------------------------

void boardLinePopup::button_input(engine::Widget*)
{
    // The dialog starts from the current line, so an earlier entry can be edited further.
    auto input = socialInputDialog::create(lengthHint(), m_text, INPUT_COMMENT);
    input->pop_end = [this](const std::string& text) {
        // The member is what gets sent, the text field merely shows it; both must change together.
        m_text = text;
        setText("Text_input", text);
    };
    add(input, kPopupZ);
    playSound(SE_DECIDE);
}

void boardLinePopup::button_rule(engine::Widget*)
{
    // For reading only: no pop_end is set, unlike the board's question at opening, which waits for
    // an agreement.
    add(wideUsePopup::create(WIDE_RULES, localText("ls00044", "掲示板利用規約"), boardRules(), true),
        kPopupZ);
    playSound(SE_DECIDE);
}

boardWritePopup::boardWritePopup()
{
    load("dialogBoard_permission.csd");
    setText("Title_text", "ls00050", "メッセージ書き込み");
    setText("Text_input_title", lengthHint());
    setText("Text_input_title_Emoji", "ls01620", "※絵文字は使用しないでください。");
    setText("Text_rule", "ls00003", "掲示板利用規約にそってご利用ください。");
    setButton("Button_dialog_ok", &boardWritePopup::button_ok);
    setButton("Button_dialog_cancel", &boardWritePopup::button_cancel);
    setButton("Button_input", [this](engine::Widget* sender) {
        setText("Text_input_title", lengthHint()); // in place of the hint that it is empty
        button_input(sender);
    });
    setButton("Button_rule", &boardWritePopup::button_rule);
    show("Button_dialog_close", false);
    // The back key takes the same way out as the cancel button, including the result for the
    // opener.
    listenBackKey([this] { button_cancel(nullptr); });
    fadeIn();
}

// Sends the line to one of three places. A reply goes to m_receiver wherever the player is, a
// message on a visit goes to the player of the town on show, and everything else goes on the own
// board. An empty line sends nothing and changes the hint.
void boardWritePopup::button_ok(engine::Widget*)
{
    playSound(SE_DECIDE);
    if (m_text.empty()) {
        setText("Text_input_title", emptyHint());
        return;
    }
    // Set when sending, not when answered: if the player cancels while waiting, the board still
    // reloads, as the post may have arrived.
    m_sent = true;
    m_connection->reply_kind = REPLY_BOARD;
    gameScene* town = gameScene::sharedGameScene();
    if (m_isReply) {
        m_connection->bbs_rply(m_receiver, m_text);
    } else if (town && town->isVisit()) {
        m_connection->bbs_rply(shown_town.disp_user_id, m_text);
    } else {
        m_connection->bbs_write(m_text);
    }
    awaitReply();
}

// The post counts for the missions here, once the server has answered, and not at the press of the
// button. The line is emptied before the message appears, so it is not left there to be sent
// again.
void boardWritePopup::setServerEnd()
{
    if (gameScene* town = gameScene::sharedGameScene()) {
        town->checkMissionAction(ACTION_POST, 0, 1);
    }
    m_text.clear();
    setText("Text_input", "");
    tellWritten(*this, [this] { finish(m_sent); });
}

void boardWritePopup::button_cancel(engine::Widget*)
{
    finish(m_sent);
    playSound(SE_CANCEL);
}

// --- a post ----------------------------------------------------------------------------------------

boardDetailPopup::boardDetailPopup(const StBoardInfo& post, const StFriendData& poster)
    : m_post(post), m_poster(poster)
{
    // The board passes an empty record for players it does not know, so the id is filled in from
    // the post.
    m_poster.disp_user_id = post.disp_user_id;
    m_connection->reply_kind = REPLY_BOARD_DETAIL;
    load("boardDetailPopup.csd");
    setText("Title_text", "ls00372", "詳細");
    setText("Text_61", lengthHint());
    setText("Text_62", "ls01620", "※絵文字は使用しないでください。");
    showHint(false);
    showPost();
    setButtons();
    listenBackKey([this] { button_close(nullptr); });
    fadeIn();
}

void boardDetailPopup::showPost()
{
    // The timer is set up only along with the picture it checks.
    if (auto* back = part<engine::Node>("Panel_bg")) {
        m_picture.add(*back, m_post.disp_user_id, m_post.profile_image, kPicturePlace, kPictureWidth);
        addSprite(*back, "res/Bulletin_board/bulletin_humbnail_detail_bg.png", kPicturePlace);
        every(kPictureSeconds, "picture", [this](float) { m_picture.check(); });
    }
    auto* card = part<engine::Panel>("profile_bg");
    if (!card) {
        return;
    }
    // Own posts get orange, red or no colour gets pink, and any other colour keeps the picture of
    // the layout.
    if (m_post.disp_user_id == ownTown().disp_user_id) {
        card->setPicture("res/Bulletin_board/bulletin_detail_bg_orange.png");
    } else if (m_post.profile_color == "red" || m_post.profile_color.empty()) {
        card->setPicture("res/Bulletin_board/bulletin_detail_bg_pink.png");
    }
    setChildText(card, "Text_uname", m_post.user_name);
    setChildText(card, "Text_friendnum",
                 localText("ls00373", "フレンド数：") + formatNumber(m_post.friend_num));
    setChildText(card, "Text_population", localText("ls00374", "人口：") + formatNumber(m_post.population));
    setChildText(card, "Text_time", m_post.write_datetime);
    setChildText(card, "Text_message", m_post.message);
}

void boardDetailPopup::setButtons()
{
    setButton("Button_dialog_close", &boardDetailPopup::button_close);
    setButton("Button_rule", [this](engine::Widget* sender) {
        // Without a row in the master data the button makes just its sound, although boardRules
        // would have a text.
        if (findMasterRow("master_static_text", "text_id", kRulesText)) {
            button_rule(sender);
        } else {
            playSound(SE_DECIDE); // the game's own text is for those who write
        }
    });
    setButton("Button_vist", &boardDetailPopup::button_visit);
    setButton("Button_res", &boardDetailPopup::button_res);
    setButton("Button_report", &boardDetailPopup::button_report);
    setButton("Button_input", [this](engine::Widget* sender) {
        showHint(false);
        button_input(sender);
    });

    const gameScene* town = gameScene::sharedGameScene();
    const bool own = m_post.disp_user_id == ownTown().disp_user_id;
    // Deleting is open for the player's own post on any board, and for every post while no other
    // town is visited. Without a town scene it counts as not visiting.
    if (own || !town || !town->isVisit()) {
        setButton("Button_del", &boardDetailPopup::button_del);
    } else {
        dim("Button_del");
    }
    // There is no point in visiting or reporting oneself.
    if (own) {
        dim("Button_vist");
        dim("Button_report");
    }
    // A reply is barred to one's own post, and to a writer with friend_only set to 1 unless the
    // two are friends. With friend_only at another value the friendship does not matter.
    if (own || (m_post.friend_only == 1 && m_post.friend_status != kIsFriend)) {
        dim("Button_res");
    }
}

// One text field has two uses: the reminder of the rules in brown, or in red the hint that the
// line is empty. Opening the input brings the rules back.
void boardDetailPopup::showHint(bool empty)
{
    const std::string rule = localText("ls00003", "掲示板利用規約にそってご利用ください。");
    if (engine::Text* hint = setText("Text_rule", empty ? emptyHint() : rule)) {
        hint->setTextColor(empty ? kRed : kBrown);
    }
}

// Greys the button out and stops touches; nothing in this popup turns it on again, so the choice
// made in setButtons holds until it closes.
void boardDetailPopup::dim(const char* name)
{
    if (auto* button = part<engine::Button>(name)) {
        button->setTouchable(false);
        button->setColor(kGrey);
    }
}

void boardDetailPopup::button_close(engine::Widget*)
{
    finish(m_changed);
    playSound(SE_CANCEL);
}

void boardDetailPopup::button_visit(engine::Widget*)
{
    StFriendData poster = m_poster; // empty for strangers
    poster.disp_user_id = m_post.disp_user_id;
    // The sound is played only if the visit was accepted.
    if (visitTown(poster, VISIT_FROM_BOARD)) {
        playSound(SE_DECIDE);
    }
}

// Asks first and runs onOk only on a yes; a no leaves everything as it was. m_changed is set
// before the request goes out, so closing the popup early still makes the board reload.
void boardDetailPopup::ask(BoardQuestion question, const std::string& text, std::function<void()> onOk)
{
    auto popup = boardConfPopup::create(m_post, question, text);
    popup->pop_end = [this, onOk = std::move(onOk)](bool ok) {
        if (ok) {
            m_changed = true;
            onOk();
            awaitReply();
        }
    };
    add(popup, kPopupZ);
}

void boardDetailPopup::button_res(engine::Widget*)
{
    if (m_text.empty()) {
        showHint(true);
    } else {
        // The text goes to the question for display, and the request reads m_text again once it is
        // confirmed. The receiver is the writer of the post.
        ask(BOARD_REPLY, m_text, [this] { m_connection->bbs_rply(m_post.disp_user_id, m_text); });
    }
    playSound(SE_DECIDE);
}

void boardDetailPopup::button_del(engine::Widget*)
{
    // No text is handed over, as the question for a deletion shows the message of the post.
    ask(BOARD_DELETE, "", [this] { m_connection->bbs_del(m_post.bbs_id); });
    playSound(SE_DECIDE);
}

void boardDetailPopup::button_report(engine::Widget*)
{
    // Does not go through ask: a report changes nothing on the board, so there is no result to
    // wait for and no reload.
    add(boardConfPopup::create(m_post, BOARD_REPORT, ""), kPopupZ);
    playSound(SE_DECIDE);
}

// After a deletion there is no post left to show, so the popup closes without a message. Other
// kinds are ignored.
void boardDetailPopup::setServerEnd(ServerEnd kind)
{
    if (kind == SERVER_END_DELETED) {
        finish(m_changed);
    }
}

// The end of a reply. Here the popup tells of success first and closes through the callback.
void boardDetailPopup::setServerEnd2()
{
    m_text.clear();
    setText("Text_input", "");
    tellWritten(*this, [this] { finish(m_changed); });
}

// --- questions -------------------------------------------------------------------------------------

boardConfPopup::boardConfPopup(const StBoardInfo& post, BoardQuestion mode, const std::string& text)
{
    load("boardConfPopup.csd");
    show("Button_dialog_close", false);
    // The report has its question in the message itself and needs no second line.
    show("Text_conf", mode != BOARD_REPORT);
    if (mode == BOARD_REPLY) {
        setText("Title_text", "ls00366", "返信");
        setText("Text_message", text);
        setText("Text_conf", "ls00367", "このメッセージを返信しますか？");
    } else if (mode == BOARD_DELETE) {
        setText("Title_text", "ls00368", "削除");
        setText("Text_message", post.message);
        setText("Text_conf", "ls00369", "このメッセージを削除しますか？");
    } else {
        setText("Title_text", "ls00370", "通報");
        setText("Text_message", "ls00371", "通報ページ(外部サイト)に\n移動します。よろしいですか？");
    }
    // A yes to a reply or deletion closes the popup with true, which sets off the request in ask.
    // For a report the page opens in the browser and the popup stays until it is cancelled.
    setButton("Button_ok", [this, mode](engine::Widget*) {
        if (mode == BOARD_REPORT) {
            BrowserNativeBridge::openURL(reportPage().c_str());
        } else {
            finish(true);
        }
        playSound(SE_DECIDE);
    });
    setCloseButton("Button_cancel", [this](engine::Widget*) {
        // Reported as false, so ask sends nothing.
        finish(false);
        playSound(SE_CANCEL);
    });
    fadeIn();
}
