// The pages of a raid: what happened, what it takes, who is to be called and what there is for it.
#include "missions/raid_texts.h"

#include "engine/actions.h"
#include "missions/raid_figures.h"
#include "missions/request_texts.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/mission_modes.h"
#include "records/raid_records.h"
#include "records/server_time.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "town/raids.h"
#include "widgets/layout_helpers.h"

#include <algorithm>
#include <utility>

namespace {

// Fills the raid pages by looking up child nodes by name, setting their texts and hiding or moving
// the parts that don't apply. The mode, the raid's step and whether the player is visiting choose
// between the owner's and the helper's wording, price, reward and deadline. Pages are changed in
// place and may be filled again, so timers are stopped before they are restarted and moves depend
// on what is still visible. showCalled adds the state of the call and the figures; it shares the
// node Text_effect with the other fill functions.
constexpr int kCallUnderWay = 1, kCallDone = 2; // raid_step

constexpr float kTalkHeight = 50, kDropBeforeCall = 54;
constexpr float kWithoutBanner = 10; // the line above it moves down
constexpr float kHelpGap = 10;       // the help button stands behind its hint

// name is the child node to fill; key and japanese are handed to localText together.
struct Label
{
    const char *name, *key, *japanese;
};
constexpr Label kListLabels[] = {
    {"Text_condition_Copy", "ls05142", "達成条件："},
    {"Text_condition_Copy_Copy_Copy_Copy", "ls03070", "残り時間："},
    {"Text_condition_Copy_Copy_Copy_Copy_0", "ls03072", "クリア報酬："},
};
// Some keys appear in both tables because the two layouts give the same line different node names.
constexpr Label kPageLabels[] = {
    {"Text_norma_Copy", "ls05142", "達成条件："},
    {"Text_norma_Copy_Copy_Copy", "ls03070", "残り時間："},
    {"Text_norma_stamina", "ls03113", "消費スタミナ："},
};

void setLabel(engine::Node& page, const Label& label)
{
    setChildText(&page, label.name, localText(label.key, label.japanese));
}

void setLabels(engine::Node& page, const auto& labels)
{
    for (const Label& label : labels) {
        setLabel(page, label);
    }
}

void showPart(engine::Node& page, const char* name, bool visible)
{
    showNodes({page.child(name)}, visible);
}

// It runs on while the page is open, unless the raid is over.
void setTimeLeft(engine::Node& page, const std::string& end, bool over = false)
{
    // The action calls this long after setTimeLeft has returned, so the date is captured by copy.
    // The page is captured by reference and has to outlive the action on its text.
    const auto show = [&page, end] {
        return setChildText(&page, "Text_limit", formatDatetimeText(int(ServerTime::sub_time2(end))));
    };
    if (engine::Node* text = show()) {
        // Filling the page again would otherwise leave two countdowns running on one text. For a
        // raid that is over this also stops the old one, and the time stays as just set.
        text->stopActions();
        if (!over) {
            text->run(engine::repeatForever(engine::sequence({engine::delay(1), engine::call(show)})));
        }
    }
}

std::string outOf(int point, int goal)
{
    // More helpers than needed don't show: 7 of 5 becomes "5/5", while 3 of 5 stays "3/5".
    return formatNumber(std::min(point, goal)) + "/" + formatNumber(goal);
}

std::string helpReward(const MASTER_RAID& raid)
{
    return nameAndCount(nameOf(Goods{raid.clear_reward_type, raid.clear_reward_id}),
                        raid.clear_reward_volume);
}

std::string panelReward(const MASTER_RAID& raid)
{
    return formatText(localText("ls03145", "ミッションパネル%d枚オープン"), raid.open_panel_count);
}

void setStamina(engine::Node& page, const MASTER_RAID& raid, MissionMode mode)
{
    // On a visit the helper's price applies unless the view is RAID_VIEW_CALL. At home it applies
    // only to the notice of a friend's raid.
    const bool helps = gameScene::isVisiting() ? mynetdata->raid_view_kind != RAID_VIEW_CALL
                                               : mode == MISSION_RAID_FRIENDOUTBREAK;
    setChildText(&page, "Text_stamina",
                 formatNumber(helps ? raid.raid_stamina_help : raid.raid_stamina_self));
}

// Both together stand in the middle.
void showHelpButton(engine::Node& page, bool visible)
{
    auto* hint = page.find<engine::Text>("Text_setumei2");
    engine::Node* help = page.child("button_raid_help");
    showPart(page, "button_raid_help", visible);
    if (hint && help && visible) {
        // The hint moves left by half the room the button needs, and the button goes behind the
        // text as it is really laid out. On a page 600 wide, with a button of 50 and a text of
        // 200, room is 60, the hint stands at 270 and the button at 270 + 130 = 400.
        const float room = help->size().width + kHelpGap, middle = page.size().width / 2;
        hint->setPosition(middle - room / 2, hint->y());
        help->setPosition(hint->x() + (hint->linesBox().width + room) / 2, hint->y());
    }
}

// What the player does about his raid, and where.
std::string nextStep(const MASTER_RAID& raid)
{
    const bool inStreets = raid.raid_generator_id > 0;
    // The order of these tests matters: on the wrong map there is nothing to tap, so moving comes
    // first, even when all helpers have come. If the map has no row, its name is left empty.
    if (const int map = ownTown().raid_map; map != shown_town.map_id) {
        const picojson::value* land = findMasterRow("master_map", "map_id", map);
        return formatText(localText("ls10242", "騒ぎは「%s」で起きています。まずは移動しよう！"),
                          land ? columnLocalText(*land, "map_name") : "");
    }
    if (goalsReached(raid)) {
        return inStreets ? localText("ls10241", "全員そろいました！騒ぎの主をタップしよう！")
                         : localText("ls10212", "全員そろいました！市庁舎のマークをタップしよう！");
    }
    // Step 0 means that nobody has been called yet; any later step gets the general line at the
    // end.
    if (raid.raid_step == 0) {
        return inStreets ? localText("ls10240", "町にいる騒ぎの主をタップして仲間を呼ぼう！")
                         : localText("ls10213", "市庁舎のマークをタップして仲間を呼ぼう！");
    }
    return localText("ls03071", "フレンドと協力して問題を解決しよう！");
}

// Without it the line above moves down.
void setRareBanner(engine::Node& page, const MASTER_RAID& raid, const char* banner, const char* line,
                   int rareFrom)
{
    engine::Node* text =
        setChildText(&page, banner, localText("ls02217", "レアレイドミッション発生中です！"));
    // The visibility test keeps the line from being moved twice: once the banner is hidden,
    // another fill leaves the line where it is.
    if (text && text->visible() && raid.flg_rare < rareFrom) {
        text->setVisible(false);
        moveNodes({page.child(line)}, 0, -kWithoutBanner);
    }
}

} // namespace

void fillRaidList(engine::Node& page, const MASTER_RAID& raid, int rareFrom)
{
    setLabels(page, kListLabels);
    setChildText(&page, "Text_friend", nextStep(raid));
    setChildText(&page, "Text_message", raid.raid_name);
    setChildText(&page, "Text_norma", raid.raid_detail);
    setChildText(&page, "Text_chara", panelReward(raid));
    setTimeLeft(page, ownTown().raid_end_date);
    showPart(page, "Text_123", false);
    setRareBanner(page, raid, "Text_rare_flg", "Text_message", rareFrom);
}

void fillRaidNotice(engine::Node& page, const MASTER_RAID& raid, MissionMode mode, bool forHelper,
                    int rareFrom)
{
    // This is not the opposite of forHelper. A cleared result seen on a visit counts as own here
    // and keeps its talking figure, yet shows the helper's reward.
    const bool own = mode == MISSION_RAID_OUTBREAK || mode == MISSION_RAID_RESULT;
    setLabels(page, kPageLabels);
    setChildText(&page, "Text_norma", raid.raid_detail);
    setStamina(page, raid, mode);
    // Only the outbreak takes the date from the player's own town; the other modes use the town on
    // screen. A result shows its time without counting on.
    setTimeLeft(page, (mode == MISSION_RAID_OUTBREAK ? ownTown() : shown_town).raid_end_date,
                mode == MISSION_RAID_RESULT);
    setChildText(&page, "Text_123", raid.raid_caption_01);
    setChildText(&page, "Text_effect", raid.raid_caption_02);
    setChildText(&page, "Text_effect_Copy", raid.raid_caption_03);
    setChildText(&page, "Text_chara", forHelper ? helpReward(raid) : panelReward(raid));
    setLabel(page, forHelper ? Label{"Text_norma_Copy_Copy_Copy_Copy_Copy", "ls03088", "協力報酬："}
                             : Label{"Text_norma_Copy_Copy_Copy_Copy_Copy", "ls03072", "クリア報酬："});
    if (mode == MISSION_RAID_FRIENDOUTBREAK) {
        setChildText(&page, "Text_friend", raid.raid_character_detail);
    } else if (mode == MISSION_RAID_RESULT && !forHelper) {
        setChildText(&page, "Text_friend", "");
    } else {
        setLabel(page, forHelper ? Label{"Text_friend", "ls01078", "※報酬はプレゼントBOXに格納しました。"}
                                 : Label{"Text_friend", "ls03071", "フレンドと協力して問題を解決しよう！"});
    }
    if (auto* talk = page.find<engine::Sprite>("Sprite_12_Copy")) {
        scaleToHeight(*talk, kTalkHeight);
    }
    showTroublemaker(page, raid);
    // These two modes end here. Their Text_message is set by the caller, and the parts below
    // belong to notices without a speaker.
    if (own) {
        showFigure(page, raid.raid_explain_character_id);
        return;
    }
    // Nobody talks about a friend's raid.
    for (const char* name : {"Panel_19_Copy", "Sprite_12_Copy", "Sprite_chara", "Text_message"}) {
        showPart(page, name, false);
    }
    // The group is shown only while its line is still hidden. On a later fill that keeps a rare
    // banner hidden by setRareBanner from coming back.
    if (const engine::Node* line = page.child("Text_message2"); line && !line->visible()) {
        for (const char* name : {"Panel_19", "Text_message2", "Text_rare_flg2"}) {
            showPart(page, name, true);
        }
    }
    setChildText(&page, "Text_message2",
                 mode == MISSION_RAID_FRIENDOUTBREAK
                     ? raid.raid_name
                     : localText("ls00243", "まだ問題を解決できていません！"));
    setRareBanner(page, raid, "Text_rare_flg2", "Text_message2", rareFrom);
}

void fillRaidDetail(engine::Node& page, const MASTER_RAID& raid, MissionMode mode, int rareFrom)
{
    const bool friends = mode == MISSION_RAID_FRIEND;
    const bool goesOn = mode == MISSION_RAID_COOPERATION || mode == MISSION_RAID_CONTINUE;
    // Calling goes on in the two follow-up modes, and otherwise only for a raid at step 1 whose
    // goals are still open. A friend's page never counts as calling.
    const bool calls = goesOn || (!friends && raid.raid_step == kCallUnderWay && !goalsReached(raid));
    setLabels(page, kPageLabels);
    setChildText(&page, "Text_norma", raid.raid_detail);
    setStamina(page, raid, mode);
    setTimeLeft(page,
                (friends || mode == MISSION_RAID_OUTBREAKDETAIL ? shown_town : ownTown()).raid_end_date);
    // A follow-up page whose call is done, at step 2, shows the raid's name instead of the
    // reminder.
    const bool unsolved = mode == MISSION_RAID_OUTBREAKDETAIL || (goesOn && raid.raid_step != kCallDone);
    setChildText(&page, "Text_message",
                 unsolved ? localText("ls00243", "まだ問題を解決できていません！") : raid.raid_name);
    setChildText(&page, "Text_chara", friends ? helpReward(raid) : panelReward(raid));
    setLabel(page, friends ? Label{"Text_norma_Copy_Copy_Copy_Copy_Copy", "ls03088", "協力報酬："}
                           : Label{"Text_norma_Copy_Copy_Copy_Copy_Copy", "ls03072", "クリア報酬："});
    setLabel(page, {"Text_123", "ls05188", "自分の街に出現していると･･･"});
    setChildText(&page, "Text_chara_Copy", raid.raid_character_detail);
    for (const char* name : {"Text_coop_rule", "Text_effect_on"}) {
        showPart(page, name, false);
    }
    // The explanation of where helpers come from gives way to a hint. A friend's page gets the
    // hint alone; the help button joins it only while calling.
    if (friends || calls) {
        for (const char* name : {"Text_123", "Text_chara_Copy", "Text_setumei1"}) { // where helpers come from
            showPart(page, name, false);
        }
        showPart(page, "Text_setumei2", true);
        setLabel(page,
                 friends ? Label{"Text_setumei2", "ls06041", "特効キャラクターの招集に協力してあげましょう。"}
                         : Label{"Text_setumei2", "ls03144", "特効キャラクターの招集を行いましょう。"});
        showHelpButton(page, calls);
    }
    // Without a single valid character there is nobody to list, so panel and heading go. An empty
    // list counts as well, since all_of is true for it.
    if (std::ranges::all_of(raid.raid_character,
                            [](const auto& character) { return character.raid_character_id <= 0; })) {
        showPart(page, "Panel_19_Copy_Copy_Copy_Copy_Copy", false);
        showPart(page, "Text_effect", false);
    }
    setRareBanner(page, raid, "Text_rare_flg", "Text_message", rareFrom);
    // This has to follow setRareBanner: were the banner hidden first, a common raid's line would
    // not be moved down.
    if (mode == MISSION_RAID_OUTBREAKDETAIL) {
        showPart(page, "Text_rare_flg", false);
    }
}

void showCalled(engine::Node& page, const MASTER_RAID& raid, MissionMode mode)
{
    // Only the detail page at step 0 comes before the call. It names the characters without
    // counts, and the figures get a drop of 54 instead of 36.
    const bool called = mode != MISSION_RAID_DETAIL || raid.raid_step != 0;
    setLabel(page, called ? Label{"Text_effect", "ls03135", "招集状況"}
                          : Label{"Text_effect", "ls03107", "招集キャラクター"});
    const std::pair<const char*, std::string> counts[] = {
        {"Text_effect_lv1", outOf(raid.raid_point, raid.clear_condition_count)},
        {"Text_effect_lv2", outOf(raid.raid_point_rare, raid.clear_condition_count_rare)},
        {"Text_effect_type_lv1", localText("ls03147", "ノーマル")},
        {"Text_effect_type_lv2", localText("ls03148", "レア")}};
    for (const auto& [name, text] : counts) {
        // The counts are filled in either case and then shown or hidden together, so a page reused
        // after the call has them again.
        showNodes({setChildText(&page, name, text)}, called);
    }
    showSpecialCharacters(page, raid, called ? kFigureDrop : kDropBeforeCall);
}
