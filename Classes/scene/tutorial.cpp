/*
 * Runs the guided lessons: it works out where the next tap belongs, points an arrow there and
 * reports ended lessons to the server. In each frame view_update_tutorial hides what is refused,
 * lets goOn end lessons that need no tap, then places mark and arrow. tutorial_check ends a
 * lesson: it notes the report in lessons_untold, shows the guide's lines and moves tutorial_num
 * on. Answers to requests come in through deedAnswered and deedRefused; a refusal sets
 * tutorial_num back and raises lesson_refused, which goOn acts on once no dialog is open.
 */
#include "scene/tutorial.h"

#include "engine/button.h"
#include "engine/director.h"
#include "engine/sprite.h"
#include "net/connection.h"
#include "phone/game_sound.h"
#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/dialog_kinds.h"
#include "records/grid.h"
#include "records/lessons.h"
#include "records/localized_string.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/scene_data.h"
#include "records/session.h"
#include "records/shop_records.h"
#include "records/text.h"
#include "records/town.h"
#include "scene/camera.h"
#include "scene/game_dialog.h"
#include "scene/game_scene.h"
#include "scene/nodes.h"
#include "scene/town_widgets.h"

#include <algorithm>
#include <cstdlib>
#include <optional>

// Whoever sees what a lesson waits for calls tutorial_check. What needs no tap, and the arrow, are looked
// after here in each frame.

namespace {

// Twice this still fits in a 32-bit int, three times would not.
constexpr int kCoinsDue = 907'200'000; // work_frames: as if it had worked for a year

constexpr int kMapArrowZ = 1;
constexpr int kAboveHouse = 80, kAboveCoin = 120, kAboveTarget = 60;
constexpr engine::Vec2 kFirstCard{90, -110}; // of the shop, from the upper left corner
constexpr float kMenuWidth = 110, kStatusBar = 45, kArrowHeight = 100; // with its bounce

// What the guide says, with the motion that goes with it.
std::string getTurorialMessage(int lesson, int index)
{
    for (const picojson::value& row : masterRows("master_tutorial")) {
        const std::string reaction = trim(columnText(row, "reaction"));
        // Set before the row is tested, so the row that ends the loop leaves its motion behind,
        // even when its message is empty. A row without a reaction gets "motion_dl/speak".
        mynetdata->chara_motion = "motion_dl/" + (reaction.empty() ? "speak" : reaction);
        if (columnInt(row, "tutorial_step") == lesson && columnInt(row, "tutorial_index") == index) {
            if (std::string message = columnLocalText(row, "message"); !message.empty()) {
                return message;
            }
            break;
        }
    }
    // Stands in for a text that is absent or empty, so the guide still says something: lesson 3,
    // index 1 gives "step:3 index:1".
    return "step:" + std::to_string(lesson) + " index:" + std::to_string(index);
}

bool givesCoins(const Build_Object& object)
{
    return object.object_id == lessonNumber(LESSON_PLACE_HOUSE).building.object_id;
}

bool isFactory(const Build_Object& object)
{
    return searchImageBuildCategoryType(object.object_id) == CATEGORY_FACTORY;
}

Build_Object* placedObject(bool fits(const Build_Object&))
{
    // Searches from the front and so takes the first match, while lessonHouse searches from the
    // back. The list keeps ownership: the pointer is good only until the object leaves the list.
    const auto found = std::ranges::find_if(build_objects, [&](const auto& object) { return fits(*object); });
    return found == build_objects.end() ? nullptr : found->get();
}

void makeCoinsDue()
{
    if (Build_Object* house = placedObject(givesCoins)) {
        house->work_frames = kCoinsDue;
    }
}

// ---- the arrow ----

// Where the next tap belongs, on the screen.
struct Goal
{
    engine::Vec2 place;
    int z = Z_ARROW;
};

std::optional<Goal> above(const gameScene& town, const engine::Widget* button)
{
    if (!button || !button->visible()) {
        return {};
    }
    const engine::Size size = button->size();
    // The arrow's point lies in the middle of the width at four fifths of the height: on a button
    // of 80 by 50 that is (40, 40), before the change to screen coordinates. The cap in the next
    // line keeps the arrow whole: on a screen 640 high, y stays at or below 540.
    const engine::Vec2 place = town.fromStage(button->toStage({size.width / 2, size.height * 0.8f}));
    return Goal{{place.x, std::min(place.y, engine::director().visibleSize().height - kArrowHeight)}};
}

// Under the menus, but whole, also where the status bar lies. When the map was scrolled away, at the side to
// which it must go back.
std::optional<Goal> above(Cell cell, int raise)
{
    const engine::Size screen = engine::director().visibleSize();
    const engine::Vec2 place = screenPointOf(cell) + engine::Vec2{0, float(raise)};
    if (place.x > 0 && place.x < screen.width && place.y > 0 && place.y < screen.height) {
        const float highest = screen.height - kArrowHeight;
        // With a screen 640 high, highest is 540. A place at y 400 gets the low z and passes under
        // the menus; one at 520 is above 495, where the status bar would cover it, and gets
        // Z_ARROW; one at 600 is also pulled down to 540.
        return Goal{{place.x, std::min(place.y, highest)},
                    place.y > highest - kStatusBar ? int(Z_ARROW) : kMapArrowZ};
    }
    // On a screen of 960 by 640 a place at (-200, 300) becomes (110, 300), at the left side. The
    // clamp needs a lower bound no greater than the upper, so the screen must be at least 220 each
    // way.
    return Goal{{std::clamp(place.x, kMenuWidth, screen.width - kMenuWidth),
                 std::clamp(place.y, kMenuWidth, screen.height - kMenuWidth)},
                kMapArrowZ};
}

std::optional<Goal> above(const Build_Object* object, int raise)
{
    return object ? above(Cell{object->grid_x, object->grid_y}, raise) : std::nullopt;
}

std::optional<Goal> inMenu(const gameScene& town, const engine::Widget* button)
{
    // With the menu closed the button can't be tapped yet, so the arrow points at the menu button
    // first and moves on in the frame after the menu opens.
    return above(town, town.menuOpen ? button : town.widgets->Button_Menu);
}

std::optional<Goal> inDialog(const gameScene& town, const gameDialog& dialog)
{
    const bool product = lesson().waits == FOR_PRODUCT_CARD || lesson().waits == FOR_PRODUCT;
    // The guide's own talk gets no arrow. Other dialogs get one only if they are the build dialog
    // or the lesson waits for a product.
    if (dialog.m_type == DIALOG_GUIDE_TALK || (dialog.m_type != DIALOG_BUILD && !product)) {
        return {};
    }
    // The order is the preference: a product button that is hidden or disabled is passed over, and
    // the OK button comes last.
    for (const char* name : {"Button_product_a", "Button_product_b", "Button_dialog_ok"}) {
        const auto* button = dialog.part<engine::Button>(name);
        if (button && button->visible() && button->enabled()) {
            return above(town, button);
        }
    }
    return {};
}

std::optional<Goal> toBuild(const gameScene& town)
{
    switch (mydata->scene_mode) {
    case SCENE_PLAY:
        return mayBuild() ? inMenu(town, town.widgets->Button_Build) : std::nullopt;
    case SCENE_BUILD_LIST:
        // The card's place is counted from the top edge while y grows upward, so the height is
        // added: 640 high gives (90, 530).
        return Goal{kFirstCard + engine::Vec2{0, engine::director().visibleSize().height}};
    case SCENE_BUILD_PLACE:
        return above(town, town.widgets->Button_design_end);
    default:
        return {};
    }
}

std::optional<Goal> toMove(const gameScene& town)
{
    switch (mydata->scene_mode) {
    case SCENE_PLAY:
        return inMenu(town, town.widgets->Button_Design);
    case SCENE_DESIGN:
        return above(lessonHouse(), kAboveHouse);
    case SCENE_DESIGN_SELECTED:
        // First the arrow shows where the house should go; once it is near enough, the button that
        // ends the move.
        return isHouseNear() ? above(town, town.widgets->Button_design_end)
                             : above(lesson().target, kAboveTarget);
    default:
        return {};
    }
}

std::optional<Goal> nextTap(const gameScene& town)
{
    // A dialog in front takes the taps, so nothing behind it is pointed at, even when inDialog
    // finds no goal and the arrow disappears.
    if (const gameDialog* dialog = gameDialog::inFront()) {
        return inDialog(town, *dialog);
    }
    switch (lesson().waits) {
    case FOR_COIN:
        return above(placedObject(givesCoins), kAboveCoin);
    case FOR_PICKED_HOUSE:
    case FOR_MOVED_HOUSE:
        return toMove(town);
    case FOR_PRODUCT_CARD:
    case FOR_PRODUCT:
        // Reached only with no dialog open: the factory must be tapped first, then inDialog takes
        // over.
        return above(placedObject(isFactory), kAboveHouse);
    default:
        return lesson().allows(MAY_BUILD) ? toBuild(town) : std::nullopt;
    }
}

// Where the house is to be moved to, on the ground.
void markTarget(const gameScene& town)
{
    if (engine::Node* mark = town.fieldLayer->child(TAG_TARGET_MARK)) {
        mark->setPosition(fieldPointOf(lesson().target) + kFieldOffset);
        // Out of sight as soon as the house is near enough, the same moment at which toMove sends
        // the arrow to the end button.
        mark->setVisible(lesson().waits == FOR_MOVED_HOUSE && mydata->scene_mode == SCENE_DESIGN_SELECTED &&
                         !isHouseNear());
    }
}

// What a lesson doesn't take isn't offered either.
void hideRefused(const gameScene& town)
{
    TownWidgets& widgets = *town.widgets;
    // Nothing here shows these buttons again. It runs in each frame, so a button that other code
    // shows in the meantime is hidden again.
    showNodes({widgets.Button_Big_Cancel, widgets.Button_build_close, widgets.Button_design_rotate,
               widgets.Button_design_add, widgets.Button_design_strage, widgets.Button_change_build,
               widgets.Button_change_strage, widgets.Button_change_temp},
              false);
    // Only while a new building is being placed; in the design modes the delete button is left as
    // it is.
    if (mydata->scene_mode == SCENE_BUILD_PLACE) {
        showNodes({widgets.Button_design_delete}, false);
    }
}

void hideCancel()
{
    if (const gameDialog* dialog = gameDialog::inFront();
        dialog && !dialog->m_cancelCallback && !dialog->takesCancel()) {
        showNodes({dialog->part<engine::Button>("Button_dialog_cancel")}, false);
    }
}

// ---- from lesson to lesson ----

bool isAnswered(const char* deed)
{
    // A lesson without a deed needs no request and counts as answered at once; otherwise its
    // request must have left the queue.
    return !deed || !isQueued(deed);
}

// The server hears of a lesson when all before it are done there, too.
void tellServer()
{
    // Oldest first, stopping at the first lesson whose deed is still queued, so the reports keep
    // their order. With {2, 3, 4} untold and the deed of 3 queued, 2 is reported while 3 and 4
    // wait.
    std::vector<int>& untold = mynetdata->lessons_untold;
    while (!untold.empty() && isAnswered(lessonNumber(untold.front()).report.deed)) {
        game_cont->tutorial_prize(lessonNumber(untold.front()).report.progress);
        untold.erase(untold.begin());
    }
}

bool isNextDeed(const std::string& api)
{
    const std::vector<int>& untold = mynetdata->lessons_untold;
    // The deed may be null, which must not be compared with a string. tellServer runs after a
    // lesson is added or taken off here and removes those without a deed from the front, so the
    // first one left has a deed.
    return !untold.empty() && lessonNumber(untold.front()).report.deed == api;
}

void beginAgain(gameScene& town)
{
    // Called while scene_mode still tells that an object is in hand; setModeGame comes after it.
    if (mydata->scene_mode == SCENE_DESIGN_SELECTED) {
        town.build_save(false);
    }
    town.setModeGame();
    resumeLessons(town);
    // Cleared last, because tutorial_check, called through resumeLessons, reads it to cut the
    // guide's talk to its last line.
    mynetdata->lesson_refused = false;
}

// What needs no tap: the guide has been heard out, the town has grown.
void goOn(gameScene& town)
{
    // The guide's talk is a dialog too, so a lesson that waits for the guide ends only after the
    // talk is closed.
    if (isDialogOpen() || !mydata->townStands()) {
        return;
    }
    if (mynetdata->lesson_refused) {
        beginAgain(town);
        return;
    }
    if (mydata->scene_mode == SCENE_DESIGN && !lesson().allows(MAY_DESIGN)) {
        town.setModeGame(); // a house has been moved
    }
    switch (lesson().waits) {
    case FOR_GUIDE:
        town.tutorial_check(true);
        break;
    case FOR_PEOPLE:
        // Enough people isn't all: the lesson also waits until lvup_object_list is empty.
        town.tutorial_check(shown_town.population >= kPeopleWanted && lvup_object_list.empty());
        break;
    case FOR_FAREWELL:
        gameDialog::create(DIALOG_TUTORIAL_DONE, localText("ls00162", "チュートリアル"), "")
            ->showOn(&town, Z_TALK);
        playSound(SE_FANFARE);
        break;
    default:
        break;
    }
}

} // namespace

Build_Object* lessonHouse()
{
    // New objects stand at the end of the list, so the search runs backwards to find the newest of
    // this kind.
    const auto house = std::find_if(build_objects.rbegin(), build_objects.rend(), [](const auto& object) {
        return object->object_id == lesson().building.object_id;
    });
    return house == build_objects.rend() ? nullptr : house->get();
}

bool isHouseNear()
{
    const Build_Object* house = lessonHouse();
    // One cell off in either direction will do, diagonals included: for a target at (10, 10), (11,
    // 9) is near and (12, 10) is not.
    return house && std::abs(house->grid_x - lesson().target.x) <= 1 &&
           std::abs(house->grid_y - lesson().target.y) <= 1;
}

// The new house brings its people only once it is counted.
bool mayBuild()
{
    return lesson().allows(MAY_BUILD) &&
           (lesson().waits != FOR_PEOPLE ||
            (mydata->frame_step > mynetdata->tutorial_sub && !mynetdata->satisfaction_dirty &&
             shown_town.population < kPeopleWanted));
}

void resumeLessons(gameScene& town)
{
    mynetdata->tutorial_num = lessonAfterReport(mynetdata->tutorial_num);
    // Must come before the list is cleared, since it can add the lesson it ends to that list.
    town.tutorial_check(!tutorialDone());
    mynetdata->lessons_untold.clear(); // what is left there was answered long ago
}

void deedAnswered(const std::string& api)
{
    if (isNextDeed(api)) {
        std::vector<int>& untold = mynetdata->lessons_untold;
        game_cont->tutorial_prize(lessonNumber(untold.front()).report.progress);
        // Erased before tellServer runs, or the same lesson would be reported twice. The call then
        // looks at the lessons that waited behind this one.
        untold.erase(untold.begin());
        tellServer();
    }
}

void deedRefused(const std::string& api)
{
    if (isNextDeed(api)) {
        // Reads the front of the list, so it must come before the clear. The guide's talks are
        // closed below because goOn waits for open dialogs before it begins the lesson again.
        mynetdata->tutorial_num = reportedBefore(mynetdata->lessons_untold.front());
        mynetdata->lessons_untold.clear();
        mynetdata->lesson_refused = true;
        gameDialog::closeAll([](const gameDialog& dialog) { return dialog.m_type == DIALOG_GUIDE_TALK; });
    }
}

void gameScene::tutorial_check(bool on)
{
    // Held from before tutorial_num changes, so the tests at the end still ask about the lesson
    // that ended, not the one that follows.
    const Lesson& ended = lesson();
    if (!on || ended.waits == FOR_NOTHING) {
        return;
    }
    if (ended.report.progress != kNoReport) {
        mynetdata->lessons_untold.push_back(ended.id);
        tellServer();
    }
    // After a refusal only the last line, with what is to be done: the praise before it was heard.
    const int heard = mynetdata->lesson_refused ? std::max(ended.talk.lines - 1, 0) : 0;
    std::string lines[3];
    for (int i = heard; i < ended.talk.lines; ++i) {
        // There is room for three lines, so a talk may have no more. After a refusal, a talk of
        // three lines with first at 5 reads only index 7 and puts it in lines[0]; the other two
        // stay empty.
        lines[i - heard] = getTurorialMessage(ended.talk.part, ended.talk.first + i);
    }
    if (ended.talk.lines > 0) {
        tutorial_message_show(lines[0], lines[1], lines[2]);
    }
    mynetdata->tutorial_num = ended.next;
    if (ended.id == LESSON_PLACE_HOUSE) {
        makeCoinsDue();
    } else if (ended.id == LESSON_FAREWELL) {
        present_count_change(1);
        if (mynetdata->popup_check == START_WAITING) { // the town had grown before the game was left
            mynetdata->popup_check = START_BONUS;
        }
    }
}

void gameScene::tutorial_message_show(const std::string& first, const std::string& second,
                                      const std::string& third)
{
    auto dialog =
        gameDialog::create(DIALOG_GUIDE_TALK, localText("ls00162", "チュートリアル"), first, second);
    // create takes two texts here, so the third is handed over separately, before the dialog is
    // shown.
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
    if (x != tutorial_arrow_x || y != tutorial_arrow_y) {
        tutorialArrow->setPosition(float(x), float(y));
        tutorial_arrow_x = x;
        tutorial_arrow_y = y;
    }
}

void gameScene::view_update_tutorial()
{
    if (lesson().waits == FOR_NOTHING) {
        showNodes({tutorialArrow}, false);
        return;
    }
    if (!tutorialDone()) {
        hideRefused(*this);
    }
    hideCancel();
    // May end a lesson or open a dialog, so it runs before the mark and the arrow, which then fit
    // the new state in the same frame.
    goOn(*this);
    markTarget(*this);
    if (const std::optional<Goal> goal = nextTap(*this)) {
        // Cutting to whole numbers keeps tiny shifts from counting as a new place: 120.2 and 120.7
        // both give 120, and the bobbing isn't disturbed.
        tutorial_arraw(true, int(goal->place.x), int(goal->place.y), goal->z);
    } else {
        showNodes({tutorialArrow}, false);
    }
}
