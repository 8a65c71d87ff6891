#pragma once

#include "engine/quads/sprite.h"

// The ways to draw a sprite into a rectangle. Each adds to a vertex list. `pixelsPerUnit` says how many of the sprite's
// pixels make one unit of the rectangle.
namespace engine {

enum class FillMethod
{
    Horizontal,   // origins: left, right
    Vertical,     // bottom, top
    Radial90,     // about a corner: bottom left, top left, top right, bottom right
    Radial180,    // about the middle of a side: bottom, left, top, right
    Radial360     // about the centre, starting towards: bottom, right, top, left
};

struct Fill
{
    FillMethod method = FillMethod::Radial360;
    int origin = 0;     // from 0, see FillMethod
    float amount = 1;   // 0 to 1
    bool clockwise = true;
};

/// The lines between the nine cells of a sliced sprite: outer edge, inner edge, inner edge, outer edge.
struct SliceGrid
{
    Vector2 positions[4];
    Vector2 uv[4];
    Vector2 tile;   // the size of the sprite's middle; that of the grid's where the sprite has none

    /// Columns and rows count from the lower left, 0 to 2.
    Box2 Cell(int column, int row) const { return Between(positions, column, row); }
    Box2 CellUv(int column, int row) const { return Between(uv, column, row); }

private:
    static Box2 Between(const Vector2* lines, int column, int row)
    {
        return {{lines[column].x, lines[row].y}, {lines[column + 1].x, lines[row + 1].y}};
    }
};

/// What the sprite covers of `rect`, its padding left out. With `preserveAspect` the rectangle first shrinks towards
/// `pivot` to the sprite's shape. Without a sprite: all of it.
Box2 DrawingBox(const Sprite* sprite, Rect rect, bool preserveAspect = false, Vector2 pivot = {0.5f, 0.5f});

/// Borders that together are wider or higher than the rectangle shrink alike until they fit.
Vector4 AdjustedBorders(Vector4 border, const Rect& rect);
SliceGrid Slice(const Sprite& sprite, const Rect& rect, float pixelsPerUnit);

/// Corners keep their size; sides and centre are stretched. Without a border: one quad.
void AddSliced(VertexList& list, const Sprite& sprite, const Rect& rect, float pixelsPerUnit, bool fillCenter,
               Color32 color);
void AddSliced(VertexList& list, const SliceGrid& grid, bool fillCenter, Color32 color);
/// Corners keep their size; sides and centre are repeated.
void AddTiled(VertexList& list, const Sprite& sprite, const Rect& rect, float pixelsPerUnit, bool fillCenter,
              Color32 color);
void AddTiled(VertexList& list, const SliceGrid& grid, bool fillCenter, Color32 color);
/// Rows from the bottom, tiles from the left, the last ones cut. A side of `tile` that is 0 or less is stretched, and
/// tiles grow where there would be more than 16,384.
void AddTiles(VertexList& list, const Box2& place, const Box2& uv, Vector2 tile, Color32 color);
/// A part of one quad. Radial fills take each quarter turn as a square, whatever its shape.
void AddFilled(VertexList& list, const Box2& place, const Box2& uv, const Fill& fill, Color32 color);
/// The sprite's own triangles, their bounds stretched over `place`.
void AddPolygon(VertexList& list, const Sprite& sprite, const Box2& place, Color32 color);

}   // namespace engine
