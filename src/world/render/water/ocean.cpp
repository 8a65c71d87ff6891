// The sea's waves, and what it tells the shader of them. Where its grid lies is in ocean_grid.cpp.

#include "world/render/water/ocean.h"

#include "engine/core/scene/game_object.h"
#include "engine/maths/limits.h"

#include <limits>

namespace world {

namespace {

// Lets a loop run over the four waves: wave i has its speed, scale, length and exponent in the
// same component of each vector.
constexpr float Vector4::*waves[] = {&Vector4::x, &Vector4::y, &Vector4::z, &Vector4::w};

// The ranges of the properties. Not-a-number becomes the lower end.
float NotNegative(float value)
{
    // The limit has to come first. std::max returns its first argument when the comparison is
    // false, as it is for not-a-number; with the arguments swapped, that value would pass through.
    return std::max(0.f, value);
}
float AsAngle(float degrees)
{
    return Within(degrees, 0, 360);
}
float AsLength(float length)
{
    // The smallest number above 0, so that a length set here can be divided by. UpdateParams still
    // treats one this short as no wave.
    return std::max(std::numeric_limits<float>::denorm_min(), length);
}
float AsSharpness(float exponent)
{
    // Below 1, the slope of the power would grow without bound in the troughs, where its base
    // reaches 0.
    return std::max(1.f, exponent);
}

// Limits what is written under this name. The same field is also registered under its own name in
// Describe, and there it takes values as they come.
template <float (*Limit)(float)>
void DescribeLimited(ClassRecord<Ocean>& c, const char* name, float Ocean::*field)
{
    c.Computed(
        name, [field](Ocean& ocean) { return ocean.*field; },
        [field](Ocean& ocean, float value) { ocean.*field = Limit(value); });
}

/// The name followed by 0 to 3.
template <Vector4 Ocean::*Field, float (*Limit)(float)>
void DescribeWaves(ClassRecord<Ocean>& c, const char* name)
{
    // The index is captured by value, since the functions are kept after the loop has ended.
    // "WaveAngle" gives WaveAngle0 for x up to WaveAngle3 for w.
    for (std::size_t i = 0; i < std::size(waves); ++i) {
        c.Computed(
            name + std::to_string(i), [i](Ocean& ocean) { return (ocean.*Field).*waves[i]; },
            [i](Ocean& ocean, float value) { (ocean.*Field).*waves[i] = Limit(value); });
    }
}

// Gives a field a second name, without a limit.
template <class T>
void DescribeAlias(ClassRecord<Ocean>& c, const char* name, T Ocean::*field)
{
    c.Computed(
        name, [field](Ocean& ocean) { return ocean.*field; }, [field](Ocean& ocean, T value) { ocean.*field = value; });
}

// The result's y is the world's z: 0 degrees is +x and 90 is +z. WindSetting counts its angle from
// +z instead.
Vector2 DirectionOf(float degrees)
{
    return {std::cos(degrees * DegToRad), std::sin(degrees * DegToRad)};
}

void Scroll(Material& material, ShaderName texture, Vector2 offset)
{
    // A texture's offset is added after its scale, so the offset is scaled too. With a scale of 4,
    // 0.1 becomes 0.4, and the map drifts over the water at the same speed whatever its tiling.
    const Vector2 scale = material.GetTextureScale(texture);
    material.SetTextureOffset(texture, {offset.x * scale.x, offset.y * scale.y});
}

/// Brighter the higher the sun stands.
Vector4 DeepWaterColor(const Material& material, float sunHeight)
{
    static const ShaderName unlit = "ot_DeepWaterColorUnlit", zenith = "ot_DeepWaterIntensityZenith",
                            horizon = "ot_DeepWaterIntensityHorizon", dark = "ot_DeepWaterIntensityDark";
    // At a height of 1 the zenith value counts, at 0 the horizon value and at -1 the dark one; 0.5
    // lies halfway between horizon and zenith. Both branches meet at the horizon value, so the
    // colour doesn't jump as the sun sets.
    return material.GetVector(unlit) *
           Lerp(material.GetFloat(horizon), material.GetFloat(sunHeight >= 0 ? zenith : dark), std::abs(sunHeight));
}

}   // namespace

void Ocean::Describe(ClassRecord<Ocean>& c)
{
    c.StaticField("DebugMode", &DebugMode);
    c.Field("mat", &Ocean::mat);
    c.Field("sun", &Ocean::sun);
    c.Field("windAngle", &Ocean::windAngle);
    c.Field("waveAngles", &Ocean::waveAngles);
    c.Field("waveSpeeds", &Ocean::waveSpeeds);
    c.Field("waveScales", &Ocean::waveScales);
    c.Field("waveLengths", &Ocean::waveLengths);
    c.Field("waveExponents", &Ocean::waveExponents);
    c.Field("normalMapAngle0", &Ocean::normalMapAngle0);
    c.Field("normalMapAngle1", &Ocean::normalMapAngle1);
    c.Field("normalMapSpeed0", &Ocean::normalMapSpeed0);
    c.Field("normalMapSpeed1", &Ocean::normalMapSpeed1);
    c.Field("foamMapAngle", &Ocean::foamMapAngle);
    c.Field("foamMapSpeed", &Ocean::foamMapSpeed);
    c.Field("meshResolutionX", &Ocean::meshResolutionX);
    c.Field("meshResolutionY", &Ocean::meshResolutionY);
    c.Field("meshBoundsSize", &Ocean::meshBoundsSize);
    c.Field("mainCameraOnly", &Ocean::mainCameraOnly);
    c.Field("sceneCameraFixFarPlane", &Ocean::sceneCameraFixFarPlane);
    c.Field("sceneCameraFarPlane", &Ocean::sceneCameraFarPlane);
    c.Method("GetHeightAt", &Ocean::GetHeightAt);
    DescribeProperties(c);
}

template <class T>
void Ocean::SetMeshValue(T& field, T value)
{
    // std::exchange returns the old value, so the mesh is built anew only when the value really
    // changes.
    if (std::exchange(field, value) != value)
        CreateQuadMesh();
}

void Ocean::DescribeProperties(ClassRecord<Ocean>& c)
{
    DescribeAlias(c, "OceanMaterial", &Ocean::mat);
    DescribeAlias(c, "SunLight", &Ocean::sun);
    DescribeAlias(c, "MainCameraOnly", &Ocean::mainCameraOnly);
    DescribeAlias(c, "SceneCameraFixFarPlane", &Ocean::sceneCameraFixFarPlane);
    DescribeLimited<NotNegative>(c, "SceneCameraFarPlane", &Ocean::sceneCameraFarPlane);
    DescribeLimited<AsAngle>(c, "WindAngle", &Ocean::windAngle);
    DescribeWaves<&Ocean::waveAngles, AsAngle>(c, "WaveAngle");
    DescribeWaves<&Ocean::waveSpeeds, NotNegative>(c, "WaveSpeed");
    DescribeWaves<&Ocean::waveScales, NotNegative>(c, "WaveScale");
    DescribeWaves<&Ocean::waveLengths, AsLength>(c, "WaveLength");
    DescribeWaves<&Ocean::waveExponents, AsSharpness>(c, "WaveSharpness");
    DescribeLimited<AsAngle>(c, "NormalMapAngle0", &Ocean::normalMapAngle0);
    DescribeLimited<AsAngle>(c, "NormalMapAngle1", &Ocean::normalMapAngle1);
    DescribeLimited<NotNegative>(c, "NormalMapSpeed0", &Ocean::normalMapSpeed0);
    DescribeLimited<NotNegative>(c, "NormalMapSpeed1", &Ocean::normalMapSpeed1);
    DescribeLimited<AsAngle>(c, "FoamMapAngle", &Ocean::foamMapAngle);
    DescribeLimited<NotNegative>(c, "FoamMapSpeed", &Ocean::foamMapSpeed);
    // At least 1, so that the grid keeps a cell in each direction.
    c.Computed("ScreenSpaceMeshResolutionX", &Ocean::meshResolutionX,
               [](Ocean& o, int count) { o.SetMeshValue(o.meshResolutionX, std::max(count, 1)); });
    c.Computed("ScreenSpaceMeshResolutionY", &Ocean::meshResolutionY,
               [](Ocean& o, int count) { o.SetMeshValue(o.meshResolutionY, std::max(count, 1)); });
    c.Computed("ScreenSpaceMeshBoundsSize", &Ocean::meshBoundsSize,
               [](Ocean& o, float size) { o.SetMeshValue(o.meshBoundsSize, NotNegative(size)); });
}

void Ocean::Enabled()
{
    // These events belong to no single camera, so what is added here has to be removed in
    // Disabled, or they would go on calling a disabled ocean.
    Camera::BeforeCulling().Add(this, &Ocean::PreRender);
    Camera::AfterDrawing().Add(this, &Ocean::PostRender);
}

void Ocean::Disabled()
{
    Camera::BeforeCulling().Remove(this, &Ocean::PreRender);
    Camera::AfterDrawing().Remove(this, &Ocean::PostRender);
    // With PostRender removed, nothing else would close the passes that are still open.
    m_passes.clear();
}

void Ocean::Start()
{
    // A mesh that was assigned beforehand is kept.
    if (const auto* renderer = Object().Get<MeshRenderer>(); !renderer || !renderer->SharedMesh())
        CreateQuadMesh();
}

void Ocean::Update(float dt)
{
    m_passes.clear();   // of a pass that failed
    if (auto* renderer = Object().Get<MeshRenderer>(); renderer && renderer->SharedMaterial() != mat.Get())
        renderer->SetSharedMaterial(mat);
    // Comes before the sending, which passes on the values derived here. GetHeightAt reads the
    // same ones.
    UpdateParams(dt);
    SendParamsToShader();
}

void Ocean::UpdateParams(float dt)
{
    position = Object().Position().y;
    // The most that the waves can rise above the level, as each adds between 0 and its scale.
    scaleSum = Dot(waveScales, {1, 1, 1, 1});
    // Packs two directions into one vector, the first in x and y, the second in z and w. Wave
    // angles are relative to the wind: 30 for the wind and 15 for the wave make 45.
    const auto directions = [&](float first, float second) {
        const Vector2 a = DirectionOf(windAngle + first), b = DirectionOf(windAngle + second);
        return Vector4{a.x, a.y, b.x, b.y};
    };
    waveDirection01 = directions(waveAngles.x, waveAngles.y);
    waveDirection23 = directions(waveAngles.z, waveAngles.w);
    // Summed up frame by frame, not computed from the time, so a change of speed doesn't make the
    // waves jump.
    waveOffsets += waveSpeeds * dt;
    for (float Vector4::*i : waves) {
        constexpr float shortest = 1e-6f;   // below it the phase may overflow
        // 2 pi over the length, about 0.628 for a length of 10. A 0 marks a wave that is left out,
        // which GetHeightAt tests for.
        waveConstants.*i = std::abs(waveLengths.*i) > shortest ? 6.2831855f / waveLengths.*i : 0;
        // The constant part of the slope of scale * (0.5 * sin + 0.5) ^ exponent. A scale of 2, a
        // length of 10 and an exponent of 3 give about 1.885.
        waveDerivativeConstants.*i = 0.5f * (waveScales.*i) * (waveConstants.*i) * (waveExponents.*i);
    }
    normalMapOffset0 += DirectionOf(windAngle + normalMapAngle0) * (normalMapSpeed0 * dt);
    normalMapOffset1 += DirectionOf(windAngle + normalMapAngle1) * (normalMapSpeed1 * dt);
    foamMapOffset += DirectionOf(windAngle + foamMapAngle) * (foamMapSpeed * dt);
}

void Ocean::SendParamsToShader() const
{
    static const ShaderName normalMap0 = "ot_NormalMap0", normalMap1 = "ot_NormalMap1", foamMap = "ot_FoamMap";
    static const ShaderName level = "ot_OceanPosition", light = "ot_LightDir", deepColor = "ot_DeepWaterColor";
    static const std::pair<ShaderName, Vector4 Ocean::*> vectors[] = {
        {"ot_WaveScales", &Ocean::waveScales},
        {"ot_WaveLengths", &Ocean::waveLengths},
        {"ot_WaveExponents", &Ocean::waveExponents},
        {"ot_WaveOffsets", &Ocean::waveOffsets},
        {"ot_WaveDirection01", &Ocean::waveDirection01},
        {"ot_WaveDirection23", &Ocean::waveDirection23},
        {"ot_WaveConstants", &Ocean::waveConstants},
        {"ot_WaveDerivativeConstants", &Ocean::waveDerivativeConstants},
    };
    // A material without this map gets nothing and the globals stay as they were, but GetHeightAt
    // still works, as its values are already updated.
    if (!mat || !mat->HasProperty(normalMap0))
        return;
    // Shared by the whole scene: with two oceans, the one that updates last sets the waves for
    // both.
    ShaderValues& globals = Shader::Globals();
    globals.SetFloat(level, position);
    for (const auto& [name, field] : vectors)
        globals.SetVector(name, this->*field);
    // A light's forward axis points the way the light travels, so the sun lies in the opposite
    // direction. Without a sun it stands straight overhead, which selects the full zenith
    // intensity.
    const Vector3 toSun = sun ? -sun->Transform().Forward() : Vector3::Up();
    globals.SetVector(light, {toSun.x, toSun.y, toSun.z, 0});
    globals.SetVector(deepColor, DeepWaterColor(*mat, toSun.y));
    Scroll(*mat, normalMap0, normalMapOffset0);
    Scroll(*mat, normalMap1, normalMapOffset1);
    Scroll(*mat, foamMap, foamMapOffset);
}

// The result is as of the last UpdateParams. The height of the given point itself isn't used.
float Ocean::GetHeightAt(const Vector3& point) const
{
    // The same sum is in ocean.glsl.
    const Vector4 &a = waveDirection01, &b = waveDirection23;
    // Regroups the packed directions into four x and four z parts, so that component i is the
    // distance along wave i plus its offset.
    const Vector4 along = Vector4{a.x, a.z, b.x, b.z} * point.x + Vector4{a.y, a.w, b.y, b.w} * point.z + waveOffsets;
    float height = position;
    for (float Vector4::*i : waves) {
        // The base runs from 0 to 1, so the power is defined for fractional exponents too. With a
        // scale of 2 and an exponent of 2, a crest adds 2, a sine of 0 adds 0.5 and a trough
        // nothing.
        if (waveConstants.*i != 0)
            height += waveScales.*i * std::pow(0.5f * std::sin(along.*i * waveConstants.*i) + 0.5f, waveExponents.*i);
    }
    return height;
}

void OceanCamera::Describe(ClassRecord<OceanCamera>& c)
{
    c.Field("UseDepth", &OceanCamera::UseDepth);
    c.Method("Start", &OceanCamera::Start);
    // Wrapped so that it can be called without an argument; Update ignores the time it is given.
    c.Method("Update", [](OceanCamera& self) { self.Update(0); });
}

void OceanCamera::Start()
{
    // Looked up once. Without a camera, Update does nothing.
    cam = Object().Get<Camera>();
}

void OceanCamera::Update(float)
{
    // Repeated in each frame, so that depth stays off even if something else turns it on. With
    // UseDepth set, the camera's own setting is left alone, not switched on.
    if (!UseDepth && cam)
        cam->depthTexture = false;
}

}   // namespace world
