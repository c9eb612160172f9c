// What a dialog's OK costs the player, and the building that it acts on.
#include "editor/edit.h"
#include "records/build_object.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/notice.h"

bool gameDialog::affords(const Price& price)
{
    const Short lack = shortOf(price);
    // A lack of stamina passes here without a notice; pays() still leaves the last word to the
    // town.
    if (lack == Short::Nothing || lack == Short::Stamina) {
        return true;
    }
    showNotice(this, Z_FRONT, shortageNotice(lack));
    return false;
}

bool gameDialog::pays(const Price& price)
{
    gameScene* town = gameScene::sharedGameScene();
    return town && affords(price) && town->pays(price);
}

Build_Object* gameDialog::selectedBuilding()
{
    return selectedObject();
}

Build_Object* gameDialog::shownBuilding()
{
    // Falls back to the first building when none is selected, and gives null when there are no
    // buildings.
    Build_Object* selected = selectedBuilding();
    return selected || build_objects.empty() ? selected : build_objects.front().get();
}
