/*
 * Stores arrays by name in a list of which only the first m_used entries count. Set overwrites the
 * entry of the same name or takes the next idle one, whose memory it reuses.
 */
#include "engine/render/instancing/property_block.h"

#include <cstring>

namespace engine {

void PropertyBlock::Clear()
{
    m_used = 0;
}

void PropertyBlock::SetFloatArray(ShaderName name, std::span<const float> values)
{
    Set(name, 1, values.data(), values.size());
}

void PropertyBlock::SetVectorArray(ShaderName name, std::span<const Vector4> values)
{
    static_assert(sizeof(Vector4) == 4 * sizeof(float));
    Set(name, 4, values.data(), values.size());
}

// The result points into the list, so a later Set that adds a name may invalidate it.
const PropertyBlock::Array* PropertyBlock::Find(ShaderName name) const
{
    for (const Array& array : std::span(m_arrays).first(m_used)) {
        if (array.name == name)
            return &array;
    }
    return nullptr;
}

void PropertyBlock::Set(ShaderName name, std::size_t size, const void* values, std::size_t count)
{
    const Array* known = Find(name);
    const std::size_t index = known ? static_cast<std::size_t>(known - m_arrays.data()) : m_used++;
    if (index == m_arrays.size())
        m_arrays.push_back({name});
    Array& array = m_arrays[index];
    array.name = name;
    array.size = size;
    array.numbers.resize(count * size);
    // An empty span may have a null pointer, which memcpy must not get even for zero bytes.
    if (count > 0)
        std::memcpy(array.numbers.data(), values, count * size * sizeof(float));
}

}   // namespace engine
