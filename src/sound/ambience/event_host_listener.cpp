/*
 * Takes the position of the game camera's SoundListener and from there starts and stops ambient
 * zones and counts nearby emitters for the mix. An Update first subscribes to whatever has come
 * up, then handles zones, their debug mode and the mix, in that order and for one position.
 * Changes of the camera's follow distance arrive apart from this, through a callback, and go to
 * zones and background music.
 */
#include "sound/ambience/event_host_listener.h"

#include "engine/audio/listeners.h"
#include "engine/input/input.h"
#include "foundation/maths/vector_extension.h"
#include "world/camera/main_camera.h"

namespace sound {

using foundation::FloatExtension;

namespace {

Camera* GameCamera()
{
    const world::MainCamera* rig = world::MainCamera::Current();
    return rig ? rig->camera.Get() : nullptr;
}

}   // namespace

void EventHostListener::Describe(ClassRecord<EventHostListener>& c)
{
    using L = EventHostListener;
    c.Field("mixAudioDuration", &L::mixAudioDuration);
    c.Field("mixAudioObserveDisSqr", &L::mixAudioObserveDisSqr);
    c.Field("calcPeopleCntDuration", &L::calcPeopleCntDuration);
    c.Field("findRRate", &L::findRRate);
    c.Field("isDebugMode", &L::isDebugMode);
    c.Field("moveSpeed", &L::moveSpeed);
    c.Field("rotateSpeed", &L::rotateSpeed);
    c.Property("ListenerTransform", &L::ListenerTransform);
    c.Method("MakeRefreshListener", &L::MakeRefreshListener);
    c.Method("OnPlaySoundHdl", &L::OnPlaySoundHdl);
    c.Method("OnCameraDefaultFollowDisChange", &L::OnCameraDefaultFollowDisChange);
}

void EventHostListener::Subscribe()
{
    // Runs in every frame because the manager may come up after this object. The assignment is
    // reached just while no manager is held, so the same one doesn't get the callback twice.
    if (!m_manager && (m_manager = SoundEventMan::Instance()))
        m_manager->OnPlaySoundCallback.Add(this, &EventHostListener::OnPlaySoundHdl);
    // The rig is held weakly, so this link doesn't keep it alive; once it is gone, the next
    // current rig is taken.
    if (world::MainCamera* rig = world::MainCamera::Current(); rig && m_rig.expired()) {
        m_rig = rig->shared_from_this();
        rig->OnCameraDefaultFollowDisChange.Add(this, &EventHostListener::OnCameraDefaultFollowDisChange);
    }
}

void EventHostListener::Destroyed()
{
    // The callbacks point at this object, so they must be gone before it is, or a later call would
    // reach a dead listener.
    if (m_manager)
        m_manager->OnPlaySoundCallback.Remove(this, &EventHostListener::OnPlaySoundHdl);
    if (const auto rig = m_rig.lock())
        rig->OnCameraDefaultFollowDisChange.Remove(this, &EventHostListener::OnCameraDefaultFollowDisChange);
}

void EventHostListener::Update(float dt)
{
    Subscribe();
    // Comes before the checks below, so flying works even without a manager or a game camera.
    if (isDebugMode)
        Fly(dt);
    if (!m_manager || !GameCamera() || !ListenerTransform())
        return;
    const Vector3 position = m_stListener->Position();
    ObserveZones(position);
    // Zone events can set off scripts, and the manager may be gone after them.
    if (!m_manager)
        return;
    for (const Handle<AudioPlantingComponent>& zone : m_manager->m_arrAudioPlantingCom) {
        // A repeated value changes nothing in the zone, and zones that join the list later get the
        // mode this way too.
        if (zone)
            zone->SwitchDebugMode(isDebugMode);
    }
    CountMix(position);
}

Transform* EventHostListener::ListenerTransform()
{
    // The search through the camera's children runs just while no listener is held.
    if (const Camera* camera = GameCamera(); camera && !m_stListener) {
        if (const auto* listener = camera->Object().GetInChildren<SoundListener>())
            m_stListener = &listener->Transform();
    }
    return m_stListener.Get();
}

void EventHostListener::ObserveZones(const Vector3& position)
{
    // The exchange stands first so that a forced refresh is used up by this call even if the
    // listener has moved as well. While it stands still, a moved or new zone waits for such a
    // refresh.
    if (!std::exchange(m_bForceRefreshListener, false) && foundation::Vector3Extension::IsEqual(position, m_stPrePos))
        return;
    m_stPrePos = position;
    // By index: a bank that fails to load is logged, and scripts hear of that.
    for (std::size_t i = 0; m_manager && i < m_manager->m_arrAudioPlantingCom.size(); ++i) {
        // A copy of the handle, since the list may change during the calls below and a reference
        // into it could dangle.
        const Handle<AudioPlantingComponent> zone = m_manager->m_arrAudioPlantingCom[i];
        if (!zone)
            continue;
        if (zone->Contains(position)) {
            // Set before the event starts, so that it begins with the right value. An offset of 3,
            // 0, 4 gives 5 in 3D. Height counts in this distance, though not in Contains.
            zone->SetRTPCValue(zone->Is3D() ? Distance(position, zone->Transform().Position()) : 0);
            zone->MakeEventPlay();
        } else {
            zone->MakeEventStop();
        }
    }
}

void EventHostListener::CountMix(const Vector3& position)
{
    const bool isEarly = FloatExtension::IsLess(Time::Now() - m_fLastObserveMixAudioTime, mixAudioDuration);
    if (!std::exchange(m_bForceObserveMixAudio, false) && isEarly)
        return;
    m_fLastObserveMixAudioTime = Time::Now();
    for (const Handle<SoundEventExtend>& emitter : m_manager->GetSoundOneList()) {
        if (!emitter || !emitter->IsVaild() || emitter->MixAudioRTPCName.empty())
            continue;
        // The limit is a square as well: 100 stands for 10 units.
        const float squaredDistance = (emitter->Transform().Position() - position).SquaredLength();
        if (FloatExtension::IsLessOrEqual(squaredDistance, mixAudioObserveDisSqr))
            ++m_mapMixAudioRTPCTypeToCnt[emitter->MixAudioRTPCName];
    }
    // A parameter with nothing to count keeps its last value.
    for (auto& [name, count] : m_mapMixAudioRTPCTypeToCnt) {
        // Sends the count and clears it for the next round; three emitters in reach with the same
        // name send 3.
        if (count > 0)
            m_manager->SetRTPCValue(name, static_cast<float>(std::exchange(count, 0)));
    }
}

void EventHostListener::OnCameraDefaultFollowDisChange(float nowDis)
{
    if (!m_manager)
        return;
    for (const Handle<AudioPlantingComponent>& zone : m_manager->m_arrAudioPlantingCom) {
        // A 3D zone is left out because its parameter carries the listener's distance, which this
        // value would overwrite.
        if (zone && !zone->Is3D() && zone->cameraDisInfluence)
            zone->SetRTPCValue(nowDis);
    }
    if (m_manager->GetBgmSoundOne())
        m_manager->SetRTPCValue(SoundEventMan::BGM_CAMERA_DIS_RTPC, nowDis);
}

void EventHostListener::Fly(float dt)
{
    // Gives 1, 0 or -1; holding both keys cancels out.
    const auto axis = [](Key more, Key less) { return static_cast<float>(Input::IsHeld(more) - Input::IsHeld(less)); };
    engine::Transform& own = Transform();
    own.SetPosition(own.Position() + own.Forward() * (axis(Key::W, Key::S) * moveSpeed * dt));
    own.RotateAround(own.Position(), own.Up(), axis(Key::D, Key::A) * rotateSpeed * dt);
    if (Camera* camera = Camera::Main()) {
        // Both are read before the camera moves, because moving it would shift this object too if
        // it hangs below the camera.
        const Vector3 position = own.Position(), forward = own.Forward();
        camera->Transform().SetPosition(position);
        camera->Transform().SetForward(forward);
    }
}

}   // namespace sound
