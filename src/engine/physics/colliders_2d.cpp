/*
 * Tests flat shapes in two ways. Touches takes the shape to world x and y through ToWorld and
 * compares it with a circle there. Raycast goes the other way: it meets the object's plane, undoes
 * position, rotation, scale and offset, and lets the shape's Covers decide. Enabling and disabling
 * maintain one list shared by the shapes.
 */
#include "engine/physics/colliders_2d.h"

#include "engine/physics/world/listeners.h"

#include <span>

namespace engine {

namespace {

// The quotient is the share of the edge at which the point's foot lies. For a (0, 0), b (4, 0) and
// point (1, 3) it is 4 / 16 = 0.25: foot (1, 0), distance 3.
float DistanceToEdge(Vector2 point, Vector2 a, Vector2 b)
{
    return Distance(point, Lerp(a, b, Dot(point - a, b - a) / (b - a).SquaredLength()));
}

/// Whether a circle touches a polygon whose corners lie where `place` puts them. Inside is by the even-odd rule.
template <class Place>
bool TouchesOutline(std::span<const Vector2> outline, Place place, Vector2 center, float radius)
{
    if (outline.size() < 3)
        return false;
    bool inside = false;
    // Starting from the last corner makes the closing edge the first one tested.
    Vector2 a = place(outline.back());
    for (Vector2 corner : outline) {
        const Vector2 b = place(corner);
        if (DistanceToEdge(center, a, b) <= radius)
            return true;
        // Counts crossings to the right of the centre. The unequal comparison lets level edges
        // drop out before the division by b.y - a.y, and counts a corner at the centre's height
        // once where the outline passes through it.
        if ((a.y > center.y) != (b.y > center.y) && center.x < a.x + (b.x - a.x) * (center.y - a.y) / (b.y - a.y))
            inside = !inside;
        a = b;
    }
    return inside;
}

}   // namespace

void Collider2D::Describe(ClassRecord<Collider2D>& c)
{
    c.Field("offset", &Collider2D::offset);
    c.Field("isTrigger", &Collider2D::isTrigger);
    c.Method("Contains", &Collider2D::Contains);
}

std::optional<float> Collider2D::Raycast(const Ray& ray, float reach) const
{
    const Vector3 normal = Transform().Forward();
    float distance = 0;
    if (!engine::Raycast(Plane::Through(Transform().Position(), normal), ray, distance) || !(distance <= reach))
        return {};

    // Not by the inverse matrix: a flat object may have a scale of 0 along z.
    const Vector3 turned = Transform().InverseTransformDirection(ray.PointAt(distance) - Transform().Position());
    const Vector3 scale = Transform().LossyScale();
    // With scale 2 and offset 1, a turned x of 3 becomes 3 / 2 - 1 = 0.5, just on the edge of a
    // box of size 1.
    if (!Covers(Vector2{turned.x / scale.x, turned.y / scale.y} - offset))
        return {};
    return distance;
}

const std::vector<Collider2D*>& Collider2D::All()
{
    return EnabledList<Collider2D>();
}

Vector2 Collider2D::ToWorld(Vector2 point) const
{
    // The offset is added before the transform, so it turns and scales with the object.
    const Vector3 world = Transform().TransformPoint({point.x + offset.x, point.y + offset.y, 0});
    return {world.x, world.y};
}

void Collider2D::Enabled()
{
    EnabledList<Collider2D>().push_back(this);
}

void Collider2D::Disabled()
{
    std::erase(EnabledList<Collider2D>(), this);
}

void BoxCollider2D::Describe(ClassRecord<BoxCollider2D>& c)
{
    c.Parent<Collider2D>();
    c.Field("size", &BoxCollider2D::size);
}

bool BoxCollider2D::Touches(Vector2 center, float radius) const
{
    const Vector2 half = size / 2;
    const Vector2 corners[] = {-half, {-half.x, half.y}, half, {half.x, -half.y}};
    const auto place = [this](Vector2 corner) { return ToWorld(corner); };
    return TouchesOutline(corners, place, center, radius);
}

bool BoxCollider2D::Covers(Vector2 point) const
{
    return std::abs(point.x) <= std::abs(size.x) / 2 && std::abs(point.y) <= std::abs(size.y) / 2;
}

void PolygonCollider2D::Describe(ClassRecord<PolygonCollider2D>& c)
{
    c.Parent<Collider2D>();
    c.Field("points", &PolygonCollider2D::points);
}

bool PolygonCollider2D::Touches(Vector2 center, float radius) const
{
    const auto place = [this](Vector2 corner) { return ToWorld(corner); };
    return TouchesOutline(points, place, center, radius);
}

bool PolygonCollider2D::Covers(Vector2 point) const
{
    // Raycast has already taken off the offset. Radius 0 still counts the outline itself.
    return TouchesOutline(points, std::identity(), point, 0);
}

void CircleCollider2D::Describe(ClassRecord<CircleCollider2D>& c)
{
    c.Parent<Collider2D>();
    c.Field("radius", &CircleCollider2D::radius);
}

bool CircleCollider2D::Touches(Vector2 center, float otherRadius) const
{
    return Distance(center, WorldCenter()) <= WorldRadius() + otherRadius;
}

float CircleCollider2D::WorldRadius() const
{
    const Vector3 scale = Transform().LossyScale();
    // The larger scale wins, whatever its sign: radius 0.5 under (2, -3) gives 1.5.
    return std::abs(radius) * std::max(std::abs(scale.x), std::abs(scale.y));
}

bool CircleCollider2D::Covers(Vector2 point) const
{
    return point.Length() <= std::abs(radius);
}

}   // namespace engine
