/*
 * Holds a rectangle to its anchor targets and still lets others move it. Setters and Enabled call
 * AskForUpdates, which lists the rectangle with ToolkitUpdate; RunUpdate then applies due anchors
 * through UpdateAnchors and tells whether to stay listed. OnAnchor compares the present place with
 * the one it left last time, adds the difference to the offsets, and then places the sides anew. A
 * pass number keeps a rectangle from being anchored twice in one pass. Alpha isn't cached:
 * FinalAlpha walks up the tree on every call.
 */
#include "engine/toolkit/widgets/ui_rect.h"

#include "engine/core/log.h"
#include "engine/render/cameras/camera.h"
#include "engine/toolkit/widgets/toolkit_update.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_root.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

namespace {

constexpr UIRect::Side allSides[] = {UIRect::Left, UIRect::Bottom, UIRect::Right, UIRect::Top};

// The result is indexed by Side, so its order must stay that of the enum.
std::array<float, 4> SidesOf(const Box2& box)
{
    return {box.min.x, box.min.y, box.max.x, box.max.y};
}

// Doesn't ask whether the panel is enabled. Without a panel the factor is 1, which changes no
// product.
float PanelAlphaOn(const GameObject& object)
{
    const auto* panel = object.Get<UIPanel>();
    return panel ? panel->Alpha() : 1;
}

/// Of several widgets on one object, the first enabled one counts.
float WidgetAlphaOn(const GameObject& object)
{
    for (const Component* component : object.Components()) {
        if (component->IsEnabled() && component->Class().IsA(ClassOf<UIWidget>()))
            return static_cast<const UIWidget*>(component)->Alpha();
    }
    return 1;
}

// A plain target gives one point four times, so an anchor's relative part has no effect on it.
Corners CornersOfTarget(Transform& target, const Vector3& anchored)
{
    if (auto* rect = target.Object().Get<UIRect>())
        return rect->WorldCorners();
    if (const auto* camera = target.Object().Get<Camera>())
        return UIViewer::PictureCorners(*camera, anchored);
    const Vector3 point = target.Position();
    return {point, point, point, point};
}

}   // namespace

void UIAnchorPoint::Describe(ClassRecord<UIAnchorPoint>& c)
{
    c.Value();
    c.Constructor<>();
    c.Field("target", &UIAnchorPoint::target);
    c.Field("relative", &UIAnchorPoint::relative);
    c.Field("absolute", &UIAnchorPoint::absolute);
}

void UIRect::Describe(ClassRecord<UIRect>& c)
{
    constexpr const char* names[] = {"leftAnchor", "bottomAnchor", "rightAnchor", "topAnchor"};
    for (Side side : allSides) {
        // The getter returns a copy. A changed anchor has to be assigned back, and so passes
        // through SetAnchor.
        c.Property(
            names[side], [side](UIRect& rect) { return rect.Anchor(side); },
            [side](UIRect& rect, UIAnchorPoint anchor) { rect.SetAnchor(side, anchor); });
    }
    c.Property("updateAnchors", &UIRect::GetAnchorUpdate, &UIRect::SetAnchorUpdate);
    c.Property("isAnchored", &UIRect::IsAnchored);
    c.Method("SetAnchor", [](UIRect& rect, GameObject* target, float left, float bottom, float right, float top) {
        rect.SetAnchors(target ? &target->Transform() : nullptr, left, bottom, right, top);
    });
    c.Method("UpdateAnchors", Overload<>(&UIRect::UpdateAnchors));
    c.Property("alpha", &UIRect::Alpha, &UIRect::SetAlpha);
    c.Property("finalAlpha", &UIRect::FinalAlpha);
    c.Property("worldCorners", [](UIRect& rect) {
        const Corners corners = rect.WorldCorners();
        return std::vector(corners.begin(), corners.end());
    });
}

void UIRect::SetAnchor(Side side, const UIAnchorPoint& anchor)
{
    m_anchors[side] = anchor;
    // Forgets the last place; otherwise OnAnchor would take moves made before this call for a
    // change to the new offset.
    m_anchoredPlace = m_wantedPlace = std::nullopt;
    AskForUpdates();
}

// Offsets count to the right and up, so 10, 10, -10, -10 leaves a margin of 10 units inside the
// target on all sides.
void UIRect::SetAnchors(engine::Transform* target, float left, float bottom, float right, float top)
{
    SetAnchor(Left, {target, 0, left});
    SetAnchor(Bottom, {target, 0, bottom});
    SetAnchor(Right, {target, 1, right});
    SetAnchor(Top, {target, 1, top});
}

bool UIRect::IsAnchored() const
{
    return std::ranges::any_of(m_anchors, [](const UIAnchorPoint& anchor) { return bool(anchor.target); });
}

void UIRect::SetAnchorUpdate(AnchorUpdate when)
{
    m_anchorUpdate = when;
    // Puts a rectangle back on the list that had left it after its anchors were applied once.
    AskForUpdates();
}

void UIRect::SetAlpha(float alpha)
{
    m_alpha = Clamp01(alpha);
}

float UIRect::FinalAlpha() const
{
    // A panel leaves out the panel factor of its own object, which would count its alpha twice. A
    // widget of 0.5 below a panel of 0.8 ends at 0.4.
    float alpha = Class().IsA(ClassOf<UIPanel>()) ? m_alpha : m_alpha * PanelAlphaOn(Object());
    for (const GameObject* above = Object().Parent(); above; above = above->Parent())
        alpha *= PanelAlphaOn(*above) * WidgetAlphaOn(*above);
    return alpha;
}

Corners UIRect::WorldCorners()
{
    const Box2 box = LocalBox();
    const Matrix& toWorld = Transform().LocalToWorld();
    return {toWorld.TransformPoint({box.min.x, box.min.y, 0}), toWorld.TransformPoint({box.min.x, box.max.y, 0}),
            toWorld.TransformPoint({box.max.x, box.max.y, 0}), toWorld.TransformPoint({box.max.x, box.min.y, 0})};
}

void UIRect::Enabled()
{
    AskForUpdates();
}

void UIRect::Start()
{
    // Done first, so that OnStart finds the rectangle in its anchored place.
    if (IsAnchored())
        UpdateAnchors();
    OnStart();
}

void UIRect::AskForUpdates()
{
    // Set even while inactive: a rectangle anchored to this one then still brings it up to date
    // first.
    m_areAnchorsDue = IsAnchored();
    // The exchange stands last, so the flag is raised only when the rectangle really goes on the
    // list, and a second call adds nothing.
    if ((m_areAnchorsDue || m_updatesEveryFrame) && IsActiveAndEnabled() && !std::exchange(m_isListed, true))
        ToolkitUpdate::AddUpdated(*this);
}

bool UIRect::RunUpdate(std::uint32_t pass)
{
    if (IsActiveAndEnabled()) {
        RunLogged([&] {
            if (m_areAnchorsDue)
                UpdateAnchors(pass);
            // With OnEnable the anchors are done after one run, until something asks again.
            m_areAnchorsDue = m_anchorUpdate == AnchorUpdate::OnUpdate && IsAnchored();
            if (m_updatesEveryFrame)
                OnUpdate();
        });
    }
    // Looked up again, since the update itself may have disabled the object or set new anchors.
    m_isListed = IsActiveAndEnabled() && (m_areAnchorsDue || m_updatesEveryFrame);
    return m_isListed;
}

void UIRect::UpdateAnchors()
{
    UpdateAnchors(ToolkitUpdate::NewPass());
}

void UIRect::UpdateAnchors(std::uint32_t pass)
{
    // The number is stored before the targets are visited, so two rectangles anchored to each
    // other come to an end: the second visit returns here.
    if (std::exchange(m_pass, pass) == pass)
        return;
    for (const UIAnchorPoint& anchor : m_anchors) {
        auto* target = anchor.target ? anchor.target->Object().Get<UIRect>() : nullptr;
        if (target && target->m_areAnchorsDue)
            target->UpdateAnchors(pass);
    }
    OnAnchor();
}

Box2 UIRect::PlaceInParent()
{
    const Box2 box = LocalBox();
    const Vector2 position{Transform().LocalPosition().x, Transform().LocalPosition().y};
    return {box.min + position, box.max + position};
}

// Needs an anchor with a target. The line runs between the middles of two opposite edges, so a
// relative of 0.5 is the target's centre. If the edges lie at -100 and 100 in the parent's space,
// relative 1 and absolute -10 give 90.
float UIRect::Locate(Side side)
{
    const UIAnchorPoint& anchor = m_anchors[side];
    const Corners corners = CornersOfTarget(*anchor.target, Transform().Position());
    const bool isAcross = side == Left || side == Right;
    const Vector3 from = (corners[0] + corners[isAcross ? 1 : 3]) / 2,
                  to = (corners[2] + corners[isAcross ? 3 : 1]) / 2;
    Vector3 point = from + (to - from) * anchor.relative;
    if (const engine::Transform* parent = Transform().Parent())
        point = parent->InverseTransformPoint(point);
    // In hundredths, so that what went through the world and back doesn't waver.
    return std::round(((isAcross ? point.x : point.y) + anchor.absolute) * 100) / 100;
}

// When both side anchors are set and someone drags the rectangle 5 units right, both offsets grow
// by 5 and the anchors then ask for the new place. Smaller differences than the threshold count as
// rounding.
void UIRect::MoveOffsets(const Box2& from, const Box2& to)
{
    constexpr float unnoticed = 0.01f;   // units
    for (Side side : allSides) {
        const float way = SidesOf(to)[side] - SidesOf(from)[side];
        if (std::abs(way) > unnoticed && IsFinite(way) && m_anchors[side].target)
            m_anchors[side].absolute += way;
    }
}

// If a rectangle at 0 to 100 grows to -10 to 110, the remembered place grows alike and no offset
// changes. With a left anchor alone, the next OnAnchor puts it at 0 to 120; clearing the wanted
// place makes sure that it does.
void UIRect::NoteOwnResize(const Box2& before, const Box2& after)
{
    if (!m_anchoredPlace)
        return;
    m_anchoredPlace->min += after.min - before.min;
    m_anchoredPlace->max += after.max - before.max;
    m_wantedPlace = std::nullopt;
}

void UIRect::OnAnchor()
{
    if (!IsAnchored())
        return;
    const Box2 present = PlaceInParent();
    const Handle<engine::Transform> parent = Transform().Parent();
    // Places are in the parent's space, so under another parent the difference would mean nothing.
    if (m_anchoredPlace && m_anchoredParent == parent)
        MoveOffsets(*m_anchoredPlace, present);

    std::array<float, 4> sides = SidesOf(present);
    for (auto [low, high] : {std::pair(Left, Right), std::pair(Bottom, Top)}) {
        // Taken before either side moves; a free side follows at this distance.
        const float size = sides[high] - sides[low];
        if (m_anchors[low].target) {
            sides[low] = Locate(low);
            sides[high] = m_anchors[high].target ? Locate(high) : sides[low] + size;
        } else if (m_anchors[high].target) {
            sides[high] = Locate(high);
            sides[low] = sides[high] - size;
        }
    }
    const Box2 wanted{{sides[Left], sides[Bottom]}, {sides[Right], sides[Top]}};
    if (!IsFinite(sides[Left] + sides[Bottom] + sides[Right] + sides[Top]))
        return;
    // Skipped when neither the targets nor the rectangle have moved.
    if (wanted != m_wantedPlace || present != m_anchoredPlace)
        Place(wanted);
    // Read back instead of taking `wanted`: Place may settle on something else, as a panel does
    // with a negative size, and that must not pass for a move from outside.
    m_anchoredPlace = PlaceInParent();
    m_wantedPlace = wanted;
    m_anchoredParent = parent;
}

}   // namespace engine
