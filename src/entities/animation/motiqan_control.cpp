/*
 * Plays a model's clips on an Animator through an override controller, whose states are refilled
 * for each new clip. The ways to play look an entry up with GetAnimationData and end in PlayEntry,
 * which fills the states, starts the right one and makes the entry current. "State1" to "State4"
 * take the clip that comes, "Default" the one that fades out. ProUpdate keeps its own count of the
 * time played and calls Repeat or Finish when a clip reaches its length. currentAnimationData,
 * which may be the default entry, is what all these steps share.
 */
#include "entities/animation/motiqan_control.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"

namespace entities {

namespace {

/// `part / whole`, and 0 for a `whole` of 0: a clip may be a single pose, and a speed may be 0.
float ShareOf(float part, float whole)
{
    return whole != 0 ? part / whole : 0;
}

// The state carries the direction, because SetSpeed hands the Animator only the size of a speed. A
// speed of -1 with mirror gives "State4"; 0 counts as forwards.
const char* StateFor(float speed, bool mirror)
{
    return speed < 0 ? (mirror ? "State4" : "State2") : (mirror ? "State3" : "State1");
}

}   // namespace

void MotiqanControl::Describe(ClassRecord<MotiqanControl>& c)
{
    c.Field("rtAnimControllerName", &MotiqanControl::rtAnimControllerName);
    // Scripts read a copy. Writing fills the existing entry rather than replacing it, so
    // currentAnimationData still points to it if the default is playing.
    c.Property(
        "defaultAnimation", [](MotiqanControl& m) { return *m.defaultAnimation; },
        [](MotiqanControl& m, const MotiqanAnimationData& entry) { *m.defaultAnimation = entry; });
    c.Property(
        "animations", [](MotiqanControl& m) { return m.animations; },
        [](MotiqanControl& m, AnimationEntries entries) {
            // The rest of the class uses listed entries without a null test.
            std::erase(entries, nullptr);
            m.animations = std::move(entries);
        });
    c.Field("debugMode", &MotiqanControl::debugMode);
    c.Field("alwaysPlay", &MotiqanControl::alwaysPlay);
    c.Field("overrideRootMotion", &MotiqanControl::overrideRootMotion);
    c.Field("overrideAnimatorUpdate", &MotiqanControl::overrideAnimatorUpdate);
    c.Field("defaultTransitionDuration", &MotiqanControl::defaultTransitionDuration);
    c.Field("defaultWrapMode", &MotiqanControl::defaultWrapMode);
    c.AfterLoad([](MotiqanControl& m) { MakeOwn(m.animations); });
}

// Settles entries that were stored with WrapMode::Default, and passes each mode on to its clip.
void MotiqanControl::Created()
{
    SetupInEditor();
    for (const AnimationEntry& entry : animations)
        SetWrapMode(entry, entry->wrapMode == WrapMode::Default ? defaultWrapMode : entry->wrapMode);
}

void MotiqanControl::Start()
{
    // Without a default clip, the first animation of the list stands in for it.
    if (!defaultAnimation->clip && !animations.empty()) {
        const MotiqanAnimationData& first = *animations.front();
        SetDefaultClip(first.clip.Get(), "State1", first.speed, first.wrapMode, false);
    }
    SetupInEditor();
    // Skipped when something was played before Start, so that the default doesn't cut it off.
    if (defaultAnimation->clip && !currentAnimationData && animator) {
        currentAnimationData = defaultAnimation;
        defaultAnimation->stateName = "State1";
        defaultAnimation->length = defaultAnimation->clip->Length();
        overrideController = Make<AnimatorOverrideController>();
        overrideController->controller = controller;
        // Both states get the default clip, so a first fade finds its pose in "Default".
        FillState("Default", *defaultAnimation);
        FillState("State1", *defaultAnimation);
        animator->SetController(overrideController);
        animator->Play("State1");
        if (overrideRootMotion)
            animator->applyRootMotion = defaultAnimation->applyRootMotion;
        SetSpeed(defaultAnimation->speed);
    }
    controller->SetName(Object().Name());
}

// May be called at any time and as often as needed: it fetches only what is still missing. The
// methods that can run before Start call it first.
void MotiqanControl::SetupInEditor()
{
    if (!animator) {
        animator = Object().Get<Animator>();
        if (animator)
            animator->logWarnings = false;
    }
    if (!controller)
        controller = InstantiateController(rtAnimControllerName);
}

// Appends an entry even if the name is taken; a lookup by name then still finds the earlier one.
// The name and wrap mode are also written to the clip itself, so other users of that clip see
// them.
void MotiqanControl::AddClip(AnimationClip* clip, const std::string& name, float speed, WrapMode wrapMode)
{
    if (!clip)
        return Log::Warning("AnimationClip " + name + " on GameObject " + Object().Name() + " is missing!!!!!!!");
    MotiqanAnimationData& entry = *animations.emplace_back(std::make_shared<MotiqanAnimationData>());
    entry.clip = clip;
    entry.wrapMode = clip->wrapMode = wrapMode == WrapMode::Default ? defaultWrapMode : wrapMode;
    clip->SetName(name);
    entry.clipName = name;
    entry.speed = entry.originalSpeed = speed;
    entry.length = clip->Length();
}

// Unlike AddClip, this takes WrapMode::Default as it is. The -1 makes a fade away from the entry
// use the default duration.
void MotiqanControl::SetDefaultClip(AnimationClip* clip, const std::string& name, float speed, WrapMode wrapMode,
                                    bool /*mirror*/)
{
    if (!clip)
        return Log::Warning(" SetDefaultClip clip == nil" + name);
    MotiqanAnimationData& entry = *defaultAnimation;
    entry.clip = clip;
    entry.wrapMode = clip->wrapMode = wrapMode;
    entry.clipName = name;
    entry.speed = entry.originalSpeed = speed;
    entry.transitionDuration = -1;
}

void MotiqanControl::RemoveClip(std::string_view name)
{
    // An unknown name gives null, and a name that only the default entry has gives that one;
    // neither is in the list, so nothing is removed.
    std::erase(animations, GetAnimationData(name));
}

// An entry used as key comes back unchanged, whether it is listed or not, and may be null. A name
// or clip is looked for in the list first, where the first match wins, and then in the default
// entry.
AnimationEntry MotiqanControl::GetAnimationData(const Key& key) const
{
    if (const auto* entry = std::get_if<AnimationEntry>(&key))
        return *entry;
    auto isMeant = [&](const AnimationEntry& entry) {
        const auto* name = std::get_if<std::string_view>(&key);
        // The test of entry->clip keeps a null clip as key from matching an entry without a clip.
        return name ? entry->clipName == *name : entry->clip && entry->clip.Get() == std::get<1>(key);
    };
    if (auto found = std::ranges::find_if(animations, isMeant); found != animations.end())
        return *found;
    return isMeant(defaultAnimation) ? defaultAnimation : nullptr;
}

void MotiqanControl::Play(const Key& key, std::optional<bool> mirror)
{
    const auto* entry = std::get_if<AnimationEntry>(&key);
    // Only an entry as key brings its own fade; a name or a clip starts at once. An entry's -1 is
    // resolved in StartState.
    Play(key, entry && *entry ? (*entry)->transitionDuration : 0, 0, mirror);
}

void MotiqanControl::Play(const Key& key, float blendingTime, float normalizedTime, std::optional<bool> mirror)
{
    // Without a wish for mirror, the present side is kept.
    PlayEntry(GetAnimationData(key), {blendingTime, normalizedTime, mirror.value_or(currentMirror)});
}

void MotiqanControl::CrossFade(const Key& key, float blendingTime, float normalizedTime, std::optional<bool> mirror)
{
    Play(key, blendingTime, normalizedTime, mirror);
}

// Starts the clip again even when it is the looping one that already plays, which PlayEntry would
// otherwise leave running.
void MotiqanControl::PlayOverride(std::string_view name)
{
    PlayEntry(GetAnimationData(name), {.mirror = currentMirror, .override = true});
}

void MotiqanControl::PlayAndEndCB(std::string_view name, float blendingTime, float normalizedTime,
                                  script::LUACALLBACKFUNC callback, bool mirror, float layerWeight,
                                  bool callByEditorWindow)
{
    // Must come before PlayEntry: it moves the callback of the play before to m_lastLuaPlayEndCB,
    // where PlayEntry calls it or KeepLooping takes it back.
    setPlayEndCB(std::move(callback), false);
    PlayEntry(GetAnimationData(name), {blendingTime, normalizedTime, mirror, layerWeight, callByEditorWindow});
}

void MotiqanControl::PlayInEditor(AnimationEntry entry, float blendingTime, float normalizedTime)
{
    PlayEntry(std::move(entry), {.blendingTime = blendingTime, .normalizedTime = normalizedTime, .editor = true});
}

void MotiqanControl::Stop()
{
    // Looks up by clip, so a listed entry with the same clip is played in preference to the
    // default one. Without a default clip nothing happens.
    Play(defaultAnimation->clip.Get(), defaultTransitionDuration, 0);
}

// The callback that was waiting moves to m_lastLuaPlayEndCB, or is dropped uncalled with
// ignoreLast. If none was waiting, m_lastLuaPlayEndCB stays as it is.
void MotiqanControl::setPlayEndCB(script::LUACALLBACKFUNC callback, bool ignoreLast)
{
    script::LUACALLBACKFUNC before = std::exchange(m_luaPlayEndCB, std::move(callback));
    if (before && !ignoreLast)
        m_lastLuaPlayEndCB = std::move(before);
}

// Waits here until the next clip starts; FillStates then uses it once.
void MotiqanControl::prepareLayerStateData(const std::string& stateName, AnimationEntry entry)
{
    LayerStateDatas[stateName] = std::move(entry);
}

void MotiqanControl::SetMirror(bool toggle, float blendingTime, bool force)
{
    if (toggle == currentMirror && !force)
        return;
    // Plays the same clip from its present position on the other side. It needs override, or a
    // looping clip would just go on unmirrored. A blendingTime of 0 stands for the default
    // duration.
    PlayEntry(currentAnimationData, {.blendingTime = blendingTime == 0 ? defaultTransitionDuration : blendingTime,
                                     .normalizedTime = GetCurrentClipPosition(),
                                     .mirror = toggle,
                                     .override = true});
}

void MotiqanControl::PlayEntry(AnimationEntry entry, const PlayOptions& options)
{
    if (!entry || !entry->clip)
        return;
    SetupInEditor();
    // A loop that is asked for again runs on without a jump; its start time, fade and mirror
    // options are then ignored.
    if (entry == currentAnimationData && entry->wrapMode == WrapMode::Loop && !options.editor && !options.override)
        return KeepLooping(options.layerWeight);

    // Tells the script of the play before that it is over. That script may destroy this component,
    // hence the test that follows; entry is held by value, so it survives being removed from the
    // list.
    m_lastLuaPlayEndCB.CallOnce();
    if (IsDestroyed() || !animator || !controller)
        return;

    const bool previousMirror = std::exchange(currentMirror, options.mirror);
    currentNormalizedTime = GetCurrentClipPosition();
    currentState = StateFor(entry->originalSpeed, options.mirror);
    // The order matters. FillStates and StartState still need currentAnimationData to be the
    // previous entry, so MakeCurrent comes last.
    FillStates(*entry);
    StartState(*entry, options);
    if (animator->CurrentState().IsName("Default"))
        animator->SetBool("Mirror", previousMirror);   // what fades out keeps its side
    // Applies the new state in this frame without moving time on.
    animator->Advance(0);
    MakeCurrent(entry, options);
}

// Sorts out the callbacks when a loop goes on. If A was waiting and the new call brought B, B
// waits and A is dropped uncalled; if it brought none, A waits again.
void MotiqanControl::KeepLooping(float layerWeight)
{
    script::LUACALLBACKFUNC last = std::move(m_lastLuaPlayEndCB);
    if (!m_luaPlayEndCB)
        m_luaPlayEndCB = std::move(last);
    if (animator)
        animator->SetLayerWeight(1, layerWeight);
}

void MotiqanControl::FillStates(const MotiqanAnimationData& entry)
{
    if (!overrideController)
        overrideController = Make<AnimatorOverrideController>();
    overrideController->controller = controller;
    if (currentAnimationData && currentAnimationData->clip)
        FillState("Default", *currentAnimationData);
    FillState(currentState, entry);
    // Filled last, so a prepared entry wins over the clip just set for the same state. They hold
    // for one play, hence the clear.
    for (const auto& [state, prepared] : LayerStateDatas) {
        if (prepared && prepared->clip)
            FillState(state, *prepared);
    }
    LayerStateDatas.clear();
    animator->SetController(overrideController);
}

void MotiqanControl::FillState(const std::string& state, const MotiqanAnimationData& entry)
{
    overrideController->clips[state] = entry.clip;
    overrideController->wrapModes[state] = entry.wrapMode;   // the clip's own is that of the last model with this clip
}

void MotiqanControl::StartState(const MotiqanAnimationData& entry, const PlayOptions& options)
{
    MotiqanAnimationData* previous = currentAnimationData.get();
    float blendingTime = options.blendingTime;
    // -1 asks for the fade of the previous entry, and if that is -1 too, for
    // defaultTransitionDuration. With 0.3 on the previous entry the fade is 0.3.
    if (blendingTime == -1 && previous)
        blendingTime = previous->transitionDuration;
    if (blendingTime == -1)
        blendingTime = defaultTransitionDuration;

    animator->SetLayerWeight(1, options.layerWeight);
    // Written with a negation so that a NaN, too, starts the clip without a fade.
    if (!(blendingTime > 0) || !previous)
        return animator->Play(currentState, 0, options.normalizedTime);

    // While a fade is under way, the previous clip is the one that comes.
    const float laps = (animator->IsInTransition() ? animator->NextState() : animator->CurrentState()).normalizedTime;
    // The Animator counts whole laps as well: 2.25 in a loop is a quarter of the way through.
    // Other modes keep the count, which SetCurrentClipPosition limits to 1.
    currentNormalizedTime = previous->wrapMode == WrapMode::Loop ? laps - std::floor(laps) : laps;
    // "Default" runs forwards: the same pose of a clip that ran backwards lies as far from its end.
    const bool ranBackwards = previous->stateName == StateFor(-1, false) || previous->stateName == StateFor(-1, true);
    // Moves the old clip to "Default" so that the new one can take its state, even when both use
    // the same one. SetCurrentClipPosition plays the state named here. A clip that ran backwards
    // and stood at 0.3 goes on at 0.7.
    previous->stateName = "Default";
    SetCurrentClipPosition(ranBackwards ? 1 - currentNormalizedTime : currentNormalizedTime);
    // The duration is divided by the clip's speed: 0.3 at speed 2 becomes 0.15, and at speed 0 it
    // is 0.
    animator->CrossFade(currentState, ShareOf(blendingTime, std::abs(entry.originalSpeed)), 0, options.normalizedTime);
}

void MotiqanControl::MakeCurrent(const AnimationEntry& entry, const PlayOptions& options)
{
    entry->timesPlayed = 0;
    entry->normalizedTime = options.normalizedTime;
    entry->secondsPlayed = ShareOf(entry->length * options.normalizedTime, std::abs(entry->originalSpeed));
    // A speed set during an earlier play doesn't carry over to this one.
    entry->speed = entry->originalSpeed;
    if (overrideRootMotion)
        animator->applyRootMotion = entry->applyRootMotion;
    if (!options.editor)
        SetSpeed(entry->originalSpeed);

    // The previous entry goes back to its original speed, ready for its next play.
    if (const AnimationEntry previous = std::exchange(currentAnimationData, entry)) {
        previous->speed = previous->originalSpeed;
        previous->normalizedSpeed = 1;
        previous->timesPlayed = 0;
    }
    // SetWrapMode and SetCurrentClipPosition find the running state by this name. It is set before
    // OnAnimationBegin, so that handlers meet a complete current entry.
    entry->stateName = currentState;
    OnAnimationBegin(entry);
}

// Leaves the entry's own speed alone, so that RestoreSpeed can undo a pause made with SetSpeed(0).
void MotiqanControl::SetSpeed(float speed)
{
    if (animator)
        animator->SetSpeed(std::abs(speed));
    currentSpeed = speed;
}

void MotiqanControl::RestoreSpeed()
{
    if (currentAnimationData)
        SetSpeed(currentAnimationData->speed);
}

void MotiqanControl::Rewind()
{
    if (currentAnimationData)
        SetSpeed(-currentAnimationData->speed);
}

void MotiqanControl::SetSpeed(const Key& key, float speed)
{
    const AnimationEntry entry = GetAnimationData(key);
    if (!entry)
        return;
    entry->speed = speed;
    // With an original speed of 2, a speed of 3 is stored as 1.5. Only the current entry's change
    // reaches the Animator at once.
    entry->normalizedSpeed = ShareOf(speed, entry->originalSpeed);
    if (entry == currentAnimationData)
        SetSpeed(speed);
}

void MotiqanControl::SetNormalizedSpeed(const Key& key, float normalizedSpeed)
{
    if (const AnimationEntry entry = GetAnimationData(key))
        SetSpeed(entry, entry->originalSpeed * normalizedSpeed);
}

float MotiqanControl::GetSpeed(const Key& key) const
{
    const AnimationEntry entry = GetAnimationData(key);
    return entry ? entry->speed : 0;
}

float MotiqanControl::GetNormalizedSpeed(const Key& key) const
{
    const AnimationEntry entry = GetAnimationData(key);
    return entry ? entry->normalizedSpeed : 0;
}

void MotiqanControl::SetWrapMode(const Key& key, WrapMode wrapMode)
{
    const AnimationEntry entry = GetAnimationData(key);
    if (!entry)
        return;
    entry->wrapMode = wrapMode;
    if (entry->clip)
        entry->clip->wrapMode = wrapMode;
    // FillState copies the mode only when a clip starts, so a running one needs it written here
    // too.
    if (entry == currentAnimationData && overrideController)
        overrideController->wrapModes[entry->stateName] = wrapMode;
}

// Limits the position to 0 to 1 and brings the entry's counters in line: 0.25 of a 4 second clip
// is 1 second. The Advance(0) shows the pose at once, even when paused.
void MotiqanControl::SetCurrentClipPosition(float normalizedTime, bool pause)
{
    SetupInEditor();
    if (!currentAnimationData || !animator)
        return;
    MotiqanAnimationData& entry = *currentAnimationData;
    entry.normalizedTime = Clamp01(normalizedTime);
    entry.secondsPlayed = entry.normalizedTime * entry.length;
    animator->Play(entry.stateName, 0, entry.normalizedTime);
    animator->Advance(0);
    if (pause)
        SetSpeed(0);
}

float MotiqanControl::GetCurrentClipPosition() const
{
    return ShareOf(GetCurrentClipTime(), GetCurrentClipLength());
}

// Asks the Animator instead of the entry's counters, and drops whole laps: 2.25 gives 0.25, and
// exactly 1 gives 0.
float MotiqanControl::GetCurrentClipPositionRuntime() const
{
    const float laps = animator ? animator->CurrentState().normalizedTime : 0;
    return laps - std::trunc(laps);
}

// Changes only the records here; the Animator isn't told.
void MotiqanControl::RestoreAnimatorData(AnimationEntry entry, float normalizedTime)
{
    if (!entry)
        return;
    entry->normalizedTime = normalizedTime;
    entry->secondsPlayed = ShareOf(entry->length * normalizedTime, entry->speed);
    currentAnimationData = std::move(entry);
}

// True for the current entry even after it has ended. The test for a current entry comes first, or
// an unknown key would equal an empty one.
bool MotiqanControl::IsPlaying(const Key& key) const
{
    return currentAnimationData && GetAnimationData(key) == currentAnimationData;
}

// Stricter for the current entry: one with WrapMode::Once no longer counts after its end. Another
// entry counts while its clip still has a share in the blend: 0.3 passes for a weight of 0.2, but
// a share of 0 fails even for a weight of 0.
bool MotiqanControl::IsPlaying(const Key& key, float weight) const
{
    const AnimationEntry entry = GetAnimationData(key);
    if (!entry || !currentAnimationData)
        return false;
    if (entry == currentAnimationData)
        return entry->wrapMode != WrapMode::Once || entry->timesPlayed == 0;
    const float share = animator && entry->clip ? animator->WeightOf(*entry->clip) : 0;
    return share > 0 && share >= weight;
}

float MotiqanControl::GetAnimationTimeLength(const Key& key) const
{
    const AnimationEntry entry = GetAnimationData(key);
    return entry && entry->clip ? entry->length : 0;
}

void MotiqanControl::DoUpdate()
{
    ProUpdate(Time::Delta());
}

void MotiqanControl::DoFixedUpdate()
{
    ProUpdate(Time::FixedDelta);
}

void MotiqanControl::ProUpdate(float deltaTime)
{
    if (overrideAnimatorUpdate && animator) {
        // Switched off so that the Animator doesn't also advance by itself and run at double
        // speed.
        animator->SetEnabled(false);
        animator->Advance(deltaTime);
    }
    // A copy of its own, since handlers called below may change the current entry.
    const AnimationEntry entry = currentAnimationData;
    if (!entry || !entry->clip || !animator)
        return;
    // Held at the length, so the comparison below is exact: 0.95 plus 0.1 in a 1 second clip gives
    // 1.
    entry->secondsPlayed = std::min(entry->secondsPlayed + animator->Speed() * deltaTime, entry->length);
    entry->normalizedTime = ShareOf(entry->secondsPlayed, entry->length);
    if (entry->secondsPlayed != entry->length)
        return;
    // An ended clip stays at its length and gets here on each update; timesPlayed lets Finish run
    // just once.
    if (entry->wrapMode == WrapMode::Loop || entry->wrapMode == WrapMode::PingPong)
        Repeat(entry);
    else if (entry->timesPlayed == 0)
        Finish(entry);
}

void MotiqanControl::Repeat(const AnimationEntry& entry)
{
    OnAnimationLoop(entry);
    ++entry->timesPlayed;
    if (entry->wrapMode == WrapMode::PingPong)
        SetSpeed(entry->clipName, -entry->speed);
    // Also sets secondsPlayed to 0, without which the next update would count another lap.
    SetCurrentClipPosition(0);
}

void MotiqanControl::Finish(const AnimationEntry& entry)
{
    OnAnimationEnd(entry);
    entry->timesPlayed = 1;
    // With alwaysPlay the Animator isn't halted: a Once clip gives way to the default animation,
    // and other modes keep their state.
    if (alwaysPlay) {
        if (entry->wrapMode == WrapMode::Once)
            Play(defaultAnimation);
        return;
    }
    // Holds the last pose, and takes layer 1 out of the blend.
    SetSpeed(0);
    if (animator)
        animator->SetLayerWeight(1, 0);
    // Comes last because the script may start another clip here, whose speed and layer weight the
    // lines above would overwrite.
    m_luaPlayEndCB.CallOnce();
}

}   // namespace entities
