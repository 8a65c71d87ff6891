#pragma once

#include "entities/animation/motiqan_control.h"
#include "skills/animation_data.h"

namespace entities {

/// What scripts play a character's animations by: actions such as "idle" or "run", in any case of letters. It needs an
/// Animator beside it, and adds the MotiqanControl that does the playing when it starts.
///
/// What is played before the start, or was playing when it was disabled, is resumed when it runs. An unknown action
/// plays nothing. MotiqanControl tells when end callbacks are called, and what a blending time is.
class ActionComponent final : public Component
{
public:
    static void Describe(ClassRecord<ActionComponent>& c);

    void PlayAnimation(const std::string& action);
    void PlayAnimationWithBlend(const std::string& action, float blendingTime, float normalizedTime,
                                script::LUACALLBACKFUNC callback = {}, float layerWeight = 0,
                                bool callByEditorWindow = false);
    /// `index`: in `animations`, from 0.
    void PlayAnimationByIndex(int index, float blendingTime, float normalizedTime, script::LUACALLBACKFUNC callback,
                              float layerWeight, bool callByEditorWindow);
    /// Takes the entry's action for the name of a clip.
    void PlayAnimationByIndexAndWithoutMap(int index, float blendingTime, float normalizedTime,
                                           script::LUACALLBACKFUNC callback, float layerWeight);
    void PlayAnimationByClipName(const std::string& clipName);
    /// What the legs play from the next play on, as far as that play's `layerWeight` says.
    void SetBottomLayerClip(const std::string& action);
    /// Goes back to the first entry.
    void StopAnimation();

    /// Halts the clip there, 0 to 1.
    void SetCurrentClipPosition(float normalizedTime);
    float GetCurrentClipPosition() const;
    float GetCurrentClipPositionRuntime() const;
    void SetSpeed(float speed);
    void RemoveAnimation(std::string_view clipName);

    /// In lower case. A play before the start leaves it as it is: only its clip is remembered.
    const std::string& GetCurrActionName() const { return currActionName; }
    const std::string& GetCurrAniName() const { return currAniName; }
    /// Seconds; -1 for an action without a clip.
    float GetAnimationTimeLength(const std::string& action) const;
    bool GetAnimationIsLoop(const std::string& action) const;
    /// "" for an unknown action.
    const std::string& GetAnimationNameByActionName(const std::string& action) const;
    AnimationEntry GetAnimationData(std::string_view clipName) const;
    /// The actions that contain the text.
    std::vector<std::string> GetAllAnimationNames(std::string_view text) const;
    AssetRef<foundation::SCurve> GetAnimationCurve(std::string_view name) const;

    /// Hands `animations` to the driver anew.
    void setupMotiqan();

    std::string res_name;          // for scripts
    AnimationEntries animations;   // none is null; the first is the default, and the first of an action counts
    Handle<MotiqanControl> m_motiqanControl;
    std::vector<skills::CurveAnimationData> mCurveAssetList;

private:
    void Created() override;
    void Enabled() override;
    void Start() override { setupMotiqan(); }

    /// Makes the clip the remembered one, and the action the current one where it can be played: then it returns true.
    bool Choose(const std::string& action, const std::string& clipName);
    void Replay();
    const MotiqanAnimationData* EntryAt(int index) const;

    Handle<Animator> m_animator;
    bool isStarted = false;
    std::string currAniName;   // of the clip that plays or will; empty for none
    float curNormalizedTime = 0;
    float curSpeed = 1;
    std::string currActionName;
    std::map<std::string, std::string> actionMap;   // from an action in lower case to the name of its clip
    std::string defaultActionName;
};

}   // namespace entities
