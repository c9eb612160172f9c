/*
 * Runs the tutorial from a table: each row of kLessons names a lesson, its successor, what it
 * waits for, what the player may do meanwhile and what is reported. lesson gives the row for
 * tutorial_num of the session, so that number is the only state of the course. lessonAfterReport
 * compares reported progress with the town and corrects it where the two disagree, with
 * isFulfilled and reportedBefore as its helpers.
 */
#include "records/lessons.h"

#include "records/scene_data.h"
#include "records/session.h"
#include "records/town.h"

#include <algorithm>
#include <iterator>

namespace {

constexpr decltype(Lesson::building) kHouse{1, TAB_HOUSES}, kFlowerBed{53, TAB_DECORATIONS},
    kShop{27, TAB_FACTORIES};
constexpr const char *kBuilt = "user_build_object2", *kMoved = "user_build_design2", *kCollected = "collect";

constexpr unsigned kAnswer = MAY_CANCEL | MAY_CLOSE;
constexpr unsigned kPlace = MAY_CLOSE | MAY_BUILD | MAY_DRAG;
constexpr unsigned kMove = kAnswer | MAY_DESIGN;
constexpr unsigned kGoodbye = kAnswer | MAY_LEAVE | MAY_ZOOM | MAY_HEAR;
constexpr unsigned kProduct = MAY_DESIGN | MAY_DRAG | MAY_LEAVE | MAY_ZOOM | MAY_HEAR;

// clang-format off
constexpr Lesson kLessons[] = {
    // lesson, the next, waits for, allows, talk, report, building, target
    {LESSON_WELCOME, LESSON_GREETING, FOR_TOWN_DATA, 0, {1, 0, 3}, {0}},
    {LESSON_GREETING, LESSON_OPEN_SHOP, FOR_GUIDE, 0, {2, 0, 1}, {1}},
    {LESSON_OPEN_SHOP, LESSON_CHOOSE_HOUSE, FOR_SHOP, MAY_BUILD, {2, 1, 2}, {}, kHouse},
    {LESSON_CHOOSE_HOUSE, LESSON_CONFIRM_HOUSE, FOR_CARD, MAY_BUILD, {2, 3, 2}, {}, kHouse},
    {LESSON_CONFIRM_HOUSE, LESSON_PLACE_HOUSE, FOR_CARD_OK, MAY_BUILD, {2, 5, 1}, {}, kHouse},
    {LESSON_PLACE_HOUSE, LESSON_FIRST_COIN, FOR_BUILDING, MAY_BUILD, {3, 0, 2}, {5, kBuilt}, kHouse},
    {LESSON_FIRST_COIN, LESSON_COIN_PRAISED, FOR_COIN, kAnswer, {4, 0, 1}, {6, kCollected}},
    {LESSON_COIN_PRAISED, LESSON_PICK_HOUSE, FOR_GUIDE, kAnswer, {4, 1, 2}, {7}},
    {LESSON_PICK_HOUSE, LESSON_MOVE_HOUSE, FOR_PICKED_HOUSE, kMove, {5, 0, 1}, {}, kHouse},
    {LESSON_MOVE_HOUSE, LESSON_PICK_AGAIN, FOR_MOVED_HOUSE, kMove, {6, 0, 1}, {9, kMoved}, kHouse, {19, 18}},
    {LESSON_PICK_AGAIN, LESSON_MOVE_AGAIN, FOR_PICKED_HOUSE, kMove, {6, 1, 1}, {}, kHouse},
    {LESSON_MOVE_AGAIN, LESSON_MOVING_PRAISED, FOR_MOVED_HOUSE, kMove, {7, 0, 1}, {11, kMoved}, kHouse, {19, 16}},
    {LESSON_MOVING_PRAISED, LESSON_FLOWER_BED, FOR_GUIDE, kAnswer, {7, 1, 1}, {12}},
    {LESSON_FLOWER_BED, LESSON_SHOP, FOR_BUILDING, kPlace, {8, 0, 2}, {13, kBuilt}, kFlowerBed},
    {LESSON_SHOP, LESSON_SHOP_PRAISED, FOR_BUILDING, kPlace, {9, 0, 2}, {15, kBuilt}, kShop},
    {LESSON_SHOP_PRAISED, LESSON_GROW, FOR_GUIDE, kAnswer, {9, 2, 1}, {16}},
    {LESSON_GROW, LESSON_GROWN, FOR_PEOPLE, kPlace | MAY_HEAR, {}, {}, kHouse},
    {LESSON_GROWN, LESSON_FAREWELL, FOR_GUIDE, kAnswer | MAY_HEAR, {10, 0, 3}, {19}},
    {LESSON_FAREWELL, LESSONS_DONE, FOR_FAREWELL, kGoodbye, {}, {20}},
    {LESSONS_DONE, LESSONS_DONE, FOR_NOTHING, MAY_ALL},
    {LESSON_CHOOSE_PRODUCT, LESSON_PRODUCT_CHOSEN, FOR_PRODUCT_CARD, kProduct | MAY_CANCEL, {8, 1, 2}},
    {LESSON_PRODUCT_CHOSEN, LESSONS_DONE, FOR_PRODUCT, kProduct | MAY_BUILD, {9, 0, 2}, {22}},
};
// clang-format on
static_assert(int{LESSONS_DONE} == TUTORIAL_MAX);

// What the lesson wants stands in the town already.
bool isFulfilled(const Lesson& lesson)
{
    // A building lesson needs the object anywhere, a moving lesson needs it on the target: a house
    // at (19, 18) fulfils LESSON_MOVE_HOUSE.
    return std::ranges::any_of(shown_town.objects, [&](const auto& object) {
        return object->object_id == lesson.building.object_id &&
               (lesson.waits != FOR_MOVED_HOUSE ||
                (object->grid_x == lesson.target.x && object->grid_y == lesson.target.y));
    });
}

} // namespace

const Lesson& lessonNumber(int number)
{
    const auto row = std::ranges::find(kLessons, number, [](const Lesson& one) { return int{one.id}; });
    // The row of LESSONS_DONE must exist, or an unknown number would recurse without end.
    return row == std::end(kLessons) ? lessonNumber(LESSONS_DONE) : *row;
}

const Lesson& lesson()
{
    // Before there is a session the course stands at its first lesson.
    return lessonNumber(mynetdata ? mynetdata->tutorial_num : LESSON_WELCOME);
}

bool tutorialDone()
{
    return mynetdata && mynetdata->tutorial_num >= LESSONS_DONE;
}

int lessonAfterReport(int progress)
{
    // The product lessons stand behind LESSONS_DONE in the table and lead back to it, so the last
    // of them is settled before the other checks.
    if (progress == LESSON_PRODUCT_CHOSEN) {
        return LESSONS_DONE;
    }
    const auto hasHouse = [](const auto& object) { return object->object_id == kHouse.object_id; };
    // Comes before the look ahead, which could otherwise return a later lesson that has no house
    // to work on.
    if (progress >= LESSON_PLACE_HOUSE && progress < LESSONS_DONE &&
        std::ranges::none_of(shown_town.objects, hasHouse)) {
        return reportedBefore(LESSON_PLACE_HOUSE); // it got lost: the next lessons are about it
    }
    // Takes the first match, so the rows up to LESSONS_DONE must stay in ascending order of id.
    const auto next = std::ranges::find_if(
        kLessons, [&](const Lesson& one) { return one.id > progress && one.report.progress != kNoReport; });
    // Lessons without a deed are not skipped. After LESSON_COIN_PRAISED the next with a report is
    // LESSON_MOVE_HOUSE, and if the house stands on its target already, that lesson is returned as
    // done.
    if (next != std::end(kLessons) && next->report.deed && isFulfilled(*next)) {
        return next->id; // only its report got lost
    }
    // LESSON_GROW has no report, so progress made in it still reads LESSON_SHOP_PRAISED; with
    // enough people in town the wait is left out.
    const bool grown = shown_town.population >= kPeopleWanted;
    return progress == LESSON_SHOP_PRAISED && grown ? LESSON_GROWN : progress;
}

int reportedBefore(int number)
{
    // Stays at the first row if no earlier lesson has a report. The loop keeps the last match,
    // which again relies on the order of the rows.
    const Lesson* found = kLessons;
    for (const Lesson& one : kLessons) {
        if (one.id < number && one.report.progress != kNoReport) {
            found = &one;
        }
    }
    return found->id;
}
