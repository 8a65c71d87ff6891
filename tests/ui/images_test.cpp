/*
 * Checks the canvas's images by the pixels that they draw, the meshes that they build and the
 * touches that they accept. Several tests compute a pixel's expected colour from its position and
 * hand that to Shows, where an empty result leaves the pixel open; others count the pixels that
 * aren't black. Positions have y going up, and Hits runs a frame before it asks, so that the
 * latest changes take effect.
 */
#include "engine/core/log.h"
#include "ui/widgets_test.h"

namespace ui {
namespace {

using Strip = AdvanceImage::AdvancedType;

class ImagesTest : public WidgetsTest
{
protected:
    /// Pixels of the next picture that aren't black.
    static int Ink()
    {
        return static_cast<int>(std::ranges::count_if(Picture()->Pixels(), [](Color32 c) { return c.r + c.g + c.b; }));
    }
    static bool Hits(Graphic& graphic, float x, float y)
    {
        Step();
        return graphic.IsHitBy({x, y}, graphic.GetCanvas()->GetCamera());
    }
    /// Each pixel has a colour of its own.
    static Color32 Texel(int x, int y) { return {std::uint8_t(40 + 20 * x), std::uint8_t(40 + 20 * y), 90, 255}; }
};

// A sprite of 8 x 8 with a border of 2 on 24 x 14: its middle of 4 x 4 is stretched 5 and 2.5 times, or tiled so often.
TEST_F(ImagesTest, EachStripIsHiddenStretchedOrTiled)
{
    auto& image = Add<AdvanceImage>({10, 10, 24, 14});
    image.SetSprite(Make<Sprite>(Paint(8, 8, Texel), Rect(), Vector4{2, 2, 2, 2}));
    image.SetType(AdvanceImage::Type::Advanced);
    constexpr Strip I = Strip::Invisible, S = Strip::Sliced, T = Strip::Tiled;
    const AdvanceImage::Strips cases[] = {{S, S, S, S, S}, {T, T, T, T, T}, {S, I, I, I, I}, {I, T, S, I, T},
                                          {T, I, T, I, S}, {I, S, I, T, I}, {I, I, I, I, I}};
    for (const AdvanceImage::Strips& strips : cases) {
        image.SetStrips(strips);
        EXPECT_TRUE(Shows([&](int x, int y) -> std::optional<Color32> {
            if (!In({10, 10, 24, 14}, x, y))
                return black;
            x -= 10, y -= 10;
            const bool isSide = x < 2 || x >= 22, isEnd = y < 2 || y >= 12;
            const Strip side = x < 2 ? strips.left : strips.right, end = y < 2 ? strips.bottom : strips.top;
            // A corner belongs to two strips: it is hidden only when both are, and is otherwise
            // drawn unscaled, also beside tiled strips.
            const Strip corner = side == I && end == I ? I : S;
            const Strip kind = isSide && isEnd ? corner : isSide ? side : isEnd ? end : strips.center;
            if (kind == I)
                return black;
            // The 4 texels of the middle cover 10 pixels, 2.5 each, with edges at 4.5, 7 and 9.5.
            // The centres of rows 4 and 9 fall right on such an edge.
            if (kind == S && (y == 4 || y == 9))
                return {};   // its middle lies between two texels
            // Borders are copied one to one, so x = 22 gives texel 6. In the middle, stretching
            // takes the pixel's centre in whole numbers: x = 8 gives 2 + (2 * 8 - 3) * 2 / 20 = 3,
            // while tiling gives 2 + 6 % 4 = 4.
            auto texel = [kind](int at, int size) {
                if (at < 2 || at >= size - 2)
                    return at < 2 ? at : at - size + 8;
                return 2 + (kind == T ? (at - 2) % 4 : (2 * at - 3) * 2 / (size - 4));
            };
            return Texel(texel(x, 24), texel(y, 14));
        })) << "case "
            << &strips - cases;
    }
}

TEST_F(ImagesTest, TiledStripsReachOverThePaddingAndStretchedOnesDont)
{
    auto sprite = Make<Sprite>(Paint(8, 8, Texel), Rect(), Vector4{2, 2, 2, 2});
    sprite->padding = {1, 0, 0, 0};
    auto& image = Add<AdvanceImage>({10, 10, 24, 14});
    image.SetSprite(sprite);
    image.SetType(AdvanceImage::Type::Advanced);
    EXPECT_EQ(Ink(), 23 * 14);
    image.SetStrips({.left = Strip::Tiled});
    // The padding takes one column of 14. Tiling the left strip fills it between the corners, 14 -
    // 2 - 2 = 10 pixels; the corners stay as they were.
    EXPECT_EQ(Ink(), 23 * 14 + 10);
}

TEST_F(ImagesTest, TheOtherTypesDrawWhatAnImageDraws)
{
    auto& image = Add<AdvanceImage>({10, 10, 24, 14});
    auto& plain = Add<Image>({10, 10, 24, 14});
    image.SetType(AdvanceImage::Type::Filled);
    image.SetFillAmount(0.3f);
    plain.SetFillAmount(0.3f);
    Step();
    EXPECT_EQ(image.TriangleCount(), 2) << "a whole quad without a sprite";

    image.SetSprite(Make<Sprite>(Paint(8, 8, Texel), Rect(), Vector4{2, 2, 2, 2}));
    plain.SetSprite(image.GetSprite());
    image.SetFillCenter(false);
    plain.SetFillCenter(false);
    // The types are matched by number, so the first four must stand in the same order in both
    // enums.
    for (int type = 0; type < 4; ++type) {
        image.SetType(AdvanceImage::Type(type));
        plain.SetType(ImageType(type));
        Step();
        EXPECT_TRUE(std::ranges::equal(image.BuiltMesh().vertices, plain.BuiltMesh().vertices, [](auto& a, auto& b) {
            return a.position == b.position && a.uv == b.uv;
        })) << type;
        EXPECT_EQ(image.TriangleCount() * 3, std::ssize(plain.BuiltMesh().indices));
    }
}

TEST_F(ImagesTest, AMeshImageStretchesTheOutlineAlsoOfAnOverride)
{
    auto sprite = Make<Sprite>(Paint(20, 10, [](int, int) { return white; }));
    sprite->vertices = {{0, 0}, {0, 10}, {20, 0}};
    sprite->triangles = {0, 1, 2, 0};
    auto& image = Add<MeshImage>({0, 0, 100, 100});
    EXPECT_EQ(Ink(), 100 * 100);
    image.SetOverrideSprite(sprite);
    image.SetPreserveAspect(true);
    // Kept at 20 : 10, the sprite is 100 x 50 and starts at y = 25. A pixel is inside when its
    // centre is: x + 0.5 + 2 * (y - 25 + 0.5) < 100, which for whole numbers means < 99.
    EXPECT_TRUE(Shows([](int x, int y) { return y >= 25 && x + 2 * (y - 25) < 99 ? white : black; }));
}

TEST_F(ImagesTest, TouchesHitOnlyWhatIsOpaqueEnough)
{
    // Thirds: clear, half opaque, opaque.
    auto texture = Paint(30, 10, [](int x, int) {
        return Color32{255, 0, 0, std::uint8_t(x < 20 ? x / 10 * 128 : 255)};
    });
    auto& image = Add<MeshImage>({10, 10, 90, 50});
    image.SetSprite(Make<Sprite>(texture));
    // 128 / 255 is just above 0.5, so the middle third still counts at that threshold; at 0 even
    // the clear third does.
    const std::pair<float, const char*> cases[] = {{0, "xxx"}, {0.5f, "-xx"}, {1, "--x"}, {1.5f, "---"}};
    for (auto [threshold, wanted] : cases) {
        image.m_AlphaHitTestMinimumThreshold = threshold;
        std::string found;
        for (float x : {25.0f, 55.0f, 85.0f})
            found += Hits(image, x, 30) ? 'x' : '-';
        EXPECT_EQ(found, wanted) << threshold;
    }

    std::string logged;
    Log::SetRecorder([&](LogKind, std::string_view text) { logged += text; });
    image.m_AlphaHitTestMinimumThreshold = 0.5f;
    texture->MakeUnreadable();
    // With unreadable pixels the clear third is hit too, in spite of the threshold, and a message
    // is logged.
    EXPECT_TRUE(Hits(image, 25, 30));
    // The recorder refers to the local string, so it has to go before that does.
    Log::SetRecorder({});
    EXPECT_NE(logged.find("whose sprite texture cannot be read. texture"), logged.npos) << logged;
}

TEST_F(ImagesTest, APolygonImageIsHitInsideItsColliderOnly)
{
    auto& image = Add<PolygonImage>({0, 0, 100, 100});
    EXPECT_FALSE(Hits(image, 30, 30));
    // The points are relative to the image's centre: the triangle covers x + y < 100.
    AddTo<PolygonCollider2D>(image).points = {{-50, -50}, {-50, 50}, {50, -50}};
    EXPECT_TRUE(Hits(image, 30, 30));
    EXPECT_FALSE(Hits(image, 70, 70));
}

TEST_F(ImagesTest, ARadarChartCoversThePolygonOfItsValues)
{
    const double sine60 = std::sqrt(3.0) / 2;
    auto& chart = Add<RadarChart>({10, 10, 240, 160});   // radius 80 around 130, 90
    EXPECT_NEAR(Ink(), 1.5 * sine60 * 80 * 80, 60) << "a full triangle at first";
    chart.DrawPolygon("1,1,1,1,1,1");
    EXPECT_NEAR(Ink(), 3 * sine60 * 80 * 80, 160);
    EXPECT_THROW(chart.DrawPolygon("1,1,"), std::invalid_argument);

    chart.DrawPolygon("1,0.5,0.25,0.75");   // left, down, right, up
    EXPECT_TRUE(Shows([](int x, int y) -> std::optional<Color32> {
        const double dx = x + 0.5 - 130, dy = y + 0.5 - 90;
        // In each quadrant the edge is a straight line between two corners, on which dx and dy, as
        // shares of those corners' distances, add up to 1. The right corner, for one, is 0.25 * 80
        // = 20 away. Pixels close to the edge are left open.
        const double reach = dx / (dx < 0 ? -80 : 20) + dy / (dy < 0 ? -40 : 60);
        return std::abs(reach - 1) < 0.01 ? std::nullopt : std::optional(reach < 1 ? white : black);
    }));
    chart.SetRotation(90);
    // The longest corner, 80 to the left, now points down and covers a spot 75 below the centre.
    EXPECT_EQ(PixelAt(130, 15).r, 255);
    // A new number of sides drops the drawn values: the area is that of a full heptagon.
    chart.SetSides(7);
    EXPECT_NEAR(Ink(), 3.5 * std::sin(360 * DegToRad / 7) * 80 * 80, 60);
    chart.SetFill(false);
    EXPECT_EQ(Ink(), 0);
    chart.SetFill(true);
    for (int sides : {0, -1}) {
        chart.SetSides(sides);
        EXPECT_EQ(Ink(), 0);
    }
}

}   // namespace
}   // namespace ui
