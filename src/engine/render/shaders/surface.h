#pragma once

#include <cstdint>

namespace engine {

/// What a new pixel, and the one already there, are multiplied by. The numbers are stored in materials.
enum class BlendFactor : std::uint8_t
{
    Zero = 0,
    One = 1,
    TargetColor = 2,
    SourceColor = 3,
    OneMinusTargetColor = 4,
    SourceAlpha = 5,
    OneMinusSourceColor = 6,
    TargetAlpha = 7,
    OneMinusTargetAlpha = 8,
    OneMinusSourceAlpha = 10
};

/// The sides that aren't drawn. The numbers are stored in materials.
enum class Cull : std::uint8_t
{
    Nothing = 0,
    Front = 1,
    Back = 2
};

/// How a surface gets into the picture.
struct SurfaceState
{
    BlendFactor source = BlendFactor::One;
    BlendFactor target = BlendFactor::Zero;
    Cull cull = Cull::Back;
    bool depthWrite = true;
    bool depthTest = true;
    bool mirrored = false;   // front faces run the other way round

    /// Whether what is there already shows through.
    bool Blends() const { return source != BlendFactor::One || target != BlendFactor::Zero; }

    friend bool operator==(const SurfaceState&, const SurfaceState&) = default;
};

}   // namespace engine
