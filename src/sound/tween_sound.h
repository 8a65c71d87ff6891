#pragma once

#include "engine/toolkit/tweens/value_tween.h"

namespace sound {

/// Moves the volume of the audio source on its object, from 0 to 1 unless told otherwise.
class TweenSound final : public engine::ValueTween<float>
{
public:
    static void Describe(engine::ClassRecord<TweenSound>& c);

    TweenSound() { to = 1; }

    /// 0 without a source.
    float CurrentValue() override;
    void SetValue(const float& value) override;

private:
    void OnUpdate(float factor, bool) override { SetValue(engine::Lerp(from, to, factor)); }
};

}   // namespace sound
