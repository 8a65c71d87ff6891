#include "engine/render/meshes/combine.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "engine/render/shaders/material.h"
#include "engine/render/textures/atlas.h"
#include "script/engine/engine_classes.h"

#include <bit>

// What scripts do with pictures and meshes that they make themselves.
namespace script {

namespace {

/// The joining of meshes, as a table of its own among the scripts' globals.
struct StaticBatching
{};

std::vector<Color> GetPixels(Texture2D& texture, std::optional<int> x, std::optional<int> y, std::optional<int> width,
                             std::optional<int> height)
{
    std::vector<Color> colors;
    for (Color32 pixel : texture.Pixels(x.value_or(0), y.value_or(0), width.value_or(texture.Width()),
                                        height.value_or(texture.Height())))
        colors.push_back(ToColor(pixel));
    return colors;
}

/// The smaller mip levels are made of the largest one, so there is nothing to write into them.
void SetPixels(Texture2D& texture, int x, int y, int width, int height, const std::vector<Color>& colors, int mipLevel)
{
    if (mipLevel == 0)
        texture.SetPixels(x, y, width, height, colors);
}

/// A part of the last picture on the screen, as much of it as fits.
void ReadPixels(Texture2D& texture, Rect part, int x, int y)
{
    if (x < 0 || y < 0 || x >= texture.Width() || y >= texture.Height())
        return;
    int width = std::min(Narrow<int>(part.width), texture.Width() - x);
    int height = std::min(Narrow<int>(part.height), texture.Height() - y);
    if (width <= 0 || height <= 0)
        return;
    auto read = Make<Texture2D>(width, height);
    Display::Read(*read, Narrow<int>(part.x), Narrow<int>(part.y));
    texture.SetPixels(x, y, width, height, read->Pixels());
}

bool Resize(Texture2D& texture, int width, int height, std::optional<TextureFormat> format, std::optional<bool> mipmaps)
{
    texture.Resize(width, height, format.value_or(texture.Format()), mipmaps.value_or(texture.HasMipmaps()));
    return true;
}

void DescribeTexture(ClassRecord<Texture2D>& c)
{
    c.Constructor<int, int, TextureFormat, bool, bool>();
    c.Property("mipmapCount", [](Texture2D& t) {
        return t.HasMipmaps() ? std::bit_width(static_cast<unsigned>(std::max({t.Width(), t.Height(), 1}))) : 1;
    });
    c.Method("GetPixel", &Texture2D::Pixel).Method("GetPixelBilinear", &Texture2D::Sample);
    c.Method("GetPixels", GetPixels);
    c.Method("SetPixel", &Texture2D::SetPixel).Method("SetPixels", SetPixels);
    c.Method("ReadPixels", ReadPixels);
    c.Method("Resize", Resize).Method("ResizeEx", Resize);
    c.Method("PackTextures", [](Texture2D& atlas, const std::vector<Texture2D*>& textures, int padding,
                                std::optional<int> largestSide) {
        return PackTextures(atlas, textures, padding, largestSide.value_or(2048));
    });
    // What was written is drawn from the next frame on in any case.
    c.Method("Apply", [](Texture2D& texture, bool /*updateMipmaps*/, bool isFinal) {
        if (isFinal)
            texture.MakeUnreadable();
    });
    // Pictures are drawn as they were written: no loss for the sake of memory.
    c.Method("Compress", [](Texture2D&, bool /*highQuality*/) {});
}

}   // namespace

void DescribeRenderClasses(ScriptRegistry& r)
{
    r.Extend<GameObject>([](ClassRecord<GameObject>& c) { c.Static("CreatePrimitive", CreatePrimitive); });
    r.Extend<Material>([](ClassRecord<Material>& c) {
        c.Method("Instantiate", [](Material& source) { return Make<Material>(source); });
    });
    r.Extend<Texture2D>(DescribeTexture);
    r.Class<StaticBatching>([](ClassRecord<StaticBatching>& c) {
        c.Static("Combine", Overload<GameObject&>(&StaticBatch));
        c.Static("CombineEx", [](const std::vector<GameObject*>& objects, GameObject& root) {
            std::vector<GameObject*> there = objects;
            std::erase(there, nullptr);
            StaticBatch(there, root);
        });
    });
    r.Enumeration<Primitive>();
    r.Enumeration<TextureFormat>().Enumeration<TextureFilter>().Enumeration<TextureWrap>();
}

}   // namespace script
