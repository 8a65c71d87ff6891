/*
 * Fits root canvases to their view and passes changed settings on. Fit derives a root's rectangle,
 * place in the world and scale factor from the view's pixels; it runs when a camera, a parent, the
 * scaler or the enabled state changes, and in every frame. What affects the drawing order goes
 * through MarkOrder to the display lists from the object upwards, while a new scale factor or
 * pixel setting reaches the components below through CanvasChanged. The root is looked up in the
 * hierarchy each time, not stored, so it can't go stale.
 */
#include "engine/canvas/canvas.h"

#include "engine/canvas/canvas_update.h"
#include "engine/canvas/display_list.h"
#include "engine/device/screen.h"

namespace engine {

namespace {

/// Only where it differs: a canvas at rest must not count as moved.
void PlaceInWorld(Transform& transform, const Vector3& position, const Quaternion& rotation, float scale)
{
    const Transform* parent = transform.Parent();
    const Vector3 local = parent ? parent->InverseTransformPoint(position) : position;
    const Quaternion turn = parent ? Inverse(parent->Rotation()) * rotation : rotation;
    // The scale asked for is that in the world, so the parents' scale is divided out: 0.5 below a
    // parent scaled by 2 gives 0.25.
    const Vector3 above = parent ? parent->LossyScale() : Vector3::One();
    const Vector3 size{scale / above.x, scale / above.y, scale / above.z};
    // A parent scaled to 0 makes a size infinite or NaN, and one such term spoils the whole sum.
    // The canvas then keeps its former place.
    if (!std::isfinite(local.x + local.y + local.z + size.x + size.y + size.z))
        return;
    const Quaternion& was = transform.LocalRotation();
    if (Identical(local, transform.LocalPosition()) && Identical(size, transform.LocalScale()) &&
        Identical(Vector4{turn.x, turn.y, turn.z, turn.w}, Vector4{was.x, was.y, was.z, was.w}))
        return;
    transform.SetLocalPosition(local);
    transform.SetLocalRotation(turn);
    transform.SetLocalScale(size);
    // Makes the next Raycast fit the canvases and update the lists before it looks for hits.
    CanvasUpdate::NoteMove();
}

}   // namespace

void Canvas::Describe(ClassRecord<Canvas>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Property("camera", &Canvas::GetCamera, &Canvas::SetCamera);
    c.Property("overrideSorting", &Canvas::OverridesSorting, &Canvas::SetOverrideSorting);
    c.Property("sortingOrder", &Canvas::SortingOrder, &Canvas::SetSortingOrder);
    c.Property("pixelPerfect", &Canvas::IsPixelPerfect, &Canvas::SetPixelPerfect);
    c.Property("scaleFactor", &Canvas::ScaleFactor);
    c.Property("rootCanvas", &Canvas::Root);
    c.Static("ForceUpdate", &CanvasUpdate::Run);
}

Canvas::Canvas() = default;
Canvas::~Canvas() = default;

Canvas* Canvas::NearestAbove(const GameObject& object)
{
    return static_cast<Canvas*>(object.GetInParents(ClassOf<Canvas>(), true));
}

Canvas* Canvas::RootAbove(const GameObject& object)
{
    Canvas* root = nullptr;
    for (const GameObject* above = &object; above; above = above->Parent()) {
        // Each canvas found replaces the one before, so the topmost is left at the end.
        if (Canvas* canvas = above->Get<Canvas>())
            root = canvas;
    }
    return root;
}

void Canvas::MarkOrder(const GameObject& object)
{
    // Not only the root: one that was a root at the last update keeps its list until the next, and may be one again.
    for (const GameObject* above = &object; above; above = above->Parent()) {
        const Canvas* canvas = above->Get<Canvas>();
        if (canvas && canvas->m_list)
            canvas->m_list->MarkOrder();
        // Noted without a list too: a root just enabled gets its list only in an update.
        if (canvas)
            CanvasUpdate::NoteMove();
    }
}

void Canvas::Enabled()
{
    CanvasUpdate::Canvases().push_back(this);
    MarkOrder(Object());
    Fit();
}

void Canvas::Disabled()
{
    std::erase(CanvasUpdate::Canvases(), this);
    // Without its list nothing of it is drawn or hit; MarkOrder then reaches the lists of the
    // canvases above.
    m_list.reset();
    MarkOrder(Object());
}

void Canvas::Destroyed()
{
    MarkOrder(Object());
}

void Canvas::ParentChanged()
{
    m_list.reset();
    Fit();
}

void Canvas::SetCamera(Camera* camera)
{
    // A nested canvas only stores it: GetCamera reads the root's, and Fit returns at once.
    m_camera = camera;
    Fit();
}

int Canvas::SortingOrder() const
{
    // Climbs to the first canvas that overrides, or to the root. Below a root of order 5, a nested
    // canvas set to 7 yields 5 until it overrides.
    const Canvas* above = m_overrideSorting || !Object().Parent() ? nullptr : NearestAbove(*Object().Parent());
    return above ? above->SortingOrder() : m_sortingOrder;
}

void Canvas::SetSortingOrder(int order)
{
    if (Assign(m_sortingOrder, order))
        MarkOrder(Object());
}

void Canvas::SetOverrideSorting(bool overrides)
{
    if (Assign(m_overrideSorting, overrides))
        MarkOrder(Object());
}

void Canvas::SetPixelPerfect(bool perfect)
{
    if (Assign(m_pixelPerfect, perfect))
        TellAllBelow(Object(), &CanvasBehaviour::CanvasChanged);
}

void Canvas::Fit()
{
    if (!IsActiveAndEnabled() || RootAbove(Object()) != this)
        return;
    const Camera* camera = m_camera.Get();
    const Rect view = camera ? camera->PixelRect()
                             : Rect{0, 0, static_cast<float>(Screen::Width()), static_cast<float>(Screen::Height())};
    // An empty view counts as one pixel, since pixels.y is a divisor below.
    const Vector2 pixels{std::max(view.width, 1.0f), std::max(view.height, 1.0f)};
    const auto* scaler = Object().Get<CanvasScaler>();
    const float factor = scaler && scaler->IsEnabled() ? scaler->FactorFor(pixels) : 1;

    RectTransform& rect = GetRectTransform();
    rect.SetAnchorMax(rect.AnchorMin());
    rect.SetPivot({0.5f, 0.5f});
    rect.SetSizeDelta(pixels / factor);
    if (camera) {
        const engine::Transform& eye = camera->Transform();
        // Half the height seen at PlaneDistance: 100 * tan(30°) = 57.7 for a field of view of 60°.
        // Over 1080 pixels, at factor 1, a canvas unit is then 115.5 / 1080 = 0.107 units of the
        // world.
        const float halfHeight = camera->orthographic ? camera->orthographicSize
                                                      : PlaneDistance * std::tan(camera->fieldOfView / 2 * DegToRad);
        PlaceInWorld(Transform(), eye.Position() + eye.Forward() * PlaneDistance, eye.Rotation(),
                     2 * halfHeight / pixels.y * factor);
    } else {
        // The pivot is the centre, so this puts the lower left corner at the origin.
        PlaceInWorld(Transform(), {pixels.x / 2, pixels.y / 2, 0}, Quaternion::Identity(), factor);
    }
    // Told last, so that the hooks find the new rectangle and place.
    if (Assign(m_scaleFactor, factor))
        TellAllBelow(Object(), &CanvasBehaviour::CanvasChanged);
}

void CanvasScaler::Describe(ClassRecord<CanvasScaler>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Property("referenceResolution", &CanvasScaler::ReferenceResolution, &CanvasScaler::SetReferenceResolution);
}

void CanvasScaler::SetReferenceResolution(Vector2 size)
{
    // A size below 1 or not finite is ignored, which keeps zero out of FactorFor's divisors.
    if (size.x >= 1 && size.y >= 1 && std::isfinite(size.x + size.y))
        m_reference = size;
    FitCanvas();
}

float CanvasScaler::FactorFor(Vector2 pixels) const
{
    // The smaller ratio wins: 1280 x 1024 pixels against 1920 x 1080 give min(0.667, 0.948) =
    // 0.667, and Fit makes the canvas 1920 x 1536 units.
    return std::min(pixels.x / m_reference.x, pixels.y / m_reference.y);
}

void CanvasScaler::FitCanvas() const
{
    if (auto* canvas = Object().Get<Canvas>())
        canvas->Fit();
}

void CanvasGroup::Describe(ClassRecord<CanvasGroup>& c)
{
    c.Parent<CanvasBehaviour>();
    c.Property("alpha", &CanvasGroup::Alpha, &CanvasGroup::SetAlpha);
}

}   // namespace engine
