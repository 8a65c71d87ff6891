// Floating labels, and the reader of bitmap-font descriptions.

#include "ui/hud/texts/hud_text2.h"

#include "engine/core/log.h"
#include "engine/widgets/widgets_test.h"
#include "fuzz.h"
#include "ui/hud/plates/pate_text.h"

namespace ui {
namespace {

// The second char line starts with a tab, has a word where yoffset wants a number and lacks its
// last two values, and the text ends without a line break. Both advances and the kerning of the
// pair make "01" 10 + 9 - 2 = 17 wide.
constexpr std::string_view description =
    "info face=\"Score Digits\" size=8 bold=0 padding=0,0,0,0 spacing=1,1\r\n"
    "common lineHeight=8 base=8 scaleW=16 scaleH=8 pages=1 packed=0\r\n"
    "page id=0 file=\"hud.png\"\r\n"
    "\r\n   \r\n"
    "chars count=2\r\n"
    "char id=48   x=0  y=0  width=8  height=8  xoffset=0  yoffset=0  xadvance=10  page=0  chnl=4\r\n"
    "\tchar id=49   x=8  y=0  width=8  height=7  xoffset=-1  yoffset=one  xadvance=9\r\n"
    "kernings count=1\r\n"
    "kerning first=48  second=49  amount=-2";

class FloatingLabelTest : public WidgetsTest
{
protected:
    void SetUp() override
    {
        WidgetsTest::SetUp();
        // The check keeps the classes from being described a second time when another test of the
        // same process sets up.
        if (!ClassOf<HUDText2>().IsDescribed())
            Registry::Instance().Class<HUDText2>().Class<ECPateTextComponent>();
        Time::FollowFrames();
        Log::SetEcho(false);
        hud = &UITools::AddChild(panel->Object(), "hud").Add<HUDText2>();
        hud->Transform().SetLocalPosition({100, 50, 0});
        // A pixel tells the sprite a digit came from: the digits of "hud" are red and green, those
        // of "blue" are blue.
        atlas =
            &AddAtlas(Paint(32, 8, [](int x, int) { return x < 8    ? red
                                                           : x < 16 ? green
                                                                    : blue; }), {"hud", "blue"});
        data = Make<TextAsset>();
        data->text = description;
    }

    void AddDigits(const char* sprite, HUDText2::OnEntryDisappear cb = {}, const Curve* curve = nullptr)
    {
        // The life of 0.6 seconds ends in the third quarter that Wait runs, at 0.75.
        hud->Add("01", atlas, sprite, data.Get(), 8, 0.6f, {0, 8, 0}, false, true, curve, curve, std::move(cb));
    }
    UILabel& Label(std::size_t index) const { return *hud->Entries()[index]->label; }
    static void Wait(int quarters)
    {
        while (quarters-- > 0)
            Frame::Run(0.25);
    }
    static std::string LogOfImport(BMFont& font, std::string_view bytes)
    {
        std::string logged;
        const auto token =
            Log::Received().Add([&](const std::string& text, const std::string&, LogKind) { logged += text; });
        HUDText2::ImportFontData(font, bytes);
        // The listener holds a reference to the local string, so it has to go before the function
        // returns.
        Log::Received().Remove(token);
        return logged;
    }

    HUDText2* hud = nullptr;
    UIAtlas* atlas = nullptr;
    AssetRef<TextAsset> data;
};

TEST_F(FloatingLabelTest, ATextFliesInRealTimeAndEndsInTheFirstFrameAfterItsLife)
{
    // Scaled time stands still from here on, so a label that moves must be following real time.
    Time::SetScale(0);
    hud->Add("hit", "unknown", 20, 1, {8, 60, 5}, true, true);
    UILabel& label = Label(0);
    EXPECT_EQ(label.Alpha(), 0);
    Wait(3);
    // After 0.75 seconds x is 8 * 0.75 = 6 and y is 45 - 56.25 = -11.25; the 5 given for z is
    // dropped.
    EXPECT_LT(Distance(label.Transform().LocalPosition(), {6, 60 * 0.75f - 100 * 0.75f * 0.75f, 0}), 0.01f);
    EXPECT_NEAR(label.Alpha(), 0.5f, 0.001f);
    EXPECT_EQ(label.Transform().LocalScale(), Vector3::One());
    // This makes 0.99 seconds of a life of 1; the next frame passes it with 1.01.
    Frame::Run(0.24);
    EXPECT_TRUE(hud->isVisible());
    Frame::Run(0.02);
    EXPECT_FALSE(hud->isVisible() || label.Object().IsActiveSelf());
    Time::SetScale(1);
}

TEST_F(FloatingLabelTest, StackedTextsLieAboveNewerOnesAndLabelsAreReusedLastFirst)
{
    // The NAN must not reach the position, as the places below have x 0. The free text of size 40
    // stays at height 0 like the newest one, while the two oldest are pushed up.
    for (auto [size, isFree] : {std::pair{20, false}, {17, false}, {40, true}, {15, false}})
        hud->Add("x", "", size, 9, {NAN, 0, 0}, false, isFree);
    Wait(1);
    for (std::size_t i = 0; float height : {48, 22, 0, 0})
        EXPECT_EQ(Label(i++).Transform().LocalPosition(), (Vector3{0, height, 0}));

    // Delete frees label 2 and Clear then frees 0, 1 and 3, so taking the last one first gives 3
    // and then 1.
    hud->Delete(*hud->Entries()[2]);
    hud->Clear();
    hud->Add("again", "", 20, 9, {}, false, false);
    hud->Add("again", "", 20, 9, {}, false, false);
    EXPECT_EQ(Label(0).Object().Name() + Label(1).Object().Name(), "31");
    // The depth goes on with the number of texts added, the sixth counted from 0, though there are
    // still just four labels.
    EXPECT_EQ(Label(1).Depth(), 5);
    EXPECT_EQ(hud->Transform().ChildCount(), 4);
}

TEST_F(FloatingLabelTest, OnlyItsOwnFlagKeepsItFromAdding)
{
    hud->Object().SetActive(false);
    hud->Add("a", "", 20, 9, {}, false, false);
    hud->Add("b", "", 20, 9, {}, false, false);
    hud->Object().SetActive(true);
    // The text "a" loses its label here and "c" comes while the hud is disabled, so "b" is the one
    // entry left. An inactive object, unlike a disabled hud, did not stop "a" and "b".
    DestroyNow(&Label(0).Object());
    hud->SetEnabled(false);
    hud->Add("c", "", 20, 9, {}, false, false);
    ASSERT_EQ(hud->Entries().size(), 1u);
    EXPECT_FALSE(Label(0).IsEnabled());
    hud->SetEnabled(true);
    Wait(1);
    EXPECT_TRUE(Label(0).IsEnabled());
}

TEST_F(FloatingLabelTest, ADescriptionIsDrawnAndReadAgainOnlyForAnotherSprite)
{
    // A curve with the single value 1 makes the text fully visible at once, so pixels can be
    // checked without running a frame.
    const Curve full({{0, 1}});
    AddDigits("hud", {}, &full);
    EXPECT_EQ(PixelAt(95, 50), red);
    EXPECT_EQ(PixelAt(102, 50), green);
    EXPECT_EQ(Label(0).Width(), 17);

    // The leading line break is needed because the description ends without one. The new advance
    // of 12 instead of 10 would make the text 19 wide, but with the same sprite the earlier
    // reading stays in use and the width is still 17.
    data->text += "\nchar id=48 x=0 y=0 w=8 h=8 x=0 y=0 advance=12";
    for (auto [sprite, width, color] : {std::tuple{"hud", 17, red}, {"blue", 19, blue}}) {
        hud->Clear();
        AddDigits(sprite);   // keeps the curves
        EXPECT_EQ(Label(0).Width(), width);
        EXPECT_EQ(PixelAt(95, 50), color);
    }
}

TEST_F(FloatingLabelTest, TheCallbackGetsTheLastPlaceAndMayDoAnything)
{
    std::vector<float> heights;
    // Both texts end in the same frame. The newer one has its turn first and clears this one, and
    // clearing calls no callback.
    AddDigits("hud", [&](Vector3) { ADD_FAILURE() << "cleared before its end"; });
    AddDigits("hud", [&](Vector3 place) {
        heights.push_back(place.y);
        hud->Clear();
        // A text added from inside a callback must survive that frame; it ends three quarters
        // later and destroys the hud while the hud is still updating.
        AddDigits("hud", [&](Vector3) { DestroyNow(&hud->Object()); });
    });
    Wait(3);
    ASSERT_EQ(heights.size(), 1u);
    // The place is that of the last frame within the life, 8 * 0.5 = 4, not the 6 of the frame at
    // 0.75.
    EXPECT_NEAR(heights[0], 4, 0.01f);
    EXPECT_EQ(hud->Entries().size(), 1u);
    Wait(3);
    EXPECT_EQ(panel->Transform().ChildCount(), 0);
}

TEST_F(FloatingLabelTest, AnObjectShowsADescriptionOverItselfAndMayEndInTheCallback)
{
    PateTextSettings& settings = ECPateTextComponent::settings;
    settings.gameCamera = &GameObject::Create("eye").Add<Camera>();
    settings.gameCamera->SetEnabled(false);
    settings.uiCamera = camera;
    settings.hudRoot = &panel->Transform();
    GameObject& unit = GameObject::Create("unit");
    // Straight ahead of the camera at the origin, so the text lands in the middle of the view.
    unit.SetPosition({0, 0, 10});
    const Handle plate(&unit.Add<ECPateTextComponent>());

    const Curve full({{0, 1}});
    plate->SetHudTextString2("01", atlas, "hud", data.Get(), 8, 0.6f, {}, false, true, &full, &full,
                             [&](Vector3) { DestroyNow(&unit); });
    Wait(1);
    const Vector3 middle = camera->ViewportToScreen({0.5f, 0.5f, 0});
    // The text is 17 wide around the middle, so 5 to the left lies within the "0".
    EXPECT_EQ(PixelAt(static_cast<int>(middle.x) - 5, static_cast<int>(middle.y)), red);
    Wait(3);
    EXPECT_FALSE(plate);
    // The text object went back to the cache and was not destroyed with the unit.
    EXPECT_EQ(settings.cacheRoot->ChildCount(), 1);
}

TEST_F(FloatingLabelTest, TheReaderTakesValuesByPosition)
{
    BMFont font;
    EXPECT_EQ(LogOfImport(font, description), "");
    EXPECT_EQ(std::tuple(font.charSize, font.baseOffset, font.texWidth, font.texHeight, font.spriteName),
              std::tuple(8, 8, 16, 8, "hud"));
    ASSERT_EQ(font.glyphs.size(), 2u);
    const BMGlyph& one = font.glyphs['1'];
    // The word given for yoffset reads as 0, and a line without a channel gets 15.
    EXPECT_EQ(std::tuple(one.x, one.y, one.width, one.height, one.offsetX, one.offsetY, one.advance, one.channel),
              std::tuple(8, 0, 8, 7, -1, 0, 9, 15));
    // A kerning is kept at the second glyph of the pair, under the id of the first.
    EXPECT_EQ(one.kerning, (std::map<int, int>{{'0', -2}}));
    EXPECT_EQ(font.glyphs['0'].channel, 4);
}

TEST_F(FloatingLabelTest, AnErrorEndsTheReadingAndKeepsWhatWasRead)
{
    const std::string rest = " x=0 y=0 w=1 h=1 x=0 y=0 a=1";
    // The number in the messages counts the words of the line, its field name included. One glyph
    // means that reading stopped before id 3; two mean that the line was passed over, as for an
    // impossible id or a kerning of unknown glyphs.
    for (const auto& [line, logged, glyphs] : std::vector<std::tuple<std::string, std::string, std::size_t>>{
             {"char id=2 x=1", "Unexpected number of entries for the 'char' field ( 3):\nchar id=2 x=1", 1},
             {"kerning a=1 b=2", "Unexpected number of entries for the 'kerning' field ( 3):\nkerning a=1 b=2", 1},
             {"common", "Unexpected number of entries for the 'common' field ( 1):\ncommon", 1},
             {"common a=1 b=1 c=1 d=1 pages=2", "Font must be created with only 1 texture, not 2", 1},
             {"char id=2" + rest + " page=1", "Your font was exported with more than one texture.", 1},
             {"char id=-1" + rest, "Char: id=-1 (-1) is NULL", 2},
             {"char id=2000000000" + rest, "Char: id=2000000000 (2000000000) is NULL", 2},
             {"kerning a=-1 b=-1 c=1\npage id=0", "", 2}}) {
        BMFont font;
        // An import has to drop this older glyph, or the counts would be one higher.
        font.glyphs[9];
        const std::string found = LogOfImport(font, "char id=1" + rest + "\n" + line + "\nchar id=3" + rest);
        EXPECT_TRUE(logged.empty() ? found.empty() : found.starts_with(logged)) << found;
        EXPECT_EQ(font.glyphs.size(), glyphs) << line;
    }
}

TEST_F(FloatingLabelTest, DamagedDescriptionsAreLaidOutWithoutHarm)
{
    Fuzz fuzz(2000);
    // The limits of an int, and a number too large even for 64 bits.
    constexpr const char* numbers[] = {"2147483647", "-2147483648", "0", "-1", "99999999999999999999"};
    for (int round = 0; fuzz.NextRound(); ++round) {
        data->text = fuzz.Below(9) == 0 ? fuzz.Bytes(200) : fuzz.Damaged(std::string(description));
        for (std::size_t at = 0; (at = data->text.find('=', at + fuzz.Below(90))) != std::string::npos;) {
            ++at;
            // Without a blank or carriage return after the value, the count is larger than what is
            // left and replace stops at the end of the text.
            data->text.replace(at, data->text.find_first_of(" \r", at) - at, numbers[fuzz.Below(std::size(numbers))]);
        }
        // The sprite alternates because a description is read again only for another one; with the
        // same sprite, later rounds would test nothing new.
        AddDigits(round % 2 ? "hud" : "blue");
        Step();
        EXPECT_LE(Label(0).BitmapFont()->bmFont.glyphs.size(), 6u);
        EXPECT_GE(Label(0).Width(), 0);
        hud->Clear();
    }
}

}   // namespace
}   // namespace ui
