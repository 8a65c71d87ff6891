#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/maths/geometry.h"

namespace engine {

class Camera;
struct HierarchyChange;

enum class Axis
{
    Horizontal,
    Vertical
};

inline constexpr Axis BothAxes[] = {Axis::Horizontal, Axis::Vertical};

/// `v.x` or `v.y`.
template <class V>
constexpr auto& Along(V& v, Axis axis)
{
    return axis == Axis::Horizontal ? v.x : v.y;
}

/// A rectangle around its object's position, held by anchors in the parent's rectangle.
///
/// Anchored and local position follow each other, and children follow their parent's size, inside the call. A setter
/// ignores what is no finite number. Below a parent without a rectangle all anchors lie at its origin.
class RectTransform final : public Component
{
public:
    static void Describe(ClassRecord<RectTransform>& c);

    /// Parts of the parent's rectangle, from its lower left.
    Vector2 AnchorMin() const { return m_anchorMin; }
    Vector2 AnchorMax() const { return m_anchorMax; }
    void SetAnchorMin(Vector2 anchor) { Set(m_anchorMin, anchor); }
    void SetAnchorMax(Vector2 anchor) { Set(m_anchorMax, anchor); }
    void SetAnchors(Vector2 min, Vector2 max);
    /// The part of this rectangle that lies at the object's position.
    Vector2 Pivot() const { return m_pivot; }
    void SetPivot(Vector2 pivot) { Set(m_pivot, pivot); }
    /// By how much it is larger than the space between the anchors.
    Vector2 SizeDelta() const { return m_sizeDelta; }
    void SetSizeDelta(Vector2 size) { Set(m_sizeDelta, size); }
    /// The pivot, from the point that lies between the anchors as the pivot does in the rectangle.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 position) { Set(m_anchored, position); }
    Vector3 AnchoredPosition3D() const;
    void SetAnchoredPosition3D(const Vector3& position);
    /// The lower left corner from the lower left anchor, the upper right one from the upper right.
    Vector2 OffsetMin() const;
    Vector2 OffsetMax() const;
    void SetOffsetMin(Vector2 offset) { SetOffsets(offset, OffsetMax()); }
    void SetOffsetMax(Vector2 offset) { SetOffsets(OffsetMin(), offset); }
    void SetOffsets(Vector2 min, Vector2 max);

    /// In the object's own space.
    const Rect& LocalRect() const { return m_rect; }
    Vector2 Size() const { return {m_rect.width, m_rect.height}; }
    void SetSizeWithCurrentAnchors(Axis axis, float size);
    /// Lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> WorldCorners() const;

    /// Null when the parent has none.
    RectTransform* Parent() const;

    // Where a point of the screen, seen through a camera or none (as on a canvas without), meets the rectangle's plane.
    // False and zero when it doesn't.
    bool ScreenToWorld(Vector2 screenPoint, const Camera* camera, Vector3& world) const;
    bool ScreenToLocal(Vector2 screenPoint, const Camera* camera, Vector2& local) const;
    bool ContainsScreenPoint(Vector2 screenPoint, const Camera* camera) const;

    /// For the module's start: keeps rectangles and canvases right when objects are moved in the hierarchy.
    static void FollowHierarchy(const HierarchyChange& change);

private:
    void Created() override;
    // A group above places the active children, and counts with their sizes.
    void Enabled() override;
    void Disabled() override;

    void Set(Vector2& field, Vector2 value);
    Rect ParentRect() const;
    Vector2 ReferencePoint(const Rect& parent) const;
    /// Makes position and rectangle of the fields, here and below.
    void Place(const Rect& parent);

    Vector2 m_anchorMin{0.5f, 0.5f};
    Vector2 m_anchorMax{0.5f, 0.5f};
    Vector2 m_pivot{0.5f, 0.5f};
    Vector2 m_sizeDelta{100, 100};
    Vector2 m_anchored;    // true while the local position is m_reference + m_anchored
    Vector2 m_reference;   // in the parent's space
    Rect m_rect{-50, -50, 100, 100};
    bool m_isPlaced = false;
};

}   // namespace engine
