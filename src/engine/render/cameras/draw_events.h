#pragma once

namespace engine {

class Camera;
class Component;

/// What a component may hear of drawing. It derives from this too and overrides what it wants:
///
///     class Mirror final : public Component, public DrawEvents { void AboutToBeDrawn(Camera& camera) override; };
///
/// Only enabled components on active objects hear anything. All of this happens in every frame, also while nobody looks
/// at the picture and none is made.
class DrawEvents
{
public:
    DrawEvents(const DrawEvents&) = delete;
    DrawEvents& operator=(const DrawEvents&) = delete;

    // Of a renderer on the component's object.

    /// An enabled camera sees it, and none did in the frame before; or the other way round.
    virtual void BecameVisible() {}
    virtual void BecameInvisible() {}
    /// Once for every camera that sees it.
    virtual void AboutToBeDrawn(Camera&) {}

    // Of a camera on the component's object.
    virtual void BeforeCulling(Camera&) {}
    virtual void BeforeDrawing(Camera&) {}
    virtual void AfterDrawing(Camera&) {}

    /// The time for labels, see Gui. Before the cameras.
    virtual void DrawGui() {}
    /// The time for lines that only tests and tools see, see Gizmos::Collect.
    virtual void DrawGizmos() {}

protected:
    DrawEvents();
    virtual ~DrawEvents();

private:
    friend class RenderWorld;

    /// The component that this is a part of, while it is active.
    Component* Listener();

    Component* m_component = nullptr;
    bool m_visible = false;
};

}   // namespace engine
