/*
 * Gives scripts access to the plain records in which a map keeps its lightmaps, render settings,
 * renderers, lights and on-demand objects. Each Describe binds string names to members, and the
 * logic that fills and applies the records lives in MapDynLoadSavingData. Only the render settings
 * have more than plain fields: their probe coefficients are offered one by one.
 */
#include "world/scene/map_records.h"

namespace world {

void TextureData::Describe(ClassRecord<TextureData>& c)
{
    c.Value().Constructor<>();
    c.Field("lightmapFar", &TextureData::lightmapFar);
    c.Field("lightmapNear", &TextureData::lightmapNear);
    c.Field("lightmapmask", &TextureData::lightmapmask);
}

void MyRenderSettings::Describe(ClassRecord<MyRenderSettings>& c)
{
    c.Value().Constructor<>();
    c.Field("ambientLight", &MyRenderSettings::ambientLight);
    c.Field("ambientGroundColor", &MyRenderSettings::ambientGroundColor);
    c.Field("ambientEquatorColor", &MyRenderSettings::ambientEquatorColor);
    c.Field("ambientSkyColor", &MyRenderSettings::ambientSkyColor);
    c.Field("fog", &MyRenderSettings::fog);
    c.Field("fogColor", &MyRenderSettings::fogColor);
    c.Field("fogMode", &MyRenderSettings::fogMode);
    c.Field("fogDensity", &MyRenderSettings::fogDensity);
    c.Field("fogStartDistance", &MyRenderSettings::fogStartDistance);
    c.Field("fogEndDistance", &MyRenderSettings::fogEndDistance);
    // Separate from the coefficients bound below: writing those changes this probe only once
    // UpdateSphericalHarmonicsL2Data has run.
    c.Field("ambientProbe", &MyRenderSettings::ambientProbe);
    c.Field("ambientIntensity", &MyRenderSettings::ambientIntensity);
    // Makes 27 properties, blue first: shb0 to shb8, then shg0 to shg8, then shr0 to shr8. "shg4"
    // is channels[1][4].
    for (int channel = 2; channel >= 0; --channel) {
        for (int k = 0; k < 9; ++k) {
            c.Property(
                std::string("sh") + "rgb"[channel] + std::to_string(k),
                [channel, k](MyRenderSettings& s) { return s.coefficients.channels[channel][k]; },
                [channel, k](MyRenderSettings& s, float value) { s.coefficients.channels[channel][k] = value; });
        }
    }
}

void RendererData::Describe(ClassRecord<RendererData>& c)
{
    c.Value().Constructor<>();
    c.Field("renderer", &RendererData::renderer);
    c.Field("objectName", &RendererData::objectName);
    // -1 stands for no lightmap.
    c.Field("lightmapIndex", &RendererData::lightmapIndex);
    c.Field("lightmapScaleOffset", &RendererData::lightmapScaleOffset);
    c.Field("vertexCount", &RendererData::vertexCount);
}

// Like RendererData but for terrains, which have no vertex count recorded.
void TerrainRendererData::Describe(ClassRecord<TerrainRendererData>& c)
{
    c.Value().Constructor<>();
    c.Field("renderer", &TerrainRendererData::renderer);
    c.Field("objectName", &TerrainRendererData::objectName);
    c.Field("lightmapIndex", &TerrainRendererData::lightmapIndex);
    c.Field("lightmapScaleOffset", &TerrainRendererData::lightmapScaleOffset);
}

void LightData::Describe(ClassRecord<LightData>& c)
{
    c.Value().Constructor<>();
    c.Field("lightObj", &LightData::lightObj);
    // The whole baking as it was when saved; the five fields after it repeat its parts, and they
    // are what gets restored.
    c.Field("lightOut", &LightData::lightOut);
    c.Field("light_index", &LightData::light_index);
    c.Field("mask_channel", &LightData::mask_channel);
    c.Field("bake_type", &LightData::bake_type);
    c.Field("light_mode", &LightData::light_mode);
    c.Field("is_baked", &LightData::is_baked);
}

void DynamicLoadData::Describe(ClassRecord<DynamicLoadData>& c)
{
    c.Value().Constructor<>();
    c.Field("guid", &DynamicLoadData::guid);
    c.Field("gridIndex", &DynamicLoadData::gridIndex);
    // SetRenderDatas sets this together with renderDatas.
    c.Field("isLightMap", &DynamicLoadData::isLightMap);
    c.Field("isInstance", &DynamicLoadData::isInstance);
    c.Field("objType", &DynamicLoadData::objType);
    c.Field("position", &DynamicLoadData::position);
    c.Field("rotation", &DynamicLoadData::rotation);
    c.Field("scale", &DynamicLoadData::scale);
    c.Field("path", &DynamicLoadData::path);
    // CaculateBoundSize writes centre and size from one mesh, so they should be changed as a pair;
    // objType may follow from the size.
    c.Field("boundCenter", &DynamicLoadData::boundCenter);
    c.Field("boundSize", &DynamicLoadData::boundSize);
    c.Field("renderDatas", &DynamicLoadData::renderDatas);
}

}   // namespace world
