#pragma once

#include "records/build_object.h"

#include <string>

// What the dialogs about buildings say in common.

bool isProducer(int object_id);
int slotOf(const Build_Object& building); // of the chosen product, 0 without a choice
std::string incomeText(int coins);        // "-" for none
std::string timeText(int frames);         // "--:--:--" for none
std::string sizeText(int object_id);
std::string levelText(int level, int object_id); // "1 / 5"
std::string ofCrystals(int price);               // the price and what the player has

// Tells which city the action needs.
std::string lockedText(int action_id);
