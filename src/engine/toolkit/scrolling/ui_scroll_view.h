#pragma once

#include "engine/toolkit/controls/ui_progress_bar.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

enum class UIMovement
{
    Horizontal,
    Vertical,
    Free
};

/// Scrolls the widgets of the clipping panel on its object. It moves that object and shifts the panel's clip offset the
/// opposite way, so no widget changes. Drags and the wheel come from a UIScrollDragArea below it.
///
/// A *drag amount* runs from 0, with the content's left or top edge in view, to 1.
class UIScrollView final : public Component
{
public:
    static void Describe(ClassRecord<UIScrollView>& c);

    /// The nearest one on the object or above it; null when there is none.
    static UIScrollView* Above(const GameObject& object);
    /// Moves the object by a way in its parent's space, and its panel's clip offset back.
    static void MovePanel(GameObject& object, const Vector3& way);

    UIMovement movement = UIMovement::Horizontal;
    UIPivot contentPivot = UIPivot::TopLeft;   // where ResetPosition puts the content, and where small content rests
    bool restrictWithinPanel = true;           // content that is dragged past an end springs back
    float momentumAmount = 1;                  // how much of a drag's speed goes on after it; 0: none
    float scrollWheelFactor = 60;              // units a notch
    Handle<UIProgressBar> horizontalScrollBar;
    Handle<UIProgressBar> verticalScrollBar;

    /// An object whose children belong to the content also while they are switched off for being out of view.
    Handle<engine::Transform> culledRows;

    /// Shows the content at its pivot, at once.
    void ResetPosition();
    /// Gives the view above the object that pivot and resets it: at the end of this frame and of the next, after all layouts.
    static Job ResetAtFrameEnds(Handle<GameObject> object, UIPivot pivot);
    void SetDragAmount(float x, float y, bool updateScrollbars);
    /// The same by distances from the left and top edge.
    void SetDragDistance(float dx, float dy, bool updateScrollbars);
    /// The local positions that these two would give.
    Vector3 CalcPosByDragAmount(float x, float y);
    Vector3 CalcPosByDragDistance(float dx, float dy);
    /// Springs the shortest way that brings the target's widgets into view.
    void DragToMakeVisible(const engine::Transform& target, float strength);
    /// Brings content back that lies past an end. Returns whether it had to.
    bool RestrictWithinBounds(bool instant);
    void UpdateScrollbars(bool recalculateBounds);

    /// The panel's final clip region, as centre and size or as a box; zero without a panel.
    Vector4 GetRealClip() const;
    Bounds GetClipBounds() const;

    // For a UIScrollDragArea, during the event camera's events.
    /// Returns false while another finger holds it.
    bool Press();
    void Drag();
    void Release();
    void Scroll(float notches);

    /// Ends the motion that goes on after a drag.
    void EndGlide() { m_velocity = {}; }

private:
    void Start() override;
    void Late(float dt) override;
    void Disabled() override;

    UIPanel* Panel() const { return Object().Get<UIPanel>(); }
    /// Around the widgets that show when it does, in its own space. Measured once for a whole drag and what follows it.
    const Box2& Content(bool recalculate);
    /// The clip region less its soft edges.
    Box2 Window() const;
    /// By how much the content is larger than that; below 0 where it is smaller.
    Vector2 Overhang(bool recalculate) { return Content(recalculate).Size() - Window().Size(); }
    /// 0 along an axis that doesn't scroll.
    Vector2 AlongMovement(Vector2 way) const;
    // Ways to move the content by, in its own space.
    Vector2 WayToAmount(Vector2 amount);
    Vector2 WayBackInside();
    Vector2 AmountsOf(float dx, float dy);
    Vector3 PositionAfter(Vector2 way) const;
    void Move(Vector2 way);
    void Stop();
    /// Subscribes to bars that are new, and shows its state on them.
    void FollowBars();
    void OnScrollBar();

    Box2 m_content;
    std::optional<Vector2> m_grip;   // the point of the content that is held
    bool m_isPressed = false;
    Vector2 m_dragged;               // in this frame
    Vector2 m_moved;                 // by others than the finger, since its last drag
    Vector2 m_velocity;              // units a second
    bool m_wasInterrupted = false;   // switched off during a drag or a glide, so maybe past an end
    bool m_isSettingBars = false;
    std::array<Handle<UIProgressBar>, 2> m_followedBars;
};

/// On a collider: passes its presses, drags and the wheel to a scroll view, which follows the first finger only.
class UIScrollDragArea final : public Component
{
public:
    static void Describe(ClassRecord<UIScrollDragArea>& c);

    Handle<UIScrollView> scrollView;   // none: the nearest one above

private:
    /// Null while either is switched off.
    UIScrollView* View() const;
    void OnPress(bool isPressed);
    void OnDrag();
    void LetGo();
    void Disabled() override { LetGo(); }

    Handle<UIScrollView> m_pressed;
    int m_touchId = 0;   // of the finger that holds it
};

}   // namespace engine
