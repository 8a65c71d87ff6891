#pragma once

namespace foundation {

/// Small services for entities and clocks.
struct ECUtility
{
    /// Seconds of the device's tick clock, which never runs backwards.
    static double GetTime();
};

}   // namespace foundation
