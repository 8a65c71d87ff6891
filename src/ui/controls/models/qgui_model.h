#pragma once

#include "engine/canvas/canvas_behaviour.h"
#include "engine/canvas/events/handlers.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/image/bloom.h"

namespace ui {

using namespace engine;

/// On a model: how QGUIModel::ImportSetting is to show it. The fields are QGUIModel's.
class PartnerModelSetting final : public Component
{
public:
    static void Describe(ClassRecord<PartnerModelSetting>& c);

    float camPitch = 0;
    float camYaw = 90;
    float camDistance = 2.5f;
    float camHeightOffset = 0.5f;
    float modelCameraDepth = 1;
    float positionX = 0;
    float positionZ = 0;
};

/// Shows a live model in its rectangle of the main canvas. The model stands in a slot of its own far from the world,
/// where a camera circles it; with a graphic on its object, a drag turns that camera.
///
///     qguimodel              at x = 200, 400, ...; ends with the element, and the models in it too
///         camera             draws over the main canvas, while the element is enabled
///         model_root
///             root_left, root_right, root_middle       with `_3pos`
class QGUIModel final : public CanvasBehaviour, public DragHandler
{
public:
    static void Describe(ClassRecord<QGUIModel>& c);

    static constexpr const char* UIModelLayerName = "UI_Model1";
    /// Off: no element's camera draws.
    inline static bool enable_all_model_cam = true;

    // Read when it is created.
    int _fieldOfView = 20;   // degrees
    float _nearClipPlane = 0.3f;
    int _farClipPlane = 1000;
    bool _3pos = false;   // for dialogues: three models side by side before a camera that stays at the world's origin

    bool enableRotate = true;   // a degree for each pixel of a drag
    float camPitch = 0;         // degrees
    float camYaw = 90;          // degrees; 90 is on the model's +z side
    float camDistance = 2.5f;
    float camHeightOffset = 0.5f;   // half the height of the point that the camera looks at

    // Only kept for scripts.
    float positionX = 0;
    float positionZ = 0;
    float modelOffsetX = 0;
    float modelOffsetZ = 0;

    engine::Transform* Model() const { return m_model.Get(); }
    /// Moves it into the slot; it gets the camera's layer in the next update. The former one stays there.
    void SetModel(engine::Transform* model);

    enum Side
    {
        Left,
        Right,
        Middle
    };
    engine::Transform* SideModel(Side side) const { return m_sideModels[side].Get(); }
    /// Places it, and gives it the camera's layer at once. Throws without `_3pos`.
    void SetSideModel(Side side, engine::Transform* model);
    /// Places the root above a talking model as its TakingModelSetting says; without one, as a new one does.
    static void ImportTakingModelSetting(engine::Transform& model);

    Camera* ModelCamera() const { return m_modelCamera.Get(); }
    engine::Transform* CamModelRoot() const { return m_camModelRoot.Get(); }
    /// At first 1 above the canvas camera's.
    float ModelCameraDepth() const { return m_modelCameraDepth; }
    void SetModelCameraDepth(float depth);
    void SetBloomEffect(bool isEnable);
    /// Takes over the model's PartnerModelSetting, if it has one.
    void ImportSetting();

    /// Calls the scripts' "GlobleClickUIModel" with the name of the first collider under the pointer that is called
    /// "ui_head", "ui_chest" or "ui_foot".
    void ClickUIModel();
    void OnDrag(PointerEventData& data) override;

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void Update(float dt) override;
    /// After the tweens, so that the picture keeps to a window that slides.
    void Late(float) override { PlaceCamera(); }

    void CreateCamera();
    void PlaceCamera();
    void Orbit();
    void FitViewport();

    inline static Vector3 _nowPos{200, 0, 0};   // of the next slot

    Handle<GameObject> m_root;
    Handle<Camera> m_uiCamera;
    Handle<Camera> m_modelCamera;
    Handle<CameraBloom> m_bloom;
    Handle<engine::Transform> m_camModelRoot;
    Handle<engine::Transform> m_model;
    std::array<Handle<engine::Transform>, 3> m_sideRoots;
    std::array<Handle<engine::Transform>, 3> m_sideModels;
    float m_modelCameraDepth = 1;
    bool m_isLayerDue = true;
    bool m_isBloomState = false;
};

}   // namespace ui
