/*
 * Shows a pooled effect at a foot's bind point and hides it when its time is over. An effect moves
 * from m_stPool to m_shown when a foot lands, and back in Update. All effects hang under one root
 * object, so destroying that root destroys them too.
 */
#include "entities/animation/foot_effects.h"

#include "engine/core/frame.h"

namespace entities {

void AnimationFootTouchGroundHandler::Describe(ClassRecord<AnimationFootTouchGroundHandler>& c)
{
    c.Field("fx", &AnimationFootTouchGroundHandler::fx);
    c.Field("duration", &AnimationFootTouchGroundHandler::duration);
    c.Field("bpList", &AnimationFootTouchGroundHandler::bpList);
    c.Method("OnFootTouchGround", &AnimationFootTouchGroundHandler::OnFootTouchGround);
    c.Method("SwitchEnable", &AnimationFootTouchGroundHandler::SwitchEnable);
    c.Method("Clear", &AnimationFootTouchGroundHandler::Clear);
}

void AnimationFootTouchGroundHandler::OnFootTouchGround(int footId)
{
    // Foot ids count from 0: with two bind points, 0 and 1 pass and 2 is ignored. TakeEffect
    // relies on this test of fx.
    if (!m_bEnable || !fx || footId < 0 || footId >= std::ssize(bpList) || !bpList[footId])
        return;
    const Vector3 position = bpList[footId]->Position();
    const Quaternion rotation = bpList[footId]->Transform().Rotation();
    GameObject& effect = TakeEffect();
    m_shown.push_back({&effect, Time::Now() + duration});
    // Placed before it is switched on, so a pooled effect doesn't show at its last place.
    effect.Transform().SetPositionAndRotation(position, rotation);
    effect.SetActive(true);
}

void AnimationFootTouchGroundHandler::Clear()
{
    Destroy(std::exchange(m_stFxRoot, nullptr).Get());
    m_stPool.clear();
    m_shown.clear();
}

void AnimationFootTouchGroundHandler::Update(float)
{
    const float now = Time::Now();
    // Looks once a second: with checks at 10 and 11, an effect due at 10.7 goes at 11.
    if (now - m_fLastUpdateTime < 1)
        return;
    m_fLastUpdateTime = now;
    for (std::size_t i = 0; i < m_shown.size();) {
        if (m_shown[i].endTime >= now) {
            ++i;
            continue;
        }
        const Handle<GameObject> effect = m_shown[i].object;
        // The next entry slides into slot i, so i stays.
        m_shown.erase(m_shown.begin() + static_cast<std::ptrdiff_t>(i));
        if (effect) {
            m_stPool.push_back(effect);
            effect->SetActive(false);
        }
    }
}

GameObject& AnimationFootTouchGroundHandler::FxRoot()
{
    if (!m_stFxRoot)
        m_stFxRoot = &GameObject::Create("AnimationFootTouchGroundHandler's Fx Root");
    return *m_stFxRoot;
}

GameObject& AnimationFootTouchGroundHandler::TakeEffect()
{
    // Pooled effects that were destroyed meanwhile are dropped here.
    while (!m_stPool.empty()) {
        GameObject* idle = m_stPool.back().Get();
        m_stPool.pop_back();
        if (idle)
            return *idle;
    }
    return Instantiate(*fx, &FxRoot());
}

}   // namespace entities
