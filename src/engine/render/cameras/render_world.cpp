/*
 * Holds the lists of renderers, cameras, lights and draw listeners, and carries draw events to
 * those listeners. Each list is made at its first use and never destroyed, so code that runs late
 * at exit can still reach it. Renderers carry their own index into their list. The event calls ask
 * a listener for its component first and pass over it when there is none.
 */
#include "engine/render/cameras/render_world.h"

#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera_pass.h"

namespace engine {

std::vector<Renderer*>& RenderWorld::Renderers()
{
    static auto& renderers = *new std::vector<Renderer*>;
    return renderers;
}

std::vector<Camera*>& RenderWorld::Cameras()
{
    static auto& cameras = *new std::vector<Camera*>;
    return cameras;
}

std::vector<Light*>& RenderWorld::Lights()
{
    static auto& lights = *new std::vector<Light*>;
    return lights;
}

std::vector<DrawEvents*>& RenderWorld::Listeners()
{
    static auto& listeners = *new std::vector<DrawEvents*>;
    return listeners;
}

void RenderWorld::Add(Renderer& renderer)
{
    renderer.m_index = Renderers().size();
    Renderers().push_back(&renderer);
}

void RenderWorld::Remove(Renderer& renderer)
{
    // The last one takes its place.
    std::vector<Renderer*>& all = Renderers();
    // Removal takes the same time however long the list is, but doesn't keep its order: taking out
    // number 1 of 4 moves number 3 to place 1. If the renderer is itself the last, both lines
    // write what was there already. It must be in the list when this is called.
    all.back()->m_index = renderer.m_index;
    all[renderer.m_index] = all.back();
    all.pop_back();
}

// The listeners are gone through by index: a component may be made meanwhile. None ends before the frame does.

void RenderWorld::UpdateVisibility()
{
    std::vector<DrawEvents*>& listeners = Listeners();
    if (listeners.empty())
        return;
    static std::vector<CameraView> views;   // kept for its memory
    views.clear();
    for (const Camera* camera : Cameras())
        views.emplace_back(*camera);
    for (std::size_t i = 0; i < listeners.size(); ++i) {
        DrawEvents& listener = *listeners[i];
        Component* component = listener.Listener();
        if (!component) {
            listener.m_visible = false;   // it hears anew when it comes back
            continue;
        }
        // Without cameras this is false, so whatever was visible becomes invisible.
        bool seen = std::any_of(views.begin(), views.end(),
                                [&](const CameraView& view) { return view.Sees(component->Object()); });
        if (seen == listener.m_visible)
            continue;
        // Stored before the event, so a change is told once, whatever the handler does.
        listener.m_visible = seen;
        RunLogged([&] { seen ? listener.BecameVisible() : listener.BecameInvisible(); });
    }
}

void RenderWorld::Tell(Camera& camera, void (DrawEvents::*event)(Camera&), const EventList<Camera&>& all)
{
    std::vector<DrawEvents*>& listeners = Listeners();
    for (std::size_t i = 0; i < listeners.size(); ++i) {
        Component* component = listeners[i]->Listener();
        // Compared by address: only listeners on the very object that carries the camera hear
        // this.
        if (component && &component->Object() == &camera.Object())
            RunLogged([&] { (listeners[i]->*event)(camera); });
    }
    RunLogged([&] { all(camera); });
}

void RenderWorld::TellSeen(const CameraView& view, Camera& camera)
{
    std::vector<DrawEvents*>& listeners = Listeners();
    for (std::size_t i = 0; i < listeners.size(); ++i) {
        Component* component = listeners[i]->Listener();
        if (component && view.Sees(component->Object()))
            RunLogged([&] { listeners[i]->AboutToBeDrawn(camera); });
    }
}

void RenderWorld::TellAll(void (DrawEvents::*event)())
{
    std::vector<DrawEvents*>& listeners = Listeners();
    for (std::size_t i = 0; i < listeners.size(); ++i) {
        if (listeners[i]->Listener())
            RunLogged([&] { (listeners[i]->*event)(); });
    }
}

}   // namespace engine
