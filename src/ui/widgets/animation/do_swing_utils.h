#pragma once

#include "engine/canvas/canvas.h"
#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/controls/slider.h"
#include "engine/canvas/graphics/image.h"
#include "engine/tweens/transform_tweens.h"
#include "script/lua_callback.h"

namespace ui {

using namespace engine;

/// The scripts' tweens. Durations are seconds, and the ease is out-quadratic where none is named.
///
/// Callbacks are optional and called at most once, without arguments: on completion, unless said otherwise.
struct DOSwingUtils
{
    using Callback = script::LUACALLBACKFUNC;
    using TweenerRef = std::shared_ptr<Tweener>;
    using SequenceRef = std::shared_ptr<Sequence>;

    static void Describe(ClassRecord<DOSwingUtils>& c);

    // These do nothing for null, and return their first argument.

    /// -1: endless.
    static void SetLoops(Tween* tween, int loops);
    static SequenceRef Append(SequenceRef sequence, std::shared_ptr<Tween> tweener);
    static SequenceRef AppendInterval(SequenceRef sequence, float seconds);
    static SequenceRef AppendCallback(SequenceRef sequence, Callback callback);
    /// In place of the callback that the tween was made with.
    static std::shared_ptr<Tween> AddOnComplete(std::shared_ptr<Tween> tween, Callback callback);

    static TweenerRef AnchorPos(RectTransform& rect, Vector2 end, float duration, Callback callback);
    /// Linear.
    static TweenerRef AnchorX(RectTransform& rect, float end, float duration, Callback callback);
    static TweenerRef AnchorY(RectTransform& rect, float end, float duration, Callback callback);
    static TweenerRef SizeDelta(RectTransform& rect, Vector2 end, float duration, Callback callback);

    static TweenerRef AnchorWorldPos(Transform& transform, const Vector3& end, float duration, Callback callback);
    static void Jump(Transform& transform, const Vector3& end, float duration, float power, int jumps,
                     Callback callback);
    static TweenerRef Scale(Transform& transform, const Vector3& scale, float duration);
    static void ScaleY(Transform& transform, float scale, float duration, Callback callback);
    /// The shortest way, in unscaled time.
    static TweenerRef Rotate(Transform& transform, const Vector3& angles, float duration);
    static TweenerRef ShakeRotation(Transform& transform, const Vector3& strength, float duration, int vibrato,
                                    float randomness);
    static void ShakePosition(Transform& transform, float strength, float duration, Callback callback);

    /// The object's canvas group, which is added when there is none. In-out-quadratic.
    static TweenerRef Fade(Transform& transform, float alpha, float duration, Callback callback);
    /// Null without a group.
    static TweenerRef FadeOptimized(CanvasGroup* group, float alpha, float duration, Callback callback);
    /// The vertical one if the view scrolls vertically, else the horizontal one. Linear.
    static TweenerRef NormalizedPos(ScrollView& view, float end, float duration, Callback callback);

    // With `loops` -1 these go back and forth for ever, linearly unless an ease is given; other loops are incremental.

    static TweenerRef FillAmount(Image& image, float end, float duration, int loops, Callback callback);
    /// Out-elastic. The callback of these two is called at the end of the first loop.
    static TweenerRef SliderValue(Slider& slider, float end, float duration, int loops, Callback callback);
    static TweenerRef SliderValueWithEase(Slider& slider, float end, float duration, int loops, Ease ease,
                                          Callback callback);
};

}   // namespace ui
