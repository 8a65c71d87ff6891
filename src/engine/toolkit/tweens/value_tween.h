#pragma once

#include "engine/toolkit/tweens/ui_tweener.h"

namespace engine {

/// A tween of one value between two ends. A class says where the value is, and describes itself:
///
///     class TweenIntensity final : public ValueTween<float>
///     {
///     public:
///         static void Describe(ClassRecord<TweenIntensity>& c);   // DescribeEnds, DescribeValue, DescribeBegin
///         float CurrentValue() override;
///         void SetValue(const float& value) override;
///     };
///
///     TweenIntensity::BeginTo<TweenIntensity>(lamp, 0.5f, 2);
template <class T>
class ValueTween : public UITweener
{
public:
    /// Begins a Self on the object from the present value. With a duration of 0 or less it applies the end at once and
    /// is disabled, without a call of `onFinished`.
    template <class Self>
    static Self& BeginTo(GameObject& go, float duration, const T& target)
    {
        Self& tween = UITweener::Begin<Self>(go, duration);
        tween.SetStartToCurrentValue();
        tween.to = target;
        if (!(duration > 0)) {
            tween.Sample(1, true);
            tween.SetEnabled(false);
        }
        return tween;
    }

    virtual T CurrentValue() = 0;
    virtual void SetValue(const T& value) = 0;

    void SetStartToCurrentValue() override { from = CurrentValue(); }
    void SetEndToCurrentValue() override { to = CurrentValue(); }
    void SetCurrentValueToStart() { SetValue(from); }
    void SetCurrentValueToEnd() { SetValue(to); }

    T from;
    T to;

protected:
    /// The default of both ends.
    explicit ValueTween(const T& ends = {}) : from(ends), to(ends) {}

    /// Overshoots with its curve. One that must not overrides this with Lerp.
    void OnUpdate(float factor, bool) override
    {
        if constexpr (requires { from* factor + to* factor; })
            SetValue(from * (1 - factor) + to * factor);
        else
            SetValue(Lerp(from, to, factor));
    }

    /// The parent class, `from`, `to` and the copy operations.
    template <class Self>
    static void DescribeEnds(ClassRecord<Self>& c)
    {
        c.template Parent<UITweener>();
        c.Field("from", &ValueTween::from);
        c.Field("to", &ValueTween::to);
        c.Method("SetCurrentValueToStart", [](Self& self) { self.SetCurrentValueToStart(); });
        c.Method("SetCurrentValueToEnd", [](Self& self) { self.SetCurrentValueToEnd(); });
    }
    /// The value, under this name.
    template <class Self>
    static void DescribeValue(ClassRecord<Self>& c, const std::string& name = "value")
    {
        c.Computed(
            name, [](Self& self) { return self.CurrentValue(); }, [](Self& self, T value) { self.SetValue(value); });
    }
    /// BeginTo, as "Begin".
    template <class Self>
    static void DescribeBegin(ClassRecord<Self>& c)
    {
        c.Static("Begin",
                 [](GameObject& go, float duration, T target) { return &BeginTo<Self>(go, duration, target); });
    }
};

}   // namespace engine
