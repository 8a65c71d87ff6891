// mapmaker DESCRIPTION.json OUT makes the sources (docs/assets.md) of a map out of its description (description.h). For
// "valley.json" these are
//
//     OUT/content/maps/valley/    map.prefab.json, the whole map's template, and its meshes, materials and pictures
//     OUT/walkable.json           the mesh for `pack navigation`

#include "engine/core/scene/layers.h"
#include "engine/files/file.h"
#include "pictures.h"
#include "things.h"

#include <nlohmann/json.hpp>

#include <cstdio>
#include <filesystem>

namespace mapmaker {
namespace {

using Json = nlohmann::ordered_json;

/// One object of the template.
struct Piece
{
    std::string name;
    const Shape& shape;
    std::string material;
    /// Of its collider; on the default layer it has none, and isn't baked. Walkers stand on "Terrain" alone.
    int layer;
};

class MapWriter
{
public:
    MapWriter(const std::string& out, const std::string& name) : m_out(out), m_name(name)
    {
        Folder::Create(PathOf(""));
    }

    void WriteMaterial(const std::string& name, const std::optional<Picture>& texture) const
    {
        Json material{{"class", "Material"}, {"shader", "Lit"}};
        if (texture) {
            File::Write(PathOf(name + ".png"), EncodePng(*texture));
            material["values"].push_back({{"name", "_MainTex"}, {"texture", Reference(name + ".png")}});
        }
        File::Write(PathOf(name + ".mat.json"), material.dump(4));
    }

    void WritePieces(std::span<const Piece> pieces) const
    {
        Json root{{"name", m_name}};
        Shape walkable;
        for (const Piece& piece : pieces) {
            const std::string mesh = piece.name + ".mesh.json";
            File::Write(PathOf(mesh), piece.shape.Json());
            Json object{{"name", piece.name}, {"layer", piece.layer}};
            object["components"].push_back(
                {{"class", "MeshRenderer"},
                 {"sharedMesh", Reference(mesh)},
                 {"sharedMaterials", Json::array({Reference(piece.material + ".mat.json")})}});
            if (piece.layer != Layers::Default) {
                object["components"].push_back({{"class", "MeshCollider"}, {"sharedMesh", Reference(mesh)}});
                walkable.Add(piece.shape);
            }
            root["children"].push_back(object);
        }
        File::Write(PathOf("map.prefab.json"), Json{{"objects", Json::array({root})}}.dump(4));
        File::Write(m_out + "/walkable.json", walkable.Json());
    }

private:
    std::string PathOf(const std::string& file) const { return m_out + "/content/maps/" + m_name + "/" + file; }
    Json Reference(const std::string& file) const { return {{"asset", "maps/" + m_name + "/" + file}}; }

    std::string m_out;
    std::string m_name;
};

void MakeMap(const std::string& source, const std::string& out)
{
    const Description map = Description::Parse(File::ReadAll(source));
    const Land land(map);
    const Shape ground = land.MakeShape();
    const Things things(map, land);
    const Piece pieces[] = {{"ground", ground, "land", Layers::Terrain},
                            {"decks", things.decks, "stone", Layers::Terrain},
                            {"masonry", things.masonry, "stone", Layers::Building},
                            {"props", things.props, "plain", Layers::SmallBuilding},
                            {"leaves", things.leaves, "plain", Layers::Default}};
    Shape casters;
    for (const Piece& piece : std::span(pieces).subspan(1))
        casters.Add(piece.shape);

    const MapWriter writer(out, std::filesystem::path(source).stem());
    writer.WriteMaterial("land", PaintLand(land, casters, map.sun));
    writer.WriteMaterial("stone", PaintStone());
    writer.WriteMaterial("plain", {});
    writer.WritePieces(pieces);
}

}   // namespace
}   // namespace mapmaker

int main(int count, char** arguments)
{
    if (count != 3) {
        std::fputs("mapmaker DESCRIPTION.json OUT\n", stderr);
        return 2;
    }
    try {
        mapmaker::MakeMap(arguments[1], arguments[2]);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "mapmaker: %s: %s\n", arguments[1], error.what());
        return 1;
    }
}
