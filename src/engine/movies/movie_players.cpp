/*
 * Lets components play a movie into a texture and show it on their own object. Prepare creates a
 * playback, Play marks it as started, and only then does Update advance it and report opening and
 * finishing. Stop drops a playback that has started but keeps one that is merely prepared, while
 * Close drops both.
 */
#include "engine/movies/movie_players.h"

#include "engine/canvas/graphics/image.h"
#include "engine/core/log.h"
#include "engine/movies/full_screen_movie.h"
#include "engine/render/renderer.h"

namespace engine {

template <class T>
void MoviePlayer::DescribePlayer(ClassRecord<T>& c)
{
    c.Field("path", &T::path);
    c.Field("loop", &T::loop);
    c.Field("playOnStart", &T::playOnStart);
    c.Property("isPlaying", &T::IsPlaying);
    c.Computed("isPaused", &T::IsPaused, &T::SetPaused);
    c.Property("time", &T::Time);
    c.Property("texture", [](T& self) { return &self.Texture(); });
    c.Method("Play", &T::Play);
    c.Method("Pause", &T::Pause);
    c.Method("Stop", &T::Stop);
}

void MovieTexturePlayer::Describe(ClassRecord<MovieTexturePlayer>& c)
{
    DescribePlayer(c);
}

void VideoPlayer::Describe(ClassRecord<VideoPlayer>& c)
{
    DescribePlayer(c);
    c.Property("hasControl", &VideoPlayer::HasControl);
    c.Method("Prepare", [](VideoPlayer& self) { self.Prepare(); });
    c.Method("Open", &VideoPlayer::Open);
}

void DescribeMovies(Registry& registry)
{
    registry.Class<MovieTexturePlayer>().Class<VideoPlayer>().Class<FullScreenMovie>();
}

void MoviePlayer::Start()
{
    // Play may have been called before Start; calling it again would only undo a pause.
    if (playOnStart && !m_isStarted)
        Play();
}

void MoviePlayer::Update(float)
{
    if (!m_isStarted)
        return;
    m_playback->loop = loop;
    const MoviePlayback::Report report = m_playback->Advance(Texture());
    if (report == MoviePlayback::Report::Opened) {
        m_hasOpened = true;
        ShowOnObject();
        // Comes last because a handler may call Stop, which destroys the playback.
        opened();
    } else if (report == MoviePlayback::Report::Finished) {
        const std::string error = m_playback->Error();
        // Closed before `finished` is raised, so that a handler can call Play and get a new run.
        // The error is copied first, as it belongs to the playback.
        Close();
        if (!error.empty())
            Log::Error(error);
        if (!IsDestroyed())
            finished();
    }
}

// Calling this on a started movie takes it back to the beginning. A playback that is only prepared
// is kept if the path is the same, along with what it has decoded ahead.
void MoviePlayer::Prepare()
{
    Stop();
    m_hasOpened = false;
    // A file that was missing when it was prepared may have been downloaded since.
    if (!m_playback || m_playback->Path() != path || m_playback->HasFailed())
        m_playback = std::make_unique<MoviePlayback>(path);
}

// On a started movie this only ends the pause.
void MoviePlayer::Play()
{
    if (!m_isStarted)
        Prepare();
    m_isStarted = true;
    SetPaused(false);
}

void MoviePlayer::SetPaused(bool paused)
{
    m_isPaused = paused;
    if (m_playback)
        m_playback->SetPaused(paused);
}

void MoviePlayer::Stop()
{
    if (m_isStarted)   // one that is only prepared stands at the beginning
        m_playback = nullptr;
    m_isStarted = m_isPaused = false;
}

void MoviePlayer::Close()
{
    Stop();
    m_playback = nullptr;
}

// One black pixel until the movie opens. The same texture is resized later, so references to it
// stay valid.
Texture2D& MoviePlayer::Texture()
{
    if (!m_texture) {
        m_texture = Make<Texture2D>(1, 1);
        m_texture->Fill({0, 0, 0, 1});
        m_texture->wrap = TextureWrap::Clamp;
    }
    return *m_texture;
}

void MoviePlayer::ShowOnObject()
{
    if (auto* image = Object().Get<RawImage>())
        image->SetTexture(m_texture);
    if (auto* renderer = Object().Get<Renderer>(); renderer && renderer->OwnMaterial())
        renderer->OwnMaterial()->SetMainTexture(m_texture);
}

void VideoPlayer::Open(std::string file, bool autoPlay)
{
    path = std::move(file);
    Prepare();
    if (autoPlay)
        Play();
}

}   // namespace engine
