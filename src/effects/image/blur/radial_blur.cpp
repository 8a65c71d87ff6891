/*
 * Draws two blurs towards a centre, which share one way of packing their values for the shader.
 * The played radial blur is a small state machine: a Play method arms it, Update raises the
 * strength and later lowers it, and Stop clears the times and disables the effect. The wiggle blur
 * has no end of its own: it advances a wave timer while it is enabled, and draws waves first and
 * the radial blur over them. Both switch themselves off at their start unless they were played
 * before it.
 */
#include "effects/image/blur/radial_blur.h"

#include "engine/core/frame.h"

namespace effects {

namespace {

void SetRadialValues(Material& material, Vector2 center, float strength, float sharpness, float darkness)
{
    material.SetVector("_Center", {center.x, center.y, 0, 0});
    // Sharpness 78 becomes 0.78 and darkness 49.5 becomes 0.99. The 4 is fixed: the `Samples`
    // fields don't reach the shader.
    material.SetVector("_Params", {strength, 4, sharpness * 0.01f, darkness * 0.02f});
}

}   // namespace

void ImageEffectRadialBlur::Describe(ClassRecord<ImageEffectRadialBlur>& c)
{
    DescribeGameEffect(c);
    c.Field("Strength", &ImageEffectRadialBlur::Strength);
    c.Field("_MapStrength", &ImageEffectRadialBlur::_MapStrength);
    c.Field("_Strength", &ImageEffectRadialBlur::_Strength).Hidden();
    c.Field("_BlurSpeed", &ImageEffectRadialBlur::_BlurSpeed).Hidden();
    c.Field("Samples", &ImageEffectRadialBlur::Samples).Hidden();
    c.Field("Center", &ImageEffectRadialBlur::Center);
    c.Field("Sharpness", &ImageEffectRadialBlur::Sharpness);
    c.Field("_MapSharpness", &ImageEffectRadialBlur::_MapSharpness);
    c.Field("Darkness", &ImageEffectRadialBlur::Darkness);
    c.Field("_MapDarkness", &ImageEffectRadialBlur::_MapDarkness);
    c.Field("imageflag", &ImageEffectRadialBlur::imageflag);
    c.Field("EnableRadialBlur", &ImageEffectRadialBlur::EnableRadialBlur);
    c.Field("ticktime", &ImageEffectRadialBlur::ticktime);
    c.Field("PlayTime", &ImageEffectRadialBlur::PlayTime);
    c.Method("PlayRadialBlur", &ImageEffectRadialBlur::PlayRadialBlur);
    c.Method("PlayRadialBlurExr", &ImageEffectRadialBlur::PlayRadialBlurExr);
    c.Method("Update", [](ImageEffectRadialBlur& self) { self.Update(Time::Delta()); });
}

void ImageEffectRadialBlur::Start()
{
    // Stopping here would cut off a play that was asked for before the start.
    if (m_wasPlayed)
        return;
    imageflag = false;
    Stop();
}

void ImageEffectRadialBlur::Update(float dt)
{
    if (!EnableRadialBlur)
        return;
    if (ticktime < PlayTime) {
        ticktime += dt;
        const float raised = _Strength + _BlurSpeed;
        // The speed counts per frame, not per second: 0.01 takes about 14 frames to reach 0.14,
        // and a negative speed runs to -0.14 instead. With a negative `Strength` the bounds would
        // be reversed, which std::clamp doesn't allow.
        _Strength = raised < -Strength ? -Strength : std::min(raised, Strength);
        return;
    }
    _Strength -= _BlurSpeed;
    // The way back ends when the strength reaches or passes 0, from whichever side the speed's
    // sign tells. A speed of 0 meets one of the two conditions at any strength, so it stops at
    // once.
    if ((_BlurSpeed >= 0 && _Strength <= 0) || (_BlurSpeed <= 0 && _Strength >= 0))
        Stop();
}

void ImageEffectRadialBlur::PlayRadialBlur(float time, float blurspeed)
{
    // `ticktime` and `_Strength` stay as they are. A call 0.3 seconds into a play, with a time of
    // 0.5, thus leaves 0.2 seconds of rising.
    PlayTime = time;
    _BlurSpeed = blurspeed;
    Sharpness = 78;
    Darkness = 49.5f;
    EnableRadialBlur = m_wasPlayed = true;
    SetEnabled(true);
}

void ImageEffectRadialBlur::PlayRadialBlurExr(float time, float blurspeed, float strength)
{
    PlayRadialBlur(time, blurspeed);
    // These must follow the call above, which sets its own sharpness and darkness. The new
    // `Strength` also stays as the limit for later plays.
    Sharpness = -200;
    Darkness = 40;
    Strength = strength;
    _Strength = ticktime = 0;
}

void ImageEffectRadialBlur::Stop()
{
    EnableRadialBlur = false;
    ticktime = PlayTime = 0;
    // Disabling ends a standing blur too, so with `imageflag` set the effect must be enabled again
    // to show it.
    SetEnabled(false);
}

void ImageEffectRadialBlur::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    // A play takes precedence over the standing values, even with `imageflag` set.
    if (EnableRadialBlur)
        SetRadialValues(material, Center, _Strength, Sharpness, Darkness);
    else
        SetRadialValues(material, Center, _MapStrength, _MapSharpness, _MapDarkness);
    Blit(source, destination, &material);
}

void ImageEffectWiggleBlur::Describe(ClassRecord<ImageEffectWiggleBlur>& c)
{
    DescribeGameEffect(c);
    c.Field("_Strength", &ImageEffectWiggleBlur::_Strength);
    c.Field("_BlurSpeed", &ImageEffectWiggleBlur::_BlurSpeed).Hidden();
    c.Field("Samples", &ImageEffectWiggleBlur::Samples).Hidden();
    c.Field("Center", &ImageEffectWiggleBlur::Center);
    c.Field("Sharpness", &ImageEffectWiggleBlur::Sharpness);
    c.Field("Darkness", &ImageEffectWiggleBlur::Darkness);
    c.Field("imageflag", &ImageEffectWiggleBlur::imageflag);
    c.Field("EnableWiggleRadialBlur", &ImageEffectWiggleBlur::EnableWiggleRadialBlur);
    c.Field("ticktime", &ImageEffectWiggleBlur::ticktime);
    c.Field("PlayTime", &ImageEffectWiggleBlur::PlayTime);
    c.Field("WiggleSpeed", &ImageEffectWiggleBlur::WiggleSpeed);
    c.Field("WiggleFrequency", &ImageEffectWiggleBlur::WiggleFrequency);
    c.Field("WiggleAmplitude", &ImageEffectWiggleBlur::WiggleAmplitude);
    c.Field("WiggleAutomaticTimer", &ImageEffectWiggleBlur::WiggleAutomaticTimer);
    c.Field("WiggleTimer", &ImageEffectWiggleBlur::WiggleTimer);
    c.Method("Update", [](ImageEffectWiggleBlur& self) { self.Update(Time::Delta()); });
    c.Method("Destroyed", &ImageEffectWiggleBlur::Destroyed);
}

void ImageEffectWiggleBlur::Start()
{
    if (m_wasPlayed)
        return;
    ticktime = PlayTime = 0;
    SetEnabled(false);
}

void ImageEffectWiggleBlur::Update(float dt)
{
    if (!WiggleAutomaticTimer || !EnableWiggleRadialBlur)
        return;
    // Keeps the timer small, since a large float would lose the fine steps of a frame. At 4.41 a
    // second it gets here after about 227 seconds.
    if (WiggleTimer > 1000)
        WiggleTimer -= 1000;
    WiggleTimer += WiggleSpeed * dt;
}

void ImageEffectWiggleBlur::Play()
{
    // Set before enabling, so that Start finds it and leaves the effect on.
    m_wasPlayed = true;
    SetEnabled(true);
}

void ImageEffectWiggleBlur::Enabled()
{
    EnableWiggleRadialBlur = true;
    WiggleTimer = 0;
    // Values that a script sets before enabling are overwritten here, so its own must come
    // afterwards.
    WiggleFrequency = 15.74f;
    WiggleAmplitude = 0.01f;
}

void ImageEffectWiggleBlur::Disabled()
{
    EnableWiggleRadialBlur = false;
    WiggleFrequency = WiggleAmplitude = WiggleTimer = 0;
    m_material.Drop();
}

void ImageEffectWiggleBlur::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    // The waves need a full-size texture of their own, because the second pass reads their result
    // while it writes the destination.
    const BorrowedTexture wiggled(source, 1);
    material.SetVector("_ParamsWiggle", {WiggleFrequency, WiggleAmplitude, WiggleTimer, 0});
    Blit(source, wiggled, &material, 0);
    SetRadialValues(material, Center, _Strength, Sharpness, Darkness);
    Blit(*wiggled, destination, &material, 1);
}

}   // namespace effects
