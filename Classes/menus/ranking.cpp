#include "menus/ranking.h"

#include "dialogs/game_dialog.h"
#include "net/notices.h"
#include "phone/game_sound.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/reply_kinds.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "widgets/layout_helpers.h"
#include "widgets/profile_images.h"
#include "widgets/scroll_bar.h"

namespace {

constexpr float kFadeSeconds = 0.3f;
constexpr int kHelpZ = 103;
constexpr int kDateLength = 10;
constexpr int kEnglishNote = 10, kEnglishTerm = 12; // font sizes
constexpr engine::Color kWhite{255, 255, 255, 255}, kGrey{128, 128, 128, 255};

struct TabButton
{
    const char* name;
    int tab;
};
constexpr TabButton kTabs[] = {{"Tab_easy", 0},  {"Tab_normal", 1}, {"Tab_hard", 2},
                               {"Tab_event", 3}, {"Tab_good", 4},   {"Tab_friend", 5}};

std::string ownPlace(int rank, int points)
{
    std::string place = "-";
    if (rank > kLastRankingPlace) {
        place = localText("ls00300", "ランク外");
    } else if (rank > 0) {
        place = formatNumber(rank);
    }
    return "Point:" + formatNumber(points) + "  RANKING:" + place;
}

} // namespace

gameRanking::gameRanking() : m_event(mynetdata->last_ended_event_id)
{
    m_connection.reply_kind = REPLY_RANKING;
    load("dialogRanking.csd");
    m_panel = part<engine::Node>("Panel_list");
    setText("Title_text", "ls00088", "ランキング");
    setButton("Button_dialog_close", &gameRanking::button_close_action);
    for (const auto& [name, tab] : kTabs) {
        if (tab != 1 && tab != 2) { // these two have no ranking
            setButton(name, [this, tab = Tab(tab)](engine::Widget*) { setTab(tab); });
        }
    }
    listButton("Button_world", [this] { setWhose(Everybody); });
    listButton("Button_friend", [this] { setWhose(Friends); });
    listButton("Button_category", [this] { openChoice(!m_choice || !m_choice->visible()); });
    listButton("Button_frienddetails", [this] {
        showHelp(
            "ls03035", "フレンドランキングについて", "ls03053",
            "フレンドポイントとはフレンドへの「手伝い」\n「ギフト」「交換」「レイドミッション協力」などを\n"
            "ポイント化したものです。\nフレンドポイントは毎月リセットされます。");
    });
    listButton("Button_gooddetails", [this] {
        showHelp("ls03037", "Good!ランキングについて", "ls03052",
                 "訪問した際にGood!ボタンをタップすることで\nその街にGood!ポイントが加算されます。\n"
                 "Good!ボタンは1日10回までタップできます。\nGood!ポイントは毎月リセットされます。");
    });

    // The arrows are small: an area twice as large takes their taps.
    for (int side = 0; side < 2 && m_panel; ++side) {
        m_arrows[side] = m_panel->find<engine::Button>(side == 0 ? "Button_left" : "Button_right");
        if (const engine::Button* arrow = m_arrows[side]) {
            auto area = engine::make<engine::Button>();
            area->setAnchor(arrow->anchor().x, arrow->anchor().y);
            area->setSize({arrow->size().width * 2, arrow->size().height * 2});
            area->setPositionShare(arrow->positionShare());
            area->onClick([this, by = side == 0 ? -1 : 1](engine::Widget&) {
                if (acceptRankingTap()) {
                    turnPage(by);
                }
            });
            m_arrowAreas[side] = m_panel->add(area, 0, side == 0 ? "Turn_left" : "Turn_right");
        }
    }

    const bool english = mynetdata->lang_type == 1;
    listText("Text_alert", localText("ls00321", "ランキングが見つかりませんでした。"));
    listText("Text_des", "");
    useEnglishFont(listText("Text_des_Copy", ""), kEnglishTerm);
    listText("uname", mynetdata->my_nickname + "(" + mynetdata->my_disp_user_id + ")");
    listText("point_ranking_Copy", localText("ls03083", "※下記の数値は速報値です。"),
             english ? kEnglishNote : 0);
    setRankPoint(0, 0);
    showInList("Text_alert", false);
    fadeIn();
    once(kFadeSeconds, "first list", [this] { set_layout(World); });

    listenBackKey([this] { button_close_action(nullptr); });
    every(1, "pictures", [this](float) { m_pictures.check(); });
}

// --- the parts of the list's panel -----------------------------------------------------------------

engine::Button* gameRanking::listButton(const char* name, std::function<void()> tapped)
{
    auto* button = m_panel ? m_panel->find<engine::Button>(name) : nullptr;
    if (button) {
        wire(*button, [this, tapped = std::move(tapped)](engine::Widget*) {
            if (acceptRankingTap()) {
                tapped();
                playSound(SE_DECIDE);
            }
        });
    }
    return button;
}

engine::Text* gameRanking::listText(const char* name, const std::string& text, int size)
{
    return m_panel ? setChildText(m_panel, name, text, size) : nullptr;
}

void gameRanking::showInList(const char* name, bool shown)
{
    if (engine::Node* node = m_panel ? m_panel->child(name) : nullptr) {
        node->setVisible(shown);
    }
}

// --- what is shown ---------------------------------------------------------------------------------

void gameRanking::setTab(Tab tab)
{
    if (tab == m_tab || !acceptRankingTap()) {
        return;
    }
    if (tab == Event) {
        m_event = mynetdata->last_ended_event_id;
    }
    set_layout(tab);
    playSound(SE_DECIDE);
}

void gameRanking::set_layout(Tab tab)
{
    m_tab = tab;
    for (const auto& [name, shows] : kTabs) {
        if (auto* button = part<engine::Button>(name)) {
            button->setColor(shows == tab ? kWhite : kGrey);
        }
    }
    m_lists[Everybody].clear();
    m_lists[Friends].clear();
    m_whose = Everybody;
    m_page = 0;
    for (const char* name : {"Text_alert", "Text_num", "Button_category", "Text_category",
                             "Button_frienddetails", "Button_gooddetails"}) {
        showInList(name, false);
    }
    showArrow(0, false);
    showArrow(1, false);
    openChoice(false);
    markWhose();
    listText("Text_des", "");
    listText("Text_des_Copy", "");
    switch (tab) {
    case Event:
        m_connection.event_ranking(m_event, 0);
        break;
    case Good:
        m_connection.good_ranking(0);
        break;
    case Friendship:
        m_connection.friend_ranking(0);
        break;
    default:
        m_connection.ranking_list(0);
        break;
    }
    awaitReply();
}

void gameRanking::markWhose()
{
    for (const auto& [name, whose] : {std::pair{"Button_world", Everybody}, {"Button_friend", Friends}}) {
        if (auto* button = m_panel ? m_panel->find<engine::Button>(name) : nullptr) {
            button->setColor(whose == m_whose ? kWhite : kGrey);
        }
    }
}

void gameRanking::setWhose(Whose whose)
{
    if (whose != m_whose) {
        m_whose = whose;
        m_page = 0;
        markWhose();
        set_listview();
    }
}

void gameRanking::turnPage(int by)
{
    m_page += by;
    set_listview();
    playSound(SE_DECIDE);
}

void gameRanking::showPages()
{
    const int rows = int(m_lists[m_whose].size());
    const int pages = (rows + kRankingRows - 1) / kRankingRows;
    showArrow(0, m_page > 0);
    showArrow(1, m_page + 1 < pages);
    showInList("Text_alert", rows == 0);
    showInList("Text_num", rows > 0);
    listText("Text_num", std::to_string(m_page + 1) + " / " + std::to_string(pages));
    listText("point_ranking", ownPlace(m_rank, m_points));
}

void gameRanking::showArrow(int side, bool shown)
{
    for (engine::Button* button : {m_arrows[side], m_arrowAreas[side]}) {
        if (button) {
            button->setVisible(shown);
            button->setEnabled(shown);
        }
    }
}

void gameRanking::showHelp(const char* titleKey, const char* title, const char* textKey, const char* text)
{
    gameDialog::create(DIALOG_NOTICE, localText(titleKey, title), localText(textKey, text))
        ->showOn(gameScene::sharedGameScene(), kHelpZ);
}

// --- replies ---------------------------------------------------------------------------------------

void gameRanking::setRankPoint(int rank, int points)
{
    m_rank = rank;
    m_points = points;
    listText("point_ranking", ownPlace(rank, points));
}

void gameRanking::setTime(const std::string& date)
{
    listText("Text_des",
             localText("ls03096", "集計時間:") + (m_tab == Event ? date.substr(0, kDateLength) : date));
}

void gameRanking::settermatTime(const std::string& date)
{
    listText("Text_des_Copy",
             localText("ls03097", "集計期間:") + formatText(localText("ls03098", "%sまで"), date));
}

void gameRanking::setServerEnd(int kind)
{
    if (kind == SERVER_END_PLAIN) {
        set_listview();
    } else if (kind == SERVER_END_RANKING) { // who is blocked comes after the ranking of all towns
        m_blocked.clear();
        m_connection.reply_kind = REPLY_RANKING;
        m_connection.get_nglist();
        awaitReply();
    }
}

void gameRanking::update(float seconds)
{
    m_ready = m_ready || mynetdata->menu_state == CONNECT_ERROR;
    gameWindow::update(seconds);
}

// --- closing ---------------------------------------------------------------------------------------

void gameRanking::button_close_action(engine::Widget*)
{
    if (acceptRankingTap()) {
        close_scene();
        playSound(SE_CANCEL);
    }
}

void gameRanking::close_scene()
{
    unscheduleUpdate();
    stopListening();
    stopTimer("pictures");
    endLive();
    fadeOut([this] { leaveTown(); });
}
