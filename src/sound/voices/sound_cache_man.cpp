/*
 * Lends voices to callers and takes them back when their sound ends. A request passes through the
 * category, which must have room, then the clip's record, then an idle or new voice, which the
 * record supplies with the clip. The caller plays that voice; at its end the handler set by
 * SoundClip::Touch brings it to GiveBack. Categories and records are held by handle, since scripts
 * may destroy them, and are made again on the next use. Update trims what has gone unused.
 */
#include "sound/voices/sound_cache_man.h"

namespace sound {

void SoundCacheMan::Describe(ClassRecord<SoundCacheMan>& c)
{
    using M = SoundCacheMan;
    c.StaticProperty("Instance", &Instance);
    c.Property("maxUnusedSoundCount", &M::MaxUnusedSoundCount, &M::SetMaxUnusedSoundCount);
    c.Field("GUI", &M::GUI);
    c.Field("ENVIRONMENT", &M::ENVIRONMENT);
    c.Field("BACKGROUND", &M::BACKGROUND);
    c.Field("CG", &M::CG);
    c.Field("Skill", &M::Skill);
    c.Method("RequestSound", &M::RequestSound);
    c.Method("GiveBack", &M::GiveBack);
    c.Method("RemoveSound", &M::RemoveSound);
    c.Method("GetMute", &M::GetMute);
    c.Method("SetMute", &M::SetMute);
    c.Method("SetVolumeMaxCount", &M::SetVolumeMaxCount);
    c.Method("SetVolume", &M::SetVolume);
    c.Method("GetVolume", &M::GetVolume);
    c.Method("AddAudioSourceToSoundType", &M::AddAudioSourceToSoundType);
    c.Method("RemoveAudioSourceToSoundType", &M::RemoveAudioSourceToSoundType);
    c.Method("UpdateAudioSourceInSoundType", &M::UpdateAudioSourceInSoundType);
}

void SoundCacheMan::Created()
{
    Object().KeepOverSceneLoads();
    // Called for their effect: each makes its folder, so both exist before the first request.
    IdleFolder();
    ClipFolder();
}

void SoundCacheMan::Update(float)
{
    if (Frame::Number() % CleanUpPeriod != 0)
        return;
    // At most one record goes per clean-up, so three unused clips need three rounds, or 180
    // frames.
    DiscardOneUnusedClip();
    const engine::Transform& idle = IdleFolder().Transform();
    // With 13 idle voices and a limit of 10, excess starts at 3 and three are destroyed from the
    // front, while requests take from the back. The child count is read again each time, so
    // Child(0) is not asked of an empty folder.
    for (int excess = idle.ChildCount() - m_maxUnusedSoundone; excess > 0 && idle.ChildCount() > 0; --excess)
        DestroyNow(&idle.Child(0)->Object());
}

void SoundCacheMan::DiscardOneUnusedClip()
{
    for (const engine::Transform* child : ClipFolder().Transform().Children()) {
        SoundClip* record = child->Object().Get<SoundClip>();
        if (!record || !record->IsUnused())
            continue;
        // After RemoveSound the name may belong to a newer record.
        const auto entry = m_SoundClips.find(record->SoundName());
        if (entry != m_SoundClips.end() && entry->second.Get() == record)
            m_SoundClips.erase(entry);
        // The loop has to end here, because destroying the record changes the list of children it
        // walks.
        return DestroyNow(&record->Object());
    }
}

SoundOne* SoundCacheMan::RequestSound(std::string_view name, std::string_view soundType, int priority)
{
    const Handle<SoundType> category = &GetSoundType(soundType);
    // Room is made before the record is fetched, so a request that the category turns down does
    // not load a clip.
    if (!category->MakeRoom(priority))
        return nullptr;
    const Handle<SoundClip> record = RecordOf(name);   // a load that fails may be logged, which scripts hear of
    if (!record || !category)
        return nullptr;

    SoundOne& voice = GetAudioSourceFromCache(category->VolumeOfNewVoices());
    voice.SetMute(category->Mute());
    voice.Source().SetPriority(priority);
    voice.m_type = soundType;
    voice.Transform().SetParent(&category->Transform(), false);
    if (record->Touch(voice))
        return &voice;
    // Touch sets the end handler only on success, so this voice has none yet and goes back without
    // lowering the record's use count.
    GiveBack(voice);
    return nullptr;
}

Handle<SoundClip> SoundCacheMan::RecordOf(std::string_view name)
{
    if (const auto found = m_SoundClips.find(name); found != m_SoundClips.end() && found->second)
        return found->second;
    const Handle<SoundClip> record = &GameObject::Create(std::string(name), &ClipFolder()).Add<SoundClip>();
    // Entered before the load starts: a script that runs during Load and asks for the same name
    // finds this record and does not start a second one.
    m_SoundClips[std::string(name)] = record;
    record->Object().SetActive(false);
    record->Load(std::string(name));
    return record;
}

// An idle voice stays in the idle folder until the caller gives it another parent, as RequestSound
// does. A second call before that would take the same voice.
SoundOne& SoundCacheMan::GetAudioSourceFromCache(float volume)
{
    SoundOne* voice = LastIn<SoundOne>(IdleFolder());
    if (!voice)
        voice = &GameObject::Create("sound").Add<SoundOne>();
    voice->Renew(volume);   // a script may have played it while it was idle
    voice->Object().SetActive(true);
    voice->Source().SetEnabled(true);
    return *voice;
}

void SoundCacheMan::GiveBack(SoundOne& soundone)
{
    // Reset runs the end handler, which for a pooled voice calls GiveBack again. The handler is
    // cleared before it runs, so the nested call goes no deeper, and the steps below merely run
    // twice.
    soundone.Reset();
    soundone.Object().SetName("sound");
    soundone.Transform().SetParent(&IdleFolder().Transform(), false);
    soundone.Object().SetActive(false);
}

SoundType& SoundCacheMan::GetSoundType(std::string_view soundType)
{
    // An entry whose object was destroyed counts as missing and is replaced by a category with
    // default settings.
    if (const auto found = m_SoundTypes.find(soundType); found != m_SoundTypes.end() && found->second)
        return *found->second;
    SoundType& category = GameObject::Create(std::string(soundType), &Object()).Add<SoundType>();
    m_SoundTypes[std::string(soundType)] = &category;
    return category;
}

void SoundCacheMan::SetMute(std::string_view soundType, bool bMute, bool instant)
{
    GetSoundType(soundType).SetMute(bMute, instant);
}

void SoundCacheMan::AddAudioSourceToSoundType(std::string_view soundType, AudioSource* source)
{
    GetSoundType(soundType).AddSource(source);
}

void SoundCacheMan::RemoveAudioSourceToSoundType(std::string_view soundType, AudioSource* source)
{
    GetSoundType(soundType).RemoveSource(source);
}

void SoundCacheMan::UpdateAudioSourceInSoundType(std::string_view soundType)
{
    GetSoundType(soundType).RemoveDestroyedSources();
}

}   // namespace sound
