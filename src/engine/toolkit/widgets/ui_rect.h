#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/quads/vertex_list.h"

namespace engine {

/// Bottom left, top left, top right, bottom right.
using Corners = std::array<Vector3, 4>;

/// Ties one side of a rectangle to a target: a widget, a panel, a camera's picture, or else the target's position.
struct UIAnchorPoint
{
    static void Describe(ClassRecord<UIAnchorPoint>& c);

    Handle<engine::Transform> target;   // none: the side is free
    float relative = 0;                 // of the target: 0 its left or bottom, 1 its right or top
    float absolute = 0;                 // units from there, to the right or up
};

enum class AnchorUpdate
{
    OnEnable,   // and when the screen gets another size
    OnUpdate
};

/// What widgets and panels share: a rectangle that can be anchored, and an alpha that is multiplied down the tree.
///
/// A side without an anchor keeps its distance from the opposite one. Whoever moves or resizes an anchored rectangle
/// moves the anchors' offsets with it.
class UIRect : public Component
{
public:
    static void Describe(ClassRecord<UIRect>& c);

    enum Side
    {
        Left,
        Bottom,
        Right,
        Top
    };

    const UIAnchorPoint& Anchor(Side side) const { return m_anchors[side]; }
    void SetAnchor(Side side, const UIAnchorPoint& anchor);
    /// Each side to the same side of the target, with these offsets. Null frees all.
    void SetAnchors(engine::Transform* target, float left = 0, float bottom = 0, float right = 0, float top = 0);
    bool IsAnchored() const;
    AnchorUpdate GetAnchorUpdate() const { return m_anchorUpdate; }
    void SetAnchorUpdate(AnchorUpdate when);
    /// Applies them now, those of their targets first.
    void UpdateAnchors();

    /// 0 to 1.
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha);
    /// Times that of the enabled widgets and panels above.
    float FinalAlpha() const;

    /// In its object's space.
    virtual Box2 LocalBox() = 0;
    Corners WorldCorners();

protected:
    /// Once, before the first update.
    virtual void OnStart() {}
    /// In the Layout phase, after the anchors. Only for a class that sets `m_updatesEveryFrame` in its constructor.
    virtual void OnUpdate() {}
    /// Applies the anchors.
    virtual void OnAnchor();
    /// Takes this place in the parent's space. The object's own rotation and scale don't count.
    virtual void Place(const Box2& box) = 0;
    virtual Box2 PlaceInParent();

    /// The rectangle has taken another size by itself, from `before`, in its own space: the offsets stay.
    void NoteOwnResize(const Box2& before, const Box2& after);

    // An override calls these.
    void Enabled() override;
    void Start() override;

    bool m_updatesEveryFrame = false;

private:
    friend class ToolkitUpdate;

    void UpdateAnchors(std::uint32_t pass);
    void AskForUpdates();
    /// Returns whether it wants the next one too.
    bool RunUpdate(std::uint32_t pass);
    void MoveOffsets(const Box2& from, const Box2& to);
    /// Where the anchor puts its side, in the parent's space.
    float Locate(Side side);

    float m_alpha = 1;
    std::array<UIAnchorPoint, 4> m_anchors;
    AnchorUpdate m_anchorUpdate = AnchorUpdate::OnUpdate;
    std::optional<Box2> m_anchoredPlace;   // as the anchors left it
    std::optional<Box2> m_wantedPlace;     // what they asked for then
    Handle<engine::Transform> m_anchoredParent;
    std::uint32_t m_pass = 0;   // in which the anchors were applied last
    bool m_areAnchorsDue = false;
    bool m_isListed = false;   // for updates
};

}   // namespace engine
