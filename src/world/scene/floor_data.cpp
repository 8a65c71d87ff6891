/*
 * Stores and loads the height samples of a map's floors. Parse reads each floor's grid, then has
 * CreateContentArr pick one of two arrays, and PushContentAt fills it, packing into HalfFloat
 * where asked. Only the chosen array has elements, so reads and writes must go through
 * useHalfFloat.
 */
#include "world/scene/floor_data.h"

#include "foundation/maths/float_extension.h"
#include "native/navigation/bytes.h"

namespace world {

void HalfFloat::SetValue(float value)
{
    using foundation::FloatExtension;
    float whole = 0;
    float fraction = std::isnan(value) ? 0 : std::modf(std::abs(value), &whole);
    // The sign bit is set for values that are not negative. For -2.75 the left byte is 2, and the
    // loop below takes 1/2 and 1/4, so the right byte is 0xC0 and Value gives -(2 + 192/256).
    m_LeftPart = (FloatExtension::IsGreaterOrEqual(value, 0) ? 0x80 : 0) | static_cast<int>(std::min(whole, 127.0f));
    m_RightPart = 0;
    for (int bit = 0x80; bit > 0; bit >>= 1) {
        if (FloatExtension::IsGreaterOrEqual(fraction, bit / 256.0f)) {
            m_RightPart |= bit;
            fraction -= bit / 256.0f;
        }
    }
}

void FloorData::CreateContentArr(int size, bool halfFloats)
{
    useHalfFloat = halfFloats;
    contentArr = std::vector<float>(halfFloats ? 0 : size);
    halfFloat_contentArr = std::vector<HalfFloat>(halfFloats ? size : 0, 0.0f);
    // Must follow the new contentArr; with half floats it is empty.
    plainHeights = contentArr;
}

void FloorData::PushContentAt(int index, float val)
{
    if (index < 0 || index >= Length())
        return;
    if (useHalfFloat)
        halfFloat_contentArr[index] = val;
    else
        contentArr[index] = val;
}

float FloorData::GetContentAt(int index) const
{
    if (index < 0 || index >= Length())
        return 0;
    return useHalfFloat ? halfFloat_contentArr[index].Value() : contentArr[index];
}

SceneTerrainHeightData SceneTerrainHeightData::Parse(std::string_view bytes)
{
    // The least a floor takes: 16 for two vectors, 8 for two lengths, 1 for the flag, 4 for the
    // count.
    constexpr std::size_t emptyFloor = 29;   // bytes
    native::ValueReader in(bytes);
    SceneTerrainHeightData data;
    data.listOfFloorData.resize(in.ReadCount(emptyFloor));
    for (FloorData& floor : data.listOfFloorData) {
        floor.initPos = in.Read<Vector2>();
        floor.gridSize = in.Read<Vector2>();
        floor.widthLength = in.Read<std::int32_t>();
        floor.heightLength = in.Read<std::int32_t>();
        const bool useHalfFloat = in.Read<std::uint8_t>() != 0;
        const int count = in.ReadCount(sizeof(float));
        floor.CreateContentArr(count, useHalfFloat);
        for (int i = 0; i < count; ++i)
            floor.PushContentAt(i, in.Read<float>());
    }
    return data;
}

}   // namespace world
