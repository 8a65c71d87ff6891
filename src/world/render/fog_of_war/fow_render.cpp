/*
 * Connects FOWSystem's texture with the objects that show it. FOWRender copies the texture, the
 * blend factor and the colours into its material before each draw, while the other two classes
 * create such an object through FOWLogic and place it, one over the map and one for a widget with
 * a camera that draws into a borrowed texture.
 */
#include "world/render/fog_of_war/fow_render.h"

#include "world/render/fog_of_war/fow_logic.h"
#include "world/render/fog_of_war/fow_system.h"

#include <charconv>

namespace world {

void FOWRender::Describe(ClassRecord<FOWRender>& c)
{
    c.Field("unexploredColor", &FOWRender::unexploredColor);
    c.Field("exploredColor", &FOWRender::exploredColor);
    c.Field("blendFactor", &FOWRender::blendFactor);
    c.Field("mMat", &FOWRender::mMat);
}

void FOWRender::Start()
{
    // A material that is already set wins, and the search for a renderer is skipped. The one found
    // is shared, so what is written to it shows on every object that uses it.
    if (const auto* renderer = mMat ? nullptr : Object().GetInChildren<Renderer>())
        mMat = renderer->SharedMaterial();
    if (!mMat)
        SetEnabled(false);
}

void FOWRender::AboutToBeDrawn(Camera&)
{
    static const ShaderName texture = "_MainTex", blend = "_BlendFactor", unexplored = "_Unexplored",
                            explored = "_Explored";
    // Looked up for each draw, because FOWSystem replaces its texture when its buffers are made
    // again.
    const FOWSystem* system = mMat ? FOWSystem::instance() : nullptr;
    if (!system || !system->texture())
        return;
    mMat->SetTexture(texture, system->texture());
    mMat->SetFloat(blend, system->blendFactor());
    // With the fog switched off, unexplored places get the explored colour, so the two look alike.
    mMat->SetColor(unexplored, system->enableFog ? unexploredColor : exploredColor);
    mMat->SetColor(explored, exploredColor);
}

MapFOWRender::MapFOWRender(Transform* parent)
{
    const FOWRender* render = FOWLogic::Instance().CreateRender(parent);
    const FOWSystem* system = FOWSystem::instance();
    if (!render || !system)
        return;
    // A fog square with a side of 100 gives a scale of 2.
    const float scale = system->worldSize * 0.02f;
    render->Transform().SetPosition(system->worldPos);
    render->Transform().SetEulerAngles({-90, 180, 0});
    render->Transform().SetLocalScale({scale, scale, 1});
}

MiniMapFOWRender::MiniMapFOWRender(Transform& parent, Camera& fogCamera, UITexture& widget)
    : m_fowRenderTex(&widget), m_renderTexture(widget.Width(), widget.Height())
{
    if (const FOWRender* render = FOWLogic::Instance().CreateRender(&parent)) {
        render->Transform().SetLocalPosition({});
        render->Transform().SetLocalEulerAngles({0, 180, 0});
        render->Transform().SetLocalScale(Vector3::One());
        render->Object().SetLayer(parent.Object().Layer());
        m_renderer = render->Object().GetInChildren<MeshRenderer>();
    }
    // Detached first: without a parent, the local scale set next is also the scale in the world.
    fogCamera.Transform().SetParent(nullptr);
    fogCamera.Transform().SetLocalScale(Vector3::One());
    fogCamera.Transform().SetPosition({-10000, 0, 0});
    fogCamera.target = m_renderTexture.Get();
    widget.SetMainTexture(m_renderTexture.Get());
}

void MiniMapFOWRender::SetSortingLayerName(const std::string& name)
{
    int layer = 0;
    // When no number can be read, from_chars leaves the 0 in place, which is the default layer.
    std::from_chars(name.data(), name.data() + name.size(), layer);
    if (m_renderer)
        m_renderer->sortingLayer = layer;
}

void MiniMapFOWRender::SetActive(bool active)
{
    if (m_fowRenderTex && m_fowRenderTex->Object().IsActiveSelf() != active)
        m_fowRenderTex->Object().SetActive(active);
}

}   // namespace world
