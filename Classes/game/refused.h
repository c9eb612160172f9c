#pragma once

struct Price;

bool bringsItems(const Price& price); // into the storage
