#pragma once

#include "engine/canvas/controls/selectable.h"

namespace sound {

using namespace engine;

/// Plays a sound at one moment in the life of a control of the canvas.
class ControlSound : public Component,
                     public PointerClickHandler,
                     public PointerDownHandler,
                     public PointerUpHandler,
                     public PointerEnterHandler,
                     public PointerExitHandler,
                     public SelectHandler,
                     public DeselectHandler,
                     public MoveHandler,
                     public SubmitHandler,
                     public CancelHandler
{
public:
    enum class Trigger
    {
        None,
        OnClick,
        OnDown,
        OnUp,
        Custom,   // only by Play
        OnEnable,
        OnDisable,
        OnDestroy
    };

    /// Whether pointers make it play.
    virtual bool CanPlay() { return IsEnabled(); }
    virtual void TryPlaySound() = 0;
    void Play() { TryPlaySound(); }

    void OnPointerClick(PointerEventData&) final { PlayAt(Trigger::OnClick, CanPlay()); }
    void OnPointerDown(PointerEventData&) final { PlayAt(Trigger::OnDown, CanPlay()); }
    void OnPointerUp(PointerEventData&) final { PlayAt(Trigger::OnUp, CanPlay()); }
    // Taken in silence.
    void OnPointerEnter(PointerEventData&) final {}
    void OnPointerExit(PointerEventData&) final {}
    void OnSelect(BaseEventData&) final {}
    void OnDeselect(BaseEventData&) final {}
    void OnMove(AxisEventData&) final {}
    void OnSubmit(BaseEventData&) final {}
    void OnCancel(BaseEventData&) final {}

    std::string audioName;
    Trigger trigger = Trigger::OnClick;

protected:
    template <class T>
    static void DescribeTrigger(ClassRecord<T>& c);

private:
    void Enabled() final { PlayAt(Trigger::OnEnable); }
    void Disabled() final { PlayAt(Trigger::OnDisable); }
    void Destroyed() final { PlayAt(Trigger::OnDestroy); }

    void PlayAt(Trigger moment, bool isAllowed = true);
};

/// Has the scripts play `audioName`, through their global "PlayUISound". Without a name it plays the built-in click.
class QGUIPlaySound final : public ControlSound
{
public:
    static void Describe(ClassRecord<QGUIPlaySound>& c);

    /// Only beside a control that is interactable and enabled.
    bool CanPlay() override;
    void TryPlaySound() override;

    // Of the built-in click.
    float volume = 1;   // 0 to 1
    float pitch = 1;

private:
    Handle<Selectable> mCurSelectableComponent;
};

/// Posts the sound event `audioName`.
class QGUIEventPlaySound final : public ControlSound
{
public:
    static void Describe(ClassRecord<QGUIEventPlaySound>& c);

    void TryPlaySound() override;
};

}   // namespace sound
