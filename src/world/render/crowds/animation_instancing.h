#pragma once

#include "world/render/crowds/baked_animation.h"
#include "world/render/crowds/crowd_meshes.h"
#include "world/render/instancing/instance_list.h"

namespace world {

class InstancingBindpointEffect;

/// A figure of a crowd: it counts frames of baked animations, and AnimationInstancingMgr draws it together with all
/// others of its prototype. Out of view it doesn't advance. Without `animationData` it is a thing to be carried, which
/// shows only while it is attached.
class AnimationInstancing final : public InstancedObject
{
public:
    static void Describe(ClassRecord<AnimationInstancing>& c);

    /// Sorted by the hashes of their names; an animation's index is its place here.
    std::span<const AnimationInfo> aniInfo() const { return m_aniInfo; }
    int GetAnimationCount() const { return static_cast<int>(m_aniInfo.size()); }
    /// Null for none.
    const AnimationInfo* GetCurrentAnimationInfo() const { return m_aniIndex < 0 ? nullptr : &m_aniInfo[m_aniIndex]; }
    const AnimationInfo* GetPreAnimationInfo() const { return m_preAniIndex < 0 ? nullptr : &m_aniInfo[m_preAniIndex]; }
    /// Seconds; 0 for an unknown one.
    float GetAnimationTimeLength(std::string_view name) const;

    /// From its beginning; only a loop that is playing goes on. Sets `playSpeed` to 1. An unknown one is a warning.
    void PlayAnimation(int index);
    void PlayAnimation(std::string_view name) { PlayAnimation(FindAnimation(name)); }
    /// The same, fading in for `duration` seconds from the pose of the animation before.
    void CrossFade(int index, float duration);
    void CrossFade(std::string_view name, float duration) { CrossFade(FindAnimation(name), duration); }
    /// `normalizedTime`: where it begins, 0 to 1.
    void CrossFadeNormalizedTime(int index, float duration, float normalizedTime);
    void Pause() { m_cacheParameter = std::exchange(m_speedParameter, 0); }
    void Resume() { m_speedParameter = m_cacheParameter; }
    /// It isn't drawn until it plays again.
    void Stop();

    bool IsReady() const { return !m_aniInfo.empty(); }
    bool IsPlaying() const { return m_aniIndex >= 0 || m_isMeshRender; }
    bool IsPause() const { return m_speedParameter == 0; }
    bool IsLoop() const { return Mode == WrapMode::Loop; }
    int bonePerVertex() const { return m_bonePerVertex; }

    /// Within the current animation, from 0.
    float CurFrame() const { return m_curFrame; }
    /// Kept within the animation.
    void SetCurFrame(float frame);

    /// The attachment follows that bone, with this figure's colour and flash. It is switched on and off, and destroyed,
    /// with this figure. A bone that can't carry anything is an error in the log.
    void Attach(const std::string& boneName, AnimationInstancing& attachment);
    void Deattach(AnimationInstancing& attachment);
    void Reattach();
    AnimationInstancing* parentInstance() const { return m_parentInstance.Get(); }
    /// The row of a bone that can carry attachments; -1 for any other.
    int GetBoneIndex(std::string_view boneName) const;
    /// Position and forward direction in the world, at the whole frame; zero for an unknown bone, and while stopped.
    std::vector<Vector3> GetBonePosAndDir(std::string_view boneName) const;

    /// Its alpha is ignored: `alpha` takes its place.
    void SetMainColor(const Color& color) { mainColor = {color.r, color.g, color.b, alpha}; }
    void SetHitPower(float gameTime) { _HitPower = gameTime; }
    /// To be called with the object's new scale, for the sphere.
    void OnScaleChanged(float scale);

    // Read at its creation.
    AssetRef<InstanceAnimationData> animationData;
    std::vector<CrowdLodInfo> lodInfo;

    float playSpeed = 1;
    WrapMode Mode = WrapMode::Default;   // of the current animation
    Vector4 mainColor{1, 1, 1, 1};
    float alpha = 1;
    float _HitPower = -1;   // the game time at which a flash begins; below 0: none

private:
    friend class AnimationInstancingMgr;
    friend class InstancingBindpointEffect;

    struct Attachment
    {
        Handle<AnimationInstancing> instance;
        std::string boneName;
    };

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

    void CalcBoundingSphere();
    void ScaleMeshBounds();
    /// Throws when its data are wrong.
    void InitializeAnimation();
    /// The list is by row: the bind poses of the finest level's meshes, then the extra ones.
    Matrix BindPoseOf(int row) const;
    /// -1 for an unknown one.
    int FindAnimation(std::string_view name) const;

    void UpdateAnimation(float dt);
    void WrapFrame(float last);
    void MoveAttachments();
    void SetAttachmentsActive(bool active);

    AssetRef<InstanceAnimationData> m_data;   // null unless it has animations
    std::span<const AnimationInfo> m_aniInfo;
    std::vector<std::vector<MaterialBlock*>> m_materialBlockList;   // by level
    bool m_isMeshRender = false;
    int m_bonePerVertex = 4;
    float m_initRadius = 1;

    int m_aniIndex = -1;
    int m_preAniIndex = -1;
    float m_curFrame = 0;
    float m_preAniFrame = -1;
    float m_speedParameter = 1;   // 0: paused; negative on the way back
    float m_cacheParameter = 1;   // what a pause has saved of it
    bool m_isInTransition = false;
    float m_transitionDuration = 0;   // seconds
    float m_transitionTimer = 0;
    float m_transitionProgress = 1;

    Handle<AnimationInstancing> m_parentInstance;
    std::vector<Attachment> m_listAttachment;
    Handle<InstancingBindpointEffect> m_bp;
};

}   // namespace world
