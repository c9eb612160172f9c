/*
 * Builds the login calendar of 25 days and, after 60 updates, lays a popup with today's reward
 * over it. Both windows look a reward up by day and month in the master table and turn the row
 * into Goods for its picture and name. Today's picture pulses until the popup's pop_end callback
 * stops it and lets today's stamp fall. The calendar refuses to close until the popup has
 * appeared, and closing it moves popup_check on to the news.
 */
#include "menus/login_bonus.h"

#include "engine/actions.h"
#include "engine/platform.h"
#include "engine/settings.h"
#include "engine/sprite.h"
#include "phone/game_sound.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/celebration.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

namespace {

constexpr int kDays = 25, kColumns = 5;
constexpr engine::Vec2 kFirstDay{173, 355}, kDayStep{122, -72};
constexpr float kPanelShift = -18, kNumberShift = -53, kNumberRaise = 4, kStampShift = 4;
constexpr float kDayPicture = 40, kPopupPicture = 120; // pixels
constexpr engine::Vec2 kPopupPlace{400, 260};
constexpr int kNumberFont = 18;
constexpr engine::Color kReached{255, 255, 28, 255}, kToCome{255, 109, 136, 255}, kOutline{0, 160, 160, 255};

constexpr float kPulseLow = -0.05f, kPulseHigh = 0.25f, kPulseSeconds = 0.3f;
constexpr int kPopupFrame = 60;

// Of the login that has brought the bonus: midnight may have passed since.
int currentMonth()
{
    // tm_mon counts from 0, hence the 1. The result is only the default: a stored
    // login_bonus_month takes precedence.
    const int month = engine::localTime(mynetdata->event_check_time).tm_mon + 1;
    return engine::settings().getInt("login_bonus_month", month);
}

// "12" or "December".
std::string monthName(int month)
{
    // For %B strftime reads tm_mon alone, so the other fields can stay zero.
    std::tm date{};
    date.tm_mon = month - 1;
    char name[16];
    std::strftime(name, sizeof name, "%B", &date);
    return inEnglish() ? name : std::to_string(month);
}

// The number comes first, unless the language has a place for it.
std::string numbered(const std::string& number, const std::string& text)
{
    // With "12" and "月のログインボーナス" the result is "12月のログインボーナス"; a text that holds %s gets the
    // number in that place instead.
    return text.find("%s") == std::string::npos ? number + text : formatText(text, number);
}

// Null if the table has no row for this day and month. The pointer leads into the table's own
// array, so use it at once rather than keep it. Of several matching rows the first counts.
const picojson::value* bonusOf(int day, int month)
{
    const picojson::array& rows = masterRows("master_login_bonus");
    const auto found = std::find_if(rows.begin(), rows.end(), [&](const picojson::value& row) {
        return columnInt(row, "day_count") == day && columnInt(row, "month") == month;
    });
    return found == rows.end() ? nullptr : &*found;
}

Goods goodsOf(const picojson::value& bonus)
{
    // A bonus_id other than 0 makes the reward an item, whatever bonus_type says; bonus_type
    // counts only when the id is 0.
    const int item = columnInt(bonus, "bonus_id");
    return {item != 0 ? "item" : columnText(bonus, "bonus_type"), item, columnInt(bonus, "bonus_volume")};
}

// Null for a reward without a picture.
engine::Ref<engine::Sprite> rewardPicture(const picojson::value& bonus)
{
    auto picture = engine::make<engine::Sprite>(pictureOf(goodsOf(bonus)));
    return picture->texture() ? picture : nullptr;
}

} // namespace

// --- the calendar ----------------------------------------------------------------------------------

gameLoginBonus::gameLoginBonus(int today) : m_today(today)
{
    load("gameLoginBonus.csd");
    hideSparkles(m_root);
    setCloseButton("Button_dialog_close", &gameLoginBonus::button_close);
    // Read once, so that the title and all the days are of the same month.
    const int month = currentMonth();
    setText("Title_text", numbered(monthName(month), localText("ls01017", "月のログインボーナス")));
    for (int day = 1; day <= kDays; ++day) {
        addDay(day, month);
    }
    // addDay sets m_picture only for today and only if the reward has a picture, so this has to
    // follow the loop. The pulse starts at its low end, which makes the first move an enlargement.
    if (m_picture) {
        const float scale = m_pictureScale;
        m_picture->setScale(scale + kPulseLow);
        m_picture->run(
            engine::repeatForever(engine::sequence({engine::scaleTo(kPulseSeconds, scale + kPulseHigh),
                                                    engine::scaleTo(kPulseSeconds, scale + kPulseLow)})));
    }
    scheduleUpdate();
    ++mydata->login_bonus_open;
    m_asDialog.open();
}

void gameLoginBonus::addDay(int day, int month)
{
    // Days fill rows of five. Day 7 gives row 1 and column 1, so x = 173 + 122 = 295 and y = 355 -
    // 72 = 283.
    const int row = (day - 1) / kColumns, column = (day - 1) % kColumns;
    const float x = kFirstDay.x + kDayStep.x * float(column), y = kFirstDay.y + kDayStep.y * float(row);

    auto* panel = m_root->add(engine::make<engine::Sprite>("res/login/login_panel_bg.png"));
    panel->setPosition(x + kPanelShift, y);

    // A day without a row or a picture still gets its panel, number and stamp.
    const picojson::value* bonus = bonusOf(day, month);
    if (const auto picture = bonus ? rewardPicture(*bonus) : nullptr) {
        const float scale = kDayPicture / picture->size().width;
        picture->setScale(scale);
        picture->setPosition(x, y);
        m_root->add(picture, 1);
        if (day == m_today) {
            // A plain pointer is enough because the node tree holds the sprite. The scale is kept
            // as well, since the pulse changes the sprite's own.
            m_picture = picture.get();
            m_pictureScale = scale;
        }
    }

    char digits[16];
    std::snprintf(digits, sizeof digits, "%02d", day);
    auto* number = m_root->add(createLabel(digits, kNumberFont, std::string(engine::kGameFont)), 1);
    number->setTextColor(day <= m_today ? kReached : kToCome);
    number->setOutline(kOutline, 2);
    number->setPosition(x + kNumberShift, y + kNumberRaise);

    auto* stamp = m_root->add(engine::make<engine::Sprite>("res/login/login_get.png"), 1);
    stamp->setPosition(x + kStampShift, y);
    // Earlier days show their stamp from the start; today's is made hidden and remembered for
    // stampToday.
    stamp->setVisible(day < m_today);
    if (day == m_today) {
        m_stamp = stamp;
    }
}

void gameLoginBonus::update(float)
{
    // The counter runs on past 60, so the test for equality opens the popup just once.
    if (++m_frames == kPopupFrame) {
        m_popupShown = true;
        auto popup = loginDetailPopup::create(m_today);
        popup->pop_end = [this] { stampToday(); };
        add(popup, 1);
        playSound(SE_FANFARE);
    }
}

void gameLoginBonus::stampToday()
{
    if (m_picture) {
        // The pulse can stop at any size in between, so the resting scale is set again.
        m_picture->stopActions();
        m_picture->setScale(m_pictureScale);
    }
    if (m_stamp) {
        m_stamp->run(stampFall(*m_stamp, 10, 1, 3));
    }
}

void gameLoginBonus::button_close(engine::Widget*)
{
    close_scene();
    playSound(SE_DECIDE);
}

// Not before the player has seen what today brought. The news come next.
void gameLoginBonus::close_scene()
{
    // Without a parent the window has been closed already, and a second call does nothing.
    if (!m_popupShown || !parent()) {
        return;
    }
    removeFromParent();
    mydata->login_bonus_open = 0;
    mynetdata->popup_check = START_NEWS;
    m_asDialog.close();
}

// --- today's reward --------------------------------------------------------------------------------

loginDetailPopup::loginDetailPopup(int day)
{
    load("loginDetailPopup.csd");
    hideSparkles(m_root);
    show("Sprite_", false);
    setCloseButton("Button_dialog_close", &loginDetailPopup::button_close);
    setButton("Button_dialog_ok", &loginDetailPopup::button_close);
    const picojson::value* bonus = bonusOf(day, currentMonth());
    // The buttons are wired before this return, so the popup can be closed even without a reward
    // to tell of.
    if (!bonus) {
        return;
    }
    setText("Title_text", numbered(std::to_string(day), localText("ls00225", "日目ログインボーナス")));
    setText("Text_7", formatText(localText("ls02176", "本日は%sです。\nプレゼントBOXに届いています。"),
                                 nameAndCount(goodsOf(*bonus))));
    if (const auto picture = rewardPicture(*bonus)) {
        // The longer side becomes 120 pixels: a picture of 240 by 160 gets scale 0.5 and ends up
        // 120 by 80.
        picture->setScale(kPopupPicture / std::max(picture->size().width, picture->size().height));
        picture->setPosition(kPopupPlace);
        m_root->add(picture);
    }
}

void loginDetailPopup::button_close(engine::Widget*)
{
    end();
    playSound(SE_DECIDE);
}
