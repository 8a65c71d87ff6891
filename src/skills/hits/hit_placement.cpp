/*
 * Measures models and works out where on them a hit shows and in which direction it sprays.
 * SkillAABBGenerator gives the size of a model from its renderers and can cache it by object. The
 * free functions take such sizes and directions, add a random stray and return world positions or
 * directions. Sideways angles share one convention, clockwise seen from above, which SignedAngle
 * sets and EntryAt relies on.
 */
#include "skills/hits/hit_placement.h"

#include "engine/files/text.h"
#include "engine/maths/random.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "entities/utils_for_lua.h"
#include "foundation/maths/vector_extension.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/movement/placing.h"

namespace skills {

namespace {

/// Heights count in the angle, not in its sign.
float SignedAngle(const Vector3& from, const Vector3& to)
{
    // Angle itself has no sign, so the side comes from a separate test.
    return foundation::ECUtility::Clockwise(from, to) ? Angle(from, to) : -Angle(from, to);
}

float TanOfDegrees(float degrees)
{
    return std::tan(degrees * DegToRad);
}

/// A point on the outline of a box, seen from above, and the box's size across the face that it lies on.
struct BoxEntry
{
    float x;
    float z;
    float across;
};

/// `bearing`: clockwise from the box's front.
BoxEntry EntryAt(float bearing, float width, float depth)
{
    // Brings the bearing into 0 to 360: -30 becomes -30 + 360 = 330.
    float b = bearing - 360 * std::floor(bearing / 360);
    if (b >= 360)   // a tiny negative bearing rounds to it
        b = 0;
    // Half the angle that the front face spans from the centre, 45 for a square. It is 0 for a box
    // without width or depth, which leaves the front and back cases below without any bearing.
    const float corner = width > 0 && depth > 0 ? std::atan2(width, depth) * RadToDeg : 0;
    // A box without depth has only its two sides, whose tangents have no bound.
    auto alongSide = [limit = std::abs(depth) / 2](float z) { return std::clamp(z, -limit, limit); };
    // The front face. For a box of 2 by 2 and a bearing of 30, x is 1 * tan(30) = 0.58 and z is 1.
    if (b < corner || b >= 360 - corner)
        return {depth / 2 * TanOfDegrees(b), depth / 2, depth};
    // The right side. Its tangent counts from 90 degrees, so a bearing of 60 on the same box gives
    // x = 1 and z = 0.58.
    if (b < 180 - corner)
        return {width / 2, alongSide(width / 2 * TanOfDegrees(90 - b)), width};
    if (b < 180 + corner)
        return {depth / 2 * TanOfDegrees(180 - b), -depth / 2, depth};
    return {-width / 2, alongSide(-width / 2 * TanOfDegrees(270 - b)), width};
}

}   // namespace

SkillAABBGenerator& SkillAABBGenerator::Instance()
{
    static SkillAABBGenerator& m_pInstance = *new SkillAABBGenerator;
    return m_pInstance;
}

Bounds SkillAABBGenerator::GetAABBBounds(const GameObject& go)
{
    std::vector<const Renderer*> renderers;
    auto collect = [&](Component& renderer) { renderers.push_back(static_cast<Renderer*>(&renderer)); };
    go.VisitInChildren(ClassOf<SkinnedMeshRenderer>(), false, collect);
    go.VisitInChildren(ClassOf<MeshRenderer>(), false, collect);
    if (renderers.empty())
        return {};

    auto isBody = [](const Renderer* r) { return LowerCase(r->Object().Name()).find("body") != std::string::npos; };
    // Applied only if some name matches; otherwise the list would end up empty and front() below
    // would be invalid.
    if (std::ranges::any_of(renderers, isBody))
        std::erase_if(renderers, std::not_fn(isBody));
    // Starts from a real box, so that the result covers nothing but the renderers.
    Bounds bounds = renderers.front()->Bounds();
    for (const Renderer* renderer : renderers)
        bounds.Grow(renderer->Bounds());
    return bounds;
}

Bounds SkillAABBGenerator::GetBoundsInner(GameObject& go, bool getByCookie)
{
    // Without `getByCookie` the cache is neither read nor written. A cached box keeps the place
    // and turn that the object had when it was measured, so only its size is of lasting use.
    if (auto cached = m_mapOfAABBBoundsCookie.find(&go); getByCookie && cached != m_mapOfAABBBoundsCookie.end())
        return cached->second;
    const Vector3 scale = go.Transform().LocalScale();
    // Renderers report boxes in the world, so the object's own scale is taken out while measuring
    // and put back afterwards. The scales of its parents still count.
    go.Transform().SetLocalScale(Vector3::One());
    const Bounds bounds = GetAABBBounds(go);
    go.Transform().SetLocalScale(scale);
    if (getByCookie)
        m_mapOfAABBBoundsCookie.emplace(&go, bounds);
    return bounds;
}

Vector3 SkillAABBGenerator::GetAABBSize(GameObject& go, bool effectByScale, bool getByCookie)
{
    const Vector3 size = GetAABBSizeInner(go, getByCookie);
    return effectByScale ? Scale(size, go.Transform().LocalScale()) : size;
}

Vector3 SkillAABBGenerator::GetAABBCenterPos(GameObject& go, bool getByCookie)
{
    // A size of (1, 2, 1) gives (0, 1, 0.35): half the height up and 0.35 of the depth forward.
    return Scale(GetAABBSizeInner(go, getByCookie), BEHIT_OFFSET_RATE);
}

Vector3 CalcBeHitFxWorldDirLineWithRandom(const Vector3& attackDir, const Vector3& hitDir, float vDown, float vUp,
                                          float hSpread)
{
    const Vector3 facing = foundation::Horizontal(attackDir);
    const Vector3 blow = hitDir.Normalized();
    const float verticalStray = GlobalRandom().Float(-vDown, vUp);
    const float horizontalStray = GlobalRandom().Float(-hSpread, hSpread);

    const float slope = Angle(facing, {facing.x, blow.y, facing.z}) * (facing.z * blow.y > 0 ? 1 : -1);
    // Held within a quarter turn, since beyond it the sine would fall again.
    const float vertical = foundation::FloatExtension::ClampBetween(slope + verticalStray, -90.0f, 90.0f) * DegToRad;
    const float horizontal = (CalcAngleFromForward(facing, blow) + horizontalStray) * DegToRad;
    // Turns the facing about the vertical and then adds the height, without normalising. At 30
    // degrees upwards the height is 0.5 and the whole vector 1.12 long.
    return facing * std::cos(horizontal) + Cross(Vector3::Up(), facing) * std::sin(horizontal) +
           Vector3::Up() * std::sin(vertical);
}

Vector3 CalcBeHitBoxSurroundWorldPos(GameObject& obj, const Vector3& hitFrom, const Vector3& boxSize, float vDown,
                                     float vUp, float hSpread)
{
    const float bearing = SignedAngle(obj.Transform().Forward(), hitFrom - obj.Position());
    // The sideways stray is added to the bearing before the outline is looked up, so a strayed hit
    // still lies on the box, perhaps on another face.
    const BoxEntry entry = EntryAt(bearing + GlobalRandom().Float(-hSpread, hSpread), boxSize.x, boxSize.z);
    const float rise = TanOfDegrees(GlobalRandom().Float(-vDown, vUp));
    constexpr Vector3 rate = SkillAABBGenerator::BEHIT_OFFSET_RATE;
    // The entry is measured from the centre but the rate is a share of the full size, hence the 2.
    // For a box of 2 by 2 by 2 hit from the front with a vertical stray of 45 degrees, z is 2 * 1
    // * 0.35 = 0.7 and the height 2 * 0.5 + 2 * 1 / 2 = 2.
    const Vector3 local{2 * entry.x * rate.z, boxSize.y * rate.y + entry.across * rise / 2, 2 * entry.z * rate.z};
    return entities::UtilsForLua::localToGameSpacePosWithoutScaleEffect(obj, local);
}

float CalcAngleFromForward(const Vector3& from, const Vector3& to)
{
    // The heights are removed first, so a target above or below doesn't widen the angle.
    return SignedAngle(foundation::Vector3Extension::RemoveY(from), foundation::Vector3Extension::RemoveY(to));
}

}   // namespace skills
