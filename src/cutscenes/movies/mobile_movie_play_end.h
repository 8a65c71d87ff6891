#pragma once

#include "engine/movies/movie_players.h"
#include "engine/render/cameras/camera.h"

namespace cutscenes {

using namespace engine;

/// On the movie object of a cutscene's scene: gives the movie's screen and camera a layer of their own, and calls the
/// scripts' global "OnCGPlayEnd" when the movie is over.
class MobileMoviePlayEnd final : public Component
{
public:
    static void Describe(ClassRecord<MobileMoviePlayEnd>& c);

    static constexpr int MovieLayer = 29;

    /// The end of the MovieTexturePlayer: reported each time.
    void PlayMovieEnd() { PlayEnd(); }
    /// The end of the VideoPlayer: reported the first time only.
    void SetMp4PlayEnd();
    void PlayEnd();

    int m_version = 1;                    // 1: MovieTexturePlayer; any other: the VideoPlayer of its object
    Handle<MovieTexturePlayer> m_movie;   // its object's unless set
    Handle<GameObject> m_movieParent;     // holds the screen
    Handle<Camera> m_camera;
    bool m_loopValue = false;   // for the VideoPlayer

private:
    void Start() override;
    void Update(float dt) override;
    void Destroyed() override;

    void SetLoopWhenControlExists();

    Handle<MovieTexturePlayer> m_watchedMovie;
    Handle<VideoPlayer> m_video;
    bool m_notifyMp4 = false;
    bool m_nullControl = false;   // the loop flag waits for the VideoPlayer's control
};

}   // namespace cutscenes
