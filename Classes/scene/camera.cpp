/*
 * Converts between screen points, field points and cells, and holds the camera over the ground.
 * The conversions use the camera and zoom in mydata: towards the screen a field point has the
 * camera added, is scaled by the zoom and moved to the middle of the screen, and fieldPointAt
 * undoes this in reverse order.
 */
#include "scene/camera.h"

#include "engine/director.h"
#include "records/build_object.h"
#include "records/scene_data.h"
#include "scene/game_scene.h"

#include <algorithm>
#include <cmath>

namespace {

// What the ground covers around cell (0, 0).
constexpr float kSide = 2304, kTop = 1318, kBottom = 210;
constexpr float kMiddle = 552;

engine::Vec2 middle()
{
    const engine::Size screen = engine::director().visibleSize();
    return {screen.width / 2, screen.height / 2};
}

} // namespace

engine::Vec2 view_anc(float x, float y)
{
    // An anchor is a fraction of the field's size: camera (0, 0) gives its centre, and a tenth of
    // kFieldSize to the right gives 0.4.
    return {0.5f - x / kFieldSize, 0.5f - y / kFieldSize};
}

void limitCamera()
{
    const float zoom = mydata->zoom;
    const engine::Vec2 half = middle();
    // Half the screen in field units: 1000 wide at zoom 2 shows 250 to each side, so the camera
    // may go to 2054.
    const float side = kSide - half.x / zoom;
    mydata->camera_x = std::fmax(std::fmin(mydata->camera_x, side), -side);
    // As the camera is negated, the ground's top edge gives the smaller bound. std::clamp needs
    // its bounds in order, so crossed ones are handled apart.
    const float highest = half.y / zoom - kTop, lowest = kBottom - half.y / zoom;
    // Zoomed out as far as it goes, the ground just fills the screen.
    mydata->camera_y = highest > lowest ? -kMiddle : std::clamp(mydata->camera_y, highest, lowest);
}

bool cameraRests(float drift)
{
    const auto rests = [drift](float now, float start, float pulled) {
        return std::fabs(now - start) <= drift && std::fabs(pulled) <= drift;
    };
    return rests(mydata->camera_x, mydata->camera_start_x, mydata->pulled_x) &&
           rests(mydata->camera_y, mydata->camera_start_y, mydata->pulled_y);
}

engine::Vec2 fieldPointAt(engine::Vec2 screenPoint)
{
    return (screenPoint - middle()) * (1 / mydata->zoom) - engine::Vec2{mydata->camera_x, mydata->camera_y};
}

Cell cellAt(engine::Vec2 screenPoint)
{
    const engine::Vec2 point = fieldPointAt(screenPoint);
    const float y = point.y + 2 * mydata->zoom;
    return {int(grid_PosX(point.x, y)), int(grid_PosY(point.x, y))};
}

engine::Vec2 fieldPointOf(Cell cell)
{
    // The cells form diamonds: a step in x goes half a tile right and up, one in y half a tile
    // left and up.
    return {float((cell.x - cell.y) * (kTileWidth / 2)), float((cell.x + cell.y) * (kTileHeight / 2))};
}

engine::Vec2 screenPointOf(Cell cell)
{
    const engine::Vec2 point =
        (fieldPointOf(cell) + engine::Vec2{mydata->camera_x, mydata->camera_y}) * mydata->zoom + middle();
    return {std::trunc(point.x), std::trunc(point.y)};
}
