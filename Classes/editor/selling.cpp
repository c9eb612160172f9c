// Selected buildings are sold, become recycle points or get another colour.
#include "editor/edit.h"
#include "editor/placing.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/localized_string.h"
#include "records/mission_records.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/text.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"
#include "scene/touch_gate.h"
#include "town/building_texts.h"
#include "town/effect_pool.h"
#include "town/harvest.h"
#include "town/objects.h"

#include <algorithm>

namespace {

constexpr int kMostShown = 99999999;

// Those that the server has not named stay.
std::vector<Build_Object*> named()
{
    std::vector<Build_Object*> objects = selection();
    std::erase_if(objects, [](const Build_Object* object) { return object->instance_id < 0; });
    return objects;
}

void refuse(gameScene& town, const char* key, const char* japanese)
{
    showNotice(&town, Z_CARD,
               {.kind = DIALOG_NOTICE,
                .title = localText("ls00068", "エラー"),
                .message = localText(key, japanese)});
}

// One question in two forms. ask uses the first for a single building, with its name, and the
// second for several, with the sum alone.
struct Question
{
    DialogKind one, several;
    std::string titleOfOne, titleOfSeveral;
};

// This only puts the question. Objects leave the town in build_sell and build_sell_point, which go
// through the selection anew.
void ask(gameScene& town, const Question& question, const Build_Object& first, bool several,
         std::int64_t total)
{
    const std::string sum = formatNumber(total, kMostShown);
    auto dialog = several ? gameDialog::create(question.several, question.titleOfSeveral, sum)
                          : gameDialog::create(question.one, question.titleOfOne,
                                               searchImageBuildName(first.object_id), sum);
    dialog->buildObjectID(first.object_id);
    dialog->showOn(&town, Z_CARD);
}

// What selling costs, and below 0 what it brings.
Price salePrice(const Build_Object& object, int action)
{
    Price price{.stamina = check_stamina_use(action),
                .actions = doneTo(object.object_id, action),
                .changes = {asItStands(object)}};
    if (action == ACTION_SELL) {
        price.awards = {{AWARD_SOLD, 1}};
        // A building that sells for 300 gets -300 here, so that paying the price brings the coins
        // in.
        price.coins = -searchImageCoinSell(object.object_id, object.grade);
    } else {
        price.recycle_points = -searchImagePointsSell(object.object_id, object.grade);
    }
    return price;
}

// The last one first. Where stamina runs out the rest stays selected. Returns the server's ids.
std::vector<int> sellSelection(gameScene& town, int action, Price& total)
{
    std::vector<int> sold;
    // The test comes before the decrement, so the unsigned index doesn't wrap: 3 objects give 2, 1
    // and 0. Going down also keeps the places still to be visited unchanged when an object is
    // taken out.
    for (std::size_t i = build_objects.size(); i-- > 0;) {
        // A shared pointer of its own keeps the object alive while takeObjectOut removes it from
        // the town.
        const std::shared_ptr<Build_Object> object = build_objects[i];
        if (!object->moved || object->instance_id < 0) {
            continue;
        }
        // Made anew for each object and before anything is paid. It gets false for the first one
        // and true once something has been sold.
        const SomeDone some(!sold.empty(), action);
        if (!collectAtOnce(town, *object)) {
            break;
        }
        // Worked out while the object still stands, because the price records its present state
        // for the request.
        const Price price = salePrice(*object, action);
        // Each object is paid for by itself. If stamina covers 3 of 5, sold holds three ids, total
        // their three prices, and the other two keep their mark.
        if (!town.pays(price)) {
            break;
        }
        total += price;
        object->moved = false;
        town.setEffectSingle(action == ACTION_SELL ? EFFECT_SOLD : EFFECT_SOLD_FOR_POINTS, object->grid_x,
                             object->grid_y, 0, 0, object->grid_w);
        sold.push_back(object->instance_id);
        town.takeObjectOut(*object);
    }
    // With nothing sold the edit stays as it was, and the empty list tells the caller to send
    // nothing.
    if (!sold.empty()) {
        endEditOfRest(town);
    }
    return sold;
}

} // namespace

bool starvesTown(gameScene& town, const std::vector<Build_Object*>& leaving)
{
    std::vector<Build_Object*> makers = leaving; // stamina may run out before the others go, too
    // Counts the worst case. A house that makes nothing might ease the balance by leaving, but the
    // sale can stop before its turn, so only makers and custom parts are tested.
    std::erase_if(makers, [](const Build_Object* object) {
        return searchImageElcMake(object->object_id, object->grade) <= 0 && !isCustomPart(*object);
    });
    return town.wouldStarve(makers);
}

void gameScene::button_design_sell_Action(engine::Widget*)
{
    const std::vector<Build_Object*> selected = named();
    // Objects without a server id don't count. If the selection holds no others, the button does
    // nothing.
    if (!isFreeOf(BLOCK_LESSON | BLOCK_REPLY) || selected.empty()) {
        return;
    }
    // One custom part among the selected objects refuses the whole sale, before any sum is made.
    if (std::ranges::any_of(selected, [](const Build_Object* object) { return isCustomPart(*object); })) {
        refuse(*this, "ls01073", "カスタムパーツは売却できません。");
        return;
    }
    // Summed in 64 bits, as many dear buildings together could pass the range of an int.
    std::int64_t coins = 0;
    for (const Build_Object* object : selected) {
        coins += searchImageCoinSell(object->object_id, object->grade);
    }
    // Tested on the whole selection before the question is put, so the player isn't asked about a
    // sale that would be turned down.
    if (starvesTown(*this, selected)) {
        showNotElcSell();
        return;
    }
    ask(*this, {DIALOG_SELL, DIALOG_SELL_ALL, localText("ls00097", "売却"), localText("ls00098", "売却確認")},
        *selected.front(), selected.size() > 1, coins);
}

void gameScene::button_design_coin_Action(engine::Widget*)
{
    const std::vector<Build_Object*> selected = named();
    if (!isFreeOf(BLOCK_LESSON | BLOCK_REPLY) || selected.empty()) {
        return;
    }
    std::int64_t points = 0;
    for (const Build_Object* object : selected) {
        if (isCustomPart(*object)) {
            refuse(*this, "ls01074", "カスタムパーツはポイント交換できません。");
            return;
        }
        // The first object that can't be exchanged ends the loop with a refusal, and the points
        // added so far are dropped.
        if (!canRecycle(object->object_id)) {
            refuse(*this, "ls00099", "ショップでコインで買える建物は、ポイントに変換できません。");
            return;
        }
        points += searchImagePointsSell(object->object_id, object->grade);
    }
    if (starvesTown(*this, selected)) {
        showNotElcPoint();
        return;
    }
    ask(*this,
        {DIALOG_EXCHANGE, DIALOG_EXCHANGE_ALL, localText("ls00100", "ポイント変換"),
         localText("ls00091", "確認")},
        *selected.front(), selected.size() > 1, points);
}

void gameScene::build_sell()
{
    Price price;
    // Reports what really left the town, which may be less than what was selected, together with
    // the summed price. The price is filled by the call, so it has to be declared before it.
    if (const std::vector<int> sold = sellSelection(*this, ACTION_SELL, price); !sold.empty()) {
        game_cont->user_build_sell(sold, price);
    }
}

void gameScene::build_sell_point()
{
    Price price;
    // The same way as build_sell. The action alone makes salePrice give recycle points in place of
    // coins and leave out the award for selling.
    if (const std::vector<int> sold = sellSelection(*this, ACTION_EXCHANGE, price); !sold.empty()) {
        game_cont->user_build_rpoint(sold, price);
    }
}

// ---- colours ----

void gameScene::button_design_color_Action(engine::Widget*)
{
    if (!isFreeOf(BLOCK_LESSON | BLOCK_REPLY)) {
        return;
    }
    const std::string title = localText("ls00092", "カラー変更");
    // The button can be pressed while colours are still locked, and then the notice says what is
    // wanted.
    if (!UnlockCheck(ACTION_COLOR)) {
        showNotice(this, Z_CARD,
                   {.kind = DIALOG_NOTICE, .title = title, .message = lockedText(ACTION_COLOR)});
        return;
    }
    const std::vector<Build_Object*> selected = named();
    // Counts only objects with a server id, so none at all ends in the refusal as well as two or
    // more.
    if (selected.size() == 1) {
        const Build_Object& object = *selected.front();
        auto dialog = gameDialog::create(DIALOG_COLOR, title, "");
        dialog->buildObjectID(object.object_id);
        // The dialog's X and Y carry the grade and the colour here, not a cell.
        dialog->buildObjectX(object.grade);
        dialog->buildObjectY(object.color);
        dialog->sellPrice(object.color);
        dialog->showOn(this, Z_CARD);
        setOneMissionTenma(GUIDE_COLOR);
    } else {
        refuse(*this, "ls00101", "カラー変更は建物単体の選択のみ可能です。");
    }
    // Reached after the dialog and after the refusal alike, but not after the early returns above.
    playSound(SE_DECIDE);
}

void gameScene::changeBuildColor(int color, const Price& price)
{
    for (Build_Object* object : named()) {
        setEffectSingle(EFFECT_RECOLORED, object->grid_x, object->grid_y, 0, 0, object->grid_w);
        // Set before the picture is refreshed, so that the refresh finds the new colour in the
        // object.
        object->color = color;
        refreshPicture(*this, *object);
        showPoints(*this, *object, ACTION_COLOR);
        // One request for each object, and each carries the full price that was handed in.
        game_cont->user_build_color(object->instance_id, color, price);
    }
}

// The buttons count from 1 and the colours from 0, so this one and the three below stand for 0 to
// 3. They leave the price to the default of changeBuildColor.
void gameScene::button_design_color1_Action(engine::Widget*)
{
    changeBuildColor(0);
    playSound(SE_DECIDE);
}

void gameScene::button_design_color2_Action(engine::Widget*)
{
    changeBuildColor(1);
    playSound(SE_DECIDE);
}

void gameScene::button_design_color3_Action(engine::Widget*)
{
    changeBuildColor(2);
    playSound(SE_DECIDE);
}

void gameScene::button_design_color4_Action(engine::Widget*)
{
    changeBuildColor(3);
    playSound(SE_DECIDE);
}
