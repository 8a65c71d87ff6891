// What the export tool asks of MapDynLoadSavingData.

#include "engine/core/log.h"
#include "engine/core/scene/layers.h"
#include "engine/core/scene/subtree.h"
#include "engine/particles/particle_system.h"
#include "resources/export_data.h"
#include "world/render/culling_area_auto.h"
#include "world/scene/map_dyn_load_saving_data.h"

namespace world {

namespace {

// Decides by tag alone which renderers and terrains the map's own records cover. SaveRenderers and
// SaveTerrains both ask it, so a new tag added here reaches both.
bool StaysInTemplate(const GameObject& object)
{
    return object.Tag() == "NotDynLoad" || object.Tag() == "TriggerObj";
}

const Mesh* MeshBeside(const Renderer& renderer)
{
    // Looks on the renderer's own object, not on its children. A renderer of another kind gets
    // null unless a MeshRenderer sits beside it.
    const MeshRenderer* holder = renderer.Object().Get<MeshRenderer>();
    return holder ? holder->SharedMesh() : nullptr;
}

std::shared_ptr<RendererData> RecordOf(Renderer& renderer)
{
    const Mesh* mesh = MeshBeside(renderer);
    // An index of -1 means no lightmap; such a renderer is recorded with scale 1 and offset 0
    // instead of whatever placement it holds. Without a mesh the vertex count is 0.
    return std::make_shared<RendererData>(RendererData{
        .renderer = &renderer,
        .objectName = renderer.Object().Name(),
        .lightmapIndex = renderer.lightmap,
        .lightmapScaleOffset = renderer.lightmap == -1 ? Vector4{1, 1, 0, 0} : renderer.lightmapPlacement,
        .vertexCount = mesh ? static_cast<int>(mesh->Vertices().size()) : 0,
    });
}

// Goes by the longest side, with each limit belonging to the larger kind: (1, 5, 0.5) is NORNAL by
// its 5, exactly 2 is NORNAL too, and exactly 8 is BIG.
DYN_OBJ_TYPE KindOfSize(const Vector3& size)
{
    const float longest = std::max({size.x, size.y, size.z});
    return longest < 2 ? DYN_OBJ_TYPE::SMALL : longest < 8 ? DYN_OBJ_TYPE::NORNAL : DYN_OBJ_TYPE::BIG;
}

}   // namespace

void MapDynLoadSavingData::SaveMapDynData(GameObject& sceneObj, bool bSaveLightmapTextures, bool /*low*/)
{
    Log::Message("==============================================================>>000");
    if (IsDestroyed() || sceneObj.IsDestroyed())
        return;
    lightmapsMode = SceneSettings::Current().lightmapMode;
    // When this is off, the texture list from an earlier save stays, while the renderer places
    // below are recorded anew.
    if (bSaveLightmapTextures)
        SaveLightmapTextures();
    SaveRenderSettings();
    SaveExtent(sceneObj);
    // Can only switch the flag on: a value that was already true survives a scene without such an
    // area.
    HasCullingArea |= sceneObj.GetInChildren<CullingArea_Auto>() != nullptr;
    SaveTerrains(sceneObj);
    SaveLights(sceneObj);
    // Only the export tool's own build keeps the entries and their cells.
    dynamicLoadDatas.emplace();
    SaveRenderers(sceneObj);
}

void MapDynLoadSavingData::SaveLightmapTextures()
{
    // With an override present the base list is left missing, as EffectiveTextureDatas would not
    // choose it. Otherwise the slots are copied in scene order, which keeps the renderers' indices
    // valid.
    textureDatas.reset();
    if (HasOverrideTextureDatas())
        return;
    textureDatas.emplace();
    for (const LightmapSlot& slot : SceneSettings::Current().lightmaps)
        textureDatas->push_back({slot.color, slot.direction, slot.shadowMask});
}

void MapDynLoadSavingData::SaveRenderSettings()
{
    const SceneSettings& scene = SceneSettings::Current();
    // An existing record is updated in place, so others that share the pointer see the new values.
    // It has to exist before SaveSphericalHarmonicsL2Data, which does nothing without one.
    if (!renderSettings)
        renderSettings = std::make_shared<MyRenderSettings>();
    MyRenderSettings& saved = *renderSettings;
    saved.ambientLight = scene.ambientLight;
    saved.ambientGroundColor = scene.ambientGround;
    saved.ambientEquatorColor = scene.ambientEquator;
    saved.ambientSkyColor = scene.ambientSky;
    SaveSphericalHarmonicsL2Data();
    saved.ambientIntensity = scene.ambientIntensity;
    // The counterpart of ApplyFog, which reads anything above 0 as on.
    saved.fog = scene.fog ? 1 : 0;
    saved.fogColor = scene.fogColor;
    saved.fogDensity = scene.fogDensity;
    saved.fogMode = static_cast<int>(scene.fogMode);
    saved.fogStartDistance = scene.fogStart;
    saved.fogEndDistance = scene.fogEnd;
    ambient_mode = scene.ambientMode;
    SkyBoxCubeMap = scene.sky;
    reflectionsCubeMap = scene.customReflection;
    refMode = scene.reflectionMode;
}

void MapDynLoadSavingData::SaveExtent(GameObject& sceneObj)
{
    // Starts inside out, so that the first position replaces both ends: x values of 10 and -4 end
    // as -4 and 10. With no renderer the two stay at 100000 and -100000.
    minMapPos = Vector3::One() * 100000;
    maxMapPos = -minMapPos;
    for (const Renderer* renderer : sceneObj.GetAllInChildren<Renderer>(true)) {
        // Takes the object's position, not the extent of its mesh, so a large object at the edge
        // can reach beyond the result.
        const Vector3 position = renderer->Object().Position();
        for (auto axis : {&Vector3::x, &Vector3::y, &Vector3::z}) {
            minMapPos.*axis = std::min(minMapPos.*axis, position.*axis);
            maxMapPos.*axis = std::max(maxMapPos.*axis, position.*axis);
        }
    }
}

void MapDynLoadSavingData::SaveRenderers(GameObject& sceneObj)
{
    std::vector<std::shared_ptr<RendererData>> records;
    for (const Handle<Renderer>& renderer : HandlesBelow<Renderer>(sceneObj, false)) {
        // Logging below may run a handler that destroys objects, so each handle is tested again
        // when its turn comes.
        if (!renderer)
            continue;
        const GameObject& object = renderer->Object();
        if (!StaysInTemplate(object))
            continue;
        // Stands before the lightmap checks so that water without a lightmap still counts as
        // ocean. Like HasCullingArea, the flag is never switched off here.
        HasOcean |= object.Layer() == Layers::Water;
        if (renderer->IsStaticBatch() || renderer->lightmap == -1)
            continue;
        // A renderer without a mesh is reported and left out, but the save goes on.
        if (MeshBeside(*renderer))
            records.push_back(RecordOf(*renderer));
        else
            Log::Error("SaveMapDynData: the mesh of " + object.Name() + " is missing");
    }
    // The old list stays in place until the walk is over, so a handler of the log never meets a
    // half-filled one.
    notDynLoadDatas = std::move(records);
}

void MapDynLoadSavingData::SaveTerrains(GameObject& sceneObj)
{
    // An empty list rather than a missing one when no terrain qualifies.
    notTerrainDynLoadDatas.emplace();
    for (Terrain* terrain : sceneObj.GetAllInChildren<Terrain>(false)) {
        if (StaysInTemplate(terrain->Object()) && terrain->lightmap != -1) {
            notTerrainDynLoadDatas->push_back(std::make_shared<TerrainRendererData>(
                TerrainRendererData{terrain, terrain->Object().Name(), terrain->lightmap, terrain->lightmapPlacement}));
        }
    }
}

void MapDynLoadSavingData::SaveLights(GameObject& sceneObj)
{
    mLightList.clear();
    for (Light* light : sceneObj.GetAllInChildren<Light>(true)) {
        const LightBaking& b = light->baking;
        // The baking is kept twice, whole and field by field; RestoreLights reads only the single
        // fields, so both must be filled from the same light.
        mLightList.push_back({light, b, b.probeIndex, b.maskChannel, b.bakeType, b.mixedMode, b.isBaked});
    }
}

void MapDynLoadSavingData::ExportSceneToPrefab(GameObject& sceneObj, bool /*low*/)
{
    // All that follows works on the copy; sceneObj keeps its on-demand objects.
    const GameObject& copy = CopySceneToPrefab(sceneObj);
    if (copy.IsDestroyed())
        return;
    const auto* data = copy.Get<MapDynLoadSavingData>();
    // The lights of the copy are restored only when it has terrain records.
    if (data && !Elements(data->notTerrainDynLoadDatas).empty())
        data->RestoreLights();
    for (const auto& loaded : HandlesBelow<resources::PrefabABPath>(copy, true)) {
        // Destroying an object takes its children along, so a handle further on may be empty by
        // now. Only the NotDynLoad tag protects an object here; TriggerObj does not.
        if (loaded && loaded->Object().Tag() != "NotDynLoad")
            DestroyNow(&loaded->Object());
    }
}

std::array<std::string, 2> MapDynLoadSavingData::ExportTargets(std::string name, bool low)
{
    // The low variant shares the folder of the normal map: "city_low" gives
    // "city/once_prefab_low". Everything from the first "_low" on is cut, and a name without it is
    // used whole.
    const std::string end = low ? name.substr(0, name.find("_low")) + "/once_prefab_low" : name + "/once_prefab";
    return {"Assets/Maps/ClientMap/" + end, "Assets/Maps/CGMap/" + end};
}

GameObject& MapDynLoadSavingData::CopySceneToPrefab(GameObject& sceneObj)
{
    return Instantiate(sceneObj, sceneObj.Parent());
}

void MapDynLoadSavingData::CaculateBoundSize(GameObject& prefabRoot, DynamicLoadData& data)
{
    // Below any length, so even a mesh of size 0 is taken. Of equally large meshes the first wins,
    // and with none the entry keeps its old bounds.
    float longest = -1;
    for (const Handle<Renderer>& renderer : HandlesBelow<Renderer>(prefabRoot, true)) {
        if (!renderer || renderer->Object().Get<ParticleSystem>())
            continue;
        const Mesh* mesh = MeshBeside(*renderer);
        if (!mesh) {
            Log::Message("====>MeshFilter is missing,render name:" + renderer->Object().Name());
        } else if (const Bounds& bounds = mesh->Bounds(); bounds.Size().Length() > longest) {
            longest = bounds.Size().Length();
            data.boundSize = bounds.Size();
            // The centre is moved by the renderer's transform, whereas boundSize is stored as the
            // mesh gives it.
            data.boundCenter = renderer->Transform().TransformPoint(bounds.center);
        }
    }
    // These two kinds are assigned elsewhere and don't depend on size, so they are kept.
    if (data.objType != DYN_OBJ_TYPE::NOT_DYN_LOAD && data.objType != DYN_OBJ_TYPE::DIMIAN)
        data.objType = KindOfSize(data.boundSize);
    Log::Message("--------------------------------->boundCenter:" + ToText(data.boundCenter));
}

void MapDynLoadSavingData::SetRenderDatas(GameObject& prefabRoot, DynamicLoadData& data)
{
    // A second call starts over instead of adding to the earlier records.
    data.renderDatas.emplace();
    for (Renderer* renderer : prefabRoot.GetAllInChildren<Renderer>(true)) {
        if (renderer->IsStaticBatch()) {
            data.isLightMap = false;
            continue;
        }
        data.renderDatas->push_back(RecordOf(*renderer));
        data.isLightMap |= renderer->lightmap != -1;
    }
}

}   // namespace world
