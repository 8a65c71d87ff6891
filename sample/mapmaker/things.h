#pragma once

#include "land.h"

namespace mapmaker {

/// A thing of which the map has many. It stands on the origin.
struct Model
{
    enum Kind
    {
        Building,   // loaded when the player comes near; it has a collider
        Prop,       // loaded likewise, and drawn together with its kin
        Tree,
        Grass
    };

    Shape Whole() const
    {
        Shape whole = solid;
        whole.Add(leaves);
        return whole;
    }

    std::string name;
    Kind kind;
    Shape solid;    // in the way
    Shape leaves;   // only to look at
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
        Color tint = Color::White();   // of a plant
    };
    struct Spectator
    {
        Vector3 position;
        float yaw;
    };

    // Always there.
    Shape decks;        // stone to walk on
    Shape masonry;      // stone in the way
    Shape mound;        // the cave from outside
    Shape caveInside;   // its colours hold its light

    std::vector<Model> models;
    std::vector<Placed> placed;
    std::vector<Spectator> spectators;
};

}   // namespace mapmaker
