// mapmaker DESCRIPTION.json OUT makes the sources (docs/assets.md) of a map out of its description (description.h). For
// "valley.json" these are
//
//     OUT/content/maps/valley/    map.prefab.json, the map's template with its dynamic-load list; a template for each
//                                 model that the list names; their meshes, materials and pictures
//     OUT/walkable.json           the mesh for `pack navigation`

#include "engine/core/scene/layers.h"
#include "engine/files/file.h"
#include "engine/maths/quaternion.h"
#include "map_writer.h"
#include "pictures.h"
#include "things.h"

#include <cstdio>
#include <filesystem>
#include <future>

namespace mapmaker {
namespace {

Json ToJson(const Vector3& v)
{
    return {v.x, v.y, v.z};
}

Json ToJson(const Color& c)
{
    return {c.r, c.g, c.b, c.a};
}

class MapMaker
{
public:
    MapMaker(const std::string& source, const std::string& out)
        : m_map(Description::Parse(File::ReadAll(source))), m_name(std::filesystem::path(source).stem()), m_out(out)
    {}

    void Make()
    {
        auto land = std::async(std::launch::async, [&] { return m_writer.WritePicture("land", PaintLand(m_land)); });
        AddFixedThings();
        AddStreamedThings();
        m_walkable.Add(m_solid);
        m_casters.Add(m_solid);
        const Json lightmap = m_writer.WritePicture("lightmap", BakeLightmap(m_land, m_casters, m_map.weather));
        m_data["textureDatas"].push_back({{"lightmapFar", lightmap}});
        AddGround(m_writer.WriteMaterial("land", "Lit", land.get()));
        AddWeather();
        AddCullingAreas();

        m_children.push_back({{"name", "CullingObjects"}, {"children", m_culled}});
        m_writer.WriteTemplate("map",
                               {{"name", m_name}, {"components", Json::array({m_data})}, {"children", m_children}});
        File::Write(m_out + "/walkable.json", m_walkable.Json());
    }

private:
    void AddFixedThings()
    {
        const Json stone = m_writer.WriteMaterial("stone", "Lit", m_writer.WritePicture("stone", PaintStone()));
        const Json glowing = m_writer.WriteMaterial("glowing", "Colored");
        // Walkers stand on "Terrain" alone.
        m_culled.push_back(m_writer.WriteObject("decks", m_things.decks, stone, Layers::Terrain));
        m_culled.push_back(m_writer.WriteObject("masonry", m_things.masonry, stone, Layers::Building));
        m_culled.push_back(m_writer.WriteObject("mound", m_things.mound, m_plain, Layers::Building));
        m_children.push_back(m_writer.WriteObject("cave", m_things.caveInside, glowing, Layers::Building));
        for (const Shape* shape : {&m_things.decks, &m_things.masonry, &m_things.mound, &m_things.caveInside})
            m_solid.Add(*shape);
        m_children.push_back({{"name", "fireplace"}, {"position", ToJson(m_land.PointAt(m_map.fireplace))}});
    }

    void AddStreamedThings()
    {
        std::vector<std::string> paths;
        std::vector<Bounds> boxes;
        for (const Model& model : m_things.models) {
            Shape whole = model.solid;
            whole.Add(model.leaves);
            const int layer = model.isBuilding ? Layers::Building : Layers::Default;
            paths.push_back(
                m_writer.WriteTemplate(model.name, m_writer.WriteObject(model.name, whole, m_plain, layer)));
            boxes.push_back(whole.Box());
        }
        for (const auto& [model, position, yaw, scale] : m_things.placed) {
            m_solid.Add(m_things.models[model].solid, position, yaw, scale);
            m_casters.Add(m_things.models[model].leaves, position, yaw, scale);
            const Quaternion turn = Quaternion::Euler({0, yaw, 0});
            const Bounds box = boxes[model].Transformed(Matrix::TRS(position, turn, Vector3::One() * scale));
            m_data["dynamicLoadDatas"].push_back({{"path", paths[model]},
                                                  {"position", ToJson(position)},
                                                  {"rotation", {turn.x, turn.y, turn.z, turn.w}},
                                                  {"scale", {scale, scale, scale}},
                                                  {"boundCenter", ToJson(box.center)},
                                                  {"boundSize", ToJson(box.Size())}});
        }
        m_data["minMapPos"] = {-m_land.Reach(), 0, -m_land.Reach()};
        m_data["maxMapPos"] = {m_land.Reach(), 30, m_land.Reach()};
    }

    /// In tiles, so that what is out of sight isn't drawn. Those near the cave are its floor, and never culled.
    void AddGround(const Json& material)
    {
        for (int tile = 0; tile < Land::TileCount; ++tile) {
            const Shape shape = m_land.MakeTile(tile);
            const std::string name = "ground_" + std::to_string(tile);
            const Bounds box = shape.Box();
            const bool isCaveFloor = DistanceToLine({box.center.x, box.center.z}, m_map.cave.points) <
                                     box.extents.Length() + m_map.cave.width / 2;
            (isCaveFloor ? m_children : m_culled)
                .push_back(m_writer.WriteObject(name, shape, material, Layers::Terrain));
            m_data["notDynLoadDatas"].push_back({{"renderer", {{"object", name}}},
                                                 {"objectName", name},
                                                 {"lightmapIndex", 0},
                                                 {"lightmapScaleOffset", {1, 1, 0, 0}}});
            m_walkable.Add(shape);
        }
    }

    void AddWeather()
    {
        const Description::Weather& weather = m_map.weather;
        m_data["ambient_mode"] = 1;
        m_data["renderSettings"] = {{"ambientSkyColor", ToJson(weather.ambient)},
                                    {"ambientEquatorColor", ToJson(weather.ambient)},
                                    {"ambientGroundColor", ToJson(Dimmed(weather.ambient, 0.75f))},
                                    {"ambientIntensity", 1},
                                    {"fog", 1},
                                    {"fogMode", 1},
                                    {"fogColor", ToJson(weather.haze)},
                                    {"fogStartDistance", weather.hazeFrom},
                                    {"fogEndDistance", weather.hazeTo}};
        const Json light{{"class", "Light"}, {"color", ToJson(weather.sunlight)}};
        m_children.push_back(
            {{"name", "Sun"}, {"rotation", {weather.sun.x, weather.sun.y, 0}}, {"components", Json::array({light})}});
        AddSky();
    }

    /// Haze up to the horizon, in which the fog ends. Light and fog stay the scene's: the lightmap was baked with them.
    void AddSky()
    {
        const Description::Weather& weather = m_map.weather;
        const Json stops = Json::array({{{"at", 0.5}, {"color", ToJson(weather.haze)}},
                                        {{"at", 0.75}, {"color", ToJson(Lerp(weather.haze, weather.zenith, 0.7f))}},
                                        {{"at", 1}, {"color", ToJson(weather.zenith)}}});
        const Json environment{{"class", "QXV2Env"},
                               {"useCustomLight", false},
                               {"useFog", false},
                               {"rayleighColorRamp", {{"stops", stops}}},
                               {"atmosphereThickness", 0.15},
                               {"sunSource", {{"object", "Sun"}}},
                               {"sunColor", ToJson(weather.sunlight)}};
        m_children.push_back({{"name", "Sky"}, {"components", Json::array({environment})}});
        m_data["SkyBoxCubeMap"] = m_writer.WriteMaterial("sky", "Lumen Crest/Sky");
    }

    /// "outdoors" owns all that is culled and shows it; the cave's depths overrule that.
    void AddCullingAreas()
    {
        auto add = [&](const std::string& name, const Vector3& center, const Vector3& size, int option) {
            const Json rule{{"script", {{"object", "outdoors"}}}, {"cullingOptions", option}};
            const Json area{{"class", "CullingArea_Auto"}, {"areaList", Json::array({rule})}};
            m_children.push_back({{"name", name},
                                  {"position", ToJson(center)},
                                  {"scale", ToJson(size)},
                                  {"components", Json::array({area})}});
        };
        constexpr int show = 1, alwaysHide = 2;
        add("outdoors", {}, Vector3::One() * (4 * m_land.Reach()), show);
        add("cave depths", m_map.cave.depthsCenter, m_map.cave.depthsSize, alwaysHide);
        m_data["HasCullingArea"] = true;
    }

    const Description m_map;
    const std::string m_name;
    const std::string m_out;
    const Land m_land{m_map};
    const Things m_things{m_map, m_land};
    const MapWriter m_writer{m_out + "/content", m_name};
    const Json m_plain = m_writer.WriteMaterial("plain", "Lit");

    Json m_data{{"class", "MapDynLoadSavingData"}};
    Json m_children;   // of the root
    Json m_culled;
    Shape m_solid;   // all things that are in the way
    Shape m_casters;
    Shape m_walkable;
};

}   // namespace
}   // namespace mapmaker

int main(int count, char** arguments)
{
    if (count != 3) {
        std::fputs("mapmaker DESCRIPTION.json OUT\n", stderr);
        return 2;
    }
    try {
        mapmaker::MapMaker(arguments[1], arguments[2]).Make();
    } catch (const std::exception& error) {
        std::fprintf(stderr, "mapmaker: %s: %s\n", arguments[1], error.what());
        return 1;
    }
}
