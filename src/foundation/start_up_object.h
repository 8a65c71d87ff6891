#pragma once

#include "engine/core/scene/component.h"
#include "script/entry_point_settings.h"

#include <atomic>

namespace foundation {

using namespace engine;

/// What all folders know of the persistent start-up object. client::EntryPoint sets and ticks it; its settings are
/// script::EntryPointSettings.
struct StartUpObject
{
    /// None before the start scene is loaded and after a release-all.
    inline static Handle<Component> component;
    /// The host of jobs that belong to no other component. Throws when there is none.
    static Component& Get();

    /// Engine time and frame time at the last frame that ticked, in seconds.
    inline static float CurTime = 0;
    inline static float DeltaTime = 0;

    static bool IsNoResourceUpdate();

    /// The packages shipped with the application.
    static std::string GetResBaseRelativePath() { return "res_base"; }
    static std::string GetResBaseFullPath() { return "assets://" + GetResBaseRelativePath(); }
};

/// The asset roots, as the other folders read them.
struct EntryPointParam
{
    static const std::string& AssetsPath() { return script::EntryPointSettings::AssetsPath; }
    static const std::string& BackupAssetsPath() { return script::EntryPointSettings::BackupAssetsPath; }
};

/// When the client last ran and last came back from a pause, by the clock of ECUtility::GetTime. Any thread reads.
struct EntryPointCache
{
    inline static std::atomic<double> LastUpdateTime = 0;
    inline static std::atomic<double> LastResumeTime = 0;
    /// Whether the internet is reached over the carrier's network.
    inline static std::atomic<bool> IsWirelessNetwork = false;

    /// Off: `IsWirelessNetwork` keeps its last value.
    inline static bool isNeedUpdateWirelessNetwork = true;

    /// Once a frame.
    static void Update();
    /// Came back less than 4 seconds ago, or is coming back right now.
    static bool IsJustResumed();
};

}   // namespace foundation
