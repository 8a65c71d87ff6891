/*
 * Walks a character by joystick or by keys, in two separate ways. In the first, the joystick's
 * events reach UpdateMove, which turns them into a world direction as the camera sees it; Move
 * then turns the object, moves the controller and picks the animation. The second polls keys and a
 * knob in its own Update and drives a CharacterController directly. The first way depends on
 * listeners, which must be removed from the same joystick they were added to.
 */
#include "devtools/trials/steering.h"

#include "engine/core/frame.h"
#include "foundation/movement/placing.h"

namespace devtools {

void ThirdPersonCharacterForTest::Describe(ClassRecord<ThirdPersonCharacterForTest>& c)
{
    using T = ThirdPersonCharacterForTest;
    c.Name("ThirdPersonCharacterForTest", "OzmicArtTest.PlayerTest.ThirdPersonCharacterForTest");
    c.Field("m_MoveSpeedMultiplier", &T::m_MoveSpeedMultiplier);
    c.Field("m_MovingTurnSpeed", &T::m_MovingTurnSpeed);
    c.Field("m_StationaryTurnSpeed", &T::m_StationaryTurnSpeed);
    c.Property("m_IsGrounded", &T::m_IsGrounded);
    c.Method("Move", &T::Move);
    c.Method("ApplyExtraTurnRotation", &T::ApplyExtraTurnRotation);
    c.Method("HandleGroundedMovement", &T::HandleGroundedMovement);
    c.Method("UpdateAnimator", &T::UpdateAnimator);
}

void ThirdPersonCharacterForTest::Start()
{
    m_IsGrounded = true;
    m_Controller = Object().Get<CharacterController>();
    m_Animator = Object().Get<Animator>();
    m_Actions = Object().Get<entities::ActionComponent>();
}

void ThirdPersonCharacterForTest::Move(Vector3 move)
{
    // A NaN would get into the object's rotation and spoil every later turn.
    if (!IsFinite(move))
        return;
    // Cut to length 1 for turning only: (3, 0, 4) counts as (0.6, 0, 0.8), while (0, 0, 0.5)
    // stays. It is taken before the object turns below. HandleGroundedMovement gets the uncut
    // world vector, which the turn doesn't affect.
    const Vector3 local = Transform().InverseTransformDirection(move / std::max(move.Length(), 1.0f));
    // Of two zeros, which may be negative ones, the arc tangent is anything up to half a turn.
    m_TurnAmount = local.x == 0 && local.z == 0 ? 0 : std::atan2(local.x, local.z);
    m_ForwardAmount = local.z;
    ApplyExtraTurnRotation();
    HandleGroundedMovement(move);
    UpdateAnimator(local);
}

void ThirdPersonCharacterForTest::ApplyExtraTurnRotation()
{
    // The turn slows down as the angle closes. With the defaults, a full move straight to the
    // right has a forward amount of 0 and 1.57 radians to go, so it begins at about 283 degrees a
    // second.
    const float turnSpeed = Lerp(m_StationaryTurnSpeed, m_MovingTurnSpeed, m_ForwardAmount);
    Transform().Rotate({0, m_TurnAmount * turnSpeed * Time::Delta(), 0});
}

void ThirdPersonCharacterForTest::HandleGroundedMovement(const Vector3& move)
{
    if (m_Controller)
        m_Controller->SimpleMove(move * m_MoveSpeedMultiplier);
}

void ThirdPersonCharacterForTest::UpdateAnimator(const Vector3& local)
{
    // Only a zero move brings "@idle" back, which is why OnJoyMoveEnd sends one.
    if (m_Actions)
        m_Actions->PlayAnimation(local == Vector3() ? "@idle" : "@run01");
}

void ThirdPersonUserControlForTest::Describe(ClassRecord<ThirdPersonUserControlForTest>& c)
{
    using T = ThirdPersonUserControlForTest;
    c.Name("ThirdPersonUserControlForTest", "OzmicArtTest.PlayerTest.ThirdPersonUserControlForTest");
    c.Field("m_InputManager", &T::m_InputManager);
    c.Method("Init", &T::Init);
    c.Method("OnJoyMove", &T::OnJoyMove);
    c.Method("OnJoyMoveEnd", &T::OnJoyMoveEnd);
    c.Method("UpdateMove", &T::UpdateMove);
}

void ThirdPersonUserControlForTest::Start()
{
    // Looked up once. Without a camera, UpdateMove falls back to the world's axes.
    if (const Camera* camera = Camera::Main()) {
        m_Cam = &camera->Transform();
    } else {
        Log::Write(LogKind::Warning,
                   "Warning: no main camera found. Third person character needs a Camera tagged \"MainCamera\", for "
                   "camera-relative controls.",
                   Object().Name());
    }
    m_Character = Object().Get<ThirdPersonCharacterForTest>();
    Init();
}

void ThirdPersonUserControlForTest::Disabled()
{
    // Comes before StopListening, which empties `m_joystick`.
    if (m_joystick)
        m_joystick->onMoveEnd->Clear();
    StopListening();
}

void ThirdPersonUserControlForTest::Init()
{
    // Makes repeated calls harmless: with two listeners, the character would be moved twice in
    // each frame.
    StopListening();
    if (!m_InputManager || !m_InputManager->Joystick)
        return;
    // Kept apart from `m_InputManager`, whose joystick may be exchanged before the listeners are
    // removed.
    m_joystick = m_InputManager->Joystick;
    m_moveListener = m_joystick->onMove->Add([self = Handle(this)](Vector2 mov) {
        if (self)
            self->OnJoyMove(mov);
    });
    m_endListener = m_joystick->onMoveEnd->Add([self = Handle(this)] {
        if (self)
            self->OnJoyMoveEnd();
    });
}

void ThirdPersonUserControlForTest::StopListening()
{
    if (const Handle<ScreenJoystick> joystick = std::exchange(m_joystick, {})) {
        joystick->onMove->Remove(m_moveListener);
        joystick->onMoveEnd->Remove(m_endListener);
    }
}

void ThirdPersonUserControlForTest::UpdateMove(float h, float v)
{
    if (m_Cam) {
        // Flattened, so that a camera that looks down doesn't steer the character into the ground.
        m_CamForward = foundation::Horizontal(m_Cam->Forward());
        m_Move = v * m_CamForward + h * m_Cam->Right();
    } else {
        m_Move = {h, 0, v};
    }
    if (Input::IsHeld(Key::LeftShift))
        m_Move *= 0.5f;
    if (m_Character)
        m_Character->Move(m_Move);
}

void Joysticks::Describe(ClassRecord<Joysticks>& c)
{
    c.Parent<PreviewJoysticks>();
    c.Field("_agent", &Joysticks::_agent);
}

void Joysticks::Update(float dt)
{
    constexpr float knobSpeed = 10;   // units a second, whatever `_speed` is
    // Before the check for an agent, so the knob returns even without one.
    EaseKnobBack(dt);
    if (!_agent)
        return;
    for (const auto& [key, direction] : DirectionKeys) {
        if (Input::IsHeld(key))
            _agent->SimpleMove(AsCameraSees(direction) * _speed);
    }
    if (_onDrag)
        _agent->SimpleMove(AsCameraSees(_moveDir) * knobSpeed);
    // A zero vector has no direction to face, so the character then keeps its own.
    if (const Vector3 ahead = AsCameraSees(Vector3::Forward()); ahead != Vector3())
        _agent->Transform().SetForward(ahead);
}

}   // namespace devtools
