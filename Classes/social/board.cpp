/*
 * Shows a message board, the player's own or that of the visited town, in pages of posts. Once the
 * window has faded in and the terms are accepted, it asks for the friends and requests. The
 * connection hands in records through the setters of the class, and setServerEnd leads on from the
 * players to the posts and from the posts to the drawing. Page turns, answers and failures all end
 * in set_listview, which builds rows and texts from m_posts and m_page. Popups lie on top and
 * report through pop_end whether the posts must be fetched again.
 */
#include "social/board.h"

#include "engine/settings.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "social/board_popups.h"
#include "social/wide_use.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

// Posts to a page, and pages at most: 180 posts can be leafed through, while the total shown
// counts all that came.
constexpr int kRows = 20, kMostPages = 9;
constexpr float kFadeSeconds = 0.3f, kPictureSeconds = 1;
constexpr int kPopupZ = 2;
constexpr const char *kTermsToAccept = "board_key", *kNewestPost = "bbs_id"; // settings

constexpr engine::Vec2 kListPlace{400, 240};
constexpr engine::Size kListSize{695, 260}, kRowSize{680, 58};
constexpr float kRowGap = 10, kMiddle = 29, kPictureX = 50, kPictureWidth = 50;
constexpr engine::Color kGrey{128, 128, 128, 255}, kInk{114, 90, 64, 255}, kNameInk{245, 255, 139, 255};

// The own board is open to its player. A visited one is closed only if its town keeps it for
// friends and the visitor is none.
bool mayWrite()
{
    return !gameScene::isVisiting() || !shown_town.board_for_friends || visitsFriend();
}

// The player's own posts come first in the choice, so they are orange whatever their profile
// colour. Every colour but blue ends up pink.
const char* rowPicture(const StBoardInfo& post)
{
    return post.disp_user_id == ownTown().disp_user_id ? "res/Bulletin_board/bulletin_bg_orange.png"
           : post.profile_color == "blue"              ? "res/Bulletin_board/bulletin_bg_blue.png"
                                                       : "res/Bulletin_board/bulletin_bg_pink.png";
}

// The setting is kept as a double and brought back to the int that bbs_id is compared with.
int newestSeen()
{
    return int(engine::settings().getDouble(kNewestPost));
}

} // namespace

gameBoard::gameBoard(bool openWrite) : m_lastSeenId(newestSeen()), m_openWrite(openWrite)
{
    m_connection->reply_kind = REPLY_BOARD;
    load("dialogBoard.csd");
    for (const char* name : {"Title_text", "Text_total", "Text_new", "Text_num"}) {
        setText(name, "");
    }
    setText("Text_alert", "ls10049", "現在書き込みはありません。");
    // Hidden until set_listview knows the count, or the board would claim to be empty while still
    // loading.
    show("Text_alert", false);
    setCloseButton("Button_dialog_close", &gameBoard::button_close_Action);
    setButton("Button_write", &gameBoard::button_board_write);
    setButton("Button_prev", [this](engine::Widget*) { turnPage(-1); });
    setButton("Button_next", [this](engine::Widget*) { turnPage(1); });
    show("Button_prev", false);
    show("Button_next", false);
    if (!mayWrite()) {
        forbidWriting();
    }
    fadeIn();
    // Waits for the fade-in to end. The default is true, so a player without the setting is asked
    // for the terms.
    once(kFadeSeconds, "opened",
         [this] { engine::settings().getBool(kTermsToAccept, true) ? askForTerms() : open(); });
    every(kPictureSeconds, "pictures", [this](float) { m_pictures.check(); });
}

// --- opening ---------------------------------------------------------------------------------------

void gameBoard::askForTerms()
{
    auto popup =
        wideUsePopup::create(WIDE_TERMS, localText("ls00044", "掲示板利用規約"), boardRules(), true, true);
    // Refusal closes the board and stores nothing, so the question returns next time. Agreement is
    // written out at once, before the board opens.
    popup->pop_end = [this](bool agreed) {
        if (!agreed) {
            close_scene();
            return;
        }
        engine::settings().setBool(kTermsToAccept, false);
        engine::settings().flush();
        open();
    };
    add(popup, kPopupZ);
}

// Asks for the players first, as the marks in the rows need them. The popup for writing does not
// wait for the lists.
void gameBoard::open()
{
    m_connection->friend_list();
    awaitReply();
    if (m_openWrite) {
        openWrite();
    }
}

// The players come first, then the posts; both again after a report.
void gameBoard::setServerEnd(ServerEnd kind)
{
    if (kind == SERVER_END_RELOAD) {
        // Read again with each reload, as the setting may have changed since the window was built.
        m_lastSeenId = newestSeen();
        getPosts();
    } else if (kind == SERVER_END_LIST) {
        set_listview();
    }
}

void gameBoard::getPosts()
{
    // setBoardList appends, so posts left from the last request would appear twice.
    m_posts.clear();
    if (gameScene::isVisiting()) {
        m_connection->bbs_getlistother(shown_town.disp_user_id);
    } else {
        m_connection->bbs_getlist();
    }
    awaitReply();
}

// Looks for a failed connection on every frame. showFailure may run repeatedly while the state
// lasts, since it ends in the same display.
void gameBoard::update(float seconds)
{
    if (mynetdata->menu_state == CONNECT_ERROR) {
        showFailure();
    }
    gameWindow::update(seconds);
}

void gameBoard::showFailure()
{
    m_posts.clear();
    // Drawing the empty list makes the alert visible and sets m_ready, so the window can be
    // closed; only then is the wording changed from empty to failed.
    set_listview();
    forbidWriting();
    setText("Text_alert", "ls03074", "取得に失敗しました。");
}

void gameBoard::forbidWriting()
{
    if (auto* button = part<engine::Button>("Button_write")) {
        button->setTouchable(false);
        button->setColor(kGrey);
    }
}

// --- the posts -------------------------------------------------------------------------------------

void gameBoard::turnPage(int by)
{
    // May step outside the range for a moment; set_listview brings it back.
    m_page += by;
    set_listview();
    playSound(SE_DECIDE);
}

void gameBoard::set_listview()
{
    const int count = int(m_posts.size());
    // Rounded up: 41 posts give 60 / 20 = 3 pages. No posts still make one page, and 200 posts are
    // cut from 10 pages to 9.
    const int pages = std::clamp((count + kRows - 1) / kRows, 1, kMostPages);
    // Fewer posts may have come than last time, and the page on show may be gone.
    m_page = std::clamp(m_page, 0, pages - 1);
    // The pictures belong to rows that are about to be replaced.
    m_pictures.clear();
    engine::ListView& list = m_rows.begin(*m_root, {.place = kListPlace, .size = kListSize, .gap = kRowGap});
    // With 45 posts the third page runs from 40 up to, not including, 45.
    const int first = m_page * kRows, end = std::min(first + kRows, count);
    for (int i = first; i < end; ++i) {
        list.append(row(m_posts[i]));
    }
    m_rows.end();

    setText("Title_text", shown_town.nickname + localText("ls00047", "の掲示板"));
    setText("Text_total", localText("ls00048", "総件数：") + formatNumber(count));
    // Counted over all posts, not just the page on show.
    setText("Text_new", localText("ls00049", "新着件数：") +
                            formatNumber(std::ranges::count_if(
                                m_posts, [this](const auto& post) { return isNew(post); })));
    setText("Text_num", count > 0 ? std::to_string(m_page + 1) + " / " + std::to_string(pages) : "");
    show("Text_alert", count == 0);
    show("Button_prev", m_page > 0);
    show("Button_next", m_page + 1 < pages);
    m_ready = true;
}

// Only on the own board: elsewhere nobody waits for an answer of the player.
bool gameBoard::isNew(const StBoardInfo& post) const
{
    return !gameScene::isVisiting() && post.bbs_id > m_lastSeenId;
}

engine::Ref<engine::Node> gameBoard::row(const StBoardInfo& post)
{
    auto line = engine::make<engine::Node>();
    line->setSize(kRowSize);
    m_pictures.add(*line, post.disp_user_id, post.profile_image, {kPictureX, kMiddle}, kPictureWidth);
    addSprite(*line, "res/Bulletin_board/bulletin_humbnail_bg.png", {kPictureX, kMiddle});
    addSprite(*line, rowPicture(post), {378, kMiddle});
    if (isNew(post)) {
        addSprite(*line, "res/Bulletin_board/bulletin_icon_new.png", {20.5f, 44.5f});
    }
    addText(*line, post.user_name, {100, 45},
            {.color = kNameInk, .area = {150, 20}, .anchor = {0, 0.5f}, .align = engine::Align::Left});
    addText(*line, post.write_datetime, {430, 45},
            {.area = {180, 20}, .anchor = {1, 0.5f}, .align = engine::Align::Right});
    addText(
        *line, post.message, {100, 17},
        {.size = 19, .color = kInk, .area = {500, 40}, .anchor = {0, 0.5f}, .align = engine::Align::Left});
    if (const char* mark = friendshipMark(post)) {
        addSprite(*line, mark, {648, kMiddle});
    }
    auto area = engine::make<engine::Button>();
    area->setSize(kRowSize);
    area->setAnchor(0, 0);
    // The post is copied into the callback, because getPosts empties m_posts while the old rows
    // are still on screen.
    area->onClick([this, post](engine::Widget&) { detail_action(post); });
    line->add(area, 0, "post" + std::to_string(post.list_index));
    return line;
}

// The status from the player lists goes first. The one carried by the post is used only where the
// lists give no mark, and only if it is kIsAsked.
const char* gameBoard::friendshipMark(const StBoardInfo& post) const
{
    const char* mark = friendMark(get_friendinfo(post.disp_user_id).friend_request_status);
    return !mark && post.friend_status == kIsAsked ? friendMark(kIsAsked) : mark;
}

// An unknown player gives an empty record. Friends stand before requests in m_players, so a player
// in both is found as a friend.
StFriendData gameBoard::get_friendinfo(const std::string& disp_user_id) const
{
    const auto found = std::ranges::find(m_players, disp_user_id, &StFriendData::disp_user_id);
    return found == m_players.end() ? StFriendData{} : *found;
}

// --- buttons ---------------------------------------------------------------------------------------

void gameBoard::detail_action(const StBoardInfo& post)
{
    if (m_ready) {
        auto popup = boardDetailPopup::create(post, get_friendinfo(post.disp_user_id));
        // A deletion or reply comes back as true and fetches the posts again; a mere look at the
        // post does not.
        popup->pop_end = [this](bool changed) { reload(changed); };
        add(popup, kPopupZ);
        playSound(SE_POP);
    }
}

// Has no check of m_ready, since open calls it before any list has come. The button checks for
// itself.
void gameBoard::openWrite()
{
    auto popup = boardWritePopup::create(localText("ls00050", "メッセージ書き込み"));
    popup->pop_end = [this](bool sent) { reload(sent); };
    add(popup, kPopupZ);
}

void gameBoard::reload(bool changed)
{
    if (changed) {
        getPosts();
    }
}

void gameBoard::button_board_write(engine::Widget*)
{
    if (m_ready) {
        openWrite();
        playSound(SE_DECIDE);
    }
}

void gameBoard::button_close_Action(engine::Widget*)
{
    if (m_ready) {
        close_scene();
        playSound(SE_CANCEL);
    }
}

// Also reached when the terms are refused, before m_ready is set, so that check stays in the
// button. Update, picture timer and live instance end before the fade, the rows go with them, and
// the node is removed once the fade is over.
void gameBoard::close_scene()
{
    unscheduleUpdate();
    stopTimer("pictures");
    endLive();
    m_rows.remove();
    fadeOut([this] { removeFromParent(); });
}
