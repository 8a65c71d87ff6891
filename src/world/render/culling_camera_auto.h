#pragma once

#include "world/render/culling_area_auto.h"

#include <unordered_map>

namespace world {

/// What is seen while the camera is in no area. The numbers are stored in maps; nothing is printed.
enum class CullingCameraOption_OutsideAllAreas_Auto
{
    PrintErrorHideAllGroups = 0,
    PrintErrorShowAllGroups = 1,
    HideAllGroups = 2,
    ShowAllGroups = 3
};

/// On the camera's object: switches the renderers of the areas on and off, by the rules of the areas that it is in. It
/// knows the areas that are active when it is created.
///
/// A renderer is hidden when any of its areas is AlwaysHide, else shown when any is Show, else hidden. All renderers that
/// a NormalInstancing has taken count as one, and that is switched. Deciding takes a frame for each area, during which
/// movement is ignored; then all change at once.
class CullingCamera_Auto final : public Component
{
public:
    static void Describe(ClassRecord<CullingCamera_Auto>& c);

    CullingCameraOption_OutsideAllAreas_Auto outsideAllAreas{};
    /// Freezes what is seen. When it is set before the creation, no area is ever known.
    bool disableCullingForTest = false;

private:
    using Areas = std::vector<Handle<CullingArea_Auto>>;
    /// Whether each is to be shown; for the renderers that a prop has taken, the prop.
    using RendererStates = std::unordered_map<Handle<Component>, bool>;
    struct Calculation;

    void Created() override;
    void Update(float dt) override;

    static bool SameAreaList(const Areas& oldList, const Areas& newList);
    /// Applies the rules of an area that the camera is in.
    void EnableGroupsFromCollider(const CullingArea_Auto& area);
    Job RecalculateCulling(bool weAreInAtLeastOneArea);
    /// One pass over the areas that have this option, or over all.
    Job Gather(std::optional<CullingOptions_Auto> option, bool show, RendererStates& states);
    static void SetRendererSetting(const CullingArea_Auto::Renderers& rens, RendererStates& dict, bool value);

    Areas cullingAreas;
    std::vector<CullingAreaSettings_Auto> currentCameraSettingsForAllAreas;   // in the same order
    Areas lastAreaList;
    Areas m_areasAround;   // kept for its memory
    Vector3 lastPos;
    bool calculatingCulling = false;
    bool m_brokenOff = false;   // the last calculation has changed no renderer, so the next is due at once
};

}   // namespace world
