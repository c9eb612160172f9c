// The boards of mission panels. Raids open the panels, or crystals do.
#include "standin/server/api.h"

#include <algorithm>

namespace standin {

namespace {

constexpr size_t kBoards = 2; // in play at a time, one after the other

constexpr int kOrders[][6] = {{3, 1, 5, 2, 6, 4}, {2, 6, 4, 1, 3, 5}, {5, 2, 1, 6, 4, 3}, {6, 3, 2, 5, 1, 4}};

bool isComplete(const Panel& panel)
{
    return panel.is_complete == "true";
}

Panel newBoard(const Row& row, size_t place)
{
    const auto& order = kOrders[static_cast<size_t>(row.number("board_id")) % std::size(kOrders)];
    Panel panel;
    panel.user_panel_id = static_cast<int>(place) + 1;
    panel.board_id = row.number("board_id");
    panel.panel_order.assign(std::begin(order), std::end(order));
    return panel;
}

// A raid that runs meanwhile counts as cleared.
void buyPanel(Call& call)
{
    World& world = call.world;
    Player& player = call.player;
    settleRaid(world);
    Object result{{"board_id", toJson(call.number("board_id"))},
                  {"panel_index", toJson(call.number("panel_index"))}};
    for (Panel& panel : player.panels) {
        if (panel.board_id == call.number("board_id")) {
            world.pay("cristal", std::atoi(panel.consume_cristal.c_str()));
            const auto next = panel.panel_order.begin() + panel.panel_count; // the chosen one comes next
            const auto chosen = std::find(next, panel.panel_order.end(), call.number("panel_index") + 1);
            if (chosen != panel.panel_order.end()) {
                std::iter_swap(next, chosen);
            }
        }
    }
    if (player.raid.raid_id != 0 && call.number("user_raid_id") != 0) {
        result["finish_user_raid_id"] = toJson(player.raid.user_raid_id);
        finishRaid(world);
    } else {
        openPanels(world, 1);
    }
    call.data["UserPanelOpenResult"] = Json(result);
    call.data["UserPanelData"] = toJson(player.panels);
}

constexpr Api kApis[] = {{"raid_panel_open", "board_id panel_index user_raid_id", buyPanel}};

} // namespace

std::span<const Api> panelApis()
{
    return kApis;
}

// Once both boards are complete the next two follow; after the last ones it starts over.
void dealBoards(World& world)
{
    auto& panels = world.player.panels;
    const auto& boards = world.master.table("master_raid_panel");
    if (boards.empty() || !std::all_of(panels.begin(), panels.end(), isComplete)) {
        return;
    }
    const int last = panels.empty() ? 0 : panels.back().board_id;
    auto next = std::find_if(boards.begin(), boards.end(),
                             [&](const Row& row) { return row.number("board_id") > last; });
    panels.clear();
    for (; panels.size() < std::min(kBoards, boards.size()); ++next) {
        if (next == boards.end()) {
            next = boards.begin();
        }
        panels.push_back(newBoard(*next, panels.size()));
    }
}

// Also while the player is there, once he has seen what the last board gave.
void dealBoardsLater(Call& call)
{
    constexpr int64_t kRest = 60;
    const auto& panels = call.player.panels;
    if (call.world.now() >= call.player.panels_full_at + kRest &&
        std::all_of(panels.begin(), panels.end(), isComplete)) {
        dealBoards(call.world);
        call.data["UserPanelData"] = toJson(panels);
    }
}

// Panels open in their fixed order; the rewards lie in the present box.
void openPanels(World& world, int count)
{
    for (Panel& panel : world.player.panels) {
        int size = static_cast<int>(panel.panel_order.size());
        for (; count > 0 && panel.panel_count < size; --count) {
            Row reward = world.master.find("master_raid_panel_detail", "board_id", panel.board_id,
                                           "panel_index", panel.panel_count++);
            world.present(reward.text("reward_type"), reward.number("reward_item_id"),
                          reward.number("reward_volume"), kReasonPanel, panel.board_id);
            if (panel.panel_count == size) {
                panel.is_complete = "true";
                world.player.panels_full_at = world.now();
                Row board = world.master.find("master_raid_panel", "board_id", panel.board_id);
                world.give("object", board.number("reward_object_id"), 1);
            }
        }
    }
}

} // namespace standin
