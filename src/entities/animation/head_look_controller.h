#pragma once

#include "engine/animation/animator.h"
#include "engine/core/scene/game_object.h"

#include <set>

namespace entities {

using namespace engine;

/// A chain of bones that shares one bend. Angles are degrees.
struct BendingSegment
{
    static void Describe(ClassRecord<BendingSegment>& c);

    Handle<Transform> firstTransform;     // the top of the chain
    Handle<Transform> lastTransform;      // that, or a bone below it
    float thresholdAngleDifference = 0;   // so far off it doesn't bend at all
    float bendingMultiplier = 0.6f;       // the share of the rest that it bends
    float maxAngleDifference = 30;        // it bends more rather than look farther past the target
    float maxBendingAngle = 80;
    float responsiveness = 5;   // per second

    // From the controller's start on; directions are in the space of the chain's parent.
    float angleH = 0;
    float angleV = 0;
    Vector3 dirUp;
    Vector3 referenceLookDir;
    Vector3 referenceUpDir;
    int chainLength = 0;
    std::vector<Quaternion> origRotations;   // local, from the top down
};

/// A joint, such as a shoulder, that keeps pointing as it did before the bends.
struct NonAffectedJoints
{
    static void Describe(ClassRecord<NonAffectedJoints>& c);

    Handle<Transform> joint;
    float effect = 0;   // 0 to 1: how much it follows the bends all the same
};

/// Bends a model's neck and back towards a target, after the animation has posed it. Without a target it looks for the
/// object "HostPlayer".
class HeadLookController final : public Component
{
public:
    static void Describe(ClassRecord<HeadLookController>& c);

    bool AimStatus() const { return _aimStatus; }
    /// Fades the bends in or out.
    void SetAimStatus(bool aims);

    // The names are kept for scripts; nothing here reads them.
    void AddAimStopAnimaName(std::string name) { _animationNames.insert(std::move(name)); }
    void ClearAimStopAnimaNames() { _animationNames.clear(); }
    std::set<std::string> AimOnAnimaName{"idle"};

    Handle<engine::Transform> rootNode;   // none: its own
    std::vector<BendingSegment> segments;
    std::vector<NonAffectedJoints> nonAffectedJoints;
    Vector3 headLookVector{0, 0, 1};   // in the space of rootNode
    Vector3 headUpVector{0, 1, 0};
    Handle<engine::Transform> _target;
    float effect = 1;                 // 0 to 1: how much of the bends shows
    bool overrideAnimation = false;   // bends from the rotations of the start: for bones that no clip moves

private:
    void Start() override;
    void Late(float dt) override;

    void Measure(BendingSegment& segment) const;
    /// Moves the segment's angles on; returns the turn of the whole chain, in the world.
    Quaternion Aim(BendingSegment& segment, float dt) const;
    void Bend(BendingSegment& segment, float dt) const;

    bool _aimStatus = true;
    float _targetEffect = 0;
    std::set<std::string> _animationNames;
    Handle<Animator> _animator;
    float _checkTimeDur = 0;               // seconds since the last look for a target
    std::vector<Vector3> m_jointOffsets;   // kept for its memory
};

}   // namespace entities
