// HP bars, damage numbers, and projected warnings.

#include "allocations.h"

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/device/screen.h"
#include "engine/maths/curve.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/light.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "engine/render/output/graphics.h"
#include "engine/render/projectors/projector.h"
#include "script/engine/engine_classes.h"
#include "ui/hud/instanced/bill_board_hud_component.h"
#include "ui/hud/instanced/billboard_logic.h"
#include "ui/hud/instanced/instanced_hud.h"

#include <dlfcn.h>

namespace {
std::size_t drawCalls = 0;
}   // namespace

// Takes the place of the driver's function for the whole program. __func__ is that same name, so
// the next definition after this one is found, once, and called with the arguments unchanged.
void glDrawElementsInstanced(GLenum mode, GLsizei count, GLenum type, const void* indices, GLsizei instances)
{
    static const auto draw = reinterpret_cast<PFNGLDRAWELEMENTSINSTANCEDPROC>(dlsym(RTLD_NEXT, __func__));
    ++drawCalls;
    draw(mode, count, type, indices, instances);
}

namespace ui {
namespace {

constexpr float dt = 1.0f / 60;

// Adds the camera itself, after the callers have timed their frames, so those ran without it. The
// counter is set to zero after Frame::Run, so the calls that count are those made during
// Display::Pixel.
void ReportDrawCalls(const std::string& what, double most)
{
    GameObject::Create("camera").Add<Camera>();
    Frame::Run(dt);
    drawCalls = 0;
    Display::Pixel(0, 0);
    bench::Report(what, {.ours = static_cast<double>(drawCalls)}, "", {.amount = most}, bench::Unit::Pieces);
}

GameObject& Holder(const char* shader)
{
    auto& renderer = GameObject::Create(shader).Add<MeshRenderer>();
    // The renderer only carries the mesh and the material for others to use; switched off, it
    // draws no cube of its own.
    renderer.SetEnabled(false);
    renderer.SetSharedMesh(PrimitiveMesh(Primitive::Cube));
    renderer.SetSharedMaterial(Make<Material>(Shader::Find(shader)));
    renderer.SharedMaterial()->instancing = true;
    return renderer.Object();
}

void Bars()
{
    Scene::Clear();
    auto& bars = Holder("HUD/HP Bars").Add<BillboardLogic>();
    // Holds the first 20 of the same units, for the comparison of ChangeHp at the end.
    auto& few = GameObject::Create("few").Add<BillboardLogic>();
    std::vector<GameObject*> units;
    std::vector<BillboardData> plain;
    for (int i = 0; i < 2000; ++i) {
        units.push_back(&GameObject::Create("unit"));
        plain.push_back({.matIndex = 1, .hp = 0.55f, .shield = 0.1f, .scale = 1, .barNum = 3});
        bars.Add(1, 0.55f, 0.1f, 1, 0, units.back(), 3);
        if (i < 20)
            few.Add(1, 0.55f, 0.1f, 1, 0, units.back(), 3);
    }
    // Runs before each timed part and outside of it, so that no frame finds the units where they
    // were.
    auto move = [&] {
        for (GameObject* unit : units)
            unit->Transform().SetLocalPosition(unit->Transform().LocalPosition() + Vector3{dt, 0, 0});
    };
    std::vector<Matrix> matrices(units.size());
    std::vector<std::array<float, 6>> values(units.size());
    auto baseline = [&] {
        for (std::size_t i = 0; i < units.size(); ++i) {
            const Transform& place = units[i]->Transform();
            const BillboardData& bar = plain[i];
            const auto count = static_cast<float>(bar.barNum);
            matrices[i] =
                Matrix::TRS(place.Position() + Vector3{0, bar.offsetH + 2.5f, 0}, place.Rotation(), place.LocalScale());
            // The third value is the health rounded down to whole bars: 0.55 of 3 bars is 1.65, so
            // 1 bar, written as 1 / 3.
            values[i] = {bar.matIndex, bar.hp, std::floor(bar.hp * count) / count, count, bar.shield, bar.scale};
        }
        bench::Use(matrices);
        bench::Use(values);
    };
    auto frame = [] { Frame::Run(dt); };
    bench::Times times;
    // Timed by hand, since the units must move between the parts without being counted.
    for (int turn = 0; turn < 5000; ++turn) {
        move();
        times.ours = std::min(times.ours, bench::Seconds(frame));
        move();
        times.baseline = std::min(times.baseline, bench::Seconds(baseline));
    }
    bench::Report("a frame of 2,000 moving HP bars", times, "a plain loop that writes the same", {.times = 2});
    bench::ReportAllocations("its allocations", frame);
    ReportDrawCalls("its draw calls", 2);

    // Makes 2,000 calls for either count: one round over 2,000 bars or 100 rounds over 20. Times
    // that stay close show that the cost of a call does not grow with the number of bars.
    auto change = [&](BillboardLogic& of, std::size_t count) {
        for (std::size_t round = 0; round < units.size() / count; ++round) {
            for (GameObject* unit : std::span(units).first(count))
                of.ChangeHp(unit, 0.5f, 0);
        }
    };
    bench::Report("ChangeHp among 2,000 bars",
                  bench::BestTimes([&] { change(bars, 2000); }, [&] { change(few, 20); }, 0.5) / 2000, "among 20",
                  {.times = 2});
}

/// What the numbers do in a frame, with nothing around it.
struct PlainNumbers
{
    // The numbers form a ring of 1,000 slots: with 30 new ones a frame, a slot is taken again
    // after about 33 frames, which fits the 33.5 * dt that Numbers passes.
    static constexpr std::size_t count = 1000;

    void Step()
    {
        now += dt;
        for (int i = 0; i < 30; ++i)
            numbers[next++ % count] = {now, {}};
        for (std::size_t i = 0; i < count; ++i) {
            auto& [born, offset] = numbers[i];
            const float age = now - born, level = speed.Evaluate(age);
            // The offset adds up over the frames; x and z share one curve and y has its own.
            offset += Scale(velocity, {level, rise.Evaluate(age), level}) * dt;
            const float size = scale.Evaluate(age), faded = alpha.Evaluate(age);
            // Two matrices a number: the one at 2 * i scales with the curve, and the one after it
            // keeps its size but moves right by the current scale.
            matrices[2 * i] = Matrix::TRS(offset, rotation, {size, size, size});
            matrices[2 * i + 1] = Matrix::TRS(offset + Vector3::Right() * size, rotation, {2, 2, 2});
            values[i] = {1, 2, 3, 4, faded, 1, size, 1, faded, size};
        }
        bench::Use(*this);
    }

    Curve speed{{{0, 0.5f}, {1.8f, 0.05f}}}, rise{{{0, 0.4f}, {1.8f, 0.3f}}}, alpha{{{0, 1}, {1, 0.1f}}};
    Curve scale{{{0, 2.5f}, {0.06f, 4}, {0.15f, 0.25f}, {0.3f, 2}}};
    Vector3 velocity{1, 3, 1};
    Quaternion rotation = Quaternion::Identity();
    float now = 0;
    std::size_t next = 0;
    std::vector<std::pair<float, Vector3>> numbers{count};
    std::vector<Matrix> matrices{2 * count};
    std::vector<std::array<float, 10>> values{count};
};

void Numbers()
{
    Scene::Clear();
    GameObject& holder = Holder("HUD/Numbers");
    auto& hud = holder.Add<BillBoardHudComponent>();
    hud.materials = holder.Get<MeshRenderer>()->SharedMaterials();
    hud.imageObject = {&Holder("HUD/Pictures")};
    hud.SetMesh();
    auto frame = [&] {
        for (int i = 0; i < 30; ++i)
            hud.Add(holder, "1234", "the name of the numbers' font", 20, 33.5f * dt, "", false, {1, 3, 1}, false, {}, 1,
                    1, 1);
        Frame::Run(dt);
    };
    PlainNumbers plain;
    // 100 frames are about three times 33.5, so old numbers leave as new ones come, and both sides
    // are measured at a steady 1,000 or so.
    for (int i = 0; i < 100; ++i) {
        frame();
        plain.Step();
    }
    bench::ReportAllocations("allocations of 1,000 numbers, 30 new a frame", frame);
    bench::Report("a frame of them, with pictures", bench::BestTimes(frame, [&] { plain.Step(); }),
                  "a plain loop with the same curves", {.times = 3});
    ReportDrawCalls("its draw calls", 2);
}

void Warnings()
{
    Scene::Clear();
    Screen::Resize(1280, 720);
    auto& camera = GameObject::Create("camera").Add<Camera>();
    // Looks straight down. With a vertical view of 60 degrees, the height 3.6 / tan 30 = 6.24
    // shows 7.2 units of ground on 720 pixels, or 100 pixels a unit. A projector with half size
    // 0.48 then covers 0.96 units, 96 pixels.
    camera.Transform().SetPositionAndRotation({0, 0.5f * 7.2f / std::tan(30 * DegToRad), 0},
                                              Quaternion::Euler({90, 0, 0}));
    GameObject::Create("sun").Add<Light>().Transform().SetEulerAngles({50, 30, 0});
    auto& ground = GameObject::Create("ground").Add<MeshRenderer>();
    ground.SetSharedMesh(PrimitiveMesh(Primitive::Plane));
    ground.SetSharedMaterial(Make<Material>(Shader::Find("Lit")));
    ground.Transform().SetLocalScale({1.3f, 1, 0.75f});

    // 96 by 96 pixels each.
    GameObject& warnings = GameObject::Create("warnings");
    auto material = Make<Material>(Shader::Find("Lumen Crest/AreaWarningProjector"));
    material->SetMainColor({1, 0, 0, 0.5f});
    material->SetFloat("_Angle", 270);
    for (int i = 0; i < 20; ++i) {
        auto& projector = GameObject::Create("warning", &warnings).Add<Projector>();
        // Five columns 2 apart from -4 to 4 and four rows 1.5 apart from -2.25 to 2.25, so squares
        // of 0.96 do not overlap. The division i / 5 must stay a whole one to give the row.
        const Vector3 place{static_cast<float>(i % 5) * 2 - 4, 5, static_cast<float>(i / 5) * 1.5f - 2.25f};
        projector.Transform().SetPositionAndRotation(place, Quaternion::Euler({90, 0, 0}));
        projector.material = material;
        projector.orthographicSize = 0.48f;
    }
    // The two timed draws differ in the state of the parent object alone, so the warnings make up
    // the difference between them.
    auto draw = [&](bool areShown) {
        warnings.SetActive(areShown);
        Frame::Run(dt);
        Display::Pixel(0, 0);
    };
    bench::Report("a drawn frame with 20 projected warnings",
                  bench::BestTimes([&] { draw(true); }, [&] { draw(false); }, 3), "the same without them",
                  {.times = 2});
}

}   // namespace
}   // namespace ui

int main()
{
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    ui::DescribeInstancedHud(r);
    engine::Time::FollowFrames();
    // Each of the three clears the scene first, so the objects of one do not weigh on the frames
    // of the next.
    ui::Bars();
    ui::Numbers();
    ui::Warnings();
}
