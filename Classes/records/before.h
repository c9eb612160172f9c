#pragma once

#include "records/build_object.h"

#include <memory>
#include <span>

// A building as it was before a request changed it, wherever it stood: in the town, parked or stored.
struct BuildingBefore
{
    std::shared_ptr<Build_Object> object;
    Build_Object_Dummy data;
    bool stored = false;
};
using Before = std::shared_ptr<const BuildingBefore>;

Before asItStands(const Build_Object& object);
// Before the player took hold of it, to move or to turn it.
Before asItStood(const Build_Object& object);

bool sameBuilding(const BuildingBefore& a, const BuildingBefore& b);
