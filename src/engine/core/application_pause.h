#pragma once

#include "engine/core/event_list.h"

namespace engine {

/// What `Frame::Pause` was told last, for modules that have no component to hear of it.
struct ApplicationPause
{
    static bool IsPaused();
    /// Raised before the components' Paused steps.
    static EventList<bool>& Changed();
};

}   // namespace engine
