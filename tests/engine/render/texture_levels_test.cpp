/*
 * Checks by pixel which mip level of a compressed texture is drawn, and that extreme sorting
 * numbers keep their order.
 */
#include "engine/render/render_test.h"

#include <climits>

namespace engine {
namespace {

TEST_F(RenderTest, ACompressedTextureIsDrawnFromTheMipLevelThatWasWritten)
{
    for (TextureFormat format : {TextureFormat::RGB24, TextureFormat::RGBA32}) {
        auto texture = Make<Texture2D>(63, 63, format, true);
        texture->Fill(Color(1, 0, 0));
        // Level 2 is 15 wide: 63, 31, 15. The square of 16 pixels shows about 4 texels a pixel and
        // so uses this level, while the one of 64 uses level 0.
        texture->SetPixels(0, 0, 15, 15, std::vector(15 * 15, blue), 2);
        texture->Compress();
        EXPECT_EQ(texture->Bytes().size(), 63u * 63 * 2);
        MeshRenderer& near = AddSquare({100, 50, 0}, 64, Color::White());
        MeshRenderer& far = AddSquare({200, 50, 0}, 16, Color::White());
        near.SharedMaterial()->SetMainTexture(texture);
        far.SharedMaterial()->SetMainTexture(texture);
        EXPECT_EQ(PixelAt(100, 50), red);
        EXPECT_EQ(PixelAt(200, 50), blue);
        texture->UpdateMipmaps();
        EXPECT_EQ(PixelAt(200, 50), red);
        DestroyNow(&near.Object());
        DestroyNow(&far.Object());
    }
}

TEST_F(RenderTest, TheHighestSortingNumbersAreDrawnLast)
{
    // Green is made first, so the order of creation cannot bring it to the top. Comparing by
    // subtraction would overflow between INT_MIN and INT_MAX.
    for (int order : {INT_MAX, 0, INT_MIN}) {
        MeshRenderer& square = AddSquare({100, 50, 0}, 40, order > 0 ? Color(0, 1, 0) : Color(1, 0, 0));
        MakeTransparent(square);
        square.sortingLayer = square.sortingOrder = order;
    }
    EXPECT_EQ(PixelAt(100, 50), green);
}

}   // namespace
}   // namespace engine
