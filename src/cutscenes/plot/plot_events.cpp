/*
 * Carries out the events of a beat on its character: actions of the body, and tiles or presets of
 * the face. SetPlayer comes first, as it has Initialize look up the character's components;
 * ReadData then copies a stored record in, and SaveData makes a new one. During playback Trigger
 * and End bracket an event, and UpdateTime keeps it in step with the time.
 */
#include "cutscenes/plot/plot_events.h"

#include "cutscenes/plot/plot_mgr.h"

#include <numeric>

namespace cutscenes {

void PlotEvent::Describe(ClassRecord<PlotEvent>& c)
{
    c.Field("startTime", &PlotEvent::startTime);
    c.Method("SetPlayer", &PlotEvent::SetPlayer);
    c.Method("ReadData", &PlotEvent::ReadData);
    c.Method("SaveData", &PlotEvent::SaveData);
    c.Method("Initialize", &PlotEvent::Initialize);
    c.Method("Trigger", &PlotEvent::Trigger);
    c.Method("End", &PlotEvent::End);
    c.Method("UpdateTime", &PlotEvent::UpdateTime);
    c.Method("ReverseTrigger", &PlotEvent::ReverseTrigger);
    c.Method("ReverseEnd", &PlotEvent::ReverseEnd);
}

void PlotEvent::SetPlayer(GameObject* player)
{
    if (!player)
        return Log::Error("when PlotEvent.SetPlayer, player is null");
    // Set before Initialize, whose overrides read it.
    m_player = player;
    Initialize();
}

void PlotAction::Describe(ClassRecord<PlotAction>& c)
{
    c.Parent<PlotEvent>();
    c.Field("duration", &PlotAction::duration);
}

void PlotAction::ReadData(const PlotEventData& record)
{
    PlotEvent::ReadData(record);
    // The cast is to the common base, so a mouth record read into an eyes event still gives its
    // duration. A PlotAnimEventData has none, and the present value stays.
    if (const auto* action = dynamic_cast<const PlotActionData*>(&record))
        duration = action->duration;
}

void PlotAnimEvent::Describe(ClassRecord<PlotAnimEvent>& c)
{
    c.Parent<PlotEvent>();
    // Scripts set the list through SetAnimList, so the lengths are measured anew.
    c.Property("AnimList", &PlotAnimEvent::AnimList, &PlotAnimEvent::SetAnimList);
    c.Method("GetLengthSum", &PlotAnimEvent::GetLengthSum);
}

// Keeps m_ainmLength parallel to m_animList. Without an ActionComponent the lengths stay empty:
// UpdateTime then shows nothing, but SaveData still writes the names.
void PlotAnimEvent::SetAnimList(std::vector<std::string> actions)
{
    m_animList = std::move(actions);
    m_ainmLength.clear();
    for (std::size_t i = 0; ac && i < m_animList.size(); ++i)
        m_ainmLength.push_back(ac->GetAnimationTimeLength(m_animList[i]));
}

float PlotAnimEvent::GetLengthSum() const
{
    return std::accumulate(m_ainmLength.begin(), m_ainmLength.end(), 0.0f);
}

void PlotAnimEvent::ReadData(const PlotEventData& record)
{
    PlotEvent::ReadData(record);
    if (const auto* own = dynamic_cast<const PlotAnimEventData*>(&record))
        SetAnimList(own->animations);
}

std::shared_ptr<PlotEventData> PlotAnimEvent::SaveData() const
{
    // Built directly, as NewRecord belongs to PlotAction and also writes a duration.
    auto record = std::make_shared<PlotAnimEventData>();
    record->startTime = startTime;
    record->animations = m_animList;
    return record;
}

void PlotAnimEvent::Initialize()
{
    ac = m_player ? m_player->Get<entities::ActionComponent>() : nullptr;
    abs = m_player ? m_player->Get<entities::AnimationBlendSetting>() : nullptr;
    // The lengths were those of the former character. Since this drops the names too, ReadData has
    // to follow SetPlayer, not precede it.
    SetAnimList({});
}

void PlotAnimEvent::Trigger()
{
    // Forgets the last action, so that the next UpdateTime starts its action even if it has the
    // same name.
    m_curPlayAnim.clear();
    if (ac && ac->m_motiqanControl)
        ac->StopAnimation();
}

// Finds the action that covers the time. With lengths 2 and 3, time 2.5 is past the first; start
// becomes 2, and the second is shown at 0.5 / 3, about 0.17. Time 2 already belongs to the second,
// and from 5 on nothing new is shown. A length of 0 never matches, so it is never divided by.
void PlotAnimEvent::UpdateTime(float time)
{
    float start = 0;
    for (std::size_t i = 0; ac && i < m_ainmLength.size(); start += m_ainmLength[i++]) {
        if (time < start + m_ainmLength[i])
            return Show(m_animList[i], (time - start) / m_ainmLength[i]);
    }
}

// Needs ac, which UpdateTime has checked. The test for an empty name matters, because substr(1)
// throws on an empty view.
void PlotAnimEvent::Show(const std::string& action, float normalizedTime)
{
    // Blend settings name an action without its "@".
    const float blend = abs && !action.empty() ? abs->GetBlendValueByName(std::string_view(action).substr(1)) : 0;
    if (PlotMgr::m_isRuning) {
        // UpdateTime comes here repeatedly; comparing names keeps it from starting the running
        // action again. The normalized time lets playback enter in the middle of an action.
        if (action != m_curPlayAnim)
            ac->PlayAnimationWithBlend(m_curPlayAnim = action, blend, normalizedTime);
        return;
    }
    const entities::AnimationEntry entry = ac->GetAnimationData(ac->GetAnimationNameByActionName(action));
    if (entities::MotiqanControl* driver = ac->m_motiqanControl.Get(); driver && entry) {
        driver->PlayInEditor(entry, 0, normalizedTime);   // a blend that stands still would show the pose before
        // Speed 0 holds the pose until the next scrub.
        driver->SetSpeed(0);
    }
}

void PlotPlayerMeterialAction::Describe(ClassRecord<PlotPlayerMeterialAction>& c)
{
    c.Parent<PlotAction>();
    c.Field("para", &PlotPlayerMeterialAction::para);
}

void PlotFaceAction::Describe(ClassRecord<PlotFaceAction>& c)
{
    c.Parent<PlotAction>();
    c.Field("eyesPara", &PlotFaceAction::eyesPara);
    c.Field("mouthPara", &PlotFaceAction::mouthPara);
}

void PlotFaceAction::ReadData(const PlotEventData& record)
{
    PlotAction::ReadData(record);
    // A record of another kind leaves both tiles as they are.
    if (const auto* own = dynamic_cast<const PlotFaceActionData*>(&record)) {
        eyesPara = own->eyesPara;
        mouthPara = own->mouthPara;
    }
}

std::shared_ptr<PlotEventData> PlotFaceAction::SaveData() const
{
    auto record = NewRecord<PlotFaceActionData>();
    record->eyesPara = eyesPara;
    record->mouthPara = mouthPara;
    return record;
}

// Looks up both animations once per player; without a player both handles are empty.
void PlotFaceAction::Initialize()
{
    m_eyes = m_player ? PlayerFace::AnimationOf<PlayerWink>(*m_player) : nullptr;
    m_mouth = m_player ? PlayerFace::AnimationOf<PlayerSpeak>(*m_player) : nullptr;
}

void PlotFaceAction::Trigger()
{
    // The tiles are whole numbers here, while Hold takes a float. UpdateTime repeats this call for
    // as long as the event lasts.
    PlayerFace::Hold(m_eyes.Get(), static_cast<float>(eyesPara));
    PlayerFace::Hold(m_mouth.Get(), static_cast<float>(mouthPara));
}

// Also runs when time moves back before the start, through ReverseTrigger.
void PlotFaceAction::End()
{
    PlayerFace::Release(m_eyes.Get());
    PlayerFace::Release(m_mouth.Get());
}

void PlotFaceLibAction::Describe(ClassRecord<PlotFaceLibAction>& c)
{
    c.Parent<PlotAction>();
    c.Field("faceConfig", &PlotFaceLibAction::faceConfig);
}

void PlotFaceLibAction::ReadData(const PlotEventData& record)
{
    PlotAction::ReadData(record);
    if (const auto* own = dynamic_cast<const PlotFaceLibActionData*>(&record))
        faceConfig = own->faceConfig;
}

std::shared_ptr<PlotEventData> PlotFaceLibAction::SaveData() const
{
    // NewRecord fills in both times, and the record's constructor its type.
    auto record = NewRecord<PlotFaceLibActionData>();
    record->faceConfig = faceConfig;
    return record;
}

}   // namespace cutscenes
