#pragma once

#include "engine/toolkit/tweens/value_tween.h"

// Neither of these overshoots.
namespace engine {

/// The colour of the object's widget, else of its renderer's own material, else of its light.
class TweenColor final : public ValueTween<Color>
{
public:
    static void Describe(ClassRecord<TweenColor>& c);
    static TweenColor& Begin(GameObject& go, float duration, const Color& color);
    /// What one on this object would drive; none when it has nothing to colour.
    static std::optional<Color> ColorOf(const GameObject& object);
    /// Disables the one on this object, if any, and leaves the colour at `color`.
    static void StopAt(GameObject& object, const Color& color);

    TweenColor() : ValueTween(Color::White()) {}

    Color CurrentValue() override { return ColorOf(Object()).value_or(Color::White()); }
    void SetValue(const Color& color) override;
};

/// The alpha of the object's widget or panel.
class TweenAlpha final : public ValueTween<float>
{
public:
    static void Describe(ClassRecord<TweenAlpha>& c);
    static TweenAlpha& Begin(GameObject& go, float duration, float alpha);

    TweenAlpha() : ValueTween(1) {}

    float CurrentValue() override;
    void SetValue(const float& alpha) override;

private:
    void OnUpdate(float factor, bool) override { SetValue(Lerp(from, to, factor)); }
};

}   // namespace engine
