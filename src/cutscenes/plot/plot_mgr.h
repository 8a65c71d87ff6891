#pragma once

#include "cutscenes/plot/plot_events.h"
#include "engine/assets/template.h"
#include "engine/audio/audio_source.h"
#include "engine/render/textures/texture.h"

namespace cutscenes {

/// Plays a beat, one line of a dialogue, for the plot tools, and lets them scrub it back and forth. It shows its time on
/// the screen. The game doesn't use it.
class PlotMgr final : public Component, public DrawEvents, public PlotValues
{
public:
    static void Describe(ClassRecord<PlotMgr>& c);

    PlotMgr();

    // The stage. Set it before events are made.

    /// The character. Animation events lose their lists, and the idle action its name.
    void SetPlayer(GameObject* obj);
    /// The dialogue view, with the children "dialog" and "moduleparent".
    void SetUi(GameObject* ui);
    /// The view of side speeches.
    void SetspeakOther(GameObject* obj) { m_speakOther = obj; }
    /// What is below it restarts with every Play.
    void SetExtraUiParent(engine::Transform* parent) { m_extraUiParent = parent; }
    void ShowDialog(bool show);

    // The beat.

    void ReadPlotData(const PlotData& record);
    PlotData SavePlotData() const;
    /// The idle action, which follows the animation event's list.
    const std::string& DefaultAnim() const { return m_defaultAnim; }
    void SetDefaultAnim(const std::string& action);
    /// A new event for the idle action; null without one, or without a player.
    std::shared_ptr<PlotAnimEvent> GetDefaultAnimEvent() const;
    /// Starts at the present time. Null when the stage lacks what this kind needs.
    std::shared_ptr<PlotEvent> CreateEventItem(EPlotEventType type);
    /// Also appends it, unless it would be a second animation event.
    std::shared_ptr<PlotEvent> AddEventItem(EPlotEventType type);
    bool HasAnimationEvent() const { return FirstAnimationEvent() != nullptr; }

    // Time, in seconds.

    void Play();
    /// Rewinds, and ends all events.
    void Stop();
    /// Stops, and destroys the object of its voice.
    void Destroy();
    /// Rewinds without a word to the events.
    void Reset() { runningTime = m_elapsedTime = 0; }
    /// Scrubs.
    void SetRunningTime(float time) { UpdateByTime(time); }
    void UpdateByTime(float time);
    /// Tells an event how the time has moved from `previous` to `runningTime`.
    void EventItemUpdate(PlotEvent& event, float previous) const;

    AssetRef<AudioClip> soundRes;
    AssetRef<Texture> imageRes;
    StoredObject extraUiRes;
    std::vector<std::shared_ptr<PlotEvent>> events;
    float runningTime = 0;
    inline static bool m_isRuning = false;   // one for all beats: playing, as opposed to scrubbed

private:
    void Update(float dt) override;
    void Destroyed() override;
    void DrawGui() override;

    std::shared_ptr<PlotEvent> MakeEvent(EPlotEventType type);
    const PlotAnimEvent* FirstAnimationEvent() const;
    /// An event may run scripts, which may change the list.
    template <class F>
    void ForEachEvent(F visit)
    {
        for (std::size_t i = 0; i < events.size(); ++i)
            visit(*std::shared_ptr(events[i]));
    }

    std::string m_defaultAnim;
    std::shared_ptr<PlotAnimEvent> m_defaultAnimEvent;
    Handle<GameObject> m_player;
    Handle<AudioSource> m_audioSource;
    Handle<engine::Transform> m_extraUiParent;
    Handle<GameObject> m_speakOther, m_ui;
    Handle<engine::Transform> m_dialogRoot, m_qguimodelGo;
    float m_elapsedTime = 0;   // as the events know it
};

}   // namespace cutscenes
