/*
 * Builds two trees of user interface objects on demand: the toolkit's, with one camera, and one
 * with four pairs of camera and canvas. Getters that build go through PreCreate or QGUIPreCreate,
 * which return at once while their root handle is alive. Everything is kept in static handles, so
 * callers share one set, and a rebuild after the root's loss overwrites them. Describe registers
 * the getters by name, with one group for each canvas.
 */
#include "ui/routing/gui_root.h"

#include "engine/canvas/events/event_system.h"
#include "engine/core/scene/layers.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "world/camera/effects/camera_adapter.h"

namespace ui {

namespace {

struct LayerPlan
{
    const char* suffix;
    int layer;
    float depth;
};
// The position in this table is the index that the getters take. The order on screen follows the
// depth instead: 4, 6, 8, 10 stands for the indices 2, 0, 1, 3.
constexpr LayerPlan layerPlans[GUIRoot::CanvasCount] = {
    {"", Layers::UI, 6}, {"1", Layers::UI2, 8}, {"2", Layers::UI3, 4}, {"3", Layers::UI4, 10}};

GameObject& CreateOnLayer(std::string name, GameObject* parent, int layer)
{
    GameObject& object = GameObject::Create(std::move(name), parent);
    object.SetLayer(layer);
    return object;
}

Camera& AddUiCamera(GameObject& object, float depth, float reach)
{
    Camera& camera = object.Add<Camera>();
    camera.depth = depth;
    camera.background = Color::Black();
    // Taken from the object, so its layer must be set before the camera is added; CreateOnLayer
    // sees to that.
    camera.layerMask = LayerMask(object.Layer());
    // Clears only depth, so the picture of the cameras with a lower depth stays visible beneath.
    camera.clear = CameraClear::Depth;
    camera.highRange = false;
    camera.orthographic = true;
    camera.orthographicSize = 1;
    camera.nearPlane = -reach;
    camera.farPlane = reach;
    return camera;
}

}   // namespace

std::array<GUIRoot::Layer, GUIRoot::CanvasCount> GUIRoot::m_layers;

void GUIRoot::Describe(ClassRecord<GUIRoot>& c)
{
    c.Static("GetUIRootObj", GetUIRootObj);
    c.Static("GetUIRoot", GetUIRoot);
    c.Static("GetCameraObj", GetCameraObj);
    c.Static("GetCamera", GetCamera);
    c.Static("GetUICamera", GetUICamera);
    c.Static("GetQGUIRoot", GetQGUIRoot);
    c.Static("Get3DParentObj", Get3DParentObj);
    c.Static("GetQGUICameraComponent", GetQGUICameraComponent);
    for (int index = 0; index < CanvasCount; ++index) {
        // Index 0 has an empty suffix and yields "GetQGUICamera"; index 2 yields "GetQGUICamera2".
        const std::string suffix = layerPlans[index].suffix;
        c.Static("GetQGUIRootObj" + suffix, [index] { return GetQGUIRootObj(index); });
        c.Static("GetQGUICameraObj" + suffix, [index] { return GetQGUICameraObj(index); });
        c.Static("GetQGUICamera" + suffix, [index] { return GetQGUICamera(index); });
    }
}

void GUIRoot::PreCreate()
{
    if (m_uiRoot)
        return;
    GameObject& object = CreateOnLayer("UI Root(2D)", nullptr, Layers::UI);
    UIRoot& root = object.Add<UIRoot>();
    m_cameraObj = &CreateOnLayer("Camera", &object, Layers::UI);
    // Depth 3 is less than the lowest depth in layerPlans, 4, which keeps the toolkit's picture
    // below all canvases.
    m_camera = &AddUiCamera(*m_cameraObj, 3, 2);
    m_uiCamera = &m_cameraObj->Add<UICamera>();
    object.Add<UIPanel>();
    m_uiRoot = &root;
}

UIRoot& GUIRoot::GetUIRoot()
{
    PreCreate();
    return *m_uiRoot;
}

GameObject* GUIRoot::GetCameraObj()
{
    PreCreate();
    return m_cameraObj.Get();
}

Camera* GUIRoot::GetCamera()
{
    PreCreate();
    return m_camera.Get();
}

UICamera* GUIRoot::GetUICamera()
{
    PreCreate();
    return m_uiCamera.Get();
}

void GUIRoot::QGUIPreCreate()
{
    if (m_qguiRoot)
        return;
    GameObject& root = CreateOnLayer("QGUIRoot", nullptr, Layers::UI);
    m_ui3DParentObj = &CreateOnLayer("gui3d_parent", &root, Layers::UI_Model1);
    for (int index = 0; index < CanvasCount; ++index)
        BuildLayer(root, index);
    GameObject::Create("EventSystem").Add<EventSystem>();
    // The main canvas also marks the whole set as built. If only another canvas is destroyed,
    // nothing is rebuilt and its getter returns null.
    m_qguiRoot = m_layers[0].canvasObj->Get<Canvas>();
}

void GUIRoot::BuildLayer(GameObject& root, int index)
{
    const LayerPlan& plan = layerPlans[index];
    GameObject& cameraObj = CreateOnLayer(std::string("Camera") + plan.suffix, &root, plan.layer);
    GameObject& canvasObj = CreateOnLayer(std::string("Canvas") + plan.suffix, &root, plan.layer);
    // Puts the main canvas before its camera, unlike the other pairs. After gui3d_parent at 0 the
    // camera is at 1 and the canvas at 2; moving the canvas to 1 pushes the camera to 2.
    if (index == 0)
        canvasObj.Transform().SetSiblingIndex(cameraObj.Transform().SiblingIndex());

    Camera& camera = AddUiCamera(cameraObj, plan.depth, 1000);
    cameraObj.Add<world::CameraAdapter>();
    canvasObj.Add<Canvas>().SetCamera(&camera);
    canvasObj.Add<CanvasScaler>().SetReferenceResolution({1920, 1080});
    canvasObj.Add<GraphicRaycaster>();
    m_layers[static_cast<std::size_t>(index)] = {&canvasObj, &cameraObj, &camera};
}

const GUIRoot::Layer& GUIRoot::BuiltLayer(int index)
{
    QGUIPreCreate();
    // An index outside 0 to 3 throws std::out_of_range. So does a negative one, since the cast
    // makes it a huge number.
    return m_layers.at(static_cast<std::size_t>(index));
}

Canvas& GUIRoot::GetQGUIRoot()
{
    QGUIPreCreate();
    return *m_qguiRoot;
}

GameObject* GUIRoot::GetQGUIRootObj(int index)
{
    return BuiltLayer(index).canvasObj.Get();
}

GameObject* GUIRoot::GetQGUICameraObj(int index)
{
    return BuiltLayer(index).cameraObj.Get();
}

Camera* GUIRoot::GetQGUICamera(int index)
{
    return BuiltLayer(index).camera.Get();
}

GameObject* GUIRoot::Get3DParentObj()
{
    QGUIPreCreate();
    return m_ui3DParentObj.Get();
}

Vector2 GUITools::WorldToUIPoint(const Camera& gameCamera, const Canvas& canvas, const Vector3& worldPos)
{
    const Vector3 screen = gameCamera.WorldToScreen(worldPos);
    Vector2 local;
    // Two cameras take part: the game's has turned the world point into a screen point, and the
    // canvas's own turns that into a point of the rectangle.
    canvas.GetRectTransform().ScreenToLocal({screen.x, screen.y}, canvas.GetCamera(), local);
    return local;
}

}   // namespace ui
