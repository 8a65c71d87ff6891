#pragma once

#include "engine/animation/animator.h"
#include "entities/animation/action_component.h"
#include "entities/animation/foot_effects.h"

#include <unordered_map>

namespace entities {

/// The feet's fade from the animation `blendIn` to `blendOut`.
struct AnimationBlendItem
{
    static void Describe(ClassRecord<AnimationBlendItem>& c);

    std::string blendIn;
    std::string blendOut;
    float fadeTime = 0;   // in lengths of the new animation
};

/// On an upper body whose lower bodies, the "feet", face and animate by themselves: a rider and his mount. Build takes
/// the feet out of the body's hierarchy; from then on they follow its position, and end with the component.
///
/// Animations are states of the feet's Animators; one with "@run02" in its name is a run. Angles are degrees. Feet that
/// are gone, or were not in the list at Build, are skipped.
class ULBodySepComponent final : public Component
{
public:
    static void Describe(ClassRecord<ULBodySepComponent>& c);
    ~ULBodySepComponent() override;

    /// Only the first call counts.
    void Build(float cameraYaw);
    /// Cross-fades all feet. Ignored for the loop that plays already, and for a run within 0.33 s of the last one.
    void PlayAnimation(const std::string& name, float normalizedTime);
    /// The next PlayAnimation takes the variant for this direction.
    void ApplyAnimationDir(float direction) { m_fAnimationDir = direction; }
    void SetAnimatorSpeed(float speed);

    bool IsBodyFollowBPAnimation(const std::string& name) const;
    /// Seats the body on the bind point of the first foot, which then follows the body's former parent; or returns it to
    /// that parent. Without the bind point or a parent no ride begins. A riding body still ends with that parent. It gets
    /// off by itself after 999 s, shared by the feet: a longer ride is begun again in time.
    void SwitchBodyFollowBPState(bool follow);

    /// Only while `m_bFootTurnMark` is set, which it clears: turns the feet at `turnSpeed` degrees a second. They turn
    /// back during the next FOOT_BACK_TIME seconds of running.
    void FootTurnTo(float direction, float turnSpeed);
    bool m_bFootTurnMark = false;

    /// "name_00" to "name_15", in steps of 22 degrees from the first foot's yaw; the name itself when it has no variants.
    std::string GetAnimationNameByDir(const std::string& name, float direction) const;
    /// The name without its variant.
    const std::string& GetRawAnimName(const std::string& name) const;

    std::vector<Handle<GameObject>> footList;
    float footFaceOffset = 0;   // the feet face the camera's yaw minus this
    /// Animations with direction variants, and what each adds to the direction.
    std::vector<std::string> dirAnimationList;
    std::vector<float> dirAnimationOffset;
    float FOOT_BACK_TIME = 2;   // seconds
    /// Animations, and the factor of the turn speed during each.
    std::vector<std::string> footFollowBodyClipList;
    std::vector<float> footFollowBodyTurnSpeedRate;
    std::vector<std::string> bodyFollowToBPClipList;    // animations during which scripts let the body ride
    std::string bodyFollowToBPName;                     // of the bind point
    float bodyFollowToBPRotYOffset = 0;                 // added to the body's yaw while it rides
    std::vector<std::string> footExceptAnimationList;   // the feet don't play these
    std::vector<AnimationBlendItem> animationBlendItemList;
    std::vector<std::string> forceNonCrossFadeAnimationList;

private:
    /// As Build found it.
    struct Foot
    {
        Handle<GameObject> object;
        Vector3 localPosition;
        Quaternion rotation;   // in the world
        Handle<Animator> animator;
    };

    void Late(float dt) override;
    void Destroyed() override;
    /// Null for an entry of `footList` that is skipped.
    const Foot* FindFoot(const Handle<GameObject>& object) const;
    GameObject* FirstFoot() const;
    void PlaceFoot(const Foot& foot, float dt);
    void TurnFoot(const Foot& foot, float dt);
    bool CurrentAnimationLoops() const;
    float FadeTo(const std::string& name) const;
    void Mount();
    void Dismount();

    bool m_bInited = false;
    Handle<GameObject> m_stFootRoot;
    std::vector<Foot> m_feet;
    Handle<Animator> m_stRawAnimator;   // the body's
    Handle<ActionComponent> m_stRawActCom;
    Handle<AnimationFootTouchGroundHandler> m_stAnimationFootTouchGoundHdl;   // the last foot's
    std::unordered_map<std::string, float> m_mapRunAnimationOffsetRecorder;
    std::map<std::pair<std::string, std::string>, float> m_mapAnimationBlendMatchTable;

    std::string m_sCurAnimationName;
    float m_fLastPlayAnimationTime = 0;
    std::optional<float> m_fAnimationDir;

    // Both timers run down once for each foot.
    bool m_isRiding = false;
    float m_fBodyFollowBP = 0;   // seconds for which the ridden feet still follow
    float m_fBodyFollowBPRotYOffset = 0;
    Handle<engine::Transform> m_stPreTransform;   // the body's parent before the ride
    float m_fFootFollowBody = 0;                  // seconds of the turn, with FOOT_BACK_TIME for the way back
    Quaternion m_stFootTurnTo;
};

}   // namespace entities
