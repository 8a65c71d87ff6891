#pragma once

#include "engine/render/shaders/shader_values.h"

#include <span>

namespace engine {

/// Values for an instanced draw: arrays by name, with one value for each instance. A shader reads those that it
/// declares with `#pragma instanced`. Arrays are copied, into memory that the block keeps.
class PropertyBlock
{
public:
    void Clear();
    void SetFloatArray(ShaderName name, std::span<const float> values);
    void SetVectorArray(ShaderName name, std::span<const Vector4> values);

    struct Array
    {
        ShaderName name;
        std::size_t size = 1;   // numbers a value: 1 or 4
        std::vector<float> numbers{};
    };
    /// Null when none of that name was set since the block was cleared.
    const Array* Find(ShaderName name) const;

private:
    void Set(ShaderName name, std::size_t size, const void* values, std::size_t count);

    std::vector<Array> m_arrays;
    std::size_t m_used = 0;   // those behind only keep their memory
};

}   // namespace engine
