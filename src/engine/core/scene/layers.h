#pragma once

#include <concepts>
#include <cstdint>
#include <string_view>

namespace engine {

/// The layers of scene objects that have a name. Scripts and assets store the numbers.
struct Layers
{
    enum Number : int
    {
        Default = 0,
        TransperentFX = 1,
        IgnoreRaycast = 2,
        Water = 4,
        UI = 5,
        Terrain = 8,
        Building = 9,
        Player = 10,
        NPC = 11,
        UI_Camera = 12,
        Matter = 13,
        SmallBuilding = 14,
        FX = 15,
        FXCG = 16,
        HostPlayer = 17,
        UI_Forever = 18,
        UI_Model1 = 19,
        UI2 = 20,
        Sky = 21,
        Grass = 22,
        Ground = 23,
        UI3 = 24,
        UI4 = 25,
        SKIP_CG = 27,
        CG = 28,
        UICG = 29,
        PateText = 30,
        Invisible = 31
    };
};

/// A bit for each of these layers, as cameras and rays take them. A number outside 0..31 adds none.
template <std::convertible_to<int>... L>
constexpr std::uint32_t LayerMask(L... layers)
{
    return (0u | ... | (static_cast<unsigned>(layers) < 32 ? 1u << static_cast<unsigned>(layers) : 0u));
}

/// -1 for an unknown name.
int LayerByName(std::string_view name);
/// Empty for a layer without a name.
std::string_view LayerName(int layer);

}   // namespace engine
