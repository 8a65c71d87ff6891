#pragma once

#include "ui/widgets/images/mesh_image.h"

namespace ui {

/// An image with two more ways to draw its sprite: a nine-slice whose centre and sides are each hidden, stretched or
/// tiled, and the sprite's outline. Without a sprite it is a plain quad.
class AdvanceImage final : public AlphaTestedImage
{
public:
    /// Begins with those of ImageType.
    enum class Type
    {
        Simple,
        Sliced,
        Tiled,
        Filled,
        Advanced,
        Polygon
    };
    enum class AdvancedType
    {
        Invisible,
        Sliced,
        Tiled
    };
    // clang-format off
    /// The numbers of `fillOrigin`, by fill method.
    enum class OriginHorizontal { Left, Right };
    enum class OriginVertical { Bottom, Top };
    enum class Origin90 { BottomLeft, TopLeft, TopRight, BottomRight };
    enum class Origin180 { Bottom, Left, Top, Right };
    enum class Origin360 { Bottom, Right, Top, Left };
    // clang-format on

    /// Of the type Advanced. A corner is drawn unless both sides that meet there are invisible.
    struct Strips
    {
        AdvancedType center = AdvancedType::Sliced;
        AdvancedType left = AdvancedType::Sliced;
        AdvancedType right = AdvancedType::Sliced;
        AdvancedType bottom = AdvancedType::Sliced;
        AdvancedType top = AdvancedType::Sliced;

        bool operator==(const Strips&) const = default;
    };

    static void Describe(ClassRecord<AdvanceImage>& c);

    Type GetType() const { return m_Type; }
    void SetType(Type type) { SetAndMarkVertices(m_Type, type); }
    void SetStrips(const Strips& strips) { SetAndMarkVertices(m_strips, strips); }

    /// The hit test's threshold, counted from opaque.
    float EventAlphaThreshold() const { return 1 - m_AlphaHitTestMinimumThreshold; }
    void SetEventAlphaThreshold(float value) { m_AlphaHitTestMinimumThreshold = 1 - value; }
    /// Of the mesh that was built last.
    int TriangleCount() const { return m_TriangleNum; }

private:
    void OnPopulateMesh(VertexList& mesh) override;
    void AddSprite(VertexList& mesh, const Sprite& sprite) const;
    void AddAdvanced(VertexList& mesh, const Sprite& sprite) const;
    /// Columns and rows count from the lower left, 0 to 2.
    AdvancedType CellType(int column, int row) const;

    Type m_Type = Type::Simple;
    Strips m_strips;
    int m_TriangleNum = 0;
};

}   // namespace ui
