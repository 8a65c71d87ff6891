#include "ui/widgets/mall/ec_mall.h"

#include <gmock/gmock.h>

namespace ui {
namespace {

// Not a driver script: the client always finds the file that the sample ships.
TEST(ECMall, NamesItsFileWhenThatIsMissing)
{
    using namespace testing;
    EXPECT_THAT([] { ECMall().LoadMallData(); },
                ThrowsMessage<std::exception>(HasSubstr("failed to read file: Configs/malldata.xml")));
}

}   // namespace
}   // namespace ui
