// mapmaker DESCRIPTION.json OUT makes the sources (docs/assets.md) of a map out of its description (description.h). For
// "valley.json" these are
//
//     OUT/content/maps/valley/    map.prefab.json, the map's template with its dynamic-load list; a template for each
//                                 model that the list names; the terrain; meshes, materials and pictures
//     OUT/walkable.json           the mesh for `pack navigation`
//
// mapmaker CELLS.txt OUT makes those of a territory map (realm.h).

#include "engine/core/scene/layers.h"
#include "engine/files/file.h"
#include "engine/maths/quaternion.h"
#include "pictures.h"
#include "plants.h"
#include "realm.h"
#include "water.h"
#include "weather.h"

#include <cstdio>
#include <filesystem>
#include <future>
#include <map>

namespace mapmaker {
namespace {

// Construction already does work: the members parse the description, shape the land, place the
// things, create the folder and write two materials. Make() then runs the steps that gather their
// results in m_data, m_children, m_culled and m_solid, and writes those out at its end. The steps
// append, so Make() is for a single call; a second would list everything twice.
class MapMaker
{
public:
    MapMaker(const std::string& source, const std::string& out)
        : m_map(Description::Parse(File::ReadAll(source))), m_name(std::filesystem::path(source).stem()), m_out(out)
    {}

    void Make()
    {
        // Painting the land needs nothing but m_land and m_writer, both const, so it runs beside
        // the steps below. If one of them throws, the future's destructor still waits for the
        // task, so the members it uses outlive it.
        auto land = std::async(std::launch::async, [&] { return m_writer.WritePicture("land", PaintLand(m_land)); });
        // These two fill m_solid, on which the walkable mesh and the shadow casters depend, so
        // they come before both.
        AddFixedThings();
        AddStreamedThings();
        Shape walkable = m_land.MakeWalkable();
        walkable.Add(m_solid);
        const Obstacles casters(Casters());
        AddLight(casters);
        AddOpenAir(casters);
        // get() waits for the painter and rethrows here whatever it threw.
        AddTerrain(land.get());
        AddCullingAreas();

        // Json values are copied into the template, so whatever a step adds to m_data, m_children
        // or m_culled after this point would not reach the file.
        m_children.push_back({{"name", "CullingObjects"}, {"children", m_culled}});
        m_writer.WriteTemplate("map",
                               {{"name", m_name}, {"components", Json::array({m_data})}, {"children", m_children}});
        File::Write(m_out + "/walkable.json", walkable.Json());
    }

private:
    // Each shape is used twice: as an object of the map, and in m_solid for the walkable mesh and
    // the shadows. The cave's inside goes straight to the root's children instead of m_culled, so
    // it does not lie below "CullingObjects".
    void AddFixedThings()
    {
        const Json stone =
            m_writer.WriteMaterial("stone", "Lit", {{"_MainTex", m_writer.WritePicture("stone", PaintStone())}});
        const Json glowing = m_writer.WriteMaterial("glowing", "Colored");
        // Walkers stand on "Terrain" alone.
        m_culled.push_back(m_writer.WriteObject("decks", m_things.decks, stone, Layers::Terrain));
        m_culled.push_back(m_writer.WriteObject("masonry", m_things.masonry, stone, Layers::Building));
        m_culled.push_back(m_writer.WriteObject("mound", m_things.mound, m_plain, Layers::Building));
        m_children.push_back(m_writer.WriteObject("cave", m_things.caveInside, glowing, Layers::Building));
        for (const Shape* shape : {&m_things.decks, &m_things.masonry, &m_things.mound, &m_things.caveInside})
            m_solid.Add(*shape);
        // No components: only a named place for others to find, at the height of the bare ground.
        m_children.push_back({{"name", "fireplace"}, {"position", ToJson(m_land.PointAt(m_map.fireplace))}});
    }

    /// Houses have a layer of their own: the camera looks through them, where other walls pull it in.
    Json WriteModel(const Model& model) const
    {
        // On the default layer WriteObject adds no collider, so a prop stops walkers only through
        // m_solid and the walkable mesh. A house gets a collider from its layer.
        if (model.kind == Model::Prop) {
            Json prop = m_writer.WriteObject(model.name, model.solid, m_plain, Layers::Default);
            prop["components"].push_back({{"class", "NormalInstancing"}});
            return prop;
        }
        Json house = m_writer.WriteObject(model.name, model.solid, m_cover, Layers::SmallBuilding);
        house["components"].push_back({{"class", "CameraCoverTransparent"}});
        return house;
    }

    void AddStreamedThings()
    {
        // A template is written when its model is first placed, and later placements reuse the
        // path. Placements of models 2, 5 and 2 give two templates and three entries in the list;
        // a model that is never placed gets none.
        std::map<std::size_t, std::string> paths;   // by model
        for (const auto& [index, position, yaw, scale, tint] : m_things.placed) {
            const Model& model = m_things.models[index];
            // This stands before the check of the kind because trunks and the like must block
            // walkers and throw shadows too, although WritePlants draws trees and grass and the
            // list leaves them out.
            m_solid.Add(model.solid, position, yaw, scale);
            if (model.kind != Model::Building && model.kind != Model::Prop)
                continue;
            if (!paths.contains(index))
                paths[index] = m_writer.WriteTemplate(model.name, WriteModel(model));
            const Quaternion turn = Quaternion::Euler({0, yaw, 0});
            // The box is taken from the whole model, leaves included, and moved with the same
            // position, turn and scale as the entry, so the two must change together.
            const Bounds box = model.Whole().Box().Transformed(Matrix::TRS(position, turn, Vector3::One() * scale));
            m_data["dynamicLoadDatas"].push_back({{"path", paths[index]},
                                                  {"position", ToJson(position)},
                                                  {"rotation", {turn.x, turn.y, turn.z, turn.w}},
                                                  {"scale", {scale, scale, scale}},
                                                  {"boundCenter", ToJson(box.center)},
                                                  {"boundSize", ToJson(box.Size())}});
        }
        // The land is centred on the origin: a reach of 100 gives -100 to 100 along x and z.
        m_data["minMapPos"] = {-m_land.Reach(), 0, -m_land.Reach()};
        m_data["maxMapPos"] = {m_land.Reach(), 30, m_land.Reach()};
    }

    /// All that throws a baked shadow.
    Shape Casters() const
    {
        // A copy of m_solid, which already holds the solid part of each placed model. So only
        // leaves are added here, and the walkable mesh, which takes m_solid itself, stays free of
        // them and of the spectators.
        Shape casters = m_solid, person;
        for (const Things::Placed& each : m_things.placed) {
            if (const Model& model = m_things.models[each.model]; model.kind != Model::Grass)
                casters.Add(model.leaves, each.position, each.yaw, each.scale);
        }
        // A plain upright column 1.6 high stands in for each spectator. The drawn figures are not
        // part of any shape here.
        person.AddBand(Ring({}, 0.2f, 4), Ring({0, 1.6f, 0}, 0.2f, 4), Color::White());
        for (const Things::Spectator& spectator : m_things.spectators)
            casters.Add(person, spectator.position);
        return casters;
    }

    /// The map begins by day. Scripts find the evening's lightmap by its path.
    void AddLight(const Obstacles& casters)
    {
        // The size sets the cost as well: BakeLightmap traces sun rays for half as many pixels
        // again along each side, 1536 for the day and 768 for the evening.
        const Json lightmap = m_writer.WritePicture("day_lightmap", BakeLightmap(m_land, casters, m_map.day, 1024));
        m_writer.WritePicture("evening_lightmap", BakeLightmap(m_land, casters, m_map.evening, 512));
        // The list's one entry, at index 0; the terrain in AddTerrain gives 0 as its "lightmap".
        m_data["textureDatas"].push_back({{"lightmapFar", lightmap}});
        m_data["ambient_mode"] = 1;
        m_data["renderSettings"] = {{"ambientSkyColor", ToJson(m_map.day.ambient)},
                                    {"ambientEquatorColor", ToJson(m_map.day.ambient)},
                                    {"ambientGroundColor", ToJson(Dimmed(m_map.day.ambient, 0.75f))},
                                    {"ambientIntensity", 1},
                                    {"fog", 1},
                                    {"fogMode", 1},
                                    {"fogColor", ToJson(m_map.day.haze)},
                                    {"fogStartDistance", m_map.hazeFrom},
                                    {"fogEndDistance", m_map.hazeTo}};
        m_data["SkyBoxCubeMap"] = m_writer.WriteMaterial("sky", "Lumen Crest/Sky");
        // The reflections reuse the cube map of the rigs' first component, so WriteLightRigs must
        // keep that component first and name its "defaultCubemap". Since `rigs` is const, looking
        // up a missing key would be undefined behaviour instead of adding a null.
        const Json rigs = WriteLightRigs(m_map, m_writer);
        m_data["refMode"] = 1;
        m_data["reflectionsCubeMap"] = rigs["components"][0]["defaultCubemap"];
        m_children.push_back(rigs);
    }

    /// What draws itself without a renderer that a culling area could switch. Scripts hide it in the cave.
    void AddOpenAir(const Obstacles& casters)
    {
        // Without spectators the object has no "children" member at all, as push_back creates the
        // array on first use.
        Json stands = ObjectWith("stands", {{{"class", "SceneAudienceMgr"}}});
        for (const auto& [position, yaw] : m_things.spectators)
            stands["children"].push_back(
                {{"name", "place"}, {"position", ToJson(position)}, {"rotation", {0, Rounded(yaw), 0}}});
        const Json children = Json::array({WriteSea(m_map, m_writer), WritePond(m_map, m_writer), WriteRain(m_writer),
                                           WritePlants(m_map, m_things, casters, m_writer), stands});
        m_children.push_back({{"name", "open air"}, {"children", children}});
    }

    void AddTerrain(const Json& texture)
    {
        // Heights are stored as fractions of Span above Lowest, and the object is lowered by
        // Lowest to make up for it. The plain at 0 becomes (0 + 4) / 32 = 0.125, which is 4 units
        // above an object at -4, so at 0 again. All heights must lie within that span to stay
        // between 0 and 1.
        const float reach = m_land.Reach();
        Json data{
            {"class", "TerrainData"}, {"resolution", Land::Resolution}, {"size", {2 * reach, Land::Span, 2 * reach}}};
        Json& heights = data["heights"];
        for (float height : m_land.Heights())
            heights.push_back((height - Land::Lowest) / Land::Span);
        const Json terrain{{"class", "Terrain"},
                           {"terrainData", m_writer.Write("terrain", data)},
                           {"material", m_writer.WriteMaterial("land", "Lit", {{"_MainTex", texture}})},
                           {"pixelError", 6},
                           {"lightmap", 0}};
        Json object = ObjectWith("ground", {terrain, {{"class", "TerrainCollider"}}});
        object["layer"] = Layers::Terrain;
        // The terrain extends from its object's position towards higher x and z, so the object
        // sits at the square's low corner, not at its centre.
        object["position"] = {-reach, Land::Lowest, -reach};
        m_children.push_back(object);
    }

    /// "outdoors" owns all that is culled and shows it; the cave's depths overrule that.
    void AddCullingAreas()
    {
        // Both areas carry a rule for the same object, "outdoors", and differ in place, size and
        // option.
        auto add = [&](const std::string& name, const Vector3& center, const Vector3& size, int option) {
            const Json rule{{"script", {{"object", "outdoors"}}}, {"cullingOptions", option}};
            const Json area{{"class", "CullingArea_Auto"}, {"areaList", Json::array({rule})}};
            m_children.push_back({{"name", name},
                                  {"position", ToJson(center)},
                                  {"scale", ToJson(size)},
                                  {"components", Json::array({area})}});
        };
        constexpr int show = 1, alwaysHide = 2;
        // Twice as wide as the land in each direction: a reach of 100 makes a square of 200 and an
        // area of 400, so a camera beyond the shore is still inside.
        add("outdoors", {}, Vector3::One() * (4 * m_land.Reach()), show);
        add("cave depths", m_map.cave.depthsCenter, m_map.cave.depthsSize, alwaysHide);
        m_data["HasCullingArea"] = true;
    }

    // The order of declaration is the order of construction and matters from here to m_cover. Land
    // keeps a reference to m_map, m_things reads both, and m_writer needs m_out and m_name. A
    // copied MapMaker would hold a land that still refers to the first one's description.
    const Description m_map;
    const std::string m_name;
    const std::string m_out;
    const Land m_land{m_map};
    const Things m_things{m_map, m_land};
    const MapWriter m_writer{m_out + "/content", m_name};
    // This and m_cover write their files during construction, so they must stay below m_writer.
    const Json m_plain = m_writer.WriteMaterial("plain", "Lit");
    /// Its alpha counts only while it hides the player.
    const Json m_cover = m_writer.WriteMaterial("cover", "Lit", {{"_Color", {0.92, 0.92, 0.92, 0.25}}});

    // The component that holds the map's settings; the streamed things, the light and the culling
    // areas each add their members.
    Json m_data{{"class", "MapDynLoadSavingData"}};
    Json m_children;   // of the root
    Json m_culled;
    Shape m_solid;   // all things that are in the way
};

}   // namespace
}   // namespace mapmaker

// Exits with 2 for a wrong number of arguments, 1 when the work fails, and 0 otherwise.
int main(int count, char** arguments)
{
    if (count != 3) {
        std::fputs("mapmaker DESCRIPTION.json|CELLS.txt OUT\n", stderr);
        return 2;
    }
    try {
        // The ending alone decides, in lower case: "realm.TXT" would be parsed as a description.
        if (std::string_view(arguments[1]).ends_with(".txt"))
            mapmaker::MakeRealm(arguments[1], arguments[2]);
        else
            mapmaker::MapMaker(arguments[1], arguments[2]).Make();
    } catch (const std::exception& error) {
        // Also reports what the painting thread threw, as get() passes it on.
        std::fprintf(stderr, "mapmaker: %s: %s\n", arguments[1], error.what());
        return 1;
    }
}
