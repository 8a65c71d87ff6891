#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"
#include "engine/toolkit/widgets/ui_draw_call.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace ui {

using namespace engine;

/// A toolkit widget without geometry that carries a 3D object: that is switched with the widget, and put at the widget's
/// position whenever the anchors are applied.
class UIParticle : public UIWidget
{
public:
    static void Describe(ClassRecord<UIParticle>& c);

    UIParticle() { m_updatesEveryFrame = true; }

    Handle<engine::Transform> mModel;

    GameObject* ModelGameObject() const override { return mModel ? &mModel->Object() : nullptr; }
    void SetModelGameObject(GameObject* object) override;
    bool IsLayerChanglable() const override { return true; }

protected:
    void Enabled() override;
    void Disabled() override;
    void Paused(bool paused) override;
    void OnAnchor() override;
    void OnStart() override { CreatePanel(); }
    void OnUpdate() override { CreatePanel(); }
};

/// Shows its model through a camera of its own, in the part of its rectangle that the panels leave visible. The model is
/// moved to a slot far from the world; its owner puts it on the layer UI_Model1, and destroys it.
///
/// The camera's object ends with the widget, also one that was given.
class UIModel final : public UIParticle
{
public:
    static void Describe(ClassRecord<UIModel>& c);

    /// For cameras made from now on. The toolkit's camera has depth 3: below that, panels cover the model.
    inline static float mCameraDepth = 0;
    /// The one that shows the widgets; found on first use.
    inline static Handle<Camera> uiCamera;
    /// The parent of the cameras, made on first use.
    static GameObject& Root2AttachCamera();

    // Of the model, from a point 1 below the camera.
    float mOffsetX = 0;
    float mOffsetY = 0;
    float mOffsetZ = 2;
    float mFov = 60;   // degrees
    float mFarClipPlane = 10;
    bool mOrthographic = false;   // read when it is created
    Handle<GameObject> fx;        // is put where the model is
    Handle<Camera> modelCamera;   // none: it makes one when it is created

    bool IsLayerChanglable() const override { return false; }

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void OnAnchor() override;
    void OnUpdate() override;

    bool FindCameras();
    /// Cuts the corners to the panels' clips. Returns the width that was cut off, below 0 at the left; none when nothing
    /// is left.
    std::optional<float> Clip(Corners& corners) const;
    void PlaceView();
    Vector3 CameraPosition() const { return {static_cast<float>(mNO) * 100, 0, -50}; }

    inline static int s_count = 0;
    inline static Handle<GameObject> s_go;

    int mNO = 0;   // its slot
};

/// Lets a draw call give its render queue to the materials of a 3D object, which is then drawn among the widgets.
class UIParticleData final : public UIQueueFollower
{
public:
    UIParticleData(GameObject* object, bool isLayerChanglable)
        : mGameObject(object), mIsLayerChanglable(isLayerChanglable)
    {}

    /// Collects the renderers' own materials.
    void RebuildMaterials();
    int SetRenderQueue(int start) override;
    void SetLayer(int layer);
    void SetActive(bool active);
    void Destroy() override { newMats.clear(); }

private:
    Handle<GameObject> mGameObject;
    bool mIsLayerChanglable;   // off: the materials keep their queues
    std::vector<AssetRef<Material>> newMats;
};

}   // namespace ui
