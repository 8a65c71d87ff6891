/*
 * Steers the host by the stick or towards a point, and reports to the server through global script
 * functions. Both moves walk by way of the collider and then settle on the ground, and both
 * advance the one report timer in ECHostComponentInfo. The stick move reports a place slightly
 * ahead and goes on until it is removed; the auto move reports where it stands and ends at its
 * destination or when it gets no nearer. Reports run script code that may restart a move, so the
 * state must be in order before they are sent.
 */
#include "entities/movement/steered_moves.h"

#include "engine/core/scene/scene.h"
#include "engine/render/shaders/shader.h"
#include "entities/collision/custom_collider_component.h"
#include "entities/ec_object_component.h"
#include "entities/movement/ec_host_component_info.h"
#include "entities/movement/motion.h"
#include "ui/controls/virtual_joystick.h"

namespace entities {

namespace {

constexpr float forecastSeconds = 0.1f;
// Serves twice: as the distance at which a move counts as arrived from the start, and as the
// tolerance at its end.
constexpr float nearDestination = 0.2f;

// Flattens the camera's axes, so pushing the stick up leads away from the camera whatever its
// tilt. Without a camera the direction is zero.
Vector3 DirectionOfStick(const ui::VirtualJoystick& joystick)
{
    const GameObject* camera = Scene::Find("/Main Camera Root/Main Camera");
    if (!camera || !camera->Get<Camera>())
        return {};
    const Vector2 axis = joystick.JoystickAxis();
    return Horizontal(camera->Transform().Forward()) * axis.y + Horizontal(camera->Transform().Right()) * axis.x;
}

void SendPlayerMove(const Vector3& position, const Vector3& facing)
{
    script::CallGlobal("SendPlayerMove", position.x, position.y, position.z, ECUtility::AngleToFloat(facing));
}

/// Nothing without a collider.
void Walk(ECObjectComponent& host, CustomColliderComponent* collider, const Vector3& toPos)
{
    if (!collider || !IsFinite(toPos))
        return;
    collider->HostHeroTryMoveToInQ7(toPos);
    // Starts from where the collider has left the host, which may be short of toPos.
    Place(host.Transform(), ECUtility::ToGround(&host, host.Object().Position()).position);
}

}   // namespace

Vector3 ECHPJoystickMoveBehavior::StickDirection()
{
    const ui::VirtualJoystick* joystick = ui::VirtualJoystick::Main();
    return joystick ? DirectionOfStick(*joystick) : Vector3{};
}

void ECHPJoystickMoveBehavior::SetData(float speed, bool hardToTurn, float dt)
{
    if (!m_Trans)
        return;
    m_Animator = m_Trans->Object().GetInChildren<Animator>();
    m_stHostBoxCom = m_Trans->Object().Get<CustomColliderComponent>();
    m_forwardSpeed = speed;
    m_bHardToTurn = hardToTurn;
    if (!ECHostComponentInfo::MOVE_BY_SERVER)
        m_ECObj->Land();   // the start's report looks ahead from here
    InitForecastMove();
    // Without this step the first report would carry the place where the host stands, not one
    // ahead.
    ForecastMove(dt, m_Trans->Forward());
    if (!ECHostComponentInfo::MOVE_BY_SERVER)
        SyncPushMoveToServer(false);
}

bool ECHPJoystickMoveBehavior::Tick(float dt)
{
    if (!m_Trans)
        return false;
    ECHostComponentInfo::m_fSyncPushMoveTimer += dt;
    static const ShaderName obstacle("_Obstacle");   // plants bend away from it
    const Vector3 position = Position();
    Shader::Globals().SetVector(obstacle, {position.x, position.y, position.z, 1});

    const ui::VirtualJoystick* joystick = ui::VirtualJoystick::Main();
    if (!joystick)
        return false;
    const Vector3 moveDir = DirectionOfStick(*joystick);
    const Vector3 dir = m_bHardToTurn ? m_Trans->Forward() : moveDir;
    if (!ECHostComponentInfo::MOVE_BY_SERVER) {
        m_ECObj->Land();
        Walk(*m_ECObj, m_stHostBoxCom.Get(), Position() + dir * (m_forwardSpeed * dt));
    }
    ForecastMove(dt, moveDir);

    if (!ECHostComponentInfo::SyncTimer())
        return false;
    if (ECHostComponentInfo::MOVE_BY_SERVER)
        SyncPushDirToServer(dir);
    else
        SyncPushMoveToServer(false);
    return false;
}

// The closing report carries the true position, not the forecast, so that the server doesn't leave
// the host ahead of where it stopped.
void ECHPJoystickMoveBehavior::OnRemoved()
{
    if (!ECHostComponentInfo::MOVE_BY_SERVER)
        SyncPushMoveToServer(true);
}

void ECHPJoystickMoveBehavior::InitForecastMove()
{
    m_stNowForcastPos = Position();
    m_fForecastTimeOut = 0;
}

void ECHPJoystickMoveBehavior::ForecastMove(float dt, const Vector3& moveDir)
{
    // The forecast has a budget of time that each report renews. With ticks of 0.03 seconds it
    // takes four steps, to 0.12, and then waits; at speed 5 and a direction of length 1 that is
    // 0.6 units ahead.
    if (m_fForecastTimeOut >= forecastSeconds)
        return;
    m_fForecastTimeOut += dt;
    const Vector3 candidate = OnFloor(m_stNowForcastPos + Horizontal(moveDir) * (m_forwardSpeed * dt));
    // A step off the mesh is dropped though its time is spent, so the forecast stays at the last
    // walkable place.
    if (IsFinite(candidate) && IsWalkable(candidate))
        m_stNowForcastPos = candidate;
}

void ECHPJoystickMoveBehavior::SyncPushMoveToServer(bool bStop)
{
    if (foundation::ECDebug::IsClientMove || !m_ECObj || !m_Animator)
        return;
    // The script may remove or restart this move during the call. The forecast is begun again only
    // if the same run is still going on.
    const std::uint32_t run = Run();
    SendPlayerMove(bStop ? Position() : m_stNowForcastPos, Horizontal(m_Trans->Forward()));
    if (IsRunning(run))
        InitForecastMove();
    ECHostComponentInfo::Settle(bStop);
}

void ECHPJoystickMoveBehavior::SyncPushDirToServer(const Vector3& vDir)
{
    script::CallGlobal("SendPlayerMoveDir", vDir.x, vDir.y, vDir.z);
    ECHostComponentInfo::RestHostComponentInfo();
}

void ECHPAutoMoveBehavior::SetData(const Vector3& vDest, float s)
{
    m_vDest = vDest;
    m_fSpeed = s;
    m_ECObj->Land();
    m_vLastPos = Position();
    // On the very spot there is no way to take a direction from, so the host's own facing stands
    // in.
    Vector3 way = vDest != m_vLastPos ? vDest - m_vLastPos : m_Trans->Forward();
    way.y = 0;
    m_vDir = way.Normalized();
    m_fWay = way.Length();
    // The -1 is below any step, so the next tick goes straight to the arrival.
    m_fDist = Distance(m_vLastPos, vDest) < nearDestination ? -1 : m_fWay;
    Face(*m_Trans, m_vDir);
    m_stBoxCom = m_Trans->Object().Get<CustomColliderComponent>();
}

bool ECHPAutoMoveBehavior::Tick(float dt)
{
    ECHostComponentInfo::m_fSyncPushMoveTimer += dt;
    // Something other than this move has shifted the host, so direction and distance no longer
    // fit. This tick only plans anew.
    if (Distance(Position(), m_vLastPos) > 0.1f) {
        SetData(m_vDest, m_fSpeed);
        return false;
    }
    const float step = m_fSpeed * dt;
    if (step < m_fDist) {
        Walk(*m_ECObj, m_stBoxCom.Get(), Position() + m_vDir * step);
        m_vLastPos = Position();
        m_fDist -= step;   // before the report, in which scripts may start this move anew
        if (ECHostComponentInfo::SyncTimer())
            SyncPushMoveToServer();
        return false;
    }

    // The distance is walked, but units and walls may have held the host up.
    const float left = ECUtility::DistH(Position(), m_vDest).Length();
    // Example: after a way of 10 with steps of 0.5, the host was held up 4 units short. As 4 is
    // less than 9.5, a new move of 4 begins. If that one gains nothing, 4 isn't less than 3.5 and
    // the move ends where it stands. Each new start thus needs progress, and a wall can't keep the
    // move alive for ever.
    if (left < step + nearDestination) {
        Walk(*m_ECObj, m_stBoxCom.Get(), OnFloor(m_vDest));
    } else if (left < m_fWay - step) {
        SetData(m_vDest, m_fSpeed);   // on from here, as long as that brings it nearer
        return false;
    }
    SyncPushMoveToServer();
    return true;
}

void ECHPAutoMoveBehavior::SyncPushMoveToServer() const
{
    // From a place off the mesh nothing is sent, and the timer isn't reset here either.
    if (foundation::ECDebug::IsClientMove || !IsWalkable(Position()))
        return;
    SendPlayerMove(Position(), m_vDir);
    ECHostComponentInfo::RestHostComponentInfo();
}

}   // namespace entities
