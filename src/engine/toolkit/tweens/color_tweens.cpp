/*
 * Reads and writes the colour or alpha that a tween drives on its object. ColorOf and
 * TweenColor::SetValue look for a widget, then a renderer with a material, then a light; both must
 * keep that order, or a tween would read one thing and colour another.
 */
#include "engine/toolkit/tweens/color_tweens.h"

#include "engine/render/light.h"
#include "engine/render/renderer.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace engine {

void TweenColor::Describe(ClassRecord<TweenColor>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
    DescribeBegin(c);
}

TweenColor& TweenColor::Begin(GameObject& go, float duration, const Color& color)
{
    return BeginTo<TweenColor>(go, duration, color);
}

std::optional<Color> TweenColor::ColorOf(const GameObject& object)
{
    if (const auto* widget = object.Get<UIWidget>())
        return widget->GetColor();
    // A renderer without a material is passed over, so a light on the same object can still
    // answer.
    if (const auto* renderer = object.Get<Renderer>(); renderer && renderer->SharedMaterial())
        return renderer->SharedMaterial()->MainColor();
    if (const auto* light = object.Get<Light>())
        return light->color;
    return {};
}

// Without a TweenColor on the object the colour stays as it is; a disabled one still sets it.
void TweenColor::StopAt(GameObject& object, const Color& color)
{
    if (auto* tween = object.Get<TweenColor>()) {
        tween->SetValue(color);
        tween->SetEnabled(false);
    }
}

void TweenColor::SetValue(const Color& color)
{
    // One sum tests all four channels, as a NaN or an infinity in any of them carries through.
    if (!IsFinite(color.r + color.g + color.b + color.a))
        return;
    if (auto* widget = Object().Get<UIWidget>())
        widget->SetColor(color);
    else if (auto* renderer = Object().Get<Renderer>(); renderer && renderer->SharedMaterial())
        renderer->OwnMaterial()->SetMainColor(color);
    else if (auto* light = Object().Get<Light>())
        light->color = color;
}

void TweenAlpha::Describe(ClassRecord<TweenAlpha>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
    DescribeBegin(c);
}

TweenAlpha& TweenAlpha::Begin(GameObject& go, float duration, float alpha)
{
    return BeginTo<TweenAlpha>(go, duration, alpha);
}

float TweenAlpha::CurrentValue()
{
    // Without a widget or panel it reads as opaque, and SetValue does nothing.
    const auto* rect = Object().Get<UIRect>();
    return rect ? rect->Alpha() : 1;
}

void TweenAlpha::SetValue(const float& alpha)
{
    if (auto* rect = Object().Get<UIRect>(); rect && IsFinite(alpha))
        rect->SetAlpha(alpha);
}

}   // namespace engine
