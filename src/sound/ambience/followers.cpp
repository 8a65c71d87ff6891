/*
 * Keeps the listener and the sounds that follow an object in place, each frame, by overwriting
 * their positions in the Late step. The listener's place is worked out anew from the current
 * camera rig, with nothing kept between frames. A follower needs Build first, and then runs until
 * Clear or the loss of its target.
 */
#include "sound/ambience/followers.h"

#include "engine/core/log.h"
#include "world/camera/main_camera.h"

namespace sound {

namespace {

// A Late call that came before the camera's or the target's own move would read last frame's
// position, and the sound would trail by a frame.
constexpr int afterAllMoves = 1000;

}   // namespace

void AudioListenerDisController::Describe(ClassRecord<AudioListenerDisController>& c)
{
    c.Order(Step::Late, afterAllMoves);
    c.Field("heightWeightRate", &AudioListenerDisController::heightWeightRate);
}

void AudioListenerDisController::Late(float)
{
    const world::MainCamera* rig = world::MainCamera::Current();
    if (!rig || !rig->camera || !rig->CurCam())
        return Transform().SetLocalPosition({});

    const world::OrbitController* orbit = nullptr;
    if (rig->CamMode() == world::MainCamera::Follow)
        orbit = &rig->camMain;
    else if (rig->CamMode() == world::MainCamera::BigWorld)
        orbit = &rig->camBigWorldFreeView;
    // In other modes both values are 0, which puts the listener at the camera itself.
    const float pitch = orbit ? orbit->pitchDegree * DegToRad : 0;
    const float distance = orbit ? orbit->DefaultFollowDistance() : 0;

    const engine::Transform& eye = rig->camera->Transform();
    const Vector3 ahead = Vector3{eye.Forward().x, 0, eye.Forward().z}.Normalized();
    // With a pitch of 30 degrees, a distance of 10 and a rate of 1 the listener goes 8.66 ahead at
    // the camera's height; a rate of 0 also lowers it by 5.
    const float lowering = std::sin(pitch) * distance * (1 - heightWeightRate);
    Transform().SetPosition(eye.Position() + ahead * (std::cos(pitch) * distance) - Vector3::Up() * lowering);
}

void AudioFollowComponent::Describe(ClassRecord<AudioFollowComponent>& c)
{
    c.Order(Step::Late, afterAllMoves);
    c.Field("m_stFollowObj", &AudioFollowComponent::m_stFollowObj);
    c.Method("Build", &AudioFollowComponent::Build);
    c.Method("Clear", &AudioFollowComponent::Clear);
}

void AudioFollowComponent::Late(float)
{
    if (!m_bInit)
        return;
    if (m_stFollowObj)
        return Transform().SetPosition(m_stFollowObj->Position());
    Destroy(&Object());
    // Keeps a further call from destroying the object again.
    m_bInit = false;
}

void AudioFollowComponent::Build(GameObject* followObj)
{
    if (!followObj) {
        Destroy(&Object());
        return Log::Warning("尝试让一个音效跟随一个不存在的目标！");
    }
    m_stFollowObj = followObj;
    m_bInit = true;
}

void AudioFollowComponent::Clear()
{
    m_stFollowObj = nullptr;
    m_bInit = false;
}

}   // namespace sound
