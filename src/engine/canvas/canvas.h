#pragma once

#include "engine/canvas/canvas_behaviour.h"
#include "engine/render/cameras/camera.h"

namespace engine {

class DisplayList;

/// Draws the graphics below it in the order of the hierarchy. Disabled, it hides them.
///
/// The topmost one is the root: it fills its camera's view, and its rectangle, position and scale are set for it. A
/// nested one takes camera and scale from the root, and can have a sorting order of its own.
class Canvas final : public CanvasBehaviour
{
public:
    static void Describe(ClassRecord<Canvas>& c);

    /// Units of the world between the camera and the canvas.
    static constexpr float PlaneDistance = 100;

    Canvas();
    ~Canvas() override;

    /// The topmost and the nearest canvas on the object or above it, enabled or not; null when there is none.
    static Canvas* RootAbove(const GameObject& object);
    static Canvas* NearestAbove(const GameObject& object);
    Canvas& Root() const { return *RootAbove(Object()); }

    /// The root's. Only that camera draws the canvas, and only if it shows the root's layer. None: the canvas lies over
    /// all cameras, and the world's units are pixels.
    Camera* GetCamera() const { return Root().m_camera.Get(); }
    void SetCamera(Camera* camera);

    /// Sorts it among its camera's renderers and canvases. A nested canvas has that of the one above, unless it
    /// overrides the sorting; then masks above it don't clip it either.
    int SortingOrder() const;
    void SetSortingOrder(int order);
    bool OverridesSorting() const { return m_overrideSorting; }
    void SetOverrideSorting(bool overrides);

    /// The root's: whether the edges of graphics are moved to whole pixels.
    bool IsPixelPerfect() const { return Root().m_pixelPerfect; }
    void SetPixelPerfect(bool perfect);

    /// The root's: pixels of the screen for a unit of the canvas.
    float ScaleFactor() const { return Root().m_scaleFactor; }
    /// A sprite with so many pixels per unit shows a pixel for a unit of the canvas.
    static constexpr float ReferencePixelsPerUnit = 100;

    /// Sets a root's rectangle, place and scale. Happens by itself in every frame, and when a setting changes.
    void Fit();

    /// Something on or below the object that is drawn or hit has come, gone or changed its place in the order.
    static void MarkOrder(const GameObject& object);

private:
    friend class CanvasUpdate;
    friend class DisplayList;

    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;
    void ParentChanged() override;

    Handle<Camera> m_camera;
    int m_sortingOrder = 0;
    bool m_overrideSorting = false;
    bool m_pixelPerfect = false;
    float m_scaleFactor = 1;
    std::unique_ptr<DisplayList> m_list;   // of an enabled root, once it has been updated
};

/// Beside a root canvas: scales it so that it is at least as large as the reference, on any screen. Without one a unit
/// is a pixel.
class CanvasScaler final : public CanvasBehaviour
{
public:
    static void Describe(ClassRecord<CanvasScaler>& c);

    Vector2 ReferenceResolution() const { return m_reference; }
    void SetReferenceResolution(Vector2 size);
    float FactorFor(Vector2 pixels) const;

private:
    void Enabled() override { FitCanvas(); }
    void Disabled() override { FitCanvas(); }
    void FitCanvas() const;

    Vector2 m_reference{1920, 1080};
};

/// A component by which the graphics on and below its object are drawn or hit differently.
class CanvasModifier : public CanvasBehaviour
{
protected:
    void Enabled() override { Canvas::MarkOrder(Object()); }
    void Disabled() override { Canvas::MarkOrder(Object()); }
};

/// Beside a canvas: lets pointers hit its graphics. A nested canvas without one follows the canvas above.
class GraphicRaycaster final : public CanvasModifier
{
public:
    static void Describe(ClassRecord<GraphicRaycaster>& c) { c.Parent<CanvasBehaviour>(); }
};

/// Fades all on and below its object.
class CanvasGroup final : public CanvasModifier
{
public:
    static void Describe(ClassRecord<CanvasGroup>& c);

    /// 0 to 1.
    float Alpha() const { return m_alpha; }
    void SetAlpha(float alpha) { m_alpha = Clamp01(alpha); }

private:
    float m_alpha = 1;
};

/// Clips the drawing and the hits of all below its object to its rectangle, and to those of the masks above. One that
/// is turned against its canvas clips to the upright rectangle around it.
class RectMask final : public CanvasModifier
{
public:
    static void Describe(ClassRecord<RectMask>& c) { c.Parent<CanvasBehaviour>(); }
};

/// Describes the module's classes, and adds its work to the frame.
void DescribeCanvas(Registry& registry);

}   // namespace engine
