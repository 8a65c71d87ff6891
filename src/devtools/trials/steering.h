#pragma once

#include "devtools/trials/screen_controls.h"
#include "engine/animation/animator.h"
#include "engine/physics/character_controller.h"
#include "entities/animation/action_component.h"
#include "skills/authoring/preview_scene.h"

// Two ways to walk through a scene without the game's scripts.
namespace devtools {

/// Turns and moves its object, and plays the actions "@idle" and "@run01". Uses the CharacterController and the
/// ActionComponent beside it, where there are any.
class ThirdPersonCharacterForTest final : public Component
{
public:
    static void Describe(ClassRecord<ThirdPersonCharacterForTest>& c);

    /// For this frame. `move`: the direction in the world; length 1 is the full speed, and more is faster still.
    void Move(Vector3 move);
    void ApplyExtraTurnRotation();
    void HandleGroundedMovement(const Vector3& move);
    void UpdateAnimator(const Vector3& local);

    float m_MoveSpeedMultiplier = 8;   // units a second
    // Degrees a second for each radian that is left to turn.
    float m_MovingTurnSpeed = 360;
    float m_StationaryTurnSpeed = 180;

private:
    void Start() override;

    Handle<CharacterController> m_Controller;
    Handle<Animator> m_Animator;
    Handle<entities::ActionComponent> m_Actions;
    bool m_IsGrounded = false;
    float m_TurnAmount = 0;   // radians
    float m_ForwardAmount = 0;
};

/// Steers the ThirdPersonCharacterForTest beside it by a joystick, as the main camera sees it. Left Shift halves the
/// speed.
class ThirdPersonUserControlForTest final : public Component
{
public:
    static void Describe(ClassRecord<ThirdPersonUserControlForTest>& c);

    /// Listens to the joystick. Called at the start; call it again after the component was disabled.
    void Init();
    void OnJoyMove(Vector2 mov) { UpdateMove(mov.x, mov.y); }
    void OnJoyMoveEnd() { UpdateMove(0, 0); }
    /// `h` to the right, `v` ahead.
    void UpdateMove(float h, float v);

    Handle<InputManager> m_InputManager;

private:
    void Start() override;
    /// Also removes everybody else's listeners of the joystick's move end.
    void Disabled() override;

    void StopListening();

    Handle<ThirdPersonCharacterForTest> m_Character;
    Handle<engine::Transform> m_Cam;
    Vector3 m_CamForward;
    Vector3 m_Move;
    Handle<ScreenJoystick> m_joystick;   // that it listens to
    EventBase::Token m_moveListener = 0;
    EventBase::Token m_endListener = 0;
};

/// Walks a character by a knob and by the keys W, A, S and D, which add up. The character faces where the camera looks.
class Joysticks final : public skills::PreviewJoysticks
{
public:
    static void Describe(ClassRecord<Joysticks>& c);

    Handle<CharacterController> _agent;

private:
    void Update(float dt) override;
};

}   // namespace devtools
