// The buildings of an event: its factory, and the one that grows with the event's items.
#include "dialogs/buttons.h"
#include "dialogs/kinds.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/event_records.h"
#include "records/goods.h"
#include "records/localized_string.h"
#include "records/session.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "social/event_window.h"
#include "town/building_texts.h"
#include "town/event_factory.h"
#include "widgets/layout_helpers.h"

#include <algorithm>
#include <array>

namespace {

constexpr float kFactoryWidth = 180, kRaised = 40;
constexpr float kHintSize = 14;
constexpr int kMostItems = 9999, kMostNeeded = 999, kMostPoints = 9999999;
constexpr int kRewards = 5;
constexpr engine::Color kHintColor{255, 92, 92};
constexpr engine::Size kHintArea{300, 80};

// ---- factory ----

void showLines(gameDialog& dialog, const UnlockLines& lines)
{
    int number = 0;
    // Empty lines are hidden, so showLines(dialog, {}) clears all three.
    for (const std::string* line : {&lines.first, &lines.second, &lines.third}) {
        const std::string name = "Scout_count_text" + std::to_string(++number);
        if (engine::Text* text = dialog.setText(name, *line)) {
            text->setVisible(!line->empty());
        }
    }
}

// Three cases: an open rise tells how many scouts are left, a locked one below the highest grade
// tells when it opens, and anything else clears the lines.
void showScouting(gameDialog& dialog, const Build_Object& factory)
{
    const FactoryRise rise = nextFactoryRise();
    dialog.setText("Message_text_1_Copy_2", scoutsText(rise));
    if (rise.isOpen()) {
        // With 10 scouts needed and 7 found, 3 are left; more than needed gives 0, not a negative
        // count.
        const int left = std::max(rise.scouts - mynetdata->scout_count, 0);
        const std::string first = localText("ls07025", ""), second = localText("ls07026", "");
        const bool japanese = !inEnglish();
        // The number stands in the first line in Japanese and in the second in English, so only
        // that line goes through formatText().
        showLines(dialog, {japanese ? formatText(first, left) : first,
                           japanese ? second : formatText(second, left), ""});
    } else if (rise.locked && factory.grade < searchImageUpgradeMax(factory.object_id)) {
        showLines(dialog, unlockLines(rise.moment));
        moveNodes({dialog.part<engine::Node>("Scout_count_text1"),
                   dialog.part<engine::Node>("Scout_count_text2"),
                   dialog.part<engine::Node>("Scout_count_text3")},
                  0, 6);
    } else {
        showLines(dialog, {});
    }
}

// ---- step-up building ----

constexpr std::array<const char*, 5> kItemValues{"Message_text_1_Copy_0", "Message_text_1_Copy_1",
                                                 "Message_text_1_Copy_2", "Message_text_1_Copy_3",
                                                 "Message_text_1_Copy_4"};

int held(int product)
{
    const auto item =
        std::ranges::find_if(event_products, [product](const auto& row) { return row->id == product; });
    return item == event_products.end() ? 0 : (*item)->volume;
}

// Fills the five values twice: first with the event's own figures, or 0 without an event, then
// with the counts for the step at hand. Matching rows may be fewer than five, in which case the
// later fields keep their first text.
void showItems(gameDialog& dialog)
{
    const EVENT_DATA* event = runningEvent();
    for (std::size_t i = 0; i < kItemValues.size(); ++i) {
        dialog.setText(kItemValues[i], std::to_string(event ? event->event_work[i] : 0));
    }
    const int level = ownTown().event_level;
    const bool complete = level >= kLastEventLevel;
    std::size_t next = 0;
    for (const auto& row : mevent_object_grade) {
        // The table may have more matching rows than there are fields; the rest are left out.
        if (next == kItemValues.size()) {
            break;
        }
        // Below the last level the rows of the next one count: at level 2 those of level 3 are
        // taken, and 12 held of 30 needed reads as 12/30. At the last level nothing more is
        // needed, so its own rows are shown with the held count alone.
        if (row->event_id == mynetdata->event_id && row->event_object_lv == (complete ? level : level + 1)) {
            const int count = held(row->event_production_id);
            dialog.setText(kItemValues[next++],
                           complete ? formatNumber(count, kMostItems)
                                    : to_stringEX(count, kMostItems) + "/" +
                                          formatNumber(row->event_production_volume, kMostNeeded));
        }
    }
}

// The lowest reward that the points don't reach yet.
const M_EVENT_EVENT_POINT_REWARD* nextReward()
{
    // Goes by achieve_step, so the order of the table doesn't matter, and a step without a row is
    // passed over. A reward counts as reached when the points equal its mark: with marks at 100
    // and 500, 100 points give the second. Null means that none is left.
    for (int step = 1; step <= kRewards; ++step) {
        const auto reward = std::ranges::find_if(mevent_reward, [step](const auto& row) {
            return row->event_id == mynetdata->event_id && row->achieve_step == step;
        });
        if (reward != mevent_reward.end() && mynetdata->event_point < (*reward)->achieve_point) {
            return reward->get();
        }
    }
    return nullptr;
}

void addHint(gameDialog& dialog, const std::string& text, engine::Vec2 place)
{
    auto label = createLabel(text, int(kHintSize), std::string(engine::kGameFont));
    label->setTextColor(kHintColor);
    label->setAlign(engine::Align::Center, engine::VAlign::Top);
    label->setArea(kHintArea);
    label->setPosition(place);
    dialog.m_root->add(label);
}

void showNextReward(gameDialog& dialog, engine::Vec2 picture)
{
    // The hints hang below the picture, nearer at level 1. With the picture at height 300 the
    // lines come to 221 and 201 at that level, and to 206 and 186 at the others.
    const float below = ownTown().event_level == 1 ? 79 : 94;
    const M_EVENT_EVENT_POINT_REWARD* reward = nextReward();
    const engine::Vec2 first = picture - engine::Vec2{0, below}, second = first - engine::Vec2{0, 20};
    // With a mark of 500 and 420 points the first line names 80. Once no reward is left, the two
    // lines point to the ranking instead.
    if (reward) {
        addHint(dialog,
                formatText(localText("ls03024", "あと%s"),
                           formatNumber(reward->achieve_point - mynetdata->event_point)),
                first);
        addHint(dialog, formatText(localText("ls03026", "%s獲得！"), nameOf(goodsOf(*reward))), second);
    } else {
        addHint(dialog, localText("ls03027", "ランキング上位入賞を"), first);
        addHint(dialog, localText("ls03028", "目指そう！"), second);
    }
}

} // namespace

void buildFactoryStatus(gameDialog& dialog)
{
    const Build_Object* factory = gameDialog::shownBuilding();
    if (!factory) {
        return;
    }
    // The id comes from the dialog, level and slot from the building on show. Yield and duration
    // are looked up by all three, since they can differ between the two production types.
    const int id = dialog.m_buildObjectID, level = factory->grade, slot = slotOf(*factory);
    const int time = searchImageCreatetime(id, level, slot);
    dialog.set_upgrade(level);
    dialog.set_production(slot);
    dialog.setTexts({{"Message_1", "ls00105", "建築レベル:"},
                     {"Message_1_Copy_1", "ls00119", "生産タイプ:"},
                     {"Message_1_Copy_2", "ls07019", "スカウト数:"}});
    dialog.setText("Message_1_Copy", searchImageBuildCategory(id) == SUBCATEGORY_PRODUCER
                                         ? localText("ls07084", "生産数:")
                                         : localText("ls00108", "収益:"));
    dialog.setText("Message_1_Copy_0",
                   isProducer(id) ? localText("ls01005", "生産時間:") : localText("ls00103", "回収時間:"));
    dialog.setText("Message_text_1", levelText(level, id));
    dialog.setText("Message_text_1_Copy", formatNumber(searchImageCoinIn(id, level, slot)));
    // With a time of 600 and 450 already worked, 150 are left; a finished factory shows zero
    // rather than a negative rest.
    dialog.setText("Message_text_1_Copy_0", getStringTime(std::max(time - factory->work_frames, 0)));
    dialog.setText("Message_text_1_Copy_1", slot == 0 ? "A" : "B");
    showScouting(dialog, *factory);
    if (engine::Sprite* picture = dialog.setObjectPicture(id, 1, 1, kFactoryWidth);
        picture && !isProducer(id)) {
        picture->setPosition(picture->x(), picture->y() - kRaised);
    }

    dialog.setButton("Button_upgrade", button_upgrade_Action);
    dialog.setButton("Button_speedup", button_speedup_Action);
    dialog.setButton("Button_product_a", button_production_Action, 1);
    dialog.setButton("Button_product_b", button_production_Action, 2);
    // The button of the type in use is switched off: in slot 0, shown as A, only B can be pressed.
    dialog.setUsable("Button_product_a", slot != 0);
    dialog.setUsable("Button_product_b", slot == 0);
    dialog.setUsable("Button_speedup", factory->work_frames < time);
    dialog.setUsable("Button_upgrade", level < searchImageUpgradeMax(id));
}

// Hides the parts of the layout that this building doesn't use, squeezes the panel and gives the
// fields captions of their own. The usual OK button is among the hidden parts and gets a
// replacement at the end.
void buildStepUpStatus(gameDialog& dialog)
{
    const Build_Object* building = gameDialog::shownBuilding();
    if (!building) {
        return;
    }
    const int id = dialog.m_buildObjectID, step = ownTown().event_level;
    for (const char* name :
         {"Message_1", "Message_text_1", "list_window_bg0", "Button_dialog_ok", "Button_color",
          "Button_upgrade", "Button_storage", "Button_sell", "Button_exchange", "Button_speedup",
          "Button_product_a", "Button_product_b", "Panel_product"}) {
        dialog.show(name, false);
    }
    if (auto* panel = dialog.part<engine::Node>("Message_panel")) {
        panel->setScale(1, 0.86f);
        panel->setPosition(panel->x(), panel->y() - 26);
    }
    dialog.setTexts({{"Message_0", "ls03051", "全てのアイテムを規定数集めて建物をステップアップさせよう！"},
                     {"Message_1_Copy", "ls08003", "ステップ数:"},
                     {"Message_1_Copy_0", "ls03046", "アイテム 赤:"},
                     {"Message_1_Copy_1", "ls03047", "アイテム 青:"},
                     {"Message_1_Copy_2", "ls03048", "アイテム 黄:"},
                     {"Message_1_Copy_3", "ls03049", "アイテム 緑:"},
                     {"Message_1_Copy_4", "ls03050", "アイテム 紫:"},
                     {"Message_1_Copy_5", "ls00116", "ポイント:"}});
    // Event level 1 is shown as step 0, so the number counts the steps already made.
    dialog.setText("Message_text_1_Copy", levelText(step - 1, id));
    dialog.setText("Message_text_1_Copy_5", formatNumber(mynetdata->event_point, kMostPoints));
    showItems(dialog);
    if (engine::Sprite* picture = dialog.setObjectPicture(id, building->grade, building->color)) {
        // Moved before showNextReward() reads the position, as the hints hang from it; a later
        // move would leave them behind.
        picture->setPosition(picture->x(), picture->y() - (step == 1 ? 45.0f : 30.0f));
        if (step >= kLastEventLevel) {
            // The stamp is a child of the picture, so its place is counted within the picture, in
            // the middle and 3 higher, and it moves along with it.
            auto stamp = engine::make<engine::Sprite>("res/mission/icon_stamp.png");
            stamp->setScale(0.6f);
            stamp->setPosition(picture->size().width / 2, picture->size().height / 2 + 3);
            picture->add(stamp);
        }
        showNextReward(dialog, picture->position());
    }
    dialog.show("Button_repair", building->icon_state == ICON_BROKEN);
    dialog.setButton("Button_dialog_evreward", button_dialog_evreward_Action);
    // Runs the same action as the usual OK button, which was hidden above.
    dialog.setButton("Button_dialog_evok", &gameDialog::button_dialog_ok_Action);
    dialog.show("Button_dialog_evreward", true);
    dialog.show("Button_dialog_evok", true);
}

void button_dialog_evreward_Action(gameDialog& dialog, engine::Widget*)
{
    dialog.close();
    // Set before button_event_Action() runs, so that the event window can start with the reward
    // page.
    mynetdata->shortcut_index = gameEvent::kRewardPage;
    if (dialog.m_scene) {
        dialog.m_scene->button_event_Action();
    }
    playSound(SE_DECIDE);
}
