/*
 * Relates screen pixels to toolkit units and finds the camera for a layer. A root works out its
 * height in units from the manual size and the screen, and Fit turns that into the scale of its
 * object, on enabling and at each update. The viewer's functions keep no state and search the
 * cameras on each call.
 */
#include "engine/toolkit/widgets/ui_root.h"

#include "engine/device/screen.h"
#include "engine/render/cameras/render_world.h"
#include "engine/toolkit/widgets/toolkit_update.h"

namespace engine {

void UIRoot::Describe(ClassRecord<UIRoot>& c)
{
    c.Field("manualWidth", &UIRoot::manualWidth);
    c.Field("manualHeight", &UIRoot::manualHeight);
    c.Property("activeHeight", &UIRoot::ActiveHeight);
    c.Property("pixelSizeAdjustment", &UIRoot::PixelSizeAdjustment);
}

UIRoot* UIRoot::Above(const GameObject& object)
{
    return static_cast<UIRoot*>(object.GetInParents(ClassOf<UIRoot>(), true));
}

Box2 UIRoot::ScreenAroundZero(const GameObject& object)
{
    const UIRoot* root = Above(object);
    // A screen of 960 by 540 with the default manual size has 2 units a pixel, so the box reaches
    // from (-960, -540) to (960, 540).
    const Vector2 half = Vector2{static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())} *
                         (root ? root->PixelSizeAdjustment() : 1) / 2;
    return {-half, half};
}

EventList<>& UIRoot::ScreenResized()
{
    // Allocated and not freed, so it outlives static objects that still use it at exit.
    static auto& handlers = *new EventList<>;
    return handlers;
}

// At 1024 by 768 the width of 1920 needs 1440 units of height, more than 1080, so 1440 counts; at
// 2560 by 1080 it needs 810 and 1080 stays. The lower bounds of 1 keep divisions from meeting
// zero.
int UIRoot::ActiveHeight() const
{
    const double fitted = static_cast<double>(manualWidth) * Screen::Height() / std::max(Screen::Width(), 1);
    return std::max({manualHeight, Narrow<int>(Round(fitted)), 1});
}

float UIRoot::PixelSizeAdjustment() const
{
    return static_cast<float>(ActiveHeight()) / static_cast<float>(std::max(Screen::Height(), 1));
}

void UIRoot::Enabled()
{
    ToolkitUpdate::Add(*this);
    Fit();
}

void UIRoot::Disabled()
{
    ToolkitUpdate::Remove(*this);
}

void UIRoot::Fit()
{
    const Vector3 scale = Vector3::One() * (2 / static_cast<float>(ActiveHeight()));
    // Runs every frame, so an unchanged scale must not report a source change.
    if (Identical(scale, Transform().LocalScale()))
        return;
    Transform().SetLocalScale(scale);
    ToolkitUpdate::NoteSourceChange();
}

bool UIViewer::Draws(const Camera& camera, int layer)
{
    // The mask keeps the shift within 32 bits.
    return camera.layerMask >> (layer & 31) & 1 && camera.Object().Get<UIViewer>();
}

Camera* UIViewer::CameraOf(int layer)
{
    Camera* first = nullptr;
    for (Camera* camera : RenderWorld::Cameras()) {
        // Of equal depths, the camera listed earlier stays.
        if (Draws(*camera, layer) && (!first || camera->depth < first->depth))
            first = camera;
    }
    return first;
}

Corners UIViewer::PictureCorners(const Camera& camera, const Vector3& near)
{
    const float z = camera.WorldToViewport(near).z;
    return {camera.ViewportToWorld({0, 0, z}), camera.ViewportToWorld({0, 1, z}), camera.ViewportToWorld({1, 1, z}),
            camera.ViewportToWorld({1, 0, z})};
}

}   // namespace engine
