#pragma once

#include "grid/model/grid_ground.h"

#include <variant>

namespace grid {

/// What follows a changed setting.
enum class SettingEffect
{
    Nothing,
    Regenerate,   // with the next changes
    RegenerateNow,
    Redraw,      // now, reading the terrain again
    RedrawNow,   // now, with what was read of the terrain
    Refit,
    Place,   // new bounds for cells and territories, then a redraw
    Materials,
    Colors,
    // Each of these is one setting's own, or that of a few alike.
    Terrain,
    Pivot,
    GeometryShaders,
    Mask,
    HighlightMode,
    CellSize,
    ShowCells,
    CellThickness,
    Slope,
    Altitude,
    ShowTerritories,
    Colorize,
    ColorizedAlpha,
    FrontierThickness,
    RegionOffset,
    RectangleSelection
};

/// One setting of the grid: how files name it, what values it takes and what changing it does.
struct SettingRow
{
    template <class... V>
    using MemberOfAny = std::variant<V GridSettings::*...>;
    using Member = MemberOfAny<bool, int, float, Vector2, Color, std::string, GRID_TOPOLOGY, HIGHLIGHT_MODE,
                               OVERLAY_MODE, HIGHLIGHT_EFFECT, HeuristicFormula, std::vector<Vector2>,
                               std::vector<std::uint8_t>, AssetRef<Texture>, AssetRef<Texture2D>,
                               std::vector<AssetRef<Texture>>, Handle<GameObject>, Handle<Component>, Handle<Camera>>;
    enum Rule
    {
        Clamped,
        NotBelowLeast,   // a smaller value is ignored
        Fitted,          // to the size of a heightmap
        Coarse           // a change of 0.01 or less is ignored
    };

    const char* field;
    Member member;
    SettingEffect effect = SettingEffect::Nothing;
    float least = -1e30f;   // of a number
    float most = 1e30f;
    Rule rule = Clamped;
    bool marksDirty = true;

    static std::span<const SettingRow> All();
    static const SettingRow& Of(Member member);

    /// The value within the limits; `otherwise` for one that is no number.
    template <class V>
    V Limited(V value, const V& otherwise) const
    {
        if constexpr (std::same_as<V, int>)
            return rule == Fitted ? GridGround::GetFittedSizeForHeightmap(value)
                                  : int(std::clamp<double>(value, least, most));
        else if constexpr (std::same_as<V, float>)
            return !IsFinite(value) || (rule == NotBelowLeast && value < least) ? otherwise
                                                                                : std::clamp(value, least, most);
        else if constexpr (std::same_as<V, Vector2>)
            return IsFinite(value) ? value : otherwise;
        else
            return value;
    }

    /// Whether that is a change. A number is compared before it is clamped.
    template <class V>
    bool Store(V& stored, V value) const
    {
        bool isSame = value == stored;
        if constexpr (std::same_as<V, Color>)
            isSame = NearlyEqual(value, stored);
        else if constexpr (std::same_as<V, float>)
            isSame |= !IsFinite(value) || (rule == Coarse && std::abs(value - stored) <= 0.01f);
        if (isSame || (rule != Clamped && Limited(value, stored) == stored))
            return false;
        stored = Limited(std::move(value), stored);
        return true;
    }
};

}   // namespace grid
