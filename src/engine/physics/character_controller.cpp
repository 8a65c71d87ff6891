// The capsule is a column of balls, each of which is cast. A cast misses a collider that it starts in, so the balls are
// thinner than the capsule by a skin, and stop a skin away from what they hit: rounding never takes them inside.

#include "engine/physics/character_controller.h"

#include "engine/core/frame.h"
#include "engine/physics/physics.h"
#include "engine/physics/world/collider_tree.h"

namespace engine {

namespace {

constexpr float skinShare = 0.05f;   // of the radius
constexpr float fastestFall = 55;    // units a second
constexpr int mostSlides = 4;        // in one move
constexpr int mostBallGaps = 16;

}   // namespace

void CharacterController::Describe(ClassRecord<CharacterController>& c)
{
    c.Order(Step::Late, -100);
    c.Field("center", &CharacterController::center);
    c.Field("radius", &CharacterController::radius);
    c.Field("height", &CharacterController::height);
    c.Field("slopeLimit", &CharacterController::slopeLimit);
    c.Property("isGrounded", &CharacterController::IsGrounded);
    c.Method("SimpleMove", &CharacterController::SimpleMove);
}

void CharacterController::Disabled()
{
    m_fallSpeed = 0;
    m_isGrounded = false;
}

void CharacterController::Late(float dt)
{
    Core core = WorldCore();
    if (!(dt > 0) || !IsSane(core.bottom))
        return;
    const Vector3 from = core.bottom;
    Rise(core);

    m_fallSpeed = std::min(m_fallSpeed - Physics::Gravity.y * dt, fastestFall);
    const float fall = m_fallSpeed * dt;
    const bool hasLanded = Slide(core, {0, -fall, 0}, true);
    const bool isWedged = fall > core.skin && from.y - core.bottom.y < 0.01f * fall;   // between steep slopes
    m_isGrounded = hasLanded || isWedged;
    if (hasLanded)
        m_fallSpeed = 0;
    else if (isWedged)
        m_fallSpeed = core.skin / dt;   // keeps it grounded in the next frame
    if (core.bottom != from)
        Transform().Translate(core.bottom - from, true);
}

void CharacterController::SimpleMove(const Vector3& speed)
{
    const Vector3 way = Vector3{speed.x, 0, speed.z} * Time::Delta();
    Core core = WorldCore();
    if (!IsActiveAndEnabled() || !IsSane(core.bottom) || !IsSane(way))
        return;
    const Vector3 from = core.bottom;
    Slide(core, way, false);
    Transform().Translate(core.bottom - from, true);
}

CharacterController::Core CharacterController::WorldCore() const
{
    const Vector3 scale = AbsOf(Transform().LossyScale());
    const float outer = std::max(0.01f, radius * std::max(scale.x, scale.z));
    const float length = std::max(0.0f, height * scale.y - 2 * outer);
    return {.bottom = Transform().TransformPoint(center) - Vector3::Up() * (length / 2),
            .length = length,
            .radius = outer * (1 - skinShare),
            .skin = outer * skinShare};
}

bool CharacterController::IsGround(const Vector3& normal) const
{
    return normal.y > 0.01f && normal.y >= std::cos(slopeLimit * DegToRad) - 1e-4f;
}

std::optional<RaycastHit> CharacterController::CastBall(const Ray& ray, float ballRadius, float reach) const
{
    std::optional<RaycastHit> nearest;
    if (!ColliderTree::Exists())
        return nearest;
    ColliderTree::Instance().VisitAlong(ray, ballRadius, reach, [&](Collider& collider) {
        if (collider.isTrigger || &collider.Object() == &Object() || collider.Transform().IsChildOf(Transform()))
            return;
        if (const std::optional<RaycastHit> hit = collider.Cast(ray, ballRadius, reach)) {
            nearest = hit;
            reach = hit->distance;
        }
    });
    return nearest;
}

std::optional<RaycastHit> CharacterController::CastCore(const Core& core, const Vector3& direction, float reach) const
{
    const int gaps = std::clamp(Narrow<int>(std::ceil(core.length / core.radius)), 1, mostBallGaps);
    std::optional<RaycastHit> nearest;
    for (int ball = 0; ball <= gaps; ++ball) {
        const Vector3 origin = core.bottom + Vector3::Up() * (core.length * float(ball) / float(gaps));
        if (auto hit = CastBall({origin, direction}, core.radius, nearest ? nearest->distance : reach))
            nearest = hit;
    }
    return nearest;
}

std::optional<Vector3> CharacterController::Advance(Core& core, Vector3& way) const
{
    const float length = way.Length();
    const Vector3 direction = way / length;
    // Beyond the way's end too: what is met at a flat angle reaches the skin long before the ball.
    const std::optional<RaycastHit> hit = CastCore(core, direction, length + core.radius);
    const float approach = hit ? std::max(-Dot(direction, hit->normal), 1e-4f) : 1;
    const float free = hit ? std::clamp(hit->distance - core.skin / approach, 0.0f, length) : length;
    core.bottom += direction * free;
    way = direction * (length - free);
    if (free == length)
        return {};

    // A skin that has worn thin is restored, where there is room for that.
    const float lacking = core.skin / 2 - (hit->distance - free) * approach;
    if (lacking > 0 && !CastCore(core, hit->normal, lacking + core.skin / 2))
        core.bottom += hit->normal * lacking;
    return hit->normal;
}

bool CharacterController::Slide(Core& core, Vector3 way, bool isFall) const
{
    Vector3 before;   // the normal of the collider that it slides along
    for (int slide = 0; slide < mostSlides && way.SquaredLength() > 1e-14f; ++slide) {
        std::optional<Vector3> normal = Advance(core, way);
        if (!normal)
            break;
        if (isFall && IsGround(*normal))
            return true;
        if (!isFall && !IsGround(*normal) && normal->y > 0)
            normal = Vector3{normal->x, 0, normal->z}.Normalized();   // as if it were a wall
        way -= *normal * Dot(way, *normal);
        if (Dot(way, before) < 0) {
            const Vector3 crease = Cross(*normal, before).Normalized();
            way = crease * Dot(way, crease);
        }
        before = *normal;
    }
    return false;
}

void CharacterController::Rise(Core& core) const
{
    const Ray down{core.bottom + Vector3::Up() * core.length, -Vector3::Up()};
    if (const auto hit = CastBall(down, core.radius, core.length); hit && IsGround(hit->normal))
        core.bottom.y += core.length - hit->distance + core.skin / hit->normal.y;
}

}   // namespace engine
