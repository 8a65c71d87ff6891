/*
 * Looks up blending times by animation name and offers two ways to try them out.
 * AdjustAnimationBlend draws buttons for the listed settings and plays through the ActionComponent
 * beside it. AnimationBlendComponentInEditor uses that component only as a source of clips:
 * SetAnimation puts two of them into a controller of its own and gives that to the Animator, after
 * which PlayAnimation starts a fade and UpdateAnimator advances it. Until SetAnimation has
 * succeeded once, those two do nothing.
 */
#include "entities/animation/animation_blend.h"

#include "engine/core/scene/game_object.h"
#include "engine/text/gui.h"

namespace entities {

void AnimationBlendData::Describe(ClassRecord<AnimationBlendData>& c)
{
    c.Value();
    c.Field("animName", &AnimationBlendData::animName);
    c.Field("blendValue", &AnimationBlendData::blendValue);
}

void AnimationBlendSetting::Describe(ClassRecord<AnimationBlendSetting>& c)
{
    c.Field("DEFAULT_BLEND_VALUE", &AnimationBlendSetting::DEFAULT_BLEND_VALUE);
    c.Field("setting", &AnimationBlendSetting::setting);
    c.Method("GetBlendValueByName", &AnimationBlendSetting::GetBlendValueByName);
}

float AnimationBlendSetting::GetBlendValueByName(std::string_view animName) const
{
    // The name must match exactly, case included; of duplicates the first counts.
    auto found = std::ranges::find(setting, animName, &AnimationBlendData::animName);
    return found == setting.end() ? DEFAULT_BLEND_VALUE : found->blendValue;
}

void AdjustAnimationBlend::Start()
{
    ac = Object().Get<ActionComponent>();
    abs = Object().Get<AnimationBlendSetting>();
}

void AdjustAnimationBlend::DrawGui()
{
    // The buttons stack downwards without gaps: the third entry's starts at y = 120.
    Rect button{0, 0, 300, 60};
    // By index: a play may call a script.
    for (std::size_t i = 0; abs && i < abs->setting.size(); ++i, button.y += button.height) {
        const AnimationBlendData& data = abs->setting[i];
        if (Gui::Button(button, data.animName) && ac)
            ac->PlayAnimationWithBlend("@" + data.animName, data.blendValue, 0);
    }
}

void AnimationBlendComponentInEditor::Describe(ClassRecord<AnimationBlendComponentInEditor>& c)
{
    c.Field("rtAnimControllerName", &AnimationBlendComponentInEditor::rtAnimControllerName);
    c.Method("SetAnimation", &AnimationBlendComponentInEditor::SetAnimation);
    c.Method("PlayAnimation", &AnimationBlendComponentInEditor::PlayAnimation);
    c.Method("UpdateAnimator", &AnimationBlendComponentInEditor::UpdateAnimator);
}

bool AnimationBlendComponentInEditor::SetAnimation(std::string_view actionIn, std::string_view actionOut)
{
    m_stActCom = Object().Get<ActionComponent>();
    if (!m_stActCom) {
        Log::Error("你尝试给一个不存在ActionComponent的组件添加动画混合");
        return false;
    }
    // Cleared first, so that a clip from an earlier call can't pass the check below.
    m_stBlendInAnimation = m_stBlendOutAnimation = nullptr;
    for (const AnimationEntry& entry : m_stActCom->animations) {
        if (entry->Action == actionIn)
            m_stBlendInAnimation = entry->clip;
        if (entry->Action == actionOut)
            m_stBlendOutAnimation = entry->clip;
    }
    if (!m_stBlendInAnimation || !m_stBlendOutAnimation) {
        Log::Error("你传入的动画信息有误，找不到对应的动画片段！");
        return false;
    }
    auto both = Make<AnimatorOverrideController>();
    both->controller = InstantiateController(rtAnimControllerName);
    // The clips take the places of two placeholder states, and PlayAnimation fades between these
    // same two.
    both->clips = {{Default, m_stBlendInAnimation}, {State1, m_stBlendOutAnimation}};
    m_stAnimator = &Object().GetOrAdd<Animator>();
    m_stAnimator->SetController(both);
    return true;
}

void AnimationBlendComponentInEditor::PlayAnimation(bool playFirst, float normalizedTime, float blendingTime)
{
    // A blending time of 0.001 or less becomes 0, a cut without a fade.
    if (m_stAnimator)
        m_stAnimator->CrossFade(playFirst ? Default : State1, blendingTime > 0.001f ? blendingTime : 0, 0,
                                normalizedTime);
}

void AnimationBlendComponentInEditor::UpdateAnimator(float deltaTime)
{
    if (m_stAnimator)
        m_stAnimator->Advance(deltaTime);
}

}   // namespace entities
