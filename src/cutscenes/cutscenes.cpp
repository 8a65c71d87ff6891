/*
 * Passes one registry through the describe functions of the dramas, timelines, movies, faces and
 * plots, so that a single call registers them.
 */
#include "cutscenes/cutscenes.h"

#include "cutscenes/drama/dramas.h"
#include "cutscenes/faces/faces.h"
#include "cutscenes/movies/cutscene_movies.h"
#include "cutscenes/plot/plots.h"
#include "cutscenes/timeline/timelines.h"

namespace cutscenes {

void DescribeCutscenes(script::ScriptRegistry& r)
{
    DescribeDramas(r);
    DescribeTimelines(r);
    DescribeCutsceneMovies(r);
    DescribeFaces(r);
    DescribePlots(r);
}

}   // namespace cutscenes
