/*
 * Drives up to two players of one object through the same calls and turns their events into two
 * script callbacks. Init has to come first, since it finds the players and stores the path that
 * Play opens. The MovieTexturePlayer's events go straight to the callbacks, while the
 * VideoPlayer's pass through recodeNotif and overNotif, which Play arms.
 */
#include "cutscenes/movies/play_movie_mgr.h"

#include "engine/core/scene/game_object.h"

namespace cutscenes {

void PlayMovieMgr::Describe(ClassRecord<PlayMovieMgr>& c)
{
    using M = PlayMovieMgr;
    using script::LUACALLBACKFUNC, script::LuaReference;
    c.Field("m_version", &M::m_version);
    c.Computed(
        "m_fanishCall", [](M& self) -> const LuaReference& { return self.m_fanishCall; },
        [](M& self, LUACALLBACKFUNC callback) { self.m_fanishCall = std::move(callback); });
    c.Computed(
        "m_recodeCall", [](M& self) -> const LuaReference& { return self.m_recodeCall; },
        [](M& self, LUACALLBACKFUNC callback) { self.m_recodeCall = std::move(callback); });
    c.Method("RegisterCall", &M::RegisterCall);
    c.Method("Init", &M::Init);
    c.Method("Play", &M::Play);
    c.Method("Pause", &M::Pause);
    c.Method("RecoverPlay", &M::RecoverPlay);
    c.Method("Stop", &M::Stop);
    c.Method("GetPauseState", &M::GetPauseState);
    c.Method("SetLoop", &M::SetLoop);
    c.Method("recodeFunc", &M::recodeFunc);
    c.Method("overFunc", &M::overFunc);
}

void PlayMovieMgr::RegisterCall(script::LUACALLBACKFUNC finish, script::LUACALLBACKFUNC start)
{
    m_fanishCall = std::move(finish);
    m_recodeCall = std::move(start);
}

void PlayMovieMgr::Init(std::string path)
{
    m_path = std::move(path);
    // Looked up and subscribed to only while unset, so that a second Init doesn't add ReportEnd
    // twice.
    if (!m_mt && (m_mt = Object().Get<MovieTexturePlayer>()))
        m_mt->finished.Add(this, &PlayMovieMgr::ReportEnd);
    if (m_mt)
        m_mt->path = m_path;
    // The VideoPlayer is looked up at each Init, so the subscriptions to the former one go first;
    // otherwise the same player would report twice.
    ForgetVideoPlayer();
    m_mp = Object().Get<VideoPlayer>();
    if (m_mp) {
        m_mp->opened.Add(this, &PlayMovieMgr::recodeFunc);
        m_mp->finished.Add(this, &PlayMovieMgr::overFunc);
        m_mp->Open(m_path, false);
    }
}

void PlayMovieMgr::ForgetVideoPlayer()
{
    if (m_mp) {
        m_mp->opened.Remove(this, &PlayMovieMgr::recodeFunc);
        m_mp->finished.Remove(this, &PlayMovieMgr::overFunc);
    }
}

void PlayMovieMgr::Destroyed()
{
    ForgetVideoPlayer();
    if (m_mt) {
        m_mt->opened.Remove(this, &PlayMovieMgr::ReportStart);
        m_mt->finished.Remove(this, &PlayMovieMgr::ReportEnd);
    }
}

void PlayMovieMgr::Play()
{
    if (m_mt) {
        m_mt->Stop();
        // Removed before it is added, so that repeated calls of Play leave a single subscription.
        // It has to be there before the player starts, or an early report would be missed.
        m_mt->opened.Remove(this, &PlayMovieMgr::ReportStart);
        m_mt->opened.Add(this, &PlayMovieMgr::ReportStart);
        m_mt->Play();
    }
    if (m_mp) {
        // Armed before Open, so that a report made during that call still counts.
        recodeNotif = overNotif = true;
        m_mp->Open(m_path, true);
    }
}

void PlayMovieMgr::Pause()
{
    if (m_mt)
        m_mt->Pause();
    if (m_mp)
        m_mp->Pause();
}

void PlayMovieMgr::RecoverPlay()
{
    if (m_mt)
        m_mt->SetPaused(false);
    if (m_mp)
        m_mp->Play();
}

void PlayMovieMgr::Stop()
{
    if (m_mt)
        m_mt->Stop();
    if (m_mp)
        m_mp->Stop();
}

void PlayMovieMgr::SetLoop(bool loop)
{
    if (m_mp)
        m_mp->loop = loop;
}

void PlayMovieMgr::recodeFunc()
{
    // The callback is tested first: without one the flag isn't used up, and a callback registered
    // later can still get a report.
    if (m_recodeCall && std::exchange(recodeNotif, false))
        ReportStart();
}

void PlayMovieMgr::overFunc()
{
    if (m_fanishCall && std::exchange(overNotif, false))
        ReportEnd();
}

}   // namespace cutscenes
