#pragma once

#include <string>

// A copy of the master tables in which everything is called by the longest name or text that its column
// holds. The folder goes with the object.
class LongNames
{
public:
    LongNames();
    ~LongNames();
    LongNames(const LongNames&) = delete;
    LongNames& operator=(const LongNames&) = delete;

    const std::string folder;
};
