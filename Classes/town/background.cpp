/*
 * Switches the shown map to another of its backgrounds and returns to the game mode, by finding a
 * fitting row of the master table and passing its id to the session data, game_cont and the scene.
 */
#include "net/connection.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "scene/game_scene.h"

#include <algorithm>

// The next background of the shown map, or the one that is asked for.
void gameScene::changeBgAction(int background_id)
{
    MyNetData& net = *mynetdata;
    const auto& rows = masterRows("master_background");
    const auto other = std::ranges::find_if(rows, [&](const picojson::value& row) {
        const int id = columnInt(row, "background_id");
        return columnInt(row, "map_id") == net.map_id && id != net.background_id &&
               (background_id == 0 || id == background_id);
    });
    if (other != rows.end()) {
        net.background_id = net.background_by_map[net.map_id] = columnInt(*other, "background_id");
        game_cont->bg_change(0, net.map_id, net.background_id);
        changeBG(net.background_id);
    }
    // Reached without a match as well; the background then stays.
    setModeGame();
}
