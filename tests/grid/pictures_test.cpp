/*
 * Checks what the grid draws by its pixels: tints, lines, textures, highlights and animations. The
 * tests set a surface, a setting or a paint, run a frame and compare colours at world points whose
 * place in a cell is known. Ground and background are black, so a missing tint shows as black and
 * a half transparent one as a darker colour. Line widths are measured by summing a colour channel
 * across one side of one cell.
 */
#include "engine/core/meanwhile.h"
#include "engine/render/facing/line_renderer.h"
#include "engine/render/meshes/primitives.h"
#include "grid_test.h"

namespace grid {
namespace {

class Pictures : public GridTest
{
protected:
    void SetUp() override
    {
        GridTest::SetUp();
        // The highlight test below picks out a single cell, so cells rather than territories are
        // what reacts.
        grid->Set(&S::highlightMode, HIGHLIGHT_MODE::Cells);
    }

    /// Red on the left, blue on the right.
    static AssetRef<Texture2D> Halves()
    {
        AssetRef<Texture2D> texture = Make<Texture2D>(2, 1);
        texture->SetPixels(std::vector{red, blue});
        // Without blending between the two texels the colour changes sharply at the middle, so a
        // sample near it is still pure red or blue.
        texture->filter = TextureFilter::Point;
        return texture;
    }

    /// The sum of a channel over the pixels across the top side of cell (3, 2), in full pixels.
    float LineWidth(std::uint8_t Color32::*channel = &Color32::g) const
    {
        Frame::Run(0);
        float sum = 0;
        // Pixel column 80 is x = 200, the middle of cell (3, 2). Its top side is at z = 450, which
        // is pixel 180, the middle of this span of 30. A line faded to half counts half for each
        // pixel, so fading and thinning both lower the sum.
        for (int y = 165; y < 195; ++y)
            sum += Display::Pixel(80, y).*channel / 255.0f;
        return sum;
    }

    // Turns the camera to perspective for good, so a test that uses this can't go back to the
    // fixed 0.4 pixels a unit.
    void LookFrom(const Vector3& place)
    {
        camera->orthographic = false;
        camera->nearPlane = 5;
        camera->Transform().SetPosition(place);
        camera->Transform().LookAt({312, 40, 425});
    }
};

TEST_F(Pictures, NoGroundShowsThroughOrBetweenTints)
{
    MakeHills();
    grid->Set(&S::colorizeTerritories, true);
    for (int territory = 0; territory < 3; ++territory)
        Surfaces().TerritoryToggleRegionSurface(territory, true, {1, 0, 0, 0.3f});
    // Scaled to 200 high around its centre, the tower stands half above the ground, in front of
    // the far edge. It is opaque, so tints behind it must not reach its pixels.
    GameObject& tower = CreatePrimitive(Primitive::Cube);
    tower.Get<Renderer>()->SetSharedMaterial(Unlit({0, 0, 1}));
    tower.Transform().SetLocalScale({30, 200, 30});
    const Vector3 foot = grid->Ground().GetWorldSpacePosition({0, 0.47f});
    tower.SetPosition(foot);

    for (const Vector3& eye : {Vector3{312, 1100, 400}, {312, 700, -500}}) {
        LookFrom(eye);
        Frame::Run(0);
        // Where a steep bit of surface lies over another, a pixel is tinted twice.
        std::map<int, int> reds;
        // About 200 by 80 points, so some 16000 in all.
        for (float x = -0.4f; x < 0.4f; x += 0.004f) {
            for (float y = -0.4f; y < 0.4f; y += 0.01f)
                ++reds[ColorAt(grid->Ground().GetWorldSpacePosition({x, y})).r];
        }
        // The lowest red is the barest point: 0.3 * 255 = 76.5 for one tint over black, where a
        // gap would give 0. Nearly all points must share that value; a second tint would raise it
        // to about 130.
        EXPECT_NEAR(reds.begin()->first, 77, 1);
        EXPECT_GT(reds.begin()->second, 15980);
    }
    // The last eye looks from z = -500, so it sees the face 15 nearer than the tower's middle.
    // Pure blue means that no tint was laid over it.
    EXPECT_EQ(ColorAt(foot + Vector3{0, 25, -15}), blue);
}

TEST_F(Pictures, TintsCoverPlateausAndFarTerraces)
{
    Generate(GRID_TOPOLOGY::Box, 9, 9, 1);
    // Samples 0 to 14 are high and the rest low, so the cliff is between x = 68.4 and 73.2. The
    // first column of cells ends at 625 / 9 = 69.4, within it.
    Shape([](float u, float) { return u > 14.1f / 128 ? 0.3f : 0.8f; });   // corners lie on the cliff
    Surfaces().CellSetColor(36, {1, 0, 0});
    Frame::Run(0);
    // Cell 36 is row 4, column 0, and reaches from z = 378 to 472. The points are near both ends
    // and in the middle, at the plateau's height of 80.
    for (float z : {381, 425, 469})
        EXPECT_EQ(ColorAt({50, 80, z}), red) << z;

    // Rounding makes flat steps 5 units apart, between heights of 25 and 55.
    Shape([](float u, float v) { return 0.4f + std::round(3 * std::sin(u * 14) * std::cos(v * 11)) * 0.05f; });
    for (int cell = 0; cell < 81; ++cell)
        Surfaces().CellSetColor(cell, {1, 0, 0});
    terrain->pixelError = 1.7f;
    // High enough to make the terrain small, yet the ground is still within the far plane at 3000.
    LookFrom({312, 2900, 400});
    Frame::Run(0);
    int bare = 0;
    for (float x = -0.48f; x < 0.48f; x += 0.01f) {
        for (float y = -0.48f; y < 0.48f; y += 0.01f)
            bare += ColorAt(grid->Ground().GetWorldSpacePosition({x, y})) != red;
    }
    EXPECT_EQ(bare, 0);
}

TEST_F(Pictures, ATerritoryHasAHoleForOneInsideIt)
{
    grid->Set(&S::colorizeTerritories, true);
    // Territory 1 is a block of four cells, (3, 3) to (4, 4). The dot is cell (0, 7), which
    // belongs to none.
    Paint({"00000000", "00000000", "00000000", "00011000", "00011000", "00000000", "00000000", "0000000."});
    Surfaces().TerritoryToggleRegionSurface(0, true, {1, 0, 0});
    Surfaces().TerritoryHideRegionSurface(1);
    // With territory 1 hidden, the surface of territory 0 still fills the place inside it.
    EXPECT_EQ(CellColor(At(3, 3)), red);
    EXPECT_EQ(CellColor(At(0, 7)), black);
    grid->Set(&S::allowTerritoriesInsideTerritories, true);
    // The surface that exists was built without a hole, so new geometry is asked for along with
    // the colour.
    Surfaces().TerritoryToggleRegionSurface(0, true, {1, 0, 0}, {.refreshGeometry = true});
    EXPECT_EQ(CellColor(At(3, 3)), black);
    EXPECT_EQ(CellColor(At(3, 2)), red);
}

TEST_F(Pictures, ASplitSurfaceIsColouredAndHiddenWhole)
{
    terrain->Data()->SetResolution(257);
    // A wave in u is 256 * 2π / 500, about 3.2 samples long, so the ground is rough at its finest
    // scale and the surface needs a great many triangles.
    Shape([](float u, float v) { return 0.5f + 0.1f * std::sin(u * 500) * std::sin(v * 400); });
    Generate(GRID_TOPOLOGY::Box, 8, 8, 1);
    grid->Set(&S::overlayMode, OVERLAY_MODE::Overlay);
    grid->Set(&S::colorizeTerritories, true);
    GameObject* surface = Surfaces().TerritoryToggleRegionSurface(0, true, {0, 0, 1}, {.overlay = true});
    // The child holds a part of the surface, so a colour set on the parent alone would leave some
    // cells blue below.
    ASSERT_TRUE(surface->Name() == "0" && surface->Transform().Find("splitMesh"));
    Surfaces().TerritoryAnimate(0, {FADER_STYLE::ColorTemp, {0, 1, 0}});
    Frame::Run(0);
    // A centre in each of the 64 cells is read, so that a part left out of the animation is found
    // wherever it lies.
    for (int cell = 0; cell < 64; ++cell)
        ASSERT_EQ(ColorAt(Cells().CellGetPosition(cell)), green);
}

TEST_F(Pictures, LinesHaveTheirWidthAndFade)
{
    grid->Set(&S::showCells, true);
    EXPECT_EQ(LineWidth(), 1);
    // 25 units * 0.4 = 10 pixels. The same width is expected below without geometry shaders.
    grid->Set(&S::cellBorderThickness, 20.8f);   // 25 units
    EXPECT_NEAR(LineWidth(), 10, 1);
    grid->Set(&S::useGeometryShaders, false);
    EXPECT_NEAR(LineWidth(), 10, 1);

    // That side is 513 from the camera.
    grid->Set(&S::nearClipFade, 413);
    // The near fade starts at 413 and is complete 200 further on: (513 - 413) / 200 = 0.5, so 10
    // pixels count as 5.
    grid->Set(&S::nearClipFadeFallOff, 200);
    grid->Set(&S::nearClipFadeEnabled, true);
    EXPECT_NEAR(LineWidth(), 5, 0.7);
    grid->Set(&S::farFadeEnabled, true);
    // The side is 25 beyond this distance. With the far fall-off left as it was, that halves the 5
    // again; the two fades multiply.
    grid->Set(&S::farFadeDistance, 488);
    EXPECT_NEAR(LineWidth(), 2.5, 0.5);
    grid->Set(&S::showCells, false);
    EXPECT_EQ(LineWidth(), 0);

    // A drawn line takes its width in units: 20 * 0.4 = 8 pixels. The side runs from x = 175 to
    // 225 and its first point is the right end, just above the ground.
    GameObject& line = grid->Lines().DrawLine(At(3, 2), CELL_SIDE::Top, {0, 0, 1}, 20);
    EXPECT_NEAR(LineWidth(&Color32::b), 8, 1);
    EXPECT_LT(Distance(line.Get<LineRenderer>()->positions[0], {225, 0.06f, 450}), 0.01f);
}

TEST_F(Pictures, FrontiersHaveTheirOwnersColour)
{
    grid->Set(&S::showTerritories, true);
    grid->Set(&S::territoryFrontiersThickness, 10.8f);
    grid->Set(&S::territoryDisputedFrontierColor, {0, 0, 1});
    // Territory 0 has the upper four rows, so the frontier passes along the top of cell (3, 2),
    // where LineWidth measures.
    Paint({"00000000", "00000000", "00000000", "00000000", "11111111", "11111111", "11111111", "11111111"});
    EXPECT_NEAR(LineWidth(&Color32::b), 5, 1);
    // Beside a neutral territory the frontier is no longer disputed and takes the colour of
    // territory 1. The alpha of 0.02 given next is for the surface and must not fade the line.
    Territories().TerritorySetNeutral(0, true);
    EXPECT_NEAR(LineWidth(), 5, 1);
    grid->UpdateTerritoryColor(1, {1, 0, 0, 0.02f}, false);
    EXPECT_NEAR(LineWidth(&Color32::r), 5, 1);

    // The outlines of two logic regions run side by side, 5 units from their frontier.
    grid->Set(&S::showTerritories, false);
    grid->Set(&S::CellNormalOffsetRate, 0.2f);
    const Meanwhile shown(LogicRegions::DRAW_Q7_DOUBLE_LINES, true);
    grid->Regions().SetLIDColor(0, {0, 1, 0});
    grid->Regions().SetLIDColor(1, {0, 0, 1});
    grid->Regions().DrawQ7FrontierDoubleLines();
    Frame::Run(0);
    // The frontier is at z = 450, so these points are 13 units to either side of it: region 0
    // above, region 1 below.
    EXPECT_EQ(ColorAt({200, 0, 463}), green);
    EXPECT_EQ(ColorAt({200, 0, 437}), blue);
}

TEST_F(Pictures, ATextureIsPlacedOnItsSurface)
{
    const AssetRef<Texture2D> halves = Halves();
    // The cell spans x = 150 to 250, so the samples are at 0.15, 0.85 and 0.58 of its width. Half
    // scale repeats the picture: 0.15 becomes (0.15 - 0.5) / 0.5 + 0.5 = -0.2, which wraps to 0.8,
    // blue. The last case isn't in local space, and there an offset counts in widths of the grid:
    // 0.08 * 625 = 50, half a cell.
    const struct
    {
        TexturePlacement placement;
        Color32 left, right, upper;
    } cases[] = {
        {{}, red, blue, blue},
        {{.offset = {0.5f, 0}, .rotateInLocalSpace = true}, blue, red, red},
        {{.rotation = 180, .rotateInLocalSpace = true}, blue, red, red},
        {{.scale = {0.5f, 1}, .rotateInLocalSpace = true}, blue, red, blue},
        {{.offset = {0.08f, 0}}, blue, red, red},
    };
    for (const auto& [placement, left, right, upper] : cases) {
        Surfaces().CellToggleRegionSurface(At(3, 2), true, Color::White(),
                                           {.texture = halves.Get(), .placement = placement});
        Frame::Run(0);
        EXPECT_THAT((std::vector{ColorAt({165, 0, 400}), ColorAt({235, 0, 400}), ColorAt({208, 0, 440})}),
                    ElementsAre(left, right, upper));
    }
    grid->Set(&S::canvasTexture, halves);
    Surfaces().CellSetTexture(At(3, 6), halves.Get());
    grid->Redraw();
    Frame::Run(0);
    // The point is in the left part of its cell, where the picture alone would be red. Across the
    // whole grid it is at 465 / 625 = 0.74, in the blue half.
    EXPECT_EQ(ColorAt({465, 0, 400}), blue) << "its part of the whole grid's picture, also after a redraw";
}

TEST_F(Pictures, OnlyAnOverlayShowsThroughARoof)
{
    GameObject& roof = CreatePrimitive(Primitive::Cube);
    roof.Get<Renderer>()->SetSharedMaterial(Unlit({0, 0, 1}));
    // The roof hangs between the camera at 500 and the ground, and at 50 by 50 it covers the
    // middle of the cell but not its rim.
    roof.SetPosition({200, 30, 400});
    roof.Transform().SetLocalScale({50, 1, 50});
    Surfaces().CellSetColor(At(3, 2), {1, 0, 0});
    EXPECT_EQ(CellColor(At(3, 2)), blue);
    Surfaces().CellToggleRegionSurface(At(3, 2), true, {1, 0, 0}, {.overlay = true});
    EXPECT_EQ(CellColor(At(3, 2)), red);
}

TEST_F(Pictures, EachHighlightEffectHasItsLook)
{
    using enum HIGHLIGHT_EFFECT;
    const AssetRef<Texture2D> halves = Halves();
    Surfaces().CellSetTexture(At(3, 2), halves.Get());
    grid->Set(&S::cellHighlightColor, {0.2f, 0.8f, 0});
    grid->Set(&S::cellHighlightColor2, {0, 0, 1});
    // Expected at a red texel with a fade of 0.5. Default is half the colour: 0.8 * 255 / 2 = 102.
    // Additive adds that to the texel, and red stops at 255. Multiply scales red by (1 + 0.2) / 2,
    // giving 153. TextureColor is midway between texel and colour, DualColors midway between the
    // two colours.
    const struct
    {
        HIGHLIGHT_EFFECT effect;
        int r, g, b;
    } cases[] = {{Default, 26, 102, 0},
                 {TextureAdditive, 255, 102, 0},
                 {TextureMultiply, 153, 0, 0},
                 {TextureColor, 153, 102, 0},
                 {DualColors, 26, 102, 128},
                 {TextureScale, 0, 0, 0},
                 {None, 255, 0, 0}};
    for (bool transparent : {false, true}) {
        grid->Set(&S::transparentBackground, transparent);
        for (const auto& [effect, r, g, b] : cases) {
            grid->Set(&S::highlightEffect, effect);
            grid->Pointer().HighlightCellRegion(At(3, 2));
            Material& material = grid->Materials().HudMaterial(SurfaceType::Cell);
            material.SetFloat("_FadeAmount", 0.5f);
            material.SetFloat("_Scale", 2);   // the left quarter then shows the blue half, which the colour blacks out
            Frame::Run(0);
            EXPECT_THAT(ColorAt({165, 0, 400}), IsAbout(r, g, b)) << int(effect);
        }
    }
}

TEST_F(Pictures, AnimationsRunAndEndInTheSurfacesOwnColour)
{
    using enum FADER_STYLE;
    const int cell = At(3, 2);
    // A quarter into a cycle of one second: Blink is halfway to red, as it turns back at the
    // middle; Flash starts at red and has lost a quarter; ColorTemp holds red until the end;
    // FadeOut loses its red and leaves nothing.
    const struct
    {
        FADER_STYLE style;
        int redAtAQuarter, blueAtAQuarter, blueAtTheEnd;
    } cases[] = {{Blink, 128, 128, 255}, {Flash, 191, 64, 255}, {ColorTemp, 255, 0, 255}, {FadeOut, 191, 0, 0}};
    for (const auto& [style, r, b, last] : cases) {
        Surfaces().CellSetColor(cell, {0, 0, 1});
        Surfaces().CellAnimate(cell, {style, {1, 0, 0}, 1, 2});
        for (int cycle = 0; cycle < 2; ++cycle) {
            EXPECT_THAT(CellColor(cell, 0.25f), IsAbout(r, 0, b)) << int(style);
            // A cycle takes 0.25 + 3 * 0.251 = 1.003 seconds, just past its end, so the second one
            // is met at nearly the same point and both are over after the loop.
            for (int i = 0; i < 3; ++i)
                Frame::Run(0.251f);
        }
        EXPECT_THAT(CellColor(cell), IsAbout(0, 0, last));
        // The stored colour must agree with the picture, not just the pixels.
        EXPECT_EQ(Surfaces().CellGetColor(cell).b * 255, last);
    }

    // From nothing: the surface is switched off between its cycles.
    Surfaces().CellAnimate(cell, {Blink, {1, 0, 0}, 0.4f, 5});
    EXPECT_EQ(CellColor(cell), black);
    EXPECT_EQ(CellColor(cell, 0.2f), red);
    // Fades out over 0.2 seconds, so half of the red is left after 0.1. Without a time the
    // animations stop at once.
    Surfaces().CancelAnimations(0.2f);
    EXPECT_THAT(CellColor(cell, 0.1f), IsAbout(128, 0, 0));
    Surfaces().CancelAnimations();
    EXPECT_EQ(CellColor(cell), black);

    // Whatever this prepares must stay unseen.
    Surfaces().WarmCells();
    EXPECT_EQ(CellColor(At(5, 5)), black);

    // A colour that isn't the territory's own goes with its animation.
    grid->Set(&S::showTerritories, true);
    Paint({"00000000", "00000000", "00000000", "00000000", "00000000", "00000000", "00000000", "00000000"});
    Surfaces().TerritoryBlink(0, {1, 0, 0}, 0.4f);
    EXPECT_EQ(CellColor(cell, 0.2f), red);
    EXPECT_EQ(CellColor(cell, 0.3f), black);
}

TEST_F(Pictures, AFullRedrawIsNotLostAndKeepsColoursHidden)
{
    grid->Set(&S::colorizeTerritories, true);
    // The handle turns false once its object is destroyed, which tells a rebuilt surface from one
    // that was kept.
    const Handle<GameObject> untouched = Surfaces().TerritoryGetGameObject(2);
    const int cell = Territories().Get(0)->cells[0];
    Territories().CellSetTerritory(cell, 1);
    Frame::Run(0);
    EXPECT_TRUE(untouched) << "only the two that changed are built again";

    // Scaled to nothing, the surfaces are hidden. The border change asks for a full redraw and the
    // territory change for a smaller one; the smaller must not replace the full one, and the
    // rebuilt surfaces must stay hidden.
    Surfaces().surfacesLayer().Transform().SetLocalScale({});
    Cells().CellSetBorderVisible(0, false);
    Territories().CellSetTerritory(cell, 0);
    EXPECT_EQ(CellColor(cell), black);
    EXPECT_FALSE(untouched);

    const Mesh& copy = *Surfaces().ExportTerritoryMesh(2)->Get<MeshRenderer>()->SharedMesh();
    EXPECT_TRUE(copy.Name() == "Territory 2" && copy.Uv(0).size() == copy.Vertices().size());
}

}   // namespace
}   // namespace grid
