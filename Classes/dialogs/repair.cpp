// The question before a broken building is repaired.
#include "dialogs/kinds.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/actions.h"
#include "records/before.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/player_state.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/game_scene.h"
#include "town/effect_pool.h"
#include "town/harvest.h"

#include <algorithm>

namespace {

// Shows what a repair costs in coins and stamina, and carries it out when the player agrees. Both
// functions work out the cost from the same lookups, so the price shown and the price taken agree
// as long as the building and the tables stay the same. Once pays accepts the price, the building
// changes locally first and the request follows.
constexpr int kMostBreaks = 10;
constexpr float kPictureWidth = 180;

} // namespace

void buildRepairQuestion(gameDialog& dialog)
{
    if (const Build_Object* building = gameDialog::shownBuilding()) {
        dialog.setObjectPicture(dialog.m_buildObjectID, building->grade, building->color, kPictureWidth);
        dialog.setText("Build_price", formatNumber(searchImageRepair(building->object_id, building->grade)));
    }
    // The need is worked out once and kept in the function; the player's stamina is read anew at
    // each call.
    dialog.setText("Build_size", [needed = check_stamina_use(ACTION_REPAIR)] {
        return formatNumber(needed) + " / " + formatNumber(mynetdata->stamina);
    });
    dialog.setTexts({{"Message1", "ls02117", "コインとスタミナを使用して"},
                     {"Message2", "ls02118", "修理します。"},
                     {"Message3", "ls02119", "よろしいですか？"}});
    dialog.setButton("Button_dialog_use_coin", &gameDialog::button_dialog_ok_Action);
}

int repairBuilding(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    Build_Object* building = gameDialog::selectedBuilding();
    if (!town || !building) {
        return SE_DECIDE;
    }
    // The city hall points carry a minus because they are a gain among costs. asItStands must be
    // taken here, before the fields below change, or it would record the repaired building.
    const Price price{.coins = searchImageRepair(building->object_id, building->grade),
                      .cityhall_points = -cityhallPointsOf(ACTION_UPGRADE),
                      .stamina = check_stamina_use(ACTION_REPAIR),
                      .awards = {{AWARD_REPAIRED, 1}},
                      .changes = {asItStands(*building)}};
    if (!dialog.pays(price)) {
        return SE_DECIDE;
    }
    building->dirt_frames = 0;
    // Rises by one with each repair and stops at 10: 9 becomes 10, and 10 stays 10.
    building->break_count = std::min(building->break_count + 1, kMostBreaks);
    clearIcon(*building);
    game_cont->user_build_repair(building->instance_id, price);

    town->setEffectSingle(EFFECT_REPAIRED, building->grid_x, building->grid_y, 0, 20, building->grid_w);
    playSound(SE_BUILD2);
    showPoints(*town, *building, ACTION_UPGRADE);
    return SE_DECIDE;
}
