/*
 * Turns shapes, pictures and Json into files below the content folder and hands back references to
 * them. All writing ends in WriteFile, whose result names the file by its path, so callers write a
 * mesh or texture first and put the result into whatever uses it. The writer does not change after
 * construction, which lets two threads share it as long as they write different names.
 */
#include "map_writer.h"

#include "engine/core/scene/layers.h"
#include "engine/files/file.h"

namespace mapmaker {

double Rounded(float number)
{
    // The product is a double, so the result prints briefly: 0.1f is slightly more than 0.1,
    // becomes 1000 after rounding and then 0.1.
    return std::round(number * 1e4) / 1e4;
}

Json ToJson(const Vector3& v)
{
    return {Rounded(v.x), Rounded(v.y), Rounded(v.z)};
}

Json ToJson(const Color& c)
{
    return {Rounded(c.r), Rounded(c.g), Rounded(c.b), Rounded(c.a)};
}

Json ObjectWith(const std::string& name, std::vector<Json> components)
{
    return {{"name", name}, {"components", std::move(components)}};
}

MapWriter::MapWriter(const std::string& content, const std::string& name)
    : m_content(content + "/"), m_folder("maps/" + name + "/")
{
    Folder::Create(m_content + m_folder);
}

Json MapWriter::WriteFile(const std::string& file, const std::string& bytes) const
{
    File::Write(m_content + m_folder + file, bytes);
    // Relative to the content folder. WriteMaterial recognises a texture by the key "asset".
    return {{"asset", m_folder + file}};
}

Json MapWriter::Write(const std::string& file, const Json& source) const
{
    return WriteFile(file + ".json", source.dump(1, '\t'));
}

Json MapWriter::WritePicture(const std::string& name, const Picture& picture) const
{
    // Ends up as NAME.png.json, next to NAME.png.
    Write(name + ".png", {{"readable", false}});   // settings beside the picture
    return WriteFile(name + ".png", EncodePng(picture));
}

Json MapWriter::WriteMaterial(const std::string& name, const std::string& shader, const Json& values,
                              const Json& fields) const
{
    Json material{{"class", "Material"}, {"shader", shader}};
    // Replaces members of the same name, so `fields` could override the shader.
    material.update(fields);
    for (const auto& [valueName, value] : values.items()) {
        Json entry{{"name", valueName}};
        // Must come before the test for an object, since a reference is an object too. A plain
        // number fills the first of four places: 0.15 becomes [0.15, 0, 0, 0].
        if (value.contains("asset"))
            entry["texture"] = value;
        else if (value.is_object())
            entry.update(value);
        else
            entry["value"] = value.is_number() ? Json{value, 0, 0, 0} : value;
        material["values"].push_back(entry);
    }
    return Write(name + ".mat", material);
}

Json MapWriter::WriteMesh(const std::string& name, const Shape& shape) const
{
    return WriteFile(name + ".mesh.json", shape.Json());
}

Json MapWriter::WriteObject(const std::string& name, const Shape& shape, const Json& material, int layer) const
{
    const Json mesh = WriteMesh(name, shape);
    Json object{{"name", name}, {"layer", layer}};
    object["components"].push_back(
        {{"class", "MeshRenderer"}, {"sharedMesh", mesh}, {"sharedMaterials", Json::array({material})}});
    // The collider shares the drawn mesh.
    if (layer != Layers::Default && layer != Layers::Water)
        object["components"].push_back({{"class", "MeshCollider"}, {"sharedMesh", mesh}});
    return object;
}

std::string MapWriter::WriteTemplate(const std::string& name, const Json& root) const
{
    Write(name + ".prefab", {{"objects", Json::array({root})}});
    return m_folder + name + ".prefab";
}

}   // namespace mapmaker
