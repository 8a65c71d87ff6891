// The operations of SoundEventMan that PlaySound and StopSound have replaced.

#include "sound/events/sound_event_man.h"

namespace sound {

// Turns the path into an event name, takes an emitter for it and posts. Unlike PlaySound it
// neither records the playing id nor adds an end listener, so StopSound can't find the sound, and
// the emitter goes back to the idle ones in Update's clean-up.
SoundEventExtend* SoundEventMan::PlayPath(std::string_view path, PlayOptions options)
{
    // Scripts may run during Play and destroy the emitter; the handle then gives null instead of a
    // dangling pointer.
    const Handle<SoundEventExtend> emitter = &TakeEmitter(RemoveZ3kextStr(path), std::move(options));
    Play(*emitter);
    return emitter.Get();
}

void SoundEventMan::PlayEventSound(std::string_view event_name)
{
    PlayPath(event_name, {});
}

void SoundEventMan::PlayEventSoundByPos(std::string_view event_name, float x, float y, float z)
{
    PlayPath(event_name, {.position = Vector3{x, y, z}});
}

void SoundEventMan::PlayEventSoundByPosCallback(std::string_view event_name, float x, float y, float z,
                                                script::LUACALLBACKFUNC cbref)
{
    PlayPath(event_name, {.position = Vector3{x, y, z}, .callback = std::move(cbref)});
}

void SoundEventMan::PlayEventSoundWithBank(std::string_view event_name)
{
    // The bank takes the event's name: "ui/open.ext" loads bank "play_open" and posts event
    // "play_open".
    PlayPath(event_name, {.withBank = true});
}

SoundEventExtend* SoundEventMan::PlayManageEventSound(std::string_view event_name)
{
    // The flag only picks the parent folder. The emitter is reused after its sound has ended, so a
    // pointer that is kept longer may find another sound on it.
    return PlayPath(event_name, {.isManaged = true});
}

SoundEventExtend* SoundEventMan::PlayManageEventSoundByPos(std::string_view event_name, float x, float y, float z)
{
    return PlayPath(event_name, {.isManaged = true, .position = Vector3{x, y, z}});
}

SoundEventExtend* SoundEventMan::PlayManageEventSoundByPosCallback(std::string_view event_name, float x, float y,
                                                                   float z, script::LUACALLBACKFUNC cbref)
{
    Log::Warning(" PlayEventSound =" + RemoveZ3kextStr(event_name));
    if (IsDestroyed())   // by a script that heard of the warning
        return nullptr;
    return PlayPath(event_name, {.isManaged = true, .position = Vector3{x, y, z}, .callback = std::move(cbref)});
}

SoundEventExtend* SoundEventMan::PlayManageEventSoundWithBank(std::string_view event_name)
{
    return PlayPath(event_name, {.isManaged = true, .withBank = true});
}

void SoundEventMan::RemoveManageEventSound(SoundEventExtend* soundone)
{
    // Only asks for the fade; the emitter is cleared when the engine reports the end.
    if (soundone)
        soundone->Stop();
}

void SoundEventMan::RemoveManageEventSoundByEventName(SoundEventExtend* soundone, std::string stopEventName)
{
    // The result isn't needed, as sounds from PlayPath have no entry by playing id to erase.
    if (soundone)
        StopByEvent(*soundone, std::move(stopEventName));
}

}   // namespace sound
