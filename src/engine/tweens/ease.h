#pragma once

namespace engine {

/// How a tween gets from its start to its end. Scripts pass the numbers.
enum class Ease
{
    Unset,   // as OutQuad
    Linear,
    // clang-format off
    InSine, OutSine, InOutSine,
    InQuad, OutQuad, InOutQuad,
    InCubic, OutCubic, InOutCubic,
    InQuart, OutQuart, InOutQuart,
    InQuint, OutQuint, InOutQuint,
    InExpo, OutExpo, InOutExpo,
    InCirc, OutCirc, InOutCirc,
    InElastic, OutElastic, InOutElastic,
    InBack, OutBack, InOutBack,
    InBounce, OutBounce, InOutBounce,
    Flash,                           // to the end and back in straight legs
    InFlash, OutFlash, InOutFlash,   // each leg eased quadratically
    // clang-format on
};

inline constexpr float DefaultOvershoot = 1.70158f;

/// The progress at `t`, the part of the time that has passed: exactly 0 up to 0 and exactly 1 from 1 on. A number that
/// is no ease counts as Unset.
///
/// `overshoot`: how far the back eases swing out; rounded up to an odd number, the legs of the flash eases.
/// `period`: of one swing of the elastic eases, as a part of the time; 0 is 0.3, and 0.45 for InOutElastic.
float EaseAt(Ease ease, float t, float overshoot = DefaultOvershoot, float period = 0);

}   // namespace engine
