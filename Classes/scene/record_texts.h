#pragma once

#include "records/award_records.h"
#include "records/event_records.h"
#include "records/mission_records.h"
#include "records/player_records.h"
#include "records/raid_records.h"

namespace picojson {
class value;
}

// The texts of the master records in the player's language: when they are read, and again after a change of
// language. The row is the record's own.

void setTexts(ACTION_DATA& action, const picojson::value& row);
void setTexts(MASTER_MISSION& mission, const picojson::value& row);
void setTexts(MASTER_RAID& raid, const picojson::value& row);
void setTexts(EVENT_DATA& event, const picojson::value& row);
void setTexts(M_EVENT_MANUAL& page, const picojson::value& row);
void setTexts(M_EVENT_PRODUCTIN& product, const picojson::value& row);
void setTexts(StMasterAward& award, const picojson::value& row);
void setTexts(StMasterAwardCondition& condition, const picojson::value& row);

void readOrderMissions(); // the whole list, as it has nothing but texts and ids
