#pragma once

#include "engine/render/shaders/material.h"

namespace engine {

/// How much of what lies behind a surface shows through it.
enum class SurfaceMode
{
    Opaque,
    Cutout,       // "_ALPHATEST_ON": gone where the alpha is under `_Cutoff`
    Transparent   // "_ALPHAPREMULTIPLY_ON": blended by its alpha
};

inline constexpr int OpaqueQueue = 2000;
inline constexpr int CutoutQueue = 2450;
inline constexpr int TransparentQueue = 3000;

/// Sets the blend factors and the three alpha keywords of a material, or of what a MaterialLoan lends to one.
template <class M>
void SetBlending(M&& material, SurfaceMode mode)
{
    const bool isTransparent = mode == SurfaceMode::Transparent;
    material.SetFloat("_SrcBlend", float(BlendFactor::One));
    material.SetFloat("_DstBlend", float(isTransparent ? BlendFactor::OneMinusSourceAlpha : BlendFactor::Zero));
    material.SetKeyword("_ALPHATEST_ON", mode == SurfaceMode::Cutout);
    material.SetKeyword("_ALPHABLEND_ON", false);
    material.SetKeyword("_ALPHAPREMULTIPLY_ON", isTransparent);
}

/// The same with depth writing, off when transparent, and the queue, the shader's own when opaque.
template <class M>
void SetSurfaceMode(M&& material, SurfaceMode mode)
{
    const bool isTransparent = mode == SurfaceMode::Transparent;
    SetBlending(material, mode);
    material.SetFloat("_ZWrite", isTransparent ? 0 : 1);
    material.SetRenderQueue(isTransparent ? TransparentQueue : mode == SurfaceMode::Cutout ? CutoutQueue : -1);
}

}   // namespace engine
