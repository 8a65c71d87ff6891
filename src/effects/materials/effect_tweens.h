#pragma once

#include "effects/image/blur/radial_blur.h"
#include "engine/toolkit/tweens/value_tween.h"

namespace effects {

/// Tweens one number of all materials on and below its object.
class ECTweenBeHurtEffect final : public ValueTween<float>
{
public:
    static void Describe(ClassRecord<ECTweenBeHurtEffect>& c);

    ECTweenBeHurtEffect() : ValueTween(1) { to = 10; }

    /// At its end it returns to `from`. With a duration of 0 or less it applies `to` at once, and stays there.
    static ECTweenBeHurtEffect* Begin(GameObject& go, float duration, float from, float to);

    /// The own materials of the active renderers, gathered whenever the list is empty.
    const std::vector<AssetRef<Material>>& HurtMatList();
    /// Of the second material, or of the only one; 0 when that lacks the value.
    float CurrentValue() override;
    void SetValue(const float& value) override;
    void OnTweenFinish() { ResetToBeginning(); }

    std::string propertyName = "_Hit";
    std::vector<AssetRef<Material>> mHurtMatList;
};

/// Tweens the wiggle blur of the camera beside it, which is on while it runs. Its value is the blur's strength.
class ECTweenBlurEffect final : public ValueTween<float>
{
public:
    static void Describe(ClassRecord<ECTweenBlurEffect>& c);

    ECTweenBlurEffect() { to = 0.15f; }

    /// With a duration of 0 or less it applies the end at once, and leaves itself and the blur disabled.
    static ECTweenBlurEffect* Begin(GameObject& go, float duration, float from, float to);

    float CurrentValue() override { return Read(&ImageEffectWiggleBlur::_Strength); }
    void SetValue(const float& value) override { Write(&ImageEffectWiggleBlur::_Strength, value); }
    void OnTweenFinish();

    // In the units of ImageEffectWiggleBlur.
    float WiggleSpeed_from = 0;
    float WiggleSpeed_to = 4.41f;
    float WiggleFrequency_from = 0;
    float WiggleFrequency_to = 15.74f;
    float WiggleAmplitude_from = 0;
    float WiggleAmplitude_to = 0.01f;

private:
    using BlurValue = float ImageEffectWiggleBlur::*;

    void Enabled() override;
    void OnStart() override;
    void OnUpdate(float factor, bool isFinished) override;

    template <BlurValue value>
    static void DescribeBlurValue(ClassRecord<ECTweenBlurEffect>& c, const std::string& name);
    float Read(BlurValue value) const { return mEffectBlurCom ? (*mEffectBlurCom).*value : 0; }
    void Write(BlurValue value, float number);
    void PlayBlur();

    Handle<ImageEffectWiggleBlur> mEffectBlurCom;
};

/// Swings to and fro, and drives nothing: its fields are only stored.
class ECTweenFastVignette final : public UITweener
{
public:
    static void Describe(ClassRecord<ECTweenFastVignette>& c);

    static ECTweenFastVignette* Begin(GameObject& go) { return &UITweener::Begin<ECTweenFastVignette>(go, 1); }
    void Stop() { SetEnabled(false); }

    Color m_color;
    float m_sharpness = 4;
    float m_formDarkness = 10;
    float m_toDarkness = 20;

private:
    void OnStart() override;
    void OnUpdate(float, bool) override {}
};

}   // namespace effects
