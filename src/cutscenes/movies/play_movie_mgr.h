#pragma once

#include "engine/movies/movie_players.h"
#include "script/lua_callback.h"

namespace cutscenes {

using namespace engine;

/// Lets scripts play a movie on whichever player its object carries, and tells them of its start and its end. Without a
/// player it does nothing.
class PlayMovieMgr final : public Component
{
public:
    static void Describe(ClassRecord<PlayMovieMgr>& c);

    /// Each is called once; to hear of the next playback, scripts register again.
    void RegisterCall(script::LUACALLBACKFUNC finish, script::LUACALLBACKFUNC start);
    /// Finds the players and gives them the path of the next playback.
    void Init(std::string path);

    /// From the beginning.
    void Play();
    void Pause();
    void RecoverPlay();
    void Stop();
    /// Of the MovieTexturePlayer only.
    bool GetPauseState() const { return m_mt && m_mt->IsPaused(); }
    /// Of the VideoPlayer only.
    void SetLoop(bool loop);

    // The VideoPlayer's reports of its start and its end: each at most once after a Play.
    void recodeFunc();
    void overFunc();

    int m_version = 2;   // the scripts' note of the player that they have prepared: 1 MovieTexturePlayer, 2 VideoPlayer

private:
    void Destroyed() override;

    void ReportStart() { m_recodeCall.CallOnce(); }
    void ReportEnd() { m_fanishCall.CallOnce(); }
    void ForgetVideoPlayer();

    Handle<MovieTexturePlayer> m_mt;
    Handle<VideoPlayer> m_mp;
    std::string m_path;
    script::LUACALLBACKFUNC m_fanishCall;
    script::LUACALLBACKFUNC m_recodeCall;
    bool recodeNotif = true;
    bool overNotif = true;
};

}   // namespace cutscenes
