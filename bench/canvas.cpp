// The canvas UI without the drawing itself: a screen of 2,000 graphics, its hit test, and the layout of text.

#include "engine/canvas/canvas.h"

#include "allocations.h"
#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/canvas/events/event_system.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/graphics/text.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/render/render.h"
#include "engine/text/glyph_cache.h"
#include "engine/text/utf8.h"

#include <ft2build.h>
#include FT_FREETYPE_H

namespace engine {
namespace {

using namespace bench;

/// Half sliced frames, half texts on them.
void MeasureScreen()
{
    GameObject& root = GameObject::Create("canvas");
    root.Add<Canvas>();
    root.Add<GraphicRaycaster>();
    root.Add<EventSystem>();
    const auto sprite = Make<Sprite>(Make<Texture2D>(16, 16), Rect{}, Vector4{4, 4, 4, 4});
    std::vector<Graphic*> graphics;
    std::vector<Rect> places;
    for (int i = 0; i < 1000; ++i) {
        // 25 columns, 51 apart, and 40 rows, 18 apart, fill 1280 by 720 with gaps of one unit.
        // Subtracting {640, 360} below turns the centre of a place into an offset from the middle
        // of that area.
        const Rect place{static_cast<float>(i % 25 * 51), static_cast<float>(i / 25 * 18), 50, 17};
        auto& image = GameObject::Create("frame", &root).Add<Image>();
        image.SetSprite(sprite);
        image.SetType(ImageType::Sliced);
        auto& text = GameObject::Create("label", &image.Object()).Add<Text>();
        text.SetText("宝石 " + ToText(i));
        text.Set(&TextSettings::fontSize, 10);
        image.GetRectTransform().SetAnchoredPosition(place.Center() - Vector2{640, 360});
        // Image and label are added in turn, so frame i has index 2i and its label 2i + 1. The
        // casts and indices further down rely on this order. Each place is listed twice as well,
        // once for each graphic.
        for (Graphic* graphic : std::initializer_list<Graphic*>{&image, &text}) {
            graphic->GetRectTransform().SetSizeDelta({place.width, place.height});
            graphics.push_back(graphic);
            places.push_back(place);
        }
    }
    // Two frames run unmeasured, so that what is built only at the start is not counted as work at
    // rest.
    auto frame = [] { Frame::Run(1.0 / 60); };
    frame();
    frame();
    ReportAllocations("2,000 graphics at rest: allocations", frame);
    // Both counters run on, so the figure is their growth over one frame. With an empty limit,
    // anything above zero is reported as missed.
    const auto work = Graphic::MeshesBuilt() + QuadBatch::Counted().writtenLists;
    frame();
    Report("2,000 graphics at rest: meshes built or written",
           {static_cast<double>(Graphic::MeshesBuilt() + QuadBatch::Counted().writtenLists - work), 0}, "", {},
           Unit::Pieces);

    int turn = 0;
    // Alternates, so that each turn has a real change to handle: the label of frame 250 switches
    // between one digit and three, and the image of frame 600 moves one unit forth and back
    // without drifting away.
    auto changeTwo = [&] {
        ++turn;
        static_cast<Text*>(graphics[501])->SetText(turn % 2 ? "宝石 9" : "宝石 100");
        graphics[1200]->Transform().Translate({turn % 2 ? 1.0f : -1.0f, 0, 0});
        frame();
    };
    // Marks every graphic and the order as changed, then runs the same frame. Both pieces of work
    // end with a frame, so neither leaves its changes for the other to pay for.
    auto rebuildAll = [&] {
        for (Graphic* graphic : graphics)
            graphic->SetAllDirty();
        Canvas::MarkOrder(root);
        frame();
    };
    Report("2,000 graphics, a text changed, an image moved", BestTimes(changeTwo, rebuildAll), "rebuilding it all",
           {.times = 0.05});

    constexpr int tests = 100;
    // A hundred points on a slanting line from (0, 0) to (1188, 693), which crosses many rows and
    // columns.
    auto pointOf = [](int i) { return Vector2{static_cast<float>(i * 12), static_cast<float>(i * 7)}; };
    auto ours = [&] {
        for (int i = 0; i < tests; ++i)
            Use(EventSystem::IsOverUi(pointOf(i)));
    };
    // Goes on after a hit, since the last rectangle that contains the point wins: where a frame
    // and its label both do, the label's stays.
    auto plain = [&] {
        for (int i = 0; i < tests; ++i) {
            const Rect* hit = nullptr;
            for (const Rect& place : places)
                hit = place.Contains(pointOf(i)) ? &place : hit;
            Use(hit);
        }
    };
    Report("hit test among 2,000 graphics", BestTimes(ours, plain) / tests, "a loop over their rectangles",
           {.times = 3});
    ReportAllocations("hit test: allocations", ours);
}

void MeasureText()
{
    std::string text;
    for (int i = 0; i < 25; ++i)
        text += "The gate opens at dawn, hero. 城门在黎明时分打开。";   // 40 characters
    const TextSettings settings{.fontSize = 24, .extents = {600, 10000}};
    TextGenerator generator;
    // Populate runs once before measuring, so that the glyphs are cached and the generator has met
    // the whole text.
    auto ours = [&] { generator.Populate(text, settings); };
    ours();

    std::u32string characters;
    std::unordered_map<char32_t, Glyph> glyphs;
    // NextCharacter moves `at` past the bytes it has read. A Chinese character takes three in
    // UTF-8, so 1,500 bytes become 1,000 characters. The size given to At has to equal the
    // fontSize above for both sides to use the same glyphs.
    for (std::size_t at = 0; at < text.size();) {
        characters += NextCharacter(text, at);
        glyphs[characters.back()] = Font::Default().At(24).Find(characters.back());
    }
    std::vector<UIVertex> vertices(characters.size() * 4);
    // Sets everything on a single endless line, without breaking or aligning it. The vertices were
    // allocated beforehand, so only look-ups and writes are timed. The pen moves by the advance,
    // not by the width of the ink.
    auto plain = [&] {
        UIVertex* next = vertices.data();
        float pen = 0;
        for (char32_t c : characters) {
            const Glyph& g = glyphs.find(c)->second;
            const Color32 color{255, 255, 255, 255};
            *next++ = {{pen + g.ink.min.x, g.ink.max.y, 0}, color, {g.uv.min.x, g.uv.max.y}};
            *next++ = {{pen + g.ink.max.x, g.ink.max.y, 0}, color, g.uv.max};
            *next++ = {{pen + g.ink.max.x, g.ink.min.y, 0}, color, {g.uv.max.x, g.uv.min.y}};
            *next++ = {{pen + g.ink.min.x, g.ink.min.y, 0}, color, g.uv.min};
            pen += g.advance;
        }
        Use(vertices[0]);
    };
    Report("laying out 1,000 cached characters", BestTimes(ours, plain), "a hash look-up and four vertices each",
           {.times = 3});
    ReportAllocations("laying out 1,000 cached characters: allocations", ours);
}

void MeasureNewGlyphs()
{
    FT_Library library;
    FT_Face face;
    FT_Init_FreeType(&library);
    FT_New_Face(library, RESOURCES "/fonts/default.ttc", 0, &face);
    // A width of 0 means the same as the height, so FreeType renders at the size of the strike
    // below.
    FT_Set_Pixel_Sizes(face, 0, 24);
    constexpr char32_t count = 50;
    Strike& strike = Font::Default().At(24);
    // Each turn has glyphs of its own, so the sums are compared.
    Times times{0, 0};
    // The 100 turns walk through 5,000 characters in a row, U+4E00 to U+6187, none of them twice,
    // since a cache would answer a repeated one without drawing. The sums start at zero because
    // the defaults of Times are the largest double.
    int turns = 0;
    for (char32_t first = 0x4e00; turns < 100; first += count, ++turns) {
        times.baseline += bench::Seconds([&] {
            for (char32_t c = first; c < first + count; ++c)
                FT_Load_Char(face, c, FT_LOAD_NO_HINTING | FT_LOAD_RENDER);
        });
        times.ours += bench::Seconds([&] {
            for (char32_t c = first; c < first + count; ++c)
                strike.Draw(strike.Find(c));
        });
    }
    // Dividing the sums by 5,000 gives the mean for one glyph, unlike the best times reported
    // elsewhere.
    Report("a new Chinese glyph of 24 pixels", times / (turns * static_cast<int>(count)), "FreeType alone",
           {.times = 2});
    // Releases the face along with the library.
    FT_Done_FreeType(library);
}

}   // namespace
}   // namespace engine

int main()
{
    using namespace engine;
    Registry& registry = Registry::Instance();
    DescribeCore(registry);
    DescribeAssets(registry);
    DescribeRender(registry);
    DescribeQuads(registry);
    DescribeText(registry);
    DescribeCanvas(registry);
    // Comes before the measurements, so that the folder is known when the first of them asks for a
    // resource.
    Resources::SetFolder(RESOURCES);
    MeasureScreen();
    MeasureText();
    MeasureNewGlyphs();
}
