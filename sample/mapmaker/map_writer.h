#pragma once

#include "engine/assets/picture.h"
#include "shape.h"

#include <nlohmann/json.hpp>

namespace mapmaker {

using Json = nlohmann::ordered_json;

/// To four decimals, which keeps the sources short.
double Rounded(float number);
Json ToJson(const Vector3& v);
Json ToJson(const Color& c);
/// An object with these components.
Json ObjectWith(const std::string& name, std::vector<Json> components);

/// Writes the sources of a map's assets into its folder. Each function returns what refers to the file.
class MapWriter
{
public:
    MapWriter(const std::string& content, const std::string& name);

    Json WriteFile(const std::string& file, const std::string& bytes) const;
    Json Write(const std::string& file, const Json& source) const;
    Json WritePicture(const std::string& name, const Picture& picture) const;
    /// Each member of `values` is a number, a list of four, what refers to a texture, or the fields of its entry.
    /// `fields` are added as they are.
    Json WriteMaterial(const std::string& name, const std::string& shader, const Json& values = Json::object(),
                       const Json& fields = Json::object()) const;
    Json WriteMesh(const std::string& name, const Shape& shape) const;
    /// Returns an object that draws the mesh. On any layer but the default one and "Water" it has a collider too.
    Json WriteObject(const std::string& name, const Shape& shape, const Json& material, int layer) const;
    /// Returns the path by which scripts load it.
    std::string WriteTemplate(const std::string& name, const Json& root) const;

private:
    std::string m_content;
    std::string m_folder;   // below that
};

}   // namespace mapmaker
