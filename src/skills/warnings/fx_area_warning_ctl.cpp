/*
 * Shapes a warning made of flat meshes, through setters that are registered by name. The first
 * setter that needs the pieces looks them up through IsReady, and the outcome, good or bad, is
 * kept. After that a setter changes a transform or a material of the pieces found; an empty Piece
 * turns its part into a no-op, which is how one set of setters serves both shapes. The box's head
 * is placed anew from the base's length whenever a size or the gap changes.
 */
#include "skills/warnings/fx_area_warning_ctl.h"

#include "engine/render/renderer.h"
#include "foundation/maths/float_extension.h"

namespace skills {

using foundation::FloatExtension;

void FxAreaWarningCtl::Describe(ClassRecord<FxAreaWarningCtl>& c)
{
    c.Field("shapeType", &FxAreaWarningCtl::shapeType);
    c.Field("m_fHeadHeightOffset", &FxAreaWarningCtl::m_fHeadHeightOffset).Hidden();
    c.Method("SetPosOffset", &FxAreaWarningCtl::SetPosOffset);
    c.Method("SetFaceOffset", &FxAreaWarningCtl::SetFaceOffset);
    c.Method("SetColor", &FxAreaWarningCtl::SetColor);
    c.Method("SetBaseTexture", &FxAreaWarningCtl::SetBaseTexture);
    c.Method("SetCircleAngle", &FxAreaWarningCtl::SetCircleAngle);
    c.Method("SetCircleRadius", &FxAreaWarningCtl::SetCircleRadius);
    c.Method("SetCircleLTexture", &FxAreaWarningCtl::SetCircleLTexture);
    c.Method("SetCircleRTexture", &FxAreaWarningCtl::SetCircleRTexture);
    c.Method("SetBoxBaseSize", &FxAreaWarningCtl::SetBoxBaseSize);
    c.Method("SetBoxHeadSize", &FxAreaWarningCtl::SetBoxHeadSize);
    c.Method("SetBoxHeadHeightOffset", &FxAreaWarningCtl::SetBoxHeadHeightOffset);
    c.Method("SetBoxHeadTexture", &FxAreaWarningCtl::SetBoxHeadTexture);
}

bool FxAreaWarningCtl::Piece::Find(const GameObject& root, std::string_view name)
{
    const engine::Transform* child = root.Transform().Find(name);
    object = child ? &child->Object() : nullptr;
    Renderer* renderer = object ? object->GetInChildren<Renderer>(true) : nullptr;
    material = renderer ? renderer->OwnMaterial() : nullptr;
    // The object stays set even when the material is missing; IsReady then fails as a whole, so no
    // setter gets to use it.
    return bool(material);
}

void FxAreaWarningCtl::Piece::SetTexture(AssetRef<Texture> texture) const
{
    if (material)
        material->SetMainTexture(std::move(texture));
}

void FxAreaWarningCtl::Piece::SetSize(float width, float height) const
{
    // One size that isn't finite is enough to leave the whole scale as it is.
    if (!object || !IsFinite(Vector2{width, height}))
        return;
    const Vector3 present = object->Transform().LocalScale();
    // With a present scale of (2, 1, 3), a width of -1 and a height of 5 give (2, 1, 5): the
    // height goes to z, as the mesh lies flat.
    object->Transform().SetLocalScale({FloatExtension::IsLess(width, 0) ? present.x : width, 1,
                                       FloatExtension::IsLess(height, 0) ? present.z : height});
}

bool FxAreaWarningCtl::IsReady()
{
    // The search runs once, so shapeType and the children must be in place before the first call;
    // later changes aren't noticed.
    if (m_eInitStatus != eInitStatus::NotInit)
        return m_eInitStatus == eInitStatus::InitOK;
    const engine::Transform* root = Transform().Find("root");
    bool isWhole = root != nullptr;
    if (shapeType == eShapeType::Circle) {
        isWhole = isWhole && m_circleBase.Find(root->Object(), "base") && m_circleL.Find(root->Object(), "base_l") &&
                  m_circleR.Find(root->Object(), "base_r");
    } else if (shapeType == eShapeType::Box) {
        isWhole = isWhole && m_boxBase.Find(root->Object(), "base") && m_boxHead.Find(root->Object(), "head");
    } else {
        // m_stRooGo stays null here, which is why the setters for the root test it besides
        // IsReady.
        m_eInitStatus = eInitStatus::InitOK;   // and nothing to work on
        return true;
    }
    m_stRooGo = isWhole ? &root->Object() : nullptr;
    m_eInitStatus = isWhole ? eInitStatus::InitOK : eInitStatus::InitFail;
    return isWhole;
}

void FxAreaWarningCtl::SetPosOffset(const Vector3& posOffset)
{
    if (IsReady() && m_stRooGo && IsFinite(posOffset))
        m_stRooGo->Transform().SetLocalPosition(posOffset);
}

void FxAreaWarningCtl::SetFaceOffset(float faceOffset)
{
    if (IsReady() && m_stRooGo && IsFinite(faceOffset))
        m_stRooGo->Transform().SetLocalEulerAngles({0, faceOffset, 0});
}

void FxAreaWarningCtl::SetColor(const Color& color)
{
    if (!IsReady())
        return;
    // The circle's edges are left out and keep their own colour. Pieces of the other shape have no
    // material and are skipped.
    for (const Piece* piece : {&m_circleBase, &m_boxBase, &m_boxHead}) {
        if (piece->material)
            piece->material->SetMainColor(color);
    }
}

void FxAreaWarningCtl::SetBaseTexture(AssetRef<Texture> tex)
{
    // The circle's base has a material only for that shape. Otherwise the box's base is used, and
    // nothing happens when that is empty too.
    if (IsReady())
        (m_circleBase.material ? m_circleBase : m_boxBase).SetTexture(std::move(tex));
}

void FxAreaWarningCtl::SetCircleAngle(float angle)
{
    if (!IsReady() || !m_circleBase.material || !IsFinite(angle))
        return;
    m_circleBase.material->SetFloat("_Angle", angle);
    const bool hasEdges = FloatExtension::IsLess(angle, 360);
    // An angle of 90 turns the edges to -45 and 45. At 360 the two would meet, so they are hidden
    // and their yaw is left alone.
    for (auto [edge, yaw] : {std::pair(m_circleL.object, -angle / 2), std::pair(m_circleR.object, angle / 2)}) {
        if (edge && hasEdges)
            edge->Transform().SetLocalEulerAngles({0, yaw, 0});
        if (edge)
            edge->SetActive(hasEdges);
    }
}

void FxAreaWarningCtl::SetCircleRadius(float radius)
{
    // Scales this object and not a piece, so IsReady isn't asked.
    if (IsFinite(radius))
        Transform().SetLocalScale({radius, 1, radius});
}

void FxAreaWarningCtl::SetCircleLTexture(AssetRef<Texture> tex)
{
    if (IsReady())
        m_circleL.SetTexture(std::move(tex));
}

void FxAreaWarningCtl::SetCircleRTexture(AssetRef<Texture> tex)
{
    if (IsReady())
        m_circleR.SetTexture(std::move(tex));
}

void FxAreaWarningCtl::SetBoxBaseSize(float width, float height)
{
    if (!IsReady())
        return;
    m_boxBase.SetSize(width, height);
    // The head's place depends on the base's z scale, which has just changed.
    PlaceHead();
}

void FxAreaWarningCtl::SetBoxHeadSize(float width, float height)
{
    if (!IsReady())
        return;
    m_boxHead.SetSize(width, height);
    PlaceHead();
}

void FxAreaWarningCtl::SetBoxHeadHeightOffset(float heightOffset)
{
    if (!IsReady() || !IsFinite(heightOffset))
        return;
    // Kept in the field, so that a later change of the base's size keeps the gap.
    m_fHeadHeightOffset = heightOffset;
    PlaceHead();
}

void FxAreaWarningCtl::SetBoxHeadTexture(AssetRef<Texture> tex)
{
    if (IsReady())
        m_boxHead.SetTexture(std::move(tex));
}

void FxAreaWarningCtl::PlaceHead()
{
    if (!m_boxBase.object || !m_boxHead.object)
        return;
    // The base's z scale counts as its length: 5 with a gap of 0.5 puts the head at 5.5. The sum
    // is tested, as two finite floats can still overflow.
    const float ahead = m_boxBase.object->Transform().LocalScale().z + m_fHeadHeightOffset;
    if (IsFinite(ahead))
        m_boxHead.object->Transform().SetLocalPosition({0, 0, ahead});
}

}   // namespace skills
