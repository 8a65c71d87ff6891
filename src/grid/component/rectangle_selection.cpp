/*
 * Lets the player drag a rectangle with the left button and passes its corners, in the grid's own
 * plane, to the grid's pointer. Whether the square is active is the state of the drag: a press
 * shows it, a release hides it and reports, and Escape hides it without a report.
 */
#include "grid/component/rectangle_selection.h"

#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/core/scene/scene.h"
#include "engine/input/input.h"
#include "grid/component/velmorant.h"

namespace grid {

void RectangleSelection::Describe(ClassRecord<RectangleSelection>& c)
{
    c.Field("selectionSquareImage", &RectangleSelection::selectionSquareImage);
}

GameObject* RectangleSelection::CheckRectangleSelectionObject()
{
    // One already in the scene is used, so repeated calls don't pile up copies.
    if (auto* present = Scene::FindComponent<RectangleSelection>())
        return &present->Object();
    const AssetRef<Template> source = Resources::Load<Template>("Prefabs/CanvasSelectionRectangle");
    if (!source || !source->Root())
        return nullptr;
    GameObject& copy = Instantiate(*source->Root());
    copy.SetName("VMR Rectangle Selector");
    return &copy;
}

void RectangleSelection::Start()
{
    m_vmr = Velmorant::instance();
    // Update takes an active square for a drag under way, so it must start hidden.
    if (selectionSquareImage)
        selectionSquareImage->Object().SetActive(false);
}

void RectangleSelection::Update(float)
{
    if (!selectionSquareImage)
        return;
    GameObject& square = selectionSquareImage->Object();
    if (Input::WentDown(MouseButton::Left)) {
        m_screenStartPos = Input::MousePosition();
        square.SetActive(true);
    }
    // Comes after the press, so Escape wins when both fall in one frame.
    if (Input::WentDown(Key::Escape))
        square.SetActive(false);
    if (!square.IsActiveSelf())
        return;

    // The press counts too: if the button is already up again in that frame, the end would
    // otherwise be left from the drag before.
    if (Input::IsHeld(MouseButton::Left) || Input::WentDown(MouseButton::Left))
        m_screenEndPos = Input::MousePosition();
    // From (300, 200) to (100, 100) the way is (-200, -100), the middle (200, 150) and the size
    // 200 by 100.
    const Vector2 way = m_screenEndPos - m_screenStartPos, middle = m_screenStartPos + way / 2;
    square.SetPosition({middle.x, middle.y, 0});
    selectionSquareImage->SetSizeDelta({std::abs(way.x), std::abs(way.y)});
    if (!Input::WentUp(MouseButton::Left))
        return;
    square.SetActive(false);
    // The longer side decides, so a way of (3, 5) is still a click and (0, 6) a selection. The
    // corners go on in the order of the drag, not sorted.
    if (m_vmr && std::max(std::abs(way.x), std::abs(way.y)) > 5) {
        m_vmr->Pointer().OnRectangleSelection(*m_vmr, TransformScreenPointToLocalPosition(m_screenStartPos),
                                              TransformScreenPointToLocalPosition(m_screenEndPos));
    }
}

Vector2 RectangleSelection::TransformScreenPointToLocalPosition(Vector2 screenPoint) const
{
    const Camera* camera = m_vmr ? m_vmr->Settings().cameraMain.Get() : nullptr;
    const std::optional<Vector3> hit =
        camera ? m_vmr->Ground().RaycastPlane(camera->ScreenRay(screenPoint)) : std::nullopt;
    // Without a camera, or when the ray misses the plane, the result is (0, 0).
    return hit ? Vector2{hit->x, hit->y} : Vector2();
}

}   // namespace grid
