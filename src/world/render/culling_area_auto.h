#pragma once

#include "engine/render/cameras/draw_events.h"
#include "engine/render/renderer.h"
#include "foundation/main_thread_task.h"

namespace world {

using namespace engine;

class CullingArea_Auto;

/// The state of an area as the camera sees it. The numbers are stored in maps.
enum class CullingOptions_Auto
{
    _ = 0,   // no area around the camera names it: hidden
    Show = 1,
    AlwaysHide = 2   // whatever other areas say
};

/// A rule of an area, or the camera's present state of one.
struct CullingAreaSettings_Auto
{
    static void Describe(ClassRecord<CullingAreaSettings_Auto>& c);

    Handle<CullingArea_Auto> script;   // the area that it speaks of
    CullingOptions_Auto cullingOptions = CullingOptions_Auto::AlwaysHide;
};

/// A box of a map, the unit cube of its object, that owns the renderers inside it and says which areas are shown while
/// the camera is inside; see CullingCamera_Auto.
///
/// Only renderers below the object "CullingObjects" are owned. They are collected once, in the area's second frame.
class CullingArea_Auto final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<CullingArea_Auto>& c);

    using Renderers = std::vector<Handle<Renderer>>;
    /// Null while the list is not built.
    using Output = foundation::MyCustomIENumeratorOutput<std::shared_ptr<const Renderers>>;

    /// Collects the renderers whose centre lies in the box of its position and local scale, unturned. Unless forced,
    /// only when the number of all renderers has changed.
    void SetupVars(bool forceRecalculate);
    /// -1 while the list is not built.
    int GetObjectCount() const { return myRenderers ? static_cast<int>(myRenderers->size()) : -1; }
    /// Whether a point of the world lies in the box, turned and scaled as its object is; the faces belong to it.
    bool Contains(const Vector3& point) const;
    /// Touching is enough.
    static bool BoundsHitSomeWhere(const Bounds& b1, const Bounds& b2);

    // These wait one frame when the list is not built yet. The area may be destroyed meanwhile.
    Job GetHideRenderers(std::shared_ptr<Output> output) { return HandOut(this, std::move(output)); }
    Job GetShowRenderers(std::shared_ptr<Output> output) { return HandOut(this, std::move(output)); }
    Job DoHideRenderers() { return Switch(this, false); }
    Job DoShowRenderers() { return Switch(this, true); }

    std::vector<CullingAreaSettings_Auto> areaList;   // the rules while the camera is inside; may name this area
    Color gizmoColor = Color::White();

private:
    void Start() override;
    void DrawGizmos() override;

    Job CollectInNextFrame();
    static Job HandOut(Handle<CullingArea_Auto> area, std::shared_ptr<Output> output);
    static Job Switch(Handle<CullingArea_Auto> area, bool on);

    std::shared_ptr<const Renderers> myRenderers;
    std::size_t lastTotalRenderers = 0;
};

}   // namespace world
