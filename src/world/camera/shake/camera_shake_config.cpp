/*
 * Owns one shaker of each type and keeps them from overlapping: a start stops all of them first,
 * and a step goes to the first one found running. Stopping a shake can run an end action that
 * starts another, which is what `MakeRoom` deals with.
 */
#include "world/camera/shake/camera_shake_config.h"

namespace world {

void CameraShakeConfig::Describe(ClassRecord<CameraShakeConfig>& c)
{
    c.StaticProperty("Instance", &Instance);
    c.Property("InShakeState", &CameraShakeConfig::InShakeState);
    c.Method("GetCameraShakerByType", [](CameraShakeConfig& self, ShakerType type) {
        CameraShakerBase* shaker = self.GetCameraShakerByType(type);
        return shaker ? Permanent(*shaker) : nullptr;
    });
    c.Method("StartShake", &CameraShakeConfig::StartShake);
    c.Method("PostUpdate", &CameraShakeConfig::PostUpdate);
    c.Method("StopAllShaker", &CameraShakeConfig::StopAllShaker);
    c.Method("SetPauseStateForAllShaker", &CameraShakeConfig::SetPauseStateForAllShaker);
}

CameraShakeConfig& CameraShakeConfig::Instance()
{
    // Allocated once and never deleted, so pointers to its shakers stay valid until the program
    // ends.
    static CameraShakeConfig& config = *new CameraShakeConfig;
    return config;
}

CameraShakerBase* CameraShakeConfig::GetCameraShakerByType(ShakerType type)
{
    // The cast turns a negative number into a huge index, so one comparison rejects both ends of
    // the range.
    const auto index = static_cast<std::size_t>(type);
    return index < m_shakers.size() ? m_shakers[index] : nullptr;
}

bool CameraShakeConfig::InShakeState() const
{
    return std::ranges::any_of(m_shakers, &CameraShakerBase::IsShaking);
}

void CameraShakeConfig::StartShake(ShakerType type, Handle<Camera> camera, Handle<GameObject> player,
                                   CameraShakerBase::Record data, std::function<void()> endCb, float passedTime,
                                   bool shakedByEdiror)
{
    CameraShakerBase* shaker = GetCameraShakerByType(type);
    if (!shaker)
        return;
    StopAllShaker();
    shaker->StartShake(camera, player, std::move(data), std::move(endCb), passedTime, shakedByEdiror);
}

void CameraShakeConfig::StopAllShaker()
{
    for (CameraShakerBase* shaker : m_shakers)
        shaker->StopShake();
}

void CameraShakeConfig::MakeRoom()
{
    constexpr int longestChain = 16;
    // One round may leave a new shake running, started by an end action, so the state is tested
    // again before each round.
    for (int i = 0; i < longestChain && InShakeState(); ++i)
        StopAllShaker();

    // A shake that restarts itself for ever gives way without its last end action.
    for (CameraShakerBase* shaker : m_shakers)
        shaker->m_fcEndCb = nullptr;
    StopAllShaker();
}

void CameraShakeConfig::SetPauseStateForAllShaker(bool isPaused)
{
    for (CameraShakerBase* shaker : m_shakers)
        shaker->SetPaused(isPaused);
}

Vector3 CameraShakeConfig::PostUpdate(float deltaTime, bool ignoreEditorShake)
{
    for (CameraShakerBase* shaker : m_shakers) {
        // A preview that is ignored isn't stepped either, so its time stands still here.
        if (shaker->IsShaking() && !(ignoreEditorShake && shaker->ShakedByEditor))
            return shaker->PostUpdate(deltaTime);
    }
    return {};
}

}   // namespace world
