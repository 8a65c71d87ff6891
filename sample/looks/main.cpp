// make_looks TABLES OUT writes the pictures of the sample's image effects below OUT: for each entry NAME of the file
// TABLES the colour table arts/looks/NAME.png, and the pattern of the caustics, models/ocean/caustics.png.
//
// An entry says what "white" and "black" become, and has factors for "saturation" and "contrast".

#include "engine/assets/picture.h"
#include "engine/files/file.h"
#include "engine/maths/color.h"

#include <nlohmann/json.hpp>

#include <cstdio>
#include <filesystem>
#include <random>

namespace {

using namespace engine;

// The table is a cube of 16 x 16 x 16 colours, cut along blue into 16 squares side by side, which
// makes a picture of 256 x 16 pixels.
constexpr int slices = 16;

void Append(Picture& picture, float channel)
{
    // Clamped first, since a value outside 0 to 1 wouldn't fit the byte.
    picture.pixels.push_back(static_cast<std::uint8_t>(std::lround(Clamp01(channel) * 255)));
}

Picture MakeTable(const nlohmann::json& look)
{
    const std::array<float, 3> white = look.at("white"), black = look.at("black");
    const float saturation = look.at("saturation"), contrast = look.at("contrast");
    Picture table{slices * slices, slices, 3, {}};
    for (int y = 0; y < table.height; ++y) {
        for (int x = 0; x < table.width; ++x) {
            // Red runs within a square, green down the rows and blue from square to square, so x /
            // slices has to stay a whole-number division. Pixel (37, 15) stands for 5/15, 15/15
            // and 2/15.
            const float color[] = {x % slices / (slices - 1.0f), y / (slices - 1.0f), x / slices / (slices - 1.0f)};
            const float grey = 0.299f * color[0] + 0.587f * color[1] + 0.114f * color[2];
            for (std::size_t i = 0; i < 3; ++i) {
                // Saturation scales the distance from grey, contrast the distance from 0.5; a
                // factor of 1 changes nothing. The result may leave 0 to 1, which Append cuts off.
                const float adjusted = (grey + (color[i] - grey) * saturation - 0.5f) * contrast + 0.5f;
                Append(table, black[i] + (white[i] - black[i]) * adjusted);
            }
        }
    }
    return table;
}

/// Bright seams between random cells. It repeats.
Picture MakeCaustics()
{
    constexpr int side = 128;
    // A fixed seed, so that each run draws the same cells.
    std::minstd_rand random(7);
    std::vector<Vector2> cells(24);
    for (Vector2& cell : cells)
        cell = {static_cast<float>(random() % side), static_cast<float>(random() % side)};

    Picture pattern{side, side, 3, {}};
    std::vector<float> distances(cells.size());
    for (float y = 0; y < side; ++y) {
        for (float x = 0; x < side; ++x) {
            // The remainder picks the nearest copy of a cell across the edges, which makes the
            // pattern repeat: from x = 2, a cell at 126 is -4 away, not 124.
            std::ranges::transform(cells, distances.begin(), [&](Vector2 cell) {
                return std::hypot(std::remainder(cell.x - x, float(side)), std::remainder(cell.y - y, float(side)));
            });
            // Only the two nearest cells matter. Where they are equally far the pixel is white; a
            // difference of 3 gives exp(-1), about 94 of 255.
            std::ranges::partial_sort(distances, distances.begin() + 2);
            for (int channel = 0; channel < 3; ++channel)
                Append(pattern, std::exp((distances[0] - distances[1]) / 3));
        }
    }
    return pattern;
}

void Write(const std::filesystem::path& file, const std::string& bytes)
{
    Folder::Create(file.parent_path());
    File::Write(file, bytes);
}

}   // namespace

int main(int count, char** arguments)
{
    if (count != 3) {
        std::fputs("usage: make_looks TABLES OUT\n", stderr);
        return 2;
    }
    try {
        const std::filesystem::path out = arguments[2];
        const auto tables = nlohmann::json::parse(File::ReadAll(arguments[1]));
        for (const auto& [name, look] : tables.items()) {
            Write(out / "arts/looks" / (name + ".png"), EncodePng(MakeTable(look)));
            // Smaller mipmaps would blend neighbouring squares, whose blues differ.
            Write(out / "arts/looks" / (name + ".png.json"), R"({ "mipmaps": false, "linear": true, "wrap": 1 })");
        }
        Write(out / "models/ocean/caustics.png", EncodePng(MakeCaustics()));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "make_looks: %s: %s\n", arguments[1], error.what());
        return 1;
    }
}
