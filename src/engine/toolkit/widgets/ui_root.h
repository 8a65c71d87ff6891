#pragma once

#include "engine/core/event_list.h"
#include "engine/toolkit/widgets/ui_rect.h"

namespace engine {

class Camera;

/// The top of a tree of panels. It scales its object so that `ActiveHeight` units fill the height of an orthographic
/// camera of size 1.
class UIRoot final : public Component
{
public:
    static void Describe(ClassRecord<UIRoot>& c);

    /// The nearest one on the object or above it; null when there is none.
    static UIRoot* Above(const GameObject& object);
    /// The screen with its middle at zero, in the units of the root above the object; in pixels without one.
    static Box2 ScreenAroundZero(const GameObject& object);
    /// Called once after the screen got another size: roots have their new scale, anchors are applied.
    static EventList<>& ScreenResized();

    /// Units from the bottom of the screen to its top: the fewest at which the manual size fits both ways.
    int ActiveHeight() const;
    /// Units a pixel.
    float PixelSizeAdjustment() const;

    int manualWidth = 1920;   // units
    int manualHeight = 1080;

private:
    friend class ToolkitUpdate;

    void Enabled() override;
    void Disabled() override;
    void Update(float) override { Fit(); }
    void Fit();
};

/// Lets the camera on its object draw the panels on that camera's layers, whether this is enabled or not. Other
/// cameras draw no panel. The base of UICamera.
class UIViewer : public Component
{
public:
    static void Describe(ClassRecord<UIViewer>&) {}

    static bool Draws(const Camera& camera, int layer);
    /// The first enabled camera that draws the panels of a layer; null when there is none.
    static Camera* CameraOf(int layer);
    /// Of a camera's picture in the world, as far from the camera as `near` is.
    static Corners PictureCorners(const Camera& camera, const Vector3& near);
};

}   // namespace engine
