#pragma once

#include "effects/image/game_image_effect.h"

namespace effects {

/// Smears the picture towards a centre: for a moment when it is played, or standing with `imageflag`. It switches itself
/// off at its start, unless it was played before, and at the end of each play.
class ImageEffectRadialBlur final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<ImageEffectRadialBlur>& c);

    ImageEffectRadialBlur() : GameImageEffect("Lumen Crest/ImageEffect_RadialBlur") {}

    /// The strength moves by `blurspeed` in each frame for `time` seconds, up to `Strength`, and then back to 0.
    void PlayRadialBlur(float time, float blurspeed);
    /// The same from 0, up to `strength`, and without a sharp middle.
    void PlayRadialBlurExr(float time, float blurspeed, float strength);

    // A strength is the share of the way to the centre that is smeared over.
    float Strength = 0.14f;   // the limit of the played one
    float _MapStrength = 0.14f;
    float _Strength = 0;
    float _BlurSpeed = 0;
    int Samples = 4;              // only stored
    Vector2 Center{0.5f, 0.5f};   // in shares of the picture
    float Sharpness = 78;         // at 100 the sharp middle reaches halfway to the corners
    float _MapSharpness = 78;
    float Darkness = 49.5f;   // of the corners, 0 to 100
    float _MapDarkness = 78;
    bool imageflag = false;   // while not playing, draws with the three "_Map" values
    bool EnableRadialBlur = false;
    float ticktime = 0;   // seconds played
    float PlayTime = 0;   // seconds

private:
    void Start() override;
    void Update(float dt) override;
    void Disabled() override { m_material.Drop(); }
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !EnableRadialBlur && !imageflag; }
    void Stop();

    bool m_wasPlayed = false;
};

/// Waves run through the picture, under a radial blur, while it is enabled. It switches itself off at its start, unless
/// Play was called before.
class ImageEffectWiggleBlur final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<ImageEffectWiggleBlur>& c);

    ImageEffectWiggleBlur() : GameImageEffect("Lumen Crest/WiggleBlurImageEffect") {}

    /// Enables it, for the blur tween.
    void Play();

    // As in ImageEffectRadialBlur.
    float _Strength = 0.15f;
    Vector2 Center{0.5f, 0.5f};
    float Sharpness = -53;
    float Darkness = 64.1f;

    bool EnableWiggleRadialBlur = false;
    float WiggleSpeed = 4.41f;        // radians a second
    float WiggleFrequency = 15.74f;   // radians across the picture; these two are set anew when it is enabled
    float WiggleAmplitude = 0.01f;    // a share of the picture
    bool WiggleAutomaticTimer = true;
    float WiggleTimer = 0;   // radians

    // Only stored.
    float _BlurSpeed = 0.002f;
    int Samples = 4;
    bool imageflag = false;
    float ticktime = 0;
    float PlayTime = 1.5f;

private:
    void Start() override;
    void Update(float dt) override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override { EnableWiggleRadialBlur = false; }
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !EnableWiggleRadialBlur; }

    bool m_wasPlayed = false;
};

}   // namespace effects
