// The question before buildings become one.
#include "editor/combining.h"
#include "dialogs/kinds.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue_lookups.h"
#include "records/combine_records.h"
#include "records/session.h"
#include "scene/game_scene.h"
#include "widgets/pictures.h"

#include <array>

namespace {

constexpr float kMaterialWidth = 115.2f, kResultWidth = 144;

void showObject(engine::Sprite& sprite, int id, float width)
{
    setObjectPicture(sprite, id, 1, 1, {width, 0});
    sprite.setVisible(true);
}

// The layout has two rows of two; fewer materials stand in their middle.
void arrange(const std::array<engine::Sprite*, 4>& places, std::size_t count)
{
    const auto [first, second, third, fourth] = places;
    // The places are worked out from one another, so with one missing the layout stays as it is.
    if (!first || !second || !third || !fourth) {
        return;
    }
    // Two materials stand side by side, halfway between the rows: heights 200 and 100 become 150.
    // The hidden third and fourth keep their places.
    if (count == 2) {
        first->setPosition(first->x(), (first->y() + third->y()) / 2);
        second->setPosition(second->x(), (second->y() + fourth->y()) / 2);
    } else if (count == 3) {
        // The first moves to the middle of its row, the other two take the row of the third and
        // fourth. The order counts: the first needs the second's old place, and the second needs
        // the third's before that one moves on.
        first->setPosition((first->x() + second->x()) / 2, first->y());
        second->setPosition(third->position());
        third->setPosition(fourth->position());
    }
}

} // namespace

// combine_value picks the recipe; an index outside the table leaves the dialog unfilled.
void buildCombineQuestion(gameDialog& dialog)
{
    const int index = mynetdata->combine_value;
    if (index < 0 || index >= int(master_combine_data.size())) {
        return;
    }
    const MASTERCOMBINE_DATA& recipe = *master_combine_data[std::size_t(index)];
    dialog.setText("Message", searchImageBuildName(recipe.result_object_id));
    dialog.setTexts({{"Message2", "ls01127", "建物を合成します。よろしいですか？"},
                     {"Message3", "ls01128", "※注意 合成した建物は無くなります。"},
                     {"Message2_Copy", "ls01138", "合成します。"}});

    std::array<engine::Sprite*, 4> places{};
    for (std::size_t i = 0; i < places.size(); ++i) {
        places[i] = dialog.part<engine::Sprite>("Build_Object" + std::to_string(i + 1));
        // Parts are numbered from 1, materials from 0. Places beyond the recipe's materials are
        // hidden but keep their pointer, because arrange() wants all four.
        if (places[i] && i < recipe.object_ids.size()) {
            showObject(*places[i], recipe.object_ids[i], kMaterialWidth);
        } else if (places[i]) {
            places[i]->setVisible(false);
        }
    }
    arrange(places, recipe.object_ids.size());
    if (auto* result = dialog.part<engine::Sprite>("Combine_Object")) {
        showObject(*result, recipe.result_object_id, kResultWidth);
    }
    dialog.setCheckBox();
}

// Nothing is combined unless OK is lit, and button_ok_Action() follows only when
// combineBuildings() succeeds.
int combine(gameDialog& dialog)
{
    gameScene* town = gameScene::sharedGameScene();
    if (town && dialog.m_okBright && combineBuildings(*town)) {
        town->button_ok_Action();
    }
    return SE_DECIDE;
}
