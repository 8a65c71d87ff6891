#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/light.h"
#include "engine/render/renderer.h"

namespace engine {

/// Who takes part in drawing now: enabled renderers, cameras and lights, and the components that hear of it. Other
/// modules only read its lists.
class RenderWorld
{
public:
    static void Add(Renderer& renderer);
    static void Remove(Renderer& renderer);

    static std::vector<Renderer*>& Renderers();
    static std::vector<Camera*>& Cameras();
    static std::vector<Light*>& Lights();
    static std::vector<DrawEvents*>& Listeners();

    /// Tells those whose object came into the view of any enabled camera, or left the view of all.
    static void UpdateVisibility();

    /// Calls an event of the listeners on the camera's object, then those who hear the same of every camera.
    static void Tell(Camera& camera, void (DrawEvents::*event)(Camera&), const EventList<Camera&>& all);
    /// Tells the listeners on all objects with a renderer that the camera sees.
    static void TellSeen(const class CameraView& view, Camera& camera);
    /// Of all.
    static void TellAll(void (DrawEvents::*event)());
};

}   // namespace engine
