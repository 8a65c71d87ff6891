/*
 * Draws a caustics material over the camera's image, with two patterns that drift at their own
 * angles and speeds. The material comes from an asynchronous load begun in Created, and scripts
 * can set it too. Update moves the offsets on, and ImageStep hands them to the material, with the
 * view and the sun as globals, before it draws; when idle or without a camera it passes the image
 * on without the material.
 */
#include "effects/image/atmosphere/caustics.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "resources/loading/resource_manager.h"

namespace effects {

namespace {

/// The name by which scripts set a number, which keeps it between 0 and `Most`.
template <int Most>
void DescribeLimited(ClassRecord<CausticsImageEffect>& c, const char* name, float CausticsImageEffect::*field)
{
    // The setter clamps: PatternAngle0 set to 400 becomes 360, to -5 becomes 0. The member pointer
    // is captured by value, since the lambdas outlive this call.
    c.Computed(
        name, [field](CausticsImageEffect& self) { return self.*field; },
        [field](CausticsImageEffect& self, float value) { self.*field = std::clamp(value, 0.0f, float(Most)); });
}

Vector2 DriftDirection(float degrees)
{
    return {std::cos(degrees * DegToRad), std::sin(degrees * DegToRad)};
}

}   // namespace

void CausticsImageEffect::Describe(ClassRecord<CausticsImageEffect>& c)
{
    using Self = CausticsImageEffect;
    constexpr int unlimited = std::numeric_limits<int>::max();
    c.Name("CausticsImageEffect", "QHVGameAssets.CausticsImageEffect");
    c.Field("mat", &Self::mat).Hidden();
    c.Field("sun", &Self::sun).Hidden();
    c.Field("patternAngle0", &Self::patternAngle0).Hidden();
    c.Field("patternAngle1", &Self::patternAngle1).Hidden();
    c.Field("patternSpeed0", &Self::patternSpeed0).Hidden();
    c.Field("patternSpeed1", &Self::patternSpeed1).Hidden();
    c.Field("patternOffset0", &Self::patternOffset0).Hidden();
    c.Field("patternOffset1", &Self::patternOffset1).Hidden();
    c.Field("EnableCaustics", &Self::EnableCaustics);
    c.Computed(
        "CausticsMaterial", [](Self& self) { return self.mat; }, [](Self& self, Material* m) { self.mat = m; });
    c.Computed(
        "SunLight", [](Self& self) { return self.sun; }, [](Self& self, Light* light) { self.sun = light; });
    DescribeLimited<360>(c, "PatternAngle0", &Self::patternAngle0);
    DescribeLimited<360>(c, "PatternAngle1", &Self::patternAngle1);
    DescribeLimited<unlimited>(c, "PatternSpeed0", &Self::patternSpeed0);
    DescribeLimited<unlimited>(c, "PatternSpeed1", &Self::patternSpeed1);
    c.Method("Start", &Self::Start);
    c.Method("Update", [](Self& self) { self.Update(Time::Delta()); });
    c.Method("ImageStep", [](Self& self, RenderTexture& source, RenderTexture& destination) {
        self.ImageStep(source, destination);
    });
}

void CausticsImageEffect::Created()
{
    cam = Object().Get<Camera>();
    auto loaded = [self = Handle(this)](const AssetRef<Asset>& asset) {
        // The load may end after the component has gone, so the handle is tested; the cast also
        // turns down a missing asset or one of another type.
        if (auto* material = dynamic_cast<Material*>(asset.Get()); material && self)
            self->mat = material;
    };
    resources::ResourceManager::AsyncLoadResourceAndCleanUp("Models/Ocean/Standard Caustics.mat.z3kext", false, false,
                                                            loaded);
}

void CausticsImageEffect::Update(float dt)
{
    // Summed step by step, so a new angle or speed bends the path without a jump: speed 2 at angle
    // 0 adds 1 to x in half a second.
    patternOffset0 += DriftDirection(patternAngle0) * (patternSpeed0 * dt);
    patternOffset1 += DriftDirection(patternAngle1) * (patternSpeed1 * dt);
}

void CausticsImageEffect::ImageStep(RenderTexture& source, const ImageTarget& destination)
{
    if (IsIdle() || (!cam && !(cam = Object().Get<Camera>())))
        return Blit(source, destination);
    if (mat->HasProperty("ot_Pattern0"))
        SetValues(*cam);
    Blit(source, destination, mat.Get());
}

void CausticsImageEffect::SetValues(const Camera& camera) const
{
    for (const auto& [pattern, offset] : {std::pair{"ot_Pattern0", patternOffset0}, {"ot_Pattern1", patternOffset1}}) {
        // The offset is scaled by the tiling, so that it counts in untiled units: 0.5 under a
        // tiling of 4 becomes 2. Patterns of different tiling thus drift equally far at the same
        // speed.
        const Vector2 scale = mat->GetTextureScale(pattern);
        mat->SetTextureOffset(pattern, {offset.x * scale.x, offset.y * scale.y});
    }
    ShaderValues& globals = Shader::Globals();
    const Vector3 up = camera.View().TransformVector({0, 1, 0});
    globals.SetVector("ot_ViewSpaceUpDir", {up.x, up.y, up.z, 0});
    // The sine of the sun's height: 1 straight overhead, 0.5 at 30 degrees, 0 below the horizon.
    // With no sun it is 1.
    globals.SetFloat("ot_ZenithScalar", sun ? std::max(-sun->Transform().Forward().y, 0.0f) : 1);
    // Undoes projection and view together, leading from clip space back to the world.
    globals.SetMatrix("ot_InvViewProj", (camera.Projection() * camera.View()).Inverse());
}

}   // namespace effects
