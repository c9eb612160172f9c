#pragma once

#include "records/build_object.h"
#include "records/event_records.h"

#include <ctime>
#include <string>

class gameScene;
struct Tap;

// The event's factory: its four parts in the town make products that bring points.

std::vector<Build_Object*> eventFactories();
bool eventItemsLeft(); // the parts change together, and only while all are emptied
int eventProductOf(const Build_Object& factory);
bool collectEventProduct(gameScene& town, Build_Object& factory, const Tap& tap); // town/harvest.h

const EVENT_DATA* runningEvent(); // null without one
bool eventIsOver(); // perhaps under a question about it; the town tells the player once that is closed
const M_EVENT_FACTORY_GRADE* nextFactoryGrade(); // null at the top

// Its next level opens some hours after the event's start; then it takes scouts.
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
