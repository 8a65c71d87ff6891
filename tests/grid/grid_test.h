/*
 * Builds a small rendered scene around a grid, so that tests can change it and read back what is
 * shown. The first suite to run registers the classes and hooks the log; before each test the
 * scene is cleared and built again. A test changes settings, applies them through helpers such as
 * Generate, Paint or Shape, runs a frame and compares pixels at points of the world. Logged lines
 * gather in one list that the suites share, and a test fails if any are left at its end.
 */
#pragma once

#include "colors.h"
#include "engine/assets/assets.h"
#include "engine/assets/resources.h"
#include "engine/canvas/canvas.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "engine/quads/sprite.h"
#include "engine/render/output/display.h"
#include "engine/render/render.h"
#include "engine/terrain/terrain.h"
#include "engine/text/font.h"
#include "grid/component/rectangle_selection.h"
#include "grid/component/snippets.h"
#include "grid/component/velmorant.h"
#include "grid/component/vmr_config.h"
#include "grid/geometry/misc.h"

#include <gmock/gmock.h>

namespace grid {

using S = GridSettings;
using testing::ElementsAre;
using testing::IsEmpty;

/// A black terrain of 625 by 850 under 8 by 8 hexagons, seen from above at 0.4 pixels a unit. Cell (row, column) has its
/// centre at x = 50 + 75 column and z = 100 row + 100, less 50 in odd columns. A test must take what it logs.
class GridTest : public testing::Test
{
protected:
    // GoogleTest calls this once for each suite derived from the fixture, while the registered
    // classes and the log handler last as long as the process. Hence the early return once
    // Velmorant is described.
    static void SetUpTestSuite()
    {
        // The last argument, 0, keeps a value that the environment already has.
        setenv("LP_NUM_THREADS", "2", 0);   // several tests run at once
        if (ClassOf<Velmorant>().IsDescribed())
            return;
        Registry& registry = Registry::Instance();
        DescribeCore(registry);
        StartInput();
        for (auto describe : {DescribeAssets, DescribeRender, DescribePhysics, DescribeTerrain, DescribeQuads,
                              DescribeText, DescribeCanvas})
            describe(registry);
        registry.Class<TerrainTrigger>().Class<Velmorant>().Class<VMRConfigEntry>().Class<VMRConfig>();
        registry.Class<RectangleSelection>().Class<VMRSnippetBase>().Class<VMRDetectMovement>();
        Resources::SetFolder(RESOURCES);
        Log::SetEcho(false);
        Log::Received().Add([](const std::string& text, const std::string&, LogKind) { s_log.push_back(text); });
    }

    void SetUp() override
    {
        // Cleared first, so a test may also call SetUp itself to get a fresh scene.
        Scene::Clear();
        Screen::Resize(250, 340);
        // Set each time because it outlives a test, and one test switches it to Desktop.
        Device::type = DeviceType::Handheld;
        GameObject& eye = GameObject::Create("camera");
        eye.Transform().SetPositionAndRotation({312.5f, 500, 425}, Quaternion::Euler(90, 0, 0));
        camera = &eye.Add<Camera>();
        camera->orthographic = true;
        // Half of the height in view: 340 pixels / (2 * 425) units = 0.4, and 250 / 0.4 = 625 then
        // fits the terrain's width.
        camera->orthographicSize = 425;
        camera->farPlane = 3000;
        camera->clear = CameraClear::Color;
        camera->background = Color::Black();

        terrain = &GameObject::Create("terrain").Add<Terrain>();
        terrain->SetData(Make<TerrainData>());
        terrain->Data()->SetResolution(129);
        terrain->Data()->SetSize({625, 100, 850});
        terrain->material = Unlit(Color::Black());
        grid = VMRHelper::AddVelmorant(&terrain->Object());
        grid->Set(&S::colorizeTerritories, false);
    }
    void TearDown() override { EXPECT_THAT(TakeLog(), IsEmpty()); }

    // Empties the list as it reads it, so that lines a test has taken don't fail it in TearDown.
    static std::vector<std::string> TakeLog() { return std::exchange(s_log, {}); }
    static int At(int row, int column) { return row * 8 + column; }
    GridCells& Cells() const { return grid->Cells(); }
    GridTerritories& Territories() const { return grid->Territories(); }
    GridSurfaces& Surfaces() const { return grid->Surfaces(); }
    GridPaths& Paths() const { return grid->Paths(); }

    static AssetRef<Material> Unlit(const Color& color)
    {
        AssetRef<Material> material = Make<Material>(Shader::Find("Unlit"));
        material->SetMainColor(color);
        return material;
    }

    /// `height(u, v)` is a fraction, for u and v from 0 to 1.
    template <class F>
    void Shape(F height)
    {
        const int side = terrain->Data()->Resolution();
        std::vector<float> heights;
        // Rows of samples with u running fastest: at 129 a side, sample 130 has u = v = 1 / 128.
        for (int i = 0; i < side * side; ++i)
            heights.push_back(height(float(i % side) / float(side - 1), float(i / side) / float(side - 1)));
        terrain->Data()->SetHeights(heights);
        grid->Redraw();
    }
    // The fractions lie between 0.1 and 0.7, which is 10 to 70 units on a terrain 100 high.
    void MakeHills()
    {
        Shape([](float u, float v) { return 0.4f + 0.3f * std::sin(u * 14) * std::cos(v * 11); });
    }

    void Generate(GRID_TOPOLOGY topology, int rows, int columns, int territories = 3)
    {
        grid->Set(&S::gridTopology, topology);
        grid->SetDimensions(rows, columns);
        grid->Set(&S::numCells, rows * columns);
        grid->Set(&S::numTerritories, territories);
        grid->CheckChanges();
    }

    /// A character a cell, the top row first: a digit is a territory, all else none.
    void Paint(std::vector<std::string> rows)
    {
        // Row 0 is the bottom one and takes the last string: of 8 strings, row 3 reads rows[4].
        // There must be a string for each row and a character for each column.
        for (Cell& cell : Cells().All()) {
            const char owner = rows[rows.size() - 1 - cell.row][cell.column];
            Territories().CellSetTerritory(cell.index, std::isdigit(owner) ? owner - '0' : -1);
        }
        grid->CheckChanges();
    }

    /// Of the present frame, where this point of the world shows.
    Color32 ColorAt(const Vector3& point) const
    {
        // Fractions of a pixel are cut off. If something stands in front of the point, its colour
        // is what comes back.
        const Vector3 pixel = camera->WorldToScreen(point);
        return Display::Pixel(int(pixel.x), int(pixel.y));
    }
    /// Of the next frame.
    Color32 CellColor(int index, float seconds = 0) const
    {
        Frame::Run(seconds);
        return ColorAt(Cells().CellGetPosition(index));
    }

    // Not owned by the fixture. SetUp replaces them, and a test that destroys the grid must not
    // use its pointer before then.
    Camera* camera = nullptr;
    Terrain* terrain = nullptr;
    Velmorant* grid = nullptr;

private:
    inline static std::vector<std::string> s_log;
};

// Leaves 4 of 255 for rounding. The channels are subtracted as int, so a difference below zero
// doesn't wrap.
MATCHER_P3(IsAbout, r, g, b, "")
{
    return std::abs(arg.r - r) <= 4 && std::abs(arg.g - g) <= 4 && std::abs(arg.b - b) <= 4;
}

}   // namespace grid
