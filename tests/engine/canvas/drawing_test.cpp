/*
 * Draws small canvases and compares the screen, pixel by pixel, with a rule that each test works
 * out for itself. Graphics are built with the helpers of CanvasTest; Shows then takes a function
 * from pixel to expected colour, where an empty optional leaves the pixel open. Textures painted
 * by Coded carry their own coordinates, so a wrong crop, scale or flip changes the colour.
 * Counters of meshes built, draw calls and uploads cover what a picture can't tell, and are
 * compared before and after a change.
 */
#include "canvas_test.h"
#include "engine/canvas/graphics/canvas_renderer.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/renderer.h"
#include "engine/text/glyph_cache.h"

namespace engine {
namespace {

using CanvasPicture = CanvasTest;

/// Every pixel tells where it lies.
Color32 Coded(int x, int y)
{
    return {static_cast<std::uint8_t>(20 + x * 10), static_cast<std::uint8_t>(20 + y * 10), 99, 255};
}

TEST_F(CanvasPicture, ImageTypesFollowTheirPixelRules)
{
    // The sprite is 12 x 12 pixels at 4, 2 of its texture; its border is 2, 3, 4, 1.
    auto& image = AddImage({10, 20, 36, 24});
    // The border counts left, bottom, right, top. The rules below keep 2 columns, 3 rows, 4
    // columns and 1 row at those sides in their own size, which leaves 6 x 8 pixels of the sprite
    // to stretch or repeat.
    image.SetSprite(Make<Sprite>(Paint(20, 20, Coded), Rect{4, 2, 12, 12}, Vector4{2, 3, 4, 1}));
    auto shows = [&](auto column, auto row, bool hasCenter = true) {
        return Shows([&](int x, int y) {
            const bool isHole = !hasCenter && In({12, 23, 30, 20}, x, y);
            return In({10, 20, 36, 24}, x, y) && !isHole ? Coded(4 + column(x - 10), 2 + row(y - 20)) : black;
        });
    };
    EXPECT_TRUE(shows([](int x) { return x / 3; }, [](int y) { return y / 2; }));

    image.SetType(ImageType::Sliced);
    auto slicedColumn = [](int x) { return x < 2 ? x : x >= 32 ? x - 24 : 2 + (x - 2) / 5; };
    // The 8 middle rows share 20 pixels, two and a half each, so a row is looked up at the middle
    // of the pixel: (y - 3 + 0.5) * 8 / 20, doubled to stay in whole numbers. y = 9 gives 13 * 8 /
    // 40 = 2, so row 5.
    auto slicedRow = [](int y) { return y < 3 ? y : y >= 23 ? 11 : 3 + (2 * (y - 3) + 1) * 8 / 40; };
    // Rows whose middle falls on an edge between two pixels of the sprite may show either.
    auto sure = [&](int x, int y) -> std::optional<Color32> {
        if (!In({10, 20, 36, 24}, x, y))
            return black;
        // At y = 25 the doubled middle gives 5 * 8 = 40, which lies right between two rows.
        // Rounding decides there, so no colour is demanded.
        if ((2 * (y - 23) + 1) * 8 % 40 == 0)
            return {};
        return Coded(4 + slicedColumn(x - 10), 2 + slicedRow(y - 20));
    };
    EXPECT_TRUE(Shows(sure));

    image.SetType(ImageType::Tiled);
    // The middle repeats in its own size: 30 pixels hold the 6 columns five times, but 20 pixels
    // hold the 8 rows only two and a half times, so the last tile is cut after four rows.
    auto tiledColumn = [](int x) { return x < 2 ? x : x >= 32 ? x - 24 : 2 + (x - 2) % 6; };
    auto tiledRow = [](int y) { return y < 3 ? y : y >= 23 ? 11 : 3 + (y - 3) % 8; };
    EXPECT_TRUE(shows(tiledColumn, tiledRow));
    image.SetFillCenter(false);
    EXPECT_TRUE(shows(tiledColumn, tiledRow, false));

    image.SetType(ImageType::Simple);
    // The largest square within 36 x 24 is 24 x 24. Centred, it leaves 6 pixels free at the left
    // and right and so starts at 16.
    image.SetPreserveAspect(true);
    EXPECT_TRUE(Shows([](int x, int y) {
        return In({16, 20, 24, 24}, x, y) ? Coded(4 + (x - 16) / 2, 2 + (y - 20) / 2) : black;
    }));
}

TEST_F(CanvasPicture, EveryFillMethodOriginAndDirectionCoversItsShare)
{
    struct Case
    {
        FillMethod method;
        int origin;
        Vector2 center;   // in the unit square
        float start;      // of a clockwise fill, in degrees clockwise from "up"
        // Zero for the straight fills, whose cases leave out all after the origin; the rule below
        // then measures along an axis instead of by angle.
        float sweep;
    };
    using enum FillMethod;
    const Case cases[] = {{Horizontal, 0},
                          {Horizontal, 1},
                          {Vertical, 0},
                          {Vertical, 1},
                          {Radial90, 0, {0, 0}, 0, 90},
                          {Radial90, 1, {0, 1}, 90, 90},
                          {Radial90, 2, {1, 1}, 180, 90},
                          {Radial90, 3, {1, 0}, 270, 90},
                          {Radial180, 0, {0.5f, 0}, 270, 180},
                          {Radial180, 1, {0, 0.5f}, 0, 180},
                          {Radial180, 2, {0.5f, 1}, 90, 180},
                          {Radial180, 3, {1, 0.5f}, 180, 180},
                          {Radial360, 0, {0.5f, 0.5f}, 180, 360},
                          {Radial360, 1, {0.5f, 0.5f}, 90, 360},
                          {Radial360, 2, {0.5f, 0.5f}, 0, 360},
                          {Radial360, 3, {0.5f, 0.5f}, 270, 360}};
    Screen::Resize(100, 60);
    auto& image = AddImage({10, 10, 80, 40});
    image.SetSprite(Make<Sprite>(Paint(20, 10, Coded)));
    image.SetType(ImageType::Filled);
    for (const Case& c : cases) {
        for (auto [clockwise, amount] : {std::pair(true, 0.3f), {false, 0.3f}, {true, 0.7f}, {false, 0.95f}}) {
            image.SetFillMethod(c.method);
            image.SetFillOrigin(c.origin);
            image.SetFillClockwise(clockwise);
            image.SetFillAmount(amount);
            auto rule = [&, clockwise = clockwise, amount = amount](int x, int y) -> std::optional<Color32> {
                const float u = (static_cast<float>(x) - 9.5f) / 80, v = (static_cast<float>(y) - 9.5f) / 40;
                float share = c.method == Horizontal ? u : v;
                share = c.origin == 1 ? 1 - share : share;
                if (c.sweep > 0) {
                    // A centre halfway along an axis has half the image to each side. Doubling
                    // that puts the far corners on a diagonal: for the full circle the upper right
                    // corner gives 1, 1 and so 45 degrees, though the image is twice as wide as
                    // high.
                    const float right = (u - c.center.x) * (c.center.x == 0.5f ? 2 : 1);
                    const float up = (v - c.center.y) * (c.center.y == 0.5f ? 2 : 1);
                    // Right before up makes atan2 count clockwise from up; adding 720 keeps the
                    // number positive for fmod even with a start of 270. For Radial90 with origin
                    // 1 the middle of the image lies at 135 degrees, and (135 - 90) / 90 is a
                    // share of one half.
                    share = std::fmod(std::atan2(right, up) * RadToDeg - c.start + 720, 360.0f) / c.sweep;
                    share = clockwise ? share : 1 - share;
                }
                if (std::abs(share - amount) < 0.003f)
                    return {};
                return In({10, 10, 80, 40}, x, y) && share < amount ? Coded((x - 10) / 4, (y - 10) / 4) : black;
            };
            ASSERT_TRUE(Shows(rule)) << EnumeratorName(c.method) << " " << c.origin << " " << clockwise << " "
                                     << amount;
        }
    }
}

TEST_F(CanvasPicture, APaddedSpriteAndAPolygonShowOnlyTheirPart)
{
    auto sprite = Make<Sprite>(Paint(10, 10, Coded));
    // Padding counts left, bottom, right, top in sprite pixels, each 2 wide on the screen. It
    // takes 2, 4, 6 and 0 from the 20 x 20 image and leaves 12 x 16 at 2, 4. The texture isn't
    // squeezed into that rest.
    sprite->padding = {1, 2, 3, 0};
    AddImage({0, 0, 20, 20}).SetSprite(sprite);
    EXPECT_TRUE(Shows([](int x, int y) { return In({2, 4, 12, 16}, x, y) ? Coded(x / 2, y / 2) : black; }));

    sprite->vertices = {{2, 2}, {2, 6}, {10, 2}};
    // The fourth index begins a triangle without its other corners. It must be dropped, or
    // triangles appended later would be read out of step.
    sprite->triangles = {0, 1, 2, 0};
    VertexList list;
    AddPolygon(list, *sprite, {{100, 100}, {180, 120}}, white);
    ASSERT_EQ(list.indices.size(), 3u);
    // The bounds of the vertices, 2 to 10 by 2 to 6, are laid over the box, so 2, 6 lands at 100,
    // 120. Its texture coordinates are 2 / 10 and 6 / 10.
    EXPECT_TRUE(list.vertices[1].position == (Vector3{100, 120, 0}) && list.vertices[2].position.x == 180);
    EXPECT_EQ(list.vertices[1].uv, (Vector2{0.2f, 0.6f}));
}

// The first and third image share a sprite, but the green one lies between them. Joining draws of
// one texture must not carry a graphic past another that it overlaps.
TEST_F(CanvasPicture, MixedTexturesOverlapInTheOrderOfTheHierarchy)
{
    auto plain = [](Color32 color) { return Make<Sprite>(Paint(1, 1, [=](int, int) { return color; })); };
    const auto redSprite = plain(red);
    auto& first = AddImage({0, 0, 40, 10});
    first.SetSprite(redSprite);
    AddImage({10, 0, 40, 10}).SetSprite(plain(green));
    AddImage({20, 0, 40, 10}).SetSprite(redSprite);
    AddImage({30, 0, 40, 10}, blue);
    auto row = [](std::vector<Color32> tens) {
        return Shows([&](int x, int y) { return y < 10 && x < 70 ? tens[static_cast<std::size_t>(x / 10)] : black; });
    };
    EXPECT_TRUE(row({red, green, red, blue, blue, blue, blue}));
    first.Transform().SetSiblingIndex(3);
    EXPECT_TRUE(row({red, red, red, red, blue, blue, blue}));
    DestroyNow(&first.Object());
    EXPECT_TRUE(row({black, green, red, blue, blue, blue, blue}));
}

TEST_F(CanvasPicture, CanvasesAreOrderedByCameraAndSortingOrderAndDrawnOnce)
{
    auto& world = GameObject::Create("world camera").Add<Camera>();   // sees every layer, and the canvases' place
    world.clear = CameraClear::Color;
    Canvas &above = AddCanvas(20, 8), &below = AddCanvas(24, 4);
    auto& overlay = GameObject::Create("overlay").Add<Canvas>();
    AddImage({30, 0, 10, 10}, white, &overlay);
    AddImage({20, 0, 20, 10}, blue, &above);
    AddImage({10, 0, 30, 10}, green);
    AddImage({0, 0, 40, 10}, red, &below);
    // Half transparent white gives away a canvas drawn twice: once over black makes 128, a second
    // time about 192. The world camera sees this layer too and must leave the canvas to its own
    // camera.
    AddImage({40, 0, 10, 10}, {255, 255, 255, 128});
    const Color32 tens[] = {red, green, blue, white, {128, 128, 128, 255}};
    EXPECT_TRUE(Shows([&](int x, int y) { return y < 10 && x < 50 ? tens[x / 10] : black; }));

    canvas->GetCamera()->layerMask = 1;
    EXPECT_EQ(PixelAt(15, 5), red) << "its camera doesn't show its layer";
    canvas->GetCamera()->layerMask = 1 << 5;

    // An effect between the canvas and a nested one.
    auto& nested = AddTo<Canvas>(AddImage({160, 90, 10, 10}, blue));
    AddImage({150, 80, 40, 40}, green);
    EXPECT_EQ(PixelAt(165, 95), green);
    nested.SetOverrideSorting(true);
    nested.SetSortingOrder(2);
    GameObject& effect = CreatePrimitive(Primitive::Cube);
    effect.SetLayer(5);
    effect.SetPosition({0, 0, 300});
    auto& renderer = *effect.Get<MeshRenderer>();
    renderer.SetSharedMaterial(Make<Material>(Shader::Find("Unlit")));
    renderer.SharedMaterial()->SetMainColor({1, 0, 0});
    renderer.SharedMaterial()->SetRenderQueue(3000);
    world.layerMask = 0;
    EXPECT_EQ(PixelAt(155, 85), green) << "of equal order, it lies farther away";
    // Order 1 lies between the canvas with 0 and the nested one with 2, so the cube covers the
    // green image but not the blue one.
    renderer.sortingOrder = 1;
    EXPECT_EQ(PixelAt(155, 85), red);
    EXPECT_EQ(PixelAt(165, 95), blue);
    nested.SetEnabled(false);
    EXPECT_EQ(PixelAt(165, 95), red);
}

TEST_F(CanvasPicture, ANestedCanvasShowsByItsOwnLayerAlsoThroughASecondCameraOfTheSameFrame)
{
    AddImage({0, 0, 30, 10}, red);
    auto& nested = AddTo<Canvas>(AddImage({10, 0, 20, 10}, green));
    AddImage({20, 0, 10, 10}, blue);
    const auto shows = [&](std::array<Color32, 3> tens) {
        return Shows([&](int x, int y) { return y < 10 && x < 30 ? tens[static_cast<std::size_t>(x / 10)] : black; });
    };
    EXPECT_TRUE(shows({red, green, blue}));
    nested.Object().SetLayer(20);
    EXPECT_TRUE(shows({red, red, blue}));
    Camera& first = *canvas->GetCamera();
    first.layerMask |= 1 << 20;
    EXPECT_TRUE(shows({red, green, blue}));

    first.layerMask = 1 << 5;
    Camera& second = *AddCanvas(20, 0).GetCamera();
    second.Object().SetPosition({500, 0, 0});
    second.SetEnabled(false);
    // The first camera, without layer 20, has drawn red, red, blue. The canvas then visits the
    // second camera within the same frame, which adds just the nested green from 10 to 30, and
    // returns. Layers must be judged anew for each camera, and the canvas must follow it to its
    // place.
    const auto token = Camera::AfterDrawing().Add([&](Camera& camera) {
        if (&camera != &first)
            return;
        canvas->SetCamera(&second);
        second.Render();
        canvas->SetCamera(&first);
    });
    EXPECT_TRUE(shows({red, green, green}));
    // The handler refers to locals of this test, so it must be gone before they are.
    Camera::AfterDrawing().Remove(token);
}

TEST_F(CanvasPicture, GroupsAndCrossFadesMultiplyWithoutBuildingMeshes)
{
    auto& outer = Add<CanvasGroup>({0, 0, 100, 100});
    auto& inner = Add<CanvasGroup>({0, 0, 100, 100}, &outer);
    auto& image = AddImage({0, 0, 10, 10}, white, &inner);
    EXPECT_EQ(PixelAt(5, 5), white);
    const auto built = Graphic::MeshesBuilt();
    outer.SetAlpha(0.5f);
    inner.SetAlpha(0.8f);
    EXPECT_NEAR(PixelAt(5, 5).r, 102, 1);
    outer.SetEnabled(false);
    Time::SetScale(0);
    // The fade ignores the time scale of zero. It lasts four frames, of which Step is the first
    // and the picture the second: half of the inner group's 0.8 is left, and 0.4 * 255 = 102.
    image.CrossFadeAlpha(0, 4.0f / 60);
    Step();
    EXPECT_NEAR(PixelAt(5, 5).r, 102, 2) << "half way";
    Time::SetScale(1);
    Step();
    const auto calls = QuadBatch::Counted().drawCalls;
    EXPECT_EQ(PixelAt(5, 5), black);
    EXPECT_EQ(QuadBatch::Counted().drawCalls, calls) << "what is clear isn't drawn";
    EXPECT_EQ(Graphic::MeshesBuilt(), built);
    EXPECT_EQ(image.GetColor(), Color::White());
}

TEST_F(CanvasPicture, NestedMasksClipDrawingAndHitsAlsoWithAnOwnMaterial)
{
    auto& outer = Add<RectMask>({20, 20, 60, 40});
    // Places count from the parent, so this mask starts at 50, 30 on the screen. It shares 50 to
    // 80 by 30 to 60 with the outer one, the square that stays green.
    auto& inner = Add<RectMask>({30, 10, 100, 100}, &outer);
    auto& wide = AddImage({-100, -100, 400, 400}, red, &outer);
    wide.Transform().SetSiblingIndex(0);
    auto& own = AddImage({-100, -100, 400, 400}, white, &inner);
    own.SetMaterial(Make<Material>(Shader::Find("Unlit")));
    own.SetSprite(Make<Sprite>(Paint(1, 1, [](int, int) { return green; })));
    AddImage({200, 0, 10, 10}, blue);
    auto shows = [](float shift) {
        return Shows([=](int x, int y) {
            return In({50 + shift, 30, 30, 30}, x, y)   ? green
                   : In({20 + shift, 20, 60, 40}, x, y) ? red
                   : In({200, 0, 10, 10}, x, y)         ? blue
                                                        : black;
        });
    };
    EXPECT_TRUE(shows(0));
    EXPECT_EQ(EventSystem::Raycast({55, 35}).graphic.Get(), &own);
    EXPECT_EQ(EventSystem::Raycast({45, 35}).graphic.Get(), &wide);
    EXPECT_FALSE(EventSystem::IsOverUi({85, 35}));
    outer.GetRectTransform().SetAnchoredPosition(outer.GetRectTransform().AnchoredPosition() + Vector2{7, 0});
    EXPECT_TRUE(EventSystem::IsOverUi({85, 35}));
    EXPECT_TRUE(shows(7));
}

TEST_F(CanvasPicture, AlphaTexturesRawImagesAndRawMeshesShow)
{
    auto sprite = Make<Sprite>(Paint(2, 1, [](int, int) { return green; }));
    sprite->alphaTexture = Paint(2, 1, [](int x, int) { return x == 0 ? black : white; });
    AddImage({0, 0, 20, 10}).SetSprite(sprite);
    auto& raw = Add<RawImage>({30, 0, 4, 4});
    raw.SetTexture(Paint(8, 8, Coded));
    // This takes 4 x 4 texels from column 4 and row 2 on. They meet 4 x 4 pixels, so pixel 30, 0
    // shows texel 4, 2.
    raw.SetUvRect({0.5f, 0.25f, 0.5f, 0.5f});
    auto mesh = Make<Mesh>();
    const Vector3 corners[] = {{0, 0, 0}, {10, 0, 0}, {10, 10, 0}, {0, 10, 0}};
    const std::uint32_t indices[] = {0, 1, 2, 0, 3, 2};   // one each way round
    mesh->SetVertices(corners);
    mesh->SetTriangles(indices);
    auto& renderer = Add<CanvasRenderer>({50, 0, 0, 0});
    renderer.SetMesh(mesh);
    renderer.SetMaterial(Make<Material>(Shader::Find("Colored")));
    renderer.GetMaterial()->SetMainColor({0, 0, 1});
    EXPECT_TRUE(Shows([](int x, int y) {
        return In({10, 0, 10, 10}, x, y)   ? green
               : In({30, 0, 4, 4}, x, y)   ? Coded(x - 26, y + 2)
               : In({50, 0, 10, 10}, x, y) ? blue
                                           : black;
    }));
}

TEST_F(CanvasPicture, RowsOfFrameIconAndTextShareADrawCallAndScrollWithoutNewMeshes)
{
    const auto atlas = Paint(20, 20, Coded);
    auto& mask = Add<RectMask>({0, 0, 200, 100});
    auto& content = Add<RectTransform>({0, 0, 200, 5000}, &mask);
    for (float row = 0; row < 250; ++row) {
        auto& frame = AddImage({0, row * 20, 200, 20}, white, &content);
        frame.SetSprite(Make<Sprite>(atlas, Rect{0, 0, 10, 10}, Vector4{2, 2, 2, 2}));
        frame.SetType(ImageType::Sliced);
        AddImage({0, 0, 20, 20}, white, &frame).SetSprite(Make<Sprite>(atlas, Rect{10, 10, 1, 1}));
        Add<Text>({30, 0, 100, 20}, &frame).SetText("Row 行 " + ToText(row));
    }
    QuadBatch::Counters& counted = QuadBatch::Counted();
    counted = {};
    const auto atRest = Picture()->Pixels();
    EXPECT_EQ(counted.drawCalls, 1u);
    const auto built = Graphic::MeshesBuilt();
    counted = {};
    Picture();
    EXPECT_EQ(counted.uploadedBytes + counted.writtenLists, 0u);

    const Vector2 start = content.AnchoredPosition();
    for (int i = 1; i <= 500; ++i) {
        counted = {};
        content.SetAnchoredPosition(start - Vector2{0, static_cast<float>(i * 9)});
        Step();
        // At most 6 rows of 20 touch the mask of 100, with 3 graphics each. The bound of 42 must
        // hold however many rows the content has.
        ASSERT_LE(counted.writtenLists, 2 * 3 * 7u) << "only what shows";
    }
    content.SetAnchoredPosition(start);
    EXPECT_TRUE(Picture()->Pixels() == atRest);
    EXPECT_EQ(Graphic::MeshesBuilt(), built);
}

TEST_F(CanvasPicture, TextIsEquallySharpWhereverItLiesAndSurvivesAFullGlyphCache)
{
    AddTo<CanvasScaler>(*canvas).SetReferenceResolution({480, 270});
    auto& text = Add<Text>({15, 15, 300, 60});
    text.SetText("Hello 你好");
    text.Set(&TextSettings::fontSize, 30);
    const auto wanted = Picture()->Pixels();
    EXPECT_GT(std::ranges::count(wanted, white), 20);
    text.Transform().Translate({0.002f, 0.002f, 0});   // a fifth of a pixel
    EXPECT_TRUE(Picture()->Pixels() == wanted);

    // Off the screen, more glyphs in use at once than the largest page holds.
    const auto generation = GlyphCache::Generation();
    for (int i = 0; i < 12; ++i) {
        std::string glyphs;
        // The three bytes are UTF-8 for U+5000 + 64 * i + k. No character comes twice, so 12 texts
        // of 32 ask the cache for 384 different glyphs at this size.
        for (int k = 0; k < 32; ++k)
            glyphs += {'\xe5', static_cast<char>(0x80 + i), static_cast<char>(0x80 + k)};
        auto& large = Add<Text>({5000, 0, 100000, 1000});
        large.Set(&TextSettings::fontSize, 384);
        large.SetText(glyphs);
        ASSERT_TRUE(Picture()->Pixels() == wanted) << i;
    }
    EXPECT_GT(GlyphCache::Generation(), generation + 3);
    // Texts that push each other's glyphs out could go on rebuilding in every frame. After one
    // more frame no mesh may be built.
    Step();
    const auto built = Graphic::MeshesBuilt();
    Step();
    EXPECT_EQ(Graphic::MeshesBuilt(), built) << "it comes to rest";
}

TEST_F(CanvasPicture, ATextThatGrowsAndShrinksLooksLikeANewOne)
{
    AddImage({0, 50, 10, 10}, red);
    auto& changing = Add<Text>({0, 0, 300, 40});
    AddImage({20, 50, 10, 10}, green);
    // The lengths rise, fall to nothing, jump and fall again, so leftovers of a longer text would
    // differ from the fresh one drawn below.
    const char* texts[] = {"1234", "123456", "12345678", "1", "", "123456789012345", "12"};
    std::vector<std::vector<Color32>> pictures;
    for (const char* text : texts) {
        changing.SetText(text);
        pictures.push_back(Picture()->Pixels());
    }
    changing.SetEnabled(false);
    for (std::size_t i = 0; i < pictures.size(); ++i) {
        auto& fresh = Add<Text>({0, 0, 300, 40});
        fresh.SetText(texts[i]);
        EXPECT_TRUE(Picture()->Pixels() == pictures[i]) << texts[i];
        DestroyNow(&fresh.Object());
    }
}

TEST_F(CanvasPicture, MeshEffectsGetEveryQuadAndNotANumberIsNeverDrawn)
{
    struct Spoiler final : MeshEffect
    {
        void ModifyMesh(VertexList& mesh) override
        {
            mesh.GetTriangleStream(stream);
            // One such coordinate must keep the whole text off the screen. The text is set before
            // the effect is added, so there is a first vertex.
            mesh.vertices[0].position.x = NAN;
        }
        std::vector<UIVertex> stream;
    };
    auto& text = Add<Text>({0, 0, 100, 100});
    text.SetText("a <b>c</b>\n");
    auto& effect = AddTo<Spoiler>(text);
    EXPECT_TRUE(Shows([](int, int) { return black; }));
    // All 11 characters count, the 7 of the two tags and the line break included. The stream has
    // two separate triangles a quad, the built mesh four vertices.
    EXPECT_EQ(effect.stream.size(), 11 * 6u);
    effect.SetEnabled(false);
    Step();
    EXPECT_EQ(text.BuiltMesh().vertices.size(), 11 * 4u);
}

}   // namespace
}   // namespace engine
