/*
 * Keeps an object stretched between two bound scene objects and colours its meshes. Setters only
 * store values, and Play or a change of an end resolves the names to the objects that Update reads
 * in each frame. Update measures the stretch between the offset points, but picks the colour band
 * by the horizontal distance of the bound objects without offsets. Stop ends the beam and reports
 * to the script.
 */
#include "skills/flight/skill_beam_fx.h"

#include "engine/core/scene/scene.h"
#include "entities/utils_for_lua.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/scene/transform_extension.h"
#include "skills/flight/skill_line_fx.h"

namespace skills {

void SkillBeamFx::Describe(ClassRecord<SkillBeamFx>& c)
{
    c.Method("SetStart", &SkillBeamFx::SetStart);
    c.Method("SetEnd", &SkillBeamFx::SetEnd);
    c.Method("SetStOffset", &SkillBeamFx::SetStOffset);
    c.Method("SetEdOffset", &SkillBeamFx::SetEdOffset);
    c.Method("SetStBindPoint", &SkillBeamFx::SetStBindPoint);
    c.Method("SetEdBindPoint", &SkillBeamFx::SetEdBindPoint);
    c.Method("SetStIsPointNode", &SkillBeamFx::SetStIsPointNode);
    c.Method("SetEdIsPointNode", &SkillBeamFx::SetEdIsPointNode);
    c.Method("SetLuaCallBack", &SkillBeamFx::SetLuaCallBack);
    c.Method("Play", &SkillBeamFx::Play);
    c.Method("Stop", &SkillBeamFx::Stop);
    c.Method("ChangeStartGo", &SkillBeamFx::ChangeStartGo);
    c.Method("ChangeEndGo", &SkillBeamFx::ChangeEndGo);
    c.Method("AddNormalStateLimitItem", &SkillBeamFx::AddNormalStateLimitItem);
    c.Method("ChangeStateAndColor", &SkillBeamFx::ChangeStateAndColor);
}

SkillBeamFx& SkillBeamFx::Of(GameObject& object)
{
    for (Component* component : object.Components()) {
        // A stopped beam can still be in the list while its destruction is pending. Reusing it
        // would lose the new beam together with it.
        if (component->Class().IsA(ClassOf<SkillBeamFx>()) && !Scene::IsDestroyPending(*component))
            return static_cast<SkillBeamFx&>(*component);
    }
    return object.Add<SkillBeamFx>();
}

void SkillBeamFx::End::Bind()
{
    if (!bindPoint)
        return;
    GameObject* found =
        object ? foundation::TransformExtension::TransformFindFirstChildByName(*object, *bindPoint) : nullptr;
    // When the object is gone, bound becomes empty too, and Update then leaves the beam as it is.
    bound = found ? found : object.Get();
}

void SkillBeamFx::End::Change(GameObject* other)
{
    // Compares with the stored object, not the bound one: after SetStart with the same object this
    // does nothing, and binding waits for Play.
    if (other == object.Get())
        return;
    object = other;
    Bind();
}

Vector3 SkillBeamFx::End::Point() const
{
    return isPointNode ? bound->Position()
                       : entities::UtilsForLua::localToGameSpacePosWithoutScaleEffect(*bound, offset);
}

void SkillBeamFx::Play()
{
    if (!m_start.object || !m_end.object)
        return Object().SetActive(false);
    m_start.Bind();
    m_end.Bind();
}

void SkillBeamFx::Stop()
{
    // Disabled at once, since the destruction is carried out later. The script is called last, so
    // a beam it starts on this object is a new component.
    SetEnabled(false);
    Destroy(this);
    m_fcCallback.CallOnce();
}

void SkillBeamFx::AddNormalStateLimitItem(float lenMin, float lenMax, const Color& color)
{
    // Accepts the limits in either order and cuts negative ones to 0: 5 and -2 become the band
    // from 0 to 5.
    const float a = std::max(0.0f, lenMin);
    const float b = std::max(0.0f, lenMax);
    m_arrNormalStateLimitItems.push_back({std::min(a, b), std::max(a, b), color});
}

void SkillBeamFx::ChangeStateAndColor(int stateID, const Color& color)
{
    m_iCurStateID = stateID;
    if (stateID != 0)
        ApplyColor(color);
}

void SkillBeamFx::Update(float)
{
    if (!m_start.bound || !m_end.bound)
        return;
    const Vector3 start = m_start.Point();
    Stretch(Transform(), start, m_end.Point() - start);
    if (m_iCurStateID != 0)
        return;

    const float distance = foundation::ECUtility::DistH(m_start.bound->Position(), m_end.bound->Position()).Length();
    const auto& bands = m_arrNormalStateLimitItems;
    const auto band = std::ranges::find_if(
        bands, [&](const LenLimitItem& item) { return item.lenMin <= distance && distance <= item.lenMax; });
    const int index = static_cast<int>(band - bands.begin());
    // Colours are applied only on entering a different band. With bands 0 to 5 and 5 to 10, a
    // distance of 5 takes the first. Going from 7 to 12 and back to 8 changes nothing, because the
    // index stays 1 outside the bands.
    if (band != bands.end() && std::exchange(m_iNormalStateID, index) != index)
        ApplyColor(band->color);
}

void SkillBeamFx::ApplyColor(const Color& color)
{
    // Waits for a first child, then collects once. Renderers added later are not tinted, and
    // destroyed ones are skipped below.
    if (!m_bHaveGetMR && Transform().ChildCount() > 0) {
        m_bHaveGetMR = true;
        for (MeshRenderer* renderer : Object().GetAllInChildren<MeshRenderer>(true))
            m_arrMeshRenderers.emplace_back(renderer);
    }
    static const ShaderName colorName("_Color");
    for (const Handle<MeshRenderer>& renderer : m_arrMeshRenderers) {
        if (!renderer)
            continue;
        for (const AssetRef<Material>& material : renderer->OwnMaterials()) {
            if (material)
                material->SetColor(colorName, color);
        }
    }
}

}   // namespace skills
