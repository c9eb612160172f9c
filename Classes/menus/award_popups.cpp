/*
 * Builds the two popups that celebrate a new award rank: the first shows the trophy and names the
 * rank, the second shows the reward. Both take a copy of the award made before its rank is raised,
 * so pictures, names and rewards are looked up for the rank that follows. Each constructor loads
 * its layout before wireButtons sets up the named parts in it. The OK button ends the popup, which
 * lets the next step begin.
 */
#include "engine/sprite.h"
#include "menus/awards.h"
#include "phone/game_sound.h"
#include "records/award_records.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/text.h"
#include "widgets/celebration.h"
#include "widgets/pictures.h"

#include <algorithm>

namespace {

struct Rank
{
    const char *trophy, *key, *name;
};
constexpr Rank kRanks[kTopAwardRank] = {{"res/award/icon_trophy_01.png", "ls01950", "ブロンズ"},
                                        {"res/award/icon_trophy_02.png", "ls01951", "シルバー"},
                                        {"res/award/icon_trophy_03.png", "ls01952", "ゴールド"}};

// Ranks count from 1 but the table from 0, so the old rank is the index of the next: 0 gives
// bronze, 2 gives gold. A rank of 3 is held at gold instead of running past the table.
const Rank& rankAfter(int rank)
{
    return kRanks[std::clamp(rank, 0, kTopAwardRank - 1)];
}

constexpr engine::Color kRed{255, 92, 92, 255};
constexpr engine::Size kRewardBox{110, 90};

} // namespace

awardCompPopup::awardCompPopup(const StAwardInfo& award)
{
    load("awardCompPopup.csd");
    const Rank& rank = rankAfter(award.award_rank);
    wireButtons(8);
    addSprite(*m_root, rank.trophy, engine::Vec2{400, 270});
    setText(
        "clap_text",
        formatText(localText("ls03001",
                             "おめでとうございます\nあなたは%sアワードで%sランクの報酬を\n獲得しました。"),
                   award.award_name, localText(rank.key, rank.name)));
    playSound(SE_FANFARE);
    addConfetti(*this);
}

awardCustomMaterialPopup::awardCustomMaterialPopup(const StAwardInfo& award)
{
    load("awardCustomMaterialPopup.csd");
    wireButtons(11);
    addSprite(*m_root, rankAfter(award.award_rank).trophy, engine::Vec2{285, 275});
    // May be null. The popup then shows the plain award picture and leaves clap_text as the layout
    // has it.
    const StMasterAwardReward* reward = nextReward(award);
    fitPicture(addRewardPicture(*m_root, reward, engine::Vec2{520, 270}), kRewardBox, 100);
    addText(*m_root, localText("ls00021", "達成報酬"), engine::Vec2{453, 317}, {.size = 20, .color = kRed});
    engine::Sprite& stamp = addSprite(*m_root, "res/award/stamp.png", engine::Vec2{578, 305});
    stamp.run(stampFall(stamp, 3, 1, 3));
    if (reward) {
        setText("clap_text",
                formatText(localText("ls03004", "%sが贈られました。\nプレゼントBOXに届いています。"),
                           nameAndCount(goodsOf(*reward))));
    }
    addConfetti(*this);
}

void awardPopup::wireButtons(int sparkles)
{
    setText("Title_text", "ls00019", "アワード達成");
    show("Button_dialog_close", false);
    setButton("Button_ok", [this](engine::Widget*) {
        playSound(SE_DECIDE);
        end();
    });
    // Hides kira_0 up to kira_(sparkles - 1), so the number passed has to cover those in the
    // layout: 8 hides kira_0 to kira_7.
    for (int i = 0; i < sparkles; ++i) {
        show("kira_" + std::to_string(i), false);
    }
}
