#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/image/blit.h"

namespace engine {

/// Whether a texture has the form that lookup.glsl reads: a strip of as many square slices as it is high.
inline bool IsColorTable(const Texture& texture)
{
    return texture.Height() > 0 && texture.Width() / texture.Height() == texture.Height();
}

/// A shader that is found by its name, and the material that is made of it on first use.
class EffectMaterial
{
public:
    /// The name must last: a literal.
    explicit EffectMaterial(std::string_view shaderName = {}) : m_shaderName(shaderName) {}

    /// Null when there is none of the name.
    Shader* GetShader() const;
    /// Puts another shader in its place; "" brings back the first. A name that no shader has leaves it without one.
    void SetShaderName(const std::string& name);
    std::string GetShaderName() const;

    /// Null without a shader.
    Material* Get();
    /// Null when it wasn't made yet.
    Material* Made() const { return m_material.Get(); }
    /// The next use makes a new one.
    void Drop() { m_material = nullptr; }

private:
    std::string_view m_shaderName;
    mutable AssetRef<Shader> m_shader;
    AssetRef<Material> m_material;
    mutable bool m_isLookedUp = false;
};

/// A component beside a camera that reworks what the camera drew. The enabled ones take turns in the order of the
/// components, each getting what the one before made; the last writes into the camera's target.
///
///     class Negative final : public ImageEffect
///     {
///     public:
///         Negative() : ImageEffect("Effects/Negative") {}
///     private:
///         void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override
///         {
///             Blit(source, destination, &material);
///         }
///     };
///
/// The first source has the size of the camera's viewport, has alpha, and began as what lay in the viewport before. A
/// picture may be drawn twice in a frame or not at all (see Display), so the step must not advance anything.
class ImageEffect : public Component
{
public:
    /// Calls Apply, or copies the picture when the effect is idle or has no shader. A step that leaves the destination
    /// unwritten drops the camera's picture: what earlier cameras drew stays.
    virtual void ImageStep(RenderTexture& source, const ImageTarget& destination);

    Shader* GetShader() const { return m_material.GetShader(); }

protected:
    friend class ImageChain;

    explicit ImageEffect(std::string_view shaderName = {}) : m_material(shaderName) {}

    virtual void Apply(RenderTexture& source, const ImageTarget& destination, Material& material);
    /// Whether the step would only copy. It is left out then, and costs nothing.
    virtual bool IsIdle() const { return false; }
    /// Whether the source should keep values above 1, which it does on a camera with `highRange`.
    virtual bool WantsHighRange() const { return false; }

    /// Whether the step, or the capture, uses depth.glsl. The camera's depth is kept for it.
    virtual bool ReadsDepth() const { return true; }

    /// While this holds, frames are drawn even if nobody looks, and Capture is called before the step, idle or not: once
    /// in a frame, and for each drawing by hand.
    virtual bool WantsCapture() const { return false; }
    virtual void Capture(RenderTexture& /*source*/) {}

    /// Describes a field that holds a shader; files and scripts give its name.
    template <class T, class C>
    static ClassRecord<T>& DescribeShader(ClassRecord<T>& c, const std::string& name, EffectMaterial C::*field)
    {
        return c.Property(
            name, [field](T& effect) { return (effect.*field).GetShaderName(); },
            [field](T& effect, const std::string& shader) { (effect.*field).SetShaderName(shader); });
    }

    EffectMaterial m_material;
};

}   // namespace engine
