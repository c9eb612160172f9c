/*
 * Draws roads to fit their neighbours and adds up what the objects around a building do to its
 * income. setAllRoadGraphics is the refresh: it renews the town index, the road pictures, the
 * bonuses of custom parts and the table of influences. text_road_build_up_set reads that table and
 * finds 0 percent until a refresh has filled it. Neighbours come from the index as positions in
 * build_objects, so they hold just as long as that list is unchanged.
 */
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/grid.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"
#include "scene/town_widgets.h"
#include "town/objects.h"
#include "town/town_index.h"
#include "widgets/pictures.h"

#include <algorithm>
#include <map>

// What objects make of their neighbours: the shapes of roads and the income bonus.

namespace {

// Pictures of a road by its neighbours: 1 at x - 1, 2 at y - 1, 4 at y + 1, 8 at x + 1.
constexpr int kRoadPictures[16] = {0, 4, 3, 10, 1, 7, 6, 13, 2, 9, 8, 14, 5, 12, 11, 15};

constexpr engine::Color kMore{255, 244, 62}, kLess{222, 64, 150};

// Builds a number of four bits, one for each side with a road, in the order of `neighbours`. Roads
// at x - 1 and y - 1 give 1 + 2 = 3, and entry 3 is picture 10.
int roadPictureAt(Cell cell)
{
    const Cell neighbours[] = {
        {cell.x - 1, cell.y}, {cell.x, cell.y - 1}, {cell.x, cell.y + 1}, {cell.x + 1, cell.y}};
    std::size_t joined = 0;
    for (std::size_t i = 0; i < 4; ++i) {
        joined |= std::size_t(townIndex().roadAt(neighbours[i]) != nullptr) << i;
    }
    return kRoadPictures[joined];
}

// Those of a friend's town are his.
void addCustomParts()
{
    if (kept_town) {
        return;
    }
    MyNetData& net = *mynetdata;
    // Every refresh sums from the start; without the zeros the bonuses would grow with each call.
    net.bonus_collect = net.bonus_drop = net.bonus_recover = net.bonus_energy = 0;
    const auto add = [&net](const auto& object) {
        if (searchImageBuildCategory(object->object_id) != SUBCATEGORY_CUSTOM_ZONE) {
            return;
        }
        std::string type, detail;
        const int rate = searchImageCastumRate(object->object_id, type, detail);
        // A type that isn't one of the four gives a null pointer and adds nothing.
        int* bonus = type == "collect"   ? &net.bonus_collect
                     : type == "drop"    ? &net.bonus_drop
                     : type == "recover" ? &net.bonus_recover
                     : type == "energy"  ? &net.bonus_energy
                                         : nullptr;
        if (bonus) {
            *bonus += rate;
        }
    };
    for (const auto* objects : objectsOfTown()) {
        std::ranges::for_each(*objects, add);
    }
}

// Percent by the categories of the neighbour and of the building that has the use of it.
using Influences = std::map<std::pair<int, int>, int>;

Influences& influences()
{
    static Influences table;
    return table;
}

void readInfluences()
{
    influences().clear();
    for (const picojson::value& row : masterRows("master_object_influence")) {
        // try_emplace keeps the first row where a pair of categories comes twice.
        influences().try_emplace(
            {columnInt(row, "affect_sub_category"), columnInt(row, "effect_sub_category")},
            columnInt(row, "effect_rate"));
    }
}

} // namespace

// Walks the four sides of a square without its corners: width 2 at (5, 5) looks at x 5 and 6 in
// rows 4 and 7, and at y 5 and 6 in columns 4 and 7. The result is one shared list that the next
// call overwrites, so copy it to keep it.
const std::vector<int>& neighboursOf(int gx, int gy, int width)
{
    static std::vector<int> found;
    found.clear();
    const auto look = [](Cell cell) {
        townIndex().eachAt(cell, [](int i) {
            // A large neighbour touches several of these cells but must count once.
            if (std::find(found.begin(), found.end(), i) == found.end()) {
                found.push_back(i);
            }
        });
    };
    for (int i = 0; i < width; ++i) {
        look({gx + i, gy - 1});
        look({gx + width, gy + i});
        look({gx + i, gy + width});
        look({gx - 1, gy + i});
    }
    return found;
}

void gameScene::setAllRoadGraphics()
{
    // Has to come first, because the pictures below are chosen from what the index says about
    // roads.
    townIndex().changed();
    std::string picture;
    for (const auto& object : build_objects) {
        if (object->build_type == BUILD_ROAD) {
            searchImageName(picture, object->object_id, roadPictureAt({object->grid_x, object->grid_y}), 1,
                            1);
            object->setTexture(picture);
            object->setZOrder(0);
        }
    }
    addCustomParts();
    readInfluences();
}

int gameScene::text_road_build_up_set(int, int, int gx, int gy, int width, bool show, int object_id)
{
    constexpr int kLargest = 4;
    if (width < 1) {
        return 0;
    }
    if (!show && widgets->text_road_build_up) {
        widgets->text_road_build_up->setVisible(false);
    }
    const std::vector<int>& neighbours = neighboursOf(gx, gy, std::min(width, kLargest));
    const int category = searchImageBuildCategoryType(object_id) + 1;
    int percent = 0;
    for (const int i : neighbours) {
        const int affecting = searchImageBuildCategoryType(build_objects[std::size_t(i)]->object_id) + 1;
        // The neighbour's category comes first in the key, the building's own second. Rates add
        // up, so 10 and -4 make 6; a pair without a row adds nothing.
        if (const auto rate = influences().find({affecting, category}); rate != influences().end()) {
            percent += rate->second;
        }
    }
    if (show && widgets->text_road_build_up) {
        engine::Text& label = *widgets->text_road_build_up;
        if (percent == 0) {
            label.setVisible(false);
        } else {
            // A building without income, or with nothing around it, isn't given a visible label,
            // though the percent is still returned.
            if (!neighbours.empty() && searchImageCoinIn(object_id, 1, 0) != 0) {
                label.setVisible(true);
            }
            // to_string brings its own minus, so just the plus is added: "+12%" but "-5%".
            label.setText(localText("ls01043", "収益") + (percent > 0 ? "+" : "") + std::to_string(percent) +
                          "%");
            label.setTextColor(percent > 0 ? kMore : kLess);
        }
    }
    return percent;
}
