#pragma once

#include "engine/assets/picture.h"
#include "shape.h"

#include <nlohmann/json.hpp>

namespace mapmaker {

using Json = nlohmann::ordered_json;

/// Writes the sources of a map's assets into its folder. Each function returns what refers to the file.
class MapWriter
{
public:
    MapWriter(const std::string& content, const std::string& name);

    Json Write(const std::string& file, const Json& source) const;
    Json WritePicture(const std::string& name, const Picture& picture) const;
    /// `texture`, unless null, becomes its value `slot`.
    Json WriteMaterial(const std::string& name, const std::string& shader, const Json& texture = {},
                       const std::string& slot = "_MainTex") const;
    /// Returns an object that draws the mesh. On any but the default layer it has a collider too.
    Json WriteObject(const std::string& name, const Shape& shape, const Json& material, int layer) const;
    /// Returns the path by which scripts load it.
    std::string WriteTemplate(const std::string& name, const Json& root) const;

private:
    Json WriteFile(const std::string& file, const std::string& bytes) const;

    std::string m_content;
    std::string m_folder;   // below that
};

}   // namespace mapmaker
