#pragma once

#include "engine/core/scene/game_object.h"

#include <optional>

namespace engine {

struct RaycastHit;

/// An upright capsule that walks: it slides along colliders, stands on them, and falls where there is none. It passes
/// through triggers and through the colliders on and below its own object, and is no collider itself.
///
/// It falls in the Late step, before other components, whether it was moved or not.
class CharacterController final : public Component
{
public:
    static void Describe(ClassRecord<CharacterController>& c);

    /// Moves at once by `speed`, in units a second, for this frame's time; the speed's y is ignored. Several calls in a
    /// frame add up. Does nothing while it is disabled.
    void SimpleMove(const Vector3& speed);
    /// Whether something has stopped the last frame's fall.
    bool IsGrounded() const { return m_isGrounded; }

    // The capsule, in its object's space.
    Vector3 center;
    float radius = 0.5f;
    float height = 2;   // from tip to tip

    float slopeLimit = 45;   // degrees; it can't climb what is steeper, and slips off it

private:
    /// The capsule in the world, without its skin: the points within `radius` of the line from `bottom` up by `length`.
    struct Core
    {
        Vector3 bottom;
        float length;
        float radius;
        float skin;
    };

    void Disabled() override;
    void Late(float dt) override;

    Core WorldCore() const;
    bool IsGround(const Vector3& normal) const;
    std::optional<RaycastHit> CastBall(const Ray& ray, float ballRadius, float reach) const;
    std::optional<RaycastHit> CastCore(const Core& core, const Vector3& direction, float reach) const;
    /// Moves the core along `way` up to the first collider. Returns that one's normal, and leaves the rest in `way`.
    std::optional<Vector3> Advance(Core& core, Vector3& way) const;
    /// Returns whether it ended on the ground, which only a fall does.
    bool Slide(Core& core, Vector3 way, bool isFall) const;
    /// Out of a ground that it was put into, or that has risen.
    void Rise(Core& core) const;

    float m_fallSpeed = 0;   // units a second
    bool m_isGrounded = false;
};

}   // namespace engine
