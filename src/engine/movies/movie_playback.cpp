/*
 * Keeps a movie's pictures in step with the mixer's clock. Advance adds the clock's progress to
 * m_time and passes it to the reader, then TakeCues works through the cues that are due: pictures,
 * the end of a lap, or a failure. Time stands still until the first picture is shown, and the
 * voice starts together with it. The reader is shared with the voice, which takes its sound from
 * it.
 */
#include "engine/movies/movie_playback.h"

#include "engine/audio/mixer/mixer.h"
#include "engine/core/frame.h"
#include "engine/files/app_folders.h"
#include "engine/movies/movie_reader.h"

#include <limits>

namespace engine {

std::string MoviePlayback::FileOf(const std::string& path)
{
    const std::string file = PathOf(path);
    return file.starts_with('/') ? file : AppFolders::Instance().assets + "/" + file;
}

MoviePlayback::MoviePlayback(std::string path)
    : m_path(std::move(path)), m_reader(std::make_shared<MovieReader>(FileOf(m_path)))
{}

MoviePlayback::~MoviePlayback() = default;

bool MoviePlayback::HasFailed() const
{
    return m_reader->HasFailed();
}

MoviePlayback::Report MoviePlayback::Advance(Texture2D& texture)
{
    // The audio clock: the pictures keep to the sound, and rest with it while the application is paused.
    const double clock = Mixer::Instance().Clock(), passed = clock - std::exchange(m_lastClock, clock);
    if (m_hasOpened && !m_voice.paused) {
        // The first step is the length of the frame before the opening, often one that loaded much. A sound card has
        // played nothing in that time.
        const bool isFirstStep = !std::exchange(m_hasMoved, true);
        // After a frame of 2 s with the voice at 0.02 s, the movie moves on by 0.02 s; without a
        // playing voice it moves by the full 2 s.
        m_time += isFirstStep && m_voice.IsPlaying() ? std::min(passed, m_voice.Time()) : passed;
    }
    m_reader->Follow(m_time, loop);
    return TakeCues(texture);
}

MoviePlayback::Report MoviePlayback::TakeCues(Texture2D& texture)
{
    constexpr double rounding = 1e-4;
    const bool waits = engine::Time::IsFollowingFrames();
    // Until the movie has opened, the first picture is due whatever its time. Later the small
    // margin admits a picture that rounding puts just after m_time.
    const double until = m_hasOpened ? m_time + rounding : std::numeric_limits<double>::max();
    for (;;) {
        if (waits)
            m_reader->WaitUntilAhead();
        std::optional<MovieReader::Cue> cue = m_reader->TakeCue(until, waits ? 0 : m_time);
        if (!cue)
            return Report::None;
        switch (cue->kind) {
        case MovieReader::Cue::Kind::Picture:
            Show(std::move(cue->pixels), texture);
            // Later pictures stay in the loop, so the last one due remains in the texture.
            if (std::exchange(m_hasOpened, true))
                break;
            if (m_reader->GetFormat().hasSound)
                m_voice.Play(m_reader);
            return Report::Opened;
        case MovieReader::Cue::Kind::End:
            if (!loop)
                return Report::Finished;
            // m_time runs on through the laps: at 25 s, with a lap begun at 20 s, Time gives 5.
            m_lapStart = cue->time;
            break;
        case MovieReader::Cue::Kind::Failure:
            m_error = "movie " + m_path + (m_hasOpened ? " is damaged: " : " can't be opened: ") + cue->reason;
            return Report::Finished;
        }
    }
}

void MoviePlayback::Show(std::vector<std::byte> pixels, Texture2D& texture)
{
    const MovieReader::Format format = m_reader->GetFormat();
    if (texture.Width() != format.width || texture.Height() != format.height ||
        texture.Format() != TextureFormat::RGBA32 || !texture.IsReadable())
        texture.Resize(format.width, format.height, TextureFormat::RGBA32, false);
    // The buffer that the texture held before goes back to the reader for reuse.
    m_reader->Recycle(texture.ExchangeBytes(std::move(pixels)));
}

}   // namespace engine
