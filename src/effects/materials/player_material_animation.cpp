/*
 * Steps a material number through cells over time, driven by Update. StepSequence walks the cells
 * while m_leftAnimationTimes is above 0, and StepSchedule sets that count anew when a schedule
 * entry has run out. Special frames and `duration` are measured from m_startTime instead, which
 * Enabled and Play set. Init has to find a material first, or Update returns at once.
 */
#include "effects/materials/player_material_animation.h"

#include "engine/core/frame.h"

namespace effects {

void PlayerMaterialAnimation::Describe(ClassRecord<PlayerMaterialAnimation>& c)
{
    using Self = PlayerMaterialAnimation;
    c.Field("m_animationIndex", &Self::m_animationIndex);
    c.Field("m_animationDuration", &Self::m_animationDuration);
    c.Field("m_animationTimes", &Self::m_animationTimes);
    c.Field("m_animationRate", &Self::m_animationRate);
    c.Field("m_renderer", &Self::m_renderer);
    c.Field("duration", &Self::duration);
    c.Static("AddMatAnimation", &Self::AddMatAnimation);
    c.Static("FindRender", &Self::FindRender);
    c.Method("GetRenderKeyword", &Self::GetRenderKeyword);
    c.Method("InitData", &Self::InitData);
    c.Method("GetDefaultMatIndex", &Self::GetDefaultMatIndex);
    c.Method("UseDefaultData", &Self::UseDefaultData);
    c.Method("Init", &Self::Init);
    c.Method("Stop", &Self::Stop);
    c.Method("Play", &Self::Play);
    c.Method("AddSpecialIndex", &Self::AddSpecialIndex);
    c.Method("ClearSpecialIndex", &Self::ClearSpecialIndex);
    c.Method("SetMatIndex", [](Self& self, float index, std::optional<bool> force) {
        force ? self.SetMatIndex(index, *force) : self.SetMatIndex(index);
    });
}

PlayerMaterialAnimation* PlayerMaterialAnimation::AddMatAnimation(GameObject& go, std::string_view type)
{
    const ClassInfo* info = Registry::Instance().Find(type);
    const ClassInfo& base = ClassOf<PlayerMaterialAnimation>();
    if (!info || !info->IsA(base))
        return nullptr;
    auto* animation = static_cast<PlayerMaterialAnimation*>(go.Get(*info));
    if (!animation) {
        if (info == &base)
            return nullptr;
        animation = static_cast<PlayerMaterialAnimation*>(&go.Add(*info));
        if (!FindRender(go, animation->GetRenderKeyword())) {
            DestroyNow(animation);   // or a second call in this frame would find it
            return nullptr;
        }
    }
    animation->Init();
    return animation;
}

Renderer* PlayerMaterialAnimation::FindRender(GameObject& go, std::string_view searchStr)
{
    for (Renderer* renderer : go.GetAllInChildren<Renderer>(true)) {
        if (renderer->Object().Name().find(searchStr) != std::string::npos)
            return renderer;
    }
    return nullptr;
}

void PlayerMaterialAnimation::Init()
{
    m_renderer = FindRender(Object(), GetRenderKeyword());
    m_rendererMat = m_renderer ? m_renderer->OwnMaterial() : nullptr;
    m_timePassed = m_timePassed4AnimationTimes = 0;
    m_index = m_index4AnimationTimes = 0;
    m_leftAnimationTimes = 0;
    // Lists that are already filled stay, so a repeated Init rewinds without replacing a sequence
    // set from outside.
    if (m_animationIndex.empty())
        InitData();
}

void PlayerMaterialAnimation::Enabled()
{
    m_normalLoopValid = true;
    m_startTime = Time::Now();
}

// Keeps m_index and both clocks, so the sequence goes on where it stood; Init is what rewinds.
// Special frames still listed count from the new start and can show again.
void PlayerMaterialAnimation::Play()
{
    m_normalLoopValid = true;
    m_stopUpdate = false;
    duration = -1;
    m_startTime = Time::Now();
}

void PlayerMaterialAnimation::Stop()
{
    m_normalLoopValid = false;
    ClearSpecialIndex();
}

void PlayerMaterialAnimation::SetMatIndex(float index)
{
    static const ShaderName tile = MAT_PROPERTY_NAME;
    if (m_rendererMat)
        m_rendererMat->SetFloat(tile, index);
}

void PlayerMaterialAnimation::SetMatIndex(float index, bool force)
{
    m_stopUpdate = force;
    SetMatIndex(index);
}

void PlayerMaterialAnimation::AddSpecialIndex(float index, float startTime, float seconds)
{
    // A start of 2 and 0.5 seconds show while more than 2 and less than 2.5 seconds have elapsed.
    // The entry stays listed after that, until ClearSpecialIndex.
    m_specialAnimations.push_back({index, startTime, startTime + seconds});
}

void PlayerMaterialAnimation::ClearSpecialIndex()
{
    m_specialAnimations.clear();
    SetMatIndex(DEFAULT_PROPERTY_INDEX, false);
}

void PlayerMaterialAnimation::Update(float dt)
{
    if (m_animationIndex.size() != m_animationDuration.size() || !m_rendererMat || m_stopUpdate)
        return;
    const float elapsed = Time::Now() - m_startTime;
    const bool isSpecial = ShowSpecialFrame(elapsed);
    // Ends the loop until Play or the next enabling, but not the special frames, which were looked
    // up before this.
    if (duration >= 0 && elapsed > duration) {
        m_normalLoopValid = false;
        if (!isSpecial)
            SetMatIndex(DEFAULT_PROPERTY_INDEX);
    }
    // The steps need both lists filled: StepSequence reads a cell at index 0, and StepSchedule
    // takes a remainder by the schedule's length.
    if (isSpecial || !m_normalLoopValid || m_animationIndex.empty() || m_animationTimes.empty())
        return;
    StepSequence(dt);
    StepSchedule(dt);
}

bool PlayerMaterialAnimation::ShowSpecialFrame(float elapsed)
{
    if (m_specialAnimations.empty())
        return false;
    const auto shown = std::ranges::find_if(
        m_specialAnimations, [&](const SpecialAnimation& s) { return s.startTime < elapsed && elapsed < s.endTime; });
    const bool isShown = shown != m_specialAnimations.end();
    // Between special frames this writes the default cell. A running sequence overwrites it later
    // in the same Update; a pausing one leaves it.
    SetMatIndex(isShown ? shown->index : DEFAULT_PROPERTY_INDEX);
    return isShown;
}

void PlayerMaterialAnimation::StepSequence(float dt)
{
    if (m_leftAnimationTimes <= 0)
        return;
    m_timePassed += dt;
    // The wrap comes one Update after the last cell's time is up. Even when it uses up the last
    // run, the first cell is written once more below.
    if (m_index >= m_animationIndex.size()) {
        m_index = 0;
        --m_leftAnimationTimes;
    }
    SetMatIndex(m_animationIndex[m_index]);
    if (m_timePassed >= m_animationDuration[m_index]) {
        m_timePassed = 0;
        ++m_index;
    }
}

void PlayerMaterialAnimation::StepSchedule(float dt)
{
    m_timePassed4AnimationTimes += dt;
    std::size_t& entry = m_index4AnimationTimes;
    if (entry >= m_animationTimes.size())
        entry = 0;
    // The magnitude counts, since negative entries are pauses. With a rate of 1 and a schedule of
    // 2, -3, two seconds pass at first with no runs left, then three of pause, and then two runs
    // are granted, with two seconds to play them.
    if (m_timePassed4AnimationTimes < m_animationRate * std::abs(static_cast<float>(m_animationTimes[entry])))
        return;
    m_timePassed4AnimationTimes = 0;
    entry = (entry + 1) % m_animationTimes.size();
    // Assigned, not added: runs that the last entry didn't finish are dropped.
    m_leftAnimationTimes = m_animationTimes[entry];
}

}   // namespace effects
