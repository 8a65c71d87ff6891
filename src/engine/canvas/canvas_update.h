#pragma once

#include "engine/core/engine_object.h"
#include "engine/maths/vector.h"

#include <vector>

namespace engine {

class Camera;
class Canvas;
class Graphic;

/// A graphic under a point of the screen.
struct GraphicHit
{
    Handle<Graphic> graphic;
    Handle<Camera> camera;   // that of its canvas
};

/// The canvases' work in the Layout phase. Whoever changes something only sets a mark; then, once a frame:
///
/// 1. root canvases are fitted to their cameras,
/// 2. marked layouts are rebuilt (layout/layout.h), then marked meshes (graphics/graphic.h); marks that this sets are
///    served too, a bounded number of times,
/// 3. each root's display list writes what has moved, faded or changed into its batches.
///
/// Drawing only uploads those, so sizes, hits and events are the same whether or not a picture is made.
class CanvasUpdate
{
public:
    /// All three steps, now. Does nothing while they run.
    static void Run();
    /// The first and the last: hits are then where the objects are.
    static void UpdatePlaces();

    /// Appends the graphics that take a pointer there, the one drawn last first. It sees every change that went through
    /// the canvas UI's classes; what was moved by its Transform alone, from the next update on.
    static void Raycast(Vector2 screenPoint, std::vector<GraphicHit>& hits, std::size_t most = SIZE_MAX);

    // For the module's own classes.
    static void NoteMove() { m_hasMoved = true; }
    static void MarkMesh(Graphic& graphic);
    /// The enabled ones.
    static std::vector<Canvas*>& Canvases();

private:
    static void RebuildMeshes();
    static void UpdateLists();

    inline static bool m_hasMoved = false;
};

}   // namespace engine
