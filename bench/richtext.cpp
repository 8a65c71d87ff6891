// The chat's way from a line to its picture: conversion, layout, labels, and canvas text with emoji. Nothing is drawn.

#include "richtext/richtext.h"
#include "allocations.h"
#include "engine/assets/resources.h"
#include "engine/canvas/canvas.h"
#include "engine/core/frame.h"
#include "engine/text/utf16.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "richtext/chat/ec_chat_utility.h"
#include "richtext/html/toolkit/ec_chat_entry.h"
#include "richtext/html/toolkit/kgui_html.h"
#include "richtext/text/inline_text.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"
#include "ui/ui.h"

namespace richtext {
namespace {

using namespace bench;

// Times four steps of the chat's text on the way to its picture: converting lines, calling a Lua
// hook for escaping, compiling HTML, and rebuilding labels or inline emoji text. Each one runs
// beside a smaller or simpler job on the same input, so the result is a ratio and not a bare time.
// The helpers here make text that is the same in every run. main starts the script host first, as
// the conversions and the hook need it, and then runs the measurements one after another.
void RunFrame()
{
    Frame::Run(1.0 / 60);
}

// Adds whole copies only, so the result may be shorter than length: a piece of 6 characters and a
// length of 1000 give 166 copies, 996 characters. An empty piece would never end the loop.
std::string Repeated(std::string_view piece, std::size_t length)
{
    std::string text;
    while (text.size() + piece.size() <= length)
        text += piece;
    return text;
}

// Varies start and length without a random source: word 0 is "wa", word 1 "and", word 2 "nder".
// The pattern repeats after 21 words. substr cuts at the end of the string, so a start of 2 with a
// length of 8 gives 7 letters.
std::vector<std::u16string> Words(int count)
{
    std::vector<std::u16string> words;
    for (int i = 0; i < count; ++i)
        words.push_back(std::u16string(u"wandering").substr(i % 3, 2 + i % 7));
    return words;
}

// A space follows the last word too.
std::u16string Joined(const std::vector<std::u16string>& words)
{
    std::u16string text;
    for (const std::u16string& word : words)
        text += word + u" ";
    return text;
}

// Looks for conversions whose cost grows faster than the text. Doubling the text doubles a linear
// cost, a ratio of about 2, while a quadratic cost gives about 4. The largest ratio over all
// pieces and lengths is what gets reported.
void MeasureWorstTexts()
{
    auto measure = [](const char* name, auto conversion, std::initializer_list<std::string_view> pieces) {
        // A ratio of 0, so that the first real timing replaces it.
        Times worst{0, 1};
        for (const std::string_view piece : pieces) {
            for (std::size_t length = 1000; length < 8000; length *= 2) {
                // The two closing tags at the end leave nearly all of the repeated openings
                // without a partner, which makes a conversion search far for their ends.
                const std::u16string text = ToUtf16(Repeated(piece, length) + "[-][-]");
                const std::u16string twice = ToUtf16(Repeated(piece, 2 * length) + "[-][-]");
                const Times times = BestTimes([&] { Use(conversion(twice)); }, [&] { Use(conversion(text)); }, 0.2);
                if (times.ours / times.baseline > worst.ours / worst.baseline)
                    worst = times;
            }
        }
        Report(std::string(name) + ", the worst text", worst, "half its length", {.times = 5});
    };
    // The list only refers to an array that lives as long as this variable, so both calls below
    // can take it by value.
    const auto spans = {std::string_view("[ff0000]"), {"{a:"}, {"{a::"}, {"["}, {"[ff0000]{a::[ff0000]x[-]"}};
    measure("PreProcessChatInput", ECChatUtility::PreProcessChatInput, {"[fffff", "["});
    measure("ClearItem", ECChatUtility::ClearItem, {"[a 1 2 3 4", "[      "});
    measure("GenerateRichText", ECChatUtility::GenerateRichText, spans);
    measure("GeneratePlainText", ECChatUtility::GeneratePlainText, spans);
}

void MeasureEscaping(lua_State* L)
{
    // The line is 20 characters repeated 10 times, which is where the 200 calls of the loop below
    // come from. This chunk also defines the global Escape, so it has to run before the look-up
    // that follows.
    const Script convert(L, R"(
        local entities, line = { ["<"] = "&lt;" }, ("a line <of> the chat"):rep(10)
        function Escape(self, unit) return entities[unit] or unit end
        ECChatUtility.SetMsgTable({ HtmlEscape = Escape }, {})
        return function() ECChatUtility.GenerateRichText(line) end)");
    // Stays on top of the stack during the timing. Each turn of the loop calls a copy, because
    // lua_pcall removes the function that it calls.
    lua_getglobal(L, "Escape");
    auto bare = [&] {
        for (int i = 0; i < 200; ++i) {
            lua_pushvalue(L, -1);
            // Stands for self, which the hook doesn't use.
            lua_pushnil(L);
            lua_pushlstring(L, &"a line <of> the chat"[i % 20], 1);
            lua_pcall(L, 2, 1, 0);
            lua_pop(L, 1);
        }
    };
    Report(lua + "GenerateRichText, 200 characters", BestTimes(convert, bare), "200 calls of the hook", {.times = 8});
    lua_pop(L, 1);
}

void MeasureCompiling()
{
    // The same words serve both sides: joined into one text for the compiler, and one by one for
    // the font.
    const std::vector<std::u16string> words = Words(100);
    const std::u16string text = Joined(words);
    const Pooled<HtCompiler> compiler = HtEngine::GetCompiler();
    const HtFontRef font = HtEngine::Device().LoadFont({"default", 16});
    auto compile = [&] { compiler->Compile(text, 600); };
    auto measure = [&] {
        for (const std::u16string& word : words)
            Use(font->Measure(word));
    };
    Report("HTML: compiling 100 words", BestTimes(compile, measure), "measuring them", {.times = 3});
    // Comes after the timing, so the compiler has already met this text and the count is that of a
    // repetition.
    ReportAllocations("HTML: allocations of compiling them again", compile);
}

void MeasureWindow()
{
    GameObject& window = GameObject::Create("window");
    auto& panel = window.Add<UIPanel>();
    const std::vector<std::u16string> words = Words(10);
    // The text is converted once, when the lambda is made, so the conversion isn't part of the
    // time of adding a line.
    auto addLine = [&, text = ToUtf8(Joined(words))]() -> GameObject& {
        auto& line = UITools::AddChild(window, "line").Add<KGUIHTML>();
        line.defaultFont = &Font::Default();
        line.ForceHtmlText(text);
        return line.Object();
    };
    auto addByHand = [&]() -> GameObject& {
        GameObject& line = UITools::AddChild(window, "line");
        float x = 0;
        for (const std::u16string& word : words) {
            auto& label = UITools::AddChild(line, "label").Add<UILabel>();
            const Vector2 size = UILabel::Measure(ToUtf8(word), label.GetStyle());
            label.SetDimensions(static_cast<int>(size.x), static_cast<int>(size.y));
            label.SetText(ToUtf8(word));
            // x grows before it is used: words 20 and 30 wide are placed at 20 and 50.
            label.Transform().SetLocalPosition({x += size.x, 0, 0});
        }
        return line;
    };
    for (int i = 0; i < 50; ++i)
        addLine();
    // Lets the new lines go through their first frames, so that the counts below are those of a
    // window at rest.
    for (int i = 0; i < 3; ++i)
        RunFrame();
    // The counter keeps running, so the meshes written are the difference between its values
    // before and after.
    const std::uint64_t written = QuadBatch::Counted().writtenLists;
    ReportAllocations("50 HTML lines: allocations of a frame", RunFrame);
    Report("50 HTML lines: meshes written in a frame", {.ours = double(QuadBatch::Counted().writtenLists - written)},
           "", {}, Unit::Pieces);
    Report("50 HTML lines: draw calls", {.ours = double(panel.DrawCalls().size())}, "", {.amount = 1}, Unit::Pieces);

    // Adds a line, runs a frame with it and destroys it at once, so each repetition starts again
    // from 50 lines.
    auto shown = [](auto add) {
        return [add] {
            GameObject& line = add();
            RunFrame();
            DestroyNow(&line);
        };
    };
    Report("50 HTML lines: one more", BestTimes(shown(addLine), shown(addByHand)), "its labels by hand",
           {.times = 1.5});
    DestroyNow(&window);
}

void MeasureInlineText()
{
    GameObject& canvas = GameObject::Create("canvas");
    canvas.Add<Canvas>();
    auto& rich = GameObject::Create("inline", &canvas).Add<InlineText>();
    rich.emojiContent = Make<TextAsset>();
    // Defines the emoji [0] that the text below uses.
    rich.emojiContent->text = "\nsmile\t[0]\t1\t0\t0\t0.5";
    auto& plain = GameObject::Create("plain", &canvas).Add<Text>();
    plain.Set(&TextSettings::alignByGeometry, true);
    auto rebuilding = [](Text& text, std::string content) {
        text.GetRectTransform().SetSizeDelta({400, 400});
        // The last letter alternates between b and a, so no text equals the one before it and the
        // label can't keep its old result.
        return [&text, content, turn = 0]() mutable {
            text.SetText(content + char('a' + ++turn % 2));
            RunFrame();
        };
    };
    // The piece has 18 characters, so 90 hold exactly five copies. Two halves make 180 characters
    // with 10 emoji, and the link labels bring the text to about 200.
    const std::string half = Repeated("[0] hello to you, ", 90);
    Report("InlineText: 200 characters, 10 emoji, 2 links",
           BestTimes(rebuilding(rich, half + "[1#2#3#4#5#the shop]" + half + "[1#2#3#4#5#the inn]"),
                     rebuilding(plain, half + "[the shop]" + half + "[the inn]")),
           "plain text", {.times = 1.5});
}

}   // namespace
}   // namespace richtext

int main()
{
    using namespace richtext;
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    ui::DescribeUi(r);
    DescribeRichText(r);
    Resources::SetFolder(RESOURCES);
    // Follows the descriptions above, since the host offers what has been described by then. The
    // calls below need its state.
    lua_State* L = StartScripts();
    LuaChatItemUtility::Register(L);
    ECChatEntry::Init();
    KGUIHTML::current.defaultFont = &Font::Default();
    MeasureWorstTexts();
    MeasureEscaping(L);
    MeasureCompiling();
    MeasureWindow();
    MeasureInlineText();
}
