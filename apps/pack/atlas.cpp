/*
 * Packs pictures into one RGBA texture. Each picture is copied into a texture with a border, the
 * engine packs these pieces on a sheet, and the places it returns are turned from fractions of the
 * sheet into pixels without the border. The sheet ends up as a plain asset, ready for a bundle.
 */
#include "atlas.h"

#include "engine/render/textures/atlas.h"

using namespace engine;

namespace {

constexpr int margin = 2;   // pixels
constexpr int largestSide = 4096;

AssetRef<Texture2D> WithMargin(const Picture& picture)
{
    auto texture = Make<Texture2D>(picture.width + 2 * margin, picture.height + 2 * margin);
    std::vector<Color32> pixels;
    for (int y = -margin; y < picture.height + margin; ++y) {
        for (int x = -margin; x < picture.width + margin; ++x) {
            // Clamping makes the border repeat the nearest edge pixel: in a picture 10 pixels
            // wide, x = -2 reads column 0 and x = 11 reads column 9.
            const int index =
                std::clamp(y, 0, picture.height - 1) * picture.width + std::clamp(x, 0, picture.width - 1);
            const std::uint8_t* p = picture.pixels.data() + index * picture.bytesPerPixel;
            pixels.push_back({p[0], p[1], p[2], picture.bytesPerPixel == 4 ? p[3] : std::uint8_t(255)});
        }
    }
    texture->SetPixels(pixels);
    return texture;
}

}   // namespace

PackedAtlas PackAtlas(std::span<const Picture> pictures)
{
    // Owns the pieces while PackTextures works on the bare pointers.
    std::vector<AssetRef<Texture2D>> held;
    std::vector<Texture2D*> pieces;
    for (const Picture& picture : pictures)
        pieces.push_back(held.emplace_back(WithMargin(picture)).Get());
    auto sheet = Make<Texture2D>(1, 1);
    std::vector<Rect> places = PackTextures(*sheet, pieces, 0, largestSide);
    if (places.size() != pictures.size())
        throw std::runtime_error("the pictures of the atlas don't fit into 4096 x 4096 pixels");
    const auto side = static_cast<float>(sheet->Width());
    // A piece 14 pixels wide at 0.5 of a sheet of 256 gives x = 128 + 2 = 130 and width 14 - 4 =
    // 10.
    for (Rect& r : places)
        r = {r.x * side + margin, r.y * side + margin, r.width * side - 2 * margin, r.height * side - 2 * margin};
    const std::vector<std::byte>& bytes = sheet->Bytes();
    return {{.className = "Texture2D",
             .fields = {{"width", sheet->Width()},
                        {"height", sheet->Height()},
                        {"format", static_cast<int>(TextureFormat::RGBA32)},
                        {"wrap", static_cast<int>(TextureWrap::Clamp)},
                        {"pixels", std::string(reinterpret_cast<const char*>(bytes.data()), bytes.size())}}},
            std::move(places)};
}
