/*
 * Translates between the numbers of layers and their names by way of the Layers enumeration.
 */
#include "engine/core/scene/layers.h"

#include "engine/core/classes/enumeration.h"

namespace engine {

template <>
inline constexpr int EnumLimit<Layers::Number> = 32;

int LayerByName(std::string_view name)
{
    // Number 3 has no name, so without the empty test an empty name would find it.
    for (int layer = 0; layer < 32 && !name.empty(); ++layer) {
        if (LayerName(layer) == name)
            return layer;
    }
    return -1;
}

std::string_view LayerName(int layer)
{
    return LayerMask(layer) ? EnumeratorName(static_cast<Layers::Number>(layer)) : "";
}

}   // namespace engine
