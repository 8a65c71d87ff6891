#include "engine/render/render.h"

#include "engine/core/frame.h"
#include "engine/render/cameras/drawing.h"
#include "engine/render/output/window.h"
#include "engine/render/scene_settings.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"

namespace engine {

void SceneSettings::Describe(ClassRecord<SceneSettings>& c)
{
    SceneSettings& current = Current();
    c.StaticField("fog", &current.fog).StaticField("fogMode", &current.fogMode);
    c.StaticField("fogColor", &current.fogColor).StaticField("fogDensity", &current.fogDensity);
    c.StaticField("fogStart", &current.fogStart).StaticField("fogEnd", &current.fogEnd);
    c.StaticField("ambientMode", &current.ambientMode).StaticField("ambientLight", &current.ambientLight);
    c.StaticField("ambientSky", &current.ambientSky).StaticField("ambientEquator", &current.ambientEquator);
    c.StaticField("ambientGround", &current.ambientGround).StaticField("ambientIntensity", &current.ambientIntensity);
    c.StaticField("skyColor", &current.skyColor).StaticField("sky", &current.sky);
}

SceneSettings& SceneSettings::Current()
{
    static auto& settings = *new SceneSettings;
    return settings;
}

void DescribeRender(Registry& registry)
{
    registry.Class<Texture>().Class<Texture2D>().Class<RenderTexture>();
    registry.Class<SubMesh>().Class<Mesh>();
    registry.Class<Shader>().Class<MaterialValue>().Class<Material>();
    registry.Class<Renderer>().Class<MeshRenderer>().Class<Camera>().Class<Light>().Class<SceneSettings>();
    registry.Class<SkinnedMeshRenderer>();

    Frame::On(Phase::Messages, Window::TakeEvents);
    Frame::On(Phase::Draw, Drawing::Frame);
    Frame::On(Phase::End, Window::Present);
}

}   // namespace engine
