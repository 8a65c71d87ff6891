#pragma once

#include "engine/render/image/image_effect.h"

namespace effects {

using namespace engine;

/// What the game's image effects with one shader have in common for scripts and files.
class GameImageEffect : public ImageEffect
{
protected:
    using ImageEffect::ImageEffect;

    /// The class's full name, the stored `m_Shader`, and the property by which scripts read the shader.
    template <class T>
    static void DescribeGameEffect(ClassRecord<T>& c, const std::string& shaderProperty = "shader")
    {
        c.Name(TypeName<T>(), "QHVGameAssets.ImageEffects." + TypeName<T>());
        DescribeShader(c, "m_Shader", &GameImageEffect::m_material).Hidden();
        c.Property(shaderProperty, [](T& effect) { return effect.GetShader(); });
    }
};

}   // namespace effects
