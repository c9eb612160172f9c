/*
 * Converts points of the field to cells and decides where a footprint may stand.
 * checkBuildGridSize tests one place directly against the land and the object lists, while
 * findFreeCell first condenses the same globals into a FreeLand and then tries many places
 * cheaply. Both rest on isOpenLand and blocks, so a changed rule must hold for both ways. They
 * differ on parked objects: FreeLand counts their cells as taken, checkBuildGridSize lets them
 * give way. mynetdata must exist before objects are tested, as combine_flag is read unchecked.
 */
#include "records/grid.h"

#include "records/build_object.h"
#include "records/catalogue.h"
#include "records/catalogue_lookups.h"
#include "records/mission_records.h"
#include "records/session.h"
#include "records/town.h"

#include <algorithm>

namespace {
constexpr int kCustomZoneArea = 0, kCustomZoneSite = 10;
constexpr int kSpiralRadius = 11;
constexpr int kOffsetStep = 5, kOffsetMax = 40;

bool overlaps(const Build_Object& object, int x, int y, int w, int h)
{
    // Touching edges don't overlap: an object at 5 with width 2 covers 5 and 6, and a footprint
    // from 7 fails 7 < 5 + 2.
    return object.grid_x < x + w && x < object.grid_x + object.grid_w && object.grid_y < y + h &&
           y < object.grid_y + object.grid_h;
}

// A parked object gives way to others while there is another place for it.
bool givesWay(const Build_Object& parked)
{
    // Copies, since findFreeCell writes its result into them and the parked object must stay put.
    // That search uses FreeLand, not checkBuildGridSize, so the two don't call each other
    // endlessly.
    int x = parked.grid_x, y = parked.grid_y;
    return findFreeCell(x, y, parked.grid_w, parked.grid_h, searchImageBuildCategory(parked.object_id));
}

// Whether a placed object is in the way; a combination ignores its own materials.
bool blocks(const Build_Object& object)
{
    return mynetdata->combine_flag ? object.dock_mark == 0 : !isGround(object);
}

template <class Test> bool anyOther(const SharedList<Build_Object>& list, int skip, Test test)
{
    for (std::size_t i = 0; i < list.size(); ++i) {
        if (static_cast<int>(i) != skip && test(*list[i])) {
            return true;
        }
    }
    return false;
}

bool isOpenLand(const GridCell& cell, int subcategory)
{
    if (cell.on_field != 1) {
        return false;
    }
    const bool zoned = subcategory == SUBCATEGORY_CUSTOM_ZONE;
    if (zoned && (cell.area_id != kCustomZoneArea || cell.site_id != kCustomZoneSite)) {
        return false;
    }
    // For a custom zone one entry of the shown map is enough; all else needs an entry with the
    // cell's own area and site. An empty area_check leaves no open land.
    return std::any_of(area_check.begin(), area_check.end(), [&](const auto& area) {
        return area->map_id == shown_town.map_id &&
               (zoned || (area->area_id == cell.area_id && area->site_id == cell.site_id));
    });
}

// The town as sums over cells, so that a footprint of any size is tested in four look-ups.
class FreeLand
{
public:
    explicit FreeLand(int subcategory) : m_sums((kGridCells + 1) * (kGridCells + 1))
    {
        std::vector<char> free(view_grid_obj.size());
        // Few pairs of area and site occur, in long runs.
        const GridCell* last = nullptr;
        bool open = false;
        for (std::size_t i = 0; i < free.size(); ++i) {
            const GridCell& cell = view_grid_obj[i];
            // These are exactly the fields isOpenLand reads from a cell. If it comes to read
            // another, compare that here too, or a run keeps a stale answer.
            if (!last || cell.on_field != last->on_field || cell.area_id != last->area_id ||
                cell.site_id != last->site_id) {
                open = isOpenLand(cell, subcategory);
                last = &cell;
            }
            free[i] = open;
        }
        const auto take = [&](const SharedList<Build_Object>& list, auto test) {
            for (const auto& object : list) {
                if (test(*object)) {
                    occupy(free, *object);
                }
            }
        };
        const auto all = [](const Build_Object&) { return true; };
        take(build_objects, blocks);
        take(building_objects_sub, all);
        take(tmpstock_objects, all); // for the server they still stand there
        if (!mynetdata->combine_flag) {
            take(building_objects, all);
        }
        // sum(x, y) counts the free cells in columns below x and rows below y, so its first row
        // and column stay 0. Each entry is its neighbour in the column before plus the running
        // count of this column. view_grid_obj must hold all kGridCells × kGridCells cells.
        for (int x = 0; x < kGridCells; ++x) {
            for (int y = 0, row = 0; y < kGridCells; ++y) {
                row += free[static_cast<std::size_t>(x) * kGridCells + y];
                sum(x + 1, y + 1) = sum(x, y + 1) + row;
            }
        }
    }

    bool fits(int x, int y, int w, int h) const
    {
        x -= kGridLow;
        y -= kGridLow;
        if (x < 0 || y < 0 || x + w > kGridCells || y + h > kGridCells) {
            return false;
        }
        // The corner subtracted twice is added back. A footprint of 2 by 3 fits only if this gives
        // 6; one taken cell makes it 5.
        return sum(x + w, y + h) - sum(x, y + h) - sum(x + w, y) + sum(x, y) == w * h;
    }

private:
    static void occupy(std::vector<char>& free, const Build_Object& object)
    {
        eachCell(object.grid_x, object.grid_y, object.grid_w, object.grid_h,
                 [&](std::size_t cell) { free[cell] = 0; });
    }

    int& sum(int x, int y) { return m_sums[x * (kGridCells + 1) + y]; }
    int sum(int x, int y) const { return m_sums[x * (kGridCells + 1) + y]; }

    std::vector<int> m_sums;
};
} // namespace

// Both invert the drawing rule x = (gx - gy) * 36, y = (gx + gy) * 18.
float grid_PosX(float px, float py)
{
    // Cell (5, 2) is drawn at (108, 126), and v is 144 / 72 + 108 / 36 = 5. Callers cut towards
    // zero, so a negative v is lowered by 1: -0.5 becomes -1.5 and ends as -1, not 0.
    const float v = (px + 36.0f) / 72.0f + (py - 18.0f) / 36.0f;
    return static_cast<int>(v * 100.0f) < 0 ? v - 1.0f : v;
}

float grid_PosY(float px, float py)
{
    // Here the offsets make v one less than the cell: 3 - 2 = 1 for cell (5, 2), so 1 is added
    // back. Below zero the cut already rounds up, as -0.5 ends as 0.
    const float v = (py - 18.0f) / 36.0f - (px + 36.0f) / 72.0f;
    return static_cast<int>(v * 100.0f) >= 0 ? v + 1.0f : v;
}

bool isGround(const Build_Object& object)
{
    const int kind = object.object_id % 100;
    return object.object_id >= 10000 && object.object_id <= 19999 && kind >= 3 && kind <= 5;
}

bool overlap(const Build_Object& one, const Build_Object& other)
{
    return overlaps(one, other.grid_x, other.grid_y, other.grid_w, other.grid_h);
}

bool check_grid_space(int x, int y, int w, int h, int subcategory)
{
    if (w <= 0 || h <= 0) {
        return true;
    }
    // Must come before cellIndex, which checks no bounds. With w = 2 the last allowed x is 98,
    // covering 98 and 99.
    if (x < kGridLow || y < kGridLow || x > kGridHigh + 1 - w || y > kGridHigh + 1 - h) {
        return false;
    }
    for (int cx = x; cx < x + w; ++cx) {
        for (int cy = y; cy < y + h; ++cy) {
            if (!isOpenLand(view_grid_obj[cellIndex(cx, cy)], subcategory)) {
                return false;
            }
        }
    }
    return true;
}

bool checkBuildGridSize(int x, int y, int w, int h, int skipUnsaved, int skipPlaced, int skipDrag,
                        int subcategory, bool ignoreDrag)
{
    const auto inTheWay = [&](const Build_Object& object) { return overlaps(object, x, y, w, h); };
    // Parked objects come last because givesWay sums up the whole town; it runs only for one that
    // really overlaps.
    return check_grid_space(x, y, w, h, subcategory) &&
           !anyOther(build_objects, skipPlaced,
                     [&](const Build_Object& object) { return inTheWay(object) && blocks(object); }) &&
           (mynetdata->combine_flag || !anyOther(building_objects, skipUnsaved, inTheWay)) &&
           (ignoreDrag || !anyOther(building_objects_sub, skipDrag, inTheWay)) &&
           !anyOther(tmpstock_objects, -1,
                     [&](const Build_Object& object) { return inTheWay(object) && !givesWay(object); });
}

const std::vector<Cell> offset_grid_xy = [] {
    std::vector<Cell> offsets{{0, 0}};
    for (int k = kOffsetStep; k <= kOffsetMax; k += kOffsetStep) {
        // On the screen these lie to the sides and straight along y: (-5, 5) moves x by -360 and y
        // by 0.
        offsets.insert(offsets.end(), {{-k, k}, {k, -k}, {k, k}, {-k, -k}});
    }
    return offsets;
}();

const std::vector<Cell> setting_grid = [] {
    std::vector<Cell> spiral{{0, 0}};
    // Ring k adds 8k cells and repeats no corner, so radius 11 gives 1 + 8 × 66 = 529 cells, a
    // square of 23 by 23.
    for (int k = 1; k <= kSpiralRadius; ++k) {
        // Up the right side, left along the top, down, and back along the bottom.
        for (int y = 1 - k; y <= k; ++y) {
            spiral.push_back({k, y});
        }
        for (int x = k - 1; x >= -k; --x) {
            spiral.push_back({x, k});
        }
        for (int y = k - 1; y >= -k; --y) {
            spiral.push_back({-k, y});
        }
        for (int x = 1 - k; x <= k; ++x) {
            spiral.push_back({x, -k});
        }
    }
    return spiral;
}();

bool findFreeCell(int& x, int& y, int w, int h, int subcategory, std::span<const Cell> offsets,
                  const std::function<bool(Cell)>& suits)
{
    const FreeLand land(subcategory);
    for (const Cell& offset : offsets) {
        for (const Cell& step : setting_grid) {
            const int cx = x + offset.x + step.x, cy = y + offset.y + step.y;
            // suits is asked only about cells that fit, and x and y change only on success.
            if (land.fits(cx, cy, w, h) && (!suits || suits({cx, cy}))) {
                x = cx;
                y = cy;
                return true;
            }
        }
    }
    return false;
}
