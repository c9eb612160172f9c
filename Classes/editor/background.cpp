/*
 * Gives the shown map another of the backgrounds that the master rows hold for it: the choice is
 * stored in shown_town, sent to the server and drawn, and the town returns to its game mode
 * whether or not one was found.
 */
#include "net/connection.h"
#include "records/master_data.h"
#include "records/request_queues.h"
#include "records/session.h"
#include "records/town.h"
#include "scene/game_scene.h"

#include <algorithm>

// The next background of the shown map, or the one that is asked for.
void gameScene::changeBgAction(int background_id)
{
    const auto& rows = masterRows("master_background");
    // A row must belong to the shown map and differ from the present background. Asking for the
    // background already shown therefore finds nothing, and no request is sent.
    const auto other = std::ranges::find_if(rows, [&](const picojson::value& row) {
        const int id = columnInt(row, "background_id");
        return columnInt(row, "map_id") == shown_town.map_id && id != shown_town.background_id &&
               (background_id == 0 || id == background_id);
    });
    if (other != rows.end()) {
        shown_town.background_id = columnInt(*other, "background_id");
        game_cont->bg_change(0, shown_town.map_id, shown_town.background_id);
        changeBG(shown_town.background_id);
    }
    setModeGame();
}
