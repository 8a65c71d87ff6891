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
    /// A rough peak, on land or in the sea.
    struct Crag
    {
        Vector2 at;
        float radius;
        float height;
    };
    struct Sea
    {
        float level;   // of the troughs
        float waves;   // from there to the highest crests, which stay below the land's 0
        Color color;
    };
    /// An oval on level ground.
    struct Pond
    {
        Vector2 at, radii;
    };
    struct Wind
    {
        float towards;    // degrees from +z towards +x
        float strength;   // how far grass bends, as a share of its height
    };
    struct Fence
    {
        std::vector<Vector2> points;
    };
    /// Rows of spectators: the first along this line, the others behind it as seen from the square.
    struct Stand
    {
        Vector2 from, to;
        int rows;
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
    /// The light of a time of day. Colours are [red, green, blue].
    struct Daylight
    {
        Vector2 sun;   // pitch and yaw of its light
        Color sunlight, ambient, zenith, haze;
        Color clouds;   // grey gives white ones
    };
    /// Things strewn over a circle, wherever nothing else is.
    struct Scatter
    {
        Vector2 at;
        float radius;
        float count;
    };

    float reach;                  // from the origin to the edges of the terrain, which lie under the sea
    std::vector<Vector2> coast;   // once round the island
    Sea sea;
    Pond pond;
    Wind wind;
    float hazeFrom, hazeTo;   // distances from the camera
    Daylight day, evening;
    Vector2 square;   // what the spectators look at
    Vector2 fireplace;
    Cave cave;
    std::vector<House> houses;
    std::vector<Hill> hills;
    std::vector<Crag> crags;
    std::vector<Road> roads;
    std::vector<Wall> walls;
    std::vector<Fence> fences;
    std::vector<Stand> stands;
    std::vector<Bridge> bridges;
    std::vector<Scatter> trees;
    std::vector<Scatter> grass;
    std::vector<Scatter> rocks;
};

}   // namespace mapmaker
