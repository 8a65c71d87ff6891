// What the navigation view costs in every frame, on a map of about 20,000 triangles.

#include "allocations.h"
#include "devtools/level/level.h"
#include "devtools/level/navigation_views.h"
#include "entities/movement/recast_move.h"
#include "native/file_packages.h"
#include "native/navigation/bake.h"
#include "script/engine/engine_classes.h"

#include <filesystem>
#include <fstream>
#include <numeric>
#include <unistd.h>

namespace devtools {
namespace {

using entities::RecastMove;

/// A field with pillars.
bool LoadMap()
{
    // The grid has 277 x 277 vertices and 276 x 276 cells of two triangles, so 152,352 triangles
    // go into the bake. A remainder of 3 in both directions raises one vertex in every 6 x 6 cells
    // to height 4, which gives 46 x 46 pillars.
    constexpr int size = 276;
    native::GroundMesh mesh;
    for (int x = 0; x <= size; ++x) {
        for (int z = 0; z <= size; ++z) {
            mesh.vertices.push_back({float(x), x % 6 == 3 && z % 6 == 3 ? 4.0f : 0.0f, float(z)});
            // The last row and column start no cell. Going one step in x adds 277 to the index, so
            // i + size + 2 is the opposite corner, which both triangles share.
            if (const int i = x * (size + 1) + z; x < size && z < size)
                mesh.indices.insert(mesh.indices.end(), {i, i + 1, i + size + 2, i, i + size + 2, i + size + 1});
        }
    }
    const auto folder = std::filesystem::temp_directory_path() / ("navigation_view" + std::to_string(getpid()));
    std::filesystem::create_directories(folder);
    // The temporary stream closes at the end of this statement, so the whole map is on disk before
    // it is loaded.
    std::ofstream(folder / "field.nav") << native::BakeMap(mesh).Bytes();
    native::exp_af_InitPackageLayer(0, folder.c_str(), true);
    const bool isLoaded = RecastMove::mapload_bin("field.nav");
    std::filesystem::remove_all(folder);
    return isLoaded;
}

void Rebuild()
{
    NavSample& view = GameObject::Create("view").Add<NavSample>();
    view.Dbgrendermesh->CreateGameObject("mesh", nullptr);
    auto ours = [&] { view.DebugViewUpdate(); };

    const AssetRef<Mesh> mesh = Make<Mesh>();
    std::vector<Vector3> vertices;
    std::vector<Color32> colors;
    std::vector<std::uint32_t> indices;
    // Nothing is shared between triangles: 20,000 of them are 60,000 vertices or 180,000 floats,
    // and the indices simply count up. The vectors live outside the lambda, so later runs reuse
    // their memory.
    auto plain = [&] {
        const auto count = static_cast<std::size_t>(native::get_vb_size() / 3);
        vertices.resize(count);
        native::get_vb(&vertices.data()->x);
        colors.assign(count, ToColor32(view._vcolor));
        indices.resize(count);
        std::iota(indices.begin(), indices.end(), 0u);
        mesh->SetVertices(vertices);
        mesh->SetColors(colors);
        mesh->SetTriangles(indices);
    };
    const bench::Times times = bench::BestTimes(ours, plain);
    // The triangle count is read after the timing, when the view has been updated.
    bench::Report("navigation view of " + ToText(view.Dbgrendermesh->GetTriangleCount()) + " triangles", times,
                  "get_vb, and a mesh filled from its floats", {.times = 3});
    bench::ReportAllocations("navigation view, allocations", ours);
}

}   // namespace
}   // namespace devtools

int main()
{
    script::DescribeEngine(script::ScriptRegistry::Instance());
    devtools::DescribeLevelTools(script::ScriptRegistry::Instance());
    if (!devtools::LoadMap())
        return 1;
    devtools::Rebuild();
}
