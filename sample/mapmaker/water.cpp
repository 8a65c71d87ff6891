/*
 * Writes the sea and the pond as JSON objects that refer to assets. The assets are written first,
 * because an object holds what the writer returned for them, and the finished object goes back to
 * the caller. The sea gets its shape from the numbers of its Ocean component, while the pond is a
 * flat mesh made here.
 */
#include "water.h"

#include "engine/core/scene/layers.h"
#include "pictures.h"

namespace mapmaker {

Json WriteSea(const Description& map, const MapWriter& writer)
{
    // Takes the size of one repeat and stores its reciprocal: 13 units become a factor of about
    // 0.077.
    auto repeated = [](const Json& texture, float units) {
        return Json{{"texture", texture}, {"value", {1 / units, 1 / units, 0, 0}}};
    };
    const Json ripples = writer.WritePicture("ripples", PaintRipples());
    // One ripple picture serves at two sizes. As 13 and 37 share no divisor, the pair repeats
    // along an axis after 481 units.
    const Json material = writer.WriteMaterial("sea", "Ocean",
                                               {{"ot_DeepWaterColorUnlit", ToJson(map.sea.color)},
                                                {"_Reflection", 0.55},
                                                {"_FoamFrom", 0.68},
                                                {"ot_NormalMap0", repeated(ripples, 13)},
                                                {"ot_NormalMap1", repeated(ripples, 37)},
                                                {"ot_FoamMap", repeated(writer.WritePicture("foam", PaintFoam()), 9)}});
    // One factor keeps the waves in proportion: 2 gives scales of 0.9, 0.6 and 0.5.
    const float waves = map.sea.waves;
    const Json ocean{{"class", "Ocean"},
                     {"mat", material},
                     {"sun", {{"object", "day sun"}}},
                     {"windAngle", 270 - map.wind.towards},   // waves run against their angle
                     {"waveAngles", {0, -50, 35, 0}},
                     {"waveScales", {0.45f * waves, 0.3f * waves, 0.25f * waves, 0}},
                     {"waveLengths", {19, 12, 7.3, 10}},
                     {"waveSpeeds", {2.2, 1.7, 1.2, 0}},
                     {"waveExponents", {2, 1.5, 1, 1}},
                     {"meshResolutionX", 80},
                     {"meshResolutionY", 100}};
    Json object = ObjectWith("sea", {{{"class", "MeshRenderer"}}, ocean});
    object["layer"] = Layers::Water;
    object["position"] = {0, map.sea.level, 0};
    return object;
}

Json WritePond(const Description& map, const MapWriter& writer)
{
    std::vector<Vector3> rim = Ring({}, 1.15f, 16);
    // Stretches the ring to an ellipse around the origin; the object's position moves it to the
    // pond. Radii of 10 and 6 reach 11.5 and 6.9, and the map's y becomes z.
    for (Vector3& point : rim)
        point = {point.x * map.pond.radii.x, 0, point.z * map.pond.radii.y};
    Shape surface;
    surface.AddFace(rim, Color::White());

    const Json material = writer.WriteMaterial("pond", "Mirror", {{"_Color", {0.66, 0.82, 0.88, 1}}});
    Json object = writer.WriteObject("pond", surface, material, Layers::Water);
    object["position"] = {map.pond.at.x, Land::PondLevel, map.pond.at.y};
    // Water isn't in this mask, so the mirror leaves out its own surface, which lies on that
    // layer.
    const auto mirrored = LayerMask(Layers::Default, Layers::Terrain, Layers::Building, Layers::SmallBuilding,
                                    Layers::Player, Layers::FX);
    object["components"].push_back({{"class", "MirrorReflectionCSystem"},
                                    {"m_TextureSize", 768},
                                    {"m_ClipPlaneOffset", 0.01},
                                    {"m_ReflectLayers", mirrored}});
    return object;
}

}   // namespace mapmaker
