#pragma once

#include "engine/core/event_list.h"

namespace engine {

class Transform;

/// An object has got another parent, or another place among its siblings.
struct HierarchyChange
{
    Transform& moved;
    Transform* oldParent;   // the present one when only the place has changed
    bool keptWorldPose;
};

/// Called inside the change, before the steps of components that it wakes. Handlers take note; they don't move, switch
/// or destroy objects.
EventList<const HierarchyChange&>& HierarchyChanged();

}   // namespace engine
