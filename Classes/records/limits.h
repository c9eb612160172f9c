#pragma once

// How many characters a player may write.
inline constexpr int kLongestName = 7, kLongestMessage = 30, kLongestProfile = 45;
