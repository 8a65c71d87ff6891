/*
 * Gives scripts the movie components and a function that plays a movie over the full screen.
 */
#include "cutscenes/movies/cutscene_movies.h"

#include "cutscenes/movies/mobile_movie_play_end.h"
#include "cutscenes/movies/play_movie_mgr.h"
#include "engine/movies/full_screen_movie.h"

namespace cutscenes {

namespace {

void PlayMovie(Arguments& in, Results&)
{
    // Argument 1. Anything but text becomes an empty path, which plays nothing and logs nothing.
    const std::string path = in.Kind(1) == ValueKind::Text ? in.Read<std::string>(1) : "";
    if (!path.empty() && !FullScreenMovie::Play(path))
        Log::Error(path);
}

}   // namespace

void DescribeCutsceneMovies(script::ScriptRegistry& r)
{
    r.Class<PlayMovieMgr>().Class<MobileMoviePlayEnd>();
    r.Table("GameUtil").Function("PlayMovie", PlayMovie);
}

}   // namespace cutscenes
