/*
 * Plays animations by the name of an action: it looks up the clip that belongs to the action and
 * has `m_motiqanControl` play it. Created builds the lookup from `animations`, and setupMotiqan
 * hands the clips to the driver and allows playing. The chosen clip, position and speed are also
 * remembered here, so what is asked for before the setup isn't lost: Replay applies it at the end
 * of setupMotiqan and again when the component is enabled.
 */
#include "entities/animation/action_component.h"

#include "engine/core/scene/game_object.h"
#include "engine/files/text.h"

namespace entities {

void ActionComponent::Describe(ClassRecord<ActionComponent>& c)
{
    c.Field("res_name", &ActionComponent::res_name);
    c.Property(
        "animations", [](ActionComponent& a) { return a.animations; },
        [](ActionComponent& a, AnimationEntries entries) {
            // The methods below use the entries without testing for null. Indices count what is
            // left after this.
            std::erase(entries, nullptr);
            a.animations = std::move(entries);
        });
    c.Field("m_motiqanControl", &ActionComponent::m_motiqanControl);
    c.Field("mCurveAssetList", &ActionComponent::mCurveAssetList);
    c.AfterLoad([](ActionComponent& a) { MakeOwn(a.animations); });

    c.Method("setupMotiqan", &ActionComponent::setupMotiqan);
    c.Method("RemoveAnimation", &ActionComponent::RemoveAnimation);
    c.Method("PlayAnimation", &ActionComponent::PlayAnimation);
    c.Method("PlayAnimationByClipName", &ActionComponent::PlayAnimationByClipName);
    c.Method("PlayAnimationByIndex", &ActionComponent::PlayAnimationByIndex);
    c.Method("PlayAnimationWithBlend", &ActionComponent::PlayAnimationWithBlend);
    c.Method("SetBottomLayerClip", &ActionComponent::SetBottomLayerClip);
    c.Method("GetCurrActionName", &ActionComponent::GetCurrActionName);
    c.Method("GetCurrAniName", &ActionComponent::GetCurrAniName);
    c.Method("GetAnimationTimeLength", &ActionComponent::GetAnimationTimeLength);
    c.Method("GetAnimationIsLoop", &ActionComponent::GetAnimationIsLoop);
    c.Method("GetAnimationNameByActionName", &ActionComponent::GetAnimationNameByActionName);
    c.Method("GetAnimationData", &ActionComponent::GetAnimationData);
    c.Method("StopAnimation", &ActionComponent::StopAnimation);
    c.Method("SetCurrentClipPosition", &ActionComponent::SetCurrentClipPosition);
    c.Method("GetCurrentClipPosition", &ActionComponent::GetCurrentClipPosition);
    c.Method("GetCurrentClipPositionRuntime", &ActionComponent::GetCurrentClipPositionRuntime);
    c.Method("SetSpeed", &ActionComponent::SetSpeed);
    c.Method("GetAllAnimationNames", &ActionComponent::GetAllAnimationNames);
    c.Method("GetAnimationCurve", &ActionComponent::GetAnimationCurve);
    c.Method("FixedUpdate", [](ActionComponent&) {});   // scripts may call it; there is nothing to do in a fixed step
}

void ActionComponent::Created()
{
    // The keys are in lower case, as GetAnimationNameByActionName lowers what it looks for: "Run"
    // and "RUN" find the same clip.
    for (const AnimationEntry& entry : animations)
        actionMap.emplace(LowerCase(entry->Action), entry->clipName);
}

void ActionComponent::Enabled()
{
    // Enabling may come before setupMotiqan; that one then does the replay itself.
    if (!isStarted || !m_motiqanControl)
        return;
    m_motiqanControl->ProUpdate(0);
    Replay();
}

// Can be called again: the driver's clips are cleared before they are added, and a driver that is
// already set is kept.
void ActionComponent::setupMotiqan()
{
    m_animator = Object().Get<Animator>();
    if (!m_motiqanControl)
        m_motiqanControl = &Object().GetOrAdd<MotiqanControl>();
    MotiqanControl& driver = *m_motiqanControl;
    driver.ClearClip();
    // The loop runs over a copy, so a script that changes `animations` meanwhile doesn't
    // invalidate it.
    for (const AnimationEntry& entry : AnimationEntries(animations))   // scripts hear of a warning
        driver.AddClip(entry->clip.Get(), entry->clipName, entry->speed, entry->wrapMode);
    // The first clip is the default one, and its action is what StopAnimation goes back to.
    if (!driver.animations.empty()) {
        const MotiqanAnimationData& first = *driver.animations.front();
        driver.SetDefaultClip(first.clip.Get(), first.clipName, first.speed, first.wrapMode, false);
        defaultActionName = first.Action;
    }
    driver.overrideAnimatorUpdate = false;
    isStarted = true;
    Replay();
}

// Applies the remembered clip, then its position and speed, which are meant for the clip that is
// playing by then. Without a remembered clip nothing happens.
void ActionComponent::Replay()
{
    if (currAniName.empty() || !m_motiqanControl)
        return;
    m_motiqanControl->PlayOverride(currAniName);
    if (MotiqanControl* driver = m_motiqanControl.Get()) {   // an end callback may have ended it
        driver->SetCurrentClipPosition(curNormalizedTime);
        driver->SetSpeed(curSpeed);
    }
}

// Remembers the clip and tells whether it can be played now; callers use `m_motiqanControl`
// without a test only after true. If "Run" stands for the clip "run_01" and is asked for before
// the setup, `currAniName` becomes "run_01", the answer is false, and setupMotiqan starts it
// later. An empty clip name clears what was remembered.
bool ActionComponent::Choose(const std::string& action, const std::string& clipName)
{
    currAniName = clipName;
    if (clipName.empty() || !isStarted || !m_motiqanControl)
        return false;
    currActionName = LowerCase(action);
    return true;
}

// An action that isn't known gives an empty clip name, so nothing is started and the driver isn't
// told to stop.
void ActionComponent::PlayAnimation(const std::string& action)
{
    if (Choose(action, GetAnimationNameByActionName(action)))
        m_motiqanControl->Play(currAniName);
}

void ActionComponent::PlayAnimationWithBlend(const std::string& action, float blendingTime, float normalizedTime,
                                             script::LUACALLBACKFUNC callback, float layerWeight,
                                             bool callByEditorWindow)
{
    if (Choose(action, GetAnimationNameByActionName(action))) {
        m_motiqanControl->PlayAndEndCB(currAniName, blendingTime, normalizedTime, std::move(callback), false,
                                       layerWeight, callByEditorWindow);
    } else if (!currAniName.empty()) {
        // The clip is known but can't be played yet; the position is kept for Replay.
        curNormalizedTime = normalizedTime;
    }
}

const MotiqanAnimationData* ActionComponent::EntryAt(int index) const
{
    // With three entries 0 to 2 are valid, anything else gives null. The sign is tested before the
    // cast, which would turn -1 into a huge index.
    return index >= 0 && index < std::ssize(animations) ? animations[static_cast<std::size_t>(index)].get() : nullptr;
}

// The index only picks the action; the clip comes from `actionMap`. Two entries with the same
// action therefore play the same clip.
void ActionComponent::PlayAnimationByIndex(int index, float blendingTime, float normalizedTime,
                                           script::LUACALLBACKFUNC callback, float layerWeight, bool callByEditorWindow)
{
    if (const MotiqanAnimationData* entry = EntryAt(index)) {
        PlayAnimationWithBlend(entry->Action, blendingTime, normalizedTime, std::move(callback), layerWeight,
                               callByEditorWindow);
    }
}

// Leaves `currAniName` and `currActionName` alone, so a later Replay takes up the clip that was
// chosen before this call.
void ActionComponent::PlayAnimationByIndexAndWithoutMap(int index, float blendingTime, float normalizedTime,
                                                        script::LUACALLBACKFUNC callback, float layerWeight)
{
    if (const MotiqanAnimationData* entry = EntryAt(index); entry && m_motiqanControl) {
        m_motiqanControl->PlayAndEndCB(entry->Action, blendingTime, normalizedTime, std::move(callback), false,
                                       layerWeight, false);
    }
}

// The clip must be among `animations`, in the same case; another name counts as empty and clears
// the remembered clip. The clip's name in lower case also serves as the current action.
void ActionComponent::PlayAnimationByClipName(const std::string& clipName)
{
    if (Choose(clipName, GetAnimationData(clipName) ? clipName : ""))
        m_motiqanControl->Play(currAniName);
}

void ActionComponent::SetBottomLayerClip(const std::string& action)
{
    const std::string& clipName = GetAnimationNameByActionName(action);
    // An entry without an action is in the map under the empty name, so the action is tested as
    // well as the clip found for it.
    if (!action.empty() && !clipName.empty() && m_motiqanControl)
        m_motiqanControl->prepareLayerStateData("BottomState1", GetAnimationData(clipName));
}

void ActionComponent::StopAnimation()
{
    // The default is the action that setupMotiqan took from the driver's first clip.
    currActionName = defaultActionName;
    if (m_motiqanControl)
        m_motiqanControl->Stop();
}

void ActionComponent::SetCurrentClipPosition(float normalizedTime)
{
    if (m_motiqanControl)
        m_motiqanControl->SetCurrentClipPosition(normalizedTime, true);
    // Remembered even without a driver, so that Replay can apply it later; SetSpeed does the same
    // with the speed.
    curNormalizedTime = normalizedTime;
}

float ActionComponent::GetCurrentClipPosition() const
{
    return m_motiqanControl ? m_motiqanControl->GetCurrentClipPosition() : 0;
}

float ActionComponent::GetCurrentClipPositionRuntime() const
{
    return m_motiqanControl ? m_motiqanControl->GetCurrentClipPositionRuntime() : 0;
}

void ActionComponent::SetSpeed(float speed)
{
    if (m_motiqanControl)
        m_motiqanControl->SetSpeed(speed);
    curSpeed = speed;
}

// Takes the clip from the driver alone. It stays in `animations` and `actionMap`, so the next
// setupMotiqan adds it again.
void ActionComponent::RemoveAnimation(std::string_view clipName)
{
    if (m_motiqanControl)
        m_motiqanControl->RemoveClip(clipName);
}

// In seconds or not, a length of -1 means there is none: silently for an unknown action, with a
// warning when the action is known but its entry or clip is missing.
float ActionComponent::GetAnimationTimeLength(const std::string& action) const
{
    const std::string& clipName = GetAnimationNameByActionName(action);
    if (clipName.empty())
        return -1;
    if (const AnimationEntry entry = GetAnimationData(clipName); entry && entry->clip)
        return entry->clip->Length();
    Log::Warning("invalid Animation =" + clipName);
    return -1;
}

// False also when the action is unknown or its entry has no clip.
bool ActionComponent::GetAnimationIsLoop(const std::string& action) const
{
    const std::string& clipName = GetAnimationNameByActionName(action);
    const AnimationEntry entry = clipName.empty() ? nullptr : GetAnimationData(clipName);
    return entry && entry->clip && entry->wrapMode == WrapMode::Loop;
}

// Returns a reference, so a miss needs a string that outlives the call: the static empty one.
const std::string& ActionComponent::GetAnimationNameByActionName(const std::string& action) const
{
    static const std::string none;
    auto found = actionMap.find(LowerCase(action));
    return found == actionMap.end() ? none : found->second;
}

// Compares the case too, unlike the lookup by action. The first match wins, and null means none.
AnimationEntry ActionComponent::GetAnimationData(std::string_view clipName) const
{
    auto found = std::ranges::find(animations, clipName, &MotiqanAnimationData::clipName);
    return found == animations.end() ? nullptr : *found;
}

std::vector<std::string> ActionComponent::GetAllAnimationNames(std::string_view text) const
{
    std::vector<std::string> names;
    for (const AnimationEntry& entry : animations) {
        // The part is looked for in the action, whose name is also what is returned, not the
        // clip's. Case counts, and an empty text matches all entries.
        if (entry->Action.find(text) != std::string::npos)
            names.push_back(entry->Action);
    }
    return names;
}

AssetRef<foundation::SCurve> ActionComponent::GetAnimationCurve(std::string_view name) const
{
    // The first curve of that name is taken; without one the result is null.
    auto found = std::ranges::find(mCurveAssetList, name, &skills::CurveAnimationData::cuvre_name);
    return found == mCurveAssetList.end() ? nullptr : found->cuvre_asset;
}

}   // namespace entities
