/*
 * Keeps a character's lower bodies apart from its upper body. Build lifts the feet out of the
 * hierarchy, under a root of their own, and records how they stood; Late then places and turns
 * them. PlayAnimation picks a state, by direction where one was given, and cross-fades the feet to
 * it; the name of the current state also decides later fades and turns. Mount reverses the roles
 * by hanging the body on a bind point of the first foot, and Dismount undoes that. The timers set
 * by Mount and FootTurnTo are run down by Late's helpers.
 */
#include "entities/animation/body_separation.h"

#include "engine/core/frame.h"
#include "entities/movement/motion.h"
#include "foundation/scene/transform_extension.h"

namespace entities {

namespace {

bool IsRunAnimation(std::string_view name)
{
    return name.find("@run02") != std::string_view::npos;
}

bool IsListed(const std::vector<std::string>& names, const std::string& name)
{
    return std::ranges::find(names, name) != names.end();
}

/// Identity for a yaw that isn't finite.
Quaternion YawRotation(float degrees)
{
    return Quaternion::Euler(0, IsFinite(degrees) ? degrees : 0, 0);
}

}   // namespace

void AnimationBlendItem::Describe(ClassRecord<AnimationBlendItem>& c)
{
    c.Value().Constructor<>();
    c.Field("blendIn", &AnimationBlendItem::blendIn);
    c.Field("blendOut", &AnimationBlendItem::blendOut);
    c.Field("fadeTime", &AnimationBlendItem::fadeTime);
}

void ULBodySepComponent::Describe(ClassRecord<ULBodySepComponent>& c)
{
    c.Field("footList", &ULBodySepComponent::footList);
    c.Field("footFaceOffset", &ULBodySepComponent::footFaceOffset);
    c.Field("dirAnimationList", &ULBodySepComponent::dirAnimationList);
    c.Field("dirAnimationOffset", &ULBodySepComponent::dirAnimationOffset);
    c.Field("FOOT_BACK_TIME", &ULBodySepComponent::FOOT_BACK_TIME);
    c.Field("footFollowBodyClipList", &ULBodySepComponent::footFollowBodyClipList);
    c.Field("footFollowBodyTurnSpeedRate", &ULBodySepComponent::footFollowBodyTurnSpeedRate);
    c.Field("bodyFollowToBPClipList", &ULBodySepComponent::bodyFollowToBPClipList);
    c.Field("bodyFollowToBPName", &ULBodySepComponent::bodyFollowToBPName);
    c.Field("bodyFollowToBPRotYOffset", &ULBodySepComponent::bodyFollowToBPRotYOffset);
    c.Field("footExceptAnimationList", &ULBodySepComponent::footExceptAnimationList);
    c.Field("animationBlendItemList", &ULBodySepComponent::animationBlendItemList);
    c.Field("forceNonCrossFadeAnimationList", &ULBodySepComponent::forceNonCrossFadeAnimationList);
    c.Property("FootTurnMark", &ULBodySepComponent::m_bFootTurnMark);
    c.Method("Build", &ULBodySepComponent::Build);
    c.Method("PlayAnimation", &ULBodySepComponent::PlayAnimation);
    c.Method("ApplyAnimationDir", &ULBodySepComponent::ApplyAnimationDir);
    c.Method("SetAnimatorSpeed", &ULBodySepComponent::SetAnimatorSpeed);
    c.Method("IsBodyFollowBPAnimation", &ULBodySepComponent::IsBodyFollowBPAnimation);
    c.Method("SwitchBodyFollowBPState", &ULBodySepComponent::SwitchBodyFollowBPState);
    c.Method("FootTurnTo", &ULBodySepComponent::FootTurnTo);
}

void ULBodySepComponent::Build(float cameraYaw)
{
    if (std::exchange(m_bInited, true))
        return;
    m_stRawAnimator = Object().Get<Animator>();
    m_stRawActCom = Object().Get<ActionComponent>();
    // The lists are paired by index, and the tail of the longer one is ignored. For a name listed
    // twice the later offset wins.
    for (std::size_t i = 0; i < std::min(dirAnimationList.size(), dirAnimationOffset.size()); ++i)
        m_mapRunAnimationOffsetRecorder[dirAnimationList[i]] = dirAnimationOffset[i];
    for (const AnimationBlendItem& item : animationBlendItemList)
        m_mapAnimationBlendMatchTable[{item.blendIn, item.blendOut}] = item.fadeTime;

    m_stFootRoot = &GameObject::Create(Object().Name() + "'s FootRoot");
    for (const Handle<GameObject>& object : std::vector(footList)) {   // a foot that wakes may run scripts
        // FindFoot is true here for an object listed twice, which must not be recorded again. The
        // root is tested each time because a script may have destroyed it meanwhile.
        if (!object || !m_stFootRoot || FindFoot(object))
            continue;
        engine::Transform& foot = object->Transform();
        foot.SetLocalRotation(YawRotation(cameraYaw - footFaceOffset));
        // Recorded after the turn, as TurnFoot goes back to this rotation, and before the change
        // of parent, as PlaceFoot needs the offset from the old one.
        m_feet.push_back({object, foot.LocalPosition(), foot.Rotation(), object->Get<Animator>()});
        m_stAnimationFootTouchGoundHdl = object->Get<AnimationFootTouchGroundHandler>();
        foot.SetParent(&m_stFootRoot->Transform());
    }
}

void ULBodySepComponent::Destroyed()
{
    Dismount();   // a body that outlives its component must not end with the feet
    Destroy(m_stFootRoot.Get());
}

ULBodySepComponent::~ULBodySepComponent()
{
    if (!Frame::IsQuitting())
        Destroy(m_stFootRoot.Get());   // of a body that was never active, which has no Destroyed
}

const ULBodySepComponent::Foot* ULBodySepComponent::FindFoot(const Handle<GameObject>& object) const
{
    const auto found = std::ranges::find(m_feet, object, &Foot::object);
    // Without the test of `object`, an empty handle might match a foot that is gone. The pointer
    // stays valid after Build, since nothing else grows `m_feet`.
    return object && found != m_feet.end() ? &*found : nullptr;
}

GameObject* ULBodySepComponent::FirstFoot() const
{
    // The order is that of `footList`, which scripts can change, not that of `m_feet`.
    const auto first = std::ranges::find_if(footList, [this](const auto& object) { return FindFoot(object); });
    return first == footList.end() ? nullptr : first->Get();
}

void ULBodySepComponent::Late(float dt)
{
    // Tested outside the loop too, so that a ride whose former parent is gone ends even when no
    // foot is left.
    if (m_isRiding && !m_stPreTransform)
        return Dismount();
    for (const Handle<GameObject>& object : footList) {
        if (const Foot* foot = FindFoot(object)) {
            PlaceFoot(*foot, dt);
            TurnFoot(*foot, dt);
        }
    }
}

void ULBodySepComponent::PlaceFoot(const Foot& foot, float dt)
{
    engine::Transform& transform = foot.object->Transform();
    // The offset isn't turned with the body: a foot keeps its place beside it whichever way the
    // body faces.
    if (!m_isRiding)
        return Place(transform, Object().Position() + foot.localPosition);

    // When the time is over the body gets off: else both would stay behind, and the entity walk on without them.
    m_fBodyFollowBP -= dt;
    // Each foot takes dt off the same timer, so with two feet 999 s last about 499.5 s. After this
    // Dismount, the remaining feet are placed as not ridden in the same pass.
    if (!FloatExtension::IsGreater(m_fBodyFollowBP, 0) || !m_stPreTransform)
        return Dismount();
    Transform().SetLocalRotation(YawRotation(m_fBodyFollowBPRotYOffset) * m_stPreTransform->LocalRotation());
    const Vector3& leader = m_stPreTransform->LocalPosition();
    // The foot keeps its own height; only x and z come from the body's former parent.
    Place(transform, {leader.x, transform.Position().y, leader.z});
}

void ULBodySepComponent::TurnFoot(const Foot& foot, float dt)
{
    engine::Transform& transform = foot.object->Transform();
    auto turnTowards = [&](const Quaternion& goal, float timeAtGoal) {
        m_fFootFollowBody -= dt;
        // The share grows as time runs out. With 2.5 s on the timer, 2 s of them for the way back,
        // and dt = 0.1, the first step covers 0.1 / 0.4 = 0.25 of the remaining angle, the next
        // 0.1 / 0.3.
        const float share = FloatExtension::Div(dt, std::max(m_fFootFollowBody - timeAtGoal, 0.0f));
        transform.SetRotation(Slerp(transform.Rotation(), goal, share));
    };
    // Above FOOT_BACK_TIME the feet turn to the goal; at zero they hold the rotation from Build.
    // In between they turn back only during a run: otherwise the timer stands still and they stay
    // as they are.
    if (m_fFootFollowBody > std::max(FOOT_BACK_TIME, 0.0f))
        turnTowards(m_stFootTurnTo, FOOT_BACK_TIME);
    else if (!FloatExtension::IsGreater(m_fFootFollowBody, 0))
        transform.SetRotation(foot.rotation);
    else if (IsRunAnimation(m_sCurAnimationName))
        turnTowards(foot.rotation, 0);
}

void ULBodySepComponent::FootTurnTo(float direction, float turnSpeed)
{
    const GameObject* foot = FirstFoot();
    // The mark is cleared even when there is no foot to turn.
    if (!std::exchange(m_bFootTurnMark, false) || !foot)
        return;
    m_stFootTurnTo = YawRotation(direction);
    // The shorter way round: from a yaw of 350 to a direction of 10, the difference of -340
    // becomes 20.
    const float angle = std::abs(std::remainder(direction - foot->Transform().EulerAngles().y, 360.0f));
    const auto clip = std::ranges::find(footFollowBodyClipList, m_sCurAnimationName);
    const auto index = clip - footFollowBodyClipList.begin();
    const bool hasRate = clip != footFollowBodyClipList.end() && index < std::ssize(footFollowBodyTurnSpeedRate);
    const float rate = hasRate ? footFollowBodyTurnSpeedRate[index] : 1;
    // For 90 degrees at a speed of 90 and a rate of 2 this is 0.5 s, plus FOOT_BACK_TIME.
    m_fFootFollowBody = FloatExtension::Div(angle, rate * turnSpeed) + FOOT_BACK_TIME;
}

void ULBodySepComponent::PlayAnimation(const std::string& name, float normalizedTime)
{
    constexpr float shortestRun = 0.33f;   // seconds
    // Returns before the direction is taken, which therefore waits for the next animation that the
    // feet do play.
    if (IsListed(footExceptAnimationList, name))
        return;
    const std::optional<float> direction = std::exchange(m_fAnimationDir, std::nullopt);
    const std::string state = direction ? GetAnimationNameByDir(name, *direction) : name;
    const bool isRun = IsRunAnimation(state);
    const bool loops = CurrentAnimationLoops();
    if (loops && state == m_sCurAnimationName)
        return;
    // This also drops a run in another direction. Ignored calls don't renew the time, so they
    // can't put off the next run for longer.
    if (isRun && IsRunAnimation(m_sCurAnimationName) && Time::Now() - m_fLastPlayAnimationTime <= shortestRun)
        return;

    if (m_stAnimationFootTouchGoundHdl)
        m_stAnimationFootTouchGoundHdl->SwitchEnable(isRun);
    for (const Foot& foot : m_feet) {
        if (!foot.animator)
            continue;
        // A run keeps in step with the loop before it.
        const float laps = (m_stRawAnimator ? m_stRawAnimator : foot.animator)->CurrentState().normalizedTime;
        // A loop at 3.4 laps lets the run start at 0.4. FadeTo still needs the old state's name,
        // so it is replaced only after the loop.
        foot.animator->CrossFade(state, FadeTo(name), 0, isRun && loops ? laps - std::floor(laps) : normalizedTime);
    }
    m_sCurAnimationName = state;
    m_fLastPlayAnimationTime = Time::Now();
}

bool ULBodySepComponent::CurrentAnimationLoops() const
{
    if (m_sCurAnimationName.empty() || !m_stRawActCom)
        return false;
    // The entries know nothing of direction variants, so the suffix has to go before the lookup.
    const AnimationEntry entry = m_stRawActCom->GetAnimationData(GetRawAnimName(m_sCurAnimationName));
    return entry && entry->wrapMode == WrapMode::Loop;
}

float ULBodySepComponent::FadeTo(const std::string& name) const
{
    if (IsListed(forceNonCrossFadeAnimationList, name))
        return 0;
    // The first half of the key is the current state with its variant suffix, the second the
    // requested name without one.
    const auto found = m_mapAnimationBlendMatchTable.find({m_sCurAnimationName, name});
    return found == m_mapAnimationBlendMatchTable.end() ? 0.3f : found->second;
}

std::string ULBodySepComponent::GetAnimationNameByDir(const std::string& name, float direction) const
{
    if (!IsListed(dirAnimationList, name))
        return name;
    if (const GameObject* foot = FirstFoot())
        direction -= foot->Transform().LocalEulerAngles().y;
    if (const auto offset = m_mapRunAnimationOffsetRecorder.find(name); offset != m_mapRunAnimationOffsetRecorder.end())
        direction += offset->second;
    // Brings the angle into one turn, then rounds to the nearest step. -30 becomes 330, and 330 /
    // 22 + 0.5 = 15.5 gives "_15"; 350 gives 16.4, which wraps round to "_00".
    const float bearing = direction - 360 * std::floor(direction / 360);
    const unsigned variant = Narrow<unsigned>(bearing / 22 + 0.5f) % 16;
    return name + (variant < 10 ? "_0" : "_") + ToText(variant);
}

const std::string& ULBodySepComponent::GetRawAnimName(const std::string& name) const
{
    // Where one listed name begins another, the earlier entry wins. With no match the result
    // refers to the argument itself, so it must not outlive it.
    const auto raw = std::ranges::find_if(dirAnimationList, [&](const auto& entry) { return name.starts_with(entry); });
    return raw == dirAnimationList.end() ? name : *raw;
}

void ULBodySepComponent::SetAnimatorSpeed(float speed)
{
    for (const Foot& foot : m_feet) {
        if (foot.animator)
            foot.animator->SetSpeed(speed);
    }
}

bool ULBodySepComponent::IsBodyFollowBPAnimation(const std::string& name) const
{
    return IsListed(bodyFollowToBPClipList, name);
}

void ULBodySepComponent::SwitchBodyFollowBPState(bool follow)
{
    follow ? Mount() : Dismount();
}

void ULBodySepComponent::Mount()
{
    GameObject* foot = FirstFoot();
    GameObject* seat =
        foot ? foundation::TransformExtension::TransformFindFirstChildByName(*foot, bodyFollowToBPName) : nullptr;
    if (!seat || !Transform().Parent())
        return;
    // On a repeated call the body's parent is already the seat, so the parent from before the ride
    // must be kept. The timer below starts anew each time.
    if (!std::exchange(m_isRiding, true))
        m_stPreTransform = Transform().Parent();
    m_fBodyFollowBP = 999;
    // Takes out the foot's yaw at this moment: an offset of 90 on a foot at 30 leaves 60.
    m_fBodyFollowBPRotYOffset = bodyFollowToBPRotYOffset - foot->Transform().LocalEulerAngles().y;
    Transform().SetParent(&seat->Transform());
    Transform().SetLocalPosition({});
}

void ULBodySepComponent::Dismount()
{
    // Makes a second call harmless, as Late, PlaceFoot, Destroyed and scripts may each end the
    // ride.
    if (!std::exchange(m_isRiding, false))
        return;
    m_fBodyFollowBP = 0;
    engine::Transform* parent = std::exchange(m_stPreTransform, nullptr).Get();
    if (!parent)
        return Destroy(&Object());   // on its mount it was no child of the entity any more, but still ends with it
    Transform().SetParent(parent);
    // The body returns to its parent's origin, unturned; its local position from before the ride
    // isn't kept.
    Transform().SetLocalPosition({});
    Transform().SetLocalRotation(Quaternion::Identity());
}

}   // namespace entities
