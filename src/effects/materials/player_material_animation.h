#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/renderer.h"

namespace effects {

using namespace engine;

/// The base of the animations of a face: it steps "_Tile" of one renderer's material through a sequence of cells, and
/// repeats that by a schedule. Special frames, which are timed from its start, take the place of the sequence.
///
/// It starts when it is enabled and with Play. The schedule's first entry plays only when it comes round again.
class PlayerMaterialAnimation : public Component
{
public:
    static void Describe(ClassRecord<PlayerMaterialAnimation>& c);

    static constexpr const char* MAT_PROPERTY_NAME = "_Tile";
    static constexpr float DEFAULT_PROPERTY_INDEX = 0;

    /// Gets or adds the class of that name, and calls its Init. Null when that is no class derived from this one, or when
    /// a new one finds no renderer.
    static PlayerMaterialAnimation* AddMatAnimation(GameObject& go, std::string_view type);
    /// The first renderer on or below the object, active or not, whose object's name contains the text.
    static Renderer* FindRender(GameObject& go, std::string_view searchStr);

    /// What the name of its renderer's object contains.
    virtual std::string GetRenderKeyword() const = 0;
    /// Fills the sequence and the schedule with the class's defaults.
    virtual void InitData() {}
    virtual float GetDefaultMatIndex() const { return DEFAULT_PROPERTY_INDEX; }
    /// Ends the loop and clears the special frames.
    virtual void Stop();
    /// Loops from now on without an end, also when it was frozen.
    virtual void Play();

    /// Finds the renderer and rewinds; takes the defaults when it has no sequence.
    void Init();
    void UseDefaultData() { InitData(); }
    void SetMatIndex(float index);
    /// `force` freezes it on that cell, until Play or ClearSpecialIndex.
    void SetMatIndex(float index, bool force);
    /// `startTime` is in seconds after the last start. Where special frames overlap, the first added shows.
    void AddSpecialIndex(float index, float startTime, float duration);
    /// Also shows cell 0, and ends a freeze.
    void ClearSpecialIndex();

    std::vector<float> m_animationIndex;      // the cells, in order
    std::vector<float> m_animationDuration;   // seconds of each; it rests while the two lengths differ
    std::vector<int> m_animationTimes;        // the schedule: so many runs of the sequence; 0 or less is a pause
    float m_animationRate = 0;                // an entry lasts its magnitude times so many seconds
    Handle<Renderer> m_renderer;
    float duration = 0;   // seconds that it loops after a start; below 0: without an end

protected:
    void Created() override { Init(); }
    void Enabled() override;
    void Update(float dt) override;

private:
    struct SpecialAnimation
    {
        float index = 0;
        float startTime = 0;   // seconds after m_startTime
        float endTime = 0;
    };

    /// Returns whether one shows.
    bool ShowSpecialFrame(float elapsed);
    void StepSequence(float dt);
    void StepSchedule(float dt);

    AssetRef<Material> m_rendererMat;
    float m_timePassed = 0;   // seconds on the present cell
    std::size_t m_index = 0;
    float m_timePassed4AnimationTimes = 0;   // seconds in the schedule's present entry
    std::size_t m_index4AnimationTimes = 0;
    int m_leftAnimationTimes = 0;
    float m_startTime = 0;   // game time
    bool m_normalLoopValid = false;
    bool m_stopUpdate = false;
    std::vector<SpecialAnimation> m_specialAnimations;
};

}   // namespace effects
