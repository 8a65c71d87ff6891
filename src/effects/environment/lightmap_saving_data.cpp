/*
 * Records a scene's lightmap textures and the lightmap index and placement of its renderers, and
 * puts them back later. SaveData reads them from the scene settings and from the renderers below
 * an object. Append adds a saved set behind the lightmaps that the scene has already and points
 * the renderers to it, while ReplaceData empties the scene's list first.
 */
#include "effects/environment/lightmap_saving_data.h"

#include "engine/core/log.h"
#include "engine/render/scene_settings.h"

namespace effects {

void LightmapSavingData::TextureData::Describe(ClassRecord<TextureData>& c)
{
    c.Name("LightmapTextureData").Value().Constructor<>();
    c.Field("lightmapFar", &TextureData::lightmapFar);
    c.Field("lightmapNear", &TextureData::lightmapNear);
    c.Field("lightmapmask", &TextureData::lightmapmask);
}

void LightmapSavingData::RendererData::Describe(ClassRecord<RendererData>& c)
{
    c.Name("LightmapRendererData").Value().Constructor<>();
    c.Field("renderer", &RendererData::renderer);
    c.Field("lightmapIndex", &RendererData::lightmapIndex);
    c.Field("lightmapScaleOffset", &RendererData::lightmapScaleOffset);
}

void LightmapSavingData::DynamicLoadData::Describe(ClassRecord<DynamicLoadData>& c)
{
    c.Name("LightmapDynamicLoadData").Value().Constructor<>();
    c.Field("guid", &DynamicLoadData::guid);
    c.Field("gridIndex", &DynamicLoadData::gridIndex);
    c.Field("position", &DynamicLoadData::position);
    c.Field("rotation", &DynamicLoadData::rotation);
    c.Field("path", &DynamicLoadData::path);
    c.Field("isLightMap", &DynamicLoadData::isLightMap);
}

void LightmapSavingData::Describe(ClassRecord<LightmapSavingData>& c)
{
    using Self = LightmapSavingData;
    c.Field("lightmapsMode", &Self::lightmapsMode);
    c.Field("overrideTextureDatas", &Self::overrideTextureDatas);
    c.Field("textureDatas", &Self::textureDatas);
    c.Field("rendererDatas", &Self::rendererDatas);
    c.Field("dynamicLoadDatas", &Self::dynamicLoadDatas);
    c.Property("HasOverrideTextureDatas", &Self::HasOverrideTextureDatas);
    c.Property("EffectiveTextureDatas", &Self::EffectiveTextureDatas);
    c.Method("LoadData", &Self::LoadData);
    c.Method("LoadLightmapIndex", &Self::LoadLightmapIndex);
    c.Method("ReplaceData", &Self::ReplaceData);
    c.Method("SaveData", &Self::SaveData);
}

void LightmapSavingData::ReplaceData(bool indexOnly)
{
    // With an empty list Append counts from 0, so the saved indices hold unchanged.
    SceneSettings::Current().lightmaps.clear();
    Append(textureDatas, indexOnly);
}

void LightmapSavingData::Append(const std::vector<TextureData>& textures, bool indexOnly) const
{
    SceneSettings& scene = SceneSettings::Current();
    // Must be read before the new slots go in: with 3 lightmaps present, the saved index 1 becomes
    // 4.
    const int first = static_cast<int>(scene.lightmaps.size());
    // The scene has one mode, so the set that is appended last decides it.
    scene.lightmapMode = lightmapsMode;
    for (const TextureData& data : textures)
        scene.lightmaps.push_back({data.lightmapFar, data.lightmapNear, data.lightmapmask});
    for (const auto& [renderer, index, scaleOffset] : rendererDatas) {
        if (!renderer)
            continue;
        // A negative index stands for no lightmap and becomes -1. The limit is checked by
        // subtraction, since first + index could overflow; an index too large also gives -1.
        renderer->lightmap = index < 0 || index > std::numeric_limits<int>::max() - first ? -1 : first + index;
        if (!indexOnly)
            renderer->lightmapPlacement = scaleOffset;
    }
}

void LightmapSavingData::SaveData(GameObject& sceneObj, bool bSaveLightmapTextures)
{
    lightmapsMode = SceneSettings::Current().lightmapMode;
    rendererDatas.clear();
    for (Renderer* renderer : sceneObj.GetAllInChildren<Renderer>(true)) {
        if (!renderer->IsStaticBatch())
            rendererDatas.push_back({renderer, renderer->lightmap, renderer->lightmapPlacement});
    }
    // Without the flag, the textures of an earlier save stay beside the new renderer data.
    if (bSaveLightmapTextures)
        SaveTextures();
}

void LightmapSavingData::SaveTextures()
{
    textureDatas.clear();
    // The list is cleared before this test, so a set with override textures keeps none of its own.
    if (HasOverrideTextureDatas())
        return;
    for (const LightmapSlot& slot : std::vector(SceneSettings::Current().lightmaps)) {   // a copy: the log calls out
        textureDatas.push_back({slot.color, slot.direction, slot.shadowMask});
        Log::Warning("lightmap.shadowMask =" + (slot.shadowMask ? slot.shadowMask->Name() : ""));
    }
}

}   // namespace effects
