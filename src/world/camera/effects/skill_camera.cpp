/*
 * Three effects for a camera's object: a push along the view, a shake, and a field-of-view tween.
 * The push and the shake are started by a call that fills in their fields and enables the
 * component; `Late` then counts the time and disables it at the end. Both remember a rest position
 * and compute each frame's place from that, not from the last frame's, so offsets don't pile up
 * and the end can restore the start. The field-of-view effect leaves the timing to its tween base
 * and supplies the value, the guard against overlapping runs and the rewind.
 */
#include "world/camera/effects/skill_camera.h"

#include "engine/maths/random.h"
#include "world/camera/camera_maths.h"

namespace world {

void PlaceNear(Transform& transform, const Vector3& centre, float radius)
{
    // A sum that is infinite or NaN is dropped, and the transform keeps the place it had.
    if (const Vector3 place = centre + GlobalRandom().InUnitSphere() * radius; IsFinite(place))
        transform.SetLocalPosition(place);
}

void ECCameraPush::Describe(ClassRecord<ECCameraPush>& c)
{
    c.Method("PlayCameraPush", &ECCameraPush::PlayCameraPush);
}

void ECCameraPush::PlayCameraPush(float stayTime, float increaseTime, float reductionTime, float increase,
                                  float reduction, float pushAmount)
{
    SetEnabled(true);
    // `Late` measures each offset from this position and puts the object back on it at the end.
    m_originalPos = Transform().Position();
    m_pushTime = 0;
    m_stayTime = stayTime;
    m_increaseTime = increaseTime;
    m_reductionTime = reductionTime;
    m_totalTime = stayTime + increaseTime + reductionTime;
    m_increasePow = increase;
    m_reductionPow = reduction;
    m_pushAmount = pushAmount;
}

// With 0.2 s up, 0.5 s stay, 0.3 s down and exponents of 2, the factor is (0.1 / 0.2)² = 0.25 at
// 0.1 s, 1 at 0.4 s and (0.15 / 0.3)² = 0.25 at 0.85 s. The strict comparisons skip a ramp of 0
// seconds, so its length is never a divisor.
void ECCameraPush::Late(float dt)
{
    m_pushTime += dt;
    float factor = 0;
    if (m_pushTime < m_increaseTime)
        factor = std::pow(m_pushTime / m_increaseTime, m_increasePow);
    else if (m_pushTime < m_increaseTime + m_stayTime)
        factor = 1;
    else if (m_pushTime < m_totalTime)
        factor = std::pow((m_totalTime - m_pushTime) / m_reductionTime, m_reductionPow);
    else
        SetEnabled(false);
    // In the last frame the component is already disabled, which selects the exact start position.
    // The forward axis is read anew in each frame, so the offset follows a turn of the object.
    Place(Transform(), IsEnabled() ? m_originalPos + Transform().Forward() * (m_pushAmount * factor) : m_originalPos);
}

void ECCameraShake::Describe(ClassRecord<ECCameraShake>& c)
{
    c.Field("camTransform", &ECCameraShake::camTransform);
    c.Field("animClip", &ECCameraShake::animClip);
    c.Field("delayTime", &ECCameraShake::delayTime);
    c.Field("shakeTime", &ECCameraShake::shakeTime);
    c.Field("shakeAmount", &ECCameraShake::shakeAmount);
    c.Field("reduction", &ECCameraShake::reduction);
    c.Field("MAXSHAKEAMOUT", &ECCameraShake::MAXSHAKEAMOUT);
    c.Method("Play", &ECCameraShake::Play);
    c.Method("Stop", &ECCameraShake::Stop);
}

void ECCameraShake::Created()
{
    if (!camTransform)
        camTransform = &Transform();
    originalPos = camTransform->LocalPosition();   // for a Stop before the first Play
    animation = &camTransform->Object().GetOrAdd<Animation>();
    animation->playAutomatically = false;
    SetEnabled(false);
}

// Taken on enabling and not in `Play`, so a `Play` during a running shake doesn't mistake a shaken
// position for the rest position.
void ECCameraShake::Enabled()
{
    if (camTransform)
        originalPos = camTransform->LocalPosition();
}

void ECCameraShake::Play(float delay, float time, float lossPerFrame, float amount, AssetRef<AnimationClip> clip,
                         float speed)
{
    animClip = std::move(clip);
    delayTime = delay;
    // A clip at speed 2 is over in half its time, so a `time` of 1 s becomes 0.5 s here.
    shakeTime = time / speed;
    shakeAmount = amount;
    reduction = lossPerFrame;
    if (animation && animClip) {
        const std::string& name = animClip->Name();
        if (!animation->GetClip(name))
            animation->AddClip(animClip, name);
        animation->clip = animClip;
        if (const auto state = animation->State(name))
            state->speed = speed;
        animation->Play(name);
    } else if (animation) {
        // A clip left from an earlier `Play` would otherwise go on moving the transform against
        // the random shake.
        animation->Stop();
    }
    SetEnabled(true);
}

void ECCameraShake::Stop()
{
    if (animation && animClip)
        animation->Stop();
    shakeTime = 0;
    if (camTransform)
        camTransform->SetLocalPosition(originalPos);
    SetEnabled(false);
}

void ECCameraShake::Late(float dt)
{
    // The frame that uses up the delay doesn't shake yet: 0.03 s at 0.02 s a frame lets two frames
    // pass, and the third one shakes.
    if (delayTime > 0) {
        delayTime -= dt;
        return;
    }
    // The negated test also ends the shake when one of the numbers is NaN. The amount counts for
    // clips too: with 0, a clip is stopped as soon as the delay is over.
    if (!(shakeTime > 0 && shakeAmount > 0) || !camTransform)
        return Stop();
    if (!animClip) {
        PlaceNear(*camTransform, originalPos, shakeAmount);
        // The loss is per frame, not per second: 0.7 with a loss of 0.01 is used up after about 70
        // frames, even if `shakeTime` has more left.
        shakeAmount = std::min(std::max(shakeAmount - reduction, 0.0f), MAXSHAKEAMOUT);
    }
    shakeTime -= dt;
}

void ECCameraFocus::Describe(ClassRecord<ECCameraFocus>& c)
{
    DescribeEnds(c);
    DescribeValue(c);
    c.Field("isFocusing", &ECCameraFocus::isFocusing);
    c.Field("target", &ECCameraFocus::target);
    c.Method("OnTweenFinish", &ECCameraFocus::OnTweenFinish);
    c.Static("Begin",
             [](Camera& camera, float seconds, float start, float end) { return &Begin(camera, seconds, start, end); });
}

ECCameraFocus& ECCameraFocus::Begin(Camera& target, float duration, float from, float to)
{
    if (auto* running = target.Object().Get<ECCameraFocus>(); running && running->isFocusing)
        return *running;

    auto& tween = UITweener::Begin<ECCameraFocus>(target.Object(), duration);
    // Must be set before `Sample` below, because `SetValue` does nothing without a target.
    tween.target = &target;
    tween.isFocusing = duration > 0;
    tween.from = from;
    tween.to = to;
    if (!tween.isFocusing) {
        tween.Sample(1, true);
        tween.SetEnabled(false);
    }
    tween.AddOnFinished({tween, &ECCameraFocus::OnTweenFinish});
    return tween;
}

// Rewinding brings back `from`; clearing the flag lets the next `Begin` start a new run.
void ECCameraFocus::OnTweenFinish()
{
    ResetToBeginning();
    isFocusing = false;
}

void ECCameraFocus::SetValue(const float& value)
{
    if (target)
        target->fieldOfView = value;
}

}   // namespace world
