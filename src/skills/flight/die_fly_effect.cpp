/*
 * Moves an object horizontally to a point on the terrain at a steadily falling speed while a clip
 * plays. Play works out the braking from the distance, Update spends the speed frame by frame, and
 * Stop clears target and speed. The current speed is also the on switch, so a Play that returns
 * early leaves an earlier slide running.
 */
#include "skills/flight/die_fly_effect.h"

#include "engine/animation/animation.h"
#include "entities/movement/motion.h"

namespace skills {

void DieFlyEffect::Describe(ClassRecord<DieFlyEffect>& c)
{
    c.Field("MoveSpeed", &DieFlyEffect::MoveSpeed);
    c.Field("Velocity", &DieFlyEffect::Velocity);
    c.Field("MaxDistance", &DieFlyEffect::MaxDistance);
    c.Field("MaxHeight", &DieFlyEffect::MaxHeight);
    c.Method("Play", &DieFlyEffect::Play);
    c.Method("SetEffectData", &DieFlyEffect::SetEffectData);
    c.Method("Stop", &DieFlyEffect::Stop);
}

void DieFlyEffect::Play(const Vector3& destPos, std::string_view flyAni)
{
    Animation* animation = Object().GetInChildren<Animation>();
    const auto fall = animation ? animation->State(flyAni) : nullptr;
    if (!fall || !IsFinite(destPos))
        return;
    fall->layer = 1;
    animation->Play(flyAni, PlayMode::StopAll);

    mTargetPos = entities::OnTerrain(destPos) + Vector3::Up() * 0.1f;
    mTempSpeed = MoveSpeed;
    MaxDistance = foundation::ECUtility::DistH(Object().Position(), destPos).Length();
    // From v * v = 2 * a * d: 10 units a second over 4 units gives -100 / 8 = -12.5, a stop after
    // 0.8 seconds.
    Velocity = -foundation::FloatExtension::Div(MoveSpeed * MoveSpeed, 2 * MaxDistance);
}

void DieFlyEffect::SetEffectData(float moveSpeed, float maxDistance, float maxHeight)
{
    MoveSpeed = moveSpeed;
    MaxDistance = maxDistance;
    MaxHeight = maxHeight;
}

void DieFlyEffect::Stop()
{
    mTargetPos = {};
    mTempSpeed = 0;
}

void DieFlyEffect::Update(float dt)
{
    if (!(mTempSpeed > 0))
        return;
    const Vector3 position = Object().Position();
    const Vector3 way = foundation::ECUtility::DistH(position, mTargetPos);
    const float distance = way.Length();
    // Returns before the speed is lowered, so it stays above 0 and later frames keep holding the
    // object here.
    if (distance < 0.05f)
        return foundation::Place(Transform(), mTargetPos);
    foundation::Place(Transform(), position + way / distance * std::min(distance, mTempSpeed * dt));
    mTempSpeed += Velocity * dt;
}

}   // namespace skills
