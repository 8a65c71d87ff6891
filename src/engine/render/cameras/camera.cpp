/*
 * Enters enabled cameras in a shared list and converts points between world, viewport and screen.
 * The way from the world leads through View and Projection, the way to pixels through PixelRect,
 * and each has its way back. Rays are made from two points that were converted back to the world.
 * Drawing is left to Drawing and CameraPass.
 */
#include "engine/render/cameras/camera.h"

#include "engine/core/scene/game_object.h"
#include "engine/device/screen.h"
#include "engine/render/cameras/camera_pass.h"
#include "engine/render/cameras/drawing.h"

#include <algorithm>

namespace engine {

// `view`, `projection` and `invertWinding` are not registered here, though CopySettings does copy
// them.
void Camera::Describe(ClassRecord<Camera>& c)
{
    c.Field("depth", &Camera::depth).Field("layerMask", &Camera::layerMask);
    c.Field("cullDistances", &Camera::cullDistances);
    c.Field("clear", &Camera::clear).Field("background", &Camera::background).Field("sky", &Camera::sky);
    c.Field("orthographic", &Camera::orthographic).Field("fieldOfView", &Camera::fieldOfView);
    c.Field("orthographicSize", &Camera::orthographicSize);
    c.Field("nearPlane", &Camera::nearPlane).Field("farPlane", &Camera::farPlane).Field("aspect", &Camera::aspect);
    c.Field("viewport", &Camera::viewport).Field("target", &Camera::target);
    c.Field("highRange", &Camera::highRange).Field("multisampling", &Camera::multisampling);
    c.Field("depthTexture", &Camera::depthTexture).Field("occlusion", &Camera::occlusion);
    c.Field("flares", &Camera::flares);
}

// Main and Showing search only this list, so they can find a camera from here until Disabled takes
// it out.
void Camera::Enabled()
{
    RenderWorld::Cameras().push_back(this);
}

void Camera::Disabled()
{
    std::erase(RenderWorld::Cameras(), this);
}

Camera* Camera::Main()
{
    for (Camera* camera : RenderWorld::Cameras()) {
        if (camera->Object().Tag() == "MainCamera")
            return camera;
    }
    return nullptr;
}

Camera* Camera::Current()
{
    return CameraPass::Current();
}

bool Camera::MakesPicture()
{
    return CameraPass::MakesPicture();
}

Camera* Camera::Showing(int layer)
{
    Camera* first = nullptr;
    for (Camera* camera : RenderWorld::Cameras()) {
        // The mask keeps the shift below 32, so layer 32 counts as 0. Of cameras with equal depth,
        // the one earlier in the list stays.
        if (camera->layerMask >> (layer & 31) & 1 && (!first || camera->depth < first->depth))
            first = camera;
    }
    return first;
}

Rect Camera::PixelRect() const
{
    // Edges are rounded, not sizes, so that viewports side by side leave no gap: halves of 101
    // pixels become 0 to 51 and 51 to 101. An x of -0.25 with a width of 1 gives 0 to 0.75 of the
    // picture.
    float width = static_cast<float>(target ? target->Width() : Screen::Width());
    float height = static_cast<float>(target ? target->Height() : Screen::Height());
    // What lies outside the picture is cut off.
    float left = std::round(Clamp01(viewport.x) * width),
          right = std::round(Clamp01(viewport.x + viewport.width) * width);
    float bottom = std::round(Clamp01(viewport.y) * height);
    float top = std::round(Clamp01(viewport.y + viewport.height) * height);
    return {left, bottom, right - left, top - bottom};
}

float Camera::Aspect() const
{
    if (aspect > 0)
        return aspect;
    Rect pixels = PixelRect();
    // An empty rectangle counts as square, which avoids a division by 0.
    return pixels.width > 0 && pixels.height > 0 ? pixels.width / pixels.height : 1;
}

Matrix Camera::View() const
{
    return view ? *view : Matrix::View(Transform().Position(), Transform().Rotation());
}

Matrix Camera::Projection() const
{
    if (projection)
        return *projection;
    if (!orthographic)
        return Matrix::Perspective(fieldOfView, Aspect(), NearPlane(), farPlane);
    // A size of 5 with an aspect of 2 shows 10 units to each side and 5 up and down.
    float height = orthographicSize, width = height * Aspect();
    return Matrix::Orthographic(-width, width, -height, height, nearPlane, farPlane);
}

Vector3 Camera::WorldToViewport(const Vector3& point) const
{
    Vector3 seen = View().TransformPoint(point);
    Vector3 clip = Projection().ProjectPoint(seen);
    // A point beside the camera has no place in the picture.
    auto place = [](float v) { return std::isfinite(v) ? v / 2 + 0.5f : 0.5f; };
    // The camera looks along negative z in its own space, hence the sign. A point behind it still
    // gets an x and y; only the negative distance tells it apart.
    return {place(clip.x), place(clip.y), -seen.z};
}

Vector3 Camera::ViewportToWorld(const Vector3& point) const
{
    // On the line of all points that show there: the one at the right distance. Right for every projection, and for a
    // distance of 0 too.
    Matrix back = Projection().Inverse();
    float x = point.x * 2 - 1, y = point.y * 2 - 1;
    // The two ends of that line, in the camera's space.
    Vector3 near = back.ProjectPoint({x, y, -1}), far = back.ProjectPoint({x, y, 1});
    float depth = far.z - near.z;
    // Looks for the place where z is -point.z. With ends at -1 and -101, a distance of 11 gives
    // (-11 + 1) / -100 = 0.1 of the way. A distance of 0 gives -0.01, just before the near end. If
    // both ends have the same depth, the near one is taken.
    Vector3 seen = depth != 0 ? near + (far - near) * ((-point.z - near.z) / depth) : near;
    return View().AffineInverse().TransformPoint(seen);
}

Vector3 Camera::ViewportToScreen(const Vector3& point) const
{
    Rect pixels = PixelRect();
    return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vector3 Camera::ScreenToViewport(const Vector3& point) const
{
    Rect pixels = PixelRect();
    // A rectangle without width or height gives 0 and not infinity.
    auto part = [](float way, float whole) { return whole > 0 ? way / whole : 0; };
    return {part(point.x - pixels.x, pixels.width), part(point.y - pixels.y, pixels.height), point.z};
}

Ray Camera::ViewportRay(Vector2 point) const
{
    // The second point lies one unit deeper at the same place in the picture, so the direction is
    // right for perspective and parallel views alike.
    Vector3 near = ViewportToWorld({point.x, point.y, NearPlane()});
    Vector3 far = ViewportToWorld({point.x, point.y, NearPlane() + 1});
    return {near, (far - near).Normalized()};
}

Ray Camera::ScreenRay(Vector2 point) const
{
    // The 0 has no effect, as ViewportRay sets its own distances.
    Vector3 inView = ScreenToViewport({point.x, point.y, 0});
    return ViewportRay({inView.x, inView.y});
}

std::array<Vector3, 8> Camera::FrustumCorners() const
{
    // The view is applied first, then the projection. The namespace must be named, since this
    // method hides the function.
    return engine::FrustumCorners(Projection() * View());
}

void Camera::Render(Shader* replacement, std::string_view tag)
{
    Drawing::RenderByHand(*this, replacement, tag);
}

EventList<Camera&>& Camera::BeforeCulling()
{
    // Made at the first call and never deleted, so that the list can still be used while other
    // static objects are destroyed at exit. The two below work the same way.
    static auto& events = *new EventList<Camera&>;
    return events;
}

EventList<Camera&>& Camera::BeforeDrawing()
{
    static auto& events = *new EventList<Camera&>;
    return events;
}

EventList<Camera&>& Camera::AfterDrawing()
{
    static auto& events = *new EventList<Camera&>;
    return events;
}

}   // namespace engine
