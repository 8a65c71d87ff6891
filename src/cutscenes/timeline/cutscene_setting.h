#pragma once

#include "engine/audio/audio_source.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/scene_settings.h"

// What a cutscene's object brings along: music and light.
namespace cutscenes {

using namespace engine;

/// Plays one of its sources, chosen at random, at its start.
class PlayCGMusic final : public Component
{
public:
    static void Describe(ClassRecord<PlayCGMusic>& c);

    std::vector<Handle<AudioSource>> m_musicList;

private:
    void Start() override;
};

/// Of CGPlayerSkybox; see SceneSettings. Nested there, clang would take it for a class that can't be made: its default
/// values aren't known yet where the std::optional of it is declared.
struct SkyRenderSettings
{
    static void Describe(ClassRecord<SkyRenderSettings>& c);

    Color ambientLight, ambientGroundColor, ambientEquatorColor, ambientSkyColor;
    int fog = 0;   // on above 0
    Color fogColor;
    FogMode fogMode = FogMode::ExponentialSquared;
    float fogDensity = 0;
    float fogStartDistance = 0;
    float fogEndDistance = 0;
};

/// At its start, gives the scene its ambient light, fog, sky and reflection. Nothing takes them back.
class CGPlayerSkybox final : public Component
{
public:
    static void Describe(ClassRecord<CGPlayerSkybox>& c);

    /// Takes over the scene's present values.
    void SaveMapDynData(GameObject* sceneObj);
    /// Returns a copy beside the object.
    GameObject& CopySceneToPrefab(GameObject& sceneObj) { return Instantiate(sceneObj, sceneObj.Parent()); }
    void ExportPlayerCGToPrefab(GameObject& sceneObj) { CopySceneToPrefab(sceneObj); }

    std::optional<SkyRenderSettings> renderSettings;   // without it the scene stays as it is
    AssetRef<Material> SkyBoxCubeMap;
    AssetRef<Cubemap> reflectionsCubeMap;
    AmbientMode ambient_mode = AmbientMode::Probe;

private:
    void Start() override;
};

}   // namespace cutscenes
