/*
 * Moves objects with a crowd figure by looking up baked local positions and angles. Tick turns the
 * figure's animation and frame into indexes into lists that run through all animations, blends two
 * entries and writes the result to the transforms. If start indexes are missing it moves nothing;
 * if only bind points are missing, the objects that have data still move.
 */
#include "world/render/crowds/instancing_bindpoint_effect.h"

#include "engine/core/log.h"
#include "world/render/crowds/animation_instancing.h"

namespace world {

void InstancingBindpointEffectData::BindPointInfos::Describe(ClassRecord<BindPointInfos>& c)
{
    c.Value();
    c.Field("bindPointName", &BindPointInfos::bindPointName);
    c.Field("poses", &BindPointInfos::poses);
    c.Field("dirs", &BindPointInfos::dirs);
}

void InstancingBindpointEffectData::Describe(ClassRecord<InstancingBindpointEffectData>& c)
{
    c.Field("bpInfos", &InstancingBindpointEffectData::bpInfos);
    c.Field("animationStartIndex", &InstancingBindpointEffectData::animationStartIndex);
}

void InstancingBindpointEffect::Describe(ClassRecord<InstancingBindpointEffect>& c)
{
    c.Field("data", &InstancingBindpointEffect::data);
    c.Field("ai", &InstancingBindpointEffect::ai);
    c.Field("bindPointsTrans", &InstancingBindpointEffect::bindPointsTrans);
}

void InstancingBindpointEffect::Created()
{
    // A figure that is already set is kept.
    if (!ai)
        ai = Object().Get<AnimationInstancing>();
}

void InstancingBindpointEffect::Tick()
{
    if (!ai || !ai->GetCurrentAnimationInfo())
        return;
    // Each animation needs its start index, since the lookup below doesn't check the range.
    const bool isComplete = data && std::ssize(data->animationStartIndex) >= ai->GetAnimationCount();
    // The exchange comes last, so the flag is set only when there is something to report, and the
    // error is logged once per component.
    if ((!isComplete || data->bpInfos.size() < bindPointsTrans.size()) && !std::exchange(m_hasComplained, true))
        Log::Error(ToText(this) + ": its data lack animations or bind points");
    if (!isComplete)
        return;

    // With a start of 120, frame 7.6 gives 127; outside a fade the point is then blended 0.6 of
    // the way to 128.
    auto baked = [&](int animation, float frame) {
        return std::int64_t{data->animationStartIndex[animation]} + static_cast<int>(frame);
    };
    const std::int64_t current = baked(ai->m_aniIndex, ai->m_curFrame);
    // The index must be tested because a negative one can't be looked up.
    const bool isFading = ai->m_isInTransition && ai->m_preAniIndex >= 0;   // none after a stop
    const std::int64_t from = isFading ? baked(ai->m_preAniIndex, ai->m_preAniFrame) : current;
    // On a whole frame t is 0, so the entry after it has no weight.
    const std::int64_t to = isFading ? current : current + 1;
    const float t = Clamp01(isFading ? ai->m_transitionProgress : ai->m_curFrame - std::floor(ai->m_curFrame));

    auto at = [](const std::vector<Vector3>& list, std::int64_t i) {
        return i >= 0 && i < std::ssize(list) ? list[i] : Vector3();
    };
    for (std::size_t k = 0; k < std::min(bindPointsTrans.size(), data->bpInfos.size()); ++k) {
        engine::Transform* point = bindPointsTrans[k].Get();
        if (!point)
            continue;
        const InstancingBindpointEffectData::BindPointInfos& info = data->bpInfos[k];
        point->SetLocalPosition(Lerp(at(info.poses, from), at(info.poses, to), t));
        // Rotations are blended, not angles: halfway from 350 to 10 degrees the raw numbers would
        // give 180.
        point->SetLocalRotation(Lerp(Quaternion::Euler(at(info.dirs, from)), Quaternion::Euler(at(info.dirs, to)), t));
    }
}

}   // namespace world
