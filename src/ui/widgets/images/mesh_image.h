#pragma once

#include "engine/canvas/graphics/image.h"

// Images that are no rectangles, to the eye or to the finger.
namespace ui {

using namespace engine;

/// The base of MeshImage and AdvanceImage: a sprite that pointers hit only where it is opaque enough.
class AlphaTestedImage : public SpriteGraphicBase
{
public:
    static void Describe(ClassRecord<AlphaTestedImage>& c);

    /// The least alpha of the texture that counts as a hit. With 0 or less all of the rectangle does, and so it does,
    /// with an error in the log, when the texture isn't readable.
    float m_AlphaHitTestMinimumThreshold = 0;

protected:
    bool IsRaycastLocationValid(Vector2 screenPoint, const Camera* camera) override;
    /// The outline of `sprite`, or of the override when there is no other. There must be an active sprite.
    void AddSpritePolygon(VertexList& mesh) const;
};

/// Draws the sprite's own outline in place of a quad, stretched over the rectangle.
class MeshImage final : public AlphaTestedImage
{
public:
    enum class Type
    {
        Polygon
    };

    static void Describe(ClassRecord<MeshImage>& c);

    Type GetType() const { return m_Type; }
    void SetType(Type type) { SetAndMarkVertices(m_Type, type); }

private:
    void OnPopulateMesh(VertexList& mesh) override;

    Type m_Type = Type::Polygon;
};

/// An image that pointers hit only inside the PolygonCollider2D beside it; without one, nowhere.
class PolygonImage final : public Image
{
public:
    static void Describe(ClassRecord<PolygonImage>& c) { c.Parent<Image>(); }

private:
    bool IsRaycastLocationValid(Vector2 screenPoint, const Camera* camera) override;
};

}   // namespace ui
