#pragma once

#include "records/list_records.h"
#include "widgets/rows.h"

#include <functional>
#include <string>

// A place in a ranking, in the rankings window and in that of the event.

inline constexpr int kRankingRows = 10;        // a page
inline constexpr int kLastRankingPlace = 5000; // further back nobody has a rank
inline constexpr engine::Color kWorldRankInk{254, 97, 42, 255};

StFriendData ownerOf(const StRankingInfo& row); // as far as a ranking tells
std::string ownRankingPlace(int rank, int points);

// Without `visit` the town can't be visited. The button is named "visit" and its place in the list.
engine::Ref<engine::Node> rankingRow(const StRankingInfo& row, engine::Color rankInk,
                                     ProfilePictures& pictures, std::function<void()> visit);
