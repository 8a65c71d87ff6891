/*
 * Carries one emitter through the life of its sound. SetEventName stores the name and the kind
 * derived from it, HandleEvent loads the bank and posts, and the engine's end notice arrives in
 * OnSoundEnd, which tells the script, then the listeners, and then clears the emitter. The playing
 * id links these steps: a notice for an older id is ignored, and 0 lets SoundEventMan take the
 * emitter back.
 */
#include "sound/events/sound_event_extend.h"

#include "sound/events/sound_bank_manager.h"
#include "sound/events/sound_event_man.h"

namespace sound {

namespace {

// Case counts, and "_hit" may stand anywhere in the name: "Army_skill_fire_hit_2" is Army_Hit,
// "Army_skill_fire" is Army_Skill. Names that begin with "play_", as SoundEventMan makes them from
// paths, are Null.
SoundEventExtend::eSoundType KindOfEvent(std::string_view name)
{
    using enum SoundEventExtend::eSoundType;
    static constexpr struct
    {
        std::string_view prefix;
        SoundEventExtend::eSoundType plain, hit;
    } kinds[] = {
        {"Army_attack_", Army_Attack, Army_Hit},
        {"Army_skill_", Army_Skill, Army_Hit},
        {"Hero_attack_", Hero_Attack, Hero_Hit},
        {"Hero_skill_", Hero_Skill, Hero_Hit},
    };
    for (const auto& kind : kinds) {
        if (name.starts_with(kind.prefix))
            return name.find("_hit") != std::string_view::npos ? kind.hit : kind.plain;
    }
    return Null;
}

}   // namespace

void SoundEventExtend::Describe(ClassRecord<SoundEventExtend>& c)
{
    using E = SoundEventExtend;
    // Goes through the setter, so that the kind and its parameter follow the name.
    c.Property("event_name", &E::EventName, &E::SetEventName);
    c.Field("SoundType", &E::SoundType);
    c.Field("MixAudioRTPCName", &E::MixAudioRTPCName);
    c.Field("bank_name", &E::bank_name);
    c.Field("transitionDuration", &E::transitionDuration);
    c.Field("isAutoBank", &E::isAutoBank);
    c.Field("isAutoMgr", &E::isAutoMgr);
    c.Computed(
        "m_callBack", [](E& self) -> const script::LuaReference& { return self.m_callBack; },
        [](E& self, script::LUACALLBACKFUNC callback) { self.m_callBack = std::move(callback); });
    c.Property("PlayingID", &E::PlayingID);
    c.Method("IsVaild", &E::IsVaild);
    c.Method("HandleEvent", &E::HandleEvent);
    c.Method("Stop", &E::Stop);
    c.Method("EditorStop", &E::EditorStop);
    c.Method("ClearSound", &E::ClearSound);
    // Scripts that were written for a SoundOne may call these.
    for (const char* name : {"Play", "PlayDo", "SetTimeAt", "Stop_2"})
        c.Method(name, [](E&) {});
}

const char* SoundEventExtend::SoundTypeToMixAudioRTPCName(eSoundType type)
{
    // In the order of eSoundType; a value beyond its end gives "".
    static constexpr const char* names[] = {"",
                                            "",
                                            "rtpc_army_attack",
                                            "rtpc_army_skill",
                                            "rtpc_army_hit",
                                            "rtpc_hero_attack",
                                            "rtpc_hero_skill",
                                            "rtpc_hero_hit"};
    const auto index = static_cast<std::size_t>(type);
    return index < std::size(names) ? names[index] : "";
}

void SoundEventExtend::SetEventName(std::string name)
{
    event_name = std::move(name);
    SoundType = KindOfEvent(event_name);
    MixAudioRTPCName = SoundTypeToMixAudioRTPCName(SoundType);
}

PlayingId SoundEventExtend::HandleEvent(GameObject& in_gameObject)
{
    // The ids of an earlier post stay as they were.
    if (event_name.empty())
        return 0;
    SoundBankManager::Initialize();
    if (isAutoBank && !bank_name.empty())
        SoundBankManager::LoadBank(std::string(bank_name));
    if (IsDestroyed() || in_gameObject.IsDestroyed())   // by a script that heard of a bank's error
        return 0;
    playingId = SoundEngine::Post(event_name, in_gameObject, this);
    // Stop works by event and not by playing id, so the event's id is kept as well.
    event_id = SoundEngine::EventOf(playingId);
    return playingId;
}

void SoundEventExtend::OnSoundEnd(PlayingId ended)
{
    // A later post has taken the emitter over: before this notice, or in one of the calls below.
    const auto isCurrent = [&] { return !IsDestroyed() && playingId == ended; };
    // If the script posts again on this emitter here, say id 8 after 7, the remaining steps are
    // left for the end of 8.
    if (isCurrent())
        m_callBack.CallOnce();
    // Moved out before it runs: a listener is called once, and the member can be cleared or
    // refilled meanwhile.
    if (isCurrent())
        RunLogged([&] { std::exchange(LifeEndCb, {})(*this); });
    if (isCurrent() && isAutoMgr)
        ClearSound();
}

void SoundEventExtend::ClearSound()
{
    // Without an event id Stop does nothing, and without a playing id the manager's Update sees
    // the emitter as finished.
    playingId = event_id = 0;
    SetEventName("");
    // The name is emptied with the release, so a second call doesn't release the bank again.
    if (isAutoBank && !bank_name.empty())
        SoundBankManager::UnloadBank(std::exchange(bank_name, ""));
}

int SoundEventExtend::Stop()
{
    // The ids stay until the engine reports the end, or OnSoundEnd would ignore that notice.
    return event_id == 0 ? 0 : SoundEngine::Stop(event_id, Object(), transitionDuration);
}

void SoundEventExtend::EditorStop()
{
    SoundBankManager::Initialize();
    // Posted without a handler and its id is dropped, so the end of this emitter's own sound is
    // still recognised.
    SoundEngine::Post(SoundEventMan::STOP_ALL_EVENT_NAME, Object());
}

}   // namespace sound
