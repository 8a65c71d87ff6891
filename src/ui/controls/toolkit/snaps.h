#pragma once

#include "engine/core/event_list.h"
#include "engine/render/cameras/camera.h"
#include "engine/toolkit/widgets/ui_widget.h"

namespace ui {

using namespace engine;

/// Fits its object to a container in every frame. With `runOnlyOnce` it switches itself off after the first, and runs once
/// more whenever the screen gets another size.
class ContainerFollower : public Component
{
public:
    static void Describe(ClassRecord<ContainerFollower>& c);

    /// Its widget; else its panel's clip region, or a screen around the panel's origin; else the bounds of the widgets below it.
    Handle<GameObject> container;
    bool runOnlyOnce = true;

    virtual void Reposition() = 0;

protected:
    struct ContainerRect
    {
        Box2 box;
        const engine::Transform* space;   // null: the world

        Vector3 ToWorld(Vector2 point) const;
    };

    /// None without a container.
    std::optional<ContainerRect> FindContainerRect() const;
    /// The same, and none for one without a size.
    std::optional<ContainerRect> FindRectToCover() const;
    /// Keeps its own z.
    void MoveTo(const Vector3& world);

    /// While it does, nothing is moved, and its one run is still to come.
    virtual bool Rests() const { return false; }
    void Start() override;

private:
    void Created() override;
    void Update(float dt) override;
    void Destroyed() override;

    bool m_hasStarted = false;
    EventList<>::Token m_listening = 0;
};

/// Gives its widget the container's rectangle.
class UIResizedSnap final : public ContainerFollower
{
public:
    static void Describe(ClassRecord<UIResizedSnap>& c) { c.Parent<ContainerFollower>(); }
    void Reposition() override;
};

/// Scales its widget to the container's size, and puts it on the container's centre.
class UIScaledSnap final : public ContainerFollower
{
public:
    static void Describe(ClassRecord<UIScaledSnap>& c) { c.Parent<ContainerFollower>(); }
    void Reposition() override;
};

/// Puts a point of the bounds of its own widgets on a side of the container, or of the camera's picture. It rests while a
/// clip plays on its object.
class UIBoundsAnchor final : public ContainerFollower
{
public:
    enum class Side
    {
        BottomLeft,
        Left,
        TopLeft,
        Top,
        TopRight,
        Right,
        BottomRight,
        Bottom,
        Center
    };

    static void Describe(ClassRecord<UIBoundsAnchor>& c);

    Handle<Camera> uiCamera;   // none: the one that draws its layer
    Side side = Side::Center;
    UIPivot boundsPivot = UIPivot::Center;
    Vector2 relativeOffset;             // in sizes of the container
    Vector2 pixelOffset;                // in its units, or in pixels without one
    Handle<UIWidget> widgetContainer;   // the older way to name the container

    void Reposition() override;

private:
    void Start() override;
    bool Rests() const override;
};

/// A mark for tools; it does nothing.
class UINoBounds final : public Component
{
public:
    static void Describe(ClassRecord<UINoBounds>&) {}
};

}   // namespace ui
