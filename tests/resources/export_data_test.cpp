/*
 * Checks both ways between the table's map and its list of JSON strings: writing lists the entries
 * by id, reading rebuilds the map from the list.
 */
#include "resources/export_data.h"

#include "engine/assets/json.h"
#include "resources_fixture.h"

namespace resources {
namespace {

using ExportDataTest = ResourcesFixture;

TEST_F(ExportDataTest, TextureSizesAreStoredByAscendingIdAndTheLaterOfTwoCounts)
{
    auto table = Make<TextureSizeExportData>();
    table->datas = {{7, {7, {64, 32}}}, {3, {3, {1, 2}}}};
    RecordToJson(*table);
    EXPECT_THAT(table->jsonStrList, testing::ElementsAre(testing::StartsWith(R"({"resId":3,"size":{"x":1)"),
                                                         testing::StartsWith(R"({"resId":7,)")));

    // The entries for 7 and 3 go. Of the two for id 5 only the second has a size, so y is 4.
    RecordFromJson(ClassOf<TextureSizeExportData>(), table.Get(),
                   R"({"jsonStrList": ["{\"resId\":5}", "{\"resId\":5,\"size\":{\"x\":8,\"y\":4}}"]})");
    ASSERT_EQ(table->datas.size(), 1u);
    EXPECT_EQ(table->datas[5].size.y, 4);
}

}   // namespace
}   // namespace resources
