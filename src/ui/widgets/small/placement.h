#pragma once

#include "engine/canvas/rect_transform.h"
#include "engine/render/cameras/camera.h"

namespace ui {

using namespace engine;

/// Stretches the toolkit widget on its object from its position to the screen's right edge, and has a progress bar above
/// show its value anew.
class JQRightAlign final : public Component
{
public:
    static void Describe(ClassRecord<JQRightAlign>& c);

    Handle<Camera> uiCamera;   // none: the one that shows its layer

private:
    void Update(float dt) override;

    std::optional<int> m_lastWidth;
};

/// Keeps its object `index` / `maxIndex` of the way from `offset` to the screen's right edge.
class JQMark final : public Component
{
public:
    static void Describe(ClassRecord<JQMark>& c);

    Handle<Camera> uiCamera;   // none: the one that shows its layer
    int index = 0;
    int maxIndex = 1;   // 0: it stays in place
    float offset = 0;   // x in the parent's space

private:
    void Update(float dt) override;
};

/// Lets scripts order its object among the siblings.
class SorterTag final : public Component
{
public:
    static void Describe(ClassRecord<SorterTag>& c);

    int Space3D = 0;   // only kept for scripts

    int GetSorter() const { return Transform().SiblingIndex(); }
    /// -1 is the first place, too.
    void SetSorter(int index) { Transform().SetSiblingIndex(index == -1 ? 0 : index); }
    /// The local z.
    void SetSpace3D(float z);
};

/// The frame of a tutorial: lays its rectangle over another one of the canvas.
class GuideToPos final : public Component
{
public:
    static void Describe(ClassRecord<GuideToPos>& c);

    /// With `updateSet` it follows the target. Without, it is placed once, when a new panel has been laid out: at the end
    /// of the next frame. Null changes nothing; throws for a target without a rectangle.
    void SetTarget(GameObject* target, bool updateSet);
    void DelTarget();

private:
    void Update(float dt) override;

    Job PlaceLater();
    void Place();

    Handle<RectTransform> m_target;
    bool m_follows = false;
    JobHandle m_waiting;
};

}   // namespace ui
