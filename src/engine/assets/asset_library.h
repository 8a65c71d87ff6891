#pragma once

#include "engine/assets/request.h"
#include "engine/core/asset.h"

namespace engine {

/// Holds every asset that came out of a file, so that it doesn't end with its last user but is there for the next.
class AssetLibrary
{
public:
    static void Hold(AssetRef<Asset> asset);
    static int Count();

    /// Ends the assets that are held here only: those that no scene object, script or other holder reaches, directly or
    /// through the described fields of other assets, templates' components included. Takes some frames. The result is
    /// their number.
    static Request<int> Sweep();
    /// The part of a frame that sweeps.
    static void RunSweep();
};

}   // namespace engine
