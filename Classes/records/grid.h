#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <span>
#include <vector>

// Which cell lies under a point of the field, and whether a footprint may stand somewhere.

inline constexpr int kGridLow = -100, kGridHigh = 99; // cells, both axes
inline constexpr int kGridCells = kGridHigh - kGridLow + 1;

inline bool isOnGrid(int x, int y)
{
    return x >= kGridLow && x <= kGridHigh && y >= kGridLow && y <= kGridHigh;
}
// In a table of all cells.
inline std::size_t cellIndex(int x, int y)
{
    return std::size_t(x - kGridLow) * kGridCells + std::size_t(y - kGridLow);
}
// Tells the index of each cell under a footprint.
template <class Visit> void eachCell(int x, int y, int w, int h, Visit visit)
{
    const int right = std::min(x + w, kGridHigh + 1), top = std::min(y + h, kGridHigh + 1);
    for (int column = std::max(x, kGridLow); column < right; ++column) {
        for (int row = std::max(y, kGridLow); row < top; ++row) {
            visit(cellIndex(column, row));
        }
    }
}

struct Cell
{
    int x = 0, y = 0;
    friend bool operator==(Cell, Cell) = default;
};

// Cell under a field point without offset; callers cut the fraction off.
float grid_PosX(float px, float py);
float grid_PosY(float px, float py);

struct Build_Object;
bool isGround(const Build_Object& object); // of the city hall's zone; it never blocks
bool overlap(const Build_Object& one, const Build_Object& other);

// Every cell is open land for this subcategory. The footprint starts at (x, y) and grows upwards.
bool check_grid_space(int x, int y, int w, int h, int subcategory);

// Open land, and nothing in the way. The skip arguments are places in building_objects, build_objects and
// building_objects_sub of an object that doesn't count; -1 none.
bool checkBuildGridSize(int x, int y, int w, int h, int skipUnsaved, int skipPlaced, int skipDrag,
                        int subcategory, bool ignoreDrag);
extern const std::vector<Cell> offset_grid_xy; // where a search goes on, nearest first
extern const std::vector<Cell> setting_grid;   // square spiral, the cells around a place

// Moves (x, y) to the first cell where checkBuildGridSize would let the footprint stand: the spiral around
// each offset in turn. Reads the town once, whatever the number of cells. False when there is none.
// `suits` may turn down a cell for other reasons.
bool findFreeCell(int& x, int& y, int w, int h, int subcategory,
                  std::span<const Cell> offsets = offset_grid_xy,
                  const std::function<bool(Cell)>& suits = {});
