#pragma once

#include "engine/core/scene/game_object.h"
#include "script/script_registry.h"
#include "world/scene/map_records.h"

namespace world {

/// On the root of a map's template: its lightmaps, its light, fog and sky, and the objects that are loaded on demand.
///
/// When it is enabled it puts its render settings into SceneSettings, where they stay until others replace them. The
/// lightmaps are applied when a script asks for it. Missing settings, lists, renderers and lights are skipped.
class MapDynLoadSavingData final : public Component
{
public:
    static void Describe(ClassRecord<MapDynLoadSavingData>& c);

    bool HasOverrideTextureDatas() const { return !Elements(overrideTextureDatas).empty(); }
    const MapList<TextureData>& EffectiveTextureDatas() const
    {
        return HasOverrideTextureDatas() ? overrideTextureDatas : textureDatas;
    }

    /// Makes the coefficients of `renderSettings` the scene's ambient probe.
    void UpdateSphericalHarmonicsL2Data();
    /// The other way round.
    void SaveSphericalHarmonicsL2Data();

    /// Gives the template's renderers their places in the lightmaps, and warns of missing ones.
    void LoadData();
    void LoadLightmapIndex() { LoadData(); }
    /// The same without warnings.
    void LoadLightMapMesh();
    /// The same for the renderers of the dynamic-load list.
    void LoadLightMapSetting();
    /// Makes `textureDatas`, never the override, the scene's lightmaps and places the template's renderers in them.
    void ReplaceData(bool indexOnly);
    /// Makes EffectiveTextureDatas the scene's lightmaps, places the template's renderers and restores its lights.
    void UpdateLightMapConfig();
    void OnDisEnabled() {}

    // For the export tool; map_export.cpp.

    /// Records the scene's settings and what stands below `sceneObj`. Empties the dynamic-load list.
    void SaveMapDynData(GameObject& sceneObj, bool bSaveLightmapTextures, bool low);
    /// Leaves a copy of the map in the scene, without the objects that are loaded on demand. Writing it to its
    /// ExportTargets is an editor's job.
    void ExportSceneToPrefab(GameObject& sceneObj, bool low);
    static std::array<std::string, 2> ExportTargets(std::string name, bool low);
    /// A copy of the same name under the same parent.
    static GameObject& CopySceneToPrefab(GameObject& sceneObj);
    /// Sets an entry's bounds by the largest mesh of its template, and its kind by their size.
    static void CaculateBoundSize(GameObject& prefabRoot, DynamicLoadData& data);
    /// Records the places in the lightmaps of an entry's renderers.
    static void SetRenderDatas(GameObject& prefabRoot, DynamicLoadData& data);

    // The extent, in world units. Its x and z bound the streaming quadtree.
    Vector3 minMapPos{-1000, -1000, -1000};
    Vector3 maxMapPos{1000, 1000, 1000};
    // The export tool's sides of the map, a cell and a node.
    float mapWidth = 512;
    float gridWidth = 32;
    float nodeWidth = 8;

    // Light, fog and sky.
    std::shared_ptr<MyRenderSettings> renderSettings;
    AssetRef<Material> SkyBoxCubeMap;
    AssetRef<Cubemap> reflectionsCubeMap;
    ReflectionMode refMode = ReflectionMode::Custom;
    AmbientMode ambient_mode = AmbientMode::Probe;

    // Lightmaps, and who is lit by them.
    int lightmapsMode = 0;
    MapList<TextureData> textureDatas;
    MapList<TextureData> overrideTextureDatas;   // an empty one counts as none
    MapList<std::shared_ptr<RendererData>> notDynLoadDatas;
    MapList<std::shared_ptr<TerrainRendererData>> notTerrainDynLoadDatas;
    std::vector<LightData> mLightList;

    MapList<std::shared_ptr<DynamicLoadData>> dynamicLoadDatas;
    bool isDebugMap = false;   // LoadLightMapSetting runs at the start

    // All that follows is read by scripts only, which give it its units.
    std::shared_ptr<MyRenderSettings> renderSettingsLow;
    bool HasOcean = false;
    bool HasCullingArea = false;
    AssetRef<Material> LowLevelWaterMaterial;
    AssetRef<Material> HeighLevelWaterMaterial;
    MapList<AssetRef<Cubemap>> textureCubeMap;

    // By layer.
    float LayerBuilding = 3000;
    float LayerSmallBuilding = 3000;
    float LayerFX = 300;
    float LayerSky = 3000;
    float LayerGrass = 3000;
    float LayerWater = 3000;

    // Bloom; "Max" is the high setting.
    float threshold = 1.5f;
    float intensity = 0.75f;
    float blurSize = 1;
    int blurIterations = 1;
    float ThresholdMax = 0;
    float SoftKneeMax = 0;
    float RadiusMax = 0;
    float IntensityMax = 0;
    bool HighQualityMax = false;
    bool AntiFlickerMax = false;
    AssetRef<Texture> dirtTextureMax;
    float dirtIntensityMax = 0;

    // Colour adjustment, balance and lookup.
    float MasterHue = 0;
    float MasterSaturation = 0;
    float MasterValue = 0;
    engine::Color Shadows{1, 1, 1, 0.5f};
    engine::Color Midtones{1, 1, 1, 0.5f};
    engine::Color Highlights{1, 1, 1, 0.5f};
    float Amount = 0;
    MapList<AssetRef<Texture>> textureluts;
    MapList<float> texturelutScal;

    // The darkening of the screen's edges.
    engine::Color Color{0, 0, 0, 1};
    Vector2 Center{0.5f, 0.5f};
    float Sharpness = 10;
    float Darkness = 0;

    // Depth of field.
    bool visualizeFocus = false;
    float focalLength = 10;
    float focalSize = 0.05f;
    float aperture = 0.5f;
    Handle<engine::Transform> focalTransform;
    float maxBlurSize = 2;
    bool highResolution = false;

private:
    void Enabled() override;
    void Start() override;

    void ApplyFog() const;
    void InstallLightmaps(const MapList<TextureData>& slots) const;
    void RestoreLights() const;
    void PlaceTerrainsInLightmap() const;

    void SaveLightmapTextures();
    void SaveRenderSettings();
    void SaveExtent(GameObject& sceneObj);
    void SaveRenderers(GameObject& sceneObj);
    void SaveTerrains(GameObject& sceneObj);
    void SaveLights(GameObject& sceneObj);
};

/// The component, its records, and "SetLightmaps" of `GameUtil`.
void DescribeMapData(script::ScriptRegistry& r);

}   // namespace world
