/*
 * Confines particles and meshes to a rectangle by writing it into their materials. After the first
 * scan, the late step of each frame scans again when the content's child count has changed, or
 * else only measures the area again when its transform has a new version. A scan drops stale
 * entries, takes in new renderers and measures last, so new materials get the area at once. The
 * second component works out a screen rectangle for one shared material, a single time.
 */
#include "ui/widgets/small/clipping.h"

#include "engine/core/log.h"
#include "engine/device/screen.h"
#include "engine/particles/particle_renderer.h"
#include "ui/routing/gui_root.h"

namespace ui {

void UIEffectClip::Describe(ClassRecord<UIEffectClip>& c)
{
    c.Name("UIEffectClip", "UI.UIEffectClip");
    c.Field("m_rectTrans", &UIEffectClip::m_rectTrans);
    c.Field("m_content", &UIEffectClip::m_content);
}

void UIEffectClip::Late(float)
{
    if (m_content && m_content->ChildCount() != m_childCount)
        Refresh();
    else if (m_rectTrans && m_rectTrans->Transform().Version() != m_areaVersion)
        CutToArea();   // the area moves with its window, which may still be sliding in
}

void UIEffectClip::Refresh()
{
    // Stored before the check below can throw, so that Late doesn't scan and throw again in each
    // frame for the same count.
    m_childCount = m_content ? m_content->ChildCount() : 0;
    if (!m_rectTrans)
        throw std::logic_error("UIEffectClip has no m_rectTrans");
    // A renderer that was given another material loses its entry here and is taken anew below,
    // since Take passes over listed ones.
    std::erase_if(m_materials, [](const Clipped& clipped) {
        return !clipped.renderer || clipped.renderer->SharedMaterial() != clipped.material.Get();
    });
    for (ParticleRenderer* particles : Object().GetAllInChildren<ParticleRenderer>(true)) {
        // A listed renderer counts as taken, so the warning isn't repeated with each scan.
        if (!Take(*particles))
            Log::Warning("当前" + particles->Object().Name() + "没有对应裁剪材质");
    }
    for (MeshRenderer* mesh : Object().GetAllInChildren<MeshRenderer>(true))
        Take(*mesh);
    CutToArea();
}

void UIEffectClip::CutToArea()
{
    m_areaVersion = m_rectTrans->Transform().Version();
    // The root's x scale turns canvas units into world units on both axes. With a width of 400 and
    // a scale of 0.01, half is 2; around a middle of x = 1 the area runs from -1 to 3.
    const Vector2 half = m_rectTrans->SizeDelta() * (GUIRoot::GetQGUIRootObj().Transform().LocalScale().x / 2);
    const Vector3 middle = m_rectTrans->Transform().Position();
    for (const Clipped& clipped : m_materials) {
        if (clipped.material)
            clipped.material->SetVector("_Area",
                                        {middle.x - half.x, middle.y - half.y, middle.x + half.x, middle.y + half.y});
    }
}

bool UIEffectClip::Take(Renderer& renderer)
{
    if (std::ranges::any_of(m_materials, [&](const Clipped& clipped) { return clipped.renderer.Get() == &renderer; }))
        return true;
    Material* material = renderer.OwnMaterial();
    // Listed before the shader is looked at, so a renderer without a variant isn't tried again
    // with each scan.
    m_materials.push_back({&renderer, material});
    if (!material || !material->GetShader())
        return false;
    // The copy of a clipped row has the variant already.
    const std::string& name = material->GetShader()->Name();
    // "Fx/Add" looks for "Fx/Add_camp"; "Fx/Add_camp" looks for itself, not for a doubled ending.
    const AssetRef<Shader> variant = Shader::Find(name.ends_with("_camp") ? name : name + "_camp");
    if (variant)
        material->SetShader(variant);
    return bool(variant);
}

void MyMask::Describe(ClassRecord<MyMask>& c)
{
    c.Field("uiCamera", &MyMask::uiCamera);
    c.Field("canvas", &MyMask::canvas);
    c.Field("sharedMat", &MyMask::sharedMat);
}

void MyMask::Start()
{
    const auto* rectangle = Object().Get<RectTransform>();
    if (!rectangle || !uiCamera || !sharedMat)
        throw std::logic_error("MyMask needs a RectTransform, uiCamera and sharedMat");
    Log::Message(ToText(Screen::Width()) + " " + ToText(Screen::Height()));
    const Vector3 middle = uiCamera->WorldToScreen(Transform().Position());
    Log::Message("screen: " + ToText(middle));

    // Cast first, as whole numbers would drop the fraction: 1920 by 1080 would give 1, not 1.78.
    const float aspect = static_cast<float>(Screen::Width()) / static_cast<float>(Screen::Height());
    const Vector2 size{rectangle->SizeDelta().x / 1.7777778f, rectangle->SizeDelta().y / aspect};
    // A middle of (500, 300) and a size of 200 by 100 give the corner (400, 250) and the maximum
    // (600, 350).
    const Vector2 corner = Vector2{middle.x, middle.y} - size / 2;
    sharedMat->SetFloat("_MinX", corner.x);
    sharedMat->SetFloat("_MinY", corner.y);
    sharedMat->SetFloat("_MaxX", corner.x + size.x);
    sharedMat->SetFloat("_MaxY", corner.y + size.y);
    Log::Message("pos: " + ToText(corner));
}

Vector2 MyMask::PositionInCanvas() const
{
    if (!canvas)
        throw std::logic_error("MyMask has no canvas");
    const Vector3 local = canvas->Transform().InverseTransformPoint(Transform().Position());
    return {local.x, local.y};
}

}   // namespace ui
