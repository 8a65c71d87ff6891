/*
 * Plays the animation of one crowd figure as a frame number into baked animation textures, and
 * carries other figures attached to its bones. `Created` registers the figure with the manager,
 * `InitializeAnimation` fetches the clips and starts the first, and `UpdateAnimation` then
 * advances the frame. Clips are addressed by their index in `m_aniInfo`, and the bone queries read
 * the texture at the same current frame. Attachments are kept in a list here and point back to
 * their carrier, so both sides have to change together.
 */
#include "world/render/crowds/animation_instancing.h"

#include "engine/animation/animation.h"
#include "engine/core/log.h"
#include "engine/maths/hash.h"
#include "engine/render/quality_settings.h"
#include "world/render/crowds/animation_instancing_mgr.h"
#include "world/render/crowds/instancing_bindpoint_effect.h"

namespace world {

void AnimationInstancing::Describe(ClassRecord<AnimationInstancing>& c)
{
    using Self = AnimationInstancing;
    DescribeInstance(c);
    c.Field("animationData", &Self::animationData);
    c.Field("lodInfo", &Self::lodInfo);
    c.Field("playSpeed", &Self::playSpeed);
    c.Field("mainColor", &Self::mainColor);
    c.Field("alpha", &Self::alpha);
    c.Field("_HitPower", &Self::_HitPower);
    c.Computed("curFrame", &Self::CurFrame, &Self::SetCurFrame);
    c.Property("aniIndex", &Self::m_aniIndex);
    c.Method("PlayAnimation", Overload<int>(&Self::PlayAnimation));
    c.Method("CrossFade", Overload<int, float>(&Self::CrossFade));
    c.Method("CrossFadeNormalizedTime", &Self::CrossFadeNormalizedTime);
    c.Method("Attach", &Self::Attach);
    c.Method("Deattach", &Self::Deattach);
    c.Method("GetBonePosAndDir", &Self::GetBonePosAndDir);
    c.Method("SetColor", [](Self&, const Color&) {});
    c.Method("SetMainColor", &Self::SetMainColor);
    c.Method("SetTransparent", [](Self&, bool) {});
    c.Method("OnScaleChanged", &Self::OnScaleChanged);
    c.Method("GetAnimationTimeLength", &Self::GetAnimationTimeLength);
    c.Method("SetHitPower", &Self::SetHitPower);
}

void AnimationInstancing::Created()
{
    // Without a manager the figure isn't registered, and its ordinary `Animation` stays as it was.
    AnimationInstancingMgr* manager = AnimationInstancingMgr::Instance();
    if (!manager)
        return;
    if (!manager->UseInstancing())
        return Object().SetActive(false);
    layer = Object().Layer();
    ScaleMeshBounds();
    // The frames are counted here, so the ordinary component must not animate the figure as well.
    if (auto* animation = Object().Get<Animation>())
        animation->SetEnabled(false);
    CalcBoundingSphere();
    // Layer and radius are set by now, before the manager gets to know the figure.
    manager->Register(*this);
    m_bp = Object().Get<InstancingBindpointEffect>();
}

void AnimationInstancing::Enabled()
{
    InstancedObject::Enabled();
    // Enabling sets the speed to 1, so a speed chosen before the figure was disabled has to be set
    // again.
    playSpeed = 1;
    SetAttachmentsActive(true);
}

void AnimationInstancing::Disabled()
{
    InstancedObject::Disabled();
    playSpeed = 0;
    SetAttachmentsActive(false);
}

void AnimationInstancing::Destroyed()
{
    // Otherwise the carrier would keep an entry for a figure that is gone.
    if (m_parentInstance)
        std::erase_if(m_parentInstance->m_listAttachment,
                      [&](const Attachment& a) { return a.instance.Get() == this; });
    // Attachments are destroyed along with their carrier. One that should outlive it must be
    // detached first.
    for (const Attachment& attachment : m_listAttachment) {
        if (attachment.instance)
            Destroy(&attachment.instance->Object());
    }
}

// Looks at the first level of detail only. Both radii start out equal; `m_initRadius` stays as the
// base for later scaling.
void AnimationInstancing::CalcBoundingSphere()
{
    std::vector<Bounds> boxes;
    if (!lodInfo.empty()) {
        for (const CrowdMeshRendererInfo& info : lodInfo.front().meshRenderer)
            boxes.push_back(info.bounds);
        for (const SkinnedMeshRendererInfo& info : lodInfo.front().skinnedMeshRenderer)
            boxes.push_back(info.bounds);
    }
    m_radius = m_initRadius = RadiusAround(boxes);
}

// Always starts from the boxes in `lodInfo`, which it leaves unscaled, so repeated calls don't
// multiply the scale. Only the scale along x is read, which suits evenly scaled figures.
void AnimationInstancing::ScaleMeshBounds()
{
    const float scale = Transform().LossyScale().x;
    for (const CrowdLodInfo& level : lodInfo) {
        for (const SkinnedMeshRendererInfo& info : level.skinnedMeshRenderer) {
            const Bounds scaled{info.bounds.center * scale, info.bounds.extents * scale};
            // Written only when they differ, so a mesh that already has the right box is left
            // alone.
            if (info.sharedMesh && info.sharedMesh->Bounds() != scaled)
                info.sharedMesh->SetBounds(scaled);
        }
    }
}

void AnimationInstancing::OnScaleChanged(float scale)
{
    // Put this way round, the test rejects not-a-number as well as zero and negative scales.
    if (!(scale > 0))
        return;
    // Measured from the first radius, not the present one: with a radius of 2, scale 1.5 gives 3
    // and a later scale 2 gives 4, not 6. The boxes below follow the transform instead of the
    // argument, so the transform must already have its new scale.
    m_radius = m_initRadius * scale;
    ScaleMeshBounds();
}

void AnimationInstancing::InitializeAnimation()
{
    m_isMeshRender = !animationData || animationData->prototype.empty();
    if (m_isMeshRender)
        return;
    // The first level is read below, so an empty list must not get past here.
    if (lodInfo.empty())
        throw std::invalid_argument(Name() + ": lodInfo has no level");
    AnimationManager* animations = AnimationManager::Instance();
    const InstanceAnimationInfo* info = animations ? animations->FindAnimationInfo(*animationData) : nullptr;
    if (!info) {
        // Without clip data the figure counts as a plain mesh only if its first level has no
        // skinned renderer.
        m_isMeshRender = lodInfo.front().skinnedMeshRenderer.empty();
        return;
    }
    animationData->CheckAnimations();
    // The old index belongs to the old list of clips. Without a reset, `PlayAnimation(0)` could
    // also take clip 0 for one already playing and return early.
    Stop();
    m_data = animationData;
    m_aniInfo = info->listAniInfo;
    // The smaller of what the data holds and what the quality settings allow: 4 in the data and 2
    // in the settings give 2.
    m_bonePerVertex = std::clamp(std::min(m_data->bonePerVertex, QualitySettings::skinWeights), 1, 4);
    AnimationInstancingMgr::Instance()->AddMeshVertex(*this, *this, {});
    PlayAnimation(0);
}

// A binary search, so `m_aniInfo` must be sorted by name hash in ascending order, or clips that
// exist would not be found. Only hashes are compared, and -1 means no match.
int AnimationInstancing::FindAnimation(std::string_view name) const
{
    const std::int32_t hash = HashText(name);
    const auto found = std::ranges::lower_bound(m_aniInfo, hash, {}, &AnimationInfo::animationNameHash);
    return found != m_aniInfo.end() && found->animationNameHash == hash ? int(found - m_aniInfo.begin()) : -1;
}

float AnimationInstancing::GetAnimationTimeLength(std::string_view name) const
{
    const int index = name.empty() ? -1 : FindAnimation(name);
    if (index < 0 || m_aniInfo[index].fps == 0)
        return 0;
    // 45 frames at 30 a second last 1.5 s.
    return static_cast<float>(m_aniInfo[index].totalFrame) / static_cast<float>(m_aniInfo[index].fps);
}

// Asking again for the clip that is playing lets a loop run on and sends others back to frame 0,
// leaving a transition under way alone. Otherwise a transition is dropped even when the index
// turns out to be invalid, and the present clip then stays.
void AnimationInstancing::PlayAnimation(int index)
{
    playSpeed = 1;
    if (index >= 0 && index == m_aniIndex && !IsPause()) {
        if (!IsLoop())
            m_curFrame = 0;
        return;
    }
    m_transitionDuration = 0;
    m_transitionProgress = 1;
    m_isInTransition = false;
    if (index < 0 || index >= GetAnimationCount())
        return Log::Warning("The requested animation index is out of the count.");
    m_preAniIndex = std::exchange(m_aniIndex, index);
    // The clip and frame being left are kept, the frame rounded to a whole one: 12.6 becomes 13.
    // The new clip begins at 0.
    m_preAniFrame = std::floor(std::exchange(m_curFrame, 0) + 0.5f);
    Mode = m_aniInfo[index].wrapMode;
    // A ping-pong clip may have left the direction reversed.
    m_speedParameter = 1;
}

// `PlayAnimation` clears the transition, so it is set up afterwards, and only if the clip has
// really changed. The same clip, an invalid index or a duration that isn't positive therefore
// brings no blend.
void AnimationInstancing::CrossFade(int index, float duration)
{
    const int before = m_aniIndex;
    PlayAnimation(index);
    if (duration > 0 && m_aniIndex != before) {
        m_isInTransition = true;
        m_transitionTimer = m_transitionProgress = 0;
    }
    m_transitionDuration = duration;
}

void AnimationInstancing::CrossFadeNormalizedTime(int index, float duration, float normalizedTime)
{
    CrossFade(index, duration);
    // `PlayAnimation` may have refused the index, so the clip is read only when it is the current
    // one. Half of a clip of 40 frames is frame 20; a time of 1 is held at 39, the last.
    if (index >= 0 && index == m_aniIndex)
        SetCurFrame(normalizedTime * static_cast<float>(m_aniInfo[index].totalFrame));
}

void AnimationInstancing::SetCurFrame(float frame)
{
    const AnimationInfo* info = GetCurrentAnimationInfo();
    // Keeps the frame between 0 and the clip's last. Not-a-number fails the comparison and becomes
    // 0, as does a frame without a clip.
    m_curFrame = info && frame > 0 ? std::min(frame, static_cast<float>(info->totalFrame - 1)) : 0;
}

void AnimationInstancing::Stop()
{
    m_aniIndex = m_preAniIndex = -1;
    m_curFrame = 0;
}

void AnimationInstancing::UpdateAnimation(float dt)
{
    const AnimationInfo* info = GetCurrentAnimationInfo();
    // A paused figure stops here, so its transition waits too.
    if (!info || IsPause())
        return;
    if (m_isInTransition) {
        m_transitionTimer += dt;
        m_isInTransition = m_transitionTimer < m_transitionDuration;
        // After 0.1 s of a transition of 0.4 s the progress is 0.25; at the end it is exactly 1,
        // and the clip left behind is forgotten.
        m_transitionProgress = m_isInTransition ? m_transitionTimer / m_transitionDuration : 1;
        if (!m_isInTransition) {
            m_preAniIndex = -1;
            m_preAniFrame = -1;
        }
    }
    // At 30 frames a second and normal speed, a step of 1/60 s adds half a frame. A negative speed
    // or direction runs backwards.
    m_curFrame += playSpeed * m_speedParameter * dt * static_cast<float>(info->fps);
    // Must see the frame before `SetCurFrame` limits it, because afterwards an overrun could no
    // longer be noticed.
    WrapFrame(static_cast<float>(info->totalFrame - 1));
    SetCurFrame(m_curFrame);
    if (m_bp)
        m_bp->Tick();
}

void AnimationInstancing::WrapFrame(float last)
{
    const bool isBefore = m_curFrame < 0;
    if (!isBefore && m_curFrame <= last)
        return;
    // The frame stays beyond the end here; `SetCurFrame` then holds it at the first or last one.
    if (Mode == WrapMode::Default || Mode == WrapMode::Once) {
        Pause();
    } else if (Mode == WrapMode::Loop) {
        // With 29 as the last frame, 30.5 goes on at 1.5, and -0.5 at 28.5. Only one length is
        // taken off, so a longer overrun ends up at the limit.
        m_curFrame += isBefore ? last : -last;
    } else if (Mode == WrapMode::PingPong) {
        // Mirrored at the end it has passed: with 29 as the last, 30 becomes 28 and the clip runs
        // backwards; -1 becomes 1 and it runs forwards again.
        m_curFrame = isBefore ? -m_curFrame : 2 * last - m_curFrame;
        m_speedParameter = isBefore ? std::abs(m_speedParameter) : -std::abs(m_speedParameter);
    }
}

int AnimationInstancing::GetBoneIndex(std::string_view boneName) const
{
    if (!m_data)
        return -1;
    const std::vector<std::int32_t>& hashes = m_data->attachBoneNameHashes;
    const std::size_t place = std::ranges::find(hashes, HashText(boneName)) - hashes.begin();
    // The two lists belong together by position. A name that isn't found lies at the end of the
    // hashes, so this test covers it as well as an entry without a partner.
    if (place >= std::min(hashes.size(), m_data->attachBoneIndexes.size()))
        return -1;
    const int row = m_data->attachBoneIndexes[place];
    // A row outside the texture block is treated like a missing bone, so callers can use the
    // result for reading.
    return row >= 0 && row < m_data->animationTextureData.blockHeight ? row : -1;
}

// The rows count through the bind poses of the first level's meshes in order, then through the
// extra bones: after 60 mesh bones, row 62 is the third extra one. `m_data` must be set and the
// row must not be negative; a row past the end gives a default matrix.
Matrix AnimationInstancing::BindPoseOf(int row) const
{
    std::vector<Matrix> poses;
    auto append = [&](const std::vector<Matrix>& more) { poses.insert(poses.end(), more.begin(), more.end()); };
    if (!lodInfo.empty()) {
        for (const SkinnedMeshRendererInfo& info : lodInfo.front().skinnedMeshRenderer) {
            if (info.sharedMesh)
                append(info.sharedMesh->BindPoses());
        }
    }
    append(m_data->animationInfo->extraBoneInfo.extraBindPose);
    return row < std::ssize(poses) ? poses[row] : Matrix();
}

// Without the bone, a clip or a matching frame in the texture, both vectors are zero. During a
// transition it follows the new clip alone, with no blend.
std::vector<Vector3> AnimationInstancing::GetBonePosAndDir(std::string_view boneName) const
{
    const int row = GetBoneIndex(boneName);
    const AnimationInfo* info = GetCurrentAnimationInfo();
    // The clips lie one after another in the texture: a clip that begins at 120 and stands at
    // frame 7.9 is read at 127.
    const int frame = info ? info->animationIndex + static_cast<int>(m_curFrame) : 0;
    if (row < 0 || !info || !m_data->animationTextureData.HasFrames(info->textureIndex, frame, 1))
        return {Vector3(), Vector3()};
    const Matrix bone = m_data->animationTextureData.BoneMatrix(info->textureIndex, frame, row);
    return {Transform().TransformPoint(bone.Position()),
            Transform().TransformDirection(bone.TransformVector(Vector3::Forward()))};
}

void AnimationInstancing::Attach(const std::string& boneName, AnimationInstancing& attachment)
{
    if (GetBoneIndex(boneName) < 0)
        return Log::Error("Can't find the bone.");
    if (&attachment == this)
        throw std::invalid_argument("a figure can't be attached to itself");
    const std::vector<CrowdLodInfo>& levels = attachment.lodInfo;
    // Only logged; the attachment is made all the same.
    if (levels.empty() || (levels.front().meshRenderer.empty() && levels.front().skinnedMeshRenderer.empty()))
        Log::Error("The attachment doesn't have a Renderer");
    // Also when this figure is already the carrier, so attaching again replaces the old entry
    // instead of adding a second.
    if (attachment.m_parentInstance)
        attachment.m_parentInstance->Deattach(attachment);
    attachment.m_parentInstance = this;
    m_listAttachment.push_back({&attachment, boneName});
    // Puts the attachment at the figure's own position and rotation, not at the bone; the bone's
    // name goes to the manager below.
    MoveAttachments();
    if (AnimationInstancingMgr* manager = AnimationInstancingMgr::Instance())
        manager->AddMeshVertex(attachment, *this, boneName);
}

void AnimationInstancing::Deattach(AnimationInstancing& attachment)
{
    // A figure that isn't in the list belongs to somebody else or to nobody, and nothing of it is
    // touched.
    if (std::erase_if(m_listAttachment, [&](const Attachment& a) { return a.instance.Get() == &attachment; }) == 0)
        return;
    attachment.m_parentInstance = nullptr;
    attachment.visible = false;
    attachment.m_materialBlockList.clear();
    // Registers the mesh as its own carrier again, without a bone. This is left out for a figure
    // whose animation data was never set.
    if (AnimationInstancingMgr* manager = attachment.m_data ? AnimationInstancingMgr::Instance() : nullptr)
        manager->AddMeshVertex(attachment, attachment, {});
}

void AnimationInstancing::Reattach()
{
    // Goes through a copy, because `Attach` removes and appends entries of the list itself, and
    // the bone name passed to it must survive that.
    for (const Attachment& attachment : std::vector(m_listAttachment)) {
        if (attachment.instance)
            Attach(attachment.boneName, *attachment.instance);
    }
}

void AnimationInstancing::MoveAttachments()
{
    for (const Attachment& attachment : m_listAttachment) {
        if (attachment.instance)
            attachment.instance->Transform().SetPositionAndRotation(Transform().Position(), Transform().Rotation());
    }
}

void AnimationInstancing::SetAttachmentsActive(bool active)
{
    // Their components' steps may change the list.
    for (const Attachment& attachment : std::vector(m_listAttachment)) {
        if (attachment.instance)
            attachment.instance->Object().SetActive(active);
    }
}

}   // namespace world
