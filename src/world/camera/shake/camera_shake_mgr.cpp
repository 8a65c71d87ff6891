#include "world/camera/shake/camera_shake_mgr.h"

#include "engine/core/log.h"
#include "foundation/maths/float_extension.h"

namespace world {

namespace {

constexpr float testCircleRadius = 1;

}   // namespace

CameraState CameraState::Of(const Camera& camera)
{
    return {camera.Transform().Position(), camera.Transform().Rotation(), camera.fieldOfView};
}

void CameraState::ApplyTo(Camera& camera) const
{
    camera.Transform().SetPositionAndRotation(position, rotation);
    camera.fieldOfView = fov;
}

void CameraShakeMgr::Describe(ClassRecord<CameraShakeMgr>& c)
{
    c.StaticProperty("Instance", &Instance);
    c.StaticField("TestCameraFlag", &TestCameraFlag);
    c.Property("IsShaking", &CameraShakeMgr::IsShaking);
    c.Property("CameraStateStackIsEmpty", &CameraShakeMgr::CameraStateStackIsEmpty);
    c.Method("StartShake", &CameraShakeMgr::StartShake);
    c.Method("SetPaused", &CameraShakeMgr::SetPaused);
}

CameraShakeMgr& CameraShakeMgr::Instance()
{
    static CameraShakeMgr& manager = *new CameraShakeMgr;
    return manager;
}

void CameraShakeMgr::StartShake(Camera* camera, GameObject* player, Record data, float havePassedTime)
{
    if (!camera || !data)
        return;
    m_camera = camera;
    m_player = player;
    m_elapsed = foundation::FloatExtension::ClampToAboveZero(havePassedTime);
    m_sinceJolt = 0;
    m_shaking = true;
    m_paused = false;
    m_before = CameraState::Of(*camera);
    Take(std::move(data));
}

void CameraShakeMgr::Take(Record data)
{
    m_data = std::move(data);
    m_isRandom = m_data->is_random_factor;
    m_amplitude = m_data->amplitude;
    m_sign = 1;
    UpdateAxes();
}

void CameraShakeMgr::UpdateAxes()
{
    m_axes.Choose(m_data->coordinate_type, m_camera.Get(), m_player.Get());
}

float CameraShakeMgr::Length() const
{
    return foundation::SkillBasicHelper::TickToTime(m_data->shake_length);
}

void CameraShakeMgr::SetPaused(bool paused)
{
    if (m_shaking)
        m_paused = paused;
}

Vector3 CameraShakeMgr::PostUpdate(float fDeltaT)
{
    if (!m_camera || !m_shaking || m_paused)
        return {};
    m_elapsed += fDeltaT;
    m_sinceJolt += fDeltaT;
    if (IsGreater(m_elapsed, Length())) {
        StopShake();
        return {};
    }
    if (!IsGreater(m_sinceJolt, 1 / m_data->frequency))
        return {};

    m_sinceJolt = 0;
    m_camera->fieldOfView = m_before.fov;
    return NextJolt().ApplyTo(m_camera.Get());
}

ShakeStep CameraShakeMgr::NextJolt()
{
    m_sign = -m_sign;
    UpdateAxes();
    ShakeStep jolt = Jolt(*m_data, m_amplitude, m_isRandom, m_sign, m_axes);
    jolt.fov = FovKick(*m_data, m_isRandom, m_sign);
    return jolt;
}

void CameraShakeMgr::StopShake()
{
    m_data = nullptr;
    m_elapsed = 0;
    m_shaking = false;
    if (m_camera)
        m_before.ApplyTo(*m_camera);
}

void CameraShakeMgr::ForceStopShake()
{
    if (m_shaking)
        StopShake();
}

void CameraShakeMgr::ForceUpdateCamera(int nowShakeTickCnt, Record data, Camera* camera, GameObject* player,
                                       const CameraState& initState)
{
    if (!camera || !data || std::exchange(m_iLastShakeTickCnt, nowShakeTickCnt) == nowShakeTickCnt)
        return;
    m_camera = camera;
    m_player = player;
    initState.ApplyTo(*camera);
    InitRoundShakeData(std::move(data));

    float age = (static_cast<float>(nowShakeTickCnt) - static_cast<float>(m_data->trigger_frame)) / 30;
    const float period = TestCameraFlag ? ShakeCatchUpStep : 1 / m_data->frequency;
    if (IsGreater(age, Length()) || period <= 0)
        return;
    for (int i = 0; IsGreaterOrEqual(age, period) && i < MostShakeCatchUpSteps; ++i, age -= period) {
        // The kicks of the field of view add up.
        const ShakeStep jolt = NextJolt();
        if (TestCameraFlag) {
            ShakeForRound();
            ShakeStep{{}, {}, jolt.fov}.ApplyTo(camera);
        } else {
            jolt.ApplyTo(camera);
        }
    }
}

void CameraShakeMgr::InitRoundShakeData(Record data)
{
    if (data)
        Take(std::move(data));
    m_circle = ShakeCircle(testCircleRadius);
}

Vector3 CameraShakeMgr::ShakeForRound()
{
    if (!m_data)
        return {};
    const ShakeAxes before = m_axes;
    UpdateAxes();
    return m_circle.Step(m_data->frequency, testCircleRadius, before, m_axes).ApplyTo(m_camera.Get());
}

void CameraShakeMgr::PushCameraState(const CameraState& state)
{
    if (m_savedState)
        Log::Error("On CameraShakeMgr: 不允许在状态栈中存入复数个数据！请检查逻辑");
    else
        m_savedState = state;
}

std::optional<CameraState> CameraShakeMgr::PopCameraState(bool popTop)
{
    if (!m_savedState)
        Log::Error("On PopCameraPos: 逻辑有错！");
    return popTop ? std::exchange(m_savedState, std::nullopt) : m_savedState;
}

bool CameraShakeMgr::IsGreaterOrEqual(float a, float b)
{
    return a >= b || b - a < foundation::EPS::STRONG * std::max(std::abs(a), std::abs(b));
}

}   // namespace world
