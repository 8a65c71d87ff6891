#pragma once

#include "engine/animation/animator.h"
#include "engine/core/event_list.h"
#include "entities/animation/base_controller.h"
#include "entities/animation/motiqan_animation_data.h"
#include "script/lua_callback.h"

#include <variant>

namespace entities {

/// Plays a model's clips through its Animator without a controller of the model's own: each play puts the clip into a
/// placeholder state of the shared base controller (base_controller.h), and the clip before it into "Default", from
/// where it fades. ActionComponent fills and drives it.
///
/// Nothing calls ProUpdate from frame to frame. So an entry's played time is that at which it was started or placed,
/// and an end callback is called when the next PlayAndEndCB replaces it, not when its clip ends.
class MotiqanControl final : public Component
{
public:
    static void Describe(ClassRecord<MotiqanControl>& c);

    /// An entry by its name, by its clip, or itself. With one that isn't there an operation does nothing, or returns 0.
    using Key = std::variant<std::string_view, const AnimationClip*, AnimationEntry>;

    // The entries.

    /// Gives the clip this name and wrap mode, too.
    void AddClip(AnimationClip* clip, const std::string& name, float speed = 1, WrapMode wrapMode = WrapMode::Default);
    void SetDefaultClip(AnimationClip* clip, const std::string& name, float speed, WrapMode wrapMode, bool mirror);
    /// The default and the current entry stay.
    void ClearClip() { animations.clear(); }
    void RemoveClip(std::string_view name);
    /// The first of `animations`, else the default entry, else null.
    AnimationEntry GetAnimationData(const Key& key) const;
    static void CopyAnimationData(const MotiqanAnimationData& from, MotiqanAnimationData& to) { to = from; }

    // Playing. A blending time is a fraction of the new clip at speed 1; -1 takes the last entry's transitionDuration.
    // A loop that plays already goes on. Without `mirror` the side stays.

    /// At once; an entry given as itself blends by its transitionDuration.
    void Play(const Key& key, std::optional<bool> mirror = {});
    void Play(const Key& key, float blendingTime, float normalizedTime, std::optional<bool> mirror = {});
    void CrossFade(const Key& key, float blendingTime, float normalizedTime = 0, std::optional<bool> mirror = {});
    /// Like Play, but also restarts a loop that is playing.
    void PlayOverride(std::string_view name);
    void PlayAndEndCB(std::string_view name, float blendingTime, float normalizedTime, script::LUACALLBACKFUNC callback,
                      bool mirror, float layerWeight, bool callByEditorWindow);
    /// Starts a loop anew, and leaves the speed alone.
    void PlayInEditor(AnimationEntry entry, float blendingTime, float normalizedTime);
    /// Goes back to the default clip.
    void Stop();
    /// The callback before it is released with `ignoreLast`, else called by the next play.
    void setPlayEndCB(script::LUACALLBACKFUNC callback, bool ignoreLast);
    /// A clip for a state of layer 1, from the next play on.
    void prepareLayerStateData(const std::string& stateName, AnimationEntry entry);

    bool GetMirror() const { return currentMirror; }
    void SetMirror(bool toggle, float blendingTime = 0, bool force = false);

    // Speed.

    /// The animator takes it without its sign.
    void SetSpeed(float speed);
    void Play() { RestoreSpeed(); }
    void Pause() { SetSpeed(0); }
    void RestoreSpeed();
    void Rewind();
    void SetSpeed(const Key& key, float speed);
    void SetNormalizedSpeed(const Key& key, float normalizedSpeed);
    float GetSpeed(const Key& key) const;
    float GetNormalizedSpeed(const Key& key) const;

    void SetWrapMode(WrapMode wrapMode) { defaultWrapMode = wrapMode; }
    void SetWrapMode(const Key& key, WrapMode wrapMode);

    // Where it stands.

    /// 0 to 1; the pose shows at once.
    void SetCurrentClipPosition(float normalizedTime, bool pause = false);
    float GetCurrentClipPosition() const;
    /// As the animator has it, 0 to 1.
    float GetCurrentClipPositionRuntime() const;
    void RestoreAnimatorData(AnimationEntry entry, float normalizedTime);

    /// Whether it is the current entry.
    bool IsPlaying(const Key& key) const;
    /// Whether it is the current entry and has not ended, or is fading with at least this weight.
    bool IsPlaying(const Key& key, float weight) const;
    std::string GetCurrentClipName() const { return currentAnimationData ? currentAnimationData->clipName : ""; }
    int GetCurrentClipPlayCount() const { return currentAnimationData ? currentAnimationData->timesPlayed : 0; }
    float GetCurrentClipTime() const { return currentAnimationData ? currentAnimationData->secondsPlayed : 0; }
    float GetCurrentClipLength() const { return currentAnimationData ? currentAnimationData->length : 0; }
    float GetAnimationTimeLength(const Key& key) const;
    Vector3 GetDeltaPosition() const { return animator ? animator->DeltaPosition() : Vector3(); }

    /// Counts the current entry's time on, and handles its end.
    void ProUpdate(float deltaTime);
    void DoUpdate();
    void DoFixedUpdate();
    /// Fetches the animator and the controller where they are missing; throws as InstantiateController does.
    void SetupInEditor();

    using EntryEvent = EventList<const AnimationEntry&>;
    inline static EntryEvent OnAnimationBegin, OnAnimationEnd, OnAnimationLoop;

    std::string rtAnimControllerName = BaseControllerName;
    AnimationEntry defaultAnimation = std::make_shared<MotiqanAnimationData>();   // never null, like all entries here
    AnimationEntries animations;
    bool debugMode = false;
    bool alwaysPlay = false;               // ProUpdate goes on to the default entry after a clip that plays once
    bool overrideRootMotion = false;       // the entries say whether the animator applies it
    bool overrideAnimatorUpdate = false;   // ProUpdate advances the animator
    float defaultTransitionDuration = 0;
    WrapMode defaultWrapMode = WrapMode::Once;

    Handle<Animator> animator;
    AssetRef<AnimatorController> controller;
    AssetRef<AnimatorOverrideController> overrideController;
    float currentNormalizedTime = 0;   // of the entry before, when the current one began
    std::string currentState;
    float currentSpeed = 0;
    AnimationEntry currentAnimationData;   // null: none
    bool currentMirror = false;

private:
    struct PlayOptions
    {
        float blendingTime = 0;
        float normalizedTime = 0;
        bool mirror = false;
        float layerWeight = 0;
        bool editor = false;
        bool override = false;
    };

    void Created() override;
    void Start() override;
    void Disabled() override { currentAnimationData = nullptr; }

    void PlayEntry(AnimationEntry entry, const PlayOptions& options);
    void KeepLooping(float layerWeight);
    void FillStates(const MotiqanAnimationData& entry);
    void FillState(const std::string& state, const MotiqanAnimationData& entry);
    void StartState(const MotiqanAnimationData& entry, const PlayOptions& options);
    void MakeCurrent(const AnimationEntry& entry, const PlayOptions& options);
    void Repeat(const AnimationEntry& entry);
    void Finish(const AnimationEntry& entry);

    script::LUACALLBACKFUNC m_luaPlayEndCB;
    script::LUACALLBACKFUNC m_lastLuaPlayEndCB;   // of the play that is being replaced
    std::map<std::string, AnimationEntry> LayerStateDatas;
};

}   // namespace entities
