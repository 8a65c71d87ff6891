/*
 * Writes trees and grass as instance lists instead of separate objects. For each kind of plant
 * there is a set of prototypes, one for each model, and a grid of chunks that hold the placed
 * plants' matrices and tints. The two are joined by the hash of the model's name, so both sides
 * must hash the same text and names must differ within a kind. The placed things and casters must
 * be complete before WritePlants is called.
 */
#include "plants.h"

#include "engine/core/scene/layers.h"
#include "engine/maths/hash.h"
#include "engine/maths/quaternion.h"
#include "pictures.h"

#include <map>

namespace mapmaker {

namespace {

/// How one kind of plant is drawn.
struct Planting
{
    std::string name;
    Model::Kind kind;
    int layer;
    float chunkSize;
    float reach;   // from the player to the chunks that show
    Json values;   // of its material
};

struct PlantWriter
{
    Json Write(const Planting& planting) const
    {
        const Json data{{"class", "TerrainTreeData"},
                        {"TreeProtoTypeRendererInfos", WritePrototypes(planting)},
                        {"Chunks", Chunks(planting)}};
        return ObjectWith(
            planting.name,
            {{{"class", "TerrainTreeInstancingMgr"}}, data, {{"class", "Seeker"}, {"SeekRadius", planting.reach}}});
    }

    Json WritePrototypes(const Planting& planting) const
    {
        // One material serves all models of the kind, so their differences must lie in the mesh or
        // the tint.
        const Json material = writer.WriteMaterial(planting.name, "Foliage", planting.values,
                                                   {{"keywords", Json::array({"_ALPHATEST_OFF"})}});
        Json prototypes = Json::array();
        for (const Model& model : things.models) {
            if (model.kind != planting.kind)
                continue;
            const Json renderer{{"NameHash", HashText(model.name)},
                                {"SharedMesh", writer.WriteMesh(model.name, model.Whole())},
                                {"SharedMaterials", Json::array({material})},
                                {"Layer", planting.layer}};
            prototypes.push_back({{"NameHash", HashText(model.name)}, {"RendererInfos", Json::array({renderer})}});
        }
        return prototypes;
    }

    Json Chunks(const Planting& planting) const
    {
        const float size = planting.chunkSize;
        // Rounds down, also below zero: with a size of 8, a place of -3 gives -8 and 3 gives 0.
        // Cutting off the fraction would put both into one chunk. Equal cells give exactly equal
        // floats, so these can serve as keys.
        auto lowEdge = [&](float place) { return std::floor(place / size) * size; };
        std::map<std::pair<float, float>, std::map<std::size_t, Json>> records;   // by low corner and model
        for (const Things::Placed& plant : things.placed) {
            const Model& model = things.models[plant.model];
            if (model.kind != planting.kind)
                continue;
            // Created by the first plant of its model in the chunk, so empty chunks are not
            // written. Matrices and colours are parallel lists: each plant must add one to both,
            // in the same order.
            Json& record = records[{lowEdge(plant.position.x), lowEdge(plant.position.z)}][plant.model];
            record["NameHash"] = HashText(model.name);
            record["TreeWorldMats"].push_back(MatrixOf(plant));
            record["ColorArray"].push_back(ToJson(TintOf(plant)));
        }
        Json chunks = Json::array();
        for (const auto& [corner, byModel] : records) {
            const auto [x, z] = corner;
            Json chunk{{"m_worldPosition", {x, z}}, {"m_worldMax", {x + size, z + size}}, {"Size", {size, size}}};
            for (const auto& [model, record] : byModel)
                chunk["treeInfos"].push_back(record);
            chunks.push_back(chunk);
        }
        return chunks;
    }

    static Json MatrixOf(const Things::Placed& plant)
    {
        const Matrix matrix =
            Matrix::TRS(plant.position, Quaternion::Euler({0, plant.yaw, 0}), Vector3::One() * plant.scale);
        Json numbers;
        for (float number : matrix.m)
            numbers.push_back(Rounded(number));
        return numbers;
    }

    Color TintOf(const Things::Placed& plant) const
    {
        // Grass gets its shadow through its tint, from one ray towards the day's sun that starts
        // slightly above the ground. Trees keep their full tint, and the evening's sun does not
        // count.
        const bool isShaded = things.models[plant.model].kind == Model::Grass &&
                              casters.Blocks(plant.position + Vector3{0, 0.2f, 0}, TowardsSun(map.day), 100);
        return Dimmed(plant.tint, isShaded ? 0.55f : 1);
    }

    // References only, so the writer must not outlive the arguments of WritePlants.
    const Description& map;
    const Things& things;
    const Obstacles& casters;
    const MapWriter& writer;
};

}   // namespace

Json WritePlants(const Description& map, const Things& things, const Obstacles& casters, const MapWriter& writer)
{
    const PlantWriter plants{map, things, casters, writer};
    Json object = ObjectWith(
        "plants", {{{"class", "WindSetting"}, {"WindAngle", map.wind.towards}, {"Amplitude", map.wind.strength}}});
    // In the order of Planting's fields: after the layer come the chunk size and the reach. Grass
    // is cut into smaller chunks and shown to 18 units, the woods to 90.
    object["children"] = {
        plants.Write({"woods", Model::Tree, Layers::Default, 24, 90, {{"_Sway", 0.15}, {"_Yield", 0}}}),
        plants.Write({"grass", Model::Grass, Layers::Grass, 8, 18, {{"_Cull", 0}}})};
    return object;
}

}   // namespace mapmaker
