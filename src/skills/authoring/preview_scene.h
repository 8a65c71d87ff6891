#pragma once

#include "engine/canvas/events/handlers.h"
#include "skills/authoring/player_entity.h"

#include <map>

namespace world {
class MainCameraController;
}

// What stands around the actors in a preview scene.
namespace skills {

/// The actors of the editor's preview scene, by ids that count from 1 and are never used again.
class PlayerMgr
{
public:
    static void Describe(ClassRecord<PlayerMgr>& c);

    static PlayerMgr& GetInstance();

    std::int64_t AddPlayerEntity(const std::string& name);
    /// Destroys the actor. An unknown id does nothing.
    void DeletaPlayerEntityById(std::int64_t id);
    Actor GetPlayerEntityById(std::int64_t id) const;
    void Update();
    /// Actors have nothing to do in a physics step.
    void FixedUpdate() {}

private:
    std::int64_t m_id = 0;
    std::map<std::int64_t, Actor> m_players;
};

/// Drives the editor's preview scene, at 30 frames a second.
class SkillEditorScene final : public Component
{
public:
    static void Describe(ClassRecord<SkillEditorScene>& c);

    /// Called once when the application quits.
    static std::function<void()>& QuitAction();

private:
    void Start() override;
    void Fixed(float) override { PlayerMgr::GetInstance().FixedUpdate(); }
    void Update(float) override { PlayerMgr::GetInstance().Update(); }
    void Quitting() override;
};

/// Moves a preview camera as the game's follow camera moves.
class PlayerCamController final : public Component
{
public:
    static void Describe(ClassRecord<PlayerCamController>& c);

    /// Made out of the fields below at the start, or by the first call before it.
    const std::shared_ptr<world::MainCameraController>& cameraController();

    Handle<engine::Transform> _target;
    float _minPitch = -10;   // degrees
    float _maxPitch = 75;
    float _maxFollowDistance = 10;
    float _minFollowistance = 2;

private:
    void Start() override { cameraController(); }
    void Update(float dt) override;

    std::shared_ptr<world::MainCameraController> _cameraController;
};

/// The controls of a scene without the game's scripts: a knob, a surface that turns the camera, and buttons that lock
/// it or load other scenes. Scenes bind the handlers to controls with SkillEventRelay; derived classes move somebody.
class PreviewJoysticks : public Component
{
public:
    static void Describe(ClassRecord<PreviewJoysticks>& c);

    /// Loads the scene that the name of the selected control stands for.
    void OnClickLoadScene();
    void OnDragDirBtnBegin() { _onDrag = true; }
    void OnDragDirBtn(const PointerEventData& event);
    virtual void OnDragDirBtnEnd() { _onDrag = false; }
    void OnDragCamDir(const PointerEventData& event);
    /// Lock and unlock the camera's yaw, pitch and zoom.
    void ChangeTo2d() { LockCamera(true); }
    void ChangeTo3d() { LockCamera(false); }

    float _speed = 10;                   // units a second
    Handle<engine::Transform> _dirBtn;   // the knob: at rest at its parent's origin, on a canvas without a camera
    Handle<PlayerCamController> _camController;

protected:
    /// x to the right, z ahead.
    static constexpr std::pair<Key, Vector3> DirectionKeys[] = {
        {Key::W, {0, 0, 1}}, {Key::A, {-1, 0, 0}}, {Key::S, {0, 0, -1}}, {Key::D, {1, 0, 0}}};

    PreviewJoysticks() = default;
    void Start() override;

    /// A frame's part of the knob's way home, unless it is dragged.
    void EaseKnobBack(float dt);
    /// On the ground, from x to the camera's right and z away from it.
    Vector3 AsCameraSees(const Vector3& direction) const;

    Vector3 _moveDir;   // of the knob's last drag
    bool _onDrag = false;

private:
    void LockCamera(bool locked);

    Vector3 _dirBtnOriPos;   // in the knob's parent, so that it follows the size of the window
};

/// Moves its object along its own forward axis for a time.
class PlayerMove final : public Component
{
public:
    static void Describe(ClassRecord<PlayerMove>& c) { c.Method("Play", &PlayerMove::Play); }

    /// `startTime`: seconds until it begins; `time`: seconds that it takes.
    void Play(float distance, float time, float startTime, bool isForward);

private:
    void Update(float dt) override;

    bool m_isForward = true;
    float m_speed = 0;       // units a second
    float m_startTime = 0;   // game time; 0 while there is no move
    float m_endTime = 0;
};

/// How the editor moves a player and an enemy during a preview. Seconds and units.
struct SkillMoveData
{
    static void Describe(ClassRecord<SkillMoveData>& c);

    float PlayerActDelay = 0;
    float PlayerMoveDistance = 0;
    float PlayerMoveStartTime = 0;
    float PlayerMoveTime = 0;
    float EnemyActDelay = 0;
    float EnemyMoveDistance = 0;
    float EnemyMoveStartTime = 0;
    float EnemyMoveTime = 0;
    float Distance = 0;
};

}   // namespace skills
