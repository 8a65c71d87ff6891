/*
 * Moves a map's saved lighting into the running scene. Enabling the component writes sky,
 * reflection, fog and ambient light into the shared SceneSettings; scripts then call the loading
 * methods, which install the lightmap textures and give each recorded renderer its index and
 * placement. The index on a renderer points into the scene's lightmap list, so the two have to
 * come from the same bake. SetLightmaps is a separate way for scripts to replace that list, and
 * does not touch the component or its renderers.
 */
#include "world/scene/map_dyn_load_saving_data.h"

#include "engine/core/log.h"

namespace world {

namespace {

/// False when the entry or its renderer is missing.
bool PlaceInLightmap(const RendererData* entry, bool indexOnly = false)
{
    if (!entry || !entry->renderer)
        return false;
    // The index is written in both modes; with indexOnly the renderer keeps the scale and offset
    // it already has.
    entry->renderer->lightmap = entry->lightmapIndex;
    if (!indexOnly)
        entry->renderer->lightmapPlacement = entry->lightmapScaleOffset;
    return true;
}

void SetLightmaps(Arguments& in, Results&)
{
    lua_State* L = script::StateOf(in);
    if (!lua_istable(L, 1) && !lua_isnil(L, 1))
        throw script::CheckError("SetLightmaps: param 1 must be table");

    // Filled completely before the scene is touched, so an exception halfway through the table
    // leaves the old lightmaps in place.
    std::vector<LightmapSlot> slots;
    std::vector<int> skipped;   // logged afterwards: a handler of the log may change the table
    if (lua_istable(L, 1)) {
        // Extra arguments are cut off so that the table is at 1, and during the walk lua_next puts
        // the key at 2 and the value at 3, where Find looks.
        lua_settop(L, 1);
        lua_pushnil(L);
        // The pop removes the value but leaves the key, which lua_next needs for the next step.
        // The counter follows the order of the walk, not the key.
        for (int counter = 1; lua_next(L, 1); lua_pop(L, 1), ++counter) {
            const ObjectRef* object = in.Find(3);
            if (!object)
                throw std::invalid_argument("Lua traceback:");
            // An object of another type gets no slot, so later textures move up: with texture,
            // material, texture the third entry becomes lightmap 1. Only the colour is set;
            // direction and shadow mask stay at their defaults.
            if (Texture2D* texture = object->As<Texture2D>())
                slots.emplace_back().color = texture;
            else
                skipped.push_back(counter);
        }
    }
    // With nil the list is empty, which removes the scene's lightmaps.
    SceneSettings::Current().lightmaps = std::move(slots);
    for (int counter : skipped)
        Log::Message("SetLightmaps #" + std::to_string(counter) + " must be a Texture2D");
}

}   // namespace

// The strings are the names scripts use, so renaming a member here leaves scripts working only if
// its string stays the same.
void MapDynLoadSavingData::Describe(ClassRecord<MapDynLoadSavingData>& c)
{
    using Map = MapDynLoadSavingData;
    c.Field("lightmapsMode", &Map::lightmapsMode);
    c.Field("isDebugMap", &Map::isDebugMap);
    c.Field("mapWidth", &Map::mapWidth);
    c.Field("gridWidth", &Map::gridWidth);
    c.Field("nodeWidth", &Map::nodeWidth);
    c.Field("minMapPos", &Map::minMapPos);
    c.Field("maxMapPos", &Map::maxMapPos);
    c.Field("overrideTextureDatas", &Map::overrideTextureDatas);
    c.Field("threshold", &Map::threshold);
    c.Field("intensity", &Map::intensity);
    c.Field("blurSize", &Map::blurSize);
    c.Field("blurIterations", &Map::blurIterations);
    c.Field("MasterHue", &Map::MasterHue);
    c.Field("MasterSaturation", &Map::MasterSaturation);
    c.Field("MasterValue", &Map::MasterValue);
    c.Field("Shadows", &Map::Shadows);
    c.Field("Midtones", &Map::Midtones);
    c.Field("Highlights", &Map::Highlights);
    c.Field("Amount", &Map::Amount);
    c.Field("ThresholdMax", &Map::ThresholdMax);
    c.Field("SoftKneeMax", &Map::SoftKneeMax);
    c.Field("RadiusMax", &Map::RadiusMax);
    c.Field("IntensityMax", &Map::IntensityMax);
    c.Field("HighQualityMax", &Map::HighQualityMax);
    c.Field("AntiFlickerMax", &Map::AntiFlickerMax);
    c.Field("dirtTextureMax", &Map::dirtTextureMax);
    c.Field("dirtIntensityMax", &Map::dirtIntensityMax);
    c.Field("Color", &Map::Color);
    c.Field("Center", &Map::Center);
    c.Field("Sharpness", &Map::Sharpness);
    c.Field("Darkness", &Map::Darkness);
    c.Field("visualizeFocus", &Map::visualizeFocus);
    c.Field("focalLength", &Map::focalLength);
    c.Field("focalSize", &Map::focalSize);
    c.Field("aperture", &Map::aperture);
    c.Field("focalTransform", &Map::focalTransform);
    c.Field("maxBlurSize", &Map::maxBlurSize);
    c.Field("highResolution", &Map::highResolution);
    c.Field("SkyBoxCubeMap", &Map::SkyBoxCubeMap);
    c.Field("reflectionsCubeMap", &Map::reflectionsCubeMap);
    c.Field("refMode", &Map::refMode);
    c.Field("ambient_mode", &Map::ambient_mode);
    c.Field("LowLevelWaterMaterial", &Map::LowLevelWaterMaterial);
    c.Field("HeighLevelWaterMaterial", &Map::HeighLevelWaterMaterial);
    c.Field("LayerBuilding", &Map::LayerBuilding);
    c.Field("LayerSmallBuilding", &Map::LayerSmallBuilding);
    c.Field("LayerFX", &Map::LayerFX);
    c.Field("LayerSky", &Map::LayerSky);
    c.Field("LayerGrass", &Map::LayerGrass);
    c.Field("LayerWater", &Map::LayerWater);
    c.Field("HasOcean", &Map::HasOcean);
    c.Field("HasCullingArea", &Map::HasCullingArea);
    c.Field("textureluts", &Map::textureluts);
    c.Field("texturelutScal", &Map::texturelutScal);
    c.Field("textureCubeMap", &Map::textureCubeMap);
    c.Field("textureDatas", &Map::textureDatas);
    c.Field("renderSettings", &Map::renderSettings);
    c.Field("renderSettingsLow", &Map::renderSettingsLow);
    c.Field("notDynLoadDatas", &Map::notDynLoadDatas);
    c.Field("notTerrainDynLoadDatas", &Map::notTerrainDynLoadDatas);
    c.Field("mLightList", &Map::mLightList);
    c.Field("dynamicLoadDatas", &Map::dynamicLoadDatas);

    // Both are computed on reading and have no setter; scripts change the result by assigning
    // overrideTextureDatas or textureDatas.
    c.Property("HasOverrideTextureDatas", &Map::HasOverrideTextureDatas);
    c.Property("EffectiveTextureDatas", &Map::EffectiveTextureDatas);
    c.Method("UpdateSphericalHarmonicsL2Data", &Map::UpdateSphericalHarmonicsL2Data);
    c.Method("SaveSphericalHarmonicsL2Data", &Map::SaveSphericalHarmonicsL2Data);
    c.Method("LoadData", &Map::LoadData);
    c.Method("LoadLightmapIndex", &Map::LoadLightmapIndex);
    c.Method("ReplaceData", &Map::ReplaceData);
    c.Method("LoadLightMapMesh", &Map::LoadLightMapMesh);
    c.Method("UpdateLightMapConfig", &Map::UpdateLightMapConfig);
    c.Method("LoadLightMapSetting", &Map::LoadLightMapSetting);
    c.Method("SaveMapDynData", &Map::SaveMapDynData);
    c.Method("ExportSceneToPrefab", &Map::ExportSceneToPrefab);
    c.Static("CopySceneToPrefab", &Map::CopySceneToPrefab);
    c.Static("CaculateBoundSize", &Map::CaculateBoundSize);
    c.Static("SetRenderDatas", &Map::SetRenderDatas);
}

void MapDynLoadSavingData::Enabled()
{
    SceneSettings& scene = SceneSettings::Current();
    // These four are fields of the component itself, so they apply even to a map without
    // renderSettings; everything after the check needs the record.
    scene.reflectionMode = refMode;
    scene.ambientMode = ambient_mode;
    scene.sky = SkyBoxCubeMap;
    scene.customReflection = reflectionsCubeMap;
    if (!renderSettings)
        return;
    ApplyFog();
    scene.ambientLight = renderSettings->ambientLight;
    scene.ambientGround = renderSettings->ambientGroundColor;
    scene.ambientEquator = renderSettings->ambientEquatorColor;
    scene.ambientSky = renderSettings->ambientSkyColor;
    // Goes through the record's coefficients, since those, not its ambientProbe, are the saved
    // form of the probe.
    UpdateSphericalHarmonicsL2Data();
    scene.ambientIntensity = renderSettings->ambientIntensity;
}

void MapDynLoadSavingData::Start()
{
    if (isDebugMap)
        LoadLightMapSetting();
    // Enabled has written the reflection mode and fog already; writing them again here overrides
    // what changed them in between. Ambient light and sky are not repeated.
    SceneSettings::Current().reflectionMode = refMode;
    if (renderSettings)
        ApplyFog();
}

// Reads renderSettings without a check, so callers must have made sure that it is there.
void MapDynLoadSavingData::ApplyFog() const
{
    SceneSettings& scene = SceneSettings::Current();
    // The record keeps fog as a number, and the scene wants a bool: 1 turns it on, 0 or less turns
    // it off.
    scene.fog = renderSettings->fog > 0;
    scene.fogColor = renderSettings->fogColor;
    scene.fogDensity = renderSettings->fogDensity;
    scene.fogMode = static_cast<FogMode>(renderSettings->fogMode);
    scene.fogStart = renderSettings->fogStartDistance;
    scene.fogEnd = renderSettings->fogEndDistance;
}

void MapDynLoadSavingData::UpdateSphericalHarmonicsL2Data()
{
    if (!renderSettings)
        return;
    // The record's own ambientProbe is overwritten too, so a value that a script put there is lost
    // unless it is also in the coefficients.
    renderSettings->ambientProbe = renderSettings->coefficients;
    SceneSettings::Current().ambientProbe = renderSettings->ambientProbe;
}

void MapDynLoadSavingData::SaveSphericalHarmonicsL2Data()
{
    if (renderSettings)
        renderSettings->coefficients = SceneSettings::Current().ambientProbe;
}

void MapDynLoadSavingData::LoadData()
{
    const auto entries = notDynLoadDatas;   // a handler of the log may replace the list
    for (const auto& entry : Elements(entries)) {
        // An empty entry is passed over in silence, because it has no object name to report; only
        // an entry whose renderer is gone is logged.
        if (!PlaceInLightmap(entry.get()) && entry)
            Log::Warning("rendererData is null,it's gameObject is:" + entry->objectName);
    }
    PlaceTerrainsInLightmap();
}

void MapDynLoadSavingData::LoadLightMapMesh()
{
    // Walks the member itself, without the copy LoadData makes, because nothing in this loop logs.
    for (const auto& entry : Elements(notDynLoadDatas))
        PlaceInLightmap(entry.get());
    PlaceTerrainsInLightmap();
}

// Terrains have records of a type of their own, so PlaceInLightmap can't take them. Index and
// placement are both written, whichever method calls this.
void MapDynLoadSavingData::PlaceTerrainsInLightmap() const
{
    for (const auto& entry : Elements(notTerrainDynLoadDatas)) {
        if (!entry || !entry->renderer)
            continue;
        entry->renderer->lightmap = entry->lightmapIndex;
        entry->renderer->lightmapPlacement = entry->lightmapScaleOffset;
    }
}

// Two levels: each on-demand object has its own list of renderer records, and either the object or
// its list may be missing.
void MapDynLoadSavingData::LoadLightMapSetting()
{
    for (const auto& object : Elements(dynamicLoadDatas)) {
        if (!object)
            continue;
        for (const auto& entry : Elements(object->renderDatas))
            PlaceInLightmap(entry.get());
    }
}

void MapDynLoadSavingData::ReplaceData(bool indexOnly)
{
    // Replaces the whole list before the indices are assigned. Terrains are left as they are,
    // unlike in UpdateLightMapConfig.
    InstallLightmaps(textureDatas);
    for (const auto& entry : Elements(notDynLoadDatas))
        PlaceInLightmap(entry.get(), indexOnly);
}

void MapDynLoadSavingData::UpdateLightMapConfig()
{
    // Takes the override when it has at least one element, else textureDatas. With two base slots
    // and an override of three, the scene gets three.
    InstallLightmaps(EffectiveTextureDatas());
    LoadLightMapMesh();
    RestoreLights();
}

void MapDynLoadSavingData::InstallLightmaps(const MapList<TextureData>& slots) const
{
    SceneSettings& scene = SceneSettings::Current();
    scene.lightmapMode = lightmapsMode;
    // Cleared first, so slots of the previous map don't stay in front and shift the indices; an
    // empty or missing list leaves the scene without lightmaps.
    scene.lightmaps.clear();
    // The order of the braces matters: far is the colour, near the direction, and the mask the
    // shadow mask.
    for (const TextureData& slot : Elements(slots))
        scene.lightmaps.push_back({slot.lightmapFar, slot.lightmapNear, slot.lightmapmask});
}

void MapDynLoadSavingData::RestoreLights() const
{
    for (const LightData& data : mLightList) {
        // Built from the single fields, not from lightOut, so a change to lightOut alone has no
        // effect on the light. Lights that are gone are skipped.
        if (data.lightObj)
            data.lightObj->baking = {data.light_index, data.mask_channel, data.bake_type, data.light_mode,
                                     data.is_baked};
    }
}

void DescribeMapData(script::ScriptRegistry& r)
{
    // The records are registered along with the component because its fields hand them to scripts.
    r.Class<TextureData>().Class<MyRenderSettings>().Class<RendererData>().Class<TerrainRendererData>();
    r.Class<LightData>().Class<DynamicLoadData>().Class<MapDynLoadSavingData>();
    r.Table("GameUtil").Function("SetLightmaps", SetLightmaps);
}

}   // namespace world
