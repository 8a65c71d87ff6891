#pragma once

#include "engine/render/shader_values.h"
#include "engine/render/surface.h"

#include <map>

namespace engine {

class Material;
class Program;

using ShaderTags = std::map<std::string, std::string, std::less<>>;

/// What a shader is written as. Its two texts are GLSL ES 3.00 and follow the common parts in shader_texts.cpp, which
/// give them the vertex, the object's place, the camera, lights and fog.
struct ShaderSource
{
    std::string name;
    std::string vertex;
    std::string fragment;
    /// The values that a material may set, with what they are until it does. Others are taken from Shader::Globals.
    ShaderValues defaults;
    /// Each of them that is on becomes a #define.
    std::vector<std::string> keywords;
    int renderQueue = 2000;
    ShaderTags tags;
};

/// A way to draw, found by its name. Compiled when something is first drawn with it, once for each set of keywords.
///
/// "Lit", "Unlit" and "Colored" are always there. All know `_Color`, the first two `_MainTex`. In every shader
/// `_SrcBlend` and `_DstBlend` (a BlendFactor), `_Cull` (a Cull) and `_ZWrite` (0 or 1) say how the surface gets into
/// the picture.
class Shader final : public Asset
{
public:
    static void Describe(ClassRecord<Shader>& c);

    explicit Shader(ShaderSource source);
    ~Shader() override;

    /// None when there is no shader of that name.
    static AssetRef<Shader> Find(std::string_view name);
    /// Makes a shader known under its name for the whole run.
    static void Add(ShaderSource source);

    /// The values and keywords that all shaders see.
    static ShaderValues& Globals();

    const ShaderSource& Source() const { return m_source; }
    /// "" when it has none of that name.
    std::string Tag(std::string_view name) const;

private:
    friend class Program;

    ShaderSource m_source;
    std::vector<std::unique_ptr<Program>> m_programs;
};

}   // namespace engine
