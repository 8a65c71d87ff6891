/*
 * Keeps one volume, one mute flag and one limit for a group of sounds. Pooled voices are looked up
 * among the child objects on each pass, while outside sources sit in a list of handles, which are
 * tested before use because a source can be destroyed while listed. SoundAutoBinding enters the
 * source of its own object in that list through SoundCacheMan, and takes it out at its end.
 */
#include "sound/voices/sound_type.h"

#include "sound/voices/sound_cache_man.h"

#include <algorithm>

namespace sound {

void SoundType::Describe(ClassRecord<SoundType>& c)
{
    c.Field("m_mute", &SoundType::m_mute);
    c.Field("m_maxCount", &SoundType::m_maxCount);
    c.Property("volume", &SoundType::Volume, &SoundType::SetVolume);
}

template <class F>
void SoundType::ForEachVoice(F visit)
{
    for (const engine::Transform* child : Transform().Children()) {
        if (SoundOne* voice = child->Object().Get<SoundOne>())
            visit(*voice);
    }
}

void SoundType::SetVolume(float volume)
{
    _volume = volume;
    ForEachVoice([&](SoundOne& voice) {
        if (voice.Object().IsActive())
            voice.SetVolume(volume);
    });
    for (const Handle<AudioSource>& source : m_dynSoundList) {
        if (source)
            source->SetVolume(volume);
    }
}

void SoundType::SetMute(bool mute, bool instant)
{
    m_mute = mute;
    if (instant)
        ForEachVoice([&](SoundOne& voice) { voice.SetMute(mute); });
}

// A larger number is less important. At the limit, with 200 the highest number playing, a request
// of 199 makes that voice fade and gets true; one of 200 gets false. The fading voice is still
// heard beside the new one for up to a second.
bool SoundType::MakeRoom(int priority)
{
    int playing = 0, highest = -1;
    SoundOne* leastImportant = nullptr;
    ForEachVoice([&](SoundOne& voice) {
        if (!voice.IsPlaying())
            return;
        ++playing;
        if (voice.Source().Priority() > highest) {
            highest = voice.Source().Priority();
            leastImportant = &voice;
        }
    });
    if (playing < m_maxCount)
        return true;
    // With a limit of 0 and nothing playing there is no voice to give way.
    if (!leastImportant || priority >= highest)
        return false;
    leastImportant->FadeForTakeOver();
    return true;
}

void SoundType::AddSource(AudioSource* source)
{
    if (!source)
        return;
    source->SetVolume(Volume());
    m_dynSoundList.push_back(source);
}

void SoundType::RemoveSource(AudioSource* source)
{
    // Takes out one entry: a source that was added twice has to be removed twice.
    if (const auto found = std::ranges::find(m_dynSoundList, Handle(source)); found != m_dynSoundList.end())
        m_dynSoundList.erase(found);
}

void SoundType::RemoveDestroyedSources()
{
    std::erase_if(m_dynSoundList, [](const Handle<AudioSource>& source) { return !source; });
}

void SoundAutoBinding::Start()
{
    if (SoundCacheMan* manager = SoundCacheMan::Instance())
        manager->AddAudioSourceToSoundType(manager->BACKGROUND, Object().Get<AudioSource>());
}

void SoundAutoBinding::Destroyed()
{
    SoundCacheMan* manager = SoundCacheMan::Existing();
    if (!manager)
        return;
    // The source can be gone before this component, and then there is no pointer to search for.
    if (AudioSource* source = Object().Get<AudioSource>())
        manager->RemoveAudioSourceToSoundType(manager->BACKGROUND, source);
    else
        manager->UpdateAudioSourceInSoundType(manager->BACKGROUND);
}

}   // namespace sound
