/*
 * Checks the HTML layout on a device that writes its drawing calls to the console. Drawn compiles
 * a text and returns those calls, while Places lists where each chunk ended up, going into nested
 * blocks through Visit. Tables of exact positions come first, then fonts, effects and devices,
 * then random and hostile input, and at the end the pools from which compilers and chunks are
 * taken. Complaints of the engine go to the logger that SetUp registers for each test.
 */
#include "engine/assets/resources.h"
#include "engine/text/utf16.h"
#include "fuzz.h"
#include "richtext/html/ht_compiler.h"
#include "richtext/html/toolkit/kgui_device.h"
#include "temporary_folder.h"

#include <gmock/gmock.h>

// On the default device: a character is 8 wide and 16 high, a picture 32 x 32.
namespace richtext {
namespace {

using engine::ToUtf16;

class HtmlTest : public testing::Test
{
protected:
    struct Logger final : HtLogger
    {
        void Log(HtLogLevel, const std::string& message) override { text += message + "|"; }
        std::string text;
    };

    void SetUp() override { HtEngine::RegisterLogger(log); }

    /// What drawing writes to the console.
    std::string Drawn(std::string_view html, int width = 200)
    {
        // Compiling comes before the capture, so only what Draw writes is returned.
        compiler->Compile(ToUtf16(html), width);
        testing::internal::CaptureStdout();
        compiler->Draw(0);
        return testing::internal::GetCapturedStdout();
    }
    /// "text@x,y" of each chunk; "#" stands for what is no text.
    std::string Places(std::string_view html, int width)
    {
        Drawn(html, width);
        std::string places;
        Visit(*compiler, [&](DeviceChunk& chunk) {
            places += HtFormat("{0}{1}@{2},{3}", places.empty() ? "" : " ", chunk.AsText() ? chunk.ToString() : "#",
                               chunk.Rect.X, chunk.Rect.Y);
        });
        return places;
    }
    static void Visit(const HtCompiler& block, const std::function<void(DeviceChunk&)>& visit)
    {
        for (const auto& line : block.Lines()) {
            for (const auto& chunk : line->Chunks) {
                // A compiled block is replaced by its contents, so the container itself does not
                // appear among the places.
                auto* nested = dynamic_cast<DeviceChunkDrawCompiled*>(chunk.get());
                nested ? Visit(*nested->compiled, visit) : visit(*chunk);
            }
        }
    }

    std::shared_ptr<Logger> log = std::make_shared<Logger>();
    Pooled<HtCompiler> compiler = HtEngine::GetCompiler();
};

TEST_F(HtmlTest, PlacesChunks)
{
    // "logged" is empty unless a case expects a complaint, so unexpected messages fail too.
    const struct
    {
        const char* html;
        int width;
        const char* places;
        const char* logged = "";
    } cases[] = {
        {"Hello \t world", 88, "Hello@0,0 world@48,0"},
        {"Hello world", 87, "Hello@0,0 worl@48,0 d@0,16"},
        {"a <b>b</b>", 80, "a@0,0 b@8,0"},
        {"中文中文中文中", 24, "中文中@0,0 文中文@0,16 中@0,32"},
        {"a😀b", 8, "a@0,0 😀@0,16 b@0,32"},
        {"a<br><br/>b", 80, "a@0,0 b@0,32"},
        {"&lt;&nbsp;&amp;lt;&#65;", 200, "< &lt;&#65;@0,0"},
        {"<p ALIGN=right>a b</p><p align='center'>c", 41, "a@17,0 b@33,0 c@16,16"},
        {"<span valign=top>a<img><span valign=middle></span><br>b<img><p valign=top>c<img><p valign=bottom>d<img>", 80,
         "a@0,8 #@8,0 b@0,40 #@8,32 c@0,64 #@8,64 d@0,112 #@8,96"},
        {"<p align=justify>a b c<img>", 60, "a@0,0 b@26,0 c@52,0 #@0,16"},
        {"<a href=x>a b</a><a href=x>c</a><a href=y>d</a><a href=y><u>e</u></a>", 200, "a bc@0,0 d@32,0 e@40,0"},
        {"a<spin width=40>b<spin width=8 >cd</spin></spin>e", 200, "a@0,16 b@8,16 c@16,0 d@16,16 e@48,16"},
        {"a<spin align=right>b</spin>", 80, "a@16,0 b@72,0"},
        {"a</spin>b", 80, "a@0,0"},
        {"<gameobj width=10/>a<img snap=false width=4 height=4>b", 80, "#@0,15 a@10,0 #@18,12 b@22,0"},
        {"a < b", 80, "a@0,0"},
        {"<font bold>lost <font size=32>a", 80, "a@0,0"},
        {"<B>x</B>", 80, "x@0,0", "Ignoring unsupported tag: B|Ignoring unsupported tag: B|"},
        {"<img>a", 31, "a@0,0", "Could not fit image into line. Image is too big: (X:0 Y:0 Width:32 Height:32)|"},
        {"<spin width=-1>a</spin>b", 80, "a@0,0", "spin width is not given|"},
        {"<p align=up valign=left><effect amount=x>", 80, "",
         "Invalid attribute align: 'up'|Invalid attribute valign: 'left'|Invalid numeric value: x|"},
    };
    // In the first case 40 + 8 + 40 fills 88 exactly. One pixel less and the last letter moves
    // down. Centring rounds down, (41 - 8) / 2 = 16, and justifying shares the free 36 pixels
    // between two gaps of 18, which puts the words at 0, 26 and 52. The last valign met in a line
    // holds for the whole line. A closing spin tag without a partner ends the text.
    for (const auto& each : cases) {
        EXPECT_EQ(Places(each.html, each.width), each.places) << each.html;
        // Taking the log empties it, so each case sees just its own messages.
        EXPECT_EQ(std::exchange(log->text, ""), each.logged) << each.html;
    }
    compiler->Compile(u"", 70);
    // An empty text keeps the width it was given. Otherwise the width is that of the longest line,
    // here four characters of 8.
    EXPECT_EQ(std::pair(compiler->Width(), compiler->Height()), std::pair(70, 0));
    compiler->Compile(u"ab c<br>d", 70);
    EXPECT_EQ(std::pair(compiler->Width(), compiler->Height()), std::pair(32, 32));
}

TEST_F(HtmlTest, TagsNestAndRestoreFontAndColour)
{
    compiler->Compile(u"<font face=f size=20 color=#0f8 spacing-x=2><b>a<font color=Red><i><code>b</code></i></font>"
                      u"</b></font>c</b><span id=out k=v><span>d",
                      500);
    std::string looks;
    Visit(*compiler, [&](DeviceChunk& chunk) {
        looks += HtFormat("{0}/{1} {2} ", *chunk.Font, chunk.Font->SpacingX, chunk.AsText()->Color);
    });
    // The inner font names no face, so it falls back to the default face and spacing but keeps
    // size 20 and the bold style. "Red" with a capital is no known colour, so the green of the
    // outer font stays.
    EXPECT_EQ(looks, "f20b/2 00FF88(FF) default20bi/0 00FF88(FF) default16/0 FFFFFF(FF) default16/0 FFFFFF(FF) ");
    // The search starts at the innermost span and finds the outer one. Its attribute "k" is also
    // found as "K".
    EXPECT_EQ(*(*compiler->Lines()[0]->Chunks.back()->AsText()->Span->FindRecursivelyById("out"))["K"], "v");

    EXPECT_EQ(HtColor::Parse("#10203040"), HtColor::RGBA(16, 32, 48, 64));
    EXPECT_EQ(HtColor::Parse("orange"), HtColor::RGBA(255, 165, 0));
    // Four digits, a letter that is no hex digit and a name in the wrong case all give the
    // fallback colour.
    for (const char* bad : {"", "#F00F", "#12345g", "Red"})
        EXPECT_EQ(HtColor::Parse(bad, HtColor::navy), HtColor::navy) << bad;
}

TEST_F(HtmlTest, DrawsEffectsBehindDecoratedText)
{
    // The order matters, since later calls cover earlier ones: first the shadow, moved by 2 both
    // ways, then the strike line at half the height of 16, then the text.
    EXPECT_EQ(Drawn("<effect name=shadow amount=2><u><s><a id=n href=h>a"),
              "DrawText:   (X:2 Y:2 Width:8 Height:16) 000000(50) a True Shadow 000000(50) 2  \n"
              "FillRect (X:0 Y:8 Width:8 Height:1) FFFFFF(FF) \n"
              "DrawText:  n (X:0 Y:0 Width:8 Height:16) FFFFFF(FF) [u]a[/u] False Shadow 000000(50) 2 h \n");
    // The two letters take a line each, which leaves four for the effect that is used when none is
    // named.
    EXPECT_EQ(std::ranges::count(Drawn("<effect>a</effect>b"), '\n'), 6);
}

TEST_F(HtmlTest, AReplacedDeviceIsReleased)
{
    Drawn("a");
    testing::internal::CaptureStdout();
    // Taking the device away must release it, which it reports on the console.
    HtEngine::RegisterDevice(nullptr);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "OnRelease\n");
}

TEST_F(HtmlTest, EveryCharacterIsPlacedOnceWithinTheViewport)
{
    constexpr const char* pieces[] = {"a",
                                      "bcd",
                                      "中文",
                                      " ",
                                      "<b>",
                                      "</b>",
                                      "<br>",
                                      "<a href=x>",
                                      "</a>",
                                      "<img>",
                                      "<p align=right>",
                                      "<font size=40>",
                                      "</font>",
                                      "<p align=justify>"};
    for (Fuzz fuzz(2000); fuzz.NextRound();) {
        std::string html, expected, placed;
        for (std::size_t count = fuzz.Below(30); count > 0; --count) {
            const char* piece = pieces[fuzz.Below(std::size(pieces))];
            html += piece;
            // Tags and blanks leave no characters behind, so they are kept out of the expected
            // text. The blanks that do get placed are erased before the comparison.
            expected += *piece == '<' || *piece == ' ' ? "" : piece;
        }
        const int width = 1 + static_cast<int>(fuzz.Below(100));
        compiler->Compile(ToUtf16(html), width);
        Visit(*compiler, [&](DeviceChunk& chunk) {
            placed += chunk.AsText() ? chunk.ToString() : "";
            // A single character wider than the viewport cannot be broken any further, so it alone
            // may stick out. Pictures get no such exception.
            const bool isSingle = chunk.AsText() && chunk.AsText()->Text.size() == 1 && chunk.Rect.Width > width;
            EXPECT_TRUE(isSingle || (chunk.Rect.X >= 0 && chunk.Rect.Right() <= width)) << html << width;
        });
        std::erase(placed, ' ');
        EXPECT_EQ(placed, expected) << html;
    }
}

TEST_F(HtmlTest, HostileTextEnds)
{
    for (const char* tag : {"<b>", "<font>", "<span>", "<a>", "<p>", "<spin width=50>"}) {
        std::string html;
        // Nesting this deep would exhaust the stack if each open tag cost a level of recursion.
        for (int i = 0; i < 100'000; ++i)
            html += tag;
        EXPECT_THAT(Places(html + "end", 100), testing::StartsWith("end@")) << tag;
    }
    // Blocks do nest, so they stop at 32. The message must come once and not for each of the
    // skipped tags, and the other tags must log nothing.
    EXPECT_EQ(log->text, "spin is skipped inside 32 open blocks|");

    // Sizes near the limits of int and below zero, together with tags closed in the wrong order,
    // test the sums of the layout for overflow.
    const std::string hostile = "<font size=2000000000>abc d<br><br><s><effect amount=-2147483648>e</font> "
                                "<gameobj width=2147483647 height=2147483647><p align=right><font size=-9>f "
                                "<spin><img snap=false width=-5 height=2000000000>g</spin><font size=0>h\xff";
    EXPECT_THAT(Places(hostile, std::numeric_limits<int>::max()), testing::HasSubstr("h\uFFFD@"));
    for (Fuzz fuzz(1000); fuzz.NextRound();) {
        // Shifting a random number right by 0 to 31 bits gives widths of every magnitude, from a
        // few pixels to billions, and negative ones.
        Drawn(fuzz.Damaged(hostile), static_cast<int>(fuzz.Random()()) >> fuzz.Below(32));
        EXPECT_GE(compiler->Height(), 0);
    }
}

TEST_F(HtmlTest, TellsOnceThatTheAtlasOfStrikeLinesIsMissing)
{
    const TemporaryFolder none;
    // The folder is empty, so the atlas cannot be found. The real folder is set again below, as
    // the setting is shared with other tests.
    engine::Resources::SetFolder(none.Path());
    KGUIDevice device;
    device.FillRect({}, {}, {});
    device.FillRect({}, {}, {});
    engine::Resources::SetFolder(RESOURCES);
    const std::string drawn = "Can't draw without root.|";
    // The missing atlas is reported once, while each of the two calls complains about the missing
    // root.
    EXPECT_EQ(log->text, "Could not load html image atlas from RichHtml/white:white|" + drawn + drawn);
}

TEST_F(HtmlTest, PoolsGrowByTheirCapacityAndGetAllBack)
{
    {
        Pool<PStringBuilder> pool(16);
        std::vector<Pooled<PStringBuilder>> taken;
        for (int i = 0; i < 17; ++i)
            taken.emplace_back(pool.Acquire())->append(u"used");
        // The 17th object makes the pool grow by another 16 to 32, of which 15 are left.
        EXPECT_EQ(std::pair(pool.Count(), pool.Capacity()), std::pair(15, 32));
        (void)taken.back().release();
        const PStringBuilder& first = *taken.front();
        taken.clear();
        // The string went back into the pool and still exists there, so the reference holds. It
        // must have been emptied for its next user.
        EXPECT_TRUE(first.empty());
        EXPECT_EQ(pool.Count(), 31);
    }
    EXPECT_THAT(log->text, testing::StartsWith("Poolable object is not disposed: richtext::Pooled"));

    auto countsAfter = [](int compiles) {
        // The text mixes an unknown tag, unclosed tags, nested content and a tag cut off at the
        // end, the paths on which a chunk could be lost.
        for (int i = 0; i < compiles; ++i)
            HtEngine::GetCompiler()->Compile(u"<a>a b</a> <x> <spin width=20>longer<effect>c<img><gameobj></spin><cut",
                                             60);
        return std::array{Pool<HtCompiler>::Shared().Count(),           Pool<HtmlChunkTag>::Shared().Count(),
                          Pool<DeviceChunkLine>::Shared().Count(),      Pool<DeviceChunkDrawText>::Shared().Count(),
                          Pool<DeviceChunkDrawImage>::Shared().Count(), Pool<HtmlChunkWord>::Shared().Count()};
    };
    // The first ten rounds let the shared pools grow to what this text needs. After that, a
    // thousand more must leave the number of free objects unchanged.
    const auto early = countsAfter(10);
    EXPECT_EQ(countsAfter(1000), early);
}

}   // namespace
}   // namespace richtext
