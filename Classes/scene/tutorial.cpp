#include "scene/tutorial.h"

#include "dialogs/game_dialog.h"
#include "engine/director.h"
#include "engine/sprite.h"
#include "net/connection.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/text.h"
#include "scene/camera.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/touch_gate.h"
#include "scene/town_widgets.h"

#include <algorithm>

// The lessons that make a new player mayor. tutorial_num says how far the player has got; whoever sees what a
// step waits for calls tutorial_check.

namespace {

constexpr int kMapArrowZ = 1;
constexpr int kMenuArrowY = 80;
constexpr int kHouse = 1, kCoinPicture = 2;
constexpr int kCoinsDue = 907'200'000; // work_frames: as if it had worked for a year
constexpr int kNone = -1;

struct Line
{
    int lesson = 0, index = 0;
};

enum ArrowMove { LEAVE, HIDE, SHOW };
constexpr int kAtBuildButton = -230; // from the right edge

struct Step
{
    int number;
    int progress; // reported to the server; kNone nothing
    int lesson, firstLine, lines;
    ArrowMove arrow;
    int x, y;
    int next;
};
constexpr Step kSteps[] = {
    {0, 0, 1, 0, 3, LEAVE, 0, 0, 1},          {1, 1, 2, 0, 1, LEAVE, 0, 0, 2},
    {2, kNone, 2, 1, 2, HIDE, 300, 160, 3},   {3, kNone, 2, 3, 2, SHOW, 300, 120, 4},
    {4, kNone, 2, 5, 1, HIDE, 300, 160, 5},   {5, 5, 3, 0, 2, HIDE, 0, 0, 6},
    {6, 6, 4, 0, 1, LEAVE, 0, 0, 7},          {7, 7, 4, 1, 2, HIDE, kAtBuildButton, 80, 8},
    {8, kNone, 5, 0, 1, HIDE, 0, 0, 9},       {9, 9, 6, 0, 1, HIDE, kAtBuildButton, 80, 10},
    {10, kNone, 6, 1, 1, HIDE, 300, 160, 11}, {11, 11, 7, 0, 1, HIDE, 300, 160, 12},
    {12, 12, 7, 1, 1, LEAVE, 0, 0, 13},       {13, 13, 8, 0, 2, HIDE, kAtBuildButton, 80, 15},
    {15, 15, 9, 0, 2, HIDE, 0, 0, 16},        {16, 16, 9, 2, 1, HIDE, kAtBuildButton, 80, 17},
    {18, 19, 10, 0, 3, HIDE, 300, 160, 19},   {19, 20, 0, 0, 0, LEAVE, 0, 0, TUTORIAL_MAX},
    {21, kNone, 8, 1, 2, LEAVE, 0, 0, 22},    {22, 22, 9, 0, 2, HIDE, kAtBuildButton, 80, 8},
};

// What the guide says, with the motion that goes with it.
std::string getTurorialMessage(int lesson, int index)
{
    for (const picojson::value& row : masterRows("master_tutorial")) {
        const std::string reaction = trim(columnText(row, "reaction"));
        mynetdata->chara_motion = "motion_dl/" + (reaction.empty() ? "speak" : reaction);
        if (columnInt(row, "tutorial_step") == lesson && columnInt(row, "tutorial_index") == index) {
            if (std::string message = columnLocalText(row, "message"); !message.empty()) {
                return message;
            }
            break;
        }
    }
    return "step:" + std::to_string(lesson) + " index:" + std::to_string(index);
}

const Build_Object* placedObject(bool fits(const Build_Object&), bool newestFirst = false)
{
    const auto matches = [&](const auto& object) { return fits(*object); };
    if (newestFirst) {
        const auto found = std::find_if(build_objects.rbegin(), build_objects.rend(), matches);
        return found == build_objects.rend() ? nullptr : found->get();
    }
    const auto found = std::find_if(build_objects.begin(), build_objects.end(), matches);
    return found == build_objects.end() ? nullptr : found->get();
}

bool isHouse(const Build_Object& object)
{
    return object.object_id == kHouse;
}

bool givesCoins(const Build_Object& object)
{
    return searchImageObjetId(object.object_id) == kCoinPicture;
}

bool isFactory(const Build_Object& object)
{
    return searchImageBuildCategoryType(object.object_id) == CATEGORY_FACTORY;
}

void pointAtCell(gameScene& town, Cell cell, int raise, int z = kMapArrowZ)
{
    const engine::Vec2 place = screenPointOf(cell);
    town.tutorial_arraw(true, int(place.x), int(place.y) + raise, z);
}

void pointAtObject(gameScene& town, const Build_Object* object, int raise, int z = kMapArrowZ)
{
    if (object) {
        pointAtCell(town, {object->grid_x, object->grid_y}, raise, z);
    }
}

// The house just built is still about to join the others.
void makeCoinsDue()
{
    for (const auto* objects : {&build_objects, &building_objects}) {
        const auto house = std::find_if(objects->begin(), objects->end(),
                                        [](const auto& object) { return givesCoins(*object); });
        if (house != objects->end()) {
            (*house)->work_frames = kCoinsDue;
            return;
        }
    }
}

// Where the house is to be moved to, marked on the ground.
void showTarget(gameScene& town)
{
    const bool choosing = !town.widgets->Button_design_end || !town.widgets->Button_design_end->visible();
    const bool inHand = mydata->list_index >= 0;
    engine::Node* mark = town.fieldLayer->child(TAG_TARGET_MARK);
    bool shown = false;
    if (mynetdata->tutorial_num == 9) {
        shown = inHand && choosing == mydata->design_moved;
    } else {
        shown = inHand && !placedObject([](const Build_Object& object) {
                    return isHouse(object) && object.grid_x == mydata->tutorial_cell_x &&
                           object.grid_y == mydata->tutorial_cell_y;
                });
        if (inHand && !shown && mark) {
            mark->setVisible(false);
        }
    }
    if (shown) {
        const Cell cell{mydata->tutorial_cell_x, mydata->tutorial_cell_y};
        pointAtCell(town, cell, 60);
        if (mark) {
            mark->setPosition(fieldPointOf(cell) + engine::Vec2{kFieldOffset, kFieldOffset});
            mark->setVisible(true);
        }
    } else if (choosing && mark) {
        mark->setVisible(false);
    }
}

// What a lesson doesn't take isn't offered either.
void hideRefused(const gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    showNodes({widgets.Button_Big_Cancel, widgets.Button_build_close, widgets.Button_design_rotate,
               widgets.Button_design_add, widgets.Button_design_strage},
              false);
    if (mydata->scene_mode == SCENE_BUILD_PLACE) {
        showNodes({widgets.Button_design_delete}, false);
    }
}

} // namespace

int arrowInMenu(int step)
{
    switch (step) {
    case 2:
    case 13:
    case 15:
    case 17:
        return 155; // build
    case 8:
    case 10:
        return 235; // design
    default:
        return 0;
    }
}

void pointAtMenu(gameScene& town)
{
    if (town.menuOpen) {
        const int width = int(engine::director().visibleSize().width);
        town.tutorial_arraw(true, width - arrowInMenu(mynetdata->tutorial_num), kMenuArrowY, Z_ARROW);
    } else if (town.widgets->Button_Menu) {
        town.tutorial_arraw(true, int(town.widgets->Button_Menu->x()) - 50,
                            int(town.widgets->Button_Menu->y()) + 80, Z_ARROW);
    }
}

void gameScene::tutorial_check(bool on)
{
    const auto step = std::find_if(std::begin(kSteps), std::end(kSteps),
                                   [](const Step& each) { return each.number == mynetdata->tutorial_num; });
    if (!on || step == std::end(kSteps)) {
        return;
    }
    if (step->progress != kNone) {
        game_cont->tutorial_prize(step->progress);
    }
    std::string lines[3];
    for (int i = 0; i < step->lines; ++i) {
        lines[i] = getTurorialMessage(step->lesson, step->firstLine + i);
    }
    if (step->lines > 0) {
        tutorial_message_show(lines[0], lines[1], lines[2]);
    }
    mynetdata->tutorial_num = step->next;
    if (step->arrow != LEAVE) {
        const int x = step->x < 0 ? int(engine::director().visibleSize().width) + step->x : step->x;
        tutorial_arraw(step->arrow == SHOW, x, step->y, Z_ARROW);
    }
    switch (step->number) {
    case 5:
        makeCoinsDue();
        break;
    case 11:
    case 12:
        if (engine::Node* mark = fieldLayer->child(TAG_TARGET_MARK)) {
            mark->setVisible(false);
        }
        break;
    case 19:
        present_count_change(1);
        if (mynetdata->popup_check == START_WAITING) { // the town had grown before the game was left
            mynetdata->popup_check = START_BONUS;
        }
        break;
    default:
        break;
    }
}

void gameScene::tutorial_message_show(const std::string& first, const std::string& second,
                                      const std::string& third)
{
    auto dialog =
        gameDialog::create(DIALOG_GUIDE_TALK, localText("ls00162", "チュートリアル"), first, second);
    dialog->m_extra2 = third;
    dialog->showOn(this, Z_TALK);
}

// The place is set only when it is new, so that the arrow goes on bobbing.
void gameScene::tutorial_arraw(bool show, int x, int y, int z)
{
    if (!tutorialArrow) {
        return;
    }
    tutorialArrow->setVisible(show);
    tutorialArrow->setZ(z);
    if (x != tutorial_arrow_x || y != tutorial_arrow_y || mynetdata->tutorial_num == 2) {
        tutorialArrow->setPosition(float(x), float(y));
        tutorial_arrow_x = x;
        tutorial_arrow_y = y;
    }
}

// The arrow follows what it points at while the map moves under it.
void gameScene::view_update_tutorial()
{
    if (mynetdata->tutorial_num < TUTORIAL_MAX) {
        hideRefused(*this);
    }
    switch (mynetdata->tutorial_num) {
    case 6:
        pointAtObject(*this, placedObject(givesCoins), 120);
        break;
    case 8:
    case 10:
        if (mydata->scene_mode == SCENE_DESIGN) {
            pointAtObject(*this, placedObject(isHouse, true), 80);
        }
        break;
    case 9:
    case 11:
        showTarget(*this);
        break;
    case 21:
        if (!isDialogOpen()) {
            pointAtObject(*this, placedObject(isFactory), 80, Z_ARROW);
        }
        break;
    default:
        break;
    }
}
