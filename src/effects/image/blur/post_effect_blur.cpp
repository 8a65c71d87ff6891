/*
 * Turns the time since it was enabled into a share of `endTime`, looks that up in the curve and
 * writes the amount into the volume's profile. The volume is switched on and off in the same step.
 */
#include "effects/image/blur/post_effect_blur.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "foundation/maths/float_extension.h"

namespace effects {

void Ovik_post_effect_blur::Describe(ClassRecord<Ovik_post_effect_blur>& c)
{
    c.Field("LightCurve", &Ovik_post_effect_blur::LightCurve);
    c.Field("GraphIntensityMultiplier", &Ovik_post_effect_blur::GraphIntensityMultiplier);
    c.Field("IsLoop", &Ovik_post_effect_blur::IsLoop);
    c.Field("canUpdate", &Ovik_post_effect_blur::canUpdate);
    c.Field("beginTime", &Ovik_post_effect_blur::beginTime);
    c.Field("endTime", &Ovik_post_effect_blur::endTime);
}

void Ovik_post_effect_blur::Created()
{
    post_vol = Object().Get<PostVolume>();
    if (post_vol)
        _blur = post_vol->profile;
}

void Ovik_post_effect_blur::Enabled()
{
    canUpdate = true;
    startTime = Time::Now() + beginTime;
}

void Ovik_post_effect_blur::Update(float)
{
    using foundation::FloatExtension;
    if (!post_vol || !canUpdate || FloatExtension::IsEqual(beginTime, endTime, foundation::EPS::STRONG))
        return;
    // `startTime` already contains `beginTime`, so the two cancel out: enabled at 10 with
    // `beginTime` 1, it gives 1 + (12 - 11) = 2 at time 12.
    const float t = beginTime + (Time::Now() - startTime);
    // At exactly 0, in the moment of enabling, the volume is still off.
    const bool isOn = !FloatExtension::IsLessOrEqual(t, 0) && !FloatExtension::IsGreater(t, endTime);
    post_vol->SetEnabled(isOn);
    if (isOn && _blur)
        _blur->radialBlur.amount = LightCurve.Evaluate(FloatExtension::Div(t, endTime)) * GraphIntensityMultiplier;
}

}   // namespace effects
