#include "skills/authoring/preview_scene.h"

#include "engine/core/frame.h"
#include "skills/authoring/usable_numbers.h"
#include "world/camera/controllers/main_camera_controller.h"

namespace skills {

void PlayerMgr::Describe(ClassRecord<PlayerMgr>& c)
{
    c.StaticProperty("GetInstance", [] { return Permanent(GetInstance()); });
    c.Method("AddPlayerEntity", &PlayerMgr::AddPlayerEntity);
    c.Method("DeletaPlayerEntityById", &PlayerMgr::DeletaPlayerEntityById);
    c.Method("GetPlayerEntityById", &PlayerMgr::GetPlayerEntityById);
    c.Method("Update", &PlayerMgr::Update);
    c.Method("FixedUpdate", &PlayerMgr::FixedUpdate);
}

PlayerMgr& PlayerMgr::GetInstance()
{
    static PlayerMgr& instance = *new PlayerMgr;
    return instance;
}

std::int64_t PlayerMgr::AddPlayerEntity(const std::string& name)
{
    Actor actor = std::make_shared<PlayerEntity>(name);
    m_players.emplace(++m_id, std::move(actor));
    return m_id;
}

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

void PlayerMgr::Update()
{
    for (const auto& [id, actor] : m_players)
        actor->Update();
}

void SkillEditorScene::Describe(ClassRecord<SkillEditorScene>& c)
{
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
    c.Property("cameraController", &PlayerCamController::cameraController);
}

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

void PlayerCamController::Update(float dt)
{
    world::MainCameraController& controller = *cameraController();
    controller.OnLateTick(dt, {});
    if (const engine::Transform* rig = controller.transform(); rig && !IsDestroyed())
        Transform().SetPositionAndRotation(rig->Position(), rig->Rotation());
}

void PlayerMove::Play(float distance, float time, float startTime, bool isForward)
{
    m_isForward = isForward;
    m_speed = time > 0 ? distance / time : 0;
    m_startTime = Time::Now() + startTime;
    m_endTime = m_startTime + time;
}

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
