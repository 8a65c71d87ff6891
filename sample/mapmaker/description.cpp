/*
 * Turns the text of a map into a Description by way of nlohmann's from_json functions. Parse
 * starts the conversion, which goes down through the lists and structs to the vectors and colours.
 * The library finds each function through the namespace of its type, so those for engine types
 * have to stay in engine and the others in mapmaker.
 */
#include "description.h"

#include <nlohmann/json.hpp>

namespace engine {

void from_json(const nlohmann::json& json, Vector2& v)
{
    // A list that is too short throws; further elements are ignored.
    v = {json.at(0), json.at(1)};
}

void from_json(const nlohmann::json& json, Vector3& v)
{
    v = {json.at(0), json.at(1), json.at(2)};
}

void from_json(const nlohmann::json& json, Color& c)
{
    c = {json.at(0), json.at(1), json.at(2)};
}

}   // namespace engine

namespace mapmaker {

/// Reads a struct from the object with its members' names.
#define READ_MEMBERS(Type, ...)                                                                                        \
    void from_json(const nlohmann::json& nlohmann_json_j, Type& nlohmann_json_t)                                       \
    {                                                                                                                  \
        NLOHMANN_JSON_EXPAND(NLOHMANN_JSON_PASTE(NLOHMANN_JSON_FROM, __VA_ARGS__))                                     \
    }

// The names are both members and JSON keys, and a key that isn't there throws. A new member has to
// be added here too, or it isn't read. Description comes last because its conversion needs those
// of its parts.
READ_MEMBERS(Description::Hill, at, top, radius, height)
READ_MEMBERS(Description::Road, points, width)
READ_MEMBERS(Description::Wall, points, height)
READ_MEMBERS(Description::Bridge, from, to, width, arches)
READ_MEMBERS(Description::Scatter, at, radius, count)
READ_MEMBERS(Description::House, at, yaw, style)
READ_MEMBERS(Description::Cave, points, width, height, depthsCenter, depthsSize)
READ_MEMBERS(Description::Crag, at, radius, height)
READ_MEMBERS(Description::Sea, level, waves, color)
READ_MEMBERS(Description::Pond, at, radii)
READ_MEMBERS(Description::Wind, towards, strength)
READ_MEMBERS(Description::Fence, points)
READ_MEMBERS(Description::Stand, from, to, rows)
READ_MEMBERS(Description::Daylight, sun, sunlight, ambient, zenith, haze, clouds)
READ_MEMBERS(Description, reach, coast, sea, pond, wind, hazeFrom, hazeTo, day, evening, square, fireplace, cave,
             houses, hills, crags, roads, walls, fences, stands, bridges, trees, grass, rocks)

Description Description::Parse(std::string_view json)
{
    // The return value converts implicitly, which calls the from_json for Description.
    return nlohmann::json::parse(json);
}

}   // namespace mapmaker
