#include "cutscenes/cutscenes.h"

#include "cutscenes/movies/cutscene_movies.h"

namespace cutscenes {

void DescribeCutscenes(script::ScriptRegistry& r)
{
    DescribeCutsceneMovies(r);
}

}   // namespace cutscenes
