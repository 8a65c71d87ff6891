/*
 * Decodes a movie on its own thread, ahead of the playback, into two queues behind one mutex: cues
 * (pictures, ends of laps, a failure) and stereo samples. Decode asks WaitForNeed what is short,
 * adds one piece a round, and sleeps when both queues are full enough. TakeCue and Read empty them
 * on the playback's side, and Wake sends the thread back to work. Cue times and m_framesRead both
 * count from the first lap's beginning, so sound and pictures can be compared.
 */
#include "engine/movies/movie_reader.h"

#include "engine/movies/movie_decoder.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

constexpr std::size_t cuesAhead = 4;
constexpr std::size_t samplesAhead = 2 * MovieDecoder::Rate;
constexpr std::size_t mostWaitingBytes = 16 << 20;   // of pictures that are passed on the way to the sound

// A picture so many seconds late isn't converted; yet a machine that never catches up still shows some.
constexpr double tooLate = 0.1;
// After eight drops the ninth late picture is converted and the count begins again.
constexpr int mostDroppedInRow = 8;

}   // namespace

MovieReader::MovieReader(std::string path)
{
    channels = 2;
    rate = MovieDecoder::Rate;
    m_thread = std::thread([this, path = std::move(path)] { Run(path); });
}

// The lock has to be released before the join, because the thread needs the mutex to see m_quit in
// WaitForNeed and return.
MovieReader::~MovieReader()
{
    {
        const std::lock_guard lock(m_mutex);
        m_quit = true;
        Wake();
    }
    m_thread.join();
}

// Needs m_mutex held. Clearing m_isAhead is what ends the wait in WaitForNeed; a notification
// alone would let it sleep on.
void MovieReader::Wake()
{
    m_isAhead = false;
    m_changed.notify_all();
}

void MovieReader::WaitUntilAhead()
{
    std::unique_lock lock(m_mutex);
    m_changed.wait(lock, [&] { return m_isAhead || m_hasFailed; });
}

std::optional<MovieReader::Cue> MovieReader::TakeCue(double until, double now)
{
    const std::lock_guard lock(m_mutex);
    // Noted even when no cue is due, since AddPicture judges by it which pictures are too late to
    // convert.
    m_now = now;
    if (m_cues.empty() || m_cues.front().time > until)
        return {};
    Cue cue = std::move(m_cues.front());
    m_cues.pop_front();
    Wake();
    return cue;
}

MovieReader::Format MovieReader::GetFormat()
{
    const std::lock_guard lock(m_mutex);
    return m_format;
}

void MovieReader::Recycle(std::vector<std::byte> pixels)
{
    const std::lock_guard lock(m_mutex);
    m_spare.push_back(std::move(pixels));
}

void MovieReader::Follow(double time, bool loop)
{
    m_playTime = time;
    m_loop = loop;
    const std::lock_guard lock(m_mutex);
    DropLateSound();
}

bool MovieReader::HasFailed()
{
    const std::lock_guard lock(m_mutex);
    return m_hasFailed;
}

// After a gap in the sound: a stall, or a track that is shorter than the pictures. Played, it would lag for good.
void MovieReader::DropLateSound()
{
    // Positive when the playback is past the next unread frame. At 3 s with 2.5 s read, half a
    // second is dropped; a lag of 0.05 s is under tooLate and stays.
    const std::int64_t late = std::llround(m_playTime * rate) - m_framesRead;
    if (m_samples.empty() || static_cast<double>(late) < tooLate * rate)
        return;
    const std::int64_t frames = std::min<std::int64_t>(late, std::ssize(m_samples) / 2);
    m_samples.erase(m_samples.begin(), m_samples.begin() + 2 * frames);
    m_framesRead += frames;
    Wake();
}

std::size_t MovieReader::Read(std::span<std::int16_t> samples)
{
    const std::lock_guard lock(m_mutex);
    DropLateSound();
    auto frames = static_cast<std::int64_t>(std::min(samples.size(), m_samples.size()) / 2);
    // Samples beyond a waiting End belong to the next lap. With the end at 10 s and 9.9 s read, at
    // most 0.1 s more is handed out.
    if (const auto end = std::ranges::find(m_cues, Cue::Kind::End, &Cue::kind); !m_loop && end != m_cues.end())
        frames = std::clamp<std::int64_t>(std::llround(end->time * rate) - m_framesRead, 0, frames);
    if (frames == 0)
        return 0;
    std::copy_n(m_samples.begin(), 2 * frames, samples.begin());
    m_samples.erase(m_samples.begin(), m_samples.begin() + 2 * frames);
    m_framesRead += frames;
    Wake();
    return static_cast<std::size_t>(frames);
}

void MovieReader::Run(const std::string& path)
{
    // An exception that left the thread's function would terminate the program, so it becomes a
    // cue behind the pictures that already wait.
    try {
        MovieDecoder decoder(path);
        {
            const std::lock_guard lock(m_mutex);
            m_format = {decoder.Width(), decoder.Height(), decoder.HasSound()};
        }
        Decode(decoder);
    } catch (const std::exception& error) {
        const std::lock_guard lock(m_mutex);
        m_cues.push_back({.kind = Cue::Kind::Failure, .reason = error.what()});
        m_hasFailed = true;
        m_changed.notify_all();
    }
}

void MovieReader::Decode(MovieDecoder& decoder)
{
    double lapStart = 0;
    std::vector<std::int16_t> samples;
    for (Need need; (need = WaitForNeed(decoder)) != Need::Nothing; samples.clear()) {
        // Need::Sound comes only while there is something left to read, so the rewind is reached
        // only when no picture is left either.
        if (const std::optional<double> time = need == Need::Picture ? decoder.NextPicture() : std::nullopt) {
            AddPicture(decoder, lapStart + *time);
        } else if (!decoder.IsReadToEnd()) {
            decoder.ReadPacket(samples);
        } else {
            // The end of one lap is the start of the next: after a lap of 10 s, a picture at 0.5 s
            // gets the time 10.5.
            lapStart += decoder.Rewind(samples);
            AddCue({.kind = Cue::Kind::End, .time = lapStart});
        }
        const std::lock_guard lock(m_mutex);
        m_samples.insert(m_samples.end(), samples.begin(), samples.end());
    }
}

MovieReader::Need MovieReader::WaitForNeed(const MovieDecoder& decoder)
{
    const bool canReadSound = decoder.HasSound() && !decoder.IsReadToEnd() && decoder.WaitingBytes() < mostWaitingBytes;
    std::unique_lock lock(m_mutex);
    while (!m_quit) {
        // Sound first, when it is about to run out: a gap in it is worse than a late picture.
        if (canReadSound && m_samples.size() < samplesAhead / 4)
            return Need::Sound;
        if (m_cues.size() < cuesAhead)
            return Need::Picture;
        if (canReadSound && m_samples.size() < samplesAhead)
            return Need::Sound;
        m_isAhead = true;
        m_changed.notify_all();
        m_changed.wait(lock, [&] { return !m_isAhead; });
    }
    return Need::Nothing;
}

void MovieReader::AddPicture(MovieDecoder& decoder, double time)
{
    std::vector<std::byte> pixels;
    {
        const std::lock_guard lock(m_mutex);
        if (time < m_now - tooLate && ++m_droppedInRow <= mostDroppedInRow)
            return;
        m_droppedInRow = 0;
        if (!m_spare.empty()) {
            pixels = std::move(m_spare.back());
            m_spare.pop_back();
        }
    }
    // Outside the lock, so that Read and TakeCue needn't wait for the conversion.
    decoder.ConvertPicture(pixels);
    AddCue({.time = time, .pixels = std::move(pixels)});
}

void MovieReader::AddCue(Cue cue)
{
    const std::lock_guard lock(m_mutex);
    m_cues.push_back(std::move(cue));
}

}   // namespace engine
