#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/geometry.h"

#include <optional>
#include <vector>

// Flat shapes in the x-y plane of their object. They take no part in the queries of Physics and move nothing.
namespace engine {

class Collider2D : public Component
{
public:
    static void Describe(ClassRecord<Collider2D>& c);

    // These two look along the world's z axis: positions are world x and y.
    bool Contains(Vector2 point) const { return Touches(point, 0); }
    virtual bool Touches(Vector2 center, float radius) const = 0;

    /// The distance at which the ray passes through the shape, from either side.
    std::optional<float> Raycast(const Ray& ray, float reach) const;

    /// Those that are enabled, in order of enabling.
    static const std::vector<Collider2D*>& All();

    Vector2 offset;   // of the shape from its object's origin
    bool isTrigger = false;

protected:
    /// Whether a point of the shape's own plane, counted from `offset`, lies in it.
    virtual bool Covers(Vector2 point) const = 0;
    /// World x and y of such a point.
    Vector2 ToWorld(Vector2 point) const;

private:
    void Enabled() override;
    void Disabled() override;
};

class BoxCollider2D final : public Collider2D
{
public:
    static void Describe(ClassRecord<BoxCollider2D>& c);

    bool Touches(Vector2 center, float radius) const override;

    Vector2 size = Vector2::One();

private:
    bool Covers(Vector2 point) const override;
};

class PolygonCollider2D final : public Collider2D
{
public:
    static void Describe(ClassRecord<PolygonCollider2D>& c);

    bool Touches(Vector2 center, float radius) const override;

    std::vector<Vector2> points;   // the outline, either way round; it may be concave

private:
    bool Covers(Vector2 point) const override;
};

/// What sets off flat triggers: see TriggerEvents.
class CircleCollider2D final : public Collider2D
{
public:
    static void Describe(ClassRecord<CircleCollider2D>& c);

    bool Touches(Vector2 center, float otherRadius) const override;
    Vector2 WorldCenter() const { return ToWorld({}); }
    float WorldRadius() const;

    float radius = 0.5f;

private:
    bool Covers(Vector2 point) const override;
};

}   // namespace engine
