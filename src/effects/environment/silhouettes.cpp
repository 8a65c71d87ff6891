/*
 * Makes a shadow camera see its casters as silhouettes: overrideMaterial is set on them just
 * before the camera draws and cleared just after. A derived class fills m_casters, once at its
 * start or anew for each drawing. Value resets asked for by name wait in a map until a drawing is
 * over, are written into the casters' shared materials, and are then dropped.
 */
#include "effects/environment/silhouettes.h"

#include "effects/environment/shadow_rig.h"
#include "engine/core/scene/scene.h"
#include "engine/render/cameras/render_world.h"

#include <set>

namespace effects {

void SilhouetteSwap::Describe(ClassRecord<SilhouetteSwap>& c)
{
    c.Method("ResetPlayerMaterial", &SilhouetteSwap::ResetPlayerMaterial);
    c.Method("ClearResetStatus", &SilhouetteSwap::ClearResetStatus);
}

void SilhouetteSwap::ResetPlayerMaterial(const std::string& materialName, float hit, float freshnelPower,
                                         const Color& mainColor, const Color& fresnelColor)
{
    if (!mResetMatInfoList.emplace(materialName, Resetmaterail{hit, freshnelPower, mainColor, fresnelColor}).second)
        throw std::invalid_argument("ResetPlayerMaterial: a reset of " + materialName + " is already recorded");
}

void SilhouetteSwap::BeforeDrawing(Camera& camera)
{
    if (!matCreateShadow) {
        matCreateShadow = Make<Material>(Shader::Find(silhouetteShaderName));
        matCreateShadow->SetName("useToCreateShadow");
    }
    // The list has to be current before it is dressed. With resets waiting, casters that the
    // camera can't show are wanted too, or their materials would miss the values.
    UpdateCasters(camera, !mResetMatInfoList.empty());
    Dress(matCreateShadow.Get());
}

void SilhouetteSwap::AfterDrawing(Camera&)
{
    // Comes first, while m_casters still holds the renderers that were dressed; the next drawing
    // may rebuild the list.
    Dress(nullptr);
    if (mResetMatInfoList.empty())
        return;
    for (const Handle<Renderer>& caster : m_casters) {
        if (!caster)
            continue;
        for (const AssetRef<Material>& material : caster->SharedMaterials()) {
            if (material)
                ApplyReset(*material);
        }
    }
    ClearResetStatus();
}

void SilhouetteSwap::Dress(Material* material) const
{
    for (const Handle<Renderer>& caster : m_casters) {
        if (caster)
            caster->overrideMaterial = material;
    }
}

void SilhouetteSwap::ApplyReset(Material& material) const
{
    const auto found = mResetMatInfoList.find(material.Name());
    if (found == mResetMatInfoList.end())
        return;
    auto set = [&](ShaderName name, const Vector4& value) {
        if (material.HasProperty(name))
            material.SetVector(name, value);
    };
    const Resetmaterail& reset = found->second;
    set("_Hit", {reset.hit, 0, 0, 0});
    set("_FresnelPower", {reset.freshnelPower, 0, 0, 0});
    set("_MainColor", reset.mainColor.ToVector());
    set("_FresnelColor", reset.freshnelColor.ToVector());
}

void CreateHostPlayerVertsShadow::Start()
{
    const GameObject* mHostPlayer = Scene::Find("HostPlayer");
    if (!mHostPlayer)
        return;
    std::set<std::string> names;
    for (Renderer* renderer : mHostPlayer->GetAllInChildren<Renderer>()) {
        // With materials named A, B, A the third insert fails, so two casters remain. A renderer
        // without a material is passed over.
        if (renderer->SharedMaterial() && names.insert(renderer->SharedMaterial()->Name()).second)
            m_casters.emplace_back(renderer);
    }
}

void CreateElsePlayerVertsShadow::Start()
{
    elsePlayer = Scene::Find("Players");
}

void CreateElsePlayerVertsShadow::UpdateCasters(const Camera& camera, bool needsAll)
{
    m_casters.clear();
    if (!elsePlayer)
        return;
    auto add = [this](Component& component) {
        auto& renderer = static_cast<Renderer&>(component);
        if (renderer.SharedMaterial())
            m_casters.emplace_back(&renderer);
    };
    if (needsAll)
        return elsePlayer->VisitInChildren(ClassOf<Renderer>(), false, add);
    // A crowd has far more bones than the scene has renderers.
    for (Renderer* renderer : RenderWorld::Renderers()) {
        const GameObject& object = renderer->Object();
        // The shift binds before the &, so this picks the layer's bit: layer 3 with a mask of 8
        // gives 1. A renderer on a layer that the camera leaves out is spared the parent test.
        if (camera.layerMask >> object.Layer() & 1 &&
            (&object == elsePlayer.Get() || object.Transform().IsChildOf(elsePlayer->Transform())))
            add(*renderer);
    }
}

}   // namespace effects
