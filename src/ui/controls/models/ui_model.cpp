/*
 * Brings 3D objects among the toolkit's flat widgets. UIParticle switches and moves its object
 * along with the widget, while UIModel films it in a numbered slot with a camera of its own.
 * UIModel's placement goes from the widget's corners through the panel's clip to the camera's
 * viewport, and then moves the model in front of that camera. Its instances share the slot
 * counter, the cameras' parent and the camera that shows the widgets. UIParticleData passes a
 * render queue to the materials that RebuildMaterials has collected, so that must run first.
 */
#include "ui/controls/models/ui_model.h"

#include "engine/core/scene/layers.h"
#include "engine/core/scene/subtree.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/widgets/ui_panel.h"

namespace ui {

void UIParticle::Describe(ClassRecord<UIParticle>& c)
{
    c.Parent<UIWidget>();
    c.Field("mModel", &UIParticle::mModel);
}

void UIParticle::SetModelGameObject(GameObject* object)
{
    // Comes first, while ModelGameObject still names the old object; OnUpdate calls CreatePanel
    // again with the new one.
    RemoveFromPanel();
    mModel = object ? &object->Transform() : nullptr;
}

void UIParticle::Enabled()
{
    UIWidget::Enabled();
    if (mModel)
        mModel->Object().SetActive(true);
}

void UIParticle::Disabled()
{
    UIWidget::Disabled();
    if (mModel)
        mModel->Object().SetActive(false);
}

void UIParticle::Paused(bool paused)
{
    if (!paused)
        MarkAsChanged();
}

void UIParticle::OnAnchor()
{
    UIWidget::OnAnchor();
    if (mModel)
        mModel->SetPosition(Transform().Position());
}

void UIModel::Describe(ClassRecord<UIModel>& c)
{
    c.Parent<UIParticle>();
    c.StaticProperty(
        "cameraDepth", [] { return mCameraDepth; }, [](float depth) { mCameraDepth = depth; });
    c.StaticProperty(
        "uiCamera", [] { return uiCamera.Get(); }, [](Camera* camera) { uiCamera = camera; });
    c.StaticProperty("root2attachCamera", [] { return &Root2AttachCamera(); });
    c.Field("mOffsetX", &UIModel::mOffsetX);
    c.Field("mOffsetY", &UIModel::mOffsetY);
    c.Field("mOffsetZ", &UIModel::mOffsetZ);
    c.Field("mFov", &UIModel::mFov);
    c.Field("mFarClipPlane", &UIModel::mFarClipPlane);
    c.Field("mOrthographic", &UIModel::mOrthographic);
    c.Field("fx", &UIModel::fx);
    c.Field("modelCamera", &UIModel::modelCamera);
}

GameObject& UIModel::Root2AttachCamera()
{
    if (!s_go)
        s_go = &GameObject::Create("UIModel Cameras");
    return *s_go;
}

void UIModel::Created()
{
    // Numbers aren't given back, so no two widgets get the same slot: the first camera stands at x
    // = 100, the third at 300.
    mNO = ++s_count;
    // A copy of a live widget comes with its source's camera, which it must neither move nor destroy.
    if (!modelCamera || (s_go && modelCamera->Object().Parent() == s_go.Get())) {
        // The shared parent is what the test above recognises a camera made here by. A given
        // camera keeps its place until PlaceView moves it.
        modelCamera = &GameObject::Create(Object().Name(), &Root2AttachCamera()).Add<Camera>();
        modelCamera->Transform().SetPosition(CameraPosition());
    }
    Camera& camera = *modelCamera;
    // Off until Enabled or PlaceView turns it on. These settings overwrite those of a given camera
    // too.
    camera.SetEnabled(false);
    camera.depth = mCameraDepth;
    camera.layerMask = LayerMask(Layers::UI_Model1);
    // PlaceView also reads this as the drop from the camera to the model, even with perspective.
    camera.orthographicSize = 1;
    camera.orthographic = mOrthographic;
    camera.nearPlane = 0.3f;
    // Holds only until PlaceView puts mFarClipPlane in its place.
    camera.farPlane = 10;
    camera.clear = CameraClear::Depth;
}

void UIModel::Enabled()
{
    if (modelCamera)
        modelCamera->SetEnabled(true);
    UIParticle::Enabled();
}

void UIModel::Disabled()
{
    if (modelCamera)
        modelCamera->SetEnabled(false);
    UIParticle::Disabled();
}

void UIModel::Destroyed()
{
    if (modelCamera)
        Destroy(&modelCamera->Object());
}

void UIModel::OnAnchor()
{
    // Skips UIParticle's version on purpose: that would put the model at the widget's position and
    // so take it out of its slot.
    UIWidget::OnAnchor();
    PlaceView();
}

void UIModel::OnUpdate()
{
    UIParticle::OnUpdate();
    // For a widget that is anchored on update, OnAnchor does the placing; the others would leave
    // their picture behind when they move.
    if (!IsAnchored() || GetAnchorUpdate() != AnchorUpdate::OnUpdate)
        PlaceView();
}

bool UIModel::FindCameras()
{
    // The handle is static, so one search serves all widgets. If it finds nothing, PlaceView gives
    // up and the next call searches again.
    if (!uiCamera) {
        const UICamera* events = UICamera::FindCameraForLayer(Layers::UI);
        uiCamera = events ? events->CachedCamera() : Camera::Showing(Layers::UI);
    }
    if (!modelCamera)
        modelCamera = Object().Get<Camera>();
    return uiCamera && modelCamera;
}

std::optional<float> UIModel::Clip(Corners& corners) const
{
    UIPanel* panel = Panel();
    const std::optional<Corners> clip = panel ? panel->getClipRect() : std::nullopt;
    if (!clip)
        return 0.0f;
    constexpr float narrowest = 0.01f, unmoved = 0.001f;   // in the world
    auto width = [](const Corners& of) { return of[2].x - of[0].x; };
    // RectCross gets the old corners before exchange overwrites them, so `whole` keeps the uncut
    // rectangle.
    const Corners whole = std::exchange(corners, UIPanel::RectCross(corners, *clip));
    if (width(corners) <= narrowest)
        return {};
    const float cut = width(whole) - width(corners);
    // A left edge that has moved means a cut at the left. For a widget from x = 0 to 4, a clip
    // starting at 1 gives -1, and one ending at 3 gives 1.
    return std::abs(corners[0].x - whole[0].x) > unmoved ? -cut : cut;
}

void UIModel::PlaceView()
{
    if (!mModel || !FindCameras())
        return;
    Corners corners = WorldCorners();
    const std::optional<float> shift = Clip(corners);
    Camera& camera = *modelCamera;
    // Set on each call, so the picture returns once the widget is scrolled back into view, but not
    // while the widget is disabled.
    camera.SetEnabled(shift && IsActiveAndEnabled());
    if (!shift)
        return;

    const Vector3 from = uiCamera->WorldToViewport(corners[0]), size = uiCamera->WorldToViewport(corners[2]) - from;
    // A cut at the left moves the viewport's middle to the right, so the negative shift moves the
    // model left to make up for it. Uncut and with the default offsets, slot 1 has its camera at
    // (100, 0, -50) and its model at (100, -1, -48).
    const Vector3 offset{mOffsetX + 1.5f * *shift, mOffsetY - camera.orthographicSize, mOffsetZ};
    // One infinite or NaN part spoils the whole sum, so a single test covers them all; the camera
    // then keeps its last viewport.
    if (!IsFinite(size.x + size.y + offset.x + offset.y + offset.z))
        return;
    camera.viewport = {from.x, from.y, size.x, size.y};
    camera.fieldOfView = mFov;
    camera.farPlane = mFarClipPlane;
    camera.Transform().SetPosition(CameraPosition());
    mModel->SetPosition(CameraPosition() + offset);
    if (fx)
        fx->SetPosition(CameraPosition() + offset);
}

void UIParticleData::RebuildMaterials()
{
    newMats.clear();
    if (!mGameObject)
        return;
    for (Renderer* renderer : mGameObject->GetAllInChildren<Renderer>(true))
        std::ranges::copy(renderer->OwnMaterials(), std::back_inserter(newMats));
}

int UIParticleData::SetRenderQueue(int start)
{
    if (mIsLayerChanglable && mGameObject) {
        for (const AssetRef<Material>& material : newMats) {
            if (material)
                material->SetRenderQueue(start);
        }
    }
    // The same answer when the materials keep their queues.
    return 1;
}

void UIParticleData::SetLayer(int layer)
{
    if (mGameObject)
        SetLayerOfTree(*mGameObject, layer, true);
}

void UIParticleData::SetActive(bool active)
{
    if (mGameObject)
        mGameObject->SetActive(active);
}

}   // namespace ui
