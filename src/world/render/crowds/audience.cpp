/*
 * Spectators fade to random animations at random intervals. Each registers with the manager in
 * Start, and the manager's Update then asks them all in turn whether their time has come. A flag
 * merely starts at a random frame, so that flags don't wave in step.
 */
#include "world/render/crowds/audience.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"
#include "engine/maths/random.h"

namespace world {

void SceneAudience::Describe(ClassRecord<SceneAudience>& c)
{
    c.Field("instancePrefab", &SceneAudience::instancePrefab);
    c.Field("playTime", &SceneAudience::playTime);
}

void SceneAudience::Start()
{
    m_ani = Object().Get<AnimationInstancing>();
    if (!m_ani)
        return Log::Error(ToText(this) + " needs an AnimationInstancing beside it");
    if (SceneAudienceMgr* manager = SceneAudienceMgr::Instance())
        manager->Add(*this);
    else
        Log::Error(ToText(this) + " needs a SceneAudienceMgr in the scene");
    RadomAction();
}

void SceneAudience::RadomAction()
{
    // IsReady also rules out an empty list, from which no index could be drawn.
    if (!(Time::Now() > playTime) || !m_ani || !m_ani->IsReady())
        return;
    // Counted from the time that was due: 10, noticed at 10.02, plus 4 gives 14.
    playTime += static_cast<float>(GlobalRandom().Int(3, 6));
    m_ani->CrossFade(GlobalRandom().Int(0, m_ani->GetAnimationCount()), 0.2f);
}

void SceneAudienceMgr::Update(float)
{
    // Drops destroyed spectators before the loop dereferences their handles.
    std::erase(m_audiences, nullptr);
    for (const Handle<SceneAudience>& audience : m_audiences)
        audience->RadomAction();
}

void SceneFlagAnimationStartRadomly::Start()
{
    auto* flag = Object().Get<AnimationInstancing>();
    if (const AnimationInfo* info = flag ? flag->GetCurrentAnimationInfo() : nullptr)
        flag->SetCurFrame(GlobalRandom().Fraction() * static_cast<float>(info->totalFrame));
}

}   // namespace world
