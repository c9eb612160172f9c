#pragma once

#include "widgets/rows.h"

#include <functional>

// Fills a "missionList.csd" with the requests that run, the latest first. Each can be opened by its
// mission_id.
void listRequests(RowList& rows, engine::Node& window, const RowList::Frame& frame,
                  const std::function<void(int mission_id)>& open);
