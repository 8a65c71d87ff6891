/*
 * Draws the gizmos of three kinds of event, after those of WEvent: a green line from a creating
 * event to its initPos, if it has one, and a wire sphere for the trap trigger.
 */
#include "cutscenes/drama/script_events.h"

#include "engine/render/overlays/gizmos.h"

namespace cutscenes {

namespace {

void DrawLineToPlace(const Component& event, const Transform* place)
{
    Gizmos::color = {0, 1, 0, 1};
    if (place)
        Gizmos::DrawLine(event.Transform().Position(), place->Position());
}

}   // namespace

void CGLuaEventCreateHostPlayer::DrawGizmos()
{
    WEvent::DrawGizmos();
    DrawLineToPlace(*this, initPos.Get());
}

void CGLuaEventCreatePlayer::DrawGizmos()
{
    WEvent::DrawGizmos();
    DrawLineToPlace(*this, initPos.Get());
}

void CGLuaEventTrapTrigger::DrawGizmos()
{
    WEvent::DrawGizmos();
    // Sets no colour, so the sphere gets the current one.
    Gizmos::DrawWireSphere(Transform().Position(), radius);
}

}   // namespace cutscenes
