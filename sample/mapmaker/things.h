#pragma once

#include "land.h"

namespace mapmaker {

/// What stands on the land, sorted by how it is drawn and what it does to walkers.
struct Things
{
    Things(const Description& map, const Land& land);

    Shape decks;     // stone to walk on
    Shape masonry;   // stone in the way
    Shape props;     // trunks and rocks, in the way
    Shape leaves;    // only to look at
};

}   // namespace mapmaker
