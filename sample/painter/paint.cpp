// How much of a pixel a shape covers follows from the distance between the pixel's middle and the shape's outline.

#include "drawing.h"

#include <algorithm>
#include <cmath>

namespace painter {

namespace {

// How far outside the ink clear pixels still take its colour. PaintShape widens its search by as
// much, or Cover would never see those pixels.
constexpr float bleed = 2;   // pixels

struct Edge
{
    Vector2 from, to;
    bool isStroked;   // not the one that closes an open line for its fill

    float DistanceTo(Vector2 point) const
    {
        const Vector2 way = to - from;
        // The nearest place on the edge, held between its ends, which is what makes strokes round
        // there. From (0, 0) to (10, 0), the point (13, 4) gives 1.3, held to 1, and a distance of
        // 5. The lower bound avoids 0 / 0 when both ends are the same.
        const float along = Clamp01(Dot(point - from, way) / std::max(way.SquaredLength(), 1e-9f));
        return (point - from - way * along).Length();
    }
    bool PassesLeftOf(Vector2 point) const
    {
        // Asks whether the edge crosses the row to the left of the point. As one end counts as
        // above and the other as not above, a corner shared by two edges isn't counted twice, and
        // a level edge drops out before the division by its height.
        return (from.y > point.y) != (to.y > point.y) &&
               from.x + (point.y - from.y) / (to.y - from.y) * (to.x - from.x) < point.x;
    }
};

std::vector<Edge> EdgesOf(const Shape& shape)
{
    std::vector<Edge> edges;
    for (const Line& line : shape.lines) {
        for (std::size_t i = 1; i < line.points.size(); ++i)
            edges.push_back({line.points[i - 1], line.points[i], true});
        // The fill needs a closed outline, so the last point is joined to the first even in an
        // open line; the stroke then skips that edge. A line must have at least one point.
        edges.push_back({line.points.back(), line.points.front(), line.isClosed});
    }
    return edges;
}

/// `place` runs from 0 to 1 over the shape's box.
Color ColorAt(const Ink& ink, Vector2 place)
{
    // Doubled, because the box's sides are half a box from its middle: 1 is reached there, and
    // about 1.41 in the corners.
    const float offset = ink.isRadial ? 2 * (place - Vector2{0.5f, 0.5f}).Length() : place.y;
    const auto next = std::ranges::upper_bound(ink.stops, offset, {}, &Ink::Stop::offset);
    if (next == ink.stops.begin())
        return next->color;
    const Ink::Stop& last = *(next - 1);
    if (next == ink.stops.end())
        return last.color;
    // With stops at 0.2 and 0.6, an offset of 0.3 lies a quarter of the way. The divisor can't be
    // 0: `next` lies beyond the offset and `last` doesn't, even if stops share an offset.
    return Lerp(last.color, next->color, (offset - last.offset) / (next->offset - last.offset));
}

/// `distance` is to the edge of the ink, negative inside. Clear pixels near it take its colour: a filtered edge would
/// get a dark fringe otherwise.
void Cover(Color& pixel, const Color& color, float opacity, float distance)
{
    // The edge is softened over one pixel: a distance of -0.5 covers it fully, 0 half, and 0.5 not
    // at all.
    const float alpha = color.a * opacity * Clamp01(0.5f - distance);
    // Colours aren't multiplied by alpha, so the new one weighs by its share of the total. Half
    // over half gives 0.75, of which the new colour has two thirds. Alpha is set last, since Lerp
    // mixes it as well.
    const float total = alpha + pixel.a * (1 - alpha);
    if (total > 0 || distance < bleed)
        pixel = Lerp(pixel, color, total > 0 ? alpha / total : 1);
    pixel.a = total;
}

void PaintShape(const Shape& shape, std::vector<Color>& pixels, int width, int height)
{
    const std::vector<Edge> edges = EdgesOf(shape);
    // Looking at `from` is enough, as each line's edges form a ring and every point starts one.
    // Without edges the bounds stay reversed, and the loops below don't run.
    Vector2 min{1e9f, 1e9f}, max = -min;
    for (const Edge& edge : edges) {
        min = {std::min(min.x, edge.from.x), std::min(min.y, edge.from.y)};
        max = {std::max(max.x, edge.from.x), std::max(max.y, edge.from.y)};
    }
    const float reach = shape.strokeWidth / 2 + bleed;
    auto within = [](float at, int size) { return static_cast<int>(std::clamp(at, 0.0f, static_cast<float>(size))); };

    for (int y = within(min.y - reach, height); y < within(max.y + reach + 1, height); ++y) {
        const float row = static_cast<float>(y) + 0.5f;
        std::vector<Edge> near = edges;
        // Leaves out edges too far from this row to matter. Those that cross the row stay, so the
        // inside test still counts right. Deep inside, the distance may stay at 1e9, which covers
        // the pixel fully.
        std::erase_if(near, [&](const Edge& e) {
            return std::min(e.from.y, e.to.y) > row + reach || std::max(e.from.y, e.to.y) < row - reach;
        });
        for (int x = within(min.x - reach, width); x < within(max.x + reach + 1, width); ++x) {
            const Vector2 point{static_cast<float>(x) + 0.5f, row};
            float toOutline = 1e9f, toStroke = 1e9f;
            bool isInside = false;
            for (const Edge& edge : near) {
                const float distance = edge.DistanceTo(point);
                toOutline = std::min(toOutline, distance);
                toStroke = edge.isStroked ? std::min(toStroke, distance) : toStroke;
                // Each crossing flips the answer, so a line inside another makes a hole, whichever
                // way either runs.
                isInside ^= edge.PassesLeftOf(point);
            }
            // At least a pixel, so that a level or upright line doesn't divide by 0.
            const Vector2 place{(point.x - min.x) / std::max(max.x - min.x, 1.0f),
                                (point.y - min.y) / std::max(max.y - min.y, 1.0f)};
            // The picture's rows are stored from the bottom up, while y runs down.
            Color& pixel = pixels[static_cast<std::size_t>((height - 1 - y) * width + x)];
            if (shape.fill)
                Cover(pixel, ColorAt(*shape.fill, place), shape.opacity, isInside ? -toOutline : toOutline);
            // Comes after the fill, to lie over it. In the middle of a stroke 4 wide the distance
            // is -2.
            if (shape.stroke)
                Cover(pixel, ColorAt(*shape.stroke, place), shape.opacity, toStroke - shape.strokeWidth / 2);
        }
    }
}

std::uint8_t ToByte(float part)
{
    return static_cast<std::uint8_t>(std::lround(255 * Clamp01(part)));
}

}   // namespace

Picture Paint(const Drawing& drawing)
{
    std::vector<Color> pixels(static_cast<std::size_t>(drawing.width * drawing.height));
    for (const Shape& shape : drawing.shapes)
        PaintShape(shape, pixels, drawing.width, drawing.height);

    // Judged by the rounded bytes: an alpha of 0.999 becomes 255 and counts as covered.
    const bool hasAlpha = std::ranges::any_of(pixels, [](const Color& pixel) { return ToByte(pixel.a) < 255; });
    Picture picture{drawing.width, drawing.height, hasAlpha ? 4 : 3, {}};
    for (const Color& pixel : pixels) {
        picture.pixels.insert(picture.pixels.end(), {ToByte(pixel.r), ToByte(pixel.g), ToByte(pixel.b)});
        if (hasAlpha)
            picture.pixels.push_back(ToByte(pixel.a));
    }
    return picture;
}

}   // namespace painter
