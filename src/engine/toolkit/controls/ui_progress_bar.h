#pragma once

#include "engine/toolkit/current_sender.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

enum class BarDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom
};

/// Shows a value by its foreground: a filled sprite by its fill amount, any other widget by its size. The rectangle
/// that the foreground was authored with is the full bar, the track; so is a size that it is given later.
class UIProgressBar : public Component, public CurrentSender<UIProgressBar>
{
public:
    static void Describe(ClassRecord<UIProgressBar>& c);

    EventDelegates onChange;

    /// From MinValue to MaxValue. What isn't finite is ignored.
    float GetValue() const { return Clamped(m_value); }
    void SetValue(float value) { ChangeNumber(m_value, value); }
    float MinValue() const { return m_min; }
    float MaxValue() const { return m_max; }
    void SetMinValue(float value) { ChangeNumber(m_min, value); }
    void SetMaxValue(float value) { ChangeNumber(m_max, value); }
    /// The value as 0 to 1.
    float Factor() const;
    void SetFactor(float factor) { SetValue(m_min + factor * (m_max - m_min)); }

    UIWidget* ForegroundWidget() const { return m_foreground.Get(); }
    void SetForegroundWidget(UIWidget* widget);
    Handle<engine::Transform> thumb;   // is put where the value lies on the track
    BarDirection fillDirection = BarDirection::LeftToRight;

    /// Sets the value to `start`. With `isAuto` it then runs to `end` in `time` seconds of game time.
    void AutoProgress(bool isAuto, float start, float end, float time);
    /// Shows the value now, as every change of it does.
    void ForceUpdate();

protected:
    /// A rectangle in the space of a transform.
    struct Track
    {
        const engine::Transform* space;
        Box2 box;
    };
    /// Without a foreground, the rectangle of its own object's widget; none without that.
    std::optional<Track> GetTrack() const;
    /// Where a point lies along the track: 0 at its start, 1 at its end.
    float AlongTrack(const Track& track, Vector2 point) const;
    /// The part of the track that a handle takes which moves along it; none for a bar that fills.
    virtual std::optional<float> HandleSize() const { return {}; }

    void Created() override { m_isLoaded = true; }
    void Start() override { ForceUpdate(); }
    void Update(float dt) override;

private:
    float Clamped(float value) const { return std::max(m_min, std::min(value, m_max)); }
    void ChangeNumber(float& member, float value);
    /// The part of the track's box between two places along it.
    Box2 Stretch(const Box2& box, float from, float to) const;
    void ShowForeground(const Track& track, float from, float to);

    float m_value = 0;
    float m_min = 0;
    float m_max = 1;
    Handle<UIWidget> m_foreground;
    Vector4 m_cut;             // units that the foreground lacks of the track: left, bottom, right, top
    Vector2 m_shownSize;       // that this has left to it
    bool m_isLoaded = false;   // before, fields come in any order

    float m_autoEnd = 0;
    float m_autoRate = 0;   // a second
    float m_autoTime = 0;   // seconds that remain
};

/// A bar that is set by pressing and dragging: on its own collider, or on those of its foreground and thumb.
class UISlider : public UIProgressBar
{
public:
    static void Describe(ClassRecord<UISlider>& c);

protected:
    void Start() override;

private:
    void OnPress(bool isPressed, bool isOnThumb);
    void OnDrag();
    void ListenTo(GameObject& part, bool isThumb);
    /// Where the running event lies along the track; none when it isn't for this slider.
    std::optional<float> EventPlace() const;

    float m_grab = 0;   // from the middle of the handle to where it is held, as a part of the track
};

/// A slider whose foreground is a handle of `BarSize` that moves along the track.
class UIScrollBar final : public UISlider
{
public:
    static void Describe(ClassRecord<UIScrollBar>& c);

    /// A part of the track, 0 to 1.
    float BarSize() const { return m_barSize; }
    void SetBarSize(float size);

private:
    std::optional<float> HandleSize() const override { return m_barSize; }

    float m_barSize = 1;
};

}   // namespace engine
