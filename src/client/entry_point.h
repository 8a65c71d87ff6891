#pragma once

#include "client/lua/entry_point_settings.h"
#include "client/lua/script_registry.h"
#include "engine/core/component.h"

namespace client {

/// The one persistent start-up object: makes the script state, runs the start-up sequence, then drives every frame.
class EntryPoint final : public Component, public EntryPointSettings
{
public:
    static void Describe(ClassRecord<EntryPoint>& c);

    /// Null before the start scene is loaded and after a release-all.
    static EntryPoint* Instance() { return m_instance.Get(); }

    /// Engine time and frame time at the last frame that ticked, in seconds.
    inline static float CurTime = 0;
    inline static float DeltaTime = 0;

private:
    inline static Handle<EntryPoint> m_instance;
};

}  // namespace client
