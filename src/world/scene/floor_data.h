#pragma once

#include "foundation/movement/ground.h"

#include <cstdint>
#include <string>
#include <vector>

namespace world {

using namespace engine;

/// A height in two bytes: steps of 1/256 between -128 and 128. Of a larger one the fraction is kept, behind 127.
class HalfFloat
{
public:
    HalfFloat() = default;
    HalfFloat(float value) { SetValue(value); }
    operator float() const { return Value(); }

    float Value() const
    {
        const float size = (m_LeftPart & 0x7f) + m_RightPart / 256.0f;
        return m_LeftPart & 0x80 ? size : -size;
    }
    void SetValue(float value);
    std::string ToString() const { return ToText(Value()); }

    std::uint8_t m_LeftPart = 0;    // bit 7: not negative; the rest: the whole units
    std::uint8_t m_RightPart = 0;   // 256ths
};

/// One floor of a map with its heights, as floats or in half the memory.
class FloorData final : public foundation::Floor
{
public:
    FloorData() { CreateContentArr(1, false); }
    FloorData(FloorData&&) = default;

    /// Drops the heights, and makes `size` new ones of 0.
    void CreateContentArr(int size, bool halfFloats);
    /// Ignores an index without a height.
    void PushContentAt(int index, float val);
    float GetContentAt(int index) const override;
    /// The number of heights, which need not be that of the grid's samples.
    int Length() const { return static_cast<int>(useHalfFloat ? halfFloat_contentArr.size() : contentArr.size()); }

private:
    std::vector<float> contentArr;
    std::vector<HalfFloat> halfFloat_contentArr;
    bool useHalfFloat = false;
};

/// The floors of a map, from the lowest upwards.
struct SceneTerrainHeightData
{
    /// Reads a floor-height file; throws std::runtime_error when it ends before its counts say. Little-endian:
    ///
    ///     int32        number of floors; then for each:
    ///     float x 4    `initPos`, `gridSize`
    ///     int32 x 2    `widthLength`, `heightLength`
    ///     byte         not 0: keep the heights as `HalfFloat`
    ///     int32        number of heights; then these, as floats, column by column
    static SceneTerrainHeightData Parse(std::string_view bytes);

    std::vector<FloorData> listOfFloorData;
};

}   // namespace world
