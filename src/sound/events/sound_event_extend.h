#pragma once

#include "engine/audio/events/sound_engine.h"
#include "script/lua_callback.h"

namespace sound {

using namespace engine;

/// An emitter: posts one sound event on its object, stops it, and calls the script when it has ended.
class SoundEventExtend final : public Component, public SoundEndHandler
{
public:
    /// The kinds of sound that EventHostListener counts; the event's name tells which.
    enum class eSoundType
    {
        Null,
        Stop,
        Army_Attack,
        Army_Skill,
        Army_Hit,
        Hero_Attack,
        Hero_Skill,
        Hero_Hit
    };

    static void Describe(ClassRecord<SoundEventExtend>& c);

    /// The game parameter that carries the count of a kind; "" for Null and Stop.
    static const char* SoundTypeToMixAudioRTPCName(eSoundType type);

    const std::string& EventName() const { return event_name; }
    /// Also sets `SoundType` and `MixAudioRTPCName`.
    void SetEventName(std::string name);

    /// Posts the event on that object. Returns the playing id; 0 when nothing was posted.
    PlayingId HandleEvent(GameObject& in_gameObject);
    /// Fades the last posted event out on its own object. Returns the number of sounds that stop.
    int Stop();
    /// Posts the event that stops all music.
    void EditorStop();
    /// Forgets the event, and releases its bank when `isAutoBank`.
    void ClearSound();

    /// Of the last post.
    PlayingId PlayingID() const { return playingId; }
    bool IsVaild() const { return playingId != 0; }

    eSoundType SoundType = eSoundType::Null;
    std::string MixAudioRTPCName;
    std::string bank_name;
    int transitionDuration = 0;   // of Stop, in milliseconds
    bool isAutoBank = false;      // loads `bank_name` before each post, and releases it after the end
    bool isAutoMgr = true;        // clears itself after the end

    // Both are called once, in this order, when the last post has ended.
    script::LUACALLBACKFUNC m_callBack;
    EventList<SoundEventExtend&> LifeEndCb;

private:
    void Destroyed() override { Stop(); }
    void OnSoundEnd(PlayingId ended) override;

    std::string event_name;
    PlayingId playingId = 0;
    SoundEventId event_id = 0;
};

}   // namespace sound
