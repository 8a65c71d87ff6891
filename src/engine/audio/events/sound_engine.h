#pragma once

#include "engine/core/scene/game_object.h"

namespace engine {

/// Names one post of an event; 0: nothing was posted.
using PlayingId = std::uint32_t;
/// Names an event, for the whole run; never 0.
using SoundEventId = std::uint32_t;

/// Makes its object known to the sound engine, which adds one where it is missing. When it is destroyed, the object's
/// loops stop; other sounds play to their end.
class SoundEmitter final : public Component
{
public:
    static void Describe(ClassRecord<SoundEmitter>&) {}

    /// The object's own game parameters, by the numbers of their names. The sound engine's.
    std::vector<std::pair<std::uint32_t, float>> parameters;
};

/// What a component derives from to hear of the ends of its posts.
class SoundEndHandler
{
public:
    /// In Phase::Sound, once a post, when all that the event started is silent. Never inside the post.
    virtual void OnSoundEnd(PlayingId playingId) = 0;

protected:
    ~SoundEndHandler() = default;
};

/// Plays the events of sound banks on scene objects, as heard from the SoundListener. Names of events and game parameters
/// ignore case. Main thread only.
class SoundEngine
{
public:
    /// Throws when the bytes are no bank. An event that several banks have is taken from the one loaded last.
    static void LoadBank(std::string name, std::string_view bytes);
    /// Stops the bank's sounds; their notices come.
    static void UnloadBank(std::string_view name);
    static bool IsBankLoaded(std::string_view name);

    static bool HasEvent(std::string_view event);
    /// Returns 0 for an unknown event. `notified` is a component that is a SoundEndHandler; once it is destroyed, its
    /// notice is dropped.
    static PlayingId Post(std::string_view event, GameObject& object, Component* notified = nullptr);
    /// 0 once the post's notice has come.
    static SoundEventId EventOf(PlayingId playingId);
    /// For an object that is used again: forgets its own game parameters, and what fades out on it stays where it is.
    static void Renew(GameObject& object);
    /// Fades all sounds of the event on the object out, linearly. Returns their number.
    static int Stop(SoundEventId event, GameObject& object, int milliseconds);

    /// On an object, or with null for all objects that don't have a value of their own. A parameter is 0 until it is set.
    /// Not-a-number is ignored.
    static void SetParameter(std::string_view name, float value, GameObject* object = nullptr);
};

}   // namespace engine
