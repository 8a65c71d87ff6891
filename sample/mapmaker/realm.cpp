/*
 * Turns a text of letters into a terrain: a grid of heights, a picture of the ground and the
 * objects that carry them. Heights and colours both come from the share that a letter has of the
 * cells around a place, so hexagons blend into each other instead of showing edges. MakeRealm
 * samples both through the same mapping from the unit square to the ground, which keeps the
 * picture in line with the relief.
 */
#include "realm.h"

#include "engine/core/scene/layers.h"
#include "engine/files/file.h"
#include "map_writer.h"
#include "pictures.h"

#include <filesystem>
#include <sstream>

namespace mapmaker {

namespace {

/// The ground under the letters. Places are counted from its south-western corner.
class Realm
{
public:
    static constexpr float Span = 16;   // of the heights, from the lake's level

    explicit Realm(const std::string& text)
    {
        // Each line goes in front of those before it, which turns the northern-first text into
        // southern-first rows. An empty line among the others counts as a row of another length
        // and throws.
        std::istringstream lines(text);
        for (std::string line; std::getline(lines, line);)
            m_rows.insert(m_rows.begin(), line);
        if (m_rows.empty() || std::ranges::any_of(m_rows, [&](auto& row) { return row.size() != m_rows[0].size(); }))
            throw std::runtime_error("all rows must have as many cells");
    }

    /// At which the hexagons are regular.
    Vector2 Size() const { return {(0.75f * Columns() + 0.25f) * CellWidth, (Rows() + 0.5f) * CellHeight}; }

    // Up to a lake share of 0.02 the ground keeps its full height; from 0.55 on it lies at 0. The
    // clamp matters because heights are stored as shares of Span, from 0 to 1.
    float Height(Vector2 at) const
    {
        const float hills = 3 + 2.2f * Bumps(at, 19) + 0.7f * Bumps(at, 7);
        const float ridge = SmoothStep(0.3f, 1, Share(at, '^')) * (6 + 2.5f * Bumps(at, 3.5f));
        return std::clamp((hills + ridge) * SmoothStep(0.55f, 0.02f, Share(at, '~')), 0.0f, Span);
    }

    // Each layer covers those before it, so their order counts: grass, darker patches, rock, snow,
    // sand, water. Sand is complete at a lake share of 0.4 and water starts at 0.48, which leaves
    // a beach between them.
    Color ColorAt(Vector2 at) const
    {
        const float lake = Share(at, '~'), grain = Bumps(at, 0.7f);
        Color color = Lerp(Color{0.36f, 0.52f, 0.26f}, Color{0.62f, 0.64f, 0.36f}, 0.5f + 0.6f * Bumps(at, 11));
        color = Lerp(color, Color{0.26f, 0.42f, 0.23f},
                     SmoothStep(0.2f, 0.55f, Bumps(at + Vector2{40, 9}, 6) + 0.2f * grain));
        color = Lerp(color, Color{0.5f, 0.47f, 0.45f}, SmoothStep(0.35f, 0.6f, Share(at, '^') + 0.08f * grain));
        color = Lerp(color, Color::White(), SmoothStep(9, 10, Height(at) + 0.6f * grain));
        color = Lerp(Dimmed(color, 1 + 0.05f * grain), Color{0.8f, 0.74f, 0.55f}, SmoothStep(0.25f, 0.4f, lake));
        const Color water = Lerp(Color{0.33f, 0.62f, 0.7f}, Color{0.14f, 0.35f, 0.58f}, SmoothStep(0.5f, 1, lake));
        return Lerp(color, water, SmoothStep(0.48f, 0.53f, lake));
    }

private:
    static constexpr float CellWidth = 4, CellHeight = 3.464f;

    int Rows() const { return static_cast<int>(m_rows.size()); }
    int Columns() const { return static_cast<int>(m_rows[0].size()); }

    /// How much of the ground around a place has this letter, from 0 to 1.
    float Share(Vector2 at, char letter) const
    {
        // Columns are 3 units apart, and odd ones lie half a cell further south. Weights reach 0
        // at 1.4 cell heights, about 4.85 units, and no cell outside these five rows and columns
        // comes that near.
        const int nearColumn = static_cast<int>(at.x / (0.75f * CellWidth)),
                  nearRow = static_cast<int>(at.y / CellHeight);
        float share = 0, all = 0;
        for (int row = std::max(nearRow - 2, 0); row < std::min(nearRow + 3, Rows()); ++row) {
            for (int column = std::max(nearColumn - 2, 0); column < std::min(nearColumn + 3, Columns()); ++column) {
                const Vector2 center{(0.75f * column + 0.5f) * CellWidth, (row + (column % 2 ? 0.5f : 1)) * CellHeight};
                const float weight = SmoothStep(1.4f * CellHeight, 0, (at - center).Length());
                all += weight;
                share += m_rows[row][column] == letter ? weight : 0;
            }
        }
        // Not a division by 0 on the ground itself: even its corners are at most 4 units from the
        // centre of a cell.
        return share / all;
    }

    std::vector<std::string> m_rows;   // the southern one first
};

}   // namespace

void MakeRealm(const std::string& source, const std::string& out)
{
    constexpr int resolution = 129;
    const std::string cells = File::ReadAll(source);
    // Made before the writer, so a malformed text throws before there is any output.
    const Realm realm(cells);
    const Vector2 size = realm.Size();
    const auto placeOf = [&](Vector2 uv) { return Vector2{uv.x * size.x, uv.y * size.y}; };
    const MapWriter writer(out + "/content", std::filesystem::path(source).stem());

    Json data{
        {"class", "TerrainData"}, {"resolution", resolution}, {"size", ToJson(Vector3{size.x, Realm::Span, size.y})}};
    for (int i = 0; i < resolution * resolution; ++i) {
        // Row by row from the south-western corner. Dividing by 128 puts the first and last
        // samples right on the edges: sample 130 is column 1 of row 1, at 1/128 both ways.
        const Vector2 uv = Vector2{float(i % resolution), float(i / resolution)} / (resolution - 1);
        data["heights"].push_back(Rounded(realm.Height(placeOf(uv)) / Realm::Span));
    }
    const Json picture =
        writer.WritePicture("land", PaintSquare(768, [&](Vector2 uv) { return realm.ColorAt(placeOf(uv)); }));
    const Json terrain{{"class", "Terrain"},
                       {"terrainData", writer.Write("terrain", data)},
                       {"material", writer.WriteMaterial("land", "Lit", {{"_MainTex", picture}})},
                       {"pixelError", 1}};
    Json ground = ObjectWith("realm ground", {terrain, {{"class", "TerrainCollider"}}});
    ground["layer"] = Layers::Terrain;

    // The spawner finds the terrain by its object's name, which must stay the same as that of
    // `ground`.
    Json root =
        ObjectWith("realm", {{{"class", "VMRSingleTerrainSpawner"}, {"terrain", {{"object", "realm ground"}}}}});
    root["children"].push_back(ground);
    writer.WriteTemplate("map", root);
    writer.WriteFile("cells.bytes", cells);
}

}   // namespace mapmaker
