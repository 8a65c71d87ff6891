#pragma once

#include "engine/audio/mixer/voice.h"
#include "engine/render/textures/texture.h"

namespace engine {

class MovieReader;

/// One run through a movie, in real time: pictures into a texture, sound into a 2D voice. A thread decodes ahead from its
/// construction on; it plays from the first Advance. Late pictures are dropped, unless the clocks follow the frames:
/// then a frame waits for its picture.
class MoviePlayback
{
public:
    enum class Report
    {
        None,
        Opened,    // the first picture is in the texture
        Finished   // also for a movie that can't be opened or is damaged: see Error
    };

    /// The file of a movie's path: a relative one lies in the read-only asset folder.
    static std::string FileOf(const std::string& path);

    explicit MoviePlayback(std::string path);
    ~MoviePlayback();

    const std::string& Path() const { return m_path; }
    /// Once a frame, until it has finished. The texture takes the movie's size.
    Report Advance(Texture2D& texture);
    /// Whether its thread has given up, which Advance may not have come to yet.
    bool HasFailed() const;
    /// Why it has finished early, with its path; else empty.
    const std::string& Error() const { return m_error; }

    /// Seconds into the movie.
    double Time() const { return m_time - m_lapStart; }
    void SetPaused(bool paused) { m_voice.paused = paused; }

    bool loop = false;

private:
    Report TakeCues(Texture2D& texture);
    void Show(std::vector<std::byte> pixels, Texture2D& texture);

    std::string m_path;
    std::string m_error;
    std::shared_ptr<MovieReader> m_reader;
    Voice m_voice;
    bool m_hasOpened = false;
    bool m_hasMoved = false;
    double m_time = 0;   // through all laps
    double m_lapStart = 0;
    double m_lastClock = 0;
};

}   // namespace engine
