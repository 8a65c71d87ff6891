#pragma once

#include "engine/core/scene/game_object.h"

#include <unordered_map>

// Where on a model a hit effect goes, and which way it points. Angles are degrees.
namespace skills {

using namespace engine;

/// Measures models. With `getByCookie` the first such measurement of an object is cached until Clear.
class SkillAABBGenerator
{
public:
    static SkillAABBGenerator& Instance();

    /// The share of a model's size by which a hit lies off its origin.
    static constexpr Vector3 BEHIT_OFFSET_RATE{0, 0.5f, 0.35f};

    void Clear() { m_mapOfAABBBoundsCookie.clear(); }

    /// The box in the world around the active skinned and stiff meshes of the object and below it; only around those
    /// with "body" in their name, in any case of letters, when there are such.
    static Bounds GetAABBBounds(const GameObject& go);
    /// The same with the object's local scale at 1.
    Bounds GetBoundsInner(GameObject& go, bool getByCookie);
    Vector3 GetAABBSizeInner(GameObject& go, bool getByCookie) { return GetBoundsInner(go, getByCookie).Size(); }
    /// `effectByScale`: times the object's local scale.
    Vector3 GetAABBSize(GameObject& go, bool effectByScale, bool getByCookie);
    /// An offset from the object, not a position in the world.
    Vector3 GetAABBCenterPos(GameObject& go, bool getByCookie);

private:
    std::unordered_map<Handle<GameObject>, Bounds> m_mapOfAABBBoundsCookie;
};

// Both stray at random: up to `vDown` downwards, `vUp` upwards and `hSpread` to either side.

/// The direction of a hit effect, from the attacker's facing and the blow's direction. Its horizontal part has length 1.
Vector3 CalcBeHitFxWorldDirLineWithRandom(const Vector3& attackDir, const Vector3& hitDir, float vDown, float vUp,
                                          float hSpread);
/// Where a blow from `hitFrom` enters a box that stands on the object's origin, drawn in to 0.7 of its width and depth.
Vector3 CalcBeHitBoxSurroundWorldPos(GameObject& obj, const Vector3& hitFrom, const Vector3& boxSize, float vDown,
                                     float vUp, float hSpread);

/// The angle on the ground plane, positive when `to` lies clockwise of `from`.
float CalcAngleFromForward(const Vector3& from, const Vector3& to);

}   // namespace skills
