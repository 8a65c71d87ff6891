/*
 * Finds the tint at a point of the world by bringing the point into the BoxCollider's local space,
 * turning its x and z into 0 to 1 across the box, and sampling the picture or taking the plain
 * colour there.
 */
#include "world/render/instancing/tree_painting.h"

#include "engine/core/scene/game_object.h"
#include "engine/physics/colliders.h"

namespace world {

void TextureOverlay::Describe(ClassRecord<TextureOverlay>& c)
{
    c.Field("Color", &TextureOverlay::Color);
    c.Field("ColorTexture", &TextureOverlay::ColorTexture);
    c.Field("UseTexture", &TextureOverlay::UseTexture);
    c.Field("Weight", &TextureOverlay::Weight);
    c.Method("GetColorByWorldPos", &TextureOverlay::GetColorByWorldPos);
}

Color TextureOverlay::GetColorByWorldPos(const Vector3& position)
{
    const auto* box = Object().Get<BoxCollider>();
    if (!box)
        throw std::logic_error(ToText(this) + " needs a BoxCollider beside it");
    if (!m_size)
        m_size = box->Size();
    const Vector3 local = Transform().InverseTransformPoint(position) - box->Center();
    const float u = (local.x + m_size->x / 2) / m_size->x, v = (local.z + m_size->z / 2) / m_size->z;
    // Put as a negation so that not-a-number, as 0 / 0 gives for a box of no width, counts as
    // outside too.
    if (!(u >= 0 && u <= 1 && v >= 0 && v <= 1))
        return engine::Color::White();
    const engine::Color c = UseTexture && ColorTexture ? ColorTexture->Sample(u, v) : Color;
    return {c.r * Weight, c.g * Weight, c.b * Weight, c.a * Weight};
}

}   // namespace world
