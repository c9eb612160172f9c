#pragma once

// Turns the master tables into the records that the town works with. A missing table is an empty one.

void readGoals();  // actions, requests, raids, orders, storage
void readMarket(); // events, awards, shop, recipes, rewards
