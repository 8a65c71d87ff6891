/*
 * Finds scene objects by path or by name, and does small jobs on textures, colours and log
 * messages. The searches pass null on, so a chain of them needs no checks in between; the Require
 * methods run the same searches and turn a null result into an exception that tells what was
 * looked for.
 */
#include "foundation/scene/ec_ozmic_helper.h"

#include "engine/assets/picture.h"
#include "engine/render/meshes/combine.h"

#include <algorithm>

namespace foundation {

GameObject* ECOzmicHelper::FindChild(GameObject* obj, std::string_view name)
{
    Transform* found = obj ? obj->Transform().Find(name) : nullptr;
    return found ? &found->Object() : nullptr;
}

GameObject* ECOzmicHelper::FindChild(GameObject* obj, Names childNames)
{
    // A step that finds nothing makes `obj` null, and the remaining names then pass the null
    // through to the end.
    for (std::string_view name : childNames)
        obj = FindChild(obj, name);
    return obj;
}

GameObject* ECOzmicHelper::FindChildRecursively(GameObject* obj, std::string_view name)
{
    if (!obj || obj->Name() == name)
        return obj;
    // Each child's whole subtree is searched before the next child, so a deep match below the
    // first child wins over a direct second child of that name.
    for (Transform* child : obj->Transform().Children()) {
        if (GameObject* found = FindChildRecursively(&child->Object(), name))
            return found;
    }
    return nullptr;
}

GameObject& ECOzmicHelper::RequireChild(GameObject* obj, std::string_view name)
{
    if (GameObject* child = FindChild(obj, name))
        return *child;
    throw std::runtime_error("Child with name " + std::string(name) + " not found in " + ToText(obj));
}

GameObject& ECOzmicHelper::RequireChild(GameObject* obj, Names childNames)
{
    if (GameObject* child = FindChild(obj, childNames))
        return *child;
    throw std::runtime_error("Child not found in " + ToText(obj));
}

void ECOzmicHelper::RaiseNoComponent(GameObject* obj, const ClassInfo& type, std::string_view name)
{
    throw std::runtime_error("Component with child name " + std::string(name) + " and type " + type.Name() +
                             " not found in " + ToText(obj));
}

void ECOzmicHelper::RaiseNoComponent(GameObject* obj, const ClassInfo& type, Names childNames)
{
    // An initializer list has no back(), and stepping back from the end of an empty one would be
    // undefined, hence the test of the size.
    std::string last(childNames.size() ? *(childNames.end() - 1) : "");
    throw std::runtime_error("Component with type " + type.Name() + " (last child name: " + last + ") not found in " +
                             ToText(obj));
}

int ECOzmicHelper::ActivedChildCount(const Transform& trans)
{
    return static_cast<int>(
        std::ranges::count_if(trans.Children(), [](Transform* child) { return child->Object().IsActiveSelf(); }));
}

void ECOzmicHelper::StaticBatching(GameObject& go)
{
    StaticBatch(go);
}

AssetRef<Texture2D> ECOzmicHelper::GenAlphaTexFromJPG(std::string_view jpgdata, std::string_view alpha_data)
{
    std::optional<Picture> picture = DecodePicture(jpgdata);
    // Needs one alpha byte for each pixel: a picture of 2 by 2 with 3 bytes per pixel has 12 bytes
    // and fits 4 alpha bytes. The loop below relies on this, as it steps through both without a
    // check of its own.
    if (!picture || picture->pixels.size() != alpha_data.size() * static_cast<std::size_t>(picture->bytesPerPixel))
        return nullptr;
    std::vector<Color32> pixels;
    pixels.reserve(alpha_data.size());
    // `color` moves on by a whole pixel each time, so a fourth byte in the picture is skipped and
    // its place taken by `alpha`.
    for (const std::uint8_t* color = picture->pixels.data(); char alpha : alpha_data) {
        pixels.push_back({color[0], color[1], color[2], static_cast<std::uint8_t>(alpha)});
        color += picture->bytesPerPixel;
    }
    AssetRef<Texture2D> texture = Make<Texture2D>(picture->width, picture->height);
    texture->SetPixels(pixels);
    return texture;
}

std::string ECOzmicHelper::RGBHexString(Color32 color)
{
    // Six digits and the closing zero. The width of two keeps leading zeros: 0, 10, 255 becomes
    // "000aff".
    char text[7];
    std::snprintf(text, sizeof(text), "%02x%02x%02x", color.r, color.g, color.b);
    return text;
}

LogKind ECOzmicHelper::PreprocessLog(std::string_view condition, LogKind type)
{
    // Only the beginning is compared, so whatever follows it doesn't matter. A message of another
    // kind than Error keeps its kind even with this beginning.
    bool isHarmless = condition.starts_with("Unable to find shaders used for the terrain engine.");
    return type == LogKind::Error && isHarmless ? LogKind::Warning : type;
}

}   // namespace foundation
