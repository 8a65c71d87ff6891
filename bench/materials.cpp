// Flashing characters, and the shadows of other players.

#include "allocations.h"
#include "draw_calls.h"

#include "effects/effects.h"
#include "effects/environment/shadow_rig.h"
#include "effects/environment/silhouettes.h"
#include "effects/materials/tween_shader_effect.h"
#include "engine/core/frame.h"
#include "engine/core/scene/layers.h"
#include "engine/core/scene/scene.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "script/engine/engine_classes.h"

namespace effects {
namespace {

void RunFrame()
{
    Frame::Run(1.0 / 60);
}

// Clears the scene first, so each measurement has just its own players, and renderers returned by
// an earlier call must no longer be used.
std::vector<Renderer*> AddPlayers(int count)
{
    Scene::Clear();
    GameObject& players = GameObject::Create("Players");
    std::vector<Renderer*> bodies;
    for (int i = 0; i < count; ++i) {
        auto& body = GameObject::Create("player", &players).Add<SkinnedMeshRenderer>();
        body.Object().SetLayer(Layers::Player);
        // Six to a row: player 13 stands at x = 1, z = 2.
        body.Object().SetPosition({static_cast<float>(i % 6), 0, static_cast<float>(i / 6)});
        // Each player gets a copy of the capsule and a material of its own, so no two of them
        // share either.
        body.SetSharedMesh(Make<Mesh>(*PrimitiveMesh(Primitive::Capsule)));
        body.SetSharedMaterial(Make<Material>(Shader::Find("Lumen Crest/Character")));
        bodies.push_back(&body);
    }
    return bodies;
}

void Flashes()
{
    const std::vector<Renderer*> bodies = AddPlayers(200);
    for (Renderer* body : bodies)
        TweenShaderEffect::Begin(&body->Object(), 1, 0.1f, 9, 3, {1, 0, 0}, 2, {1, 1, 1});
    // Runs once before the counting, so that what the effects allocate at their start isn't
    // charged to an ordinary frame.
    RunFrame();
    bench::ReportAllocations("allocations in a frame of 200 flashing characters", RunFrame);
    // Puts a second material on slot 0 of each body while the flashing goes on, until End is
    // called.
    MaterialLoan frost;
    for (Renderer* body : bodies)
        frost.Wear(*body, 0, Make<Material>(Shader::Find("Lumen Crest/Character")));
    bench::ReportAllocations("the same while they wear another material", RunFrame);
    frost.End();
    // Ten frames, a sixth of a second, pass after the loan's end before the writes are checked.
    for (int i = 0; i < 10; ++i)
        RunFrame();
    // -1 is a marker. After exactly one more frame, a material that no longer has it was written
    // to in that frame. This works as long as the effect itself never writes -1.
    for (Renderer* body : bodies)
        body->OwnMaterial()->SetFloat("_Hit", -1);
    RunFrame();
    const auto isWritten = [](Renderer* body) { return body->OwnMaterial()->GetFloat("_Hit") != -1; };
    bench::ReportCount("materials written while they hold", std::ranges::count_if(bodies, isWritten));
}

void Shadows()
{
    const std::vector<Renderer*> bodies = AddPlayers(30);
    // The parts are put together by hand: the projector and the follower on the rig, the camera
    // with its two components on a child.
    auto& rig = GameObject::Create("rig").Add<AddProjector>();
    rig.Object().Add<Projector>();
    rig.Object().Add<FollowTarget>();
    GameObject& eye = GameObject::Create("shadow camera", &rig.Object());
    eye.Add<Camera>().orthographic = true;
    eye.Add<RenderShader>();
    eye.Add<CreateElsePlayerVertsShadow>();
    rig.SetProjectorShadowForElsePlayer(&bodies.front()->Object(), {90, 0, 0}, 512, 10);
    // Two frames let the rig settle before allocations, draw calls and materials are counted.
    RunFrame();
    RunFrame();

    // Taken directly before the measured frame, as the base for the difference below. The draw
    // calls start from zero for the same reason.
    const int materials = EngineObject::Count(ClassOf<Material>());
    bench::drawCalls = 0;
    bench::ReportAllocations("allocations in a frame with shadows of 30 players", RunFrame);
    bench::ReportCount("its draw calls", bench::drawCalls, 30);
    bench::ReportCount("materials that it copies", EngineObject::Count(ClassOf<Material>()) - materials);
}

}   // namespace
}   // namespace effects

int main()
{
    script::ScriptRegistry& r = script::ScriptRegistry::Instance();
    script::DescribeEngine(r);
    // Follows DescribeEngine, so the engine's classes are in the registry before those of the
    // effects.
    effects::DescribeEffects(r);
    engine::Time::FollowFrames();
    effects::Flashes();
    effects::Shadows();
}
