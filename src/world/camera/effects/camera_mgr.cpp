/*
 * Gives skill acts one place to start effects on the main camera. Instance adds the component to
 * the camera's object, and Init then finds or adds what clips and pushes need on the parent. A
 * shake is run here, by Update, from values that PlayCameraShake stores; the other effects are
 * handed to components of their own. The blur and vignette components are added only when first
 * played.
 */
#include "world/camera/effects/camera_mgr.h"

#include "engine/core/log.h"
#include "world/camera/effects/free_cameras.h"

namespace world {

CameraMgr* CameraMgr::Instance()
{
    // Once the handle is empty, the next call adds a new manager to whatever is the main camera by
    // then.
    if (m_instance)
        return m_instance.Get();
    Camera* camera = Camera::Main();
    if (!camera) {
        Log::Error("CameraMgr: there is no main camera");
        return nullptr;
    }
    m_instance = &camera->Object().Add<CameraMgr>();
    m_instance->Init(*camera);
    return m_instance.Get();
}

void CameraMgr::Init(Camera& camera)
{
    // Set before the parent is tested, so GetCamera works without a parent too. The push and
    // animation handles then stay empty, and the methods that play them do nothing.
    m_mainCamera = &camera;
    GameObject* parent = Object().Parent();
    if (!parent)
        return Log::Error("CameraMgr: the main camera has no parent, so clips and pushes won't play");
    m_cameraPush = &parent->Add<ECCameraPush>();
    m_animation = &parent->GetOrAdd<Animation>();
}

void CameraMgr::Update(float dt)
{
    // Written as a negation so that a time that is not a number also counts as no shake.
    if (!(m_shakeTime > 0))
        return;
    // The radius is used before it shrinks, so the first frame has the full one. With an amount of
    // 3 and a reduction of 1 the radii are 3, 2, 1 and then 0 until the time runs out. The
    // reduction goes by frames but the time by seconds, so a higher frame rate calms the shake
    // sooner.
    PlaceNear(Transform(), m_originalPos, m_shakeAmount);
    m_shakeAmount = std::max(0.0f, m_shakeAmount - m_reduction);
    m_shakeTime -= dt;
    // Overrides the last random place, or the camera would stay off its position after the shake.
    if (m_shakeTime <= 0)
        Transform().SetLocalPosition(m_originalPos);
}

void CameraMgr::PlayCameraAnimation(AssetRef<AnimationClip> clip)
{
    if (!m_animation || !clip)
        return;
    m_animation->AddClip(clip, clip->Name());
    m_animation->Play(clip->Name());
}

void CameraMgr::PlayCameraShake(float shakeTime, float reduction, float shakeAmount)
{
    // Only stores the values; the camera first moves at the next Update.
    m_shakeTime = shakeTime;
    m_reduction = reduction;
    m_shakeAmount = shakeAmount;
    m_originalPos = Transform().LocalPosition();
}

void CameraMgr::PlayCameraPush(float stayTime, float increaseTime, float reductionTime, float increase, float reduction,
                               float pushAmount)
{
    if (m_cameraPush)
        m_cameraPush->PlayCameraPush(stayTime, increaseTime, reductionTime, increase, reduction, pushAmount);
}

void CameraMgr::Reset()
{
    // Without a parent, local zero would be the world's origin. The stored position is used only
    // during a shake, as it is out of date otherwise.
    if (Object().Parent())
        Transform().SetLocalPosition({});
    else if (m_shakeTime > 0)
        Transform().SetLocalPosition(m_originalPos);
}

// Logs the error itself, so callers need only skip their work on null.
GameObject* CameraMgr::Grandparent() const
{
    GameObject* parent = Object().Parent();
    GameObject* grandparent = parent ? parent->Parent() : nullptr;
    if (!grandparent)
        Log::Error("CameraMgr: the main camera has no grandparent");
    return grandparent;
}

void CameraMgr::ResetParentPos(const engine::Transform& trans)
{
    if (GameObject* holder = Grandparent()) {
        holder->Transform().SetLocalPosition(trans.LocalPosition());
        holder->Transform().SetLocalRotation(trans.LocalRotation());
    }
}

void CameraMgr::SetCameraControllerEnabled(bool enable)
{
    GameObject* holder = Grandparent();
    // A grandparent without a controller is passed over without a log entry.
    if (auto* controller = holder ? holder->Get<CameraController>() : nullptr)
        controller->SetEnabled(enable);
}

void CameraMgr::PlayRadialBlurExr(float time, float blurspeed, float strength)
{
    if (!m_radialBlur)
        m_radialBlur = &Object().Add<effects::ImageEffectRadialBlur>();
    m_radialBlur->PlayRadialBlurExr(time, blurspeed, strength);
}

effects::VignetteUpdater& CameraMgr::VignettePlayer()
{
    if (!m_vignette) {
        // The vignette has to exist before its updater is added. One that is already on the object
        // is kept.
        Object().GetOrAdd<effects::Vignette>();   // the updater plays the object's first
        m_vignette = &Object().Add<effects::VignetteUpdater>();
    }
    return *m_vignette;
}

void CameraMgr::PlayVignette(float time, float speed, float r, float g, float b, float a, float darkness)
{
    VignettePlayer().Play({r, g, b, a}, time, speed, darkness);
}

void CameraMgr::PlayVignette2(float time, float speed, float r, float g, float b, float a, float darkness)
{
    VignettePlayer().Play2({r, g, b, a}, time, speed, darkness);
}

}   // namespace world
