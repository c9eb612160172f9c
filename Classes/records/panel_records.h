#pragma once

#include <string>
#include <vector>

inline constexpr int kMostPanels = 5; // open on a board that is still in play

// One of the player's mission-panel boards.
struct UserPanelData
{
    int user_panel_id = 0;
    int board_id = 0;
    int panel_count = 0;          // open
    int consume_cristal = 0;      // price of opening one
    std::vector<int> panel_order; // panel numbers from 1, the first panel_count are open
    std::string is_complete;      // "true" or "false"
};

struct PanelOpenResultData
{
    int board_id = 0;
    int panel_index = 0;
    int finish_user_raid_id = 0;
};
