/*
 * Describes to the script registry what scripts can do with textures, materials, renderers and the
 * parts of a mesh to be joined. DescribeRenderClasses is the way in: it hands the registry a
 * describing function for each class, which fills a ClassRecord, and then names the enumerations.
 * Many members are bound straight to the engine's methods. Small adapters stand in where a
 * script's call has another form, such as arguments left out, shader values named by text or lists
 * with null entries. The adapters keep no state between calls.
 */
#include "engine/render/cameras/camera.h"
#include "engine/render/meshes/combine.h"
#include "engine/render/meshes/primitives.h"
#include "engine/render/output/display.h"
#include "engine/render/renderer.h"
#include "engine/render/scene_settings.h"
#include "engine/render/shaders/material.h"
#include "engine/render/textures/atlas.h"
#include "engine/render/textures/render_texture.h"
#include "script/engine/engine_classes.h"

// What scripts do with materials, and with pictures and meshes that they make themselves.
namespace script {

namespace {

/// The joining of meshes, as a table of its own among the scripts' globals.
struct StaticBatching
{};

/// (), (level), (x, y, width, height) or (x, y, width, height, level).
std::vector<Color> GetPixels(Texture2D& texture, std::optional<int> x, std::optional<int> y, std::optional<int> width,
                             std::optional<int> height, int level)
{
    // Without a second argument the first one is the level, and the block starts at the corner:
    // GetPixels(2) arrives with x = 2 and leaves with level = 2 and x = 0. This has to come before
    // the next line, whose default width is that of the chosen level.
    if (!y)
        level = std::exchange(x, 0).value_or(0);
    const int left = x.value_or(0), bottom = y.value_or(0), columns = width.value_or(texture.LevelWidth(level));
    // The block comes in 8 bits, which would cut what a float texture stores.
    const bool hasFloats = texture.Format() == TextureFormat::RGBAFloat && level == 0;
    std::vector<Color> colors;
    for (Color32 pixel : texture.Pixels(left, bottom, columns, height.value_or(texture.LevelHeight(level)), level)) {
        // The number of colors so far gives the pixel's place, row by row: with 4 columns, index 6
        // is column 2 of row 1. Float pixels are fetched again one at a time by that place. Pixel
        // takes no level, so this is done for level 0 only.
        const int index = static_cast<int>(colors.size());
        colors.push_back(hasFloats ? texture.Pixel(left + index % columns, bottom + index / columns) : ToColor(pixel));
    }
    return colors;
}

void SetPixels(Texture2D& texture, int x, int y, int width, int height, const std::vector<Color>& colors, int mipLevel)
{
    texture.SetPixels(x, y, width, height, colors, mipLevel);
}

/// A part of the last picture on the screen, as much of it as fits.
void ReadPixels(Texture2D& texture, Rect part, int x, int y)
{
    if (x < 0 || y < 0 || x >= texture.Width() || y >= texture.Height())
        return;
    // Cut to the room between the target corner and the texture's edge: 100 columns wanted at x =
    // 200 of a texture 256 wide leave 56. The start was checked above, so only the part's own size
    // can make this zero or less.
    int width = std::min(Narrow<int>(part.width), texture.Width() - x);
    int height = std::min(Narrow<int>(part.height), texture.Height() - y);
    if (width <= 0 || height <= 0)
        return;
    // Display::Read is given a corner of the screen but no size, so a temporary texture of just
    // the clipped size stands for the block. Its pixels then go to x, y in the target, and the
    // rest of the target is not written.
    auto read = Make<Texture2D>(width, height);
    Display::Read(*read, Narrow<int>(part.x), Narrow<int>(part.y));
    texture.SetPixels(x, y, width, height, read->Pixels());
}

// Serves both script names, Resize and ResizeEx. A format or mipmap choice that is left out stays
// as the texture has it now. The answer is true whatever the size.
bool Resize(Texture2D& texture, int width, int height, std::optional<TextureFormat> format, std::optional<bool> mipmaps)
{
    texture.Resize(width, height, format.value_or(texture.Format()), mipmaps.value_or(texture.HasMipmaps()));
    return true;
}

void DescribeTexture(ClassRecord<Texture2D>& c)
{
    c.Constructor<int, int, TextureFormat, bool, bool>();
    c.Property("mipmapCount", &Texture2D::LevelCount);
    c.Method("GetPixel", &Texture2D::Pixel).Method("GetPixelBilinear", &Texture2D::Sample);
    c.Method("GetPixels", GetPixels);
    c.Method("SetPixel", &Texture2D::SetPixel).Method("SetPixels", SetPixels);
    c.Method("ReadPixels", ReadPixels);
    c.Method("Resize", Resize).Method("ResizeEx", Resize);
    c.Method("PackTextures", [](Texture2D& atlas, const std::vector<Texture2D*>& textures, int padding,
                                std::optional<int> largestSide) {
        // A script that names no largest side gets 2048.
        return PackTextures(atlas, textures, padding, largestSide.value_or(2048));
    });
    // What was written is drawn from the next frame on in any case.
    c.Method("Apply", [](Texture2D& texture, bool updateMipmaps, bool isFinal) {
        // With both flags set the order counts: the mipmaps are updated while the texture can
        // still be read, and only then is it made unreadable.
        if (updateMipmaps)
            texture.UpdateMipmaps();
        if (isFinal)
            texture.MakeUnreadable();
    });
    // The quality flag is accepted but not passed on, so both values give the same result.
    c.Method("Compress", [](Texture2D& texture, bool /*highQuality*/) { texture.Compress(); });
}

/// The members "Get" and "Set" + `kind`, whose first argument is the name of a shader's value.
template <class Got, class Given>
void DescribeShaderValue(ClassRecord<Material>& c, const std::string& kind, Got (ShaderValues::*get)(ShaderName) const,
                         void (ShaderValues::*set)(ShaderName, Given))
{
    c.Method("Get" + kind, [get](Material& m, std::string_view name) { return (m.*get)(name); });
    // The argument is taken by plain value even where the setter wants a const reference, so the
    // lambda owns what was read from the script until the setter returns.
    c.Method("Set" + kind, [set](Material& m, std::string_view name, std::remove_cvref_t<Given> value) {
        (m.*set)(name, std::move(value));
    });
}

void DescribeMaterial(ClassRecord<Material>& c)
{
    c.Method("Instantiate", [](Material& source) { return Make<Material>(source); });
    c.Computed("color", &Material::MainColor, &Material::SetMainColor);
    c.Computed("mainTexture", &Material::MainTexture, &Material::SetMainTexture);
    c.Method("HasProperty", [](Material& m, std::string_view name) { return m.HasProperty(name); });
    // Makes "GetFloat" and "SetFloat". The helper's parameters are pointers to members of
    // ShaderValues, so a pair fits only if it is declared there, with a const getter and a
    // ShaderName first.
    DescribeShaderValue(c, "Float", &Material::GetFloat, &Material::SetFloat);
    DescribeShaderValue(c, "Vector", &Material::GetVector, &Material::SetVector);
    DescribeShaderValue(c, "Color", &Material::GetColor, &Material::SetColor);
    DescribeShaderValue(c, "Texture", &Material::GetTexture, &Material::SetTexture);
    DescribeShaderValue(c, "TextureScale", &Material::GetTextureScale, &Material::SetTextureScale);
    DescribeShaderValue(c, "TextureOffset", &Material::GetTextureOffset, &Material::SetTextureOffset);
    c.Method("EnableKeyword", [](Material& m, std::string_view keyword) { m.EnableKeyword(keyword); });
    c.Method("DisableKeyword", [](Material& m, std::string_view keyword) { m.DisableKeyword(keyword); });
    c.Method("IsKeywordEnabled", [](Material& m, std::string_view keyword) { return m.IsKeywordEnabled(keyword); });
}

/// A new one is at the origin, unturned and of the mesh's own size.
void DescribeMeshPart(ClassRecord<MeshPart>& c)
{
    c.Name("CombineInstance").Value().Constructor<>();
    c.Field("mesh", &MeshPart::mesh);
    c.Field("subMeshIndex", &MeshPart::subMesh);
    // SetTRS and SetTransform write the same `place`, so the later call wins.
    c.Method("SetTRS", [](MeshPart& part, Vector3 position, Quaternion rotation, Vector3 scale) {
        part.place = Matrix::TRS(position, rotation, scale);
    });
    c.Method("SetTransform", [](MeshPart& part, Transform& transform) { part.place = transform.LocalToWorld(); });
}

}   // namespace

void DescribeRenderClasses(ScriptRegistry& r)
{
    r.Extend<GameObject>([](ClassRecord<GameObject>& c) { c.Static("CreatePrimitive", CreatePrimitive); });
    r.Extend<Material>(DescribeMaterial);
    r.Extend<Renderer>([](ClassRecord<Renderer>& c) { c.Method("set_material", &Renderer::SetSharedMaterial); });
    r.Extend<Texture2D>(DescribeTexture);
    r.Class<MeshPart>(DescribeMeshPart);
    r.Class<StaticBatching>([](ClassRecord<StaticBatching>& c) {
        c.Static("Combine", Overload<GameObject&>(&StaticBatch));
        c.Static("CombineEx", [](const std::vector<GameObject*>& objects, GameObject& root) {
            std::vector<GameObject*> there = objects;
            // Works on a copy, as the script's list is const here: {a, null, b} is joined as {a,
            // b}. The single-object Combine above goes to the engine directly.
            std::erase(there, nullptr);
            StaticBatch(there, root);
        });
    });
    r.Enumeration<Primitive>().Enumeration<CameraClear>().Enumeration<RenderFormat>();
    r.Enumeration<AmbientMode>().Enumeration<FogMode>().Enumeration<ReflectionMode>();
    r.Enumeration<TextureFormat>().Enumeration<TextureFilter>().Enumeration<TextureWrap>();
}

}   // namespace script
