/*
 * Moves the colour table blends on by one step a frame and decides which volume they lead to.
 * Update advances the volume blend, then the timed one, then looks for a new winner, and closes a
 * finished volume blend last. The clocks count down in smoothed seconds, and the amounts are
 * derived from them. The exposure and the effect sets follow the volume blend, but keep a starting
 * point of their own, since they can't simply run backwards as the tables do.
 */
#include "effects/image/grading/color_effect.h"

#include "engine/core/frame.h"

namespace effects {

namespace {

/// 0 to 1; a blend without time is finished.
float BlendProgress(float seconds, float countdown)
{
    // With 4 seconds in total and 3 left this is 0.25. The countdown may fall below 0, hence the
    // upper limit, and a time of 0 never gets to the division.
    return seconds > 0 ? std::min((seconds - countdown) / seconds, 1.0f) : 1;
}

}   // namespace

void TessaryColorBase::Start()
{
    // What the component holds now is what it returns to when no volume wins. Later changes to
    // `LutTexture` or `Exposure` don't alter that.
    worldLUT = LutTexture;
    worldVolumeEffects = currentVolumeEffects = blendVolumeEffects = VolumeEffect::Of(*this);
    worldExposure = currentExposure = blendExposure = Exposure;
}

void TessaryColorBase::Update(float)
{
    if (Camera* camera = UseDepthMask ? Object().Get<Camera>() : nullptr)
        camera->depthTexture = true;
    if (volumesBlending) {
        volumesBlendAmount = BlendProgress(volumesBlendingTime, volumesBlendingTimeCountdown);
        volumesBlendingTimeCountdown -= Time::SmoothDelta();
    }
    AdvanceTimedBlend();
    if (IsDestroyed())
        return;   // by its callback
    if (UseVolumes)
        SwitchVolumes();
    else
        DropProxy();
    // Has to follow SwitchVolumes: a blend that turns back at amount 0 gets the amount 1 there and
    // is over in the same frame.
    if (volumesBlending && volumesBlendAmount >= 1)
        EndVolumeBlend();
}

void TessaryColorBase::Destroyed()
{
    if (actualTriggerProxy)
        Destroy(&actualTriggerProxy->Object());
}

void TessaryColorBase::BlendTo(Texture* target, float seconds, std::function<void()> finished)
{
    // Replaces a timed blend that is still running, whose callback is then dropped uncalled.
    LutBlendTexture = target;
    BlendAmount = 0;
    onFinishBlend = std::move(finished);
    blendingTime = blendingTimeCountdown = seconds;
    blending = true;
}

void TessaryColorBase::AdvanceTimedBlend()
{
    // Without a timed blend the amount belongs to whoever sets the field, and is only kept in
    // range.
    if (!blending) {
        BlendAmount = Clamp01(BlendAmount);
        return;
    }
    BlendAmount = BlendProgress(blendingTime, blendingTimeCountdown);
    blendingTimeCountdown -= Time::SmoothDelta();
    if (BlendAmount < 1)
        return;
    // The table and the amount change together: the target at amount 1 looks the same as the new
    // `LutTexture` at 0.
    LutTexture = std::move(LutBlendTexture);
    BlendAmount = 0;
    blending = false;
    if (const auto finished = std::exchange(onFinishBlend, nullptr))   // it may start the next blend
        finished();
}

void TessaryColorBase::VolumesBlendTo(Texture* target, float seconds)
{
    volumesLutBlendTexture = target;
    volumesBlendAmount = 0;
    volumesBlendingTime = volumesBlendingTimeCountdown = seconds;
    volumesBlending = true;
}

void TessaryColorBase::EnterVolume(TessaryColorVolumeBase& volume)
{
    // A volume that is listed already keeps its place. A new one goes to the front, where it beats
    // others of equal priority in WinningVolume.
    if (std::ranges::count(enteredVolumes, Handle(&volume)) == 0)
        enteredVolumes.insert(enteredVolumes.begin(), &volume);
}

void TessaryColorBase::ExitVolume(TessaryColorVolumeBase& volume)
{
    std::erase(enteredVolumes, Handle(&volume));
}

void TessaryColorBase::UpdateProxy()
{
    engine::Transform& reference = TriggerVolumeProxy ? *TriggerVolumeProxy : Transform();
    if (!actualTriggerProxy)
        actualTriggerProxy = &TessaryColorTriggerProxyBase::Create(*this, reference);
    actualTriggerProxy->reference = &reference;
    actualTriggerProxy->Object().SetLayer(reference.Object().Layer());
}

void TessaryColorBase::DropProxy()
{
    if (!actualTriggerProxy)
        return;
    DestroyNow(&actualTriggerProxy->Object());
    enteredVolumes.clear();   // it goes without leaving them; the next one enters anew
}

TessaryColorVolumeBase* TessaryColorBase::WinningVolume()
{
    // One that is only disabled stays listed: its collider won't be entered anew when it is enabled again.
    std::erase_if(enteredVolumes, [](const auto& volume) { return !volume || !volume->Object().IsActive(); });
    TessaryColorVolumeBase* winner = nullptr;
    for (const Handle<TessaryColorVolumeBase>& volume : enteredVolumes) {
        // Only a higher priority replaces the winner, so among equals the one entered last stays.
        if (volume->IsEnabled() && (!winner || volume->Priority > winner->Priority))
            winner = volume.Get();
    }
    return winner;
}

void TessaryColorBase::SwitchVolumes()
{
    if (volumesBlending) {
        currentVolumeEffects.ApplyBlend(blendVolumeEffects, EffectAmount(), *this);
        Exposure = Lerp(currentExposure, blendExposure, EffectAmount());
    }
    UpdateProxy();
    TessaryColorVolumeBase* winner = WinningVolume();
    if (Handle(winner) == currentVolumeLut)
        return;
    currentVolumeLut = winner;

    Texture* target = winner ? winner->LutTexture.Get() : worldLUT.Get();
    const float seconds = winner ? winner->EnterBlendTime : ExitVolumeBlendTime;
    // Going back to where the blend came from needs no new table. After a baked start this doesn't
    // hold, as the picture then didn't start from `LutTexture`.
    if (volumesBlending && !blendingFromMidBlend && target == LutTexture.Get()) {
        TurnVolumeBlendBack(seconds);
    } else {
        if (volumesBlending)
            BakeVolumeBlend();
        VolumesBlendTo(target, seconds);
    }
    // Set only now, because both branches above may still read the old goals. A volume without a
    // set for this component leads to the sets from the start.
    const VolumeEffect* effects = winner ? winner->EffectContainer.Find(*this) : nullptr;
    blendVolumeEffects = effects ? *effects : worldVolumeEffects;
    blendExposure = winner ? winner->Exposure : worldExposure;
}

void TessaryColorBase::TurnVolumeBlendBack(float seconds)
{
    std::swap(LutTexture, volumesLutBlendTexture);
    // Keeps the mix where it is, seen from the other end: a quarter done and a new time of 1
    // second leave 0.25 seconds, which BlendProgress reads as 0.75. The old total is needed here,
    // so it is replaced afterwards.
    volumesBlendingTimeCountdown = seconds * BlendProgress(volumesBlendingTime, volumesBlendingTimeCountdown);
    volumesBlendingTime = seconds;
    // Must come before the next line, which changes both values that EffectAmount is made from.
    KeepEffectBlend();
    effectVolumesBlendAdjust = volumesBlendAmount = 1 - volumesBlendAmount;
}

void TessaryColorBase::BakeVolumeBlend()
{
    if (HasMaterials()) {
        MixVolumeTables(*m_blendCache);   // it may read the table that it is to become
        Blit(*m_blendCache, *midBlendLUT);
    }
    KeepEffectBlend();
    effectVolumesBlendAdjust = 0;
    blendingFromMidBlend = true;
}

void TessaryColorBase::KeepEffectBlend()
{
    currentVolumeEffects = currentVolumeEffects.Blended(blendVolumeEffects, EffectAmount(), EffectFlags);
    currentExposure = Lerp(currentExposure, blendExposure, EffectAmount());
}

void TessaryColorBase::EndVolumeBlend()
{
    LutTexture = std::move(volumesLutBlendTexture);
    volumesBlendAmount = effectVolumesBlendAdjust = 0;
    volumesBlending = blendingFromMidBlend = false;
    currentVolumeEffects = blendVolumeEffects;
    currentVolumeEffects.Apply(*this);
    currentExposure = blendExposure;
    if (UseVolumes)
        Exposure = blendExposure;   // a blend that turned back at its very start has had no step yet
}

float TessaryColorBase::EffectAmount() const
{
    // Stretches the rest of the tables' way to 0 to 1: after a turn at 0.75, an amount of 0.9
    // gives 0.6. A start close to 1 leaves almost nothing to divide by, so the sets count as
    // arrived.
    const float start = effectVolumesBlendAdjust;
    return start < 0.99f ? Clamp01((volumesBlendAmount - start) / (1 - start)) : 1;
}

}   // namespace effects
