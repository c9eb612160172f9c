/*
 * Shows the players a search finds, one row each. getServer empties m_results and sends the
 * request that fits the search type; setSearchList then adds the players one by one, and
 * setServerEnd with SERVER_END_LIST makes set_listview build the rows. Players therefore have to
 * arrive between the request and the end of the list. SERVER_END_RELOAD repeats the same search
 * from the start.
 */
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "social/friend_search_detail.h"

namespace {

constexpr float kFadeSeconds = 0.3f, kPictureSeconds = 1;
constexpr engine::Vec2 kListPlace{400, 250};
constexpr engine::Size kListSize{570, 190}, kRowSize{550, 60}, kNameArea{330, 25}, kButtonSize{66, 36};
// A button is 66 wide around its x, so the offer button covers 402 to 468 and the visit button 477
// to 543, inside the 550 of a row. The names start at 70 and are 330 wide, so they end at 400,
// just before the first button.
constexpr float kRowGap = 10, kMiddle = 30, kPictureWidth = 48, kOfferX = 435, kVisitX = 510;
constexpr engine::Color kRed{255, 92, 92, 255};
// Goes with SEARCH_CONDITIONS, where the level condition travels as the text in m_level.
// SEARCH_LEVEL sends a number and an empty text instead.
constexpr int kAnyLevel = -1;

} // namespace

friendResultPopup::friendResultPopup(FriendSearch searchType, const std::string& key,
                                     const std::string& level, const std::string& language)
    : m_searchType(searchType), m_searchKey(key), m_level(level), m_language(language)
{
    load("friend_search_result.csd");
    show("Text_alert", false);
    setButton("Button_reSearch", [this](engine::Widget*) {
        getServer();
        playSound(SE_DECIDE);
    });
    setCloseButton("Button_dialog_close", [this](engine::Widget*) {
        close_scene();
        playSound(SE_CANCEL);
    });
    fadeIn();
    once(kFadeSeconds, "search", [this] { getServer(); });
    every(kPictureSeconds, "pictures", [this](float) { m_pictures.check(); });
}

void friendResultPopup::getServer()
{
    m_rows.remove();
    // The replies append to m_results, so without this a repeated search would list the earlier
    // players again.
    m_results.clear();
    show("Text_alert", false);
    switch (m_searchType) {
    case SEARCH_ID:
        m_connection->friend_search_id(m_searchKey);
        break;
    case SEARCH_NAME:
        m_connection->friend_search_name(m_searchKey);
        break;
    case SEARCH_LEVEL:
        m_connection->friend_search_condition(stoiEX(m_searchKey), "*", "");
        break;
    case SEARCH_CONDITIONS:
        m_connection->friend_search_condition(kAnyLevel, m_language, m_level);
        break;
    default:
        // An unknown type has sent nothing, so it leaves before awaitReply: there is no answer to
        // wait for.
        return;
    }
    awaitReply();
}

void friendResultPopup::setServerEnd(ServerEnd kind)
{
    if (kind == SERVER_END_LIST) {
        set_listview();
    } else if (kind == SERVER_END_RELOAD) {
        getServer();
    }
}

void friendResultPopup::update(float seconds)
{
    if (mynetdata->menu_state == CONNECT_ERROR) {
        show("Text_alert", true);
    }
    gameWindow::update(seconds);
}

void friendResultPopup::set_listview()
{
    // Has to come before the rows are built, because row() adds each new picture to m_pictures.
    m_pictures.clear();
    engine::ListView& list = m_rows.begin(*m_root, {.place = kListPlace, .size = kListSize, .gap = kRowGap});
    for (const StFriendData& other : m_results) {
        list.append(row(other));
    }
    m_rows.end();
    show("Text_alert", m_results.empty());
    setText("Text_resultNum", localText("ls00405", "検索結果：") + formatNumber(int(m_results.size())));
}

engine::Ref<engine::Node> friendResultPopup::row(const StFriendData& other)
{
    auto line = engine::make<engine::Panel>();
    line->setPicture("res/common/window_numberbg.png", {8, 8, 8, 8});
    line->setSize(kRowSize);
    m_pictures.add(*line, other.disp_user_id, other.profile_image, {kMiddle, kMiddle}, kPictureWidth);
    const TextLook look{
        .color = engine::kBlack, .area = kNameArea, .anchor = {0, 0.5f}, .align = engine::Align::Left};
    addText(*line, other.nickname, {70, 40}, look);
    addText(*line, localText("ls00402", "街") + std::to_string(other.city_lv) + "Lv", {70, 17}, look);

    const auto button = [&](const char* key, const char* title, float x, std::function<void()> tapped) {
        auto made = engine::make<engine::Button>("Default/Button_Normal.png", "Default/Button_Press.png");
        made->setSize(kButtonSize);
        made->setAnchor(0.5f, 0.5f);
        made->setPosition(x, kMiddle);
        made->setTitle(localText(key, title));
        made->setTitleColor(kRed);
        wire(*made, [this, tapped = std::move(tapped)](engine::Widget*) {
            tapped();
            playSound(SE_DECIDE);
        });
        line->add(made);
    };
    // The player is captured by value. A reference would point into m_results, which getServer
    // clears on the next search.
    button("ls00403", "申請", kOfferX, [this, other] { list_offer(other); });
    button("ls00404", "訪問", kVisitX, [this, other] { list_action(other); });
    return line;
}

void friendResultPopup::list_offer(const StFriendData& other)
{
    m_connection->friend_offer(other.disp_user_id);
    awaitReply();
}

void friendResultPopup::list_action(const StFriendData& other)
{
    visitTown(other, VISIT_FROM_FRIENDS);
}

void friendResultPopup::close_scene()
{
    m_rows.remove();
    // The popup stays in the tree until the fade is over and is removed only then.
    fadeOut([this] { removeFromParent(); });
}
