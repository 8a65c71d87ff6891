#pragma once

#include "engine/canvas/canvas.h"
#include "engine/render/cameras/camera.h"
#include "engine/render/renderer.h"

namespace ui {

using namespace engine;

/// Cuts the particles and meshes below it to a scroll area of the main canvas, by the "_camp" variants of their shaders.
/// It looks for them at its start and whenever the content has another number of children.
class UIEffectClip final : public Component
{
public:
    static void Describe(ClassRecord<UIEffectClip>& c);

    Handle<RectTransform> m_rectTrans;   // the area; its pivot is its middle
    Handle<engine::Transform> m_content;

private:
    struct Clipped
    {
        Handle<Renderer> renderer;
        AssetRef<Material> material;
    };

    void Start() override { Refresh(); }
    void Late(float dt) override;

    void Refresh();
    /// Returns false for a new material whose shader has no variant.
    bool Take(Renderer& renderer);
    void CutToArea();

    int m_childCount = 0;
    std::uint32_t m_areaVersion = 0;   // of its transform, when it was last measured
    std::vector<Clipped> m_materials;
};

/// At its start, gives a material of the shader "UI/Pixel Mask" its own rectangle on the screen.
class MyMask final : public Component
{
public:
    static void Describe(ClassRecord<MyMask>& c);

    Handle<Camera> uiCamera;
    Handle<Canvas> canvas;
    AssetRef<Material> sharedMat;

    /// Where it lies in the canvas's rectangle. Throws without a canvas.
    Vector2 PositionInCanvas() const;

private:
    void Start() override;
};

}   // namespace ui
