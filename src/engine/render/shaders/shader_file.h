#pragma once

#include "engine/render/shaders/shader_values.h"

#include <map>
#include <span>

// A shader is one file of GLSL ES 3.00, anywhere below src/ beside the code that uses it; the build embeds it. It is
// compiled behind common.glsl, with VERTEX or FRAGMENT defined, PASS as the pass's number, and each keyword that is on.
//
//     #pragma shader Effects/Glow        its name; a file without one is only there to be included
//     #pragma queue 3000                 2000 unless given
//     #pragma tag RenderType Transparent
//     #pragma keywords FOG RIM           32 at most. They follow the material and the globals; but see below
//     #pragma value _Color 1 1 1 1       a value that materials may set, with its default of one to four numbers
//     #pragma instanced _Glow 0          the same, but each instance may have its own (PropertyBlock). The vertex text
//                                        uses it undeclared, as a float or a vector by the default. 12 numbers at most
//     #pragma texture _MainTex           white until a material sets it; `_MainTex_ST` is its scale and offset
//     #pragma pass _Cull 1 _ZWrite 0     declares the next pass, from 0, with values that hold whatever the material
//     #pragma pass                       says. Renderers draw all passes in order. Without any there is one
//     #pragma passes 4                   so many further passes without such values
//     #pragma geometry                   it has a third stage, GEOMETRY, and is GLSL ES 3.20: see HasGeometryStage
//     #include "effects/noise.glsl"      by its path below src/; its #pragma lines count too
//
// Every shader has the values `_SrcBlend` (1) and `_DstBlend` (0), both a BlendFactor, `_Cull` (2, a Cull), `_ZWrite` (1)
// and `_ZTest` (4; with 8 nothing hides it): they say how the surface gets into the picture. A uniform that is not
// declared comes from Shader::Globals. A texture that is a samplerCube takes a Cubemap, and has the sky's colour
// without one.
//
// Three keywords are switched by the engine, and bring functions of common.glsl with them: FOG (Fogged) follows the scene,
// LIGHTMAP (BakedLight) is on for a renderer that has a lightmap, REFLECTION (Reflected) while `_Reflection` is above 0.
// A shader of the world also lists the globals ENABLE_CUSTOMLIGHT and ENABLE_USEFOG: LightOn, ToMainLight and Fogged
// then follow the map's environment.
namespace engine {

using ShaderTags = std::map<std::string, std::string, std::less<>>;

/// An embedded file.
struct ShaderFile
{
    std::string_view path;   // below src/
    std::string_view name;   // of the shader that it declares; "" for none
    std::string_view text;

    static std::span<const ShaderFile> All();
    /// The text of the file at that path. Throws when there is none.
    static std::string_view TextOf(std::string_view path);
};

/// A value that each instance may have for itself: its place among the instance's numbers, never across two vectors.
struct InstancedValue
{
    ShaderName name;
    std::size_t offset = 0;
    std::size_t size = 1;
};

/// A shader's text with what it declares.
struct ShaderSource
{
    /// Throws std::invalid_argument for a declaration that it doesn't understand.
    static ShaderSource Parse(std::string_view text);

    static constexpr std::size_t MostInstanceVectors = 3;
    /// As many as hold `instanced`.
    std::size_t InstanceVectors() const { return instanced.empty() ? 0 : instanced.back().offset / 4 + 1; }

    std::string name;
    std::string text;   // with its includes, without its declarations
    ShaderValues defaults;
    std::vector<ShaderValues> passes;   // the fixed values of each; one at least
    std::vector<std::string> keywords;
    std::vector<InstancedValue> instanced;
    int renderQueue = 2000;
    bool hasGeometryStage = false;
    bool discards = false;   // may leave pixels as they are
    ShaderTags tags;
};

}   // namespace engine
