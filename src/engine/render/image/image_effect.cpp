/*
 * Finds an effect's shader by name on first use, builds its material from it, and falls back to a
 * plain copy of the picture when there is no shader or the effect is idle.
 */
#include "engine/render/image/image_effect.h"

#include "engine/core/log.h"

namespace engine {

Shader* EffectMaterial::GetShader() const
{
    // Marked before the search, so a missing shader is looked for just once.
    if (!std::exchange(m_isLookedUp, true))
        m_shader = Shader::Find(m_shaderName);
    return m_shader.Get();
}

void EffectMaterial::SetShaderName(const std::string& name)
{
    m_isLookedUp = !name.empty();
    m_shader = Shader::Find(name);
    // The old material was made of the former shader; Get makes a new one.
    m_material = nullptr;
    if (m_isLookedUp && !m_shader)
        Log::Warning("image effect: there is no shader " + name);
}

std::string EffectMaterial::GetShaderName() const
{
    return GetShader() ? m_shader->Name() : std::string();
}

Material* EffectMaterial::Get()
{
    if (!m_material && GetShader())
        m_material = Make<Material>(m_shader);
    return m_material.Get();
}

void ImageEffect::ImageStep(RenderTexture& source, const ImageTarget& destination)
{
    if (Material* material = IsIdle() ? nullptr : m_material.Get())
        Apply(source, destination, *material);
    else
        Blit(source, destination);
}

void ImageEffect::Apply(RenderTexture& source, const ImageTarget& destination, Material& material)
{
    Blit(source, destination, &material);
}

}   // namespace engine
