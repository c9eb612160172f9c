#pragma once

#include "records/grid.h"

// The lessons that make a new player mayor. tutorial_num of the session says which one is under way.

// To add one: give it a number between those of its neighbours here (14 is free), a row in lessons.cpp, and
// let the row before it lead there. The row says what the lesson waits for, what it allows and what follows
// it; the guide's words are in master_tutorial.

enum LessonId : int { // the server keeps these numbers
    LESSON_WELCOME = 0,
    LESSON_GREETING = 1,
    LESSON_OPEN_SHOP = 2,
    LESSON_CHOOSE_HOUSE = 3,
    LESSON_CONFIRM_HOUSE = 4,
    LESSON_PLACE_HOUSE = 5,
    LESSON_FIRST_COIN = 6,
    LESSON_COIN_PRAISED = 7,
    LESSON_PICK_HOUSE = 8,
    LESSON_MOVE_HOUSE = 9,
    LESSON_PICK_AGAIN = 10,
    LESSON_MOVE_AGAIN = 11,
    LESSON_MOVING_PRAISED = 12,
    LESSON_FLOWER_BED = 13,
    LESSON_SHOP = 15,
    LESSON_SHOP_PRAISED = 16,
    LESSON_GROW = 17,
    LESSON_GROWN = 18,
    LESSON_FAREWELL = 19,
    LESSONS_DONE = 20,
    LESSON_CHOOSE_PRODUCT = 21, // the server alone begins it, in a town that has long grown
    LESSON_PRODUCT_CHOSEN = 22,
};

enum WaitsFor : int {
    FOR_NOTHING,
    FOR_TOWN_DATA,
    FOR_GUIDE, // to be heard out
    FOR_SHOP,  // its list
    FOR_CARD,  // of the building
    FOR_CARD_OK,
    FOR_BUILDING, // placed
    FOR_COIN,
    FOR_PICKED_HOUSE,
    FOR_MOVED_HOUSE,
    FOR_PEOPLE, // kPeopleWanted, and the notices that they bring
    FOR_FAREWELL,
    FOR_PRODUCT_CARD,
    FOR_PRODUCT,
};

enum LessonAllows : unsigned {
    MAY_CANCEL = 1 << 0, // a dialog
    MAY_CLOSE = 1 << 1,  // a dialog by its close button
    MAY_BUILD = 1 << 2,
    MAY_DESIGN = 1 << 3,
    MAY_DRAG = 1 << 4,  // the new building
    MAY_LEAVE = 1 << 5, // a list or design mode
    MAY_ZOOM = 1 << 6,
    MAY_HEAR = 1 << 7, // notices
    MAY_ALL = ~0u,
};

inline constexpr int kPeopleWanted = 100;
inline constexpr int kNoReport = -1;

struct Lesson
{
    LessonId id, next;
    WaitsFor waits;
    unsigned allowed; // LessonAllows

    // At its end the guide says some lines of a part of master_tutorial …
    struct
    {
        int part, first, lines;
    } talk;
    // … and the server is told, once it has answered the deed: the request that changes the town.
    struct
    {
        int progress = kNoReport;
        const char* deed = nullptr; // null: at once
    } report;

    // The only building that can be chosen, in which ListTab; 0 any.
    struct
    {
        int object_id, tab;
    } building;
    Cell target; // where it is to be moved

    bool allows(LessonAllows what) const { return (allowed & what) != 0; }
};

const Lesson& lesson();                 // the one under way; after the tutorial one that allows everything
const Lesson& lessonNumber(int number); // the same for an unknown number
bool tutorialDone();

// Where a player goes on in the town on show, when this was the last report of his progress.
int lessonAfterReport(int progress);
// The last lesson before this one that the server knows of: what to repeat when the deed was refused.
int reportedBefore(int number);
