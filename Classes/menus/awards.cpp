/*
 * Shows the list of awards with medals, progress and the next reward, and supplies the reward
 * lookup that the award popups share. The window asks for the awards once its layout is loaded,
 * collects them through setAward and builds the rows in setServerEnd. Until then, or until an
 * error is seen, it can't be closed. The texts and rewards of a row come from master_award,
 * matched by award_id and the rank one above the one reached.
 */
#include "menus/awards.h"

#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/award_records.h"
#include "records/build_object.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/reply_kinds.h"
#include "records/session.h"
#include "records/text.h"
#include "widgets/gauge.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr RowList::Frame kList{.place = {400, 218}, .size = {670, 330}, .gap = 10};
constexpr engine::Size kRowSize{660.5f, 108};
constexpr engine::Color kName{255, 57, 175, 255}, kInk{114, 90, 64, 255}, kVolume{255, 92, 92, 255};
constexpr engine::Size kGauge{218, 38};
constexpr float kTextLeft = 48.5f, kMedal = 42;
constexpr float kRewardWidth = 50, kObjectWidth = 38, kStampWidth = 64;
constexpr engine::Vec2 kBesideVolume{548, 40}, kAlone{584, 41}, kVolumePlace{578, 40};
constexpr int kMostCoins = 999'999'999, kMostItems = 999;

// At the top rank this congratulates by name. Below it, the text of the next rank's condition is
// used, or an empty one when there is no such condition.
std::string conditionText(const StAwardInfo& award)
{
    if (award.award_rank >= kTopAwardRank) {
        return localText("ls03099", "おめでとうございます！\n") +
               formatText(localText("ls03100", "あなたは%sになりました。"), award.award_name);
    }
    const auto next = std::ranges::find_if(master_award.conditions, [&](const auto& condition) {
        return condition->award_id == award.award_id &&
               stoiEX(condition->award_condition_rank) == award.award_rank + 1;
    });
    return next == master_award.conditions.end() ? "" : (*next)->award_condition_text;
}

// Scales both directions alike, so the proportions stay: a picture 100 wide set to 42 gets scale
// 0.42. One without a width is left alone, which avoids dividing by zero.
void setWidth(engine::Sprite& picture, float width)
{
    if (picture.size().width > 0) {
        picture.setScale(width / picture.size().width);
    }
}

void addVolume(engine::Node& row, const std::string& volume)
{
    addText(
        row, volume, kVolumePlace,
        {.size = 20, .color = kVolume, .area = {65, 25}, .anchor = {0, 0.5f}, .align = engine::Align::Left});
}

// A star replaces the reward at the top rank. A central_object stands alone without a number;
// other rewards make room for their volume, and coins have a higher limit than items.
void addNextReward(engine::Node& row, const StAwardInfo& award)
{
    if (award.award_rank >= kTopAwardRank) {
        addSprite(row, "res/award/star_icon_02.png", kAlone);
        return;
    }
    const StMasterAwardReward* reward = nextReward(award);
    const bool object = reward && reward->award_reward_type == "central_object";
    // Without a reward the plain picture still takes the place beside the volume, but no number
    // follows.
    setWidth(addRewardPicture(row, reward, object ? kAlone : kBesideVolume),
             object ? kObjectWidth : kRewardWidth);
    if (reward && !object) {
        addVolume(row, formatNumber(reward->award_reward_volume,
                                    reward->award_reward_type == "coin" ? kMostCoins : kMostItems));
    }
}

} // namespace

// The result points into master_award.rewards, which keeps ownership, so it must not outlive that
// list.
const StMasterAwardReward* nextReward(const StAwardInfo& award)
{
    const auto reward = std::ranges::find_if(master_award.rewards, [&](const auto& one) {
        // The rank is stored as text and has to be converted: an award at rank 0 looks for the
        // reward of rank "1".
        return one->award_id == award.award_id && stoiEX(one->award_condition_rank) == award.award_rank + 1;
    });
    return reward == master_award.rewards.end() ? nullptr : reward->get();
}

engine::Sprite& addRewardPicture(engine::Node& parent, const StMasterAwardReward* reward, engine::Vec2 place)
{
    engine::Sprite& picture = addSprite(parent, "res/award/icon_award_01.png", place);
    if (reward) {
        showGoods(picture, goodsOf(*reward));
    }
    return picture;
}

// --- the window ------------------------------------------------------------------------------------

awardMain::awardMain()
{
    // Set before set_layout sends the request, so the reply is taken for the awards.
    m_connection->reply_kind = REPLY_AWARD;
    // Stays open for as long as the window does; close_scene has to close it again.
    m_asDialog.open();
    listenBackKey([this] { button_close(nullptr); });
}

void awardMain::set_layout()
{
    load("awardMain.csd");
    setText("Title_text", "ls00018", "アワード");
    setButton("Button_dialog_close", &awardMain::button_close);
    m_connection->award_get();
    awaitReply();
}

void awardMain::update(float seconds)
{
    // Once set, m_ready stays set, even if the error state is gone in a later frame. A refused
    // request thus leaves an empty window that can still be closed.
    m_ready = m_ready || mynetdata->menu_state == CONNECT_ERROR;
    gameWindow::update(seconds);
}

// Rows are built only here, from all that setAward collected. An empty list is a valid answer and
// makes the window closable too.
void awardMain::setServerEnd()
{
    engine::ListView& list = m_rows.begin(*m_root, kList);
    for (const StAwardInfo& award : m_awards) {
        list.append(awardRow(award));
    }
    m_rows.end();
    m_ready = true;
}

engine::Ref<engine::Node> awardMain::awardRow(const StAwardInfo& award)
{
    auto row = engine::make<engine::Node>();
    row->setSize(kRowSize);
    const engine::Vec2 middle{kRowSize.width / 2, kRowSize.height / 2};
    addSprite(*row, "res/award/award_bg.png", middle);

    addText(*row, award.award_name, {kTextLeft, 73},
            {.size = 24, .color = kName, .anchor = {0, 0.5f}, .align = engine::Align::Left});
    // Medals stand 42 apart from x 370. At rank 2 the places at 370 and 412 show medals 01 and 02,
    // and the one at 454 stays empty.
    for (int rank = 0; rank < kTopAwardRank; ++rank) {
        setWidth(addSprite(*row,
                           rank < award.award_rank
                               ? "res/award/icon_award_0" + std::to_string(rank + 1) + ".png"
                               : "res/award/icon_award_none.png",
                           {370 + kMedal * float(rank), 81}),
                 kMedal);
    }
    addText(
        *row, conditionText(award), {kTextLeft, 35},
        {.size = 14, .color = kInk, .area = {230, 45}, .anchor = {0, 0.5f}, .align = engine::Align::Left});
    const bool top = award.award_rank >= kTopAwardRank;
    // A negative goal is raised to 0 for the upper bound, because std::clamp needs its bounds in
    // order. Steps beyond the goal fill the bar and no more: 120 of 100 is drawn as 100.
    const int most = award.next_condition_times;
    // No bar may come back, and the row then goes without one.
    if (auto gauge = BarProgressSprite::createBar(
            kGauge, float(std::clamp(award.award_step, 0, std::max(most, 0))), float(most))) {
        gauge->setPosition(395, 34);
        row->add(gauge);
    }
    addNextReward(*row, award);
    if (top) {
        setWidth(addSprite(*row, "res/mission/icon_stamp.png", middle + engine::Vec2{0, 1}), kStampWidth);
    }
    return row;
}

void awardMain::button_close(engine::Widget*)
{
    // Taps and the back key are ignored while the reply is still due.
    if (m_ready) {
        close_scene();
        playSound(SE_CANCEL);
    }
}

// The window stops being the live instance and stops its updates and key listening before it
// leaves its parent. Removal comes last, since it may release the window; callers shouldn't touch
// members afterwards.
void awardMain::close_scene()
{
    endLive();
    unscheduleUpdate();
    stopListening();
    m_asDialog.close();
    removeFromParent();
}
