// What a map costs whoever loads it, and the two look-ups that every moving entity makes in every frame, on a hilly map of
// 200 by 200 with pillars.

#include "bench.h"
#include "engine/maths/random.h"
#include "foundation/movement/ec_utility.h"
#include "native/navigation/bake.h"
#include "native/navigation/navigation_map.h"
#include "world/scene/floor_data.h"

namespace world {
namespace {

// Cells along each side, so there are 201 vertices along it.
constexpr int size = 200;
constexpr int points = 4096;

// Stays between 1 and 5, as the product of sine and cosine lies within -1 and 1.
float HeightAt(float x, float z)
{
    return 3 + 2 * std::sin(x / 9) * std::cos(z / 7);
}

// Lays the vertices out by x and then z, so the one at x, z has the index x * 201 + z.
native::GroundMesh MakeGround()
{
    native::GroundMesh mesh;
    for (int x = 0; x <= size; ++x) {
        for (int z = 0; z <= size; ++z) {
            // Lifts single vertices by 4, at x = 4, 13, 22 and z = 5, 16, 27 and so on. The cells
            // around each become its steep sides.
            const bool isPillar = x % 9 == 4 && z % 11 == 5;
            mesh.vertices.push_back({float(x), HeightAt(x, z) + (isPillar ? 4 : 0), float(z)});
            // The last row and column have vertices but start no cell. At x = 1, z = 2 the index
            // is 203, and the cell's triangles are 203, 204, 405 and 203, 405, 404.
            if (const int i = x * (size + 1) + z; x < size && z < size)
                mesh.indices.insert(mesh.indices.end(), {i, i + 1, i + size + 2, i, i + size + 2, i + size + 1});
        }
    }
    return mesh;
}

// A reading on its own means little: Loading subtracts two of them.
double ProcessorSeconds(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) + 1e-9 * double(time.tv_nsec);
}

/// The scripts, and with them the frame, wait for a map: other threads take their part of the work.
void Loading(const native::GroundMesh& mesh)
{
    // Baking is done once, outside the measured part, which is the map's constructor.
    const native::MapFile file = native::BakeMap(mesh);
    bench::Times best{1, 1};
    for (int i = 0; i < 20; ++i) {
        const double thread = ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID);
        const double process = ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID);
        const native::NavigationMap map(file);
        const bench::Times times{ProcessorSeconds(CLOCK_THREAD_CPUTIME_ID) - thread,
                                 ProcessorSeconds(CLOCK_PROCESS_CPUTIME_ID) - process};
        // Compares the caller's share and not its time: 3 ms out of 10 beats 2 ms out of 5. Both
        // figures of a turn are kept together, so the ratio reported belongs to one real run.
        if (times.ours / times.baseline < best.ours / best.baseline)
            best = times;
    }
    bench::Report("loading a map, the caller's processor time", best, "that of all threads", {.times = 0.5});
}

void Walkability(const native::GroundMesh& mesh, const std::vector<Vector3>& places)
{
    const native::NavigationMap map(native::BakeMap(mesh));
    const dtQueryFilter filter;
    auto ours = [&] {
        for (const Vector3& p : places)
            bench::Use(map.IsOnMesh({p.x, p.y, p.z}));
    };
    auto library = [&] {
        for (const Vector3& p : places) {
            // The reach is half the box's size: 0.02 wide, but 2 high, so a point slightly above
            // or below the mesh still finds its polygon.
            const float point[] = {p.x, p.y, p.z}, reach[] = {0.01f, 1, 0.01f};
            dtPolyRef polygon;
            float nearest[3];
            map.Query().findNearestPoly(point, reach, &filter, &polygon, nearest);
            bench::Use(polygon);
        }
    };
    bench::Report("walkability test", bench::BestTimes(ours, library) / points, "the library's nearest polygon",
                  {.times = 1.5});
}

// Expects a place inside the grid and short of its last row and column, because it reads the
// neighbours at +1 and +rows. The cast cuts towards zero, which is the cell's index for positions
// from initPos on. The y of initPos and gridSize stands for z. It isn't inlined, so the baseline
// pays for a call.
[[gnu::noinline]] float Bilinear(const foundation::Floor& floor, const Vector3& p)
{
    const float fx = (p.x - floor.initPos.x) / floor.gridSize.x, fz = (p.z - floor.initPos.y) / floor.gridSize.y;
    const int ix = static_cast<int>(fx), iz = static_cast<int>(fz), rows = floor.heightLength;
    const float rx = fx - ix, rz = fz - iz;
    const float* h = &floor.plainHeights[ix * rows + iz];
    // h[1] is the next height along z, h[rows] the next along x. With 2 and 6 in front, 4 and 8
    // behind, rx = 0.25 and rz = 0.5, the two edges give 3 and 5, and the result is 4.
    return (1 - rz) * ((1 - rx) * h[0] + rx * h[rows]) + rz * ((1 - rx) * h[1] + rx * h[rows + 1]);
}

void FloorHeight(const native::GroundMesh& mesh, const std::vector<Vector3>& places)
{
    const SceneTerrainHeightData data = SceneTerrainHeightData::Parse(native::BakeFloors(mesh));
    // Holds a pointer into `data`, which therefore has to outlive it. at(0) throws if the bake
    // gave no floor.
    const foundation::FloorMap floors{&data.listOfFloorData.at(0)};
    foundation::ECUtility::SetFloorMap(&floors);
    auto ours = [&] {
        for (const Vector3& p : places)
            bench::Use(foundation::ECUtility::GetNavMeshHeightInQ7(p));
    };
    auto plain = [&] {
        for (const Vector3& p : places)
            bench::Use(Bilinear(*floors[0], p));
    };
    bench::Report("floor height, one floor", bench::BestTimes(ours, plain) / points, "a plain bilinear look-up",
                  {.times = 2});
    // The map is a local whose address ECUtility was given, so it is taken back before the
    // function ends.
    foundation::ECUtility::SetFloorMap(nullptr);
}

}   // namespace
}   // namespace world

int main()
{
    using namespace world;
    // A fixed seed, so each run asks about the same places.
    Random random(1);
    std::vector<Vector3> places;
    for (int i = 0; i < points; ++i) {
        // Stops at 199, one cell before the far edge, so Bilinear finds a neighbour on both axes.
        const float x = random.Float(0, size - 1), z = random.Float(0, size - 1);
        // The height leaves out the pillars, so a place at the foot of one lies beneath the raised
        // surface.
        places.push_back({x, HeightAt(x, z), z});
    }
    const native::GroundMesh mesh = MakeGround();
    Loading(mesh);
    Walkability(mesh, places);
    FloorHeight(mesh, places);
}
