/*
 * Four components that do their work in Update, to try things in a running scene: one keeps a
 * copied effect at a sphere, one makes and animates a copy on a key press, one writes the answers
 * of ground queries into its fields, and one counts down to an animation. They share no state;
 * what lasts between frames is in each one's own members.
 */
#include "devtools/trials/character_trials.h"

#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/core/log.h"
#include "engine/input/input.h"
#include "engine/physics/colliders.h"
#include "entities/animation/action_component.h"
#include "entities/movement/recast_move.h"
#include "foundation/movement/ec_utility.h"
#include "foundation/movement/placing.h"

namespace devtools {

void ColliderTest::Describe(ClassRecord<ColliderTest>& c)
{
    c.Field("target", &ColliderTest::target);
    c.Field("fx", &ColliderTest::fx);
    c.Property("fx_ins", &ColliderTest::fx_ins);
}

void ColliderTest::Update(float)
{
    // Remembering the last fx gives one copy for each change, not one for each frame.
    if (fx.Get() != m_lastFx.Get()) {
        m_lastFx = fx.Get();
        // A copy that has such a component itself would make the next one, without end.
        fx_ins = fx && !fx->GetInChildren<ColliderTest>(true) ? &Instantiate(*fx) : nullptr;
    }
    const SphereCollider* sphere = target && fx && fx_ins ? target->Get<SphereCollider>() : nullptr;
    if (!sphere)
        return;
    const Vector3 center = sphere->WorldCenter();
    fx_ins->SetPosition(center + foundation::Horizontal(Transform().Position() - center) * sphere->Radius());
}

void TestFireAnimator::Describe(ClassRecord<TestFireAnimator>& c)
{
    c.Field("go", &TestFireAnimator::go);
    c.Property("m_fire", &TestFireAnimator::m_fire);
}

void TestFireAnimator::Update(float)
{
    if (!Input::WentDown(Key::L))
        return;
    // This press only makes the copy; animating it takes another one. Once the copy has been
    // destroyed, a press makes a new one.
    if (!m_fire) {
        if (go)
            m_fire = &Instantiate(*go, Transform().Position(), go->Transform().Rotation());
        return;
    }
    for (Animation* animation : m_fire->GetAllInChildren<Animation>())
        animation->Play("");
    if (Animator* animator = m_fire->Get<Animator>())
        animator->Play("Player_001_lieqiang_skill_03", 0, 0);
}

void TestShowXBC::Describe(ClassRecord<TestShowXBC>& c)
{
    c.Field("thisPointHeight", &TestShowXBC::thisPointHeight);
    c.Field("pointIsVoild", &TestShowXBC::pointIsVoild);
}

void TestShowXBC::Update(float)
{
    const Vector3 position = Transform().Position();
    thisPointHeight = foundation::ECUtility::GetNavMeshHeightInQ7(position, false);
    pointIsVoild = entities::RecastMove::is_valid_point(position);
}

void RuntimeTest::Update(float dt)
{
    timeRest -= dt;
    // Tested first, so the branch below doesn't see a negative rest.
    if (timeRest <= 0.01f) {
        if (auto* actions = Object().Get<entities::ActionComponent>())
            actions->PlayAnimationByIndex(0, 0, 0, {}, 0, false);
    } else if (timeRest - std::trunc(timeRest) <= 0.1f) {
        // Logs while the fraction is at most 0.1: 3.05 does, 3.5 doesn't. At 60 frames a second
        // that is about six messages for each second.
        Log::Message("haha !!!! " + ToText(timeRest));
    }
}

}   // namespace devtools
