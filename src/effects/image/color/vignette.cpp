/*
 * Tints the picture's edges and animates that over time. One class draws with whatever darkness it
 * holds; the other starts it, then moves its `Darkness` frame by frame and switches both off at
 * the end. Both remember that they were played, because a play may come before their Start, which
 * would otherwise switch them off again.
 */
#include "effects/image/color/vignette.h"

#include "engine/core/scene/game_object.h"

namespace effects {

void Vignette::Describe(ClassRecord<Vignette>& c)
{
    DescribeGameEffect(c);
    c.Field("_VignetteSpeed", &Vignette::_VignetteSpeed).Hidden();
    c.Field("Center", &Vignette::Center);
    c.Field("Sharpness", &Vignette::Sharpness);
    c.Field("_Sharpness", &Vignette::_Sharpness).Hidden();
    c.Field("Darkness", &Vignette::Darkness);
    c.Field("_Darkness", &Vignette::_Darkness).Hidden();
    c.Field("_Color", &Vignette::_Color);
    c.Field("Sharptype", &Vignette::Sharptype);
    c.Field("EnableVignette", &Vignette::EnableVignette);
    c.Method("PlayVignette", &Vignette::PlayVignette);
    c.Method("PlayVignette2", &Vignette::PlayVignette2);
}

void Vignette::Start()
{
    if (m_wasPlayed)
        return;
    EnableVignette = false;
    SetEnabled(false);
}

void Vignette::Play(Color color, float sharpness, int type)
{
    Sharpness = sharpness;
    Sharptype = type;
    Darkness = 100;
    _Color = color;
    EnableVignette = m_wasPlayed = true;
    SetEnabled(true);
}

void Vignette::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    material.SetColor("_Color", _Color);
    material.SetVector("_Params", {Center.x, Center.y, Sharpness, Darkness});
    Blit(source, destination, &material, Sharptype);
}

void VignetteUpdater::Describe(ClassRecord<VignetteUpdater>& c)
{
    c.Name("VignetteUpdater", "QHVGameAssets.ImageEffects.VignetteUpdater");
    c.Field("m_time", &VignetteUpdater::m_time).Hidden();
    c.Field("m_speed", &VignetteUpdater::m_speed).Hidden();
    c.Field("m_ticktime", &VignetteUpdater::m_ticktime).Hidden();
    c.Field("m_darkness", &VignetteUpdater::m_darkness).Hidden();
    c.Method("Play", &VignetteUpdater::Play);
    c.Method("Play2", &VignetteUpdater::Play2);
}

void VignetteUpdater::Created()
{
    m_vignette = Object().Get<Vignette>();
}

void VignetteUpdater::Start()
{
    if (!m_wasPlayed)
        SetEnabled(false);
}

void VignetteUpdater::Update(float dt)
{
    // The clock stands still while the vignette is gone or its flag is off.
    if (!m_vignette || !m_vignette->EnableVignette)
        return;
    m_ticktime += dt;
    float& darkness = m_vignette->Darkness;
    if (m_ticktime < m_time) {
        // The test comes before the step, so the darkness may end less than one step below its
        // goal: from 100 by 30 towards 50 it goes to 70, then 40, and stays there.
        if (darkness > m_darkness)
            darkness -= m_speed;
        return;
    }
    // Rises from wherever the fall has got to: from 40 by 30 it reaches 70, then 100, which ends
    // the play.
    darkness += m_speed;
    if (darkness < 100)
        return;
    m_vignette->EnableVignette = false;
    m_time = m_ticktime = 0;
    m_vignette->SetEnabled(false);
    SetEnabled(false);
}

void VignetteUpdater::Play(Color color, float time, float speed, float darkness)
{
    if (!m_vignette)
        return;
    m_vignette->PlayVignette(color);
    Begin(time, speed, darkness);
}

void VignetteUpdater::Play2(Color color, float time, float speed, float darkness)
{
    if (!m_vignette)
        return;
    m_vignette->PlayVignette2(color);
    Begin(time, speed, darkness);
}

// Restarts the clock, so a play during another one starts over; the vignette's own play has put
// the darkness back to 100 just before.
void VignetteUpdater::Begin(float time, float speed, float darkness)
{
    m_time = time;
    m_speed = speed;
    m_ticktime = 0;
    m_darkness = darkness;
    m_wasPlayed = true;
    SetEnabled(true);
}

}   // namespace effects
