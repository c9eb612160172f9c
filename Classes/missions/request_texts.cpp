// The page of one request: texts, who asks, what is wanted and what there is for it.
#include "missions/request_texts.h"
#include "records/actions.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/people_object.h"
#include "records/text.h"
#include "widgets/figures.h"
#include "widgets/layout_helpers.h"
#include "widgets/pictures.h"

namespace {

constexpr float kTalkHeight = 50, kAnyHeight = 105, kProductHeight = 70, kObjectBox = 130, kRoadWidth = 45,
                kRewardWidth = 38;
constexpr int kFigureTag = 100;
constexpr float kGuideScale = 0.15f, kFigureDrop = 26;

// The picture depends on the key first: 0 names no particular object and gets the general icon,
// even for a production request. Other keys are a product for ACTION_PRODUCE and an object for the
// remaining actions.
void showTarget(engine::Node& page, const MASTER_MISSION& mission)
{
    auto* picture = page.find<engine::Sprite>("xxnot_Sprite_build");
    if (!picture) {
        return;
    }
    const int wanted = mission.clear_action_key;
    if (wanted == 0) {
        picture->setTexture("res/mission/icon_mission.png");
        scaleToHeight(*picture, kAnyHeight);
    } else if (mission.clear_action_id == ACTION_PRODUCE) {
        picture->setTexture("res/product/product_icon_" + std::to_string(wanted) + ".png");
        scaleToHeight(*picture, kProductHeight);
    } else {
        setObjectPicture(*picture, wanted, 1, 1, {kObjectBox, kObjectBox});
        drawRoadThumbnail(picture, wanted, kRoadWidth);
    }
}

// Coins show the coin sprite with the amount aligned right, items their picture with the amount
// centred, and other rewards the picture alone.
void showReward(engine::Node& page, const MASTER_MISSION& mission)
{
    auto* picture = page.find<engine::Sprite>("xxnot_Sprite_reward");
    auto* coin = page.find<engine::Sprite>("xxnot_Sprite_reward_coin");
    auto* amount = setChildText(&page, "xxchild_Text_value", formatNumber(mission.mission_reward_volume));
    if (!picture || !coin || !amount) {
        return;
    }
    const Goods reward = goodsOf(mission);
    const bool isCoin = reward.type == "coin", isItem = reward.type == "item";
    coin->setVisible(isCoin);
    amount->setVisible(isCoin || isItem);
    amount->setAlign(isItem ? engine::Align::Center : engine::Align::Right, engine::VAlign::Center);
    showGoods(*picture, reward);
    // A reward without a name gets no picture either.
    picture->setVisible(!isCoin && !nameOf(reward).empty());
    // Scaled after showGoods has set the picture, whose width it needs: 76 wide gives a scale of
    // 0.5. The test avoids a division by zero for an empty picture.
    if (picture->size().width > 0) {
        picture->setScale(kRewardWidth / picture->size().width);
    }
}

} // namespace

// Scales both directions alike, so the proportions stay: a node 100 high gets 0.5 for a height of
// 50. One without height keeps its scale.
void scaleToHeight(engine::Node& node, float height)
{
    if (node.size().height > 0) {
        node.setScale(height / node.size().height);
    }
}

// "Sprite_chara" only marks the place. The animated figure goes there, a little shifted, and the
// sprite itself is hidden.
void showFigure(engine::Node& page, int citizen_id)
{
    auto* place = page.find<engine::Sprite>("Sprite_chara");
    if (!place) {
        return;
    }
    // The tag finds the figure of an earlier call, so filling the page again replaces it instead
    // of stacking a second one.
    if (engine::Node* before = page.child(kFigureTag)) {
        before->removeFromParent();
    }
    auto player = makeCitizen(citizen_id);
    player->setPosition(place->position() - engine::Vec2{0, kFigureDrop});
    if (citizen_id == kGuide) {
        player->setScale(kGuideScale);
    }
    player->play(citizen_id == kGuide ? "motion_dl/speak" : "motion_dl/walk");
    page.add(player, 0, kFigureTag);
    place->setVisible(false);
}

void fillRequest(engine::Node& page, const MASTER_MISSION& mission, bool rewardDelivered)
{
    // Chooses the closing message over the opening one. Whether the note about the present box
    // shows depends on rewardDelivered alone, as a request can be reached before its reward is
    // handed out.
    const bool done = mission.status >= MISSION_REACHED;
    setChildText(&page, "Text_message", done ? mission.citizen_end_message : mission.citizen_start_message);
    setChildText(&page, "xxchild_Text_norma", mission.mission_clear_condition_text);
    setChildText(&page, "xxchild_Text_comp", localText("ls00021", "達成報酬"));
    if (auto* note = setChildText(&page, "xxchild_Text_norma_sub1",
                                  localText("ls01078", "※報酬はプレゼントBOXに格納しました。"))) {
        note->setVisible(rewardDelivered);
    }
    // Only a request that isn't done has its "Sprite_12" scaled.
    if (auto* talk = done ? nullptr : page.find<engine::Sprite>("Sprite_12")) {
        scaleToHeight(*talk, kTalkHeight);
    }
    showFigure(page, mission.mission_citizen_id);
    showTarget(page, mission);
    showReward(page, mission);
}
