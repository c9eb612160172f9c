#pragma once

#include "records/award_records.h"
#include "tests/town_player.h"

// A player whom no award interrupts; in English, whose texts are longer.
class MissionTest : public TownPlayer
{
protected:
    explicit MissionTest(const char* date, const char* size = "small")
        : TownPlayer({.lang = "en", .date = date, .town = size})
    {
    }
    void SetUp() override
    {
        enter();
        master_award.conditions.clear();
    }
};
