/*
 * Starts tweens for scripts and lets them chain tweens into sequences. Most of the functions build
 * a tween from a getter, a setter and an end value, then pass it through Completing, which sets
 * the ease and the callback. Looping goes before that where a loop count is taken. Script
 * callbacks are wrapped by CalledOnce on their way to a tween or sequence. The functions for
 * sequences return the sequence they were given, so that calls can be nested.
 */
#include "ui/widgets/animation/do_swing_utils.h"

namespace ui {

namespace {

using TweenerRef = DOSwingUtils::TweenerRef;
using SequenceRef = DOSwingUtils::SequenceRef;

// An empty script function becomes an empty callback. Otherwise the function is held by a shared
// pointer: copies of the callback then share one function, and CallOnce counts for all of them
// together.
Tween::Callback CalledOnce(script::LUACALLBACKFUNC callback)
{
    if (!callback)
        return {};
    return [held = std::make_shared<script::LUACALLBACKFUNC>(std::move(callback))] { held->CallOnce(); };
}

// Writes the ease even when none is named, so Unset replaces whatever the tween had. The tween is
// changed in place and returned for convenience.
TweenerRef Completing(TweenerRef tween, script::LUACALLBACKFUNC callback, Ease ease = Ease::Unset)
{
    tween->ease = ease;
    tween->OnComplete(CalledOnce(std::move(callback)));
    return tween;
}

// Sets the kind of loop along with the count: endless loops go back and forth, and all other
// counts are incremental. The public SetLoops changes the count alone.
TweenerRef Looping(TweenerRef tween, int loops)
{
    tween->SetLoops(loops);
    tween->loopType = loops == Tween::Endless ? LoopType::Yoyo : LoopType::Incremental;
    return tween;
}

/// One component of a vector; the other is left to whoever else moves it.
template <class Owner, class Get, class Set>
TweenerRef TweenAxis(Owner& owner, Get get, Set set, Axis axis, float end, float duration)
{
    // The getter and setter are captured by value, as the tween goes on using them after TweenAxis
    // has returned.
    auto getAxis = [get, axis](Owner& o) {
        const Vector2 vector = (o.*get)();
        return Along(vector, axis);
    };
    // Reads the whole vector again at each step and changes one component. If this tween sets x to
    // 5 while another has just moved y to 30, it writes (5, 30) and not the y from its own start.
    auto setAxis = [get, set, axis](Owner& o, float value) {
        Vector2 vector = (o.*get)();
        Along(vector, axis) = value;
        (o.*set)(vector);
    };
    return Tweens::To(owner, getAxis, setAxis, end, duration);
}

TweenerRef TweenAnchorAxis(RectTransform& rect, Axis axis, float end, float duration)
{
    return TweenAxis(rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, axis, end, duration);
}

}   // namespace

void DOSwingUtils::Describe(ClassRecord<DOSwingUtils>& c)
{
    c.Static("SetLoops", &SetLoops);
    c.Static("GetSequence", &Tweens::NewSequence);
    c.Static("Append", &Append);
    c.Static("AppendInterval", &AppendInterval);
    c.Static("AppendCallback", &AppendCallback);
    c.Static("AddOnComplete", &AddOnComplete);
    c.Static("AnchorPos", &AnchorPos);
    c.Static("AnchorX", &AnchorX);
    c.Static("AnchorY", &AnchorY);
    c.Static("SizeDelta", &SizeDelta);
    c.Static("AnchorWorldPos", &AnchorWorldPos);
    // Move and LocalMove are bound straight to the engine's functions, so they pass through
    // neither Completing nor CalledOnce.
    c.Static("Move", &TweenWorldPosition);
    c.Static("LocalMove", &TweenLocalPosition);
    c.Static("Jump", &Jump);
    c.Static("Scale", &Scale);
    c.Static("ScaleY", &ScaleY);
    c.Static("Rotate", &Rotate);
    c.Static("ShakeRotation", &ShakeRotation);
    c.Static("ShakePosition", &ShakePosition);
    c.Static("Fade", &Fade);
    c.Static("FadeOptimized", &FadeOptimized);
    c.Static("NormalizedPos", &NormalizedPos);
    c.Static("FillAmount", &FillAmount);
    c.Static("SliderValue", &SliderValue);
    c.Static("SliderValueWithEase", &SliderValueWithEase);
}

void DOSwingUtils::SetLoops(Tween* tween, int loops)
{
    // Leaves loopType as it is, unlike Looping.
    if (tween)
        tween->SetLoops(loops);
}

SequenceRef DOSwingUtils::Append(SequenceRef sequence, std::shared_ptr<Tween> tweener)
{
    // A null tween is skipped and the sequence still returned, so the null that FadeOptimized
    // gives without a group doesn't break a chain.
    if (sequence && tweener)
        sequence->Append(std::move(tweener));
    return sequence;
}

SequenceRef DOSwingUtils::AppendInterval(SequenceRef sequence, float seconds)
{
    // A null sequence is passed through, so the calls nested around this one get null as well and
    // do nothing.
    if (sequence)
        sequence->AppendInterval(seconds);
    return sequence;
}

SequenceRef DOSwingUtils::AppendCallback(SequenceRef sequence, Callback callback)
{
    if (sequence)
        sequence->AppendCallback(CalledOnce(std::move(callback)));
    return sequence;
}

std::shared_ptr<Tween> DOSwingUtils::AddOnComplete(std::shared_ptr<Tween> tween, Callback callback)
{
    if (tween)
        tween->OnComplete(CalledOnce(std::move(callback)));
    return tween;
}

TweenerRef DOSwingUtils::AnchorPos(RectTransform& rect, Vector2 end, float duration, Callback callback)
{
    auto tween = Tweens::To(rect, &RectTransform::AnchoredPosition, &RectTransform::SetAnchoredPosition, end, duration);
    return Completing(tween, std::move(callback));
}

TweenerRef DOSwingUtils::AnchorX(RectTransform& rect, float end, float duration, Callback callback)
{
    return Completing(TweenAnchorAxis(rect, Axis::Horizontal, end, duration), std::move(callback), Ease::Linear);
}

// Can run beside AnchorX on the same rectangle, since each writes back only its own component. The
// ease is left unset here, whereas AnchorX is linear.
TweenerRef DOSwingUtils::AnchorY(RectTransform& rect, float end, float duration, Callback callback)
{
    return Completing(TweenAnchorAxis(rect, Axis::Vertical, end, duration), std::move(callback));
}

TweenerRef DOSwingUtils::SizeDelta(RectTransform& rect, Vector2 end, float duration, Callback callback)
{
    auto tween = Tweens::To(rect, &RectTransform::SizeDelta, &RectTransform::SetSizeDelta, end, duration);
    return Completing(tween, std::move(callback));
}

TweenerRef DOSwingUtils::AnchorWorldPos(Transform& transform, const Vector3& end, float duration, Callback callback)
{
    return Completing(TweenWorldPosition(transform, end, duration), std::move(callback));
}

void DOSwingUtils::Jump(Transform& transform, const Vector3& end, float duration, float power, int jumps,
                        Callback callback)
{
    // Sets only the callback and leaves the ease as TweenJump made it. Scripts get no tween back,
    // so they can't append a jump to a sequence.
    TweenJump(transform, end, power, jumps, duration)->OnComplete(CalledOnce(std::move(callback)));
}

TweenerRef DOSwingUtils::Scale(Transform& transform, const Vector3& scale, float duration)
{
    return TweenLocalScale(transform, scale, duration);
}

void DOSwingUtils::ScaleY(Transform& transform, float scale, float duration, Callback callback)
{
    Completing(TweenLocalScaleY(transform, scale, duration), std::move(callback));
}

TweenerRef DOSwingUtils::Rotate(Transform& transform, const Vector3& angles, float duration)
{
    auto tween = TweenWorldRotation(transform, angles, duration);
    // Unscaled time lets the rotation go on at its normal speed while the game's time is slowed or
    // stopped.
    tween->isUnscaled = true;
    return tween;
}

TweenerRef DOSwingUtils::ShakeRotation(Transform& transform, const Vector3& strength, float duration, int vibrato,
                                       float randomness)
{
    return TweenShakeRotation(transform, {strength, vibrato, randomness}, duration);
}

void DOSwingUtils::ShakePosition(Transform& transform, float strength, float duration, Callback callback)
{
    // The single strength is used for all three axes: 2 becomes (2, 2, 2). Vibrato and randomness
    // are fixed here, while ShakeRotation takes them from the script.
    const Shake shake{.strength = Vector3::One() * strength, .vibrato = 10, .randomness = 90};
    Completing(TweenShakePosition(transform, shake, duration), std::move(callback));
}

TweenerRef DOSwingUtils::Fade(Transform& transform, float alpha, float duration, Callback callback)
{
    // GetOrAdd supplies a group in any case, so the null result of FadeOptimized doesn't occur on
    // this path.
    return FadeOptimized(&transform.Object().GetOrAdd<CanvasGroup>(), alpha, duration, std::move(callback));
}

TweenerRef DOSwingUtils::FadeOptimized(CanvasGroup* group, float alpha, float duration, Callback callback)
{
    // The callback is dropped along with the tween: without a group it is never called.
    if (!group)
        return nullptr;
    auto tween = Tweens::To(*group, &CanvasGroup::Alpha, &CanvasGroup::SetAlpha, alpha, duration);
    return Completing(tween, std::move(callback), Ease::InOutQuad);
}

TweenerRef DOSwingUtils::NormalizedPos(ScrollView& view, float end, float duration, Callback callback)
{
    // Chosen once, when the tween starts, and captured by value: a later change of the view's
    // `vertical` doesn't switch a running tween to the other axis. A view that scrolls both ways
    // uses the vertical one.
    const Axis axis = view.vertical ? Axis::Vertical : Axis::Horizontal;
    auto get = [axis](ScrollView& v) {
        const Vector2 position = v.NormalizedPosition();
        return Along(position, axis);
    };
    auto set = [axis](ScrollView& v, float position) { v.SetNormalizedPositionAlong(axis, position); };
    return Completing(Tweens::To(view, get, set, end, duration), std::move(callback), Ease::Linear);
}

TweenerRef DOSwingUtils::FillAmount(Image& image, float end, float duration, int loops, Callback callback)
{
    // With -1 loops the fill goes back and forth linearly. With 3 it makes three incremental
    // loops, each eased out-quadratically. The callback waits for completion, which endless loops
    // don't reach by themselves.
    auto tween = Looping(Tweens::To(image, &Image::FillAmount, &Image::SetFillAmount, end, duration), loops);
    return Completing(tween, std::move(callback), loops == Tween::Endless ? Ease::Linear : Ease::OutQuad);
}

TweenerRef DOSwingUtils::SliderValue(Slider& slider, float end, float duration, int loops, Callback callback)
{
    // An endless slider moves evenly, and one with a finite number of loops uses the elastic ease.
    // The rest is left to SliderValueWithEase, so both share its handling of the callback.
    const Ease ease = loops == Tween::Endless ? Ease::Linear : Ease::OutElastic;
    return SliderValueWithEase(slider, end, duration, loops, ease, std::move(callback));
}

TweenerRef DOSwingUtils::SliderValueWithEase(Slider& slider, float end, float duration, int loops, Ease ease,
                                             Callback callback)
{
    auto tween = Looping(Tweens::To(slider, &Slider::Value, &Slider::SetValue, end, duration), loops);
    tween->ease = ease;
    // Bound to the end of a loop rather than to completion, so that it is also called when the
    // loops are endless. Later loops trigger it again, but CalledOnce lets only the first through:
    // 3 loops give one call.
    tween->OnStep(CalledOnce(std::move(callback)));
    return tween;
}

}   // namespace ui
