/*
 * Shows 3D models inside a panel by filming them on a separate stage. Created builds the stage: a
 * root outside the element's own tree, a camera, and a model root with up to three side places.
 * Models handed over by scripts are moved under these roots and onto the layer that the camera
 * draws. Enabled places the camera and fits its viewport to the element's rectangle, Update
 * follows the shared camera switch and keeps the model centred, and Destroyed removes the stage.
 * Setters may run before the stage exists; they then only store their value, which Created and
 * Enabled apply later.
 */
#include "ui/controls/models/qgui_model.h"

#include "cutscenes/faces/taking_model_setting.h"
#include "engine/core/scene/subtree.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/physics/physics.h"
#include "script/lua_callback.h"
#include "ui/routing/gui_root.h"

namespace ui {

void PartnerModelSetting::Describe(ClassRecord<PartnerModelSetting>& c)
{
    c.Field("camPitch", &PartnerModelSetting::camPitch);
    c.Field("camYaw", &PartnerModelSetting::camYaw);
    c.Field("camDistance", &PartnerModelSetting::camDistance);
    c.Field("camHeightOffset", &PartnerModelSetting::camHeightOffset);
    c.Field("modelCameraDepth", &PartnerModelSetting::modelCameraDepth);
    c.Field("positionX", &PartnerModelSetting::positionX);
    c.Field("positionZ", &PartnerModelSetting::positionZ);
}

void QGUIModel::Describe(ClassRecord<QGUIModel>& c)
{
    c.Parent<CanvasBehaviour>();
    c.StaticProperty(
        "enable_all_model_cam", [] { return enable_all_model_cam; }, [](bool on) { enable_all_model_cam = on; });
    c.StaticProperty("UIModelLayerName", [] { return std::string(UIModelLayerName); });
    c.Field("_fieldOfView", &QGUIModel::_fieldOfView);
    c.Field("_nearClipPlane", &QGUIModel::_nearClipPlane);
    c.Field("_farClipPlane", &QGUIModel::_farClipPlane);
    c.Field("_3pos", &QGUIModel::_3pos);
    c.Field("enableRotate", &QGUIModel::enableRotate);
    c.Field("camPitch", &QGUIModel::camPitch);
    c.Field("camYaw", &QGUIModel::camYaw);
    c.Field("camDistance", &QGUIModel::camDistance);
    c.Field("camHeightOffset", &QGUIModel::camHeightOffset);
    c.Field("positionX", &QGUIModel::positionX);
    c.Field("positionZ", &QGUIModel::positionZ);
    c.Field("modelOffsetX", &QGUIModel::modelOffsetX);
    c.Field("modelOffsetZ", &QGUIModel::modelOffsetZ);
    c.Computed("model", &QGUIModel::Model, &QGUIModel::SetModel);
    // Side is the index into these names, so they must keep the order of its values. The same goes
    // for the root names in Created.
    constexpr const char* names[] = {"modelLeft", "modelRight", "modelMiddle"};
    for (Side side : {Left, Right, Middle}) {
        // The side is captured by value, because the functions are used long after the loop has
        // ended.
        c.Computed(
            names[side], [side](QGUIModel& self) { return self.SideModel(side); },
            [side](QGUIModel& self, engine::Transform* model) { self.SetSideModel(side, model); });
    }
    c.Property("modelCamera", &QGUIModel::ModelCamera);
    c.Property("camModelRoot", &QGUIModel::CamModelRoot);
    c.Computed("modelCameraDepth", &QGUIModel::ModelCameraDepth, &QGUIModel::SetModelCameraDepth);
    c.Method("ClickUIModel", &QGUIModel::ClickUIModel);
    c.Method("SetBloomEffect", &QGUIModel::SetBloomEffect);
    c.Method("OnDrag", &QGUIModel::OnDrag);
    c.Method("ImportSetting", &QGUIModel::ImportSetting);
}

void QGUIModel::Created()
{
    CanvasBehaviour::Created();
    // Comes before CreateCamera, which takes the depth of the model camera from it.
    m_uiCamera = GUIRoot::GetQGUICamera();
    m_root = &GameObject::Create("qguimodel");
    m_root->SetPosition(_nowPos);
    // The model cameras draw one common layer, so distance helps to keep the models of one stage
    // out of the picture of another.
    _nowPos.x += 200;
    CreateCamera();

    GameObject& modelRoot = GameObject::Create("model_root", m_root.Get());
    m_camModelRoot = &modelRoot.Transform();
    // Models may have been given while its object was inactive.
    SetModel(Model());
    if (!_3pos)
        return;
    constexpr const char* names[] = {"root_left", "root_right", "root_middle"};
    // From here on SetSideModel throws for a side without a root, because m_root is set. The roots
    // therefore come before the models that were given earlier.
    for (Side side : {Left, Right, Middle})
        m_sideRoots[side] = &GameObject::Create(names[side], &modelRoot).Transform();
    for (Side side : {Left, Right, Middle})
        SetSideModel(side, SideModel(side));
    SetBloomEffect(true);
}

void QGUIModel::CreateCamera()
{
    GameObject& object = GameObject::Create("camera");
    object.Transform().SetParent(&m_root->Transform());
    Camera& camera = object.Add<Camera>();
    // Stays off until Enabled or Update applies the shared switch.
    camera.SetEnabled(false);
    camera.layerMask = LayerMask(Layers::UI_Model1);
    camera.highRange = false;
    camera.multisampling = true;
    // Clears only the depth, so the model appears over the picture that is already there.
    camera.clear = CameraClear::Depth;
    camera.fieldOfView = static_cast<float>(_fieldOfView);
    camera.nearPlane = _nearClipPlane;
    camera.farPlane = static_cast<float>(_farClipPlane);
    m_modelCamera = &camera;
    // One above the UI camera: 5 there gives 6 here. A depth that was set before this point counts
    // only when there is no UI camera.
    SetModelCameraDepth(m_uiCamera ? m_uiCamera->depth + 1 : m_modelCameraDepth);

    CameraBloom& bloom = object.Add<CameraBloom>();
    bloom.SetEnabled(false);
    bloom.threshold = 0.7f;
    bloom.softKnee = 0.6f;
    bloom.radius = 1.5f;
    bloom.intensity = 0.2f;
    bloom.highQuality = true;
    m_bloom = &bloom;
}

void QGUIModel::Enabled()
{
    // Applies the last state asked for, which may have been set before the bloom component
    // existed.
    SetBloomEffect(m_isBloomState);
    if (m_modelCamera)
        m_modelCamera->SetEnabled(enable_all_model_cam);
    // Done at each enabling, so angles and distances that were changed in the meantime take
    // effect.
    PlaceCamera();
}

void QGUIModel::Disabled()
{
    if (m_modelCamera)
        m_modelCamera->SetEnabled(false);
}

void QGUIModel::Destroyed()
{
    // The root isn't a child of this element, so it has to be destroyed separately.
    Destroy(m_root.Get());
}

void QGUIModel::Update(float)
{
    if (!m_modelCamera)
        return;
    // Read in every frame, because changing the static switch doesn't notify the elements.
    m_modelCamera->SetEnabled(enable_all_model_cam);
    if (!m_model)
        return;
    // Puts the model back on the centre of its root if something has moved it.
    if (!Identical(m_model->LocalPosition(), Vector3()))
        m_model->SetLocalPosition({});
    // Runs once for each SetModel, at the next update with a model. Parts that join the model
    // after that keep their own layer.
    if (std::exchange(m_isLayerDue, false))
        SetLayerOfTree(m_model->Object(), Layers::UI_Model1, false);
}

void QGUIModel::PlaceCamera()
{
    if (!m_modelCamera || !m_camModelRoot)
        return;
    m_camModelRoot->SetLocalPosition({});
    m_camModelRoot->SetLocalRotation(Quaternion::Identity());
    m_camModelRoot->SetLocalScale(Vector3::One());
    // With three places the camera keeps its position, and only the viewport is fitted.
    if (!_3pos)
        Orbit();
    FitViewport();
}

void QGUIModel::Orbit()
{
    // A single NaN or infinity among the four makes the sum not finite, so one test covers them
    // all. The camera then stays where it was.
    if (!IsFinite(camPitch + camYaw + camDistance + camHeightOffset))
        return;
    const float pitch = camPitch * DegToRad, yaw = camYaw * DegToRad;
    // A yaw of 0 puts the camera on the x axis and 90 on the z axis, while pitch lifts it. With
    // pitch 0, yaw 90 and distance 5 the offset is about (0, 0, 5).
    const Vector3 away =
        Vector3(std::cos(yaw) * std::cos(pitch), std::sin(pitch), std::sin(yaw) * std::cos(pitch)) * camDistance;
    // The height offset counts twice: 0.5 raises the watched point by 1 unit.
    const Vector3 watched = m_camModelRoot->Position() + Vector3::Up() * (2 * camHeightOffset);
    m_modelCamera->Transform().SetPosition(watched + away);
    // Follows the move, since the direction depends on where the camera stands.
    m_modelCamera->Transform().LookAt(watched);
}

void QGUIModel::FitViewport()
{
    if (!m_uiCamera)
        return;
    const auto corners = GetRectTransform().WorldCorners();
    // Two opposite corners are enough for the rectangle on the screen.
    const Vector3 from = m_uiCamera->WorldToScreen(corners[0]), size = m_uiCamera->WorldToScreen(corners[2]) - from;
    const auto width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    // In fractions of the screen: an element that starts at pixel 480 and is 960 wide on a screen
    // of 1920 gets x 0.25 and width 0.5.
    const Rect viewport{from.x / width, from.y / height, size.x / width, size.y / height};
    // A screen width or height of zero would give infinity or NaN here, and the last viewport is
    // kept instead.
    if (IsFinite(viewport.width + viewport.height))
        m_modelCamera->viewport = viewport;
}

// Null takes the reference away. The model given before is neither moved nor destroyed.
void QGUIModel::SetModel(engine::Transform* model)
{
    if (model && m_camModelRoot)
        model->SetParent(m_camModelRoot.Get());
    m_model = model;
    m_isLayerDue = true;
}

void QGUIModel::SetSideModel(Side side, engine::Transform* model)
{
    // Tested before anything is stored, so a refused model leaves the element unchanged. Before
    // Created there is no m_root, and the model is only remembered.
    if (model && m_root && !m_sideRoots[side])
        throw std::logic_error("QGUIModel: only an element with _3pos shows models left, right and in the middle");
    const Handle<engine::Transform> placed = m_sideModels[side] = model;
    if (!placed || !m_root)
        return;
    SetLayerOfTree(placed->Object(), Layers::UI_Model1, false);
    placed->SetParent(m_sideRoots[side].Get());
    // The handle is asked again, in case the model was lost while its layer and parent changed.
    if (placed)
        ImportTakingModelSetting(*placed);
}

void QGUIModel::ImportTakingModelSetting(engine::Transform& model)
{
    // A model without this component gets one with default values. If it is placed again later,
    // the component is found and ImportSetting runs instead.
    if (auto* setting = model.Object().Get<cutscenes::TakingModelSetting>())
        setting->ImportSetting();
    else
        model.Object().Add<cutscenes::TakingModelSetting>().DefaultSetting();
}

void QGUIModel::SetModelCameraDepth(float depth)
{
    m_modelCameraDepth = depth;
    if (m_modelCamera)
        m_modelCamera->depth = depth;
}

void QGUIModel::SetBloomEffect(bool isEnable)
{
    m_isBloomState = isEnable;
    if (m_bloom)
        m_bloom->SetEnabled(isEnable);
}

void QGUIModel::ImportSetting()
{
    const auto* setting = m_model ? m_model->Object().Get<PartnerModelSetting>() : nullptr;
    if (!setting)
        return;
    // Only the depth reaches the camera at once. Orbit reads the angles, distance and height the
    // next time the camera is placed.
    camPitch = setting->camPitch;
    camYaw = setting->camYaw;
    camDistance = setting->camDistance;
    camHeightOffset = setting->camHeightOffset;
    SetModelCameraDepth(setting->modelCameraDepth);
    positionX = setting->positionX;
    positionZ = setting->positionZ;
}

void QGUIModel::ClickUIModel()
{
    if (!m_modelCamera)
        return;
    constexpr float reach = 100;
    const Ray ray = m_modelCamera->ScreenRay(Input::MousePosition());
    // Room for 64 hits, limited to the layer that SetModel and SetSideModel put their models on.
    std::array<RaycastHit, 64> hits;
    const int count = Physics::RaycastAll(ray.origin, ray.direction, hits, reach, LayerMask(Layers::UI_Model1));
    for (const RaycastHit& hit : std::span(hits).first(static_cast<std::size_t>(count))) {
        const std::string name = hit.collider->Object().Name();
        // Colliders must carry one of these names to be reported. Others are passed over, and the
        // first match ends the search, so a click makes at most one call.
        if (name == "ui_head" || name == "ui_chest" || name == "ui_foot") {
            script::CallGlobal("GlobleClickUIModel", name);
            return;
        }
    }
}

void QGUIModel::OnDrag(PointerEventData& data)
{
    // One degree for each unit of horizontal movement: a drag of 30 takes a yaw of 90 to 60.
    // Vertical movement is ignored.
    if (enableRotate)
        camYaw -= data.delta.x;
}

}   // namespace ui
