#pragma once

#include "engine/core/event_list.h"
#include "engine/movies/movie_playback.h"

namespace engine {

/// What both players have in common. The picture becomes "_MainTex" of the object's renderer, or the texture of its raw
/// image; the last one stays after the end. Switching the player off stops it.
class MoviePlayer : public Component
{
public:
    /// From the beginning when it is stopped, else from where it has paused.
    void Play();
    void Pause() { SetPaused(true); }
    /// Back to the beginning, without a report.
    void Stop();
    /// From Play to the end or a stop; false while paused.
    bool IsPlaying() const { return m_isStarted && !m_isPaused; }
    bool IsPaused() const { return m_isPaused; }
    void SetPaused(bool paused);
    /// Seconds into the movie.
    float Time() const { return m_playback ? static_cast<float>(m_playback->Time()) : 0; }

    /// Black until the first movie has opened; it takes each movie's size.
    Texture2D& Texture();

    std::string path;   // relative to the read-only asset folder, or absolute; of the next playback
    bool loop = false;
    bool playOnStart = false;

    // Each once a playback, in the player's Update. A loop never finishes; a movie that can't be opened logs an error
    // and finishes without having opened.
    EventList<> opened;
    EventList<> finished;

protected:
    template <class T>
    static void DescribePlayer(ClassRecord<T>& c);

    /// Opens `path` and decodes its beginning, without playing or reporting. Stops what plays.
    void Prepare();
    bool HasOpened() const { return m_hasOpened; }

private:
    void Start() final;
    void Update(float dt) final;
    void Disabled() final { Close(); }
    void Destroyed() final { Close(); }
    void Quitting() final { Close(); }

    void Close();
    void ShowOnObject();

    std::unique_ptr<MoviePlayback> m_playback;
    AssetRef<Texture2D> m_texture;
    bool m_isStarted = false;   // else a playback is only prepared
    bool m_isPaused = false;
    bool m_hasOpened = false;
};

/// The first back end of cutscene movies.
class MovieTexturePlayer final : public MoviePlayer
{
public:
    static void Describe(ClassRecord<MovieTexturePlayer>& c);
};

/// The second back end, which can prepare a movie ahead.
class VideoPlayer final : public MoviePlayer
{
public:
    static void Describe(ClassRecord<VideoPlayer>& c);

    using MoviePlayer::Prepare;
    /// Plays that movie from its beginning, or only prepares it.
    void Open(std::string file, bool autoPlay);
    /// Whether its playback control exists: from "opened" on, until the next playback is made.
    bool HasControl() const { return HasOpened(); }
};

void DescribeMovies(Registry& registry);

}   // namespace engine
