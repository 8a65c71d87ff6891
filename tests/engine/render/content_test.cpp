/*
 * Loads a scene from a content folder and checks four pixels of its picture; the asset classes are
 * described and the folder is set before the scene is loaded.
 */
#include "render_test.h"

#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/assets/template.h"

namespace engine {
namespace {

TEST_F(RenderTest, ReadableSourcesBecomeAPicture)
{
    DescribeAssets(Registry::Instance());
    Resources::SetFolder(CONTENT);
    ASSERT_TRUE(LoadScene("square"));
    EXPECT_EQ(PixelAt(25, 25), blue);
    EXPECT_EQ(PixelAt(75, 25), white);
    EXPECT_EQ(PixelAt(25, 75), red);
    EXPECT_EQ(PixelAt(200, 100), green) << "the sky of the scene's settings";
}

}   // namespace
}   // namespace engine
