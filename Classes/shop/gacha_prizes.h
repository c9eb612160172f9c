#pragma once

#include "engine/button.h"
#include "records/list_records.h"

// What the screens of the gacha share.

inline constexpr int kRarePrize = 3; // rarity ids run from 1 to 4

enum GachaPayment : int { GACHA_CRYSTALS = 1, GACHA_TICKETS = 2 }; // "use_type"

inline constexpr int kElevenDraws = 11, kElevenPrice = 10; // eleven draws cost ten

int gachaCrystals(int draws); // price of one draw or of eleven

// A prize on its card, 184 × 222 with the anchor in the middle. The whole card takes taps; it may grow and
// shrink under the finger, so that its size is set by a node around it.
engine::Ref<engine::Button> prizeCard(const StGachaInfo& prize);

// The look of a button that draws. Short of tickets it is off; short of crystals it leads to the shop.
void showPayable(engine::Button* button, GachaPayment payment, int draws);
