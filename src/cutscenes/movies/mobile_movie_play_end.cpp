/*
 * Watches one of two movie players for its end and passes that on to the scripts. Start picks the
 * player by m_version and subscribes to it, Update retries the loop flag while a VideoPlayer has
 * no control yet, and Destroyed takes the subscriptions back.
 */
#include "cutscenes/movies/mobile_movie_play_end.h"

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"

namespace cutscenes {

void MobileMoviePlayEnd::Describe(ClassRecord<MobileMoviePlayEnd>& c)
{
    using E = MobileMoviePlayEnd;
    c.Order(Step::Update, 1);   // after the player, whose control may come to exist in this frame
    c.Field("m_version", &E::m_version);
    c.Field("m_movie", &E::m_movie);
    c.Field("m_movieParent", &E::m_movieParent);
    c.Field("m_camera", &E::m_camera);
    c.Field("m_loopValue", &E::m_loopValue);
    c.Method("PlayMovieEnd", &E::PlayMovieEnd);
    c.Method("SetMp4PlayEnd", &E::SetMp4PlayEnd);
    c.Method("PlayEnd", &E::PlayEnd);
}

void MobileMoviePlayEnd::Start()
{
    if (m_movieParent)
        m_movieParent->SetLayer(MovieLayer);
    if (m_camera)
        m_camera->layerMask = 1u << MovieLayer;
    m_notifyMp4 = m_nullControl = false;

    if (m_version == 1) {
        if (!m_movie)
            m_movie = Object().Get<MovieTexturePlayer>();
        // Kept apart from m_movie, a described field that may be set anew later, so that Destroyed
        // unsubscribes from the player subscribed to here.
        m_watchedMovie = m_movie;
        if (m_movie)
            m_movie->finished.Add(this, &MobileMoviePlayEnd::PlayMovieEnd);
    } else if ((m_video = Object().Get<VideoPlayer>())) {
        m_video->finished.Add(this, &MobileMoviePlayEnd::SetMp4PlayEnd);
        SetLoopWhenControlExists();
    }
}

void MobileMoviePlayEnd::Update(float)
{
    if (m_nullControl && m_video)
        SetLoopWhenControlExists();
}

void MobileMoviePlayEnd::Destroyed()
{
    if (m_watchedMovie)
        m_watchedMovie->finished.Remove(this, &MobileMoviePlayEnd::PlayMovieEnd);
    if (m_video)
        m_video->finished.Remove(this, &MobileMoviePlayEnd::SetMp4PlayEnd);
}

// Needs m_video, which both callers check. While there is no control, m_nullControl stays true and
// Update calls this again; once the flag is set, the retries stop.
void MobileMoviePlayEnd::SetLoopWhenControlExists()
{
    m_nullControl = !m_video->HasControl();
    if (!m_nullControl)
        m_video->loop = m_loopValue;
}

void MobileMoviePlayEnd::SetMp4PlayEnd()
{
    // The exchange gives the old value: false at the first end, true at later ones, such as those
    // of a loop.
    if (!std::exchange(m_notifyMp4, true))
        PlayEnd();
}

void MobileMoviePlayEnd::PlayEnd()
{
    if (script::wLua::L)
        script::CallGlobal("OnCGPlayEnd");
}

}   // namespace cutscenes
