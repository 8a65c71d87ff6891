#pragma once

#include "engine/canvas/events/event.h"
#include "engine/canvas/events/handlers.h"
#include "engine/canvas/graphics/graphic.h"

namespace engine {

enum class SelectionState
{
    Normal,
    Highlighted,   // under a pointer, or selected
    Pressed,
    Disabled
};

/// How a control shows its state.
enum class SelectableTransition
{
    None,
    ColorTint
};

/// The base of controls: can be pressed and selected, and shows that by tinting a graphic.
class Selectable : public CanvasBehaviour,
                   public PointerDownHandler,
                   public PointerUpHandler,
                   public PointerEnterHandler,
                   public PointerExitHandler,
                   public SelectHandler,
                   public DeselectHandler,
                   public MoveHandler
{
public:
    static void Describe(ClassRecord<Selectable>& c);

    /// Off: it shows as disabled and does nothing, but still takes the pointer.
    bool IsInteractable() const { return m_interactable; }
    void SetInteractable(bool interactable);
    /// Enabled, active and interactable: what every control tests before it acts.
    bool IsUsable() const { return m_interactable && IsActiveAndEnabled(); }

    /// The graphic on its own object unless one is set.
    Graphic* TargetGraphic() const { return m_target.Get(); }
    void SetTargetGraphic(Graphic* graphic);

    // Seen at the next change of state.
    SelectableTransition transition = SelectableTransition::ColorTint;
    Color normalColor = Color::White();
    Color highlightedColor{0.96f, 0.96f, 0.96f};
    Color pressedColor{0.78f, 0.78f, 0.78f};
    Color disabledColor{0.78f, 0.78f, 0.78f, 0.5f};
    float fadeDuration = 0.1f;   // unscaled seconds

    SelectionState State() const;
    /// Shows a state, whichever it is in, until the next change.
    virtual void DoStateTransition(SelectionState state, bool instant);

    /// Makes it the event system's selected object.
    void Select();
    /// When set, FindSelectable looks only below that object.
    Handle<GameObject> navigationScope;
    /// The nearest usable control that way on the screen; null when there is none. Those that a disabled canvas hides
    /// don't count.
    Selectable* FindSelectable(Vector2 direction) const;

    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;
    void OnPointerEnter(PointerEventData& data) override;
    void OnPointerExit(PointerEventData& data) override;
    void OnSelect(BaseEventData& data) override;
    void OnDeselect(BaseEventData& data) override;
    /// Selects the nearest control that way.
    void OnMove(AxisEventData& data) override;

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    void ShowState(bool instant = false);

private:
    Vector2 ScreenCenter() const;

    Handle<Graphic> m_target;
    bool m_interactable = true;
    bool m_isSelected = false;
    int m_pointersInside = 0;
    int m_pointersDown = 0;
    std::size_t m_place = SIZE_MAX;   // among the enabled ones
};

}   // namespace engine
