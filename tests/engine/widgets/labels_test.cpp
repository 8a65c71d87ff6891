// Labels: their sizes against their ink, markup, effects and bitmap fonts.

#include "widgets_test.h"

namespace engine {
namespace {

// Checks what labels measure, lay out and draw by looking at the pixels of rendered pictures.
// AddLabel puts a label with its lower left corner at (20, 20), and HoldsInk relies on that corner
// when it builds the box to compare with. InkWhere takes a new picture and bounds the pixels that
// pass a test; Ink and InkOf are that search for any visible colour and for one exact colour.
// Since the whole picture is searched, a second label left on the screen would widen the result.
class LabelTest : public WidgetsTest
{
protected:
    UILabel& AddLabel(std::string_view text, LabelOverflow overflow = LabelOverflow::ResizeFreely, Vector2 size = {})
    {
        auto& label = Add<UILabel>({20, 20, size.x, size.y});
        label.SetFontSize(24);
        label.SetOverflow(overflow);
        label.SetText(text);
        return label;
    }

    /// Around the pixels of the next picture that pass the test.
    template <class F>
    static Box2 InkWhere(F test)
    {
        const std::vector<Color32> pixels = Picture()->Pixels();
        // Stays empty when no pixel passes, so callers that need ink must ask HasArea first.
        Box2 ink = Box2::Empty();
        for (int i = 0; const Color32& pixel : pixels) {
            const Vector2 at{static_cast<float>(i % Screen::Width()), static_cast<float>(i / Screen::Width())};
            ++i;
            if (test(pixel)) {
                ink.Grow(at);
                // The far corner of the pixel counts too: a single pixel at (3, 4) gives a box
                // from (3, 4) to (4, 5), not one without area.
                ink.Grow(at + Vector2::One());
            }
        }
        return ink;
    }
    static Box2 Ink()
    {
        // The threshold leaves out the faintest edge pixels, up to a sum of 60 over the three
        // channels.
        return InkWhere([](Color32 pixel) { return pixel.r + pixel.g + pixel.b > 60; });
    }
    static Box2 InkOf(Color32 color)
    {
        // Exact equality leaves out blended edge pixels, so boxes of two colours can be compared
        // without their soft borders.
        return InkWhere([&](Color32 pixel) { return pixel == color; });
    }
    static bool HoldsInk(UILabel& label)
    {
        const Box2 ink = Ink(), box = Box2::Of({20, 20, label.LocalBox().Size().x, label.LocalBox().Size().y});
        // HasArea comes first because a label that draws nothing must fail here.
        return ink.HasArea() && box.Contains(ink.min) && box.Contains(ink.max);
    }
};

TEST_F(LabelTest, TheMeasuredSizeIsTheOneLaidOutAndHoldsTheInk)
{
    UILabel& label = AddLabel("");
    for (const char* text : {"Hello, world", "[ff0000]Red[-] and [u]lined[/u]", "two\nlines of 汉字", "\\[u]x\\\\"}) {
        // Bit 0 of the variant turns markup on and bit 1 turns spacing on, so variant 3 has both.
        for (int variant = 0; variant < 4; ++variant) {
            SCOPED_TRACE(text + (" " + ToText(variant)));
            label.SetText(text);
            label.SetFontSize(18);
            label.SetSupportEncoding(variant & 1);
            label.SetSpacingX(variant & 2 ? 1 : 0);
            label.SetSpacingY(variant & 2 ? 5 : 0);
            const Vector2 size = UILabel::Measure(text, label.GetStyle());
            EXPECT_EQ(label.LocalBox().Size(), size);
            EXPECT_EQ(label.PrintedSize(), size);
            EXPECT_TRUE(HoldsInk(label));
            // Catches a measured size that is too large, which holding the ink would not. The
            // label starts at 20 on a screen 320 wide, so at most 300 of its width can be seen.
            EXPECT_GT(Ink().Size().x, std::min(size.x, 300.0f) - 8);
        }
    }
    // Spacing lies between characters and lines, not after them: "a b" has two gaps of 3, and the
    // one line break adds 5.
    EXPECT_EQ(UILabel::Measure("a b\nc", {.spacingX = 3, .spacingY = 5}) - UILabel::Measure("a b\nc", {}),
              (Vector2{6, 5}));
}

TEST_F(LabelTest, MarkupTakesNoRoomAndWhatIsNoTagIsText)
{
    // An extra [-] with nothing to end still vanishes. A backslash gives way to the character
    // after it, but a last one stays. Wrong hex digits, unknown tags and unclosed brackets are
    // text. In the last pair a tag splits a UTF-8 character, and each of its three bytes then
    // measures like an invalid one.
    for (auto [marked, plain] : {std::pair{"[00ff00]a[-][-][u]b[/u]", "ab"},
                                 {"\\[u]\\\\\\a\\", "[u]\\a\\"},
                                 {"[00ff0g][b][00ff00", "[00ff0g][b][00ff00"},
                                 {"<b>x</b>\xe6[u]\xb1\x89", "<b>x</b>\xff\xff\xff"}})
        EXPECT_EQ(UILabel::Measure(marked, {}), UILabel::Measure(plain, {.markup = false})) << marked;
    // The equality above would also hold if both sides dropped the angle brackets, so this shows
    // that they take room.
    EXPECT_GT(UILabel::Measure("<b>x</b>", {}).x, 4 * UILabel::Measure("x", {}).x);
}

TEST_F(LabelTest, ColoursNestAndLinesRunUnderBlanks)
{
    UILabel& label = AddLabel("[ff0000]H[00ff00]H[-]H[-]H");
    label.SetColor(ToColor(blue));
    const Box2 reds = InkOf(red), greens = InkOf(green), blues = InkOf(blue);
    // The letters come out red, green, red and blue: each [-] returns to the colour before, and
    // the last one to the label's own. The reds therefore reach around the green.
    EXPECT_TRUE(reds.min.x < greens.min.x && greens.max.x < reds.max.x && reds.max.x < blues.min.x);

    // Only blanks are green here, so any green pixel belongs to the line below them.
    label.SetText("H[u][00ff00]   [-][/u]H");
    const Box2 line = InkOf(green);
    EXPECT_EQ(line.min.x, 20 + UILabel::Measure("H", label.GetStyle()).x);
    EXPECT_EQ(line.Size(), (Vector2{UILabel::Measure("   ", label.GetStyle()).x, 2}));
    EXPECT_LT(line.max.y, blues.min.y);
}

TEST_F(LabelTest, EachOverflowKeepsTheTextInsideAndGrowsOnRequest)
{
    const char* text = "one two three four";
    for (LabelOverflow overflow :
         {LabelOverflow::ShrinkContent, LabelOverflow::ClampContent, LabelOverflow::ResizeHeight}) {
        UILabel& label = AddLabel(text, overflow, {100, 40});
        const Vector2 whole = UILabel::Measure(text, label.GetStyle());
        const Vector2 wrapped = UILabel::Measure(text, label.GetStyle(), 100);
        EXPECT_TRUE(HoldsInk(label));
        EXPECT_EQ(label.LocalBox().Size(), (Vector2{100, overflow == LabelOverflow::ResizeHeight ? wrapped.y : 40}));
        // Only clamping leaves a single line at full size in the 40 units; shrinking changes the
        // size of the text and resizing the height adds lines.
        EXPECT_EQ(label.PrintedSize().y == whole.y, overflow == LabelOverflow::ClampContent);
        // The label must grow back from nothing to its unwrapped size, so the old width of 100 may
        // not linger.
        label.SetDimensions(0, 0);
        label.MakePixelPerfect();
        EXPECT_EQ(label.LocalBox().Size(), whole);
        EXPECT_EQ(label.PrintedSize(), whole);
        // The next label stands at the same place, and HoldsInk would see the ink of both.
        DestroyNow(&label.Object());
    }
}

TEST_F(LabelTest, AlignmentFollowsThePivotUnlessItIsSet)
{
    UILabel& label = AddLabel("H", LabelOverflow::ClampContent, {200, 100});
    const Box2 first = Ink();
    const Vector2 spare = Vector2{200, 100} - label.PrintedSize();
    label.SetAlignment(LabelAlignment::Right);
    EXPECT_EQ(Ink().min, first.min + Vector2({spare.x, 0}));
    label.SetAlignment(LabelAlignment::Automatic);
    label.SetPivot(UIPivot::TopRight);
    // Puts the rectangle back where it was, so that the ink moves only by the alignment: the spare
    // room in both directions.
    label.SetRect(20, 20, 200, 100);
    EXPECT_EQ(Ink().min, first.min + spare);
}

TEST_F(LabelTest, ShadowAndOutlineLieBehindTheText)
{
    UILabel& label = AddLabel("H");
    const Box2 text = InkOf(white);
    label.SetEffectColor(ToColor(red));
    label.SetEffectDistance({5, 3});
    label.SetEffectStyle(LabelEffect::Shadow);
    // A positive vertical distance moves the shadow down, hence the minus 3.
    EXPECT_EQ(InkOf(red), (Box2{text.min + Vector2{5, -3}, text.max + Vector2{5, -3}}));
    label.SetEffectStyle(LabelEffect::Outline);
    EXPECT_EQ(InkOf(red), (Box2{text.min - Vector2{5, 3}, text.max + Vector2{5, 3}}));
    // White would lose pixels at its borders if the red were drawn over it.
    EXPECT_EQ(InkOf(white), text);
}

TEST_F(LabelTest, ACrispLabelTakesGlyphsOfItsSizeOnTheScreen)
{
    UILabel& label = AddLabel("HHH");
    auto blurredPixels = [] {
        // Counts pixels between dark and bright, which are the soft edges of white glyphs on
        // black.
        return std::ranges::count_if(Picture()->Pixels(), [](Color32 c) { return c.r > 30 && c.r < 225; });
    };
    // The label is laid out for the small screen first, so it has to fetch new glyphs after the
    // resize.
    Step();
    Screen::Resize(1280, 720);
    const auto crisp = blurredPixels();
    const Vector2 size = Ink().Size();
    label.SetCrispness(LabelCrispness::Never);
    EXPECT_GT(blurredPixels(), 2 * crisp);
    EXPECT_NEAR(Ink().Size().x, size.x, 10);
}

TEST_F(LabelTest, ABitmapFontDrawsItsGlyphsWithOffsetsAndKerning)
{
    // The font's sprite is the right half: "A" is its red top, "B" its green bottom.
    auto& font = GameObject::Create("font").Add<UIFont>();
    font.atlas =
        &AddAtlas(Paint(16, 8, [](int x, int y) { return x < 8    ? blue
                                                         : y >= 4 ? red
                                                                  : green; }), {"x", "font"});
    // A label of size 24 doubles the measures of this font, whose size is 12.
    font.bmFont = {.charSize = 12, .baseOffset = 10, .spriteName = "font"};
    font.bmFont.glyphs['A'] = {.width = 8, .height = 4, .advance = 10};
    // The glyph's y counts down from the top of the sprite, while Paint counts up from the bottom.
    font.bmFont.glyphs['B'] = {
        .y = 4, .width = 4, .height = 4, .offsetX = 1, .offsetY = 6, .advance = 6, .kerning = {{'A', -2}}};
    font.bmFont.glyphs['C'] = {.x = -8, .width = 8, .height = 8, .advance = 3};   // outside the sprite
    UILabel& label = AddLabel("AB?C");
    label.SetBitmapFont(&font);
    // Doubled, A advances 20, the kerning takes 4, B adds 12 and C adds 6, which makes 34. The
    // font has no "?", so that adds nothing.
    EXPECT_EQ(label.LocalBox().Size(), (Vector2{34, 24}));
    EXPECT_TRUE(Shows([](int x, int y) {
        // B starts at 20 + 20 - 4 + 2 = 38, and its top lies 12 below the label's top at 44. C
        // would show blue if it were drawn from beyond the sprite.
        return In({20, 36, 16, 8}, x, y) ? red : In({38, 24, 8, 8}, x, y) ? green : black;
    }));

    font.bmFont.glyphs['A'].advance = 20;
    font.MarkAsChanged();
    // A now advances 40, so B begins at 20 + 40 - 4 + 2 = 58 and covers this pixel.
    EXPECT_EQ(PixelAt(60, 25), green);
    DestroyNow(&font);
    // The atlas has no white, so white ink shows that the label has gone over to other glyphs.
    EXPECT_TRUE(InkOf(white).HasArea());
}

}   // namespace
}   // namespace engine
