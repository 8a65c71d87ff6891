/*
 * Builds the mesh for the chosen type and counts its triangles afterwards. The types shared with
 * `ImageType` and the outline are left to inherited code; the advanced nine-slice is put together
 * here, cell by cell, with `CellType` deciding how each is drawn. A change of type or strip goes
 * through `SetAndMarkVertices`.
 */
#include "ui/widgets/images/advance_image.h"

namespace ui {

void AdvanceImage::Describe(ClassRecord<AdvanceImage>& c)
{
    using I = AdvanceImage;
    auto strip = [&c](const char* name, AdvancedType Strips::*which) {
        // The accessors keep `which` by value, as they are used after this function has returned.
        c.Property(
            name, [which](I& image) { return image.m_strips.*which; },
            [which](I& image, AdvancedType type) { image.SetAndMarkVertices(image.m_strips.*which, type); });
    };
    c.Name("AdvanceImage", "OzmicEngine.ExtUI.AdvanceImage");
    c.Parent<AlphaTestedImage>();
    c.Property("type", &I::GetType, &I::SetType);
    DescribeFill(c);
    c.Computed("eventAlphaThreshold", &I::EventAlphaThreshold, &I::SetEventAlphaThreshold);
    c.Property("m_TriangleNum", &I::TriangleCount);
    strip("m_CenterType", &Strips::center);
    strip("m_LeftType", &Strips::left);
    strip("m_RightType", &Strips::right);
    strip("m_BottomType", &Strips::bottom);
    strip("m_TopType", &Strips::top);
}

void AdvanceImage::OnPopulateMesh(VertexList& mesh)
{
    if (const Sprite* sprite = ActiveSprite())
        AddSprite(mesh, *sprite);
    else
        Graphic::OnPopulateMesh(mesh);
    // Rounds up: 6 indices give 2 triangles, 7 would give 3.
    m_TriangleNum = static_cast<int>((mesh.indices.size() + 2) / 3);
}

void AdvanceImage::AddSprite(VertexList& mesh, const Sprite& sprite) const
{
    switch (m_Type) {
    case Type::Simple:
    case Type::Sliced:
    case Type::Tiled:
    case Type::Filled:
        // The cast needs the first four types to have the same numbers as in `ImageType`; a new
        // type belongs behind them.
        return AddImage(mesh, static_cast<ImageType>(m_Type));
    case Type::Advanced:
        return AddAdvanced(mesh, sprite);
    case Type::Polygon:
        return AddSpritePolygon(mesh);
    }
}

void AdvanceImage::AddAdvanced(VertexList& mesh, const Sprite& sprite) const
{
    const Color32 color = ToColor32(GetColor());
    // Without a border there are no cells, so the strips have no say, not even an invisible
    // centre.
    if (!sprite.HasBorder())
        return mesh.AddQuad(DrawingDimensions(false), sprite.OuterUv(), color);

    const Rect rect = PixelAdjustedRect();
    const SliceGrid stretched = Slice(sprite, rect, PixelsPerUnit());
    SliceGrid tiled = stretched;   // reaches over the padding, to the rectangle's edges
    // Only the outermost lines move. The inner ones stay, so tiled sides still meet the centre
    // where stretched ones do.
    tiled.positions[0] = Box2::Of(rect).min;
    tiled.positions[3] = Box2::Of(rect).max;
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            const AdvancedType type = CellType(column, row);
            const Box2 uv = stretched.CellUv(column, row);
            // A side gets a tile length only along its edge: the left one {0, y}, the top one {x,
            // 0}. The centre gets both.
            const Vector2 tile{column == 1 ? tiled.tile.x : 0, row == 1 ? tiled.tile.y : 0};
            if (type == AdvancedType::Tiled)
                AddTiles(mesh, tiled.Cell(column, row), uv, tile, color);
            else if (type == AdvancedType::Sliced && stretched.Cell(column, row).HasArea())
                mesh.AddQuad(stretched.Cell(column, row), uv, color);
        }
    }
}

AdvanceImage::AdvancedType AdvanceImage::CellType(int column, int row) const
{
    // In the middle column or row these name the right or top strip, but the checks below return
    // before such a value is used.
    const AdvancedType ofColumn = column == 0 ? m_strips.left : m_strips.right;
    const AdvancedType ofRow = row == 0 ? m_strips.bottom : m_strips.top;
    if (column == 1)
        return row == 1 ? m_strips.center : ofRow;
    if (row == 1)
        return ofColumn;
    // Corners are never tiled: a tiled left and an invisible bottom give a stretched corner.
    const bool isHidden = ofColumn == AdvancedType::Invisible && ofRow == AdvancedType::Invisible;
    return isHidden ? AdvancedType::Invisible : AdvancedType::Sliced;
}

}   // namespace ui
