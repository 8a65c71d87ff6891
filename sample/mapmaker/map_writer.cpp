#include "map_writer.h"

#include "engine/core/scene/layers.h"
#include "engine/files/file.h"

namespace mapmaker {

MapWriter::MapWriter(const std::string& content, const std::string& name)
    : m_content(content + "/"), m_folder("maps/" + name + "/")
{
    Folder::Create(m_content + m_folder);
}

Json MapWriter::WriteFile(const std::string& file, const std::string& bytes) const
{
    File::Write(m_content + m_folder + file, bytes);
    return {{"asset", m_folder + file}};
}

Json MapWriter::Write(const std::string& file, const Json& source) const
{
    return WriteFile(file + ".json", source.dump(4));
}

Json MapWriter::WritePicture(const std::string& name, const Picture& picture) const
{
    return WriteFile(name + ".png", EncodePng(picture));
}

Json MapWriter::WriteMaterial(const std::string& name, const std::string& shader, const Json& texture,
                              const std::string& slot) const
{
    Json material{{"class", "Material"}, {"shader", shader}};
    if (!texture.is_null())
        material["values"].push_back({{"name", slot}, {"texture", texture}});
    return Write(name + ".mat", material);
}

Json MapWriter::WriteObject(const std::string& name, const Shape& shape, const Json& material, int layer) const
{
    const Json mesh = WriteFile(name + ".mesh.json", shape.Json());
    Json object{{"name", name}, {"layer", layer}};
    object["components"].push_back(
        {{"class", "MeshRenderer"}, {"sharedMesh", mesh}, {"sharedMaterials", Json::array({material})}});
    if (layer != Layers::Default)
        object["components"].push_back({{"class", "MeshCollider"}, {"sharedMesh", mesh}});
    return object;
}

std::string MapWriter::WriteTemplate(const std::string& name, const Json& root) const
{
    Write(name + ".prefab", {{"objects", Json::array({root})}});
    return m_folder + name + ".prefab";
}

}   // namespace mapmaker
