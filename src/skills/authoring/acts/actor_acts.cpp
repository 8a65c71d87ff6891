/*
 * Changes the actor's own model: materials, face, scale, afterimages, position and tint. The acts
 * built on UndoingAct share one course: Trigger makes the change and may set m_endTime, Update
 * calls Expire once when that time is reached, and Stop calls Undo. Undo thus runs again after an
 * expiry, and also at the head of some Triggers, so it must bear repetition. Scale acts also share
 * s_begun, through which several on one model agree on what it shows.
 */
#include "skills/authoring/acts/actor_acts.h"

#include "cutscenes/faces/player_face.h"
#include "effects/small/afterimages.h"
#include "skills/authoring/skill_helper.h"
#include "skills/authoring/usable_numbers.h"

namespace skills {

SkillActChangeMaterial::SkillActChangeMaterial(std::shared_ptr<Record> record, Actor player)
    : UndoingAct(std::move(record), std::move(player))
{
    // Without a model the list stays empty, and Trigger then changes nothing.
    if (m_player->IsGone())
        return;
    for (const ChangeMaterialData& wanted : Data->MaterialDatas) {
        Swap swap{SkillHelper::GetComponentInChildren<SkinnedMeshRenderer>(*m_player->Model(), wanted.Render),
                  SkillHelper::Load<Material>(wanted.Material), wanted.Material};
        if (swap.renderer && swap.material)
            m_materials.push_back(std::move(swap));
    }
}

void SkillActChangeMaterial::Trigger()
{
    // Gives back the materials of an earlier run before borrowing again.
    Undo();
    // On the timeline, not counted from now: triggered at 1.5 with a LifeTime of 2, it ends at
    // 3.5.
    m_endTime = m_localTime + Data->LifeTime;
    for (const Swap& swap : m_materials) {
        if (swap.renderer)
            m_loan.Wear(*swap.renderer, 0, swap.material);
    }
}

SkillActRecord SkillActChangeMaterial::GetActDataBase()
{
    // Built from the pairs still alive, so those dropped by the constructor, or whose renderer has
    // since gone, are not saved.
    auto record = std::make_shared<Record>();
    record->LifeTime = Data->LifeTime;
    for (const Swap& swap : m_materials) {
        if (swap.renderer)
            record->MaterialDatas.push_back({swap.renderer->Object().Name(), swap.materialName});
    }
    return record->MaterialDatas.empty() ? nullptr : Saved(record);
}

// Sets no end time, so the face stays until Stop.
void SkillActChangeFace::Trigger()
{
    if (!m_player->IsGone())
        cutscenes::PlayerFace::MakeFace(m_player->Model(), Data->FaceConfig);
}

void SkillActChangeFace::Undo()
{
    if (!m_player->IsGone())
        cutscenes::PlayerFace::MakeFaceNormal(m_player->Model());
}

void SkillActScale::Trigger()
{
    // Takes this act out of s_begun first; otherwise the search below could find the act itself,
    // and it would be listed twice.
    Undo();
    if (m_player->IsGone())
        return;
    // The model may already be scaled by another act, so its present scale can't be taken as the
    // original. If A has brought a model from 1 to 2 and B begins, B copies the 1 from A.
    const auto other = std::ranges::find_if(
        s_begun, [&](const SkillActScale* act) { return act->m_player->Model() == m_player->Model(); });
    m_oriScale = other == s_begun.end() ? m_player->Model()->Transform().LocalScale() : (*other)->m_oriScale;
    m_endTime = m_localTime + Data->ChangeTime + Data->LifeTime;
    // The end time and the place in the list must both be set before PresentScale, which counts
    // only listed acts with an end time.
    s_begun.push_back(this);
    ScaleTo(PresentScale(), Data->ChangeTime);
}

// Update has cleared m_endTime by now, so PresentScale passes over this act. It stays in s_begun
// until Undo, so that acts beginning during the way back still find the original scale.
void SkillActScale::Expire()
{
    if (!m_player->IsGone())
        ScaleTo(PresentScale(), Data->RevertTime);
}

// Searches from the newest. With A at 2 and then B at 3 the model shows 3, after B expires 2, and
// after both m_oriScale. The record's scale is absolute: 2 on a model of 1.2 gives 2, not 2.4.
Vector3 SkillActScale::PresentScale() const
{
    const auto shown = std::find_if(s_begun.rbegin(), s_begun.rend(), [&](const SkillActScale* act) {
        return act->m_endTime && act->m_player->Model() == m_player->Model();
    });
    return shown == s_begun.rend() ? m_oriScale : UsableOr(Vector3::One() * (*shown)->Data->Scale, m_oriScale);
}

void SkillActScale::ScaleTo(const Vector3& scale, float seconds)
{
    GameObject& model = *m_player->Model();
    m_scale = &UITweener::Begin<TweenScale>(model, seconds);
    // Starts from what is visible now, so taking over in mid-change makes no jump.
    m_scale->from = model.Transform().LocalScale();
    m_scale->to = scale;
}

void SkillActScale::Undo()
{
    // The tween has to stop first, or it would go on writing over the scale set below.
    if (TweenScale* tween = std::exchange(m_scale, nullptr).Get())
        tween->SetEnabled(false);
    // Nothing erased means this act hasn't begun or is already undone, and the model's scale is
    // left alone.
    if (std::erase(s_begun, this) > 0 && !m_player->IsGone())
        m_player->Model()->Transform().SetLocalScale(PresentScale());
}

void SkillActShadow::Trigger()
{
    m_canYing = m_player->Model() ? m_player->Model()->Get<effects::CanYing>() : nullptr;
    if (!m_canYing)
        return;
    m_canYing->fadeSpeed = Data->FadeSpeed;
    m_canYing->interval = Data->Interval;
    m_canYing->lifeCycle = Data->LifeCycle;
    m_canYing->SetEnabled(true);
    m_endTime = m_localTime + Data->LifeTime;
}

void SkillActShadow::Undo()
{
    if (effects::CanYing* afterimages = std::exchange(m_canYing, nullptr).Get())
        afterimages->SetEnabled(false);
}

void SkillActMove::Trigger()
{
    m_startTime = m_localTime;
    // Start and direction are taken once, so turning the actor later doesn't bend the way.
    m_startPos = m_player->GetPos();
    m_endPos = m_startPos + m_player->GetForward() * Data->Distance;
}

void SkillActMove::Update(float time)
{
    SkillActComponent::Update(time);
    if (!m_trigger || time < m_startTime)
        return;
    // The share of the way done: 0.5 seconds into a LifeTime of 2 is 0.25. A LifeTime of 0 would
    // divide by zero, hence the jump to the end.
    const float progress = Data->LifeTime == 0 ? 1 : (time - m_startTime) / Data->LifeTime;
    m_player->SetPosition(Lerp(m_startPos, m_endPos, progress));
}

void SkillActMove::Stop()
{
    SkillActComponent::Stop();
    m_player->Reset();
}

const SkillActShaderColorData* SkillActShaderEffect::ShaderColor(int colorId)
{
    constexpr Color white = Color::White(), black = Color::Black();
    // Red, gold, purple, green, white and blue: on the edge, then all over.
    static constexpr SkillActShaderColorData presets[] = {
        {"红（边缘）", 1, white, 1.5f, ToColor({255, 0, 0, 255})},
        {"金（边缘）", 1, white, 1.5f, ToColor({255, 160, 0, 255})},
        {"紫（边缘）", 1, white, 1.5f, ToColor({104, 0, 255, 255})},
        {"绿（边缘）", 1, white, 1.5f, ToColor({0, 158, 14, 255})},
        {"白（边缘）", 1, white, 2, white},
        {"蓝（边缘）", 1, white, 1.5f, ToColor({0, 139, 255, 255})},
        {"红", 2, ToColor({255, 69, 69, 255}), 2, black},
        {"金", 2, ToColor({255, 235, 47, 255}), 2, black},
        {"紫", 2, ToColor({80, 47, 255, 255}), 2, black},
        {"绿", 2, ToColor({69, 255, 71, 255}), 2, black},
        {"白", 2, white, 2, black},
        {"蓝", 2, ToColor({0, 139, 255, 255}), 2, black},
    };
    // Numbers count from 1: 7 gives presets[6], while 0 and 13 give null.
    return colorId >= 1 && colorId <= std::ssize(presets) ? &presets[colorId - 1] : nullptr;
}

void SkillActShaderEffect::Trigger()
{
    const SkillActShaderColorData own{"", Data->Hit, Data->MainColor, Data->FresnelPower, Data->FresnelColor};
    const SkillActShaderColorData* preset = ShaderColor(Data->ColorId);
    const SkillActShaderColorData& colors = preset ? *preset : own;
    m_player->PlayShaderEffect(colors.Hit, colors.MainColor, colors.FresnelPower, colors.FresnelColor, Data->LifeTime,
                               Data->TweenDuration);
}

}   // namespace skills
