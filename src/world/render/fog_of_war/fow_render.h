#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/renderer.h"
#include "engine/render/textures/borrowed_texture.h"
#include "engine/toolkit/widgets/ui_sprite.h"

namespace world {

using namespace engine;

/// Feeds the fog's texture and colours to a material of the shader "FogOfWar", before its object is drawn.
class FOWRender final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<FOWRender>& c);

    void Activate(bool active) { Object().SetActive(active); }
    bool IsActive() const { return Object().IsActiveSelf(); }

    Color unexploredColor{1, 1, 1, 1};
    Color exploredColor{1, 1, 1, 160 / 255.0f};
    float blendFactor = 0;     // only stored
    AssetRef<Material> mMat;   // unless set, the shared one of the first renderer here or below

private:
    void Start() override;
    void AboutToBeDrawn(Camera&) override;
};

/// Lays a fog object over the map, where the fog's square is at that moment.
class MapFOWRender
{
public:
    explicit MapFOWRender(Transform* parent);
};

/// Shows a fog object in a texture widget, through a camera of its own.
class MiniMapFOWRender
{
public:
    /// The camera is taken from its parent, and put far away.
    MiniMapFOWRender(Transform& parent, Camera& fogCamera, UITexture& widget);

    /// The name of a sorting layer is its number; any other name means the default layer, 0.
    void SetSortingLayerName(const std::string& name);
    /// Of the widget's object.
    void SetActive(bool active);
    /// Gives the render texture back.
    void OnDestroy() { m_renderTexture.GiveBack(); }

private:
    Handle<MeshRenderer> m_renderer;
    Handle<UITexture> m_fowRenderTex;
    BorrowedTexture m_renderTexture;
};

}   // namespace world
