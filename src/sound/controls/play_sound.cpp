/*
 * Plays the sound of a canvas control when the configured trigger comes. Pointer events and the
 * component's own life cycle both end in PlayAt, which compares the trigger and calls the
 * subclass's TryPlaySound; Play goes there directly, whatever the trigger.
 */
#include "sound/controls/play_sound.h"

#include "engine/assets/resources.h"
#include "engine/audio/audio_source.h"
#include "sound/events/sound_event_man.h"

namespace sound {

// Defined here and not in the header, so only classes described in this file can use it.
template <class T>
void ControlSound::DescribeTrigger(ClassRecord<T>& c)
{
    c.Field("audioName", &T::audioName);
    c.Field("trigger", &T::trigger);
    c.Property("canPlay", [](T& self) { return self.CanPlay(); });
    c.Method("TryPlaySound", [](T& self) { self.TryPlaySound(); });
    c.Method("Play", [](T& self) { self.Play(); });
}

// Pointer events pass CanPlay; enabling, disabling and destroying pass true, since a component
// that is going off could fail that test.
void ControlSound::PlayAt(Trigger moment, bool isAllowed)
{
    if (isAllowed && trigger == moment)
        TryPlaySound();
}

void QGUIPlaySound::Describe(ClassRecord<QGUIPlaySound>& c)
{
    DescribeTrigger(c);
    c.Field("volume", &QGUIPlaySound::volume);
    c.Field("pitch", &QGUIPlaySound::pitch);
}

bool QGUIPlaySound::CanPlay()
{
    // Looked up again as long as the handle is null, so a control that is added later is found.
    if (!mCurSelectableComponent)
        mCurSelectableComponent = Object().Get<Selectable>();
    const Selectable* control = mCurSelectableComponent.Get();
    return IsEnabled() && control && control->IsInteractable() && control->IsEnabled();
}

void QGUIPlaySound::TryPlaySound()
{
    // A name without a script state also falls back to the click. Volume and pitch don't reach the
    // script.
    if (!audioName.empty() && script::wLua::L)
        script::CallGlobal("PlayUISound", audioName);
    else if (const AssetRef<AudioClip> click = Resources::Load<AudioClip>("btn_shubiao1"))
        PlayOneShot(*click, volume, pitch);
}

void QGUIEventPlaySound::Describe(ClassRecord<QGUIEventPlaySound>& c)
{
    DescribeTrigger(c);
}

void QGUIEventPlaySound::TryPlaySound()
{
    if (SoundEventMan* manager = audioName.empty() ? nullptr : SoundEventMan::Instance())
        manager->PlaySound(audioName);
}

}   // namespace sound
