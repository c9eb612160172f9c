// The last question before buildings are sold or become recycle points.
#include "dialogs/kinds.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/dialog_kinds.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"
#include "scene/touch_gate.h"

namespace {

// Asks before buildings are sold or turned into recycle points, and does so when the player
// agrees. Each question has two forms: for a single building m_message is its name and m_extra the
// amount, while for a whole selection m_message is the amount itself. sellBuildings and
// exchangeBuildings don't tell these forms apart; they leave the choice of buildings to the town
// and clear the selection afterwards.
void showBuilding(gameDialog& dialog)
{
    if (const Build_Object* building = gameDialog::shownBuilding()) {
        dialog.setObjectPicture(building->object_id, building->grade, building->color);
    }
    dialog.setText("Object_name", dialog.m_message);
}

// What the sale leaves in hand and marked is put away.
void endSelection(gameScene& town)
{
    // Both callers come here after the town has done the sale or exchange, so the marks still
    // stand while it runs.
    ignoreGesture(false);
    mydata->design_moved = false;
    town.checkbuild_docking_clear();
}

} // namespace

void buildSaleQuestion(gameDialog& dialog)
{
    if (dialog.m_type == DIALOG_SELL) {
        showBuilding(dialog);
        // The amounts arrive as finished text; nothing is worked out here.
        dialog.setText("Selling_price", dialog.m_extra);
        dialog.setTexts({{"Message", "ls02120", "売却します。"},
                         {"Message_Copy", "ls02138", "よろしいですか？"},
                         {"Selling_price_Copy", "ls02092", "※注意"},
                         {"Selling_price_Copy_Copy", "ls02122", "売却した建築物はなくなります。"},
                         {"Message_Copy_Copy", "ls02121", "売却します"}});
    } else {
        dialog.setText("Selling_price", dialog.m_message);
        dialog.setTexts({{"Message", "ls10123", "選択した建築物を全て売却します。"},
                         {"Message_Copy", "ls00203", "よろしいですか？"},
                         {"Message_Copy_Copy", "ls10121", "売却します"}});
    }
    dialog.setCheckBox();
}

void buildExchangeQuestion(gameDialog& dialog)
{
    if (dialog.m_type == DIALOG_EXCHANGE) {
        showBuilding(dialog);
        // The points stand in m_extra, because showBuilding has used m_message for the name.
        dialog.setText("Point_text", dialog.m_extra);
        dialog.setTexts({{"Selling_price_Copy", "ls02088", "リサイクルポイントに変換"},
                         {"Selling_price_Copy_Copy_0", "ls02089", "します。よろしいですか？"},
                         {"Message", "ls02087", "※注意"},
                         {"Message_Copy", "ls02090", "交換した建築物はなくなります。"},
                         {"Selling_price_Copy_Copy_0_Copy", "ls02091", "交換します"}});
    } else {
        dialog.setText("Point_text", dialog.m_message);
        dialog.setTexts({{"Message", "ls10094", "選択した建築物を全てポイント変換します。"},
                         {"Message_Copy", "ls00203", "よろしいですか？"},
                         {"Message_Copy_Copy", "ls02091", "変換します"}});
    }
    dialog.setCheckBox();
}

int sellBuildings(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    // While m_okBright is false nothing is sold and the selection stays as it was. The sound is
    // returned either way.
    if (town && dialog.m_okBright) {
        town->build_sell();
        endSelection(*town);
    }
    return SE_COLLECT;
}

int exchangeBuildings(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    // The same condition as for a sale: without the town or a bright OK the marked buildings
    // remain marked.
    if (town && dialog.m_okBright) {
        town->build_sell_point();
        endSelection(*town);
    }
    return SE_DECIDE;
}
