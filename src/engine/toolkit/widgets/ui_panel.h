#pragma once

#include "engine/core/event_list.h"
#include "engine/render/textures/texture.h"
#include "engine/toolkit/widgets/panel_content.h"
#include "engine/toolkit/widgets/ui_rect.h"

namespace engine {

enum class UIClipping
{
    None,
    TextureMask,   // the alpha of `clipTexture`, stretched over the region
    SoftClip
};

/// Draws the widgets below it, down to the next panels. Panels are drawn by depth, by the cameras that have a UIViewer
/// and show the layer of the panel's object. The clips of all panels above apply too.
///
/// Moving a panel or its clip region changes no vertex.
class UIPanel final : public UIRect
{
public:
    static void Describe(ClassRecord<UIPanel>& c);

    /// The nearest one on the object or above it, enabled or not; null when there is none.
    static UIPanel* Above(const GameObject* object);
    UIPanel* ParentPanel() const { return Above(Object().Parent()); }

    int Depth() const { return m_depth; }
    void SetDepth(int depth) { m_depth = depth; }
    /// The order of drawing: by depth, then by age.
    bool IsDrawnBefore(const UIPanel& other) const;

    UIClipping clipping = UIClipping::None;
    Vector2 clipSoftness;   // units over which a soft clip fades, inside its edges
    AssetRef<Texture> clipTexture;
    bool HasClipping() const { return clipping != UIClipping::None; }

    /// Centre x and y, width, height, in the panel's space.
    const Vector4& ClipRegion() const { return m_clipRegion; }
    void SetClipRegion(const Vector4& region);
    Vector2 ClipOffset() const { return m_clipOffset; }
    void SetClipOffset(Vector2 offset);
    /// The region, moved by the offset.
    Vector4 FinalClipRegion() const;
    /// Called when the region or the offset has changed.
    EventList<UIPanel&> onClipMove;

    /// The final clip region; without clipping, the screen.
    Box2 LocalBox() override;
    /// The world corners of the first clipping panel from here up, cut by those of its parent panel.
    std::optional<Corners> getClipRect();
    /// The intersection of two upright rectangles, at z = 0; all zero when they don't overlap.
    static Corners RectCross(const Corners& a, const Corners& b);

    /// Whether a point lies inside the clip regions of this panel and all above.
    bool IsVisible(const Vector3& worldPoint) const;
    /// Whether a part of the widget's rectangle does.
    bool IsVisible(UIWidget& widget) const;

    /// The shortest way that brings a box of the panel's space inside LocalBox less the softness. A box that is larger
    /// is made to cover it.
    Vector2 CalculateConstrainOffset(const Box2& box);
    /// Moves the object that way, by the bounds of its widgets. Returns whether it had to.
    bool ConstrainTargetToBounds(engine::Transform& target);

    /// In the order of drawing, as of the last Layout phase.
    std::span<const Handle<UIDrawCall>> DrawCalls() const { return m_content.DrawCalls(); }

private:
    friend class ToolkitUpdate;
    friend class UIWidget;

    void Enabled() override;
    void Disabled() override;
    void Created() override;
    void Destroyed() override;
    void Place(const Box2& box) override;
    Box2 PlaceInParent() override;
    Box2 ClipBox() const;
    Box2 ScreenBox() const;
    /// Brings the draw calls up to date and gives them the queues from `renderQueue` on.
    void UpdateDrawCalls(int& renderQueue, bool checkSources);
    PanelView View() const;

    int m_depth = 0;
    Vector4 m_clipRegion{0, 0, 300, 200};
    Vector2 m_clipOffset;
    bool m_isGone = false;   // it is being destroyed
    PanelContent m_content;
};

}   // namespace engine
