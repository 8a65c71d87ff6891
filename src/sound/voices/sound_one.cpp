/*
 * Plays one clip on an audio source, with fades, and reports the end once. Play stores the
 * settings and calls PlayDo, which starts the source if the clip is there; otherwise
 * SoundClip::Arrive calls PlayDo later. Update moves the current volume towards its target, and a
 * job waits for the end of a sound that does not loop. Endings go through End and Reset, which
 * stop the source, run the pool's handler and then call the script back.
 */
#include "sound/voices/sound_one.h"

#include "engine/core/scene/game_object.h"
#include "foundation/maths/float_extension.h"

#include <limits>

namespace sound {

void SoundOne::Describe(ClassRecord<SoundOne>& c)
{
    // A script's write changes the flag alone: the source neither starts nor stops, and after
    // false, Stop does nothing.
    const auto setPlaying = [](SoundOne& self, bool playing) { self.m_playing = playing; };
    c.Computed("IsPlaying", &SoundOne::IsPlaying, setPlaying);
    c.Computed("m_playing", &SoundOne::IsPlaying, setPlaying);
    c.Computed("volume", &SoundOne::Volume, &SoundOne::SetVolume);
    c.Computed("currentVolume", &SoundOne::CurrentVolume, &SoundOne::SetCurrentVolume);
    c.Computed("mute", &SoundOne::Mute, &SoundOne::SetMute);
    c.Field("minDistance", &SoundOne::m_minDistance);
    c.Field("maxDistance", &SoundOne::m_maxDistance);
    c.Field("m_type", &SoundOne::m_type);
    c.Method("Play", &SoundOne::Play);
    c.Method("PlayDo", &SoundOne::PlayDo);
    c.Method("Stop", &SoundOne::Stop);
    c.Method("SetTimeAt", &SoundOne::SetTimeAt);
}

AudioSource& SoundOne::Source()
{
    if (!m_audio)
        m_audio = &Object().GetOrAdd<AudioSource>();
    return *m_audio;
}

void SoundOne::Update(float dt)
{
    if (m_volumeSpeed > 0 && m_currentVolume != m_fadeDestVolume) {
        const float way = m_fadeDestVolume - m_currentVolume, step = m_volumeSpeed * dt;
        // The last step lands exactly on the target: at 0.48 with target 0.5 and a step of 0.05,
        // the volume becomes 0.5. The test for 0 below relies on this.
        SetCurrentVolume(std::abs(way) > step ? m_currentVolume + std::copysign(step, way) : m_fadeDestVolume);
    }
    const bool hasFaded = m_stopping && m_currentVolume == 0;
    // A looping voice whose clip failed is kept until it is stopped, since its owner may still
    // hold it.
    if (hasFaded || (m_clipFailed && m_playing && !m_loop))
        End(false);
}

void SoundOne::Play(float fadeInTime, float fadeOutTime, bool loop, float spatialBlend, script::LUACALLBACKFUNC cbref)
{
    m_playing = true;
    m_stopping = false;
    m_fadeOutTime = fadeOutTime;
    m_loop = loop;
    AudioSource& source = Source();
    source.SetLoop(loop);
    source.SetMaxDistance(m_maxDistance);
    source.SetMinDistance(m_minDistance);
    source.SetSpatialBlend(spatialBlend);

    m_fadeinTime = fadeInTime;
    m_fadeDestVolume = m_volume;
    // A volume of 0.8 over 2 seconds gives 0.4 per second. Without a fade the speed is 0 and the
    // volume is set at once.
    m_volumeSpeed = fadeInTime > 0 ? m_volume / fadeInTime : 0;
    SetCurrentVolume(fadeInTime > 0 ? 0 : m_volume);

    const bool refusesCallback = cbref && loop;
    m_cbref = refusesCallback ? script::LUACALLBACKFUNC() : std::move(cbref);
    PlayDo();
    if (refusesCallback)   // last: scripts hear of the log
        Log::Error("Loop sound should not be set over callback!");
}

void SoundOne::PlayDo()
{
    AudioSource& source = Source();
    if (!source.Clip())
        return;
    source.Play();
    m_duration = source.Clip()->Length();
    // Applies the position that SetTimeAt stored before playing, once; -1 means there is none.
    if (foundation::FloatExtension::IsGreater(m_fCacheTimeAt, 0))
        source.SetTime(std::exchange(m_fCacheTimeAt, -1));
    // Otherwise the timer of an earlier start would cut this one short.
    m_endJob.Stop();
    if (!m_loop)
        m_endJob = StartJob(WaitForEnd());
}

Job SoundOne::WaitForEnd()
{
    if (m_fadeOutTime > 0) {
        // A clip of 5 seconds with a fade of 1 waits 4, then fades. Update ends it when silent, so
        // the callback receives false.
        co_await Seconds(m_duration - m_fadeOutTime);
        Stop(m_fadeOutTime);
    } else {
        co_await Seconds(m_duration);
        End(m_playing);
    }
}

void SoundOne::Stop(float fadeTime)
{
    // A voice that is fading out no longer counts as playing, so another Stop, even with 0, leaves
    // the fade as it is.
    if (!m_playing)
        return;
    if (fadeTime > 0)
        FadeOut(fadeTime);
    else
        End(false);
}

void SoundOne::FadeOut(float seconds)
{
    m_playing = false;
    m_stopping = true;
    m_fadeDestVolume = 0;
    // A voice that is already silent gets speed 0, and the next Update ends it.
    m_volumeSpeed = std::abs(m_currentVolume) / seconds;
}

void SoundOne::End(bool isOver)
{
    // Taken out first, because Reset drops the callback. It is called last, when the voice may
    // already be back in the pool and the script may request it again.
    script::LUACALLBACKFUNC callback = std::move(m_cbref);
    Reset();
    callback.CallOnce(isOver);
}

void SoundOne::Reset()
{
    m_playing = m_stopping = m_clipFailed = false;
    m_cbref.unRef();
    m_endJob.Stop();
    Source().Stop();
    CallEndHandler(false);
}

void SoundOne::Renew(float volume)
{
    Reset();
    m_minDistance = DefaultMinDistance;
    m_maxDistance = DefaultMaxDistance;
    m_fCacheTimeAt = -1;
    Source().SetPitch(1);
    SetCurrentVolume(volume);
    // Copied from the current volume, where a value that is not finite has become 0. With all
    // three equal, a fade speed left from the last sound moves nothing.
    m_volume = m_fadeDestVolume = m_currentVolume;
}

void SoundOne::CallEndHandler(bool isDestroy)
{
    // Cleared before the call, so the handler runs once even though it leads back to Reset through
    // GiveBack.
    if (const SoundEventHandler handler = std::exchange(m_OnLifeEnd, nullptr))
        handler(*this, isDestroy);
}

void SoundOne::SetTimeAt(float timeAt)
{
    if (m_playing)
        Source().SetTime(timeAt);
    else
        m_fCacheTimeAt = timeAt;
}

void SoundOne::SetVolume(float volume)
{
    volume = IsFinite(volume) ? volume : 0;
    // While the voice is stopping the new volume is only stored, so it cannot bring the sound back
    // up.
    if (std::exchange(m_volume, volume) != volume && !m_stopping)
        FadeToVolume();
}

void SoundOne::FadeToVolume()
{
    m_fadeDestVolume = m_volume;
    // From 0.2 to 0.8 with a fade-in time of 2 the speed is 0.3 per second. Without that time it
    // is infinite, and the next Update reaches the target in one step.
    m_volumeSpeed =
        m_fadeinTime > 0 ? std::abs(m_volume - m_currentVolume) / m_fadeinTime : std::numeric_limits<float>::infinity();
}

void SoundOne::SetCurrentVolume(float volume)
{
    m_currentVolume = IsFinite(volume) ? volume : 0;
    // Mute silences only the source; the current volume keeps moving, so fades still finish and
    // unmuting returns to the right level.
    Source().SetVolume(m_mute ? 0 : m_currentVolume);
}

void SoundOne::SetMute(bool mute)
{
    m_mute = mute;
    SetCurrentVolume(m_currentVolume);
}

void SoundOne::Paused(bool paused)
{
    if (!Object().IsActive())
        return;
    m_endJob.Stop();   // the sound rests, while frames may go on
    if (!paused && (m_playing || Source().IsPlaying()) && !m_loop && Source().Clip()) {
        // At 3 seconds into a clip of 5, the new job gets the 2 that remain.
        m_duration = Source().IsPlaying() ? Source().Clip()->Length() - Source().Time() : 0;
        m_endJob = StartJob(WaitForEnd());
    }
    if (!paused && m_volumeSpeed > 0) {
        // After a pause the sound comes back from 0.1 at most and rises again, unless it was
        // stopping.
        SetCurrentVolume(std::min(m_currentVolume, 0.1f));
        if (!m_stopping)
            FadeToVolume();
    }
    Log::Message("------OnApplicationPause  " + ToText(paused));
}

void SoundOne::Destroyed()
{
    m_playing = false;
    m_cbref.unRef();
    // Source() would add a new component to an object that is going away, so the handle is tested
    // instead.
    if (m_audio)
        m_audio->SetClip(nullptr);
    CallEndHandler(true);
}

}   // namespace sound
