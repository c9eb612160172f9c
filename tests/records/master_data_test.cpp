/*
 * Checks how tables of JSON rows are looked up by name and read by column. Tests put rows into the
 * global master_data through table(), then search them and convert single columns. A missing
 * table, row or column, or one of another type, ends in an exception or a fallback value.
 */
#include "records_test.h"

#include "records/localized_string.h"
#include "records/master_data.h"

using MasterData = RecordsTest;

TEST_F(MasterData, MissingTablesRaiseOrReadAsEmpty)
{
    EXPECT_THROW(getMasterArray("x"), std::runtime_error);
    EXPECT_THROW(getMasterArray("x"), std::runtime_error);
    // The failed lookup leaves one entry under "x", and the second one must throw all the same.
    EXPECT_EQ(1u, master_data.size());
    EXPECT_FALSE(isEnableKey(master_data, "x"));
    EXPECT_TRUE(masterRows("x").empty());
    EXPECT_TRUE(masterRows("y").empty());
}

TEST_F(MasterData, FindsRowsAndReadsColumnsOfAnyType)
{
    table("t",
          R"([{}, {"id": 2.9, "text": "2", "none": null, "name": "一", "name_en": "one", "huge": 1e300}])");
    picojson::array& rows = getMasterArray("t");
    int calls = 0;
    // The first row is {}, yet the predicate is called once and the second row comes back: empty
    // rows are passed over without asking it.
    picojson::object& row = searchJsonObject(rows, [&](picojson::object&) { return ++calls == 1; });
    EXPECT_EQ(1, calls);
    EXPECT_TRUE(isEnableKeyAndEqualInt(row, "id", 2));
    EXPECT_FALSE(isEnableKeyAndEqualInt(row, "text", 2));
    EXPECT_FALSE(isEnableKey(row, "none"));
    EXPECT_TRUE(searchJsonObject(rows, nullptr).empty());

    const picojson::value* found = findMasterRow("t", "id", 2);
    ASSERT_TRUE(found);
    // A string is not converted, so "2" reads as the default 0; a number beyond int, such as
    // 1e300, is cut to the limit.
    EXPECT_EQ(0, columnInt(*found, "text"));
    EXPECT_EQ(-1, columnInt(*found, "none", -1));
    EXPECT_EQ(std::numeric_limits<int>::max(), columnInt(*found, "huge"));
    EXPECT_EQ("", columnText(*found, "id"));
    EXPECT_EQ("一", columnLocalText(*found, "name"));
    gLocalizedString.initLocalizedString(1);
    EXPECT_EQ("one", columnLocalText(*found, "name"));
    gLocalizedString.initLocalizedString(0);
    EXPECT_FALSE(findMasterRow("t", "id", 3));
}
