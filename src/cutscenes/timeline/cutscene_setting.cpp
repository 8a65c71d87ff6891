#include "cutscenes/timeline/cutscene_setting.h"

#include "engine/maths/random.h"

namespace cutscenes {

void PlayCGMusic::Describe(ClassRecord<PlayCGMusic>& c)
{
    c.Field("m_musicList", &PlayCGMusic::m_musicList);
}

void PlayCGMusic::Start()
{
    if (m_musicList.empty())
        return;
    const int index = GlobalRandom().Int(0, static_cast<int>(m_musicList.size()));
    if (AudioSource* source = m_musicList[static_cast<std::size_t>(index)].Get())
        source->Play();
}

void SkyRenderSettings::Describe(ClassRecord<SkyRenderSettings>& c)
{
    c.Name("SkyRenderSettings", "CGPlayerSkybox.SkyRenderSettings").Value();
    c.Field("ambientLight", &SkyRenderSettings::ambientLight);
    c.Field("ambientGroundColor", &SkyRenderSettings::ambientGroundColor);
    c.Field("ambientEquatorColor", &SkyRenderSettings::ambientEquatorColor);
    c.Field("ambientSkyColor", &SkyRenderSettings::ambientSkyColor);
    c.Field("fog", &SkyRenderSettings::fog);
    c.Field("fogColor", &SkyRenderSettings::fogColor);
    c.Field("fogMode", &SkyRenderSettings::fogMode);
    c.Field("fogDensity", &SkyRenderSettings::fogDensity);
    c.Field("fogStartDistance", &SkyRenderSettings::fogStartDistance);
    c.Field("fogEndDistance", &SkyRenderSettings::fogEndDistance);
}

void CGPlayerSkybox::Describe(ClassRecord<CGPlayerSkybox>& c)
{
    c.Field("renderSettings", &CGPlayerSkybox::renderSettings);
    c.Field("SkyBoxCubeMap", &CGPlayerSkybox::SkyBoxCubeMap);
    c.Field("reflectionsCubeMap", &CGPlayerSkybox::reflectionsCubeMap);
    c.Field("ambient_mode", &CGPlayerSkybox::ambient_mode);
    c.Method("SaveMapDynData", &CGPlayerSkybox::SaveMapDynData);
    c.Method("CopySceneToPrefab", &CGPlayerSkybox::CopySceneToPrefab);
    c.Method("ExportPlayerCGToPrefab", &CGPlayerSkybox::ExportPlayerCGToPrefab);
}

void CGPlayerSkybox::Start()
{
    if (!renderSettings)
        return;
    const SkyRenderSettings& own = *renderSettings;
    SceneSettings& scene = SceneSettings::Current();
    scene.ambientLight = own.ambientLight;
    scene.ambientGround = own.ambientGroundColor;
    scene.ambientEquator = own.ambientEquatorColor;
    scene.ambientSky = own.ambientSkyColor;
    scene.fog = own.fog > 0;
    scene.fogColor = own.fogColor;
    scene.fogMode = own.fogMode;
    scene.fogDensity = own.fogDensity;
    scene.fogStart = own.fogStartDistance;
    scene.fogEnd = own.fogEndDistance;
    scene.sky = SkyBoxCubeMap;
    scene.reflectionMode = ReflectionMode::Custom;
    scene.customReflection = reflectionsCubeMap;
    scene.ambientMode = ambient_mode;
}

void CGPlayerSkybox::SaveMapDynData(GameObject*)
{
    SkyRenderSettings& own = renderSettings.emplace();
    const SceneSettings& scene = SceneSettings::Current();
    own.ambientLight = scene.ambientLight;
    own.ambientGroundColor = scene.ambientGround;
    own.ambientEquatorColor = scene.ambientEquator;
    own.ambientSkyColor = scene.ambientSky;
    own.fog = scene.fog ? 1 : 0;
    own.fogColor = scene.fogColor;
    own.fogMode = scene.fogMode;
    own.fogDensity = scene.fogDensity;
    own.fogStartDistance = scene.fogStart;
    own.fogEndDistance = scene.fogEnd;
    SkyBoxCubeMap = scene.sky;
    reflectionsCubeMap = scene.customReflection;
    ambient_mode = scene.ambientMode;
}

}   // namespace cutscenes
