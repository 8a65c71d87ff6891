#pragma once

#include "engine/audio/clips/sound_stream.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

namespace engine {

class MovieDecoder;

/// The thread of one playback, and what it has decoded ahead: a few pictures, and a second of sound, which a voice reads
/// as a stream. At the movie's end it goes on with the beginning, so that a loop has no gap; times count on through
/// these laps. Private to this module.
class MovieReader final : public SoundStream
{
public:
    /// What the playback comes to at a time, in order.
    struct Cue
    {
        enum class Kind
        {
            Picture,
            End,      // of a lap
            Failure   // nothing follows
        };

        Kind kind = Kind::Picture;
        double time = 0;   // seconds
        std::vector<std::byte> pixels = {};
        std::string reason = {};
    };
    struct Format
    {
        int width = 0;
        int height = 0;
        bool hasSound = false;
    };

    explicit MovieReader(std::string path);
    ~MovieReader() override;

    /// Returns once the thread is as far ahead as it goes.
    void WaitUntilAhead();
    /// The next cue, if it is there and its time is `until` at most. Pictures long before `now` may be left out.
    std::optional<Cue> TakeCue(double until, double now);
    /// Known from the first picture on.
    Format GetFormat();
    /// Takes back a picture's memory.
    void Recycle(std::vector<std::byte> pixels);

    /// Where the playback stands, in seconds through all laps: sound that comes too late for that is left out. Unless it
    /// loops, the sound ends with the lap that is playing.
    void Follow(double time, bool loop);
    bool HasFailed();
    std::size_t Read(std::span<std::int16_t> samples) override;
    bool HasEnded() const override { return false; }

private:
    enum class Need
    {
        Nothing,
        Picture,
        Sound
    };

    void Run(const std::string& path);
    void Decode(MovieDecoder& decoder);
    Need WaitForNeed(const MovieDecoder& decoder);
    void AddPicture(MovieDecoder& decoder, double time);
    void AddCue(Cue cue);
    void DropLateSound();
    void Wake();

    bool m_loop = false;      // the main thread's
    double m_playTime = 0;    // likewise
    int m_droppedInRow = 0;   // the reading thread's

    std::mutex m_mutex;
    std::condition_variable m_changed;
    Format m_format;
    std::deque<Cue> m_cues;
    std::vector<std::vector<std::byte>> m_spare;
    std::deque<std::int16_t> m_samples;
    std::int64_t m_framesRead = 0;
    double m_now = 0;
    bool m_isAhead = false;
    bool m_hasFailed = false;
    bool m_quit = false;
    std::thread m_thread;
};

}   // namespace engine
