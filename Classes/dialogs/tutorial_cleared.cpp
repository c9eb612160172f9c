// The player has become mayor.
#include "dialogs/kinds.h"
#include "records/catalogue_lookups.h"
#include "records/master_data.h"
#include "widgets/celebration.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

constexpr int kGifts = 3;
constexpr float kGiftSize = 80;

void showGift(const gameDialog& dialog, int place, int object_id)
{
    auto* sprite = dialog.part<engine::Sprite>("present_" + std::to_string(place));
    if (!sprite || object_id < 1) {
        return;
    }
    std::string picture;
    searchImageName(picture, object_id, 0, 1, 1);
    ziptoSpriteTex(sprite, picture, searchImageBuildType(object_id), -1, -1);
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
    for (int i = 0; i < std::min(kGifts, int(gifts.size())); ++i) {
        const picojson::value& gift = gifts[std::size_t(i)];
        const int key = columnInt(gift, "reward_item_key");
        const bool central = columnText(gift, "reward_type") == "central_object";
        showGift(dialog, i + 1, central ? searchImageCastumID(key) : key);
    }
    dialog.setTexts(
        {{"Message", "ls02145",
          "市長になった記念品をプレゼントBOXに送って\nおいたぞい。市庁舎のまわりに飾っておくれ。"}});
    dialog.confetti();
}
