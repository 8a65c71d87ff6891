#pragma once

#include "effects/image/blur/radial_blur.h"
#include "effects/image/color/vignette.h"
#include "world/camera/effects/skill_camera.h"

namespace world {

/// Plays the camera effects of skill acts, on the main camera's object. Clips and pushes move the camera's parent; the
/// parent of that carries the free-fly controller. What needs a missing one of these is skipped, with an error in the log.
class CameraMgr final : public Component
{
public:
    static void Describe(ClassRecord<CameraMgr>&) {}

    /// Added on first use. Null, with an error in the log, when there is no main camera to add it to.
    static CameraMgr* Instance();

    Camera* GetCamera() const { return m_mainCamera.Get(); }

    void PlayCameraAnimation(AssetRef<AnimationClip> clip);
    /// For `shakeTime` seconds within the radius `shakeAmount`, which loses `reduction` in each frame.
    void PlayCameraShake(float shakeTime, float reduction, float shakeAmount);
    /// See ECCameraPush.
    void PlayCameraPush(float stayTime, float increaseTime, float reductionTime, float increase, float reduction,
                        float pushAmount);
    /// Puts the camera where its parent is; without a parent, where it was before the present shake.
    void Reset();
    /// Gives the camera's grandparent the local position and rotation of `trans`.
    void ResetParentPos(const engine::Transform& trans);
    void SetCameraControllerEnabled(bool enable);

    /// See ImageEffectRadialBlur and VignetteUpdater, which are added when first needed.
    void PlayRadialBlurExr(float time, float blurspeed, float strength);
    void PlayVignette(float time, float speed, float r, float g, float b, float a, float darkness);
    void PlayVignette2(float time, float speed, float r, float g, float b, float a, float darkness);

private:
    void Init(Camera& camera);
    void Update(float dt) override;
    GameObject* Grandparent() const;
    effects::VignetteUpdater& VignettePlayer();

    inline static Handle<CameraMgr> m_instance;

    Handle<Animation> m_animation;
    Handle<effects::ImageEffectRadialBlur> m_radialBlur;
    Handle<effects::VignetteUpdater> m_vignette;
    Handle<Camera> m_mainCamera;
    float m_shakeTime = 0;     // seconds left
    float m_shakeAmount = 0;   // the present radius
    float m_reduction = 0;
    Vector3 m_originalPos;   // local
    Handle<ECCameraPush> m_cameraPush;
};

}   // namespace world
