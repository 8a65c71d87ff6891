/*
 * Turns a sprite, a rectangle and a way of drawing into vertices that are appended to a list. For
 * sliced and tiled pictures, Slice first works out the grid lines in the rectangle and in the
 * texture, then ForEachCell hands over the cells to be stretched or repeated. Fills are worked out
 * in the unit square and mapped with Box2::At to both place and texture, so the picture is cut and
 * not squeezed.
 */
#include "engine/quads/sprite_geometry.h"

namespace engine {

namespace {

constexpr float mostTiles = 16384;

/// Where a radial fill turns in the unit square, and how far. Directions count clockwise from "up".
struct Sweep
{
    Vector2 center;
    int firstDirection;   // of a clockwise fill
    int quarters;
};

// A fill covers `quarters` quarter turns clockwise from `firstDirection`. Radial180 from the
// bottom starts at 0 + 3, left, and passes up to reach right. The direction may leave 0 to 3, as
// with 2 - 3 = -1 for a full turn that starts left; WayToEdge folds it back.
Sweep SweepOf(const Fill& fill)
{
    static constexpr Vector2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
    static constexpr Vector2 sides[] = {{0.5f, 0}, {0, 0.5f}, {0.5f, 1}, {1, 0.5f}};
    // Keeps the index within the four entries of the tables.
    const int origin = fill.origin & 3;
    if (fill.method == FillMethod::Radial90)
        return {corners[origin], origin, 1};
    if (fill.method == FillMethod::Radial180)
        return {sides[origin], origin + 3, 2};
    return {{0.5f, 0.5f}, 2 - origin, 4};
}

/// From the point to the edge of the unit square.
Vector2 WayToEdge(Vector2 from, int direction)
{
    // Up, right, down, left, which is the order that directions count in.
    const Vector2 ways[] = {{0, 1 - from.y}, {1 - from.x, 0}, {0, -from.y}, {-from.x, 0}};
    return ways[direction & 3];
}

// Adds one quad for each quarter turn that is begun. An amount of 0.6 over four quarters runs with
// `left` at 2.4, 1.4 and 0.4: two whole squares, then a piece of 36 degrees.
void AddRadial(VertexList& list, const Box2& place, const Box2& uv, const Fill& fill, Color32 color)
{
    const Sweep sweep = SweepOf(fill);
    const int step = fill.clockwise ? 1 : -1;
    // A counterclockwise fill begins where the clockwise one would end and walks back, so both
    // cover the same area at an amount of 1.
    int direction = fill.clockwise ? sweep.firstDirection : sweep.firstDirection + sweep.quarters;
    for (float left = fill.amount * static_cast<float>(sweep.quarters); left > 0; left -= 1, direction += step) {
        const Vector2 from = WayToEdge(sweep.center, direction), to = WayToEdge(sweep.center, direction + step);
        const bool passesCorner = left > 0.5f;
        // `end` is where the fill's edge meets the outline of this quarter. Up to half, it lies on
        // the side beyond `from`: 0.4 gives from + to * tan(36°). Past half, it lies on the side
        // that leads to `to`: 0.75 gives to + from * tan(22.5°). In a whole quarter the max makes
        // the angle 0, and `end` is `to` itself.
        const Vector2 end = passesCorner ? to + from * std::tan(std::max(1 - left, 0.0f) * 90 * DegToRad)
                                         : from + to * std::tan(left * 90 * DegToRad);
        // Centre, start, corner, end. Up to half, the corner isn't reached and `end` stands twice,
        // which leaves the quad's second triangle without area.
        const Vector2 ways[] = {{}, from, passesCorner ? from + to : end, end};
        UIVertex corners[4];
        for (int i = 0; i < 4; ++i) {
            const Vector2 part = sweep.center + ways[i], position = place.At(part);
            corners[i] = {{position.x, position.y, 0}, color, uv.At(part)};
        }
        list.AddQuads(corners);
    }
}

/// `add(column, row)` for the cells that have an area, column by column.
template <class F>
void ForEachCell(const SliceGrid& grid, bool withCenter, F add)
{
    for (int column = 0; column < 3; ++column) {
        for (int row = 0; row < 3; ++row) {
            // Cells without area occur where a border is 0 or where it is smaller than the
            // padding, which puts the lines in the wrong order.
            if ((withCenter || column != 1 || row != 1) && grid.Cell(column, row).HasArea())
                add(column, row);
        }
    }
}

}   // namespace

Box2 DrawingBox(const Sprite* sprite, Rect rect, bool preserveAspect, Vector2 pivot)
{
    const Vector2 size = sprite ? sprite->Size() : Vector2();
    const float width = std::round(size.x), height = std::round(size.y);
    // Also ends the case without a sprite, whose size is 0, so `sprite` can be used below. Written
    // with a negation so that a size that is no number ends here too.
    if (!(width > 0 && height > 0))
        return Box2::Of(rect);
    // Compares the two shapes by cross multiplication, which needs no division by a height that
    // may be 0. A sprite of 200 by 100 in a square of 100 gets a height of 50, and with a pivot of
    // 0.5 moves up by 25.
    if (preserveAspect && size.x * rect.height > rect.width * size.y) {
        const float fitted = rect.width * size.y / size.x;
        rect.y += (std::exchange(rect.height, fitted) - fitted) * pivot.y;
    } else if (preserveAspect) {
        const float fitted = rect.height * size.x / size.y;
        rect.x += (std::exchange(rect.width, fitted) - fitted) * pivot.x;
    }
    const Vector4& padding = sprite->padding;
    const Box2 whole = Box2::Of(rect);
    return {whole.At({padding.x / width, padding.y / height}),
            whole.At({1 - padding.z / width, 1 - padding.w / height})};
}

Vector4 AdjustedBorders(Vector4 border, const Rect& rect)
{
    auto fit = [](float& first, float& second, float size) {
        const float both = first + second;
        // Borders of 30 and 10 in a width of 20 become 15 and 5. The sum is taken before either
        // changes, and the test for 0 matters when the size is negative.
        if (both != 0 && both > size) {
            first *= size / both;
            second *= size / both;
        }
    };
    fit(border.x, border.z, rect.width);
    fit(border.y, border.w, rect.height);
    return border;
}

SliceGrid Slice(const Sprite& sprite, const Rect& rect, float pixelsPerUnit)
{
    const Vector4 border = AdjustedBorders(sprite.border / pixelsPerUnit, rect),
                  padding = sprite.padding / pixelsPerUnit;
    // These coordinates come from the sprite's full borders, even if those in the rectangle had to
    // shrink: a corner is then drawn smaller but shows all of its picture.
    const Box2 whole = Box2::Of(rect), outer = sprite.OuterUv(), inner = sprite.InnerUv();
    // Padding and border are both measured from the edge of the rectangle, not one from the other.
    SliceGrid grid{{whole.min + Vector2{padding.x, padding.y}, whole.min + Vector2{border.x, border.y},
                    whole.max - Vector2{border.z, border.w}, whole.max - Vector2{padding.z, padding.w}},
                   {outer.min, inner.min, inner.max, outer.max}};
    const Vector2 middle =
        sprite.Size() - Vector2{sprite.border.x + sprite.border.z, sprite.border.y + sprite.border.w};
    const Vector2 room = grid.Cell(1, 1).Size();
    // Without a middle of its own, the tile is as large as the centre cell, which gives a single
    // stretched tile.
    grid.tile = {middle.x > 0 ? middle.x / pixelsPerUnit : room.x, middle.y > 0 ? middle.y / pixelsPerUnit : room.y};
    return grid;
}

void AddSliced(VertexList& list, const Sprite& sprite, const Rect& rect, float pixelsPerUnit, bool fillCenter,
               Color32 color)
{
    // Here the padding scales with the rectangle, while in Slice its size follows from
    // `pixelsPerUnit`.
    if (!sprite.HasBorder())
        return list.AddQuad(DrawingBox(&sprite, rect), sprite.OuterUv(), color);
    AddSliced(list, Slice(sprite, rect, pixelsPerUnit), fillCenter, color);
}

void AddSliced(VertexList& list, const SliceGrid& grid, bool fillCenter, Color32 color)
{
    ForEachCell(grid, fillCenter,
                [&](int column, int row) { list.AddQuad(grid.Cell(column, row), grid.CellUv(column, row), color); });
}

void AddTiled(VertexList& list, const Sprite& sprite, const Rect& rect, float pixelsPerUnit, bool fillCenter,
              Color32 color)
{
    if (!sprite.HasBorder())
        return AddTiles(list, Box2::Of(rect), sprite.OuterUv(), sprite.Size() / pixelsPerUnit, color);
    AddTiled(list, Slice(sprite, rect, pixelsPerUnit), fillCenter, color);
}

void AddTiled(VertexList& list, const SliceGrid& grid, bool fillCenter, Color32 color)
{
    ForEachCell(grid, fillCenter, [&](int column, int row) {
        // A 0 tells AddTiles to stretch. Corners thus become one quad, and sides repeat only along
        // their length.
        const Vector2 tile{column == 1 ? grid.tile.x : 0, row == 1 ? grid.tile.y : 0};
        AddTiles(list, grid.Cell(column, row), grid.CellUv(column, row), tile, color);
    });
}

void AddTiles(VertexList& list, const Box2& place, const Box2& uv, Vector2 tile, Color32 color)
{
    const Vector2 size = place.Size();
    // Infinite sizes would lead to positions for which VertexList::Validate drops the whole list.
    if (!place.HasArea() || !std::isfinite(size.x + size.y))
        return;
    // How many tiles fit, with the part of the last one.
    Vector2 count{tile.x > 0 ? size.x / tile.x : 1, tile.y > 0 ? size.y / tile.y : 1};
    // Each count is limited first, so that the product below stays finite. Then both shrink by the
    // same factor: 200 by 200 tiles are scaled by 0.64 to 128 by 128.
    count = {std::min(count.x, mostTiles), std::min(count.y, mostTiles)};
    if (count.x * count.y > mostTiles)
        count *= std::sqrt(mostTiles / (count.x * count.y));
    // Rounding may make a count 3.00001; this keeps that from adding a fourth tile too thin to
    // see.
    constexpr float sliver = 1e-4f;
    for (float row = 0; row < count.y - sliver; ++row) {
        for (float column = 0; column < count.x - sliver; ++column) {
            // With a count of 2.5 the parts are 1, 1 and 0.5. The last quad reaches from 0.8 to 1
            // of the place and shows half of the texture's box.
            const Vector2 part{std::min(count.x - column, 1.0f), std::min(count.y - row, 1.0f)};
            list.AddQuad({place.At({column / count.x, row / count.y}),
                          place.At({(column + part.x) / count.x, (row + part.y) / count.y})},
                         {uv.min, uv.At(part)}, color);
        }
    }
}

void AddFilled(VertexList& list, const Box2& place, const Box2& uv, const Fill& fill, Color32 color)
{
    // The negated test also turns away an amount that is no number.
    if (!(fill.amount >= 0.001f))
        return;
    if (fill.amount >= 1)
        return list.AddQuad(place, uv, color);
    if (fill.method != FillMethod::Horizontal && fill.method != FillMethod::Vertical)
        return AddRadial(list, place, uv, fill, color);
    Box2 part = Box2::Unit();
    float Vector2::*axis = fill.method == FillMethod::Horizontal ? &Vector2::x : &Vector2::y;
    // Origin 1 keeps the right or upper end: an amount of 0.25 leaves 0.75 to 1. Other origins
    // count as 0.
    if (fill.origin == 1)
        part.min.*axis = 1 - fill.amount;
    else
        part.max.*axis = fill.amount;
    list.AddQuad({place.At(part.min), place.At(part.max)}, {uv.At(part.min), uv.At(part.max)}, color);
}

void AddPolygon(VertexList& list, const Sprite& sprite, const Box2& place, Color32 color)
{
    if (sprite.vertices.empty())
        return list.AddQuad(place, sprite.OuterUv(), color);
    Box2 bounds = Box2::Empty();
    for (Vector2 point : sprite.vertices)
        bounds.Grow(point);
    // Points that all lie on one upright or level line would cause a division by 0 below.
    if (!bounds.HasArea())
        return;
    // The sprite's triangles count from its own first vertex, so they are shifted by what the list
    // already holds.
    const auto first = static_cast<std::uint32_t>(list.vertices.size());
    const Vector2 size = bounds.Size();
    for (Vector2 point : sprite.vertices) {
        const Vector2 position = place.At({(point.x - bounds.min.x) / size.x, (point.y - bounds.min.y) / size.y});
        list.vertices.push_back({{position.x, position.y, 0}, color, sprite.UvAt(point)});
    }
    const std::vector<std::uint32_t>& triangles = sprite.triangles;
    // Leaves out an incomplete triangle at the end. Whether the indices have a vertex is not
    // checked here but in VertexList::Validate.
    for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
        list.AddTriangle(first + triangles[i], first + triangles[i + 1], first + triangles[i + 2]);
}

}   // namespace engine
