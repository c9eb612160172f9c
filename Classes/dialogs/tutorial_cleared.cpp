// The player has become mayor.
#include "dialogs/kinds.h"
#include "records/goods.h"
#include "records/master_data.h"
#include "widgets/celebration.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kGifts = 3;
constexpr float kGiftSize = 80;

void showGift(const gameDialog& dialog, int place, const Goods& gift)
{
    auto* sprite = dialog.part<engine::Sprite>("present_" + std::to_string(place));
    if (!sprite) {
        return;
    }
    showGoods(*sprite, gift);
    // The longer side becomes 80 and the proportions stay: a picture of 160 by 120 is scaled by
    // 0.5 to 80 by 60. The test for a positive side keeps an empty picture from dividing by zero.
    if (const float side = std::max(sprite->size().width, sprite->size().height); side > 0) {
        sprite->setScale(kGiftSize / side);
    }
}

} // namespace

void buildTutorialCleared(gameDialog& dialog)
{
    showGuide(dialog);
    hideSparkles(dialog.m_root);
    const picojson::array& gifts = masterRows("master_tutorial_reward");
    // The layout numbers its places from 1 and the rows count from 0, hence i + 1 below. Rows
    // beyond the third are ignored, and with fewer rows the remaining places are left as they are.
    for (int i = 0; i < std::min(kGifts, int(gifts.size())); ++i) {
        const picojson::value& gift = gifts[std::size_t(i)];
        showGift(dialog, i + 1, {columnText(gift, "reward_type"), columnInt(gift, "reward_item_key")});
    }
    dialog.setTexts(
        {{"Message", "ls02145",
          "市長になった記念品をプレゼントBOXに送って\nおいたぞい。市庁舎のまわりに飾っておくれ。"}});
    dialog.confetti();
}
