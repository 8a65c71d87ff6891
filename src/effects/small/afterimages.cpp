/*
 * Bakes the present pose of a character's skinned renderers into plain mesh objects at intervals,
 * and lets each of them fade out and destroy itself. CanYing makes the objects and keeps handles
 * to them, so that disabling it can end them early. The FadeInOut on each object counts from its
 * own start and does not need the maker any more.
 */
#include "effects/small/afterimages.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/shaders/surface_mode.h"

namespace effects {

namespace {

constexpr int afterimageLayer = 8;

}   // namespace

void CanYing::Describe(ClassRecord<CanYing>& c)
{
    c.Field("interval", &CanYing::interval);
    c.Field("lifeCycle", &CanYing::lifeCycle);
    c.Field("fadeSpeed", &CanYing::fadeSpeed);
    c.Field("mat", &CanYing::mat);
}

void CanYing::Start()
{
    SetEnabled(false);
}

void CanYing::Enabled()
{
    // Only the lifetime begins anew. lastCombinedTime stays, so a trail that is enabled again very
    // soon still keeps the interval to the last afterimage.
    _timeStartup = Time::Now();
}

void CanYing::Disabled()
{
    // They end before the frame is drawn.
    for (const Handle<GameObject>& afterimage : objs)
        Destroy(afterimage.Get());
    objs.clear();
}

void CanYing::Update(float)
{
    // Faded afterimages have destroyed themselves and left empty handles, which would pile up
    // during a long trail.
    std::erase_if(objs, [](const Handle<GameObject>& afterimage) { return !afterimage; });
    const float now = Time::Now();
    if (!(now - _timeStartup < lifeCycle && now - lastCombinedTime > interval))
        return;
    lastCombinedTime = now;
    for (const SkinnedMeshRenderer* source : Object().GetAllInChildren<SkinnedMeshRenderer>())
        objs.emplace_back(&MakeAfterimage(*source));
}

GameObject& CanYing::MakeAfterimage(const SkinnedMeshRenderer& source) const
{
    GameObject& object = GameObject::Create("afterimage");
    object.SetLayer(afterimageLayer);
    object.Transform().SetPositionAndRotation(source.Transform().Position(), source.Transform().Rotation());

    const AssetRef<Mesh> mesh = Make<Mesh>();
    source.BakeMesh(*mesh);
    std::vector<AssetRef<Material>> materials = source.SharedMaterials();
    if (mat) {
        // One entry for each submesh, and at least one, so that a single material covers the whole
        // mesh.
        materials.assign(std::max<std::size_t>(mesh->SubMeshes().size(), 1), mat);
    } else {
        for (AssetRef<Material>& material : materials)
            material = material ? material->CopyAsShown() : nullptr;
    }
    auto& renderer = object.Add<MeshRenderer>();
    renderer.castsShadows = false;
    renderer.SetSharedMesh(mesh);
    renderer.SetSharedMaterials(materials);
    // After all characters, whom its depth would hide.
    for (const AssetRef<Material>& material : renderer.OwnMaterials()) {
        // Only materials that write depth move. One far below the transparent queue is lifted to
        // TransparentQueue - 1; one at TransparentQueue itself goes to TransparentQueue + 1.
        if (material && material->GetFloat("_ZWrite") != 0)
            material->SetRenderQueue(std::max(material->RenderQueue() + 1, TransparentQueue - 1));
    }

    auto& fade = object.Add<FadeInOut>();
    fade.fadeSpeed = fadeSpeed;
    fade.lifeCycle = lifeCycle;
    return object;
}

void FadeInOut::Describe(ClassRecord<FadeInOut>& c)
{
    c.Field("lifeCycle", &FadeInOut::lifeCycle);
    c.Field("fadeSpeed", &FadeInOut::fadeSpeed);
    c.Method("ReplaceSharder", &FadeInOut::ReplaceSharder);
}

void FadeInOut::Start()
{
    startTime = Time::Now();
    m_renderer = Object().Get<MeshRenderer>();
    if (!m_renderer || !m_renderer->OwnMaterial())
        SetEnabled(false);
}

void FadeInOut::Update(float)
{
    static const ShaderName mainColor = "_MainColor";
    const float elapsed = Time::Now() - startTime;
    // Leaving here for 0 or less also keeps the division below valid.
    if (!(fadeSpeed > 0) || elapsed > fadeSpeed)
        return DestroyNow(&Object());
    if (!m_renderer)
        return;
    for (const AssetRef<Material>& material : m_renderer->OwnMaterials()) {
        if (!material)
            continue;
        Color color = material->GetColor(mainColor);
        // With a fadeSpeed of 10, alpha is 0.75 after 2.5 seconds.
        color.a = 1 - elapsed / fadeSpeed;
        material->SetColor(mainColor, color);
    }
}

}   // namespace effects
