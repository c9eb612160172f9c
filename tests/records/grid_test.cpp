/*
 * Tests where a building may stand, on a small field with open land and a zone for the city hall.
 * check_grid_space() looks at the land alone, while checkBuildGridSize(), wrapped by fits(), also
 * minds the objects already placed. The last test uses fits() as the measure for findFreeCell().
 * The field and the object lists are shared globals, so the fixture lays the land out anew for
 * each test.
 */
#include "records_test.h"

#include "records/build_object.h"
#include "records/grid.h"
#include "records/mission_records.h"
#include "records/session.h"
#include "records/town.h"

// Open land from (0, 0) to (9, 9), the city hall's zone from (20, 0) to (22, 2).
class Grid : public RecordsTest
{
protected:
    void SetUp() override
    {
        RecordsTest::SetUp();
        shown_town.map_id = 0;
        fill(0, 0, 10, {1, 1, 1});
        fill(20, 0, 3, {1, 0, 10});
        for (int twice = 0; twice < 2; ++twice) { // an area may be listed more than once
            area_check.push_back(std::make_shared<AREA_DATA>(AREA_DATA{0, 1, 1}));
        }
    }
    static void fill(int x, int y, int size, GridCell cell)
    {
        // i / size counts columns and i % size the cells within one: with size 3, i = 5 sets (x +
        // 1, y + 2).
        for (int i = 0; i < size * size; ++i) {
            view_grid_obj[cellIndex(x + i / size, y + i % size)] = cell;
        }
    }
    // The list holds pointers, so the returned reference stays good when more objects are added,
    // and a test can change the object in place.
    static Build_Object& place(SharedList<Build_Object>& list, int object_id, int x, int y, int size)
    {
        list.push_back(std::make_shared<Build_Object>());
        Build_Object& object = *list.back();
        object.object_id = object_id;
        object.grid_x = x;
        object.grid_y = y;
        object.grid_w = object.grid_h = size;
        return object;
    }
    // skipPlaced is the index in build_objects of one object to overlook; -1 overlooks none.
    static bool fits(int x, int y, int size, int skipPlaced = -1)
    {
        return checkBuildGridSize(x, y, size, size, -1, skipPlaced, -1, 3, false);
    }
};

TEST_F(Grid, FindsTheCellUnderAPoint)
{
    EXPECT_FLOAT_EQ(0, grid_PosX(-36, 18));
    // The result is not rounded: 36 further left is one and a half cells.
    EXPECT_FLOAT_EQ(-1.5f, grid_PosX(-72, 18));
    EXPECT_FLOAT_EQ(1, grid_PosY(-36, 18));
}

TEST_F(Grid, TakesOpenLandOnly)
{
    // Positions far outside must be refused before they are used as an index. Subcategory 1003
    // fits only the city hall's zone, and 3 only the open land. A size of 0 covers no cell, so
    // nothing speaks against it even at (50, 50).
    const std::tuple<int, int, int, int, bool> cases[] = {
        {0, 0, 10, 3, true},
        {9, 0, 2, 3, false}, // one column off the field, whatever the other cells
                             // count
        {99, 99, 2, 3, false},
        {-101, 0, 1, 3, false},
        {2000000000, 0, 1, 3, false},
        {20, 0, 3, 1003, true},
        {20, 0, 3, 3, false},
        {0, 0, 1, 1003, false},
        {50, 50, 0, 3, true},
    };
    for (const auto& [x, y, size, subcategory, open] : cases) {
        EXPECT_EQ(open, check_grid_space(x, y, size, size, subcategory)) << x << ", " << y;
    }
    shown_town.map_id = 1;
    // The same cell was open while map 0 was shown.
    EXPECT_FALSE(check_grid_space(0, 0, 1, 1, 3));
}

TEST_F(Grid, OtherObjectsAreInTheWay)
{
    // Covers (2, 2) to (3, 3), so (3, 3) is its last cell and (4, 2) lies just beside it.
    Build_Object& house = place(build_objects, 5, 2, 2, 2);
    EXPECT_FALSE(fits(3, 3, 1));
    EXPECT_TRUE(fits(4, 2, 2)); // touching is no overlap
    // The house is entry 0 and is overlooked here, as when it is itself being moved.
    EXPECT_TRUE(fits(3, 3, 1, 0));
    // Object 10004 does not block the cell, while 10006 below does.
    house.object_id = 10004;
    EXPECT_TRUE(fits(3, 3, 1));
    house.object_id = 10006;
    EXPECT_FALSE(fits(3, 3, 1));

    place(building_objects, 5, 6, 6, 1);
    EXPECT_FALSE(fits(6, 6, 1));
    mynetdata->combine_flag = true; // its own materials and pending objects make room
    EXPECT_TRUE(fits(6, 6, 1));
    // The flag frees only what is in building_objects; the placed house still blocks until its
    // dock_mark is set.
    EXPECT_FALSE(fits(3, 3, 1));
    house.dock_mark = 1;
    EXPECT_TRUE(fits(3, 3, 1));
}

// The search must find what trying cell after cell finds.
TEST_F(Grid, SearchesForAFreeCell)
{
    // 23 * 23 steps, from -11 to 11 both ways. The last one is a corner, (11, -11).
    ASSERT_EQ(529u, setting_grid.size());
    ASSERT_EQ(33u, offset_grid_xy.size());
    EXPECT_EQ(11, setting_grid.back().x);
    EXPECT_EQ(-11, setting_grid.back().y);

    // One block in each of the three lists, so overlooking a list changes the result. Room for
    // size 5 remains at (5, 4).
    place(build_objects, 5, 0, 0, 5);
    place(building_objects, 5, 5, 0, 4);
    place(building_objects_sub, 5, 0, 5, 4);
    for (const Cell start : {Cell{2, 2}, Cell{-30, 12}, Cell{9, 9}, Cell{-90, -90}}) {
        for (int size = 1; size <= 5; ++size) {
            Cell expected = start, found = start;
            bool there = false;
            // The order of the loops is part of the rule: all steps around one offset come before
            // the next offset, and the first fit is kept.
            for (const Cell& offset : offset_grid_xy) {
                for (const Cell& step : setting_grid) {
                    const Cell cell{start.x + offset.x + step.x, start.y + offset.y + step.y};
                    if (!there && fits(cell.x, cell.y, size)) {
                        expected = cell;
                        there = true;
                    }
                }
            }
            // findFreeCell() writes the cell into its first two arguments. If nothing fits they
            // must still hold the start, because expected does.
            EXPECT_EQ(there, findFreeCell(found.x, found.y, size, size, 3));
            EXPECT_EQ(expected.x, found.x);
            EXPECT_EQ(expected.y, found.y);
        }
    }
}
