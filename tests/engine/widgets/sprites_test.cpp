// Sprites, textures and frame animations, by their pixels.

#include "widgets_test.h"

namespace engine {
namespace {

class SpriteTest : public WidgetsTest
{
protected:
    // The default type is Simple, so a test names a type only where the border or the fill
    // matters.
    UISprite& AddSprite(const Rect& place, UIAtlas& atlas, const char* name, UISpriteType type = UISpriteType::Simple)
    {
        auto& sprite = Add<UISprite>(place);
        sprite.SetAtlas(&atlas);
        sprite.SetSpriteName(name);
        sprite.SetType(type);
        return sprite;
    }
    /// "a" and "b", each 8 x 8 with a rim of 2: red around green, blue around white.
    static UIAtlas& Framed()
    {
        auto paint = [](int x, int y) {
            // `x % 8` folds both sprites onto one 8 x 8 pattern and `x < 8` picks the colors: x =
            // 11 becomes 3, which at y = 3 lies in the middle 4 x 4, so it is white.
            return In({2, 2, 4, 4}, x % 8, y) ? (x < 8 ? green : white) : x < 8 ? red : blue;
        };
        return AddAtlas(Paint(16, 8, paint), {"a", "b"}, {2, 2, 2, 2});
    }
    // The expected picture of a bordered sprite at {10, 10, 60, 40}: a rim of 2 leaves 56 x 36 for
    // the middle, from 12 on. The middle is tested first, as the outer rectangle holds it too.
    static auto Rimmed(Color32 rim, Color32 middle)
    {
        return [=](int x, int y) {
            return In({12, 12, 56, 36}, x, y) ? middle : In({10, 10, 60, 40}, x, y) ? rim : black;
        };
    }
};

TEST_F(SpriteTest, SlicedAndTiledKeepTheBorderAndCustomCoordinatesShiftIt)
{
    UISprite& sprite = AddSprite({10, 10, 60, 40}, Framed(), "a", UISpriteType::Sliced);
    EXPECT_TRUE(Shows(Rimmed(red, green)));
    sprite.SetType(UISpriteType::Tiled);
    EXPECT_TRUE(Shows(Rimmed(red, green)));
    sprite.SetType(UISpriteType::Sliced);
    for (auto [name, value] : {std::pair<const char*, Value>{"isCustomUV", true},
                               {"customUScale", 1},
                               {"customVScale", 1},
                               {"customUOffset", 0.5}})
        sprite.Object().SendMessage(std::string("set_") + name, {&value, 1});
    // Half of the texture's 16 texels is 8, so the offset moves the sprite from "a" onto "b", and
    // the rim is still 2 wide.
    EXPECT_TRUE(Shows(Rimmed(blue, white)));
    sprite.MakePixelPerfect();
    EXPECT_EQ(sprite.Width(), 8);
}

TEST_F(SpriteTest, FillsStartAtTheLeftTheBottomOrTheTop)
{
    UIAtlas& atlas = AddAtlas(Paint(1, 1, [](int, int) { return red; }), {"dot"});
    UISprite& sprite = AddSprite({0, 0, 40, 40}, atlas, "dot", UISpriteType::Filled);
    sprite.SetFillAmount(0.25f);
    // A quarter of 40 is 10 pixels of width or height; the radial quarter is the upper right one,
    // clockwise from the top.
    for (auto [direction, shown] : {std::pair{FillMethod::Radial360, Rect{20, 20, 20, 20}},
                                    {FillMethod::Horizontal, {0, 0, 10, 40}},
                                    {FillMethod::Vertical, {0, 0, 40, 10}}}) {
        sprite.SetFillDirection(direction);
        EXPECT_TRUE(Shows([place = shown](int x, int y) { return In(place, x, y) ? red : black; }));
    }
    sprite.SetFillAmount(NAN);
    // The loop ended with the vertical fill, which made this point red at 0.25.
    EXPECT_EQ(PixelAt(5, 5), black);
}

TEST_F(SpriteTest, SpritesFollowTheirAtlas)
{
    UIAtlas& atlas = Framed();
    AddSprite({10, 10, 60, 40}, atlas, "a", UISpriteType::Sliced);
    AddSprite({100, 10, 60, 40}, atlas, "missing");
    // A frame with the old texture comes first, so the change has to reach sprites that are
    // already in use.
    Step();
    auto material = Make<Material>(Shader::Find("Quads"));
    material->SetMainTexture(Paint(16, 8, [](int, int) { return blue; }));
    atlas.SetExternalMaterial(material, "pictures/blue");
    EXPECT_TRUE(Shows(Rimmed(blue, blue)));
    EXPECT_EQ(atlas.ExternalMaterialImagePath(), "pictures/blue");
    DestroyNow(&atlas);
    // The sprites outlive their atlas and then draw nothing.
    EXPECT_TRUE(Shows(Rimmed(black, black)));
}

TEST_F(SpriteTest, ATextureShowsItsCoordinateRectangle)
{
    UITexture& widget = AddPlain({10, 10, 60, 40});
    widget.SetMainTexture(Paint(2, 1, [](int x, int) { return x == 0 ? red : green; }));
    // From 0.5 on, half of the width is the second of the two texels.
    widget.SetUvRect({0.5f, 0, 0.5f, 1});
    EXPECT_TRUE(Shows(Rimmed(green, green)));
}

TEST_F(SpriteTest, AnAnimationGoesThroughTheFramesOfItsPrefix)
{
    // Four names share 16 texels, so a sprite is 4 wide. The list is out of order on purpose of
    // the checks below.
    UIAtlas& atlas = AddAtlas(Paint(16, 4, [](int, int) { return red; }), {"f10", "other", "f2", "f1"});
    UISprite& sprite = AddSprite({0, 0, 50, 50}, atlas, "other");
    auto& animation = sprite.Object().Add<UISpriteAnimation>();
    animation.SetNamePrefix("f");
    animation.framesPerSecond = 4;
    auto play = [&] {
        animation.ResetToBeginning();
        std::string shown = sprite.SpriteName();
        for (int i = 0; i < 4; ++i) {
            Frame::Run(0.25);
            shown += sprite.SpriteName();
        }
        return shown;
    };
    // The frames go by number, f2 before f10, and start over after the last; a step of 0.25 s is
    // one frame at 4 per second.
    EXPECT_EQ(play(), "f1f2f10f1f2");
    EXPECT_EQ(sprite.Width(), 4);
    // Without the loop the last frame stays and the animation stops.
    animation.loop = false;
    EXPECT_EQ(play(), "f1f2f10f10f10");
    EXPECT_FALSE(animation.IsPlaying());
}

}   // namespace
}   // namespace engine
