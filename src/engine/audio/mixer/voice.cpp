/*
 * Plays a sound or a stream, with a library source or without one. While it has a source, the
 * position is read from that source or its queue; otherwise Advance counts a sound's position in
 * m_time, and Bind picks it up from there. In a frame that isn't paused the mixer first calls Aim
 * on all voices, then Sound or Unbind, then Advance. Aim fills m_output, and Send passes on what
 * differs from m_sent.
 */
#include "engine/audio/mixer/voice.h"

#include "engine/audio/mixer/mixer.h"
#include "engine/audio/mixer/sound_device.h"
#include "engine/audio/mixer/stream_queue.h"
#include "engine/core/scene/transform.h"
#include "engine/maths/limits.h"

#include <AL/al.h>
#include <algorithm>

namespace engine {

namespace {

/// A scheduled voice takes its source so many seconds early and begins with silence, so that it starts on its sample.
constexpr double scheduleAhead = 0.5;

}   // namespace

Voice::Voice() = default;

Voice::~Voice()
{
    Stop();
}

void Voice::Play(std::shared_ptr<SoundData> sound, double from, double at)
{
    Stop();
    if (!sound)
        return;
    // Must be set before SetTime, which does nothing without a sound and limits the time to its
    // length.
    m_sound = std::move(sound);
    m_startAt = at > 0 ? at : 0;
    SetTime(from);
    Mixer::Instance().Add(*this);
}

void Voice::Play(std::shared_ptr<SoundStream> stream)
{
    Stop();
    m_stream = std::move(stream);
    Mixer::Instance().Add(*this);
}

void Voice::Stop()
{
    if (!IsPlaying())
        return;
    // Comes first, as it still reads the position through m_sound. The time it stores is cleared
    // below.
    Unbind();
    Mixer::Instance().Remove(*this);
    m_sound = nullptr;
    m_stream = nullptr;
    m_time = m_startAt = 0;
    m_rests = false;
}

double Voice::Time() const
{
    if (m_source == 0)
        return m_time;
    if (m_queue) {
        // During the leading silence the queue's time is below the start, so m_time holds the
        // position until the sound begins. The queue counts on through loops: 7.5 s in a sound of
        // 3 s is 1.5 s.
        const double time = std::max(m_queue->Time(m_source), m_time);
        return m_sound && m_sentLoop ? std::fmod(time, m_sound->Length()) : time;
    }
    ALint frame = 0, state = 0;
    alGetSourcei(m_source, AL_SAMPLE_OFFSET, &frame);
    alGetSourcei(m_source, AL_SOURCE_STATE, &state);
    // A stopped source reports offset 0, which would look like the beginning, so the end is
    // returned instead.
    return state == AL_STOPPED ? m_sound->Length() : static_cast<double>(frame) / m_sound->Rate();
}

void Voice::SetTime(double seconds)
{
    if (!m_sound)
        return;
    // Unbind writes the old position to m_time, so the new one is set after it. The next Sound
    // binds a source there.
    Unbind();
    m_time = Within<double>(seconds, 0, m_sound->Length());
}

void Voice::LeavePlace()
{
    if (place)
        m_position = place->Position();
    place = nullptr;
}

void Voice::Aim(const Ears& ears)
{
    m_output = {.gain = static_cast<float>(Within<double>(gain, 0, MaxGain)),
                .pitch = static_cast<float>(Within<double>(pitch, 0.01, 8)),
                .direction = Vector3::Forward()};
    const float blend = Clamp01(spatialBlend);
    if (blend == 0)
        return;
    if (place)
        m_position = place->Position();
    const Vector3 offset = m_position - ears.position;
    const float distance = offset.Length();
    // Linear between the two distances: from 1 to 11, a distance of 6 gives 0.5. With a blend of
    // 0.5 the gain is then multiplied by 0.75. If the maximum isn't above the minimum, the middle
    // case is never reached, so nothing is divided by zero.
    const float rollOff = distance <= minDistance  ? 1
                          : distance < maxDistance ? Clamp01((maxDistance - distance) / (maxDistance - minDistance))
                                                   : 0;
    m_output.gain *= Lerp(1, rollOff, blend);
    // Right at the listener there is no direction to divide out, so the sound stays in front.
    if (rollOff > 0 && distance > 1e-4f) {
        const Vector3 direction = ears.fromWorld * offset * (blend / distance) + Vector3::Forward() * (1 - blend);
        if (IsFinite(direction))
            m_output.direction = direction;
    }
}

// The smaller tuple wins: streams before sounds, then the lower priority number, then the louder
// voice. The gain is the one that Aim has just worked out, so all voices must be aimed before they
// are compared.
bool Voice::IsMoreImportant(const Voice& other) const
{
    // A stream that is fed from outside can't be picked up later. Among equals, who has a source keeps it.
    return std::tuple(!m_stream, priority, -m_output.gain, m_source == 0) <
           std::tuple(!other.m_stream, other.priority, -other.m_output.gain, other.m_source == 0);
}

void Voice::Sound(SoundDevice& device, double clock)
{
    // Mixing down and looping are settled when a source is bound. A change drops the source, and
    // Bind below takes one again at the same position.
    if (m_sound && (WantsMixDown() != m_isMixedDown || loop != m_sentLoop))
        Unbind();
    if (m_source == 0)
        return Bind(device, clock);
    Send(false);
    if (paused != m_sentPaused) {
        m_sentPaused = paused;
        if (paused)
            alSourcePause(m_source);
        else if (!m_queue)
            alSourcePlay(m_source);
    }
    if (m_queue && !paused)
        m_queue->Feed(m_source);
}

void Voice::Bind(SoundDevice& device, double clock)
{
    // A loop that stands exactly at its end wraps to 0, or the check below would take it for
    // finished.
    if (m_sound && loop)
        m_time = std::fmod(m_time, m_sound->Length());
    const double wait = std::max(m_startAt - clock, 0.0);
    // With a start at 10.0, a clock of 9.4 is too early. At 9.6 the voice takes a source and
    // queues 0.4 s of silence.
    if (paused || wait > scheduleAhead || (m_sound && m_time >= m_sound->Length()))
        return;
    m_source = device.TakeSource();
    if (m_source == 0)
        return;
    m_device = &device;
    m_isMixedDown = WantsMixDown();
    m_sentLoop = loop;
    m_sentPaused = false;
    Send(true);

    if (m_stream) {
        m_queue = std::make_unique<StreamQueue>(m_stream);
    } else if (m_sound->IsStreamed() || wait > 0) {
        const auto frames = [&](double seconds) { return std::llround(seconds * m_sound->Rate()); };
        const std::int64_t start = frames(m_time);
        // The source's pitch speeds up the silence too, so it is scaled to last the right time:
        // 0.4 s at 48000 frames a second and pitch 2 needs 38400 frames.
        m_queue = std::make_unique<StreamQueue>(m_sound->Open(start), start, frames(wait * m_output.pitch), loop,
                                                m_isMixedDown);
    }
    // The queue repeats the file itself. Looping in the library would go round the queued buffers
    // and never give them back.
    alSourcei(m_source, AL_LOOPING, loop && !m_queue);
    if (m_queue) {
        m_queue->Feed(m_source);
    } else {
        alSourcei(m_source, AL_BUFFER, static_cast<ALint>(m_sound->Buffer(m_isMixedDown)));
        alSourcei(m_source, AL_SAMPLE_OFFSET, static_cast<ALint>(m_time * m_sound->Rate()));
        alSourcePlay(m_source);
    }
}

void Voice::Send(bool all)
{
    const Vector3 &to = m_output.direction, &was = m_sent.direction;
    // A source from the pool still has the settings of its last voice, so a new binding sends
    // everything.
    if (all || m_output.gain != m_sent.gain)
        alSourcef(m_source, AL_GAIN, m_output.gain);
    if (all || m_output.pitch != m_sent.pitch)
        alSourcef(m_source, AL_PITCH, m_output.pitch);
    if (all || to.x != was.x || to.y != was.y || to.z != was.z)
        alSource3f(m_source, AL_POSITION, to.x, to.y, -to.z);   // the library's listener looks along -z
    m_sent = m_output;
}

void Voice::Unbind()
{
    if (m_source == 0)
        return;
    // Reads the source, so it must come before the source is returned.
    m_time = Time();
    m_device->ReturnSource(std::exchange(m_source, 0));
    // Only now, as the source has let go of the queue's buffers and they can be deleted.
    m_queue = nullptr;
}

bool Voice::Advance(double seconds, double clock)
{
    if (paused)
        return true;
    if (m_queue)
        return m_queue->Feed(m_source);
    if (m_source != 0) {
        // A looping source doesn't stop by itself, so the library is asked only about the others.
        ALint state = AL_PLAYING;
        if (!m_sentLoop)
            alGetSourcei(m_source, AL_SOURCE_STATE, &state);
        return state != AL_STOPPED;
    }
    if (!m_sound)
        return true;
    // Counts only the part of the frame after the scheduled start: with a start at 10.0 and the
    // clock now at 10.005, a frame of 0.02 s adds 0.005 s times the pitch.
    m_time += Within(clock - m_startAt, 0, seconds) * m_output.pitch;
    if (loop)
        m_time = std::fmod(m_time, m_sound->Length());
    return m_time < m_sound->Length();
}

}   // namespace engine
