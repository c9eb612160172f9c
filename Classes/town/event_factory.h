#pragma once

#include "records/build_object.h"
#include "records/event_records.h"

#include <ctime>
#include <string>

// The next level of the event's factory. It opens some hours after the event's start; then it takes scouts.

std::vector<Build_Object*> eventFactories(); // its four parts in the town
bool eventItemsLeft();                       // the parts change together, and only while all are emptied

const EVENT_DATA* runningEvent(); // null without one
bool eventIsOver(); // perhaps under a question about it; the town tells the player once that is closed
const M_EVENT_FACTORY_GRADE* nextFactoryGrade(); // null at the top
// So many hours after the start haven't passed; the moment when they will have.
bool isFactoryLocked(int hours, std::tm& moment);

struct FactoryRise
{
    int scouts = 0; // needed; 0 at the top
    bool locked = false;
    std::tm moment{}; // when it opens
    bool isOpen() const { return scouts > 0 && !locked; }
};
FactoryRise nextFactoryRise();
std::string scoutsText(const FactoryRise& rise); // "3/10"

// From when on it can rise, in three lines.
struct UnlockLines
{
    std::string first, second, third;
};
UnlockLines unlockLines(const std::tm& moment);
