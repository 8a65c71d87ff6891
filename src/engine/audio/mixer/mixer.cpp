/*
 * Runs one frame of sound: raises beforeMix, places the voices and shares out the sources, moves
 * the audio clock, stops the voices that have ended and raises afterMix. Voices enter and leave
 * m_voices themselves through Play and Stop, so a loop that may stop a voice walks the list
 * backwards.
 */
#include "engine/audio/mixer/mixer.h"

#include "engine/audio/mixer/sound_device.h"
#include "engine/core/application_pause.h"
#include "engine/core/frame.h"
#include "engine/core/scene/transform.h"

#include <algorithm>
#include <cstdlib>

namespace engine {

namespace {

/// A longer frame is mixed in pieces of so many seconds, with the streams fed between them.
constexpr double longestPiece = 0.05;

}   // namespace

Mixer& Mixer::Instance()
{
    static Mixer& mixer = *new Mixer;
    return mixer;
}

Mixer::Mixer()
{
    Frame::On(Phase::Sound, [this] { RunFrame(); });
    // Marks only the voices that play when the pause begins. One that is started during the pause
    // isn't marked, and RunFrame lets it run on unheard.
    ApplicationPause::Changed().Add([this](bool paused) {
        for (Voice* voice : m_voices)
            voice->m_rests = paused;
        if (m_device)
            m_device->SetPaused(paused);
    });
}

void Mixer::OpenDevice()
{
    m_device = std::make_unique<SoundDevice>(Time::IsFollowingFrames());
    // A piece of 0.05 s is 2400 frames, and rounding can make it one more. The two spare frames
    // cover that: 2402 frames, or 4804 floats.
    m_samples.resize(2 * static_cast<std::size_t>(longestPiece * Rate + 2));
    std::atexit([] { Instance().CloseDevice(); });   // before the library ends, which would complain
}

void Mixer::CloseDevice()
{
    while (!m_voices.empty())
        m_voices.back()->Stop();
    m_device = nullptr;
}

void Mixer::RunFrame()
{
    const double seconds = Time::UnscaledDelta();
    beforeMix(seconds);
    if (ApplicationPause::IsPaused()) {
        // Frames may go on, as in a minimized window. What they begin runs unheard, not all at once after the pause.
        for (std::size_t i = m_voices.size(); i-- > 0;) {
            Voice& voice = *m_voices[i];
            if (!voice.m_rests && !voice.loop && !voice.Advance(seconds, m_clock))
                voice.Stop();
        }
        return afterMix();
    }
    if (!m_voices.empty())
        SoundVoices();
    const bool inPieces = m_device && m_device->IsLoopback();
    // A frame of 0.12 s becomes three pieces of 0.04 s, and a loopback frame of 0 s has none. A
    // sound card mixes by itself, so one step is enough there.
    const int pieces = inPieces ? static_cast<int>(std::ceil(seconds / longestPiece)) : 1;
    for (int i = 0; i < pieces; ++i)
        Advance(seconds / pieces);
    afterMix();
}

void Mixer::SoundVoices()
{
    if (!m_device)
        OpenDevice();

    std::array<Voice::Ears, 2> ears;
    for (const SoundLayer layer : {SoundLayer::Sources, SoundLayer::Events}) {
        if (const Transform* listener = ListenerOf(layer))
            ears[static_cast<std::size_t>(layer)] = {listener->Position(), Inverse(listener->Rotation())};
    }
    for (Voice* voice : m_voices)
        voice->Aim(ears[static_cast<std::size_t>(voice->layer)]);

    const std::size_t heard = std::min(m_voices.size(), m_device->SourceCount());
    if (heard < m_voices.size()) {
        // Only splits the list: the `heard` most important voices come first, in no particular
        // order. This reorders m_voices, so nothing may rely on its order.
        std::ranges::nth_element(m_voices, m_voices.begin() + static_cast<std::ptrdiff_t>(heard),
                                 [](const Voice* a, const Voice* b) { return a->IsMoreImportant(*b); });
        // Must come before the others sound, as it frees the sources that they may need.
        for (Voice* voice : std::span(m_voices).subspan(heard))
            voice->Unbind();
    }
    m_device->BeginChanges();
    for (Voice* voice : std::span(m_voices).first(heard))
        voice->Sound(*m_device, m_clock);
    m_device->EndChanges();
}

void Mixer::Advance(double seconds)
{
    const double before = std::exchange(m_clock, m_clock + seconds);
    if (m_device && m_device->IsLoopback() && !(m_voices.empty() && mixed.IsEmpty())) {
        // Rounds both ends on the clock, not the length, so that fractions of a frame don't add up
        // to drift. Steps of 480.48 frames give 480, 481 and 480.
        const auto frames = static_cast<std::size_t>(std::llround(m_clock * Rate) - std::llround(before * Rate));
        const std::span samples = std::span(m_samples).first(2 * frames);
        m_device->Render(samples);
        mixed(samples);
    }
    // Backwards, because Stop erases the voice from the list.
    for (std::size_t i = m_voices.size(); i-- > 0;) {
        if (!m_voices[i]->Advance(seconds, m_clock))
            m_voices[i]->Stop();
    }
}

}   // namespace engine
