#pragma once

#include "engine/core/event_list.h"
#include "engine/toolkit/controls/ui_progress_bar.h"
#include "engine/toolkit/widgets/ui_label.h"

namespace startup {

using namespace engine;

/// The screen of the update: versions, a status line and a progress bar. The steps of the update write into its widgets.
class UIPanelUpdate final : public Component
{
public:
    static void Describe(ClassRecord<UIPanelUpdate>& c);

    /// Opens "ui/prefab/panel_update". Throws when that is missing, or lacks a widget.
    static UIPanelUpdate& Open();

    enum class Versions
    {
        None,
        Program,
        Resources
    };
    /// For the start of a step: shows one group of versions, and empties the bar, its texts and the program's versions.
    void Reset(Versions shown);

    Handle<GameObject> sub_groupAll;
    Handle<UISlider> sub_progress;   // 0 to 1
    Handle<GameObject> sub_programTextGroup;
    Handle<UILabel> sub_programLocalVersion;
    Handle<UILabel> sub_programNewestVersion;
    Handle<GameObject> sub_resourceTextGroup;
    Handle<UILabel> sub_resourceLocalVersion;
    Handle<UILabel> sub_resourceNewestVersion;
    Handle<UILabel> sub_statusText;
    Handle<UILabel> sub_progressText;

private:
    void Created() override;
};

/// The notice that the servers are under maintenance.
class UIPanelMaintenanceInfo final : public Component
{
public:
    static void Describe(ClassRecord<UIPanelMaintenanceInfo>& c);

    /// Opens "ui/prefab/panel_maintenanceinfo". Throws when that is missing, or lacks its label.
    static UIPanelMaintenanceInfo& Open();

    Handle<UILabel> reason_text;

private:
    void Created() override;
};

/// Beside a toolkit button: a click asks the start-up object to delete the client's local data.
class RecoveryClient final : public Component
{
public:
    static void Describe(ClassRecord<RecoveryClient>& c);

    static EventList<>& Requested();
};

}   // namespace startup
