/*
 * Checks text layout by filling a generator from settings and reading back its lines, characters
 * and vertices, then checks the fonts and the glyph cache beneath it. Expected numbers come from
 * FreeType itself or from widths measured with the same font where they would depend on its
 * shapes. Settings and generator start fresh in each test, but the registry, the resource folder
 * and the cache are shared. A test that swaps the folder or adds a listener to the cache therefore
 * has to undo it.
 */
#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/files/file.h"
#include "engine/render/render.h"
#include "engine/text/glyph_cache.h"
#include "engine/text/text_generator.h"
#include "engine/text/utf16.h"

#include <ft2build.h>
#include FT_FREETYPE_H
#include <gtest/gtest.h>

#include <filesystem>
#include <random>
#include <unistd.h>

namespace engine {
namespace {

constexpr const char* fontFile = RESOURCES "/fonts/default.ttc";

class TextLayouts : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        DescribeCore(Registry::Instance());
        DescribeAssets(Registry::Instance());
        DescribeRender(Registry::Instance());
        DescribeText(Registry::Instance());
        Resources::SetFolder(RESOURCES);
    }

    /// The first character of each line.
    std::vector<int> LineStarts(std::string_view text)
    {
        generator.Populate(text, settings);
        std::vector<int> starts;
        for (const TextLine& line : generator.Lines())
            starts.push_back(line.firstCharacter);
        return starts;
    }
    /// "#" for a quad with an area, "." for an empty one.
    std::string Quads(std::string_view text)
    {
        generator.Populate(text, settings);
        std::string shape;
        // Each character owns four vertices, and 0 and 2 are opposite corners, so a quad is empty
        // when they coincide. In "a b\n你" the blank, the line break and the closing quad have no
        // area, which gives "#.#.#.".
        for (std::size_t i = 0; i < generator.Vertices().size(); i += 4)
            shape += generator.Vertices()[i].position == generator.Vertices()[i + 2].position ? '.' : '#';
        return shape;
    }
    float Width(std::string_view text) const { return TextGenerator::PreferredWidth(text, settings); }

    // The pivot puts the top left corner of the box at the origin, so x grows from 0 and lines go
    // down into negative y.
    TextSettings settings{.fontSize = 20, .extents = {1000, 1000}, .pivot = {0, 1}};
    TextGenerator generator;
};

TEST_F(TextLayouts, AdvancesAndInkAreThoseOfFreeType)
{
    FT_Library library;
    FT_Face face;
    ASSERT_EQ(FT_Init_FreeType(&library), 0);
    ASSERT_EQ(FT_New_Face(library, fontFile, 0, &face), 0);
    FT_Set_Pixel_Sizes(face, 0, 30);
    settings.scale = 1.5f;
    generator.Populate("AVgy你好", settings);
    const auto& page = static_cast<AlphaTexture&>(*generator.Page());
    const float baseline = -std::round(30.0f * face->ascender / face->units_per_EM);
    float pen = 0;
    FT_UInt before = 0;
    const UIVertex* quad = generator.Vertices().data();
    for (char32_t c : std::u32string(U"AVgy你好")) {
        const FT_UInt index = FT_Get_Char_Index(face, c);
        FT_Vector kerning{};
        // Hands over the previous glyph and stores the present one for the next round; the first
        // round passes index 0. Unfitted kerning is in 1/64 pixel, hence the division before
        // rounding.
        FT_Get_Kerning(face, std::exchange(before, index), index, FT_KERNING_UNFITTED, &kerning);
        pen += std::round(static_cast<float>(kerning.x) / 64);
        ASSERT_EQ(FT_Load_Glyph(face, index, FT_LOAD_NO_HINTING | FT_LOAD_RENDER), 0);
        const FT_GlyphSlot glyph = face->glyph;
        // The quad reaches one pixel beyond the bitmap on each side, which accounts for the 1 here
        // and the 2 in the width.
        EXPECT_EQ(quad[0].position.x + 1, pen + static_cast<float>(glyph->bitmap_left));
        EXPECT_EQ(quad[0].position.y - 1, baseline + static_cast<float>(glyph->bitmap_top));
        EXPECT_EQ(quad[2].position.x - quad[0].position.x - 2, static_cast<float>(glyph->bitmap.width));
        const Vector2 corner = quad[0].uv * static_cast<float>(page.Width());
        for (int y = 0; y < static_cast<int>(glyph->bitmap.rows); ++y) {
            for (int x = 0; x < static_cast<int>(glyph->bitmap.width); ++x) {
                // The page's rows run upwards while the bitmap's run down. With the corner at (10,
                // 40), column 10 and row 39 are margin, so the bitmap begins at column 11 and row
                // 38.
                ASSERT_EQ(page.Alpha(static_cast<int>(corner.x) + 1 + x, static_cast<int>(corner.y) - 2 - y),
                          glyph->bitmap.buffer[y * glyph->bitmap.pitch + x]);
            }
        }
        pen += std::round(static_cast<float>(glyph->linearHoriAdvance) / 65536);
        quad += 4;
    }
    EXPECT_EQ(Width("AVgy你好"), pen);
    FT_Done_FreeType(library);
}

TEST_F(TextLayouts, LinesBreakAtBlanksBetweenIdeographsAndInsideLongWords)
{
    struct Case
    {
        const char* text;
        const char* room;   // as wide as this
        std::vector<int> starts;
    };
    // Blanks that don't fit hang over the edge, so "11    22" goes on at 6. A word too long for a
    // line first moves to its own and is then cut: "1 11111" in the width of three digits starts
    // lines at 0, 2 and 5. Without room a line still takes one character, a final line break opens
    // an empty line, and a tag inside a word is no place to break.
    const Case cases[] = {{"", "a", {0}},
                          {"11 22 33", "11 22", {0, 6}},
                          {"11 22 33", "11 2", {0, 3, 6}},
                          {"11    22", "11", {0, 6}},
                          {"1111111", "111", {0, 3, 6}},
                          {"1 11111", "111", {0, 2, 5}},
                          {"111", "", {0, 1, 2}},
                          {"你好世界啊", "你好", {0, 2, 4}},
                          {"你1111", "你111", {0, 1}},
                          {"11你好", "11你", {0, 3}},
                          {"1\n\n2\n", "111", {0, 2, 3, 5}},
                          {"1 1<i>1</i>1", "1 11", {0, 2}}};
    for (const Case& c : cases) {
        // The extents still hold the room of the case before while this one is measured, so the
        // preferred width must not depend on them.
        settings.extents.x = Width(c.room);
        EXPECT_EQ(LineStarts(c.text), c.starts) << c.text << " in " << c.room;
    }
    settings.horizontalOverflow = HorizontalOverflow::Overflow;
    EXPECT_EQ(LineStarts("11111 22222").size(), 1u);
}

TEST_F(TextLayouts, EveryAnchorPlacesLinesOrInk)
{
    // Two ideographs of size 20 leave 200 of the 240 free across, and one line leaves 100 free in
    // height. Anchor 5 is column 2 and row 1, so x is 200 and y is 50.
    settings.extents = {240, 100 + Font::Default().LineHeight(20)};
    settings.pivot = {0, 0};
    for (int anchor = 0; anchor < 9; ++anchor) {
        settings.alignment = static_cast<TextAnchor>(anchor);
        settings.alignByGeometry = false;
        generator.Populate("你好", settings);
        EXPECT_EQ(generator.Extents().x, static_cast<float>(anchor % 3 * 100));
        EXPECT_EQ(generator.Extents().y, static_cast<float>(100 - anchor / 3 * 50));

        settings.alignByGeometry = true;
        generator.Populate(".", settings);
        const Vector3 &topLeft = generator.Vertices()[0].position, &bottomRight = generator.Vertices()[2].position;
        const Box2 ink{{topLeft.x + 1, bottomRight.y + 1}, {bottomRight.x - 1, topLeft.y - 1}};
        const Vector2 pivot = AnchorPivot(settings.alignment);
        // Half a pixel off on both axes is a distance of 0.71, which passes; a whole pixel on one
        // axis doesn't.
        EXPECT_LT(Distance(ink.At(pivot), Box2{{}, settings.extents}.At(pivot)), 0.8f) << anchor;
    }
}

TEST_F(TextLayouts, ThePreferredSizeIsTheLeastThatShowsAll)
{
    const char* text = "Some <size=33>large</size> words\n和一些汉字";
    settings.lineSpacing = 1.3f;
    for (float scale : {1.0f, 2.0f / 3, 1.7f}) {
        settings.scale = scale;
        settings.extents.x = Width(text) / scale;
        settings.extents.y = TextGenerator::PreferredHeight(text, settings) / scale;
        EXPECT_EQ(LineStarts(text), (std::vector{0, 33}));
        EXPECT_NEAR(generator.Extents().width, settings.extents.x * scale, 0.01f);
        EXPECT_NEAR(generator.Extents().height, settings.extents.y * scale, 0.01f);
        // One unit less in height drops the whole last line: the seven empty quads are the line
        // break, five ideographs and the closing one.
        settings.extents.y -= 1;
        EXPECT_TRUE(Quads(text).ends_with("#......."));
        EXPECT_EQ(generator.VisibleCharacterCount(), 33);
    }
}

TEST_F(TextLayouts, BestFitFindsTheLargestSizeOfItsRange)
{
    settings.bestFit = true;
    // Each ideograph is as wide as the font size: four in a row fill 100 at 25, and two rows of
    // two fill 60 at 30. The large and the tiny box stop at the ends of the range, 40 and 10, the
    // latter even though the text doesn't fit.
    const std::pair<Vector2, int> cases[] = {{{1000, 1000}, 40}, {{100, 30}, 25}, {{60, 80}, 30}, {{5, 5}, 10}};
    for (auto [extents, size] : cases) {
        settings.extents = extents;
        generator.Populate("你好世界", settings);
        EXPECT_EQ(generator.FontSizeUsed(), size) << ToText(extents);
    }
}

TEST_F(TextLayouts, ThereIsAQuadForEveryUtf16UnitAndOneMore)
{
    // Accepted tags get empty quads, while unknown, unclosed, unopened and malformed ones are
    // drawn as text. The second half of a surrogate pair is empty, and each stray byte gets a quad
    // of its own. Some literals are split because a following a or b would be read as part of the
    // hex escape.
    const std::pair<const char*, const char*> cases[] = {{"", "."},
                                                         {"a b\n你", "#.#.#."},
                                                         {"<b>a</b>", "...#....."},
                                                         {"<material=1>a</material>", "............#............"},
                                                         {"a\xf0\x9f\x98\x80"
                                                          "b",
                                                          "##.#."},
                                                         {"<u>a</u>", "########."},
                                                         {"<b>a", "####."},
                                                         {"a</i>", "#####."},
                                                         {"<size=x>a</size>", "################."},
                                                         {"\xe4\xbd"
                                                          "a\xff",
                                                          "####."}};
    for (auto [text, quads] : cases)
        EXPECT_EQ(Quads(text), quads) << text;

    settings.color.a = 0.5f;
    generator.Populate("a<color=red>b<color=#00ff0080>c</color>d</color>e", settings);
    auto colorAt = [&](std::size_t unit) { return generator.Vertices()[unit * 4].color; };
    // Units count the tags: b is 12, c 30, d 39 and e 48. The settings' alpha multiplies the
    // tag's, so 0x80, or 128, becomes 64, and a closing tag brings back the colour outside it.
    EXPECT_TRUE(colorAt(12) == (Color32{255, 0, 0, 128}) && colorAt(39) == colorAt(12));
    EXPECT_TRUE(colorAt(30) == (Color32{0, 255, 0, 64}) && colorAt(48) == colorAt(0));
    EXPECT_TRUE(generator.Vertices()[4].position == (Vector3{Width("a"), -Font::Default().At(20).Ascent(), 0}));
    EXPECT_GT(Width("<b>你好</b>"), Width("你好"));
    settings.richText = false;
    EXPECT_EQ(Quads("<b>a</b>"), "########.");
}

TEST_F(TextLayouts, PackMakesWholeFontsAndADamagedOneLooksLikeTheBuiltInOne)
{
    const std::string folder = testing::TempDir() + "fonts" + std::to_string(getpid());
    const std::string bytes = File::ReadAll(fontFile);
    Folder::Create(folder + "/in");
    File::Write(folder + "/in/whole.ttc", bytes);
    const std::string pack = PACK " assets " + folder + "/in " + folder + "/out";
    ASSERT_EQ(std::system(pack.c_str()), 0);
    File::Write(folder + "/in/stump.ttf", bytes.substr(0, bytes.size() / 2));
    EXPECT_NE(std::system(pack.c_str()), 0);
    const float width = Width("Hi 你");
    Resources::SetFolder(folder + "/out");
    const auto whole = Resources::Load<Font>("whole");
    // Put back before the next fatal assertion, or a failure would leave later tests with a
    // deleted folder.
    Resources::SetFolder(RESOURCES);
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(whole);
    // A damaged font shows the built-in one and passes the width check below, so only a different
    // face proves that the packed one was really loaded.
    EXPECT_NE(whole->At(20).Find('H').face, Font::Default().At(20).Find('H').face);
    for (const AssetRef<Font>& font :
         {whole, Make<Font>(bytes.substr(0, 100)), Make<Font>(bytes.substr(0, bytes.size() / 2))}) {
        settings.font = font.Get();
        EXPECT_EQ(Width("Hi 你"), width);
        EXPECT_EQ(Quads("Hi 你").size(), 5u);
    }
}

TEST_F(TextLayouts, AnyTextAtAnySizeGivesFiniteVertices)
{
    const char* pieces[] = {"<b>",         "</b>", "<i>",         "</i>", "<size=100000>", "<size=-5>", "</size>",
                            "<color=#12>", "<",    "\n",          " ",    "\xf0",          "\x80",      "</color>",
                            "你",          "word", "<color=red>", "\t"};
    const float numbers[] = {0, -3, 1, 20, 100000, NAN, INFINITY};
    std::minstd_rand random(1);
    auto number = [&] { return numbers[random() % std::size(numbers)]; };
    for (int round = 0; round < 2000; ++round) {
        std::string text;
        while (random() % 12 != 0)
            text += pieces[random() % std::size(pieces)];
        settings = {.fontSize = Narrow<int>(number()),
                    .lineSpacing = number(),
                    .alignByGeometry = random() % 2 == 0,
                    .verticalOverflow = static_cast<VerticalOverflow>(random() % 2),
                    .bestFit = random() % 4 == 0,
                    .maxSize = Narrow<int>(number()),
                    .extents = {number(), number()},
                    .scale = number()};
        generator.Populate(text, settings);
        ASSERT_EQ(generator.Vertices().size(), generator.Characters().size() * 4);
        // The sum checks both at once: a NaN or an infinity in either makes it not finite, even
        // when infinities of opposite sign meet.
        for (const UIVertex& vertex : generator.Vertices())
            ASSERT_TRUE(std::isfinite(vertex.position.x + vertex.position.y)) << text;
    }
}

TEST_F(TextLayouts, TheNoticeOfANewPageCanBeHeldBack)
{
    for (int i = 0; i < 10; ++i)
        Frame::Run(0);
    int notices = 0;
    const auto token = GlyphCache::Rebuilt().Add([&] { ++notices; });
    {
        const GlyphCache::HoldNotice hold;
        const auto generation = GlyphCache::Generation();
        // Each smaller size asks for new glyphs until the cache moves to another generation, which
        // is the only way out of the loop.
        for (int size = 256; GlyphCache::Generation() == generation; --size)
            Font::Default().RequestCharacters("你好世界", size);
        EXPECT_EQ(notices, 0);
    }
    EXPECT_EQ(notices, 1);
    GlyphCache::Rebuilt().Remove(token);
}

TEST_F(TextLayouts, TextsThatOverfillTheLargestPageComeToRest)
{
    bool isMarked = true;
    const auto token = GlyphCache::Rebuilt().Add([&] { isMarked = true; });
    // The flag starts as true to let the first round in and is cleared before the requests, so a
    // round without a rebuild ends the loop. After five rounds the count stops it before the flag
    // is touched, and a rebuild in the last round stays visible to the check.
    for (int frame = 0; frame < 5 && std::exchange(isMarked, false); ++frame) {
        for (char16_t character = u'一'; character < u'一' + 400; ++character)
            Font::Default().RequestCharacters(ToUtf8({&character, 1}), Font::LargestSize);
        Frame::Run(0);
    }
    EXPECT_FALSE(isMarked);
    GlyphCache::Rebuilt().Remove(token);
}

}   // namespace
}   // namespace engine
