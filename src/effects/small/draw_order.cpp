/*
 * Applies sorting orders to renderers collected from the objects below, forces a level of detail,
 * and switches a camera's image grab. ParticleOrderLayerAuto keeps a table of offsets from the
 * canvas's order; in each update it compares the present order with the one last applied, and
 * rewrites the renderers only when they differ. The two layer controls collect their renderers
 * once, at creation, so later additions are not reached.
 */
#include "effects/small/draw_order.h"

#include "engine/core/scene/scene.h"
#include "engine/particles/particle_renderer.h"

namespace effects {

namespace {

Renderer* RendererOfSystem(const ParticleSystem* system)
{
    return system ? system->Object().Get<ParticleRenderer>() : nullptr;
}

void SetSortingOrders(const std::vector<Handle<Renderer>>& renderers, int order)
{
    for (const Handle<Renderer>& renderer : renderers) {
        // The list is as old as the component, and a renderer may have been destroyed since.
        if (renderer)
            renderer->sortingOrder = order;
    }
}

}   // namespace

void ParticleOrderLayerAuto::Describe(ClassRecord<ParticleOrderLayerAuto>& c)
{
    c.Method("UpdateSortingOder", &ParticleOrderLayerAuto::UpdateSortingOder);
    c.Method("ReGetCompenent", &ParticleOrderLayerAuto::ReGetCompenent);
    c.Method("AddComponent", &ParticleOrderLayerAuto::AddComponent);
    c.Method("RemoveConponent", &ParticleOrderLayerAuto::RemoveConponent);
}

void ParticleOrderLayerAuto::Created()
{
    m_canvas = Object().Get<Canvas>();
    // ReGetCompenent records against this value at the start. If the canvas goes from 10 to 15 in
    // between, a particle at 12 gets the offset 2, and Check then moves it to 17.
    m_canvasOrder = PresentOrder();
}

int ParticleOrderLayerAuto::PresentOrder() const
{
    // Without a canvas the order counts as unchanged, so Check has nothing to do.
    return m_canvas ? m_canvas->SortingOrder() : m_canvasOrder;
}

void ParticleOrderLayerAuto::ReGetCompenent()
{
    m_canvas = Object().Get<Canvas>();
    for (ParticleSystem* system : Object().GetAllInChildren<ParticleSystem>(true))
        Record(system, m_canvasOrder);
    Check();
}

void ParticleOrderLayerAuto::AddComponent(ParticleSystem* system)
{
    Record(system, PresentOrder());
}

void ParticleOrderLayerAuto::Record(ParticleSystem* system, int canvasOrder)
{
    std::erase_if(m_particleDeltaDic, [](const auto& entry) { return !entry.first; });
    Renderer* renderer = RendererOfSystem(system);
    if (!renderer)
        return;
    // One that stands where its offset puts it keeps that. Until the next Check that may be against either order.
    const auto known = m_particleDeltaDic.find(renderer);
    if (known != m_particleDeltaDic.end()) {
        // Say the offset is 2, the order last applied 10 and the canvas already at 15. A renderer
        // still at 12 matches the old order and keeps 2; recording it against 15 would turn that
        // into -3.
        const int against = renderer->sortingOrder - known->second;
        if (against == m_canvasOrder || against == PresentOrder())
            return;
    }
    m_particleDeltaDic[renderer] = renderer->sortingOrder - canvasOrder;
}

void ParticleOrderLayerAuto::RemoveConponent(ParticleSystem* system)
{
    m_particleDeltaDic.erase(RendererOfSystem(system));
}

void ParticleOrderLayerAuto::UpdateSortingOder()
{
    for (const auto& [renderer, offset] : m_particleDeltaDic) {
        if (renderer)
            renderer->sortingOrder = offset + m_canvasOrder;
    }
}

void ParticleOrderLayerAuto::Check()
{
    if (PresentOrder() == m_canvasOrder)
        return;
    // Must be stored first, since UpdateSortingOder adds the offsets to this member.
    m_canvasOrder = PresentOrder();
    UpdateSortingOder();
}

void ParticleLayerControl::Describe(ClassRecord<ParticleLayerControl>& c)
{
    c.Method("SetOrderInLayer", &ParticleLayerControl::SetOrderInLayer);
}

void ParticleLayerControl::Created()
{
    for (const ParticleSystem* system : Object().GetAllInChildren<ParticleSystem>(true))
        particleRenderers.emplace_back(RendererOfSystem(system));
}

void ParticleLayerControl::SetOrderInLayer(int ordreInLayer)
{
    SetSortingOrders(particleRenderers, ordreInLayer);
}

void MeshRenderLayerControl::Describe(ClassRecord<MeshRenderLayerControl>& c)
{
    c.Method("SetOrderInLayer", &MeshRenderLayerControl::SetOrderInLayer);
}

void MeshRenderLayerControl::Created()
{
    for (MeshRenderer* renderer : Object().GetAllInChildren<MeshRenderer>(true))
        meshRenderers.emplace_back(renderer);
}

void MeshRenderLayerControl::SetOrderInLayer(int ordreInLayer)
{
    SetSortingOrders(meshRenderers, ordreInLayer);
}

void LodGroupCmp::Describe(ClassRecord<LodGroupCmp>& c)
{
    c.Field("index", &LodGroupCmp::index);
    c.Method("SetLodIndex", &LodGroupCmp::SetLodIndex);
}

void LodGroupCmp::Start()
{
    // A level that is set before this point is only stored, as lod is still empty, and takes
    // effect here.
    lod = Object().Get<LodGroup>();
    SetLodIndex(index);
}

void LodGroupCmp::SetLodIndex(int idx)
{
    index = idx;
    if (lod)
        lod->ForceLevel(index);
}

void EffectGrabHelper::Created()
{
    // Looked up just once. Without that object or its ImageGrab, Request does nothing.
    if (const GameObject* camera = Scene::Find("Model Outline Camera"))
        camobj = camera->Get<ImageGrab>();
}

void EffectGrabHelper::Request(bool isWanted)
{
    if (camobj)
        camobj->EnableGrab = isWanted;
}

}   // namespace effects
