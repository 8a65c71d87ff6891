/*
 * Opens the update's panels by adding a component to a new dialog and letting it find its own
 * widgets. OpenPanel relies on Created filling the handles in a fixed order, and tests the last of
 * them to learn whether the search got through. The steps of the update then write into those
 * handles directly. RecoveryClient works apart from this and passes clicks to one list shared by
 * the whole class.
 */
#include "startup/screens/update_panels.h"

#include "foundation/scene/ec_ozmic_helper.h"
#include "startup/screens/ec_update_ui_manager.h"

namespace startup {

using foundation::ECOzmicHelper;

namespace {

/// `lastFound` is the field that the component looks up last. Its Created has logged which child is missing.
template <class Panel>
Panel& OpenPanel(const std::string& path, Handle<UILabel> Panel::*lastFound)
{
    Panel& panel = ECUpdateUIManagerInstance::Value().RequireDialog(path).Add<Panel>();
    // One field stands for all, because the search stops at the first missing child. Without
    // "Txt_State", for example, both sub_statusText and sub_progressText stay null.
    if (!(panel.*lastFound))
        throw std::runtime_error("the template " + path + " lacks a child, or isn't active");
    return panel;
}

}   // namespace

void UIPanelUpdate::Describe(ClassRecord<UIPanelUpdate>& c)
{
    c.Field("sub_groupAll", &UIPanelUpdate::sub_groupAll);
    c.Field("sub_progress", &UIPanelUpdate::sub_progress);
    c.Field("sub_programTextGroup", &UIPanelUpdate::sub_programTextGroup);
    c.Field("sub_programLocalVersion", &UIPanelUpdate::sub_programLocalVersion);
    c.Field("sub_programNewestVersion", &UIPanelUpdate::sub_programNewestVersion);
    c.Field("sub_resourceTextGroup", &UIPanelUpdate::sub_resourceTextGroup);
    c.Field("sub_resourceLocalVersion", &UIPanelUpdate::sub_resourceLocalVersion);
    c.Field("sub_resourceNewestVersion", &UIPanelUpdate::sub_resourceNewestVersion);
    c.Field("sub_statusText", &UIPanelUpdate::sub_statusText);
    c.Field("sub_progressText", &UIPanelUpdate::sub_progressText);
}

UIPanelUpdate& UIPanelUpdate::Open()
{
    return OpenPanel("ui/prefab/panel_update", &UIPanelUpdate::sub_progressText);
}

void UIPanelUpdate::Created()
{
    const auto label = [](const Handle<GameObject>& parent, std::string_view name) {
        return &ECOzmicHelper::RequireChild<UILabel>(parent.Get(), name);
    };
    // Groups are found before their contents, as each later search starts from a handle that is
    // already set.
    sub_groupAll = &ECOzmicHelper::RequireChild(&Object(), {"Widget", "Group_Progress"});
    sub_progress = &ECOzmicHelper::RequireChild<UISlider>(sub_groupAll.Get(), "Progress Bar");
    // Both groups of versions have children named "Txt_Local" and "Txt_Sever", so each label is
    // looked up below its own group.
    sub_programTextGroup = &ECOzmicHelper::RequireChild(sub_groupAll.Get(), {"VersionInfo", "TextGroup1"});
    sub_programLocalVersion = label(sub_programTextGroup, "Txt_Local");
    sub_programNewestVersion = label(sub_programTextGroup, "Txt_Sever");
    sub_resourceTextGroup = &ECOzmicHelper::RequireChild(sub_groupAll.Get(), {"VersionInfo", "TextGroup2"});
    sub_resourceLocalVersion = label(sub_resourceTextGroup, "Txt_Local");
    sub_resourceNewestVersion = label(sub_resourceTextGroup, "Txt_Sever");
    sub_statusText = label(sub_groupAll, "Txt_State");
    // Must stay the last search, since Open tests this field. A new widget belongs above it.
    sub_progressText = label(sub_groupAll, "Txt_Process");
}

// Needs a panel whose handles are set, because they are used without a test. With None, neither
// comparison holds and both groups are hidden.
void UIPanelUpdate::Reset(Versions shown)
{
    sub_programTextGroup->SetActive(shown == Versions::Program);
    sub_resourceTextGroup->SetActive(shown == Versions::Resources);
    sub_progress->SetValue(0);
    // The two labels of the resource versions aren't in this list, so they keep their text until a
    // step writes them.
    for (const auto& label : {sub_progressText, sub_statusText, sub_programLocalVersion, sub_programNewestVersion})
        label->SetText("");
}

void UIPanelMaintenanceInfo::Describe(ClassRecord<UIPanelMaintenanceInfo>& c)
{
    c.Field("reason_text", &UIPanelMaintenanceInfo::reason_text);
}

UIPanelMaintenanceInfo& UIPanelMaintenanceInfo::Open()
{
    return OpenPanel("ui/prefab/panel_maintenanceinfo", &UIPanelMaintenanceInfo::reason_text);
}

void UIPanelMaintenanceInfo::Created()
{
    reason_text = &ECOzmicHelper::RequireChild<UILabel>(&Object(), {"Widget", "Txt_Announcement"});
}

void RecoveryClient::Describe(ClassRecord<RecoveryClient>& c)
{
    // The first pair of parentheses fetches the shared list and the second fires it, so a listener
    // needs no link to the component that was clicked.
    c.Method("OnClick", [](RecoveryClient&) { Requested()(); });
}

EventList<>& RecoveryClient::Requested()
{
    // Never deleted, so code that runs during exit can still reach the list.
    static EventList<>& requested = *new EventList<>;
    return requested;
}

}   // namespace startup
