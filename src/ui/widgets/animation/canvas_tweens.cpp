/*
 * Implements tweens that move, turn, scale and fade objects of the canvas. A static Begin starts a
 * tween on an object; its steps then go through SetValue or SetRotation, which drop values that
 * aren't finite. The position and alpha tweens choose what they write to: position by the
 * worldSpace flag and the kind of rectangle, alpha by which component was found first.
 */
#include "ui/widgets/animation/canvas_tweens.h"

#include "engine/core/log.h"
#include "engine/toolkit/scrolling/ui_table.h"
#include "engine/toolkit/widgets/ui_rect.h"

namespace ui {

void QGUITweenPosition::Describe(ClassRecord<QGUITweenPosition>& c)
{
    DescribeRectTween(c);
    DescribeValue(c);
    DescribeValue(c, "position");
    c.Field("worldSpace", &QGUITweenPosition::worldSpace);
    c.Static("Begin", &QGUITweenPosition::Begin);
    c.Static("Begin_2", &QGUITweenPosition::Begin_2);
    c.Method("PlayTween", &QGUITweenPosition::PlayTween);
}

QGUITweenPosition& QGUITweenPosition::Begin(GameObject& go, float duration, const Vector3& pos)
{
    return BeginTo<QGUITweenPosition>(go, duration, pos);
}

QGUITweenPosition& QGUITweenPosition::Begin_2(GameObject& go, float duration, const Vector3& pos, bool worldSpace)
{
    // Set before Begin, so that a position read while the tween starts is already in the chosen
    // space.
    go.GetOrAdd<QGUITweenPosition>().worldSpace = worldSpace;
    return Begin(go, duration, pos);
}

Vector3 QGUITweenPosition::CurrentValue()
{
    if (worldSpace)
        return Transform().Position();
    // Has to agree with SetValue about the space, since SetValue takes its difference from here.
    const RectTransform* rect = CachedTransform();
    return rect ? rect->AnchoredPosition3D() : Transform().LocalPosition();
}

void QGUITweenPosition::SetValue(const Vector3& position)
{
    // A NaN or infinite position would otherwise end up in the transform, so the object stays
    // where it was.
    if (!IsFinite(position))
        return;
    const auto* toolkitRect = Object().Get<UIRect>();
    // The world space comes first, then an anchored toolkit rectangle, then a RectTransform, then
    // the plain transform. The anchored one is shifted by the difference in x and y and keeps its
    // z: going from (10, 20, 0) to (15, 20, 5) adds (5, 0, 0) to the local position.
    if (worldSpace)
        Transform().SetPosition(position);
    else if (const Vector3 way = position - CurrentValue(); toolkitRect && toolkitRect->IsAnchored())
        Transform().SetLocalPosition(Transform().LocalPosition() + Vector3{way.x, way.y, 0});   // its anchors follow
    else if (RectTransform* rect = CachedTransform())
        rect->SetAnchoredPosition3D(position);
    else
        Transform().SetLocalPosition(position);
}

void QGUITweenRotation::Describe(ClassRecord<QGUITweenRotation>& c)
{
    DescribeRectTween(c);
    c.Field("quaternionLerp", &QGUITweenRotation::quaternionLerp);
    c.Computed("value", &QGUITweenRotation::Rotation, &QGUITweenRotation::SetRotation);
    c.Computed("rotation", &QGUITweenRotation::Rotation, &QGUITweenRotation::SetRotation);
    c.Static("Begin", &QGUITweenRotation::Begin);
}

TweenRotation& QGUITweenRotation::Begin(GameObject& go, float duration, const Quaternion& rot)
{
    return TweenRotation::Begin(go, duration, rot);
}

void QGUITweenRotation::SetRotation(const Quaternion& rotation)
{
    // One test covers all four components, because a NaN or an infinity in one of them makes the
    // sum NaN or infinite as well.
    if (IsFinite(rotation.x + rotation.y + rotation.z + rotation.w))
        Transform().SetLocalRotation(rotation);
}

void QGUITweenScale::Describe(ClassRecord<QGUITweenScale>& c)
{
    DescribeRectTween(c);
    DescribeValue(c);
    DescribeValue(c, "scale");
    c.Field("updateTable", &QGUITweenScale::updateTable);
    c.Static("Begin", &QGUITweenScale::Begin);
    c.Method("CustomBegin", &QGUITweenScale::CustomBegin);
}

QGUITweenScale& QGUITweenScale::Begin(GameObject& go, float duration, const Vector3& scale)
{
    return BeginTo<QGUITweenScale>(go, duration, scale);
}

void QGUITweenScale::SetValue(const Vector3& scale)
{
    if (IsFinite(scale))
        Transform().SetLocalScale(scale);
}

void QGUITweenScale::OnUpdate(float factor, bool isFinished)
{
    // The base class handles the step before the layout is asked to reposition.
    QGUIRectTween::OnUpdate(factor, isFinished);
    // The search upwards runs only while updateTable is set. A step that finds no layout clears
    // the flag, which spares later steps the search until the flag is set again.
    UILayout* layout = updateTable ? UILayout::Above(Object()) : nullptr;
    updateTable = layout != nullptr;
    if (layout)
        layout->SetRepositionNow(true);
}

void QGUITweenAlpha::Describe(ClassRecord<QGUITweenAlpha>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
    DescribeValue(c, "alpha");
    c.Static("Begin", &QGUITweenAlpha::Begin);
    c.Method("CustomBegin", &QGUITweenAlpha::CustomBegin);
}

QGUITweenAlpha& QGUITweenAlpha::Begin(GameObject& go, float duration, float alpha)
{
    return BeginTo<QGUITweenAlpha>(go, duration, alpha);
}

bool QGUITweenAlpha::FindTarget()
{
    // The exchange returns false only at the first call, so the components are looked up once. A
    // group or graphic added to the object later isn't noticed.
    if (!std::exchange(m_hasLookedUp, true)) {
        m_group = Object().Get<CanvasGroup>();
        m_graphic = m_group ? nullptr : Object().Get<Graphic>();
    }
    // Without a target, the error is logged at every call that gets here, not just at the first.
    if (m_group || m_graphic)
        return true;
    Log::Error("TweenAlpha need a Image or CanvasGroup Component");
    return false;
}

float QGUITweenAlpha::CurrentValue()
{
    // Without a target the alpha reads as fully opaque.
    if (!FindTarget())
        return 1;
    return m_group ? m_group->Alpha() : m_graphic->GetColor().a;
}

void QGUITweenAlpha::SetValue(const float& alpha)
{
    if (!FindTarget() || !IsFinite(alpha))
        return;
    // A group takes the alpha directly. For a graphic, the colour is read back first, so that its
    // red, green and blue stay as they are.
    if (m_group)
        return m_group->SetAlpha(alpha);
    Color color = m_graphic->GetColor();
    color.a = alpha;
    m_graphic->SetColor(color);
}

}   // namespace ui
