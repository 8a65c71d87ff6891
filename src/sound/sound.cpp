/*
 * Makes the sound classes known to scripts and fills the script table GameUtil with plain
 * functions, through which scripts reach the voice pool without holding its object. The functions
 * keep no state: those that need the pool look it up anew on each call, so the first may create
 * it. SetCGVolume goes past the pool and writes to StaticAttributes.
 */
#include "sound/sound.h"

#include "sound/ambience/event_host_listener.h"
#include "sound/ambience/followers.h"
#include "sound/controls/play_sound.h"
#include "sound/events/sound_bank_manager.h"
#include "sound/static_attributes.h"
#include "sound/tween_sound.h"
#include "sound/voices/sound_cache_man.h"

namespace sound {

namespace {

// Turns the null that Instance gives during quitting into an exception, so the functions below can
// use the pool without a check of their own.
SoundCacheMan& VoicePool()
{
    SoundCacheMan* manager = SoundCacheMan::Instance();
    if (!manager)
        throw std::runtime_error("there is no sound manager while the client quits");
    return *manager;
}

/// `instant` is true when it is left out.
void SetSoundMute(Arguments& in, Results&)
{
    VoicePool().SetMute(in.Read<std::string_view>(1), in.Flag(2), in.Count() < 3 || in.Flag(3));
}

void SetCGVolume(float music, float sound)
{
    StaticAttributes::MusicVolume = music;
    StaticAttributes::SoundVolume = sound;
}

void DescribeVoiceFunctions(script::FunctionTable& table)
{
    using Text = std::string_view;
    // The result may be null, when the category is full or the clip refuses, so a script has to
    // test it before playing.
    table.Function("RequestSound",
                   [](Text name, Text type, int priority) { return VoicePool().RequestSound(name, type, priority); },
                   {"string", "string", {"number", "RequestSound: param 3 must be number [0-255]"}});
    table.Function("GetSoundMute", [](Text type) { return VoicePool().GetMute(type); }, {"string"});
    // Only two types are listed because the third argument is optional; SetSoundMute counts the
    // arguments itself to find out whether it was given.
    table.Function("SetSoundMute", SetSoundMute, {"string", "boolean"});
    table.Function("SetSoundMaxCount", [](Text type, int count) { VoicePool().SetVolumeMaxCount(type, count); },
                   {"string", "number"});
    table.Function("GetVolume", [](Text type) { return VoicePool().GetVolume(type); }, {"string"});
    table.Function("SetVolume", [](Text type, float volume) { VoicePool().SetVolume(type, volume); },
                   {"string", "number"});
    table.Function("SetCGVolume", SetCGVolume);
    table.Function("SetSoundPath", [] {});
}

}   // namespace

void DescribeSound(script::ScriptRegistry& r)
{
    r.Class<SoundOne>().Class<SoundClip>().Class<SoundType>().Class<SoundAutoBinding>().Class<SoundCacheMan>();
    r.Class<SoundBankManager>().Class<SoundEventExtend>().Class<SoundEventMan>();
    r.Class<AudioPlantingComponent>().Class<EventHostListener>();
    r.Class<AudioListenerDisController>().Class<AudioFollowComponent>();
    r.Class<QGUIPlaySound>().Class<QGUIEventPlaySound>().Class<TweenSound>();
    DescribeVoiceFunctions(r.Table("GameUtil"));
}

}   // namespace sound
