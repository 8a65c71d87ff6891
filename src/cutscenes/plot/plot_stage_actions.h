#pragma once

#include "cutscenes/plot/plot_events.h"
#include "engine/animation/animation.h"
#include "engine/assets/template.h"
#include "engine/canvas/graphics/text.h"
#include "engine/particles/particle_system.h"

// The actions of a beat that bring objects of their own.
namespace cutscenes {

class PlotMgr;

/// Shows an effect on the character or on the dialogue view, posed as at the beat's time.
class PlotEffectAction final : public PlotAction
{
public:
    static void Describe(ClassRecord<PlotEffectAction>& c);

    explicit PlotEffectAction(GameObject* uiRoot) : m_uiRoot(uiRoot) {}

    /// The name of an object of the character.
    const std::string& BindPoint() const { return bindPoint; }
    void SetBindPoint(std::string name);

    void ReadData(const PlotEventData& record) override;
    std::shared_ptr<PlotEventData> SaveData() const override;
    void Initialize() override { SetBindPoint(bindPoint); }
    void Trigger() override {}
    void End() override;
    void UpdateTime(float time) override;

    StoredObject effectPrefab;
    bool onUi = false;

private:
    void CreateEffectGo();
    void Attach();

    std::string bindPoint = "pa_position";
    Handle<Transform> m_bindTransform;
    Handle<GameObject> m_uiRoot;
    Handle<GameObject> m_instance;
    Handle<GameObject> m_source;   // of the instance
    std::vector<Handle<ParticleSystem>> m_particles;
    std::vector<Handle<Animation>> m_animations;
    std::optional<float> m_posedTime;
};

/// Another character speaks, in a view of its own.
class PlotSpeakOnSideAction final : public PlotAction
{
public:
    static void Describe(ClassRecord<PlotSpeakOnSideAction>& c);

    PlotSpeakOnSideAction(PlotMgr& beat, GameObject* view);

    void ReadData(const PlotEventData& record) override;
    std::shared_ptr<PlotEventData> SaveData() const override;
    void Trigger() override;
    void End() override;
    void ReverseEnd() override { Trigger(); }

    std::shared_ptr<PlotCharacterData> monsterData;   // who speaks, unless `isHost`
    int contentId = 0;                                // in the language table
    bool isHost = false;
    std::string animName;
    bool solo = false;             // hides the beat's own dialogue
    bool insertHostName = false;   // for "%s" in the text
    bool hideBlackMask = false;    // only stored

private:
    void PickModel();
    void ShowModel();
    std::string Speech() const;

    Handle<PlotMgr> m_beat;
    Handle<GameObject> m_view;
    Handle<Text> m_text, m_name;
    Handle<GameObject> m_modelElement;
    int m_monsterId = 0;   // as read; saved again when the table has no such character
    StoredObject m_modelSource;
    Handle<GameObject> m_model;
};

}   // namespace cutscenes
