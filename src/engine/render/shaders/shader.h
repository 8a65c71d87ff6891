#pragma once

#include "engine/render/shaders/shader_file.h"
#include "engine/render/shaders/surface.h"

namespace engine {

class Material;
class Program;

/// A way to draw, found by its name; shader_file.h tells how one is written. Parsed when it is first asked for, compiled
/// when something is first drawn with it, once for each pass and set of keywords.
///
/// "Lit", "Unlit" and "Colored" are the plain ones. All know `_Color`, the first two `_MainTex`. "Sky" shows the cube
/// map `_Cube`.
class Shader final : public Asset
{
public:
    static void Describe(ClassRecord<Shader>& c);

    explicit Shader(ShaderSource source);
    ~Shader() override;

    /// None when there is no shader of that name.
    static AssetRef<Shader> Find(std::string_view name);
    /// Makes a shader that is in no embedded file known for the whole run.
    static void Add(std::string_view text);

    /// Whether the driver can draw shaders with `#pragma geometry`. Starts the graphics side.
    static bool HasGeometryStage();

    /// The values and keywords that all shaders see.
    static ShaderValues& Globals();

    const ShaderSource& Source() const { return m_source; }
    int PassCount() const { return static_cast<int>(m_source.passes.size()); }
    /// "" when it has none of that name.
    std::string Tag(std::string_view name) const;
    /// Whether, as a replacement, it draws materials with this value of the tag. Its own may be a list with commas,
    /// "Opaque,Transparent", or "*" for every value but none.
    bool Replaces(std::string_view tag, std::string_view value) const;

private:
    friend class Program;

    ShaderSource m_source;
    std::vector<std::unique_ptr<Program>> m_programs;
};

}   // namespace engine
