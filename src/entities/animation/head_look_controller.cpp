/*
 * Turns chains of bones towards a target on top of the pose that the animation has set. Start
 * measures each segment once, which gives the reference directions and the chain length that later
 * frames need. Each Late then notes where the unaffected joints point, bends the segments and
 * turns those joints back. For a segment, Aim eases the stored angles and returns the whole turn,
 * and Bend shares it out among the bones.
 */
#include "entities/animation/head_look_controller.h"

#include "engine/core/scene/scene.h"

namespace entities {

namespace {

Quaternion ParentRotation(const Transform& bone)
{
    return bone.Parent() ? bone.Parent()->Rotation() : Quaternion::Identity();
}

// The part of direction at right angles to axis: (1, 2, 0) along (0, 1, 0) gives (1, 0, 0).
Vector3 FlattenedAlong(const Vector3& direction, const Vector3& axis)
{
    const Vector3 unit = axis.Normalized();
    return direction - unit * Dot(direction, unit);
}

// Signed angle between the two directions as seen along axis. From (0, 0, 1) to (1, 0, 0) around
// (0, 1, 0) it is +90; swapped, -90.
float AngleAroundAxis(const Vector3& from, const Vector3& to, const Vector3& axis)
{
    const Vector3 a = FlattenedAlong(from, axis), b = FlattenedAlong(to, axis);
    return Dot(axis, Cross(a, b)) < 0 ? -Angle(a, b) : Angle(a, b);
}

// How far a segment turns for a target that is angle degrees off. With the default settings, 50
// gives 30 (0.6 of it), 100 gives 70 (so that no more than 30 remain), and 150 would give 120 but
// is held at 80. The sign follows the angle, and a negative multiplier reverses it.
float BendFor(const BendingSegment& segment, float angle)
{
    const float beyond = std::max(0.0f, std::abs(angle) - segment.thresholdAngleDifference);
    const float bend =
        std::max(beyond * std::abs(segment.bendingMultiplier), std::abs(angle) - segment.maxAngleDifference);
    const float sign = (angle < 0) != (segment.bendingMultiplier < 0) ? -1 : 1;
    return std::min(bend, segment.maxBendingAngle) * sign;
}

// In world space. A missing joint, or one without a child, gives zero.
Vector3 OffsetToChild(const Transform* joint)
{
    const Transform* child = joint ? joint->Child(0) : nullptr;
    return child ? child->Position() - joint->Position() : Vector3();
}

}   // namespace

void BendingSegment::Describe(ClassRecord<BendingSegment>& c)
{
    c.Value();
    c.Field("firstTransform", &BendingSegment::firstTransform);
    c.Field("lastTransform", &BendingSegment::lastTransform);
    c.Field("thresholdAngleDifference", &BendingSegment::thresholdAngleDifference);
    c.Field("bendingMultiplier", &BendingSegment::bendingMultiplier);
    c.Field("maxAngleDifference", &BendingSegment::maxAngleDifference);
    c.Field("maxBendingAngle", &BendingSegment::maxBendingAngle);
    c.Field("responsiveness", &BendingSegment::responsiveness);
}

void NonAffectedJoints::Describe(ClassRecord<NonAffectedJoints>& c)
{
    c.Value();
    c.Field("joint", &NonAffectedJoints::joint);
    c.Field("effect", &NonAffectedJoints::effect);
}

void HeadLookController::Describe(ClassRecord<HeadLookController>& c)
{
    c.Field("rootNode", &HeadLookController::rootNode);
    c.Field("segments", &HeadLookController::segments);
    c.Field("nonAffectedJoints", &HeadLookController::nonAffectedJoints);
    c.Field("headLookVector", &HeadLookController::headLookVector);
    c.Field("headUpVector", &HeadLookController::headUpVector);
    c.Field("target", &HeadLookController::_target);
    c.Field("effect", &HeadLookController::effect);
    c.Field("overrideAnimation", &HeadLookController::overrideAnimation);
    c.Computed("aimStatus", &HeadLookController::AimStatus, &HeadLookController::SetAimStatus);
    c.Method("AddAimStopAnimaName", &HeadLookController::AddAimStopAnimaName);
    c.Method("ClearAimStopAnimaNames", &HeadLookController::ClearAimStopAnimaNames);
}

// Sets only the goal; Late moves effect towards it frame by frame.
void HeadLookController::SetAimStatus(bool aims)
{
    _aimStatus = aims;
    _targetEffect = aims ? 1 : 0;
}

void HeadLookController::Start()
{
    // Must come before the measuring, which reads rootNode.
    if (!rootNode)
        rootNode = &Transform();
    for (BendingSegment& segment : segments) {
        if (segment.firstTransform && segment.lastTransform)
            Measure(segment);
    }
    SetAimStatus(true);
    _animator = Object().Get<Animator>();
}

// Takes the pose at this moment as looking straight ahead. The look and up vectors go from the
// space of rootNode through the world into that of the chain's parent, so they stay valid while
// the body turns.
void HeadLookController::Measure(BendingSegment& segment) const
{
    const Quaternion toParent = Inverse(ParentRotation(*segment.firstTransform)) * rootNode->Rotation();
    segment.referenceLookDir = toParent * headLookVector.Normalized();
    segment.dirUp = segment.referenceUpDir = toParent * headUpVector.Normalized();
    segment.angleH = segment.angleV = 0;
    segment.origRotations.clear();
    // Climbs from the last bone to the first and inserts at the front, so index 0 is the top. Both
    // ends count: a chain of one bone has length 1, neck and head have 2.
    for (const engine::Transform* bone = segment.lastTransform.Get(); bone; bone = bone->Parent()) {
        segment.origRotations.insert(segment.origRotations.begin(), bone->LocalRotation());
        if (bone == segment.firstTransform.Get())
            break;
    }
    segment.chainLength = static_cast<int>(segment.origRotations.size());
}

void HeadLookController::Late(float dt)
{
    _checkTimeDur += dt;
    // The search by name runs at most once in 0.2 seconds, and only while there is no target.
    if (_checkTimeDur >= 0.2f) {
        if (GameObject* host = _target ? nullptr : Scene::Find("HostPlayer"))
            _target = &host->Transform();
        _checkTimeDur = 0;
    }
    if (!_target || dt == 0)
        return;
    // At a dt of 0.02 this closes a fifth of the gap per frame: from 0 towards 1 it goes 0.2, 0.36
    // and so on.
    effect = Lerp(effect, _targetEffect, dt * 10);

    // Must be taken before any segment bends. Missing joints get an entry too, so that the indices
    // match nonAffectedJoints below.
    m_jointOffsets.clear();
    for (const NonAffectedJoints& each : nonAffectedJoints)
        m_jointOffsets.push_back(OffsetToChild(each.joint.Get()));
    for (BendingSegment& segment : segments) {
        if (segment.firstTransform && segment.lastTransform && segment.chainLength > 0)
            Bend(segment, dt);
    }
    for (std::size_t i = 0; i < nonAffectedJoints.size(); ++i) {
        engine::Transform* joint = nonAffectedJoints[i].joint.Get();
        if (!joint || joint->ChildCount() == 0)
            continue;
        const Vector3 bent = OffsetToChild(joint);
        // An effect of 0 restores the direction from before the bends, 1 leaves the bent one.
        const Vector3 wanted = SphericalLerp(m_jointOffsets[i], bent, nonAffectedJoints[i].effect);
        joint->SetRotation(Quaternion::FromTo(bent, wanted) * joint->Rotation());
    }
}

void HeadLookController::Bend(BendingSegment& segment, float dt) const
{
    auto forEachBone = [&](auto visit) {
        engine::Transform* bone = segment.lastTransform.Get();
        for (int i = segment.chainLength - 1; i >= 0 && bone; --i, bone = bone->Parent())
            visit(*bone, segment.origRotations[static_cast<std::size_t>(i)]);
    };
    // Without this reset, bones that no clip moves would add each frame's bend to the last one. It
    // comes before Aim, which reads the position of the last bone.
    if (overrideAnimation)
        forEachBone([](engine::Transform& bone, const Quaternion& original) { bone.SetLocalRotation(original); });
    // Each bone gets an equal share, and children inherit their parents' turns: 40 degrees over
    // two bones is 20 each, and the last bone ends up turned by 40.
    const Quaternion part =
        Slerp(Quaternion::Identity(), Aim(segment, dt), effect / static_cast<float>(segment.chainLength));
    forEachBone([&](engine::Transform& bone, const Quaternion&) { bone.SetRotation(part * bone.Rotation()); });
}

Quaternion HeadLookController::Aim(BendingSegment& segment, float dt) const
{
    const Vector3 &look = segment.referenceLookDir, &up = segment.referenceUpDir;
    const Quaternion parent = ParentRotation(*segment.firstTransform);
    const Vector3 goal = Inverse(parent) * (_target->Position() - segment.lastTransform->Position()).Normalized();
    // h is the turn around the up axis to the target's side; v is the rise or fall from that level
    // direction to the target itself.
    const float h = AngleAroundAxis(look, goal, up);
    const float v = AngleAroundAxis(FlattenedAlong(goal, up), goal, Cross(up, goal));
    if (std::isfinite(h + v)) {   // one frame of a target that is nowhere would stay in the angles for ever
        segment.angleH = Lerp(segment.angleH, BendFor(segment, h), dt * segment.responsiveness);
        segment.angleV = Lerp(segment.angleV, BendFor(segment, v), dt * segment.responsiveness);
    }

    Vector3 lookDir =
        Quaternion::AngleAxis(segment.angleH, up) * Quaternion::AngleAxis(segment.angleV, Cross(up, look)) * look;
    Vector3 upDir = up;
    Orthonormalize(lookDir, upDir);
    // The up direction follows more slowly, to soften roll. Easing leaves it no longer square to
    // lookDir, hence the second Orthonormalize.
    segment.dirUp = SphericalLerp(segment.dirUp, upDir, dt * 5);
    Orthonormalize(lookDir, segment.dirUp);
    // The world turn that takes the reference view to the new one. When both are equal it is the
    // identity and the chain keeps its animated pose.
    return parent * Quaternion::LookRotation(lookDir, segment.dirUp) *
           Inverse(parent * Quaternion::LookRotation(look, up));
}

}   // namespace entities
