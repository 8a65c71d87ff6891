#pragma once

#include "engine/render/shaders/material.h"

#include <bit>
#include <map>

namespace grid {

using namespace engine;

/// A copy of a built-in material, named like its file. A missing one is logged, and its copy draws nothing.
AssetRef<Material> CopyOfResource(std::string_view path);

/// Copies of one material, one for each colour. A copy lasts as long as somebody uses it.
class ColorMaterials
{
public:
    /// The copy of that colour; a new one is made from `base`.
    AssetRef<Material> Get(const Material& base, const Color& color);
    void Clear() { m_copies.clear(); }

    template <class F>
    void Visit(F visit) const
    {
        for (const auto& [color, copy] : m_copies) {
            if (copy)
                visit(*copy);
        }
    }

private:
    using Bits = std::array<std::uint32_t, 4>;   // of a colour: they have an order even where it is no number
    std::map<Bits, Handle<Material>> m_copies;
};

}   // namespace grid
