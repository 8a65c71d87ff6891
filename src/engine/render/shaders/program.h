#pragma once

#include "engine/render/output/graphics.h"
#include "engine/render/shaders/material.h"

namespace engine {

/// What every shader can read about the camera and the scene, as common.glsl declares it (std140).
struct ViewBlock
{
    static constexpr int LightCount = 4;

    Matrix viewProjection;
    Vector4 cameraPosition{};
    Vector4 cameraForward{};
    Vector4 fogColor{};
    Vector4 fog{};               // mode, density, start, end
    Vector4 ambient[3]{};        // on surfaces that look up, sideways, down
    Vector4 ambientProbe[9]{};   // its coefficients; used in place of `ambient` when the first one's w is 1
    Vector4 lightDirections[LightCount]{};
    Vector4 lightColors[LightCount]{};   // black for those that aren't there
    Vector4 time{};                      // game time in seconds, frame time
};

/// A shader compiled for one pass and one set of keywords. Private to this module.
class Program
{
public:
    /// The program that draws the material's values with this shader; null when it doesn't compile or has no such pass.
    static Program* Of(Shader& shader, const Material& material, bool fog, int pass = 0, bool skinned = false,
                       bool lightmapped = false);

    Program(const ShaderSource& source, std::uint32_t keywords, int pass, bool skinned);
    ~Program();

    /// Makes it current with the material's values, of which it sends only what has changed. Answers how the surface is
    /// to be put into the picture.
    SurfaceState Use(const Material& material);
    /// After Use: for the next draw call.
    void ReplaceTexture(ShaderName name, Texture& texture) const;
    void ReplaceMatrix(ShaderName name, const Matrix& matrix) const;

    /// For all programs, from now on.
    static void SetView(const ViewBlock& view);
    static void SetLightmap(Texture2D& lightmap);

private:
    struct Uniform
    {
        ShaderName name;
        GLint location;
        GLenum type;
        int unit;   // of a texture, else -1
    };

    /// The pass's value, else the material's, else the shader's default, else the one for all.
    const ShaderValues::Content* Find(const Material& material, ShaderName name) const;
    void Send(const Uniform& uniform, const ShaderValues::Content* content) const;
    /// For instances that have none of their own.
    void SendInstanced(const Material& material) const;

    /// Null, or a texture of the other kind, binds the sampler's default.
    static void Bind(int unit, GLenum samplerType, Texture* texture);

    const ShaderSource& m_source;   // the shader owns both
    std::uint32_t m_keywords;
    int m_pass;
    bool m_skinned;
    bool m_failed = false;
    bool m_reflects = false;
    GLuint m_program = 0;
    std::vector<Uniform> m_uniforms;
    // Of the material that was used last.
    SurfaceState m_surface;
    std::uint32_t m_material = 0;
    std::uint32_t m_materialVersion = 0;
    std::uint32_t m_globalVersion = 0;
};

}   // namespace engine
