#pragma once

#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_settings.h"
#include "engine/terrain/terrain.h"

#include <memory>

// The records of which a map's saved data consist, see MapDynLoadSavingData. Those that are kept as std::shared_ptr are
// changed in place by scripts: `map.renderSettings.fog = 0`.
namespace world {

using namespace engine;

/// A list that a map may lack altogether; scripts then read nil.
template <class T>
using MapList = std::optional<std::vector<T>>;

/// Its elements; none when it is missing.
template <class T>
std::span<const T> Elements(const MapList<T>& list)
{
    return list ? std::span<const T>(*list) : std::span<const T>();
}

/// The kind of an entry of the dynamic-load list. The numbers are stored in maps.
enum class DYN_OBJ_TYPE
{
    NONE = 0,
    MAP_ANIM_ITEM = 1,   // never streamed
    NOT_DYN_LOAD = 2,    // a part of the map's template
    DIMIAN = 3,          // tagged "Dimian", of whatever size
    SMALL = 4,           // every side under 2 units
    NORNAL = 5,          // every side under 8 units
    BIG = 6
};

/// A slot of the lightmap set.
struct TextureData
{
    static void Describe(ClassRecord<TextureData>& c);

    AssetRef<Texture2D> lightmapFar;    // colour
    AssetRef<Texture2D> lightmapNear;   // direction
    AssetRef<Texture2D> lightmapmask;   // shadow mask
};

/// A map's ambient light and fog, as SceneSettings explains them.
struct MyRenderSettings
{
    static void Describe(ClassRecord<MyRenderSettings>& c);

    Color ambientLight{0, 0, 0, 0};
    Color ambientGroundColor{0, 0, 0, 0};
    Color ambientEquatorColor{0, 0, 0, 0};
    Color ambientSkyColor{0, 0, 0, 0};
    int fog = 0;   // on when above 0
    Color fogColor{0, 0, 0, 0};
    int fogMode = 0;   // a FogMode
    float fogDensity = 0;
    float fogStartDistance = 0;
    float fogEndDistance = 0;
    AmbientProbe ambientProbe;   // the coefficients as they were last applied
    float ambientIntensity = 0;
    AmbientProbe coefficients;   // for files and scripts `shr0` to `shr8`, `shg0` to `shg8`, `shb0` to `shb8`
};

/// A renderer with its place in the lightmaps.
struct RendererData
{
    static void Describe(ClassRecord<RendererData>& c);

    Handle<Renderer> renderer;
    std::string objectName;   // for messages
    int lightmapIndex = 0;    // -1: none
    Vector4 lightmapScaleOffset;
    int vertexCount = 0;
};

/// The same for a terrain.
struct TerrainRendererData
{
    static void Describe(ClassRecord<TerrainRendererData>& c);

    Handle<Terrain> renderer;
    std::string objectName;
    int lightmapIndex = 0;
    Vector4 lightmapScaleOffset;
};

/// A light with the values of its LightBaking.
struct LightData
{
    static void Describe(ClassRecord<LightData>& c);

    Handle<Light> lightObj;
    LightBaking lightOut;   // only kept
    int light_index = 0;
    int mask_channel = 0;
    int bake_type = 0;
    int light_mode = 0;
    bool is_baked = false;
};

/// An object of the map that scripts load when the player comes near.
struct DynamicLoadData
{
    static void Describe(ClassRecord<DynamicLoadData>& c);

    int guid = 0;
    int gridIndex = 0;         // the export tool's cell; the quadtree numbers the entries by itself
    bool isLightMap = false;   // one of its renderers has a lightmap
    bool isInstance = false;   // tagged "Instance"
    DYN_OBJ_TYPE objType = DYN_OBJ_TYPE::NONE;
    Vector3 position;
    Quaternion rotation;
    Vector3 scale;
    std::string path;      // of its template
    Vector3 boundCenter;   // in the world
    Vector3 boundSize;
    MapList<std::shared_ptr<RendererData>> renderDatas;
};

}   // namespace world
