#include "skills/authoring/sandbox/sandbox_controls.h"

#include "engine/assets/template.h"
#include "engine/canvas/controls/button.h"
#include "engine/canvas/events/event_system.h"
#include "entities/movement/motion.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "skills/authoring/sandbox/skill_player_mgr.h"
#include "world/camera/controllers/main_camera_controller.h"

namespace skills::sandbox {

namespace {

constexpr float knobReach = 100;          // pixels
constexpr float knobReturnRate = 10;      // of the way left, a second
constexpr float degreesPerPixel = 0.1f;   // of a drag that turns the camera

struct SceneButton
{
    std::string_view button;
    std::string_view scene;
    bool resetsCamera = false;
};
constexpr SceneButton sceneButtons[] = {
    {"Button_OriOne", "OriOne"},
    {"Button_OriOne&LOD", "OriOne&LOD"},
    {"Button_OriOne&LOD&Occlusion", "OriOne&LOD&Occlusion"},
    {"Button_OriOne&StaticBatching", "OriOne&StaticBatching"},
    {"Button_MutiScene", "MutiSceneLoader", true},
};

}   // namespace

void PreviewJoysticks::Describe(ClassRecord<PreviewJoysticks>& c)
{
    c.Field("_speed", &PreviewJoysticks::_speed);
    c.Field("_dirBtn", &PreviewJoysticks::_dirBtn);
    c.Field("_camController", &PreviewJoysticks::_camController);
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

void PreviewJoysticks::Start()
{
    if (_dirBtn)
        _dirBtnOriPos = _dirBtn->LocalPosition();
}

void PreviewJoysticks::EaseKnobBack(float dt)
{
    if (!_onDrag && _dirBtn)
        _dirBtn->SetLocalPosition(Lerp(_dirBtn->LocalPosition(), Vector3(), dt * knobReturnRate));
}

Vector3 PreviewJoysticks::AsCameraSees(const Vector3& direction) const
{
    const Component* camera = _camController ? static_cast<Component*>(_camController.Get()) : Camera::Main();
    if (!camera)
        return direction;
    const engine::Transform& view = camera->Transform();
    return (entities::Horizontal(view.Forward()) * direction.z + entities::Horizontal(view.Right()) * direction.x)
        .Normalized();
}

void PreviewJoysticks::OnClickLoadScene()
{
    const GameObject* selected = EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
    const auto found = selected ? std::ranges::find(sceneButtons, selected->Name(), &SceneButton::button) : nullptr;
    if (!found || found == std::end(sceneButtons))
        return;
    LoadScene(found->scene);
    if (Camera* camera = Camera::Main(); camera && found->resetsCamera)
        camera->Transform().SetPosition({});
}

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

void SkillJoysticks::Start()
{
    PreviewJoysticks::Start();
    ChangeTo3d();
}

void SkillJoysticks::Update(float dt)
{
    const auto player = SkillPlayerMgr::Instance().GetPlayer();
    if (!player)
        return;
    EaseKnobBack(dt);

    if (const std::optional<Vector3> direction = _onDrag ? _moveDir : HeldDirection())
        player->OnFsmEvent(FsmMoveEvent(AsCameraSees(*direction) * _speed));
    else if (player->GetCurSteteType() == FsmStateType::Move)
        player->ChangeState(FsmStateType::Idle);
}

std::optional<Vector3> SkillJoysticks::HeldDirection()
{
    for (const auto& [key, direction] : DirectionKeys) {
        if (Input::IsHeld(key))
            return direction;
    }
    return {};
}

void SkillJoysticks::OnDragDirBtnEnd()
{
    PreviewJoysticks::OnDragDirBtnEnd();
    if (const auto player = SkillPlayerMgr::Instance().GetPlayer())
        player->ChangeState(FsmStateType::Idle);
}

void SkillBtnPanel::Start()
{
    for (int index = 0; index <= 4; ++index) {
        const std::string path = index == 0 ? "atkbtn" : "skill_group/skill" + ToText(index);
        if (Button* button = foundation::ECOzmicHelper::FindChild<Button>(&Object(), path)) {
            button->onClick->Add([self = Handle(this), index] {
                if (self)
                    self->OnClickSkillBtn(index);
            });
        }
    }
}

void SkillBtnPanel::Update(float)
{
    for (int index = 0; index <= 8; ++index) {
        if (Input::WentDown(static_cast<Key>(static_cast<int>(Key::Keypad0) + index)))
            return OnClickSkillBtn(index);
    }
}

void SkillBtnPanel::OnClickSkillBtn(int index)
{
    if (const auto player = SkillPlayerMgr::Instance().GetPlayer())
        player->UseSkill(index);
}

void SkillEventRelay::Describe(ClassRecord<SkillEventRelay>& c)
{
    c.Field("target", &SkillEventRelay::target);
    c.Field("onClick", &SkillEventRelay::onClick);
    c.Field("onBeginDrag", &SkillEventRelay::onBeginDrag);
    c.Field("onDrag", &SkillEventRelay::onDrag);
    c.Field("onEndDrag", &SkillEventRelay::onEndDrag);
}

void SkillEventRelay::Pass(const std::string& method, const PointerEventData& data) const
{
    if (!target || method.empty())
        return;
    const Value event = ObjectRef::Shared(ClassOf<PointerEventData>(), SharedEventData(data));
    target->Object().SendMessage(method, {&event, 1});
}

}   // namespace skills::sandbox
