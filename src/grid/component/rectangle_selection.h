#pragma once

#include "engine/canvas/rect_transform.h"

namespace grid {

using namespace engine;

class Velmorant;

/// Shows a rectangle while the left button drags, and then raises the grid's `OnRectangleSelection`. Escape drops it.
class RectangleSelection final : public Component
{
public:
    static void Describe(ClassRecord<RectangleSelection>& c);

    /// The top object of the scene's; when there is none, of a copy of "Prefabs/CanvasSelectionRectangle".
    static GameObject* CheckRectangleSelectionObject();

    /// Where the grid's plane shows at this pixel, in its local space; zero when it doesn't.
    Vector2 TransformScreenPointToLocalPosition(Vector2 screenPoint) const;

    Handle<RectTransform> selectionSquareImage;   // on a canvas whose units are pixels

private:
    void Start() override;
    void Update(float dt) override;

    Handle<Velmorant> m_vmr;
    Vector2 m_screenStartPos;
    Vector2 m_screenEndPos;
};

}   // namespace grid
