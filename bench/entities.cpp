// What a frame of 2,000 walking entities costs, and a range query among 5,000 units.

#include "allocations.h"

#include "entities/entities.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/maths/random.h"
#include "entities/collision/detour_proximity_grid_mgr.h"
#include "entities/movement/motion.h"
#include "entities/movement/server_moves.h"
#include "foundation/foundation.h"
#include "foundation/start_up_object.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"
#include "world/scene/floor_data.h"

namespace entities {
namespace {

// Starts lie between 0 and 200 and goals 25 further, so no walker passes 225 and HeightAt can read
// the next sample on both axes.
constexpr int mapSize = 256;
constexpr float dt = 1.0f / 60;
constexpr int frames = 30;       // a whole period of the throttles
constexpr float speed = 0.01f;   // nobody arrives

// Sample i belongs to x = i / 256 and z = i % 256, the same layout that HeightAt reads back.
world::FloorData MakeHills()
{
    world::FloorData floor;
    floor.widthLength = floor.heightLength = mapSize;
    floor.CreateContentArr(mapSize * mapSize, false);
    for (int i = 0; i < mapSize * mapSize; ++i)
        floor.PushContentAt(i, std::sin(float(i / mapSize) / 9) * std::cos(float(i % mapSize) / 7));
    return floor;
}

script::LuaReference NewTable(lua_State* L)
{
    lua_newtable(L);
    return script::LuaReference::Take(L);
}

/// The same walks as a plain loop over an array.
struct PlainWalkers
{
    struct Walker
    {
        Vector3 position, goal;
        script::LuaReference table;
        Quaternion rotation = Quaternion::Identity();
        Matrix matrix;
    };

    // Blends the four samples around p. For x = 3.25 and z = 5.5 it starts at index 3 * 256 + 5 =
    // 773, and the weights are 0.375 for h[0] and h[1] and 0.125 for the two samples at the next
    // x. There is no range check: x and z must be at least 0 and below 255.
    float HeightAt(const Vector3& p) const
    {
        const int ix = static_cast<int>(p.x), iz = static_cast<int>(p.z);
        const float rx = p.x - ix, rz = p.z - iz;
        const float* h = &heights[ix * mapSize + iz];
        return (1 - rz) * ((1 - rx) * h[0] + rx * h[mapSize]) + rz * ((1 - rx) * h[1] + rx * h[mapSize + 1]);
    }
    // Expects the table on top of the Lua stack. The number goes above it, which puts the table at
    // -2, and lua_setfield pops the number again, so calls can follow one another.
    void Write(const char* name, float value) const
    {
        lua_pushnumber(L, value);
        lua_setfield(L, -2, name);
    }
    void RunFrame(int frame)
    {
        for (Walker& w : walkers) {
            // Covers a fraction of the way that is left: 0.01 / 60 a frame, about half a percent
            // over 30 frames.
            w.position += Horizontal(w.goal - w.position) * (speed * dt);
            w.position.y = HeightAt(w.position);
            w.matrix = Matrix::TRS(w.position, w.rotation, Vector3::One());
            // Tables are written in even frames, 15 of 30, and the distance in frame 0 alone,
            // while position and matrix change in each frame.
            if (frame % 2 != 0)
                continue;
            const Vector3 forward = w.rotation * Vector3::Forward();
            w.table.PushValue(L);
            Write("m_CPos_X", w.position.x), Write("m_CPos_Y", w.position.y), Write("m_CPos_Z", w.position.z);
            Write("m_CFor_X", forward.x), Write("m_CFor_Y", forward.y), Write("m_CFor_Z", forward.z);
            if (frame == 0)
                Write("m_DistToHost", ECUtility::DistH({}, w.position).Length());
            // Takes off the table that PushValue put there; without it the stack would grow by a
            // slot for each walker written.
            lua_pop(L, 1);
        }
    }

    lua_State* L;
    std::span<const float> heights;
    std::vector<Walker> walkers;
};

void Walking(lua_State* L)
{
    const world::FloorData hills = MakeHills();
    const foundation::FloorMap floors{&hills};
    // The map and the hills are locals of this function, so the pointer is set back to null before
    // they go.
    ECUtility::SetFloorMap(&floors);
    PlainWalkers plain{L, hills.plainHeights};
    Random random(1);
    for (int i = 0; i < 2000; ++i) {
        // The entity and the plain walker get the same start and goal, so both sides do the same
        // walk.
        const Vector3 start{random.Float(0, 200), 0, random.Float(0, 200)}, goal = start + Vector3{25, 0, 25};
        GameObject& object = GameObject::Create("walker");
        object.SetPosition(start);
        ECObjectComponent::Bind(object, NewTable(L), false).AddBehavior<ECShadowMoveBehavior>({}, goal, speed);
        plain.walkers.push_back({start, goal, NewTable(L)});
    }

    foundation::StartUpObject::DeltaTime = dt;
    auto ours = [] {
        for (int frame = 0; frame < frames; ++frame) {
            foundation::StartUpObject::CurTime += dt;
            Frame::Run(dt);
        }
    };
    auto baseline = [&] {
        for (int frame = 0; frame < frames; ++frame)
            plain.RunFrame(frame);
    };
    bench::Report("frame of 2,000 entities that walk on the floor", bench::BestTimes(ours, baseline) / frames,
                  "a plain loop with the same steps and writes", {.times = 3});

    bench::ReportAllocations("allocations in 30 such frames", ours);
    ECUtility::SetFloorMap(nullptr);
    Scene::Clear();
}

void RangeQuery()
{
    constexpr int queries = 200;
    constexpr float range = 10;
    std::vector<CustomColliderComponent*> units;
    Random random(2);
    for (std::uint64_t id = 1; id <= 5000; ++id) {
        GameObject& object = GameObject::Create("unit");
        object.SetPosition({random.Float(0, 1000), 0, random.Float(0, 1000)});
        object.Add<ECObjectComponent>();
        units.push_back(&object.Add<CustomColliderComponent>());
        units.back()->radius = 0.5f;
        CustomColliderComponent::AddNPCInner(id, *units.back());
    }
    DetourProximityGridMgr& grid = DetourProximityGridMgr::Instance();
    // Runs once ahead of the timing, so its cost is not part of a query.
    grid.Update(1);

    auto ours = [&] {
        for (int i = 0; i < queries; ++i)
            bench::Use(grid.QueryNeighborComsInRange(*units[i], range, 999));
    };
    auto all = [&] {
        for (int i = 0; i < queries; ++i) {
            const Vector3 center = units[i]->Object().Position();
            std::vector<CustomColliderComponent*> found;
            for (CustomColliderComponent* unit : units) {
                // The unit's own radius counts, so a center is in reach up to 10 + 0.5. Squares
                // are compared, 110.25 here, which saves a root. The asking unit finds itself too,
                // at distance 0.
                const float reach = range + unit->radius;
                if (ECUtility::DistH(center, unit->Object().Position()).SquaredLength() <= reach * reach)
                    found.push_back(unit);
            }
            bench::Use(found);
        }
    };
    // The limit for a query is a twentieth of the time that the full search over 5,000 units
    // takes.
    bench::Report("range query of radius 10 among 5,000 units", bench::BestTimes(ours, all) / queries,
                  "looking at all of them", {.times = 1.0 / 20});
}

}   // namespace
}   // namespace entities

int main()
{
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    foundation::DescribeFoundation(r);
    entities::DescribeEntities(r);
    lua_State* L = bench::StartScripts();
    engine::Time::FollowFrames();
    entities::Walking(L);
    entities::RangeQuery();
}
