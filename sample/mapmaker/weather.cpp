/*
 * Writes the light of day and evening, and the rain, as trees of JSON objects. Both times of day
 * are built by the same helpers from their own Daylight, with the word "day" or "evening" as the
 * prefix of files and objects. The parts find each other by these object names, so a name has to
 * change everywhere at once. Rain and splashes share a particle maker and a helper that hangs
 * boxes below a manager; both areas start switched off.
 */
#include "weather.h"

#include "engine/maths/random.h"
#include "pictures.h"

namespace mapmaker {

namespace {

// Two pictures fill six faces. In the usual order of a cube's faces the third and fourth are up
// and down, so the ground side shows the top picture too, and the four sides look alike.
Json WriteReflection(const std::string& time, const Description::Daylight& light, const MapWriter& writer)
{
    // The cube map is made of their pixels, so these stay readable.
    const Json side = writer.WriteFile(time + "_side.png", EncodePng(PaintSkyFace(light, true)));
    const Json top = writer.WriteFile(time + "_top.png", EncodePng(PaintSkyFace(light, false)));
    return writer.Write(time + ".cubemap", {{"class", "Cubemap"}, {"faces", {side, side, top, top, side, side}}});
}

/// Haze up to the horizon, in which the fog ends. Light and fog stay the scene's: the lightmap was baked with them.
void AddSunAndSky(const std::string& time, const Description::Daylight& light, bool isActive, Json& objects)
{
    // The name matters: the sky's `sunSource` below, the light rigs and, for "day sun", the sea
    // refer to it.
    Json sun = ObjectWith(time + " sun", {{{"class", "Light"}, {"color", ToJson(light.sunlight)}}});
    sun["rotation"] = {light.sun.x, light.sun.y, 0};
    // Seven tenths of the change from haze to zenith happen between 0.5 and 0.75, the rest up to
    // 1, so the colour turns fastest just above the haze.
    const Json stops = Json::array({{{"at", 0.5}, {"color", ToJson(light.haze)}},
                                    {{"at", 0.75}, {"color", ToJson(Lerp(light.haze, light.zenith, 0.7f))}},
                                    {{"at", 1}, {"color", ToJson(light.zenith)}}});
    const Json environment{{"class", "QXV2Env"},
                           {"useCustomLight", false},
                           {"backLightColor", ToJson(light.ambient)},
                           {"useFog", false},
                           {"fogColor", ToJson(light.haze)},
                           {"rayleighColorRamp", {{"stops", stops}}},
                           {"atmosphereThickness", 0.15},
                           {"cloudLight", ToJson(light.clouds)},
                           {"sunSource", {{"object", time + " sun"}}},
                           {"sunColor", ToJson(light.sunlight)}};
    // Sun and sky get the same state, so that one time of day is on or off as a whole. The loop
    // works on copies, since the elements of a braced list are constant.
    for (Json object : {sun, ObjectWith(time + " sky", {environment})}) {
        object["active"] = isActive;
        objects.push_back(object);
    }
}

/// Particles anywhere in a box, as the rain's shaders want them: four vertices at the middle of each.
Shape MakeParticles(int count, const Bounds& box, Random& random)
{
    Shape shape;
    auto within = [&](float extent) { return random.Float(-extent, extent); };
    // The four vertices of a particle share one position and differ in their texture coordinates,
    // by which a shader can spread them. Until then the two triangles have no area. The second
    // particle has the indices 4, 5, 6 and 4, 6, 7; 3500 particles make 14000 vertices and 21000
    // indices.
    for (int first = 0; first < 4 * count; first += 4) {
        // Braces evaluate from left to right, so x, y and z draw their random numbers in a fixed
        // order. Arguments in parentheses would not promise that.
        const Vector3 middle =
            box.center + Vector3{within(box.extents.x), within(box.extents.y), within(box.extents.z)};
        for (const Vector2 corner : {Vector2{0, 0}, {0, 1}, {1, 1}, {1, 0}})
            shape.vertices.push_back({middle, Vector3::Up(), corner, Color::White()});
        shape.indices.insert(shape.indices.end(), {first, first + 1, first + 2, first, first + 2, first + 3});
    }
    return shape;
}

Json RainArea(const std::string& name, const Json& manager, const char* boxClass, int boxes, const Json& material)
{
    Json object = ObjectWith(name, {manager});
    // The switch is on the area alone; its boxes are not marked, so switching the area is enough.
    object["active"] = false;
    const Json renderer{{"class", "MeshRenderer"}, {"sharedMaterials", Json::array({material})}};
    for (int i = 0; i < boxes; ++i)
        object["children"].push_back(ObjectWith("box", {renderer, {{"class", boxClass}}}));
    return object;
}

}   // namespace

Json WriteLightRigs(const Description& map, const MapWriter& writer)
{
    const Json rigs{{"class", "SwitchLightEnvironment"},
                    {"defaultLight", {{"object", "day sun"}}},
                    {"otherLight", {{"object", "evening sun"}}},
                    {"defaultCubemap", WriteReflection("day", map.day, writer)},
                    {"otherCubemap", WriteReflection("evening", map.evening, writer)}};
    Json object = ObjectWith("light rigs", {rigs});
    // Day is the active one, in step with `defaultLight` and `defaultCubemap` above. Evening has
    // to start inactive, or two suns would shine at once.
    AddSunAndSky("day", map.day, true, object["children"]);
    AddSunAndSky("evening", map.evening, false, object["children"]);
    return object;
}

Json WriteRain(const MapWriter& writer)
{
    constexpr float splashArea = 12;
    // The seed is fixed and both meshes draw from the same sequence, drops first. Another number
    // of drops therefore moves the splashes as well.
    Random random(11);
    // The two layers fall from 0 to -80, so drops from 35 to 75 above them always fill the heights from -5 to 35.
    const Json drops = writer.WriteMesh("drops", MakeParticles(3500, {{0, 55, 0}, {22, 20, 22}}, random));
    // Extents are half sizes: 12 gives -6 to 6, a square as wide as the `areaSize` below. The
    // height of 0 keeps the splashes in one plane.
    const Json rings =
        writer.WriteMesh("splashes", MakeParticles(70, {{}, {splashArea / 2, 0, splashArea / 2}}, random));
    const Json rain{{"class", "RainManager"}, {"preGennedMeshes", Json::array({drops})}};
    const Json splashes{
        {"class", "RainSplashManager"}, {"areaSize", splashArea}, {"preGennedMeshes", Json::array({rings})}};

    Json object = ObjectWith("weather", {{{"class", "Weather"}, {"duringTime", 1.5}, {"changeToRate", 0.7}}});
    object["children"] = {
        RainArea("drops", rain, "RainBox", 2, writer.WriteMaterial("drops", "Rain", {{"_Size", {0.03, 0.8, 0, 0}}})),
        RainArea("splashes", splashes, "RainsplashBox", 9, writer.WriteMaterial("splashes", "RainSplash"))};
    return object;
}

}   // namespace mapmaker
