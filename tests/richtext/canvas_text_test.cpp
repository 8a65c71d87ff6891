/*
 * Checks rich text from its parts up to the pixels on a canvas. The first tests need no canvas:
 * they cover UTF-16 conversion, the pairing of tags, link codes and the emoji table. The
 * CanvasTextTest cases then set a text, call Step to have it built and drawn, and look at the
 * quads of its mesh or at single pixels. Meshes hold four vertices for each quad, which is how
 * characters, emoji and link ranges are counted here.
 */
#include "engine/canvas/canvas_test.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/text/utf16.h"
#include "fuzz.h"
#include "richtext/text/inline_sprites.h"
#include "richtext/text/inline_text.h"
#include "richtext/text/rich_text_helper.h"
#include "richtext/text/sprite_asset.h"
#include "richtext/text/text_generator_ex.h"
#include "richtext/text/text_spacing.h"
#include "temporary_folder.h"

namespace richtext {
namespace {

TEST(Utf16, KeepsOrReplacesHalves)
{
    // The lengths are given because the text holds a null character. The 11 bytes are 2 + 3 + 4 +
    // 1 + 1, and the emoji takes two of the 6 units.
    EXPECT_EQ(ToUtf16(std::string_view("é中😀\0\xff", 11)), std::u16string(u"é中😀\0\uFFFD", 6));
    EXPECT_EQ(ToUtf8(u"é中😀"), "é中😀");
    // The two halves of the emoji used above. In the wrong order they form no pair, so each is
    // replaced by itself.
    const std::u16string high(1, 0xd83d), low(1, 0xde00);
    EXPECT_EQ(ToUtf8(low + high), "\uFFFD\uFFFD");
    // With Keep a lone half is written as three bytes, and two such halves that meet are joined
    // again on reading. Without Keep each of the three bytes is replaced.
    EXPECT_EQ(ToUtf16(ToUtf8(high, Halves::Keep) + ToUtf8(low, Halves::Keep), Halves::Keep), u"😀");
    EXPECT_EQ(ToUtf16(ToUtf8(high, Halves::Keep)), u"\uFFFD\uFFFD\uFFFD");
}

TEST(RichTextSpans, PairTagsAndCarryTheirStyle)
{
    // Tags stand as "_"; behind a text come "*" for bold, "/" for italic, and its size.
    const std::pair<std::u16string_view, std::string_view> cases[] = {
        {u"a<b>c</b>d", "a|_|c*|_|d|"},
        {u"<b>x", "<b>|x|"},
        {u"<b><i>x</b></i>", "<b>|_|x/|</b>/|_|"},
        {u"<size=12a><size=>x</size>", "<size=12a>|_|x0|_|"},
        {u"<size=20><size=99999999999>x</size><color=red>y</color></size>", "_|_|x|_|_|y20|_|_|"},
        {u"\\<b>\\nx\\", "<|b>|\n|x|\\|"},
        {u"b>x</b>", "_|x*|_|"},
        {u"B>x</B><color=<i>y</i>", "B>x</B><color=|_|y/|_|"},
    };
    // Only a pair makes tags: a lone or crossed opening tag stays text. A size that overflows
    // still pairs, but leaves its text without a size, even inside size 20. A backslash makes the
    // following bracket plain text.
    for (const auto& [text, expected] : cases) {
        std::string found;
        for (const RichTextSpanInfo& span : RichTextHelper::ParseRichText(text, false, false)) {
            found += span.isVisible
                         ? ToUtf8(span.text.Value()) + (span.isBold ? "*" : "") + (span.isItalic ? "/" : "") +
                               (span.size < 0 ? "" : std::to_string(span.size)) + "|"
                         : "_|";
        }
        EXPECT_EQ(found, expected);
    }
}

TEST(LinkCodes, BecomeTheirNames)
{
    const std::tuple<std::string_view, std::string_view, std::string_view> cases[] = {
        {"😀[1#2#3#-4#5_6#Shop]", "😀[Shop]", "1 2 3 -4 5_6 Shop 2-8;"},
        {"[8#####]x]y", "]xy", "8 0 0 0  ]x 0-2;"},
        {"[#######x]", "[##x]", "0 0 0 0  ##x 0-5;"},
        {"a[-1#####x]b", "ab", ""},
        {"[1#-2####x] [-#####x] [1#4294967295####y]", "[1#-2####x] [-#####x] [y]", "1 4294967295 0 0  y 22-25;"},
        {"[1####x] [1#####", "[1####x] [1#####", ""},
    };
    for (const auto& [text, output, expected] : cases) {
        // Five "#" signs end the five ids, and what follows up to the bracket is the name, so
        // further "#" signs belong to it. Empty number fields read as 0. First id 8 shows the name
        // without brackets, and -1 removes the code and makes no link.
        std::vector<HrefInfo> links;
        EXPECT_EQ(ReplaceLinkCodes(text, links), output);
        std::ostringstream found;
        for (const HrefInfo& l : links) {
            // The indices count vertices, four for each UTF-16 unit. In the first case the emoji
            // takes units 0 and 1 and "[Shop]" the next six, which gives 2-8.
            found << l.ID1 << " " << l.ID2 << " " << l.ID3 << " " << l.ID4 << " " << l.ID5 << " " << l.name << " "
                  << l.startIndex / 4 << "-" << l.endIndex / 4 << ";";
        }
        EXPECT_EQ(found.str(), expected);
    }
}

TEST(EmojiTables, EndAtADamagedLine)
{
    // The damaged lines lack a column, hold no number, or repeat a key or a name. The sound line
    // for "c" behind them must not be read either.
    for (const std::string damaged :
         {"b\t[1]\t\t0\t0", "b\t[1]\t\t0\tx\t1", "b\t[0]\t\t0\t0\t1", "a\t[1]\t\t0\t0\t1"}) {
        const EmojiTable table("header\n\r\n{a}\t[0]\t\t0.5\t0\t0.25\r\n" + damaged + "\nc\t[2]\t\t0\t0\t1", true);
        EXPECT_EQ(table.EmojiKeys, (std::map<int, std::string>{{2, "[0]"}})) << damaged;
        EXPECT_EQ(table.names.at("a"), "[0]");
        EXPECT_EQ(table.EmojiIndex.at("[0]").size, 0.25f);
    }
}

class CanvasTextTest : public CanvasTest
{
protected:
    template <class T>
    static T& Described(GameObject& object)
    {
        // The registry outlives a single test, so a class is described only if no earlier call has
        // done it.
        if (!ClassOf<T>().IsDescribed())
            Registry::Instance().Class<T>();
        return object.Add<T>();
    }

    /// Size 20, with a table in which "[0]" and "[long]" are the green and the red half of a sheet.
    InlineText& AddInlineText(std::string_view content, float width)
    {
        auto& text = Described<InlineText>(Add<RectTransform>({0, 0, width, 180}).Object());
        text.overrideEmojiContent = Make<TextAsset>();
        text.overrideEmojiContent->text = "\na\t[0]\t\t0\t0\t0.5\nb\t[long]\t\t0.5\t0\t0.5";
        text.emojiScale = 0;
        auto material = Make<Material>(Shader::Find("EmojiText"));
        // The left column is green and the right one red, matching the offsets 0 and 0.5 in the
        // table. The letters are blue, so a sampled pixel tells emoji and text apart.
        material->SetTexture("_EmojiTex", Paint(2, 2, [](int x, int) { return x == 0 ? green : red; }));
        text.SetMaterial(material);
        text.Set(&TextSettings::fontSize, 20);
        text.SetColor(ToColor(blue));
        text.SetText(content);
        Step();
        return text;
    }
    /// Of a quad, in pixels of the screen.
    static Box2 Quad(const Graphic& graphic, std::size_t index)
    {
        // Vertices are relative to the middle of the rectangle. Adding half its size gives screen
        // pixels as long as the rectangle starts at the corner of the screen.
        Box2 box = Box2::Empty();
        for (const UIVertex& vertex : std::span(graphic.BuiltMesh().vertices).subspan(index * 4, 4))
            box.Grow(Vector2{vertex.position.x, vertex.position.y} + graphic.GetRectTransform().Size() / 2);
        return box;
    }
    static Color32 Middle(const Box2& box)
    {
        const Vector2 middle = box.At({0.5f, 0.5f});
        return PixelAt(int(middle.x), int(middle.y));
    }
};

TEST_F(CanvasTextTest, EmojiShowTheirCellAndTheTextClosesUp)
{
    const InlineText& text = AddInlineText("😀[0]g,[long]M[7]", 300);
    // Ten quads: two for the halves of the first emoji, one for each known code, one each for "g",
    // the comma and "M", and three for "[7]", which is not in the table.
    ASSERT_EQ(text.BuiltMesh().vertices.size(), 10u * 4);
    EXPECT_EQ(Middle(Quad(text, 2)), green);
    EXPECT_EQ(Middle(Quad(text, 5)), red);
    EXPECT_FLOAT_EQ(Quad(text, 2).Size().x, Quad(text, 2).Size().y);
    // Each quad must begin within 5 pixels of the end of the one before, so no room is left where
    // the letters of a code were.
    for (std::size_t i = 3; i < 10; ++i)
        EXPECT_NEAR(Quad(text, i).min.x, Quad(text, i - 1).max.x, 5) << i;
}

TEST_F(CanvasTextTest, AWrappedEmojiCodeLeavesNoGapAndACutOneStaysText)
{
    InlineText& text = AddInlineText("MMMM[long]M", 90);
    ASSERT_EQ(text.Generator().Lines().size(), 2u);
    ASSERT_EQ(text.BuiltMesh().vertices.size(), 6u * 4);
    // Quad 5 is the "M" behind the emoji. It starts the second line, at the left edge and below
    // quad 0.
    EXPECT_NEAR(Quad(text, 5).min.x, 0, 3);
    EXPECT_LT(Quad(text, 5).max.y, Quad(text, 0).min.y);

    // At a height of 35 the second line no longer fits and the code is cut, so all 11 characters
    // get quads of their own.
    text.GetRectTransform().SetSizeDelta({90, 35});
    Step();
    EXPECT_EQ(text.BuiltMesh().vertices.size(), 11u * 4);
}

TEST_F(CanvasTextTest, AMaskCutsAnEmoji)
{
    InlineText& text = AddInlineText("M[0]", 300);
    const Box2 emoji = Quad(text, 1);
    const Vector2 middle = emoji.At({0.5f, 0.5f});
    // The mask ends at the middle of the emoji. The text keeps its place under the new parent, so
    // the box measured before still tells where to look: green on the left, black on the right.
    text.Transform().SetParent(&Add<RectMask>({0, 0, middle.x, 180}).Transform(), true);
    Step();
    EXPECT_EQ(Middle({emoji.min, middle}), green);
    EXPECT_EQ(Middle({middle, emoji.max}), black);
}

TEST_F(CanvasTextTest, ASpriteGraphicShowsItsTextureAndIsNotRebuiltByItself)
{
    auto& graphic = Described<SpriteGraphic>(Add<RectTransform>({0, 0, 20, 20}).Object());
    graphic.SetAllDirty();
    Step();
    // Without a sprite asset the graphic is plain white.
    EXPECT_EQ(PixelAt(10, 10), white);
    graphic.m_spriteAsset = Make<InlineSpriteAsset>();
    graphic.m_spriteAsset->texSource = Paint(1, 1, [](int, int) { return green; });
    // The asset is a plain field, so the graphic has to be told that its material changed.
    graphic.SetMaterialDirty();
    Step();

    // Neither the new size nor switching the graphic off and on may raise the number of meshes
    // built.
    const auto built = Graphic::MeshesBuilt();
    graphic.GetRectTransform().SetSizeDelta({22, 22});
    for (const bool isEnabled : {false, true}) {
        graphic.SetEnabled(isEnabled);
        Step();
        EXPECT_EQ(PixelAt(10, 10), isEnabled ? green : black);
    }
    EXPECT_EQ(Graphic::MeshesBuilt(), built);
}

TEST_F(CanvasTextTest, DamagedTextIsStillBuilt)
{
    InlineText& text = AddInlineText("", 70);
    TextGeneratorEx generator;
    Log::SetEcho(false);
    for (Fuzz fuzz(500); fuzz.NextRound();) {
        const std::string content = fuzz.Damaged("[1#2#3#4#5#中[0]文][long]\\<b>😀<size=30>x y</size></b>[8#####\n]");
        text.SetText(content);
        // Sizes from 0 to 99 include rectangles without any area.
        text.GetRectTransform().SetSizeDelta({float(fuzz.Below(100)), float(fuzz.Below(100))});
        Step();
        // A mesh may be empty only if the text to show is empty too.
        EXPECT_FALSE(text.BuiltMesh().vertices.empty() && !text.OutputText().empty());
        // Font sizes of 0 to 2 and a range that starts at 0 put the search for the best size at
        // its lower edge.
        generator.Populate(content, {.fontSize = int(fuzz.Below(3)),
                                     .bestFit = true,
                                     .minSize = 0,
                                     .maxSize = int(fuzz.Below(30)),
                                     .extents = text.GetRectTransform().Size()});
    }
    Log::SetEcho(true);
}

TEST_F(CanvasTextTest, SpacingWidensEachLineFromItsFirstCharacterOn)
{
    auto& text = Add<Text>({0, 0, 80, 180});
    auto& withEmoji = AddInlineText("", 80);
    Described<TextSpacing>(text.Object());
    Described<TextSpacing>(withEmoji.Object());
    // A character moves by 5 for each one before it in its line. The two halves of an emoji count
    // as one character, so "c" behind it moves by 5. Tags have quads but don't count, so in the
    // second case "c" moves by 10.
    const std::tuple<Text&, std::string_view, std::vector<float>> cases[] = {
        {text, "ab\n😀c\nd", {0, 5, 10, 0, 5, 5, 10, 0}},
        {text, "<b>ab</b>c", {0, 0, 0, 0, 5, 10, 10, 10, 10, 10}},
        {text, "MMMM MMMM", {0, 5, 10, 15, 20, 0, 5, 10, 15}},   // wrapped
        {withEmoji, "M[0]M\n[0]MM", {0, 5, 10, 15, 0, 5, 10}},
        {withEmoji, "MMM[long]MM", {0, 5, 10, 15, 0, 5}},   // wrapped in the code
    };
    for (const auto& [shown, content, expected] : cases) {
        auto& effect = *shown.Object().Get<TextSpacing>();
        effect.SetSpacing(0);
        shown.SetText(content);
        Step();
        // This has to be a copy, because the next Step builds the mesh anew.
        const VertexList before = shown.BuiltMesh();
        effect.SetSpacing(5);
        Step();
        std::vector<float> moves;
        // Starts at the last vertex of the first quad and takes the same corner of each following
        // one.
        for (std::size_t i = 3; i < before.vertices.size(); i += 4)
            moves.push_back(shown.BuiltMesh().vertices[i].position.x - before.vertices[i].position.x);
        EXPECT_EQ(moves, expected) << content;
    }
}

TEST_F(CanvasTextTest, WrapsByTheRulesOfChinese)
{
    // An ideograph is 20 wide.
    const std::tuple<std::string_view, float, std::string_view> cases[] = {
        {"中文中文", 60, "中文中\v文"},
        {"中文。", 40, "中\v文。"},
        {"中「文", 40, "中\v「文"},
        {"hello  world", 70, "hello  \vworld"},
        {"MMMM\nM", 40, "MM\vMM\nM"},
        {"😀😀", 1, "😀\v😀"},
        {"<size=40><b>中文</b></size>", 60, "<size=40><b>中\v文</b></size>"},
        {"a<c", 60, "a<material><</material>c"},
    };
    TextGeneratorEx generator;
    for (const auto& [text, width, wrapped] : cases) {
        generator.Populate(text, {.fontSize = 20, .extents = {width, 500}});
        EXPECT_EQ(generator.LastInternalString(), wrapped);
    }
    // The escaped tag is shown as the three characters it consists of, so it must be as wide as
    // the same text with rich text switched off.
    EXPECT_NEAR(generator.GetPreferredWidth("\\<b>", {}), TextGenerator::PreferredWidth("<b>", {.richText = false}), 1);

    // A generator made this way passes the text on as it is, without breaks of its own or a
    // wrapped "<".
    TextGeneratorEx legacy(true);
    legacy.Populate("中文。<", {.fontSize = 20, .extents = {40, 500}});
    EXPECT_EQ(legacy.LastInternalString(), "中文。<");
}

TEST_F(CanvasTextTest, BestFitFindsTheLargestSize)
{
    TextGeneratorEx generator;
    const std::string text = "中文中文中文中文，中文中文";
    for (const float height : {5.f, 40.f, 75.f, 130.f, 900.f}) {
        TextSettings settings{.fontSize = 20, .extents = {100, height}};
        // Stays at 10 if no size fits, as with a height of 5, which is the size expected of the
        // generator then.
        int largest = 10;
        for (settings.fontSize = 10; settings.fontSize <= 40; ++settings.fontSize) {
            generator.Populate(text, settings);
            // The generator lists one more character than the text has, so a count one short of
            // the list means that everything is visible.
            if (generator.Generated().VisibleCharacterCount() + 1 == std::ssize(generator.Generated().Characters()))
                largest = settings.fontSize;
        }
        generator.Populate(text, {.fontSize = 20, .bestFit = true, .extents = settings.extents});
        EXPECT_EQ(generator.fontSizeUsedForBestFit(), largest) << height;
    }
    // 30 scaled by 20 / 40 gives 15. Two zeros give no ratio, and the size stays 30.
    EXPECT_EQ(TextGeneratorEx::CalculateResizedFontSize(30, 10, 20, 40), 15);
    EXPECT_EQ(TextGeneratorEx::CalculateResizedFontSize(30, 10, 0, 0), 30);
}

TEST_F(CanvasTextTest, NamedSpritesAreShownCachedAndExported)
{
    const auto texture = Paint(8, 4, [](int x, int) { return x < 2 ? red : green; });
    auto cut = [&](const char* name, float x, float width) {
        Sprite* sprite = SpriteManager::LoadFromPathWithTextureInfo(name, texture, x, 0, width, 4, 0, 0);
        sprite->SetName(name);
        return sprite;
    };
    // A sprite is remembered by its name and texture. The second call gets the first sprite,
    // although it asks for another rectangle.
    EXPECT_EQ(cut("left", 0, 2), cut("left", 1, 1));
    auto& atlas = Described<SpriteAsset>(GameObject::Create("atlas"));
    // Two entries are called "a". The first one wins, so "right" with its 6 x 4 pixels is expected
    // below.
    atlas.listSpriteInfor = {{0, "a", cut("right", 2, 6)}, {1, "a", cut("left", 0, 2)}, {2, "b", cut("../x", 0, 1)}};

    Image& image = AddImage({0, 0, 50, 50});
    auto& shown = Described<AtlasImage>(image.Object());
    // This comes before there is a sprite, yet the image must take the size of the one it shows
    // later.
    shown.MakePixelPerfect();
    shown.SetSprite("a");
    shown.SetAtlas(&atlas);
    // The name and the atlas take effect with the next Step, so until then there is no sprite to
    // ask for.
    EXPECT_THROW(shown.GetSprite(), std::runtime_error);
    Step();
    EXPECT_EQ(shown.GetSprite(), "right");
    EXPECT_EQ(image.GetRectTransform().Size(), Vector2(6, 4));

    const TemporaryFolder folder;
    const std::string before = std::exchange(AppFolders::Instance().data, folder.Path());
    atlas.SplitSpriteToPng();
    // Puts the former data folder back and lists the temporary one in the same step. The three
    // entries lead to two files there.
    EXPECT_EQ(Folder::Files(std::exchange(AppFolders::Instance().data, before), true).size(), 2u);

    const AssetRef<Sprite> stale = cut("left", 0, 2);
    // Once its texture is destroyed the remembered sprite must not be handed out again, even under
    // the same name.
    DestroyNow(texture.Get());
    EXPECT_NE(SpriteManager::LoadFromPathWithTextureInfo("left", Make<Texture2D>(2, 2), 0, 0, 2, 2, 0, 0), stale.Get());
}

}   // namespace
}   // namespace richtext
