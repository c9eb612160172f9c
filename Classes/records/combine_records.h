#pragma once

#include "records/build_object.h"

#include <vector>

// Recipes, and the chains of objects that they match.

// A recipe, once for each order of its materials.
struct MASTERCOMBINE_DATA
{
    std::vector<int> object_ids;
    int result_object_id = 0;
    int object_combine_id = 0;
    int object_grade = 0;
};

// A chain of objects that can be combined.
struct COMBINE_DATA
{
    std::vector<Build_Object_Dummy> objects;
};

extern OwnedList<MASTERCOMBINE_DATA> master_combine_data;
extern std::vector<Build_Object_Dummy> docking_data; // chain under search
extern std::vector<COMBINE_DATA> combine_data;       // chains found
