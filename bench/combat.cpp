// Range tests from scripts, 1,000 arrows, 500 hits a frame, and 100 cool-down dials.

#include "allocations.h"
#include "draw_calls.h"

#include "engine/assets/bundle_writer.h"
#include "engine/assets/resources.h"
#include "engine/canvas/canvas.h"
#include "engine/core/scene/scene.h"
#include "engine/files/app_folders.h"
#include "engine/files/file.h"
#include "engine/particles/particle_renderer.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/output/display.h"
#include "entities/entities.h"
#include "foundation/foundation.h"
#include "foundation/time/ec_time_manager.h"
#include "resources/afile_wrapper.h"
#include "resources/packaged/ec_asset_bundle_header.h"
#include "resources/resources.h"
#include "script/engine/engine_classes.h"
#include "scripts.h"
#include "skills/cool_downs.h"
#include "skills/flight/easy_bullet.h"
#include "skills/hits/hit_effects.h"
#include "skills/skills.h"

#include <filesystem>
#include <unistd.h>

namespace skills {
namespace {

using namespace bench;
using namespace std::string_literals;

// Times range tests called from Lua, arrows in flight, hit effects and cool-down dials, each
// against a plain baseline or an expected count. main registers the script classes, starts Lua and
// points the resource paths at a temporary folder before the four parts run. The parts that build
// a scene clear it at their end, so the next one doesn't carry its objects. Hits and Dials first
// run frames that aren't measured, so that the work of a first use stays out of their figures.
constexpr float dt = 1.0f / 60;

// Takes the ten arguments of the range calls and does nothing with them, so its time is that of
// crossing from Lua and reading them. Ranges reaches it through the table in which main registers
// it.
bool ReadsTen(const Vector3&, const Vector3&, const Vector3&, float, float, float, float, float, int, float)
{
    return true;
}

void Ranges(lua_State* L)
{
    // Assigned without local, so the three names outlive this chunk and the call texts below can
    // use them. The facing has length 1, as 0.36 + 0.64 = 1.
    Script(
        L,
        "from, facing, target = {x = 1, y = 0, z = 2}, {x = 0.6, y = 0, z = 0.8}, {x = 2, y = 0, z = 5} return print");
    for (const auto& [name, shape] : {std::pair{"rectangle", "1"}, {"circle", "2"}, {"fan", "3"}}) {
        for (const auto& [target, radius] : {std::pair{"point", "0"}, {"circle", "0.5"}}) {
            // For a point in the rectangle this gives o(from, facing, target, 30, 0.5, 1, 4, 9, 1,
            // 0). Both functions get the same text, so they read equal values.
            const std::string call = "o(from, facing, target, 30, 0.5, 1, 4, 9, "s + shape + ", " + radius + ")";
            const Script ours = Calls(L, "GameUtil.PointInRange", call);
            Report(lua + "PointInRange, " + target + " in " + name,
                   BestTimes(ours, Calls(L, "GameUtil.ReadsTen", call), 0.4) / callCount,
                   "a host function that only reads the same", {.times = 2});
            ReportAllocations("allocations of 1,000 of them", ours);
        }
    }
}

/// The flight of an arrow on level ground, with the same sums and writes.
struct PlainArrow
{
    void Step()
    {
        passed += dt;
        Vector3 position = transform->Position();
        const Vector3 way{end.x - position.x, 0, end.z - position.z}, heading = way.Normalized();
        const Vector3 facing = foundation::Horizontal(transform->Forward());
        const float angle = Angle(facing, heading);
        // Turns at 360 degrees a second: when 90 degrees off, the fraction is (1/60) / 0.25 =
        // 0.067, or 6 degrees. The threshold avoids a division by zero once the heading is
        // reached.
        transform->SetForward(SphericalLerp(facing, heading, angle > 3.6e-4f ? dt / (angle / 360) : 0));
        const float distance = way.Length(), now = std::max(speed, distance / (time - passed));
        // The place on the curve follows from the distance left, not from the time passed: with
        // 1,500 of 3,000 left at speed 3, s is 1000 - 500 = 500, the top of the flight.
        const float s = time - distance / now;
        position += heading * (now * dt);
        transform->SetPosition({position.x, s * rise - s * s * fall / 2, position.z});
        // Read after SetForward, so the new yaw is kept and just the pitch is replaced. The slope
        // is 0.4 at the start, a pitch of about -21.8 degrees, and 0 at the top.
        Vector3 angles = transform->LocalEulerAngles();
        angles.x = -std::atan(speed * -2 * bend * (s - time / 2)) * RadToDeg;
        transform->SetEulerAngles(angles);
    }

    Transform* transform;
    Vector3 end;
    // Members are initialised in the order of declaration: time needs end and speed, and the next
    // line needs time.
    float speed = 3, time = end.Length() / speed, passed = 0;
    // A length of 3,000 gives time 1,000, fall 0.0024 and rise 1.2, so the top is 600 - 300 = 300,
    // a tenth of the length.
    float fall = 0.8f * end.Length() / (time * time), rise = fall * time / 2, bend = 0.4f / end.Length();
};

void Arrows()
{
    std::vector<PlainArrow> plain;
    for (int i = 0; i < 1000; ++i) {
        const Vector3 end = Quaternion::Euler(0, static_cast<float>(i), 0) * Vector3{0, 0, 3000};
        auto& bullet = GameObject::Create("arrow").Add<SkillEasyBulletUpdater>();
        bullet.SetTargetPos({end}).SetLineSpeed({0.1f}).SetAspectRatio({0.1f}).SetIsBallisticFlight(true).Build();
        plain.push_back({&GameObject::Create("plain").Transform(), end});
        // Faces the target from the start, so Step has next to nothing to turn.
        plain.back().transform->LookAt(end);
    }
    auto frame = [] { Frame::Run(dt); };
    Report("a frame of 1,000 easy bullets", BestTimes(frame, [&] { std::ranges::for_each(plain, &PlainArrow::Step); }),
           "a plain loop with the same sums and writes", {.times = 2});
    ReportAllocations("allocations of such a frame", frame);
    Scene::Clear();
}

void Hits(const std::string& folder)
{
    const std::string path = "the_sparks_of_a_hit.prefab.z3kext";
    const Value::List components{
        Value::Record{{"class", "ParticleSystem"}, {"fields", Value::Record{{"lifetime", Value::List{0.03f, 0.03f}}}}},
        Value::Record{{"class", "ParticleRenderer"}}};
    const PlainAsset asset{
        "hit", "Template", {{"objects", Value::List{Value::Record{{"name", "hit"}, {"components", components}}}}}};
    std::string header;
    resources::ECAssetBundleHeader().Save(header);
    // The file is the header followed by the bundle, and it must exist before the first Emit asks
    // for its path.
    File::Write(folder + "/" + path, header + WriteBundle(path, {&asset, 1}));

    GameObject::Create("camera").Add<Camera>().Transform().SetPosition({0, 0, -300});
    auto hits = [&](int count, int frames) {
        for (int frame = 0; frame < frames; ++frame) {
            for (int i = 0; i < count; ++i)
                BehitFxEmitor::Instance().Emit(path, {i * 0.1f, 0, 0}, {0, 90, 0}, Vector3::One(), 1);
            Frame::Run(dt);
        }
    };
    // Brings a ParticleRenderer into the scene, which the next line needs to find.
    hits(1, 20);
    Scene::FindComponent<ParticleRenderer>()->SetSharedMaterial(Make<Material>(Shader::Find("Unlit")));
    // One more frame with the new material, so that the picture counted next shows it.
    hits(1, 1);
    const std::size_t ofOne = DrawCallsOfThePicture();
    hits(500, 10);
    ReportCount("draw calls of 500 hits a frame", DrawCallsOfThePicture(), ofOne);
    // Taken after the warm-up, so a difference of 0 means that the later hits reuse existing
    // objects.
    const int objects = EngineObject::Count(ClassOf<EngineObject>());
    ReportAllocations("allocations of 60 such frames", [&] { hits(500, 60); });
    ReportCount("objects made in them", EngineObject::Count(ClassOf<EngineObject>()) - objects, 0);
    Scene::Clear();
}

struct CountingText final : Text
{
    static void Describe(ClassRecord<CountingText>& c) { c.Parent<Text>(); }
    void OnPopulateMesh(VertexList& mesh) override
    {
        ++rebuilds;
        Text::OnPopulateMesh(mesh);
    }
    inline static std::size_t rebuilds = 0;
};

void Dials()
{
    GameObject& canvas = GameObject::Create("canvas");
    canvas.Add<Canvas>();
    auto& clock = foundation::ECTimeManager::Instance();
    clock.SetCoolDownData(0, 4, 4);
    for (int i = 0; i < 100; ++i) {
        GameObject& object = GameObject::Create("dial", &canvas);
        object.Add<Image>();
        object.Add<QGUICoolDownComponent>().DescLabel = &GameObject::Create("label", &object).Add<CountingText>();
    }
    // "4" to "2", then "1.0" to "0.1".
    constexpr std::size_t texts = 13;
    // 235 frames are 3.92 seconds, which leaves 0.08 of the 4, so the labels end on their last
    // text and don't run out.
    auto runDown = [&] {
        clock.SetCoolDownData(0, 4, 4);
        for (int frame = 0; frame < 235; ++frame) {
            clock.Tick(dt);
            Frame::Run(dt);
        }
    };
    runDown();
    // Drops the builds of the first run. The expected 100 * 13 = 1,300 are those of a single run.
    CountingText::rebuilds = 0;
    ReportAllocations("allocations of 100 dials that run down 4 seconds", runDown);
    ReportCount("meshes built for their labels", CountingText::rebuilds, 100 * texts);
    Scene::Clear();
}

}   // namespace
}   // namespace skills

int main()
{
    using namespace skills;
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    foundation::DescribeFoundation(r);
    resources::DescribeResources(r);
    entities::DescribeEntities(r);
    DescribeSkills(r);
    r.Class<CountingText>().Table("GameUtil").Function("ReadsTen", ReadsTen);
    lua_State* L = StartScripts();
    r.RegisterTable(L, "GameUtil");
    Time::FollowFrames();
    Resources::SetFolder(RESOURCES);

    // The process id keeps two runs at the same time out of each other's folder.
    const std::string folder = std::filesystem::temp_directory_path() / ("bench-combat-" + std::to_string(getpid()));
    Folder::Create(folder);
    AppFolders::Instance().persistent = folder;
    resources::AFileWrapper::af_SetBaseDir(folder);
    Ranges(L);
    Arrows();
    Hits(folder);
    Dials();
    Folder::Delete(folder);
}
