#pragma once

#include "sound/sound_manager.h"
#include "sound/voices/sound_clip.h"
#include "sound/voices/sound_type.h"

#include <map>

namespace sound {

/// The pool of voices that play clips, by category. A category is made when it is first named.
///
///     SoundMan
///         unused SoundOne    idle voices, inactive
///         clips              a SoundClip for each clip in use, inactive
///         ui, skill, ...     a SoundType for each category, with its voices
class SoundCacheMan final : public SoundManager<SoundCacheMan>
{
public:
    static constexpr const char* ObjectName = "SoundMan";
    static void Describe(ClassRecord<SoundCacheMan>& c);

    /// A voice for the clip at the asset path `name`, for the caller to play. A lower `priority` is more important.
    /// Null when the category is full of sounds that matter as much, or the clip refuses (SoundClip::Touch).
    SoundOne* RequestSound(std::string_view name, std::string_view soundType, int priority);
    /// Makes a voice idle. One that still plays stops without calling back.
    void GiveBack(SoundOne& soundone);
    /// Forgets the clip's record: the next request loads the clip anew.
    void RemoveSound(const std::string& name) { m_SoundClips.erase(name); }

    SoundType& GetSoundType(std::string_view soundType);
    bool GetMute(std::string_view soundType) { return GetSoundType(soundType).Mute(); }
    void SetMute(std::string_view soundType, bool bMute, bool instant);
    float GetVolume(std::string_view soundType) { return GetSoundType(soundType).Volume(); }
    void SetVolume(std::string_view soundType, float vol) { GetSoundType(soundType).SetVolume(vol); }
    /// How many voices of the category may play at once.
    void SetVolumeMaxCount(std::string_view soundType, int maxCount) { GetSoundType(soundType).m_maxCount = maxCount; }

    // Sources outside the pool that follow a category's volume. The last one forgets those that were destroyed.
    void AddAudioSourceToSoundType(std::string_view soundType, AudioSource* source);
    void RemoveAudioSourceToSoundType(std::string_view soundType, AudioSource* source);
    void UpdateAudioSourceInSoundType(std::string_view soundType);

    /// An idle voice or a new one, switched on. It keeps nothing of its last sound.
    SoundOne& GetAudioSourceFromCache(float volume);

    /// Idle voices that are kept; 0 and less are ignored.
    int MaxUnusedSoundCount() const { return m_maxUnusedSoundone; }
    void SetMaxUnusedSoundCount(int count) { m_maxUnusedSoundone = count > 0 ? count : m_maxUnusedSoundone; }

    // The names of the usual categories.
    std::string GUI = "ui";
    std::string ENVIRONMENT = "environment";
    std::string BACKGROUND = "background";
    std::string CG = "cg";
    std::string Skill = "skill";

private:
    void Created() override;
    void Update(float dt) override;

    Handle<SoundClip> RecordOf(std::string_view name);
    void DiscardOneUnusedClip();
    GameObject& IdleFolder() { return Folder(m_unusedSoundOne, "unused SoundOne"); }
    GameObject& ClipFolder() { return Folder(m_clips, "clips"); }

    std::map<std::string, Handle<SoundClip>, std::less<>> m_SoundClips;
    std::map<std::string, Handle<SoundType>, std::less<>> m_SoundTypes;
    Handle<GameObject> m_unusedSoundOne;
    Handle<GameObject> m_clips;
    int m_maxUnusedSoundone = 10;
};

}   // namespace sound
