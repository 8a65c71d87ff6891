/*
 * Keeps the preview's actors, follows them with a camera, and turns clicks and drags into camera
 * turns, directions and scene changes. SkillEditorScene updates PlayerMgr each frame, and
 * PlayerMgr updates its actors. PreviewJoysticks reaches the camera through PlayerCamController,
 * whose controller is made on first use: drags only set target angles there, and the camera moves
 * when the controller next ticks. PlayerMove works by itself, from game time, once Play has set
 * its start and end.
 */
#include "skills/authoring/preview_scene.h"

#include "engine/assets/template.h"
#include "engine/canvas/events/event_system.h"
#include "engine/core/frame.h"
#include "foundation/movement/placing.h"
#include "skills/authoring/usable_numbers.h"
#include "world/camera/controllers/main_camera_controller.h"

namespace skills {

namespace {

constexpr float knobReach = 100;          // pixels
constexpr float knobReturnRate = 10;      // of the way left, a second
constexpr float degreesPerPixel = 0.1f;   // of a drag that turns the camera

// Ties the name of a button's object to the scene it loads. With resetsCamera the main camera is
// also put at the origin after loading.
struct SceneButton
{
    std::string_view button;
    std::string_view scene;
    bool resetsCamera = false;
};
// Names are compared exactly, so a button renamed in a scene must be renamed here too, or its
// click does nothing.
constexpr SceneButton sceneButtons[] = {
    {"Button_OriOne", "OriOne"},
    {"Button_OriOne&LOD", "OriOne&LOD"},
    {"Button_OriOne&LOD&Occlusion", "OriOne&LOD&Occlusion"},
    {"Button_OriOne&StaticBatching", "OriOne&StaticBatching"},
    {"Button_MutiScene", "MutiSceneLoader", true},
};

}   // namespace

void PlayerMgr::Describe(ClassRecord<PlayerMgr>& c)
{
    c.StaticProperty("GetInstance", [] { return Permanent(GetInstance()); });
    c.Method("AddPlayerEntity", &PlayerMgr::AddPlayerEntity);
    c.Method("DeletaPlayerEntityById", &PlayerMgr::DeletaPlayerEntityById);
    c.Method("GetPlayerEntityById", &PlayerMgr::GetPlayerEntityById);
    c.Method("Update", &PlayerMgr::Update);
    c.Method("FixedUpdate", &PlayerMgr::FixedUpdate);
}

// Made at the first call and never deleted, so no actor is destroyed during the exit of the
// process, when other static objects may already be gone.
PlayerMgr& PlayerMgr::GetInstance()
{
    static PlayerMgr& instance = *new PlayerMgr;
    return instance;
}

// The actor is built before the id is raised, so a constructor that throws uses up no id. A
// missing template still gives an actor, with an empty model, and an id.
std::int64_t PlayerMgr::AddPlayerEntity(const std::string& name)
{
    Actor actor = std::make_shared<PlayerEntity>(name);
    m_players.emplace(++m_id, std::move(actor));
    return m_id;
}

// The entry leaves the map before Destroy runs, so a lookup or a second deletion from within finds
// nothing. Whoever still holds the Actor keeps a valid object whose model is gone. After ids 1 and
// 2, deleting 2 makes the next id 3.
void PlayerMgr::DeletaPlayerEntityById(std::int64_t id)
{
    if (auto removed = m_players.extract(id))
        removed.mapped()->Destroy();
}

Actor PlayerMgr::GetPlayerEntityById(std::int64_t id) const
{
    const auto found = m_players.find(id);
    return found == m_players.end() ? nullptr : found->second;
}

// Goes in the order of ids, which is the order of adding. An actor must not be deleted from inside
// its own Update, since the loop still stands on its entry.
void PlayerMgr::Update()
{
    for (const auto& [id, actor] : m_players)
        actor->Update();
}

void SkillEditorScene::Describe(ClassRecord<SkillEditorScene>& c)
{
    // Replaces the action set before; there is only one.
    c.Static("set_QuitAction", [](std::function<void()> action) { QuitAction() = std::move(action); });
}

std::function<void()>& SkillEditorScene::QuitAction()
{
    static auto& action = *new std::function<void()>;
    return action;
}

void SkillEditorScene::Start()
{
    Time::SetTargetFrameRate(30);
}

void SkillEditorScene::Quitting()
{
    // Takes the action out before calling it, which is what keeps it to one call even if quitting
    // is reported again. An empty action is skipped, as calling it would throw.
    if (const std::function<void()> action = std::exchange(QuitAction(), nullptr))
        action();
}

void PlayerCamController::Describe(ClassRecord<PlayerCamController>& c)
{
    c.Field("_target", &PlayerCamController::_target);
    c.Field("_minPitch", &PlayerCamController::_minPitch);
    c.Field("_maxPitch", &PlayerCamController::_maxPitch);
    c.Field("_maxFollowDistance", &PlayerCamController::_maxFollowDistance);
    c.Field("_minFollowistance", &PlayerCamController::_minFollowistance);
    // Reading this property can be the first call, and then it makes the controller from the
    // fields as they are at that moment.
    c.Property("cameraController", &PlayerCamController::cameraController);
}

// The limits are copied once, when the controller is made. Changing _minPitch or the other numbers
// afterwards does not reach it; set them on the controller instead.
const std::shared_ptr<world::MainCameraController>& PlayerCamController::cameraController()
{
    if (!_cameraController) {
        _cameraController = std::make_shared<world::MainCameraController>();
        _cameraController->SetMinPitch(_minPitch);
        _cameraController->SetMaxPitch(_maxPitch);
        _cameraController->SetMaxFollowDistance(_maxFollowDistance);
        _cameraController->SetMinFollowistance(_minFollowistance);
        _cameraController->target = _target;
    }
    return _cameraController;
}

// The controller ticks first, so that the pose copied is this frame's. The test for IsDestroyed
// comes after the tick because the tick may run code that ends this component.
void PlayerCamController::Update(float dt)
{
    world::MainCameraController& controller = *cameraController();
    controller.OnLateTick(dt, {});
    if (const engine::Transform* rig = controller.transform(); rig && !IsDestroyed())
        Transform().SetPositionAndRotation(rig->Position(), rig->Rotation());
}

void PreviewJoysticks::Describe(ClassRecord<PreviewJoysticks>& c)
{
    c.Field("_speed", &PreviewJoysticks::_speed);
    c.Field("_dirBtn", &PreviewJoysticks::_dirBtn);
    c.Field("_camController", &PreviewJoysticks::_camController);
    // The two buttons and the plain names ChangeTo2d and ChangeTo3d lead to the same methods.
    c.Method("OnClick2dCamBtn", &PreviewJoysticks::ChangeTo2d);
    c.Method("OnClick3dCamBtn", &PreviewJoysticks::ChangeTo3d);
    c.Method("OnClickLoadScene", &PreviewJoysticks::OnClickLoadScene);
    c.Method("OnDragDirBtnBegin", &PreviewJoysticks::OnDragDirBtnBegin);
    c.Method("OnDragDirBtn", &PreviewJoysticks::OnDragDirBtn);
    c.Method("OnDragDirBtnEnd", &PreviewJoysticks::OnDragDirBtnEnd);
    c.Method("OnDragCamDir", &PreviewJoysticks::OnDragCamDir);
    c.Method("ChangeTo2d", &PreviewJoysticks::ChangeTo2d);
    c.Method("ChangeTo3d", &PreviewJoysticks::ChangeTo3d);
}

// A derived class that overrides Start must call this one, or drags measure from the parent's
// origin instead of the knob's own place.
void PreviewJoysticks::Start()
{
    if (_dirBtn)
        _dirBtnOriPos = _dirBtn->LocalPosition();
}

// Covers a share of the remaining way each frame, so the knob slows down as it nears its parent's
// origin. At 30 frames a second the share is 10 / 30, a third: from 90 away it goes to 60, then to
// 40.
void PreviewJoysticks::EaseKnobBack(float dt)
{
    if (!_onDrag && _dirBtn)
        _dirBtn->SetLocalPosition(Lerp(_dirBtn->LocalPosition(), Vector3(), dt * knobReturnRate));
}

// Prefers the preview camera to the main one, and without either returns the direction unchanged.
// For a camera that looks along x, {0, 0, 1} becomes {1, 0, 0}. Normalizing keeps two keys held
// together, such as {1, 0, 1}, from being faster than one.
Vector3 PreviewJoysticks::AsCameraSees(const Vector3& direction) const
{
    const Component* camera = _camController ? static_cast<Component*>(_camController.Get()) : Camera::Main();
    if (!camera)
        return direction;
    const engine::Transform& view = camera->Transform();
    return (foundation::Horizontal(view.Forward()) * direction.z + foundation::Horizontal(view.Right()) * direction.x)
        .Normalized();
}

void PreviewJoysticks::OnClickLoadScene()
{
    const GameObject* selected = EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
    const auto found = selected ? std::ranges::find(sceneButtons, selected->Name(), &SceneButton::button) : nullptr;
    // Null means that nothing is selected, the end of the table that the selected object is no
    // scene button.
    if (!found || found == std::end(sceneButtons))
        return;
    LoadScene(found->scene);
    // Looked up only after loading, so it is the camera that is the main one by then.
    if (Camera* camera = Camera::Main(); camera && found->resetsCamera)
        camera->Transform().SetPosition({});
}

// With the knob's rest at (200, 200) and the pointer at (320, 360), the offset (120, 160) is 200
// long and its direction (0.6, 0.8). The knob stops 100 away, at (260, 280), and _moveDir becomes
// (0.6, 0, 0.8). The direction does not depend on how far the knob is pulled.
void PreviewJoysticks::OnDragDirBtn(const PointerEventData& event)
{
    if (!_dirBtn)
        return;
    const Vector3 rest = _dirBtn->Parent() ? _dirBtn->Parent()->TransformPoint(_dirBtnOriPos) : _dirBtnOriPos;
    const Vector2 offset = event.position - Vector2{rest.x, rest.y};
    const Vector2 direction = offset.Normalized();
    const Vector2 shift = direction * std::min(offset.Length(), knobReach);
    _dirBtn->SetPosition({rest.x + shift.x, rest.y + shift.y, 0});
    _moveDir = {direction.x, 0, direction.y};
}

// A drag of 50 pixels to the right lowers the target yaw by 5 degrees. The locks are not consulted
// here; they are the controller's.
void PreviewJoysticks::OnDragCamDir(const PointerEventData& event)
{
    if (!_camController)
        return;
    const auto controller = _camController->cameraController();
    controller->SetTargetYaw(controller->TargetYaw() - event.delta.x * degreesPerPixel);
    controller->SetTargetPitch(controller->TargetPitch() + event.delta.y * degreesPerPixel);
}

void PreviewJoysticks::LockCamera(bool locked)
{
    if (!_camController)
        return;
    world::MainCameraController& controller = *_camController->cameraController();
    controller.lockYaw = controller.lockPitch = controller.lockZoom = locked;
}

// Replaces a move that is still waiting or running. At game time 10, a distance of 6 in 2 seconds
// after a wait of 1 gives speed 3, start 11 and end 13. A time of 0 gives speed 0 instead of a
// division by zero, and the move ends at its first due Update.
void PlayerMove::Play(float distance, float time, float startTime, bool isForward)
{
    m_isForward = isForward;
    m_speed = time > 0 ? distance / time : 0;
    m_startTime = Time::Now() + startTime;
    m_endTime = m_startTime + time;
}

// A start of 0 marks that there is no move, so both times are cleared at the end. Steps are added
// to wherever the object is, so what else moves it in the meantime is kept.
void PlayerMove::Update(float dt)
{
    const float now = Time::Now();
    if (!(m_startTime > 0 && now >= m_startTime))
        return;
    if (now < m_endTime)
        Transform().Translate(UsableOr({0, 0, (m_isForward ? m_speed : -m_speed) * dt}));
    else
        m_startTime = m_endTime = 0;
}

// A new record is all zeros, which for PlayerMove::Play means no movement.
void SkillMoveData::Describe(ClassRecord<SkillMoveData>& c)
{
    c.Constructor<>();
    c.Field("PlayerActDelay", &SkillMoveData::PlayerActDelay);
    c.Field("PlayerMoveDistance", &SkillMoveData::PlayerMoveDistance);
    c.Field("PlayerMoveStartTime", &SkillMoveData::PlayerMoveStartTime);
    c.Field("PlayerMoveTime", &SkillMoveData::PlayerMoveTime);
    c.Field("EnemyActDelay", &SkillMoveData::EnemyActDelay);
    c.Field("EnemyMoveDistance", &SkillMoveData::EnemyMoveDistance);
    c.Field("EnemyMoveStartTime", &SkillMoveData::EnemyMoveStartTime);
    c.Field("EnemyMoveTime", &SkillMoveData::EnemyMoveTime);
    c.Field("Distance", &SkillMoveData::Distance);
}

}   // namespace skills
