#pragma once

#include "engine/maths/color.h"

#include <string_view>
#include <vector>

namespace mapmaker {

using namespace engine;

/// A map as its JSON file tells it, member by member. Places are [x, z] on the ground, or [x, y, z],
/// all in world units.
struct Description
{
    /// Throws, with the place, when the text is no such description.
    static Description Parse(std::string_view json);

    struct Hill
    {
        Vector2 at;
        float top;      // radius of its flat top
        float radius;   // of its foot
        float height;
    };
    struct Road
    {
        std::vector<Vector2> points;
        float width;
    };
    struct Wall
    {
        std::vector<Vector2> points;
        float height;
    };
    /// A straight piece of a stone bridge, between two points of its deck.
    struct Bridge
    {
        Vector3 from, to;
        float width;
        float arches;   // 0: solid down to the ground. A deck with arches is more than 4 above the ground.
    };
    struct House
    {
        Vector2 at;
        float yaw;   // degrees; at 0 its door faces -z
        int style;   // 0 to 2
    };
    /// A passage on level ground, open at its first point.
    struct Cave
    {
        std::vector<Vector2> points;
        float width, height;
        Vector3 depthsCenter, depthsSize;   // a box inside, from which the outside can't be seen and isn't drawn
    };
    /// Colours are [red, green, blue].
    struct Weather
    {
        Vector2 sun;   // pitch and yaw of its light
        Color sunlight, ambient, zenith, haze;
        float hazeFrom, hazeTo;   // distances from the camera
    };
    /// Things strewn over a circle, wherever nothing else is.
    struct Scatter
    {
        Vector2 at;
        float radius;
        float count;
    };

    float valley;   // radius of the walkable land around the origin; cliffs close it in
    Weather weather;
    Vector2 fireplace;
    Cave cave;
    std::vector<House> houses;
    std::vector<Hill> hills;
    std::vector<Road> roads;
    std::vector<Wall> walls;
    std::vector<Bridge> bridges;
    std::vector<Scatter> trees;
    std::vector<Scatter> rocks;
};

}   // namespace mapmaker
