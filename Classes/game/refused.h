#pragma once

struct Price;

// The server has refused the head: it leaves the queue, and the town what it did in advance. What was asked
// for later on the same buildings goes with it.
void refuseGameHead();

bool bringsItems(const Price& price); // into the storage
