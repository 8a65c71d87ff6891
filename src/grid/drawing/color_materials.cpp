/*
 * Makes material copies that can be changed without touching their source: one for each call from
 * a built-in resource, or one shared for each colour while a weak handle shows it is still in use.
 */
#include "grid/drawing/color_materials.h"

#include "engine/assets/resources.h"
#include "engine/core/log.h"

namespace grid {

AssetRef<Material> CopyOfResource(std::string_view path)
{
    const AssetRef<Material> source = Resources::Load<Material>(path);
    if (!source)
        Log::Error("Velmorant: the built-in material " + std::string(path) + " is missing");
    AssetRef<Material> copy = source ? Make<Material>(*source) : Make<Material>();
    // "Materials/Cell" becomes "Cell"; without a slash, npos + 1 is 0 and the whole path stays.
    copy->SetName(std::string(path.substr(path.rfind('/') + 1)));
    return copy;
}

AssetRef<Material> ColorMaterials::Get(const Material& base, const Color& color)
{
    const auto key = std::bit_cast<Bits>(color);
    if (const auto known = m_copies.find(key); known != m_copies.end() && known->second)
        return known->second.Get();
    std::erase_if(m_copies, [](const auto& entry) { return !entry.second; });
    AssetRef<Material> copy = Make<Material>(base);
    copy->SetMainColor(color);
    m_copies[key] = copy.Get();
    return copy;
}

}   // namespace grid
