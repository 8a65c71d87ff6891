/*
 * Turns the passed part of a tween's time into its progress, without keeping any state. EaseAt
 * settles the ends, the plain eases and the flashes first. The rest it derives from one rising
 * curve per family, which it uses directly, mirrored, or as two halves.
 */
#include "engine/tweens/ease.h"

#include <cmath>
#include <numbers>

namespace engine {

namespace {

/// The eases come in threes, in this order: a curve as it is, mirrored, and half of each.
enum class EaseCurve
{
    // The order must match that of Ease, because EaseAt casts to it: InBack is 24 places after
    // InSine, and 24 / 3 = 8 is Back.
    Sine,
    Quad,
    Cubic,
    Quart,
    Quint,
    Expo,
    Circ,
    Elastic,
    Back,
    Bounce
};

float BounceOut(float t)
{
    // A parabola with its lowest point at `middle`. As 7.5625 is 2.75 squared, the arcs meet at
    // exactly 1: at t = 2 / 2.75 the second gives 0.25 + 0.75.
    auto arc = [t](float middle, float height) { return 7.5625f * (t - middle) * (t - middle) + height; };
    return t < 1 / 2.75f      ? arc(0, 0)
           : t < 2 / 2.75f    ? arc(1.5f / 2.75f, 0.75f)
           : t < 2.5f / 2.75f ? arc(2.25f / 2.75f, 0.9375f)
                              : arc(2.625f / 2.75f, 0.984375f);
}

float EaseIn(EaseCurve curve, float t, float overshoot, float period)
{
    constexpr float pi = std::numbers::pi_v<float>;
    switch (curve) {
    case EaseCurve::Sine:
        return 1 - std::cos(t * pi / 2);
    case EaseCurve::Quad:
        return t * t;
    case EaseCurve::Cubic:
        return t * t * t;
    case EaseCurve::Quart:
        return t * t * t * t;
    case EaseCurve::Quint:
        return t * t * t * t * t;
    case EaseCurve::Expo:
        return std::exp2(10 * (t - 1));
    case EaseCurve::Circ:
        return 1 - std::sqrt(1 - t * t);
    case EaseCurve::Elastic:
        return std::exp2(10 * (t - 1)) * std::cos((t - 1) * 2 * pi / period);
    case EaseCurve::Back:
        return t * t * ((overshoot + 1) * t - overshoot);
    case EaseCurve::Bounce:
        return 1 - BounceOut(1 - t);
    }
    return t;
}

float FlashAt(Ease ease, float t, float overshoot)
{
    static constexpr Ease legEases[] = {Ease::Linear, Ease::InQuad, Ease::OutQuad, Ease::InOutQuad};
    // An odd number of legs ends at 1 and not back at 0. An overshoot of 4 gives 5 legs, the
    // default gives 3.
    const float legs = overshoot > 1 ? 2 * std::ceil((overshoot - 1) / 2) + 1 : 1;
    const float leg = std::floor(t * legs);
    const float progress = EaseAt(legEases[static_cast<int>(ease) - static_cast<int>(Ease::Flash)], t * legs - leg);
    // Odd legs run backwards: with 3 legs, Flash at 0.4 is 0.2 into leg 1 and gives 0.8.
    return std::fmod(leg, 2.0f) == 0 ? progress : 1 - progress;
}

}   // namespace

float EaseAt(Ease ease, float t, float overshoot, float period)
{
    // Phrased so that NaN fails the test, too, and gives 0.
    if (!(t > 0 && t < 1))
        return t >= 1 ? 1 : 0;
    if (ease == Ease::Linear)
        return t;
    if (ease <= Ease::Unset || ease > Ease::InOutFlash)
        return t * (2 - t);
    if (ease >= Ease::Flash)
        return FlashAt(ease, t, overshoot);

    // OutCubic is number 7: 7 / 3 = 2 is Cubic, and the remainder 1 means mirrored.
    const int number = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const auto curve = static_cast<EaseCurve>(number / 3);
    const bool isIn = number % 3 == 0, isOut = number % 3 == 1;
    if (period == 0)
        period = isIn || isOut ? 0.3f : 0.45f;
    if (isIn)
        return EaseIn(curve, t, overshoot, period);
    if (isOut)
        return 1 - EaseIn(curve, 1 - t, overshoot, period);
    overshoot *= 1.525f;   // so that each half swings out as far as a whole one
    // InOutQuad at 0.25 gives 0.5 squared, halved: 0.125. At 0.75 it gives 0.875.
    return t < 0.5f ? EaseIn(curve, 2 * t, overshoot, period) / 2 : 1 - EaseIn(curve, 2 - 2 * t, overshoot, period) / 2;
}

}   // namespace engine
