#pragma once

#include "land.h"

namespace mapmaker {

/// A thing of which the map has many, each loaded when the player comes near. It stands on the origin.
struct Model
{
    std::string name;
    Shape solid;               // in the way
    Shape leaves;              // only to look at
    bool isBuilding = false;   // it has a collider
};

/// What stands on the land, sorted by how it is drawn and what it does to walkers.
struct Things
{
    Things(const Description& map, const Land& land);

    struct Placed
    {
        std::size_t model;
        Vector3 position;
        float yaw;   // degrees
        float scale;
    };

    // Always there.
    Shape decks;        // stone to walk on
    Shape masonry;      // stone in the way
    Shape mound;        // the cave from outside
    Shape caveInside;   // its colours hold its light

    std::vector<Model> models;
    std::vector<Placed> placed;
};

}   // namespace mapmaker
