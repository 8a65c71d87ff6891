#include "ui/widgets/images/mesh_image.h"

#include "engine/core/log.h"
#include "engine/physics/colliders_2d.h"

namespace ui {

namespace {

/// `point`: pixels from the lower left of the sprite's rectangle. Throws when the texture can't be read.
float SpriteAlphaAt(const Sprite& sprite, Vector2 point)
{
    const auto* texture = dynamic_cast<const Texture2D*>(sprite.texture.Get());
    if (!texture)
        throw std::logic_error("sprite " + sprite.Name() + " has no texture with pixels");
    const Rect t = sprite.TextureRect();
    const float u = Lerp(t.x, t.x + t.width, point.x / t.width), v = Lerp(t.y, t.y + t.height, point.y / t.height);
    return texture->Sample(u / static_cast<float>(texture->Width()), v / static_cast<float>(texture->Height())).a;
}

}   // namespace

void AlphaTestedImage::Describe(ClassRecord<AlphaTestedImage>& c)
{
    c.Parent<SpriteGraphicBase>();
    c.Field("alphaHitTestMinimumThreshold", &AlphaTestedImage::m_AlphaHitTestMinimumThreshold);
}

bool AlphaTestedImage::IsRaycastLocationValid(Vector2 screenPoint, const Camera* camera)
{
    const float threshold = m_AlphaHitTestMinimumThreshold;
    if (threshold > 1)
        return false;
    const Sprite* sprite = ActiveSprite();
    if (threshold <= 0 || !sprite)
        return true;
    Vector2 local;
    if (!GetRectTransform().ScreenToLocal(screenPoint, camera, local))
        return false;

    const Rect r = PixelAdjustedRect();
    const Vector2 pivot = GetRectTransform().Pivot();
    const Vector2 point{(local.x / r.width + pivot.x) * sprite->rect.width,
                        (local.y / r.height + pivot.y) * sprite->rect.height};
    try {
        return SpriteAlphaAt(*sprite, point) >= threshold;
    } catch (const std::logic_error& error) {
        Log::Error(
            "Using alphaHitTestMinimumThreshold greater than 0 on MeshImage whose sprite texture cannot be read. " +
            std::string(error.what()) + " Also make sure to disable sprite packing for this sprite.");
        return true;
    }
}

void AlphaTestedImage::AddSpritePolygon(VertexList& mesh) const
{
    const Sprite& outline = GetSprite() ? *GetSprite() : *ActiveSprite();
    AddPolygon(mesh, outline, DrawingDimensions(PreservesAspect()), ToColor32(GetColor()));
}

void MeshImage::Describe(ClassRecord<MeshImage>& c)
{
    c.Parent<AlphaTestedImage>();
    c.Property("type", &MeshImage::GetType, &MeshImage::SetType);
}

void MeshImage::OnPopulateMesh(VertexList& mesh)
{
    if (ActiveSprite())
        AddSpritePolygon(mesh);
    else
        Graphic::OnPopulateMesh(mesh);
}

bool PolygonImage::IsRaycastLocationValid(Vector2 screenPoint, const Camera* camera)
{
    const auto* collider = Object().Get<PolygonCollider2D>();
    Vector3 world;
    return collider && GetRectTransform().ScreenToWorld(screenPoint, camera, world) &&
           collider->Contains({world.x, world.y});
}

}   // namespace ui
