#pragma once

#include "engine/animation/animation.h"
#include "engine/render/cameras/camera.h"
#include "engine/toolkit/tweens/value_tween.h"

// Short effects on a camera's own object, beside the rig's shakes.
namespace world {

using namespace engine;

/// One step of a random shake: any local position within a radius of `centre`.
void PlaceNear(Transform& transform, const Vector3& centre, float radius);

/// Pushes its object along its view and back. Disabled while it rests.
class ECCameraPush final : public Component
{
public:
    static void Describe(ClassRecord<ECCameraPush>& c);

    /// Goes `pushAmount` units ahead in `increaseTime` seconds, stays, and returns in `reductionTime`. `increase` and
    /// `reduction` are the exponents of the two ramps.
    void PlayCameraPush(float stayTime, float increaseTime, float reductionTime, float increase, float reduction,
                        float pushAmount);

private:
    void Created() override { SetEnabled(false); }
    void Late(float dt) override;

    float m_stayTime = 0;   // seconds, as the next four
    float m_increaseTime = 0;
    float m_reductionTime = 0;
    float m_totalTime = 0;
    float m_pushTime = 0;   // since the push began
    float m_increasePow = 0;
    float m_reductionPow = 0;
    float m_pushAmount = 0;
    Vector3 m_originalPos;   // in the world
};

/// Shakes a transform's local position at random, or plays a clip on it. Disabled while it rests.
class ECCameraShake final : public Component
{
public:
    static void Describe(ClassRecord<ECCameraShake>& c);

    /// Lasts `time` / `speed` seconds after the delay. A clip, which may be none, starts at once. During a shake, the
    /// place to return to stays that of the first.
    void Play(float delay, float time, float lossPerFrame, float amount, AssetRef<AnimationClip> clip, float speed);
    void Stop();

    Handle<engine::Transform> camTransform;   // its own unless set
    Handle<Animation> animation;              // on `camTransform`
    AssetRef<AnimationClip> animClip;         // none: a random shake
    float delayTime = 0;                      // seconds left
    float shakeTime = 0;                      // seconds left
    float shakeAmount = 0.7f;                 // the radius, in units
    float reduction = 0.01f;                  // units of radius lost in each frame
    float MAXSHAKEAMOUT = 1;                  // the largest radius from the second frame on
    Vector3 originalPos;                      // local, as of the last enabling

private:
    void Created() override;
    void Enabled() override;
    void Late(float dt) override;
};

/// Tweens a camera's field of view, in degrees. When it has finished, the camera goes back to `from`.
class ECCameraFocus final : public ValueTween<float>
{
public:
    static void Describe(ClassRecord<ECCameraFocus>& c);

    ECCameraFocus() { from = 60; }

    /// Changes nothing while the camera's tween is focusing. With a duration of 0 or less it applies `to` and rests.
    static ECCameraFocus& Begin(Camera& target, float duration, float from, float to);
    void OnTweenFinish();

    float CurrentValue() override { return target ? target->fieldOfView : 60; }
    void SetValue(const float& value) override;

    bool isFocusing = false;
    Handle<Camera> target;
};

}   // namespace world
