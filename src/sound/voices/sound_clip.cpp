/*
 * Loads one clip and hands it to the voices that ask for it. Touch accepts a voice even while the
 * load runs and lists it as waiting; Arrive then supplies the clip, or marks the voice as failed.
 * Each accepted voice raises the use count, and its end handler lowers it again, which is how the
 * pool learns that a record is unused.
 */
#include "sound/voices/sound_clip.h"

#include "resources/loading/resource_manager.h"
#include "sound/voices/sound_cache_man.h"

namespace sound {

void SoundClip::Describe(ClassRecord<SoundClip>& c)
{
    c.Property("SoundName", &SoundClip::SoundName);
}

void SoundClip::Load(std::string name)
{
    m_name = std::move(name);
    m_loading = true;
    resources::ResourceManager::AsyncLoadResourceAndCleanUp(m_name, false, false,
                                                            [self = Handle(this)](const AssetRef<Asset>& asset) {
                                                                // The record may be destroyed before the load
                                                                // finishes; the result is then dropped.
                                                                if (self)
                                                                    self->Arrive(asset.Get());
                                                            });
}

void SoundClip::Arrive(Asset* asset)
{
    m_loading = false;
    m_clip = dynamic_cast<AudioClip*>(asset);
    if (m_clip && !m_clip->Data())
        m_clip = nullptr;
    // The list is emptied first, so a voice that ends during the loop cannot change the vector
    // being walked.
    for (const Handle<SoundOne>& voice : std::exchange(m_deferGetSounds, {})) {
        if (voice && !m_clip) {
            voice->MarkClipFailed();
        } else if (voice) {
            voice->Source().SetClip(m_clip.Get());
            // Play was called before the clip came and could not start the source, so it is
            // started now.
            if (voice->IsPlaying())
                voice->PlayDo();
        }
    }
}

bool SoundClip::Touch(SoundOne& voice)
{
    // Tested before anything changes, so a refusal leaves no trace. After a touch at 2.00 s, one
    // at 2.03 s is refused, as 0.03 is below the gap of 0.05.
    if (Time::Now() - m_lastTouchTime < m_touchGap || m_usedCount >= m_maxInstanceCount || !(m_loading || m_clip))
        return false;
    if (m_loading)
        m_deferGetSounds.push_back(&voice);
    voice.Source().SetClip(m_clip.Get());
    voice.Object().SetName(m_name);
    voice.SetEndHandler(
        [self = Handle(this)](SoundOne& sender, bool isDestroy) { OnSoundLifeEnd(self.Get(), sender, isDestroy); });
    voice.Transform().SetLocalPosition({});
    voice.Transform().SetLocalRotation(Quaternion::Identity());
    voice.Transform().SetLocalScale(Vector3::One());
    ++m_usedCount;
    m_lastTouchTime = Time::Now();
    return true;
}

void SoundClip::OnSoundLifeEnd(SoundClip* record, SoundOne& voice, bool isDestroy)
{
    if (record) {
        --record->m_usedCount;
        record->lastReleaseTime = Time::Now();
        // A voice that ended while waiting must leave the list, or this clip would reach it during
        // its next use.
        std::erase(record->m_deferGetSounds, Handle(&voice));
    }
    // A voice that is being destroyed must not return to the pool.
    if (isDestroy)
        return;
    voice.Source().SetClip(nullptr);
    if (SoundCacheMan* manager = SoundCacheMan::Instance())
        manager->GiveBack(voice);
}

bool SoundClip::IsUnused() const
{
    return m_usedCount == 0 && Time::Now() - lastReleaseTime > 10;
}

}   // namespace sound
