/*
 * Runs a beat along a timeline and converts it between its stored record and live events. Playing
 * and scrubbing both end in UpdateByTime, which hands the old and new time to EventItemUpdate for
 * each event, and that picks the call the event gets. The player and the views must be set before
 * events are made, because MakeEvent refuses kinds whose part of the stage is missing. The idle
 * action is an event of its own outside `events`, placed after the authored animation. The playing
 * flag is static, so it is common to all instances.
 */
#include "cutscenes/plot/plot_mgr.h"

#include "cutscenes/plot/plot_stage_actions.h"
#include "engine/core/classes/enumeration.h"
#include "engine/text/gui.h"

namespace cutscenes {

void PlotMgr::Describe(ClassRecord<PlotMgr>& c)
{
    c.Field("id", &PlotMgr::id);
    c.Field("stayTime", &PlotMgr::stayTime);
    c.Field("speakDuration", &PlotMgr::speakDuration);
    c.Field("content", &PlotMgr::content);
    c.Field("contentId", &PlotMgr::contentId);
    c.Field("insertName", &PlotMgr::insertName);
    c.Field("soundRes", &PlotMgr::soundRes);
    c.Field("imageRes", &PlotMgr::imageRes);
    c.Field("imageFullscreen", &PlotMgr::imageFullscreen);
    c.Field("imagePos", &PlotMgr::imagePos);
    c.Field("extraUiRes", &PlotMgr::extraUiRes);
    c.Field("monsterId", &PlotMgr::monsterId);
    c.Field("location", &PlotMgr::location);
    c.Field("scale", &PlotMgr::scale);
    c.Field("introduce", &PlotMgr::introduce);
    c.Field("introduceName", &PlotMgr::introduceName);
    c.Field("introduceUnion", &PlotMgr::introduceUnion);
    c.Field("introduceProf", &PlotMgr::introduceProf);
    c.Field("introducePos", &PlotMgr::introducePos);
    c.Field("characterType", &PlotMgr::characterType);
    c.Field("clearType", &PlotMgr::clearType);
    c.Field("clearIds", &PlotMgr::clearIds);
    c.Property("defaultAnim", &PlotMgr::DefaultAnim, &PlotMgr::SetDefaultAnim);
    c.Property("events", &PlotMgr::events);
    c.Property("runningTime", &PlotMgr::runningTime);
    c.StaticProperty("m_isRuning", [] { return m_isRuning; });
    c.Method("ReadPlotData", &PlotMgr::ReadPlotData);
    c.Method("SavePlotData", &PlotMgr::SavePlotData);
    c.Method("Destroy", &PlotMgr::Destroy);
    c.Method("SetExtraUiParent", &PlotMgr::SetExtraUiParent);
    c.Method("SetspeakOther", &PlotMgr::SetspeakOther);
    c.Method("SetUi", &PlotMgr::SetUi);
    c.Method("ShowDialog", &PlotMgr::ShowDialog);
    c.Method("SetPlayer", &PlotMgr::SetPlayer);
    c.Method("GetDefaultAnimEvent", &PlotMgr::GetDefaultAnimEvent);
    c.Method("AddEventItem", &PlotMgr::AddEventItem);
    c.Method("CreateEventItem", &PlotMgr::CreateEventItem);
    c.Method("HasAnimationEvent", &PlotMgr::HasAnimationEvent);
    c.Method("Reset", &PlotMgr::Reset);
    c.Method("Play", &PlotMgr::Play);
    c.Method("Stop", &PlotMgr::Stop);
    c.Method("SetRunningTime", &PlotMgr::SetRunningTime);
    c.Method("UpdateByTime", &PlotMgr::UpdateByTime);
    c.Method("EventItemUpdate", &PlotMgr::EventItemUpdate);
}

// These two members belong to the base PlotValues, so they can't stand in an initializer list
// here. ReadPlotData overwrites them with the record's values.
PlotMgr::PlotMgr()
{
    stayTime = 100;
    speakDuration = 5;
}

void PlotMgr::Update(float dt)
{
    // The step starts from runningTime, so playback goes on from wherever a scrub has left it.
    if (m_isRuning)
        UpdateByTime(runningTime + dt);
}

// The voice sits on an object of its own, created by Play without a parent, so it has to be
// destroyed separately from this component.
void PlotMgr::Destroyed()
{
    if (m_audioSource)
        PlotHelper::DestroyGo(&m_audioSource->Object());
}

void PlotMgr::DrawGui()
{
    Gui::SetFontSize(29);
    Gui::Label({0, 0, 300, 40}, ToText(runningTime));
}

void PlotMgr::SetPlayer(GameObject* obj)
{
    m_player = obj;
    if (obj) {
        ForEachEvent([&](PlotEvent& event) { event.SetPlayer(obj); });
        if (m_defaultAnimEvent) {
            m_defaultAnimEvent->SetPlayer(obj);
            // Clearing the name directly leaves the event object in place. The next SetDefaultAnim
            // with the old name then counts as a change and builds a new event for this player.
            m_defaultAnim.clear();
        }
    }
    Reset();
}

// A null view empties both child handles. ShowDialog skips empty ones, so a view without these
// children is accepted.
void PlotMgr::SetUi(GameObject* ui)
{
    m_ui = ui;
    m_dialogRoot = ui ? ui->Transform().Find("dialog") : nullptr;
    m_qguimodelGo = ui ? ui->Transform().Find("moduleparent") : nullptr;
}

void PlotMgr::ShowDialog(bool show)
{
    for (const Handle<engine::Transform>& part : {m_qguimodelGo, m_dialogRoot}) {
        if (part)
            part->Object().SetActive(show);
    }
}

void PlotMgr::ReadPlotData(const PlotData& record)
{
    // Assigns just the PlotValues part, which record and beat have in common. Resources, the idle
    // action and the events are stored in another form and are converted one by one below.
    static_cast<PlotValues&>(*this) = record;
    soundRes = PlotHelper::GetObjByResId(record.soundResId).As<AudioClip>();
    imageRes = PlotHelper::GetObjByResId(record.imageResId).As<Texture>();
    extraUiRes = AssetRef<Template>(PlotHelper::GetObjByResId(record.extraUiResId).As<Template>());
    SetDefaultAnim(record.defaultAnim);
    events.clear();
    // Walks a copy, so the loop stays valid if reading an event changes the record's list.
    for (const std::shared_ptr<PlotEventData>& data : std::vector(record.GetEventsData())) {
        // A null event means that the stage lacks what the kind needs. It is skipped with a
        // warning, so a later SavePlotData writes the beat without it. A second animation event is
        // still returned and read, but isn't in the list.
        if (const std::shared_ptr<PlotEvent> event = AddEventItem(data->type))
            event->ReadData(*data);
        else
            Log::Warning(std::string("导入事件失败") + EnumeratorName(data->type));
    }
}

PlotData PlotMgr::SavePlotData() const
{
    PlotData record;
    static_cast<PlotValues&>(record) = *this;
    record.soundResId = PlotHelper::ResIdToSave(soundRes.Get(), "需要添加声音资源到ResPathConfig.xls表 ");
    record.imageResId = PlotHelper::ResIdToSave(imageRes.Get(), "需要添加图片资源到ResPathConfig.xls表 ");
    record.extraUiResId = PlotHelper::ResIdToSave(extraUiRes.Get(), "需要添加预制资源到ResPathConfig.xls表 ");
    record.defaultAnim = m_defaultAnim;
    // Events are saved from a copy of the list for the same reason, as SaveData is virtual code
    // that could change it.
    for (const std::shared_ptr<PlotEvent>& event : std::vector(events))
        record.AddEventData(event->SaveData());
    return record;
}

// Only a change of name builds a new event. A name set while there is no player is stored without
// an event, and setting it again won't create one, so SetPlayer has to come first.
void PlotMgr::SetDefaultAnim(const std::string& action)
{
    if (std::exchange(m_defaultAnim, action) != action)
        m_defaultAnimEvent = GetDefaultAnimEvent();
}

std::shared_ptr<PlotAnimEvent> PlotMgr::GetDefaultAnimEvent() const
{
    if (m_defaultAnim.empty() || !m_player)
        return nullptr;
    auto event = std::make_shared<PlotAnimEvent>();
    // The player goes first: setting one empties an animation event's list, so the reverse order
    // would lose the action.
    event->SetPlayer(m_player.Get());
    event->SetAnimList({m_defaultAnim});
    return event;
}

// Effects need no player, and the view passed to them may be null. A side speech without its view
// is logged and then falls through to a null result, with or without a player. The remaining kinds
// act on the character and are refused without one.
std::shared_ptr<PlotEvent> PlotMgr::MakeEvent(EPlotEventType type)
{
    if (type == EPlotEventType::Effect)
        return std::make_shared<PlotEffectAction>(m_ui.Get());
    if (type == EPlotEventType::SpeakOnSide) {
        if (m_speakOther)
            return std::make_shared<PlotSpeakOnSideAction>(*this, m_speakOther.Get());
        Log::Error("找不到SpeakOnSide的需要的ui");
    }
    if (!m_player)
        return nullptr;
    switch (type) {
    case EPlotEventType::Animation:
        return std::make_shared<PlotAnimEvent>();
    case EPlotEventType::Eyes:
        return std::make_shared<PlotEyesAction>();
    case EPlotEventType::Mouth:
        return std::make_shared<PlotMouthAction>();
    case EPlotEventType::Face:
        return std::make_shared<PlotFaceAction>();
    case EPlotEventType::FaceFromLib:
        return std::make_shared<PlotFaceLibAction>();
    default:
        return nullptr;
    }
}

std::shared_ptr<PlotEvent> PlotMgr::CreateEventItem(EPlotEventType type)
{
    std::shared_ptr<PlotEvent> event = MakeEvent(type);
    if (!event)
        return nullptr;
    // A new event starts where the timeline stands, so a tool can scrub to a moment and add it
    // there. The player is handed over before the caller fills in data, since bind points and
    // animation lists depend on it.
    event->startTime = runningTime;
    if (m_player)
        event->SetPlayer(m_player.Get());
    return event;
}

std::shared_ptr<PlotEvent> PlotMgr::AddEventItem(EPlotEventType type)
{
    std::shared_ptr<PlotEvent> event = CreateEventItem(type);
    // The list holds at most one animation event made this way, because the start of the idle
    // action is computed from the first one. The caller still gets the extra event.
    if (event && !(type == EPlotEventType::Animation && HasAnimationEvent()))
        events.push_back(event);
    return event;
}

const PlotAnimEvent* PlotMgr::FirstAnimationEvent() const
{
    for (const std::shared_ptr<PlotEvent>& event : events) {
        if (const auto* animation = dynamic_cast<const PlotAnimEvent*>(event.get()))
            return animation;
    }
    return nullptr;
}

void PlotMgr::Play()
{
    // Stopping first ends what is still active and sets both clocks to 0, so events that start at
    // 0 are triggered by the first update.
    Stop();
    m_isRuning = true;
    if (!m_audioSource)
        m_audioSource = &GameObject::Create("AudioSource").Add<AudioSource>();
    m_audioSource->SetClip(soundRes.Get());
    m_audioSource->Play();

    // An object that is already active sees no change when activated again, so it is switched off
    // first.
    for (const bool active : {false, true}) {
        if (m_extraUiParent)
            m_extraUiParent->Object().SetActive(active);
    }
    if (m_speakOther)
        m_speakOther->SetActive(false);
    ShowDialog(true);

    if (!m_player)
        return;
    if (auto* eyes = PlayerFace::AnimationOf<PlayerWink>(*m_player))
        eyes->Play();
    if (auto* mouth = PlayerFace::AnimationOf<PlayerSpeak>(*m_player)) {
        mouth->Play();
        mouth->duration = speakDuration;
    }
}

// The order matters. Moving to 0 lets events react to the rewind, but if the time is already 0 it
// triggers those that start at 0. The End calls further down therefore go to every event,
// triggered or not.
void PlotMgr::Stop()
{
    UpdateByTime(0);
    m_isRuning = false;
    Reset();
    if (m_audioSource)
        m_audioSource->Stop();
    if (auto* eyes = m_player ? m_player->Get<PlayerWink>() : nullptr)
        eyes->Stop();
    if (auto* mouth = m_player ? m_player->Get<PlayerSpeak>() : nullptr)
        mouth->Stop();
    ForEachEvent([](PlotEvent& event) { event.End(); });
    if (m_defaultAnimEvent)
        m_defaultAnimEvent->End();
    // A solo side speech hides the dialogue when triggered and doesn't show it again in its End,
    // so it is restored here.
    ShowDialog(true);
}

void PlotMgr::Destroy()
{
    // The handle is emptied before Stop runs, so Stop doesn't touch a voice whose object is being
    // destroyed. A later Play creates a new one.
    if (AudioSource* voice = std::exchange(m_audioSource, nullptr).Get())
        PlotHelper::DestroyGo(&voice->Object());
    Stop();
}

void PlotMgr::UpdateByTime(float time)
{
    // A NaN would fail every comparison in EventItemUpdate and stay in runningTime, because each
    // step adds to it.
    if (!IsFinite(time))
        return;
    // m_elapsedTime is the time last told to the events. runningTime is public and may be changed
    // in between, so the step is measured from the former.
    const float previous = std::exchange(m_elapsedTime, time);
    runningTime = time;
    ForEachEvent([&](PlotEvent& event) { EventItemUpdate(event, previous); });
    // The local pointer keeps the idle event alive if a script run by it replaces the member.
    if (const std::shared_ptr<PlotAnimEvent> idle = m_defaultAnimEvent) {
        const PlotAnimEvent* authored = FirstAnimationEvent();
        // Worked out anew at every step, as the list may have been edited: a list of 2 seconds
        // lets the idle action start at 2, no list at 0.
        idle->startTime = authored ? authored->GetLengthSum() : 0;
        EventItemUpdate(*idle, previous);
    }
}

// The first matching case wins. Take an event from 2 to 5 with stayTime 100: 1.9 to 2.1 gives
// Trigger, 2.1 to 3 UpdateTime(1), 4.9 to 5.1 End, 6 to 4 ReverseEnd and 3 to 1 ReverseTrigger. A
// jump from 1 to 6 gives End alone, so End must cope with an event that was never triggered.
void PlotMgr::EventItemUpdate(PlotEvent& event, float previous) const
{
    const float start = event.startTime, end = event.EndTime(), now = runningTime;
    // `previous <= 0` is for events that start at 0. From 0 to 0.1 the test `previous < start`
    // would fail, and they would be updated without a Trigger.
    if ((previous <= 0 || previous < start) && start <= now && now < end)
        event.Trigger();
    else if (previous <= end && now >= end)
        event.End();
    else if (previous <= end && start < previous && now <= start)
        event.ReverseTrigger();
    else if ((end < previous || previous >= stayTime) && start < now && now <= end)
        event.ReverseEnd();
    else if (start < now && now < end)
        event.UpdateTime(now - start);
}

}   // namespace cutscenes
