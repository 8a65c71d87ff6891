/*
 * Chooses which renderers are on from the areas that the camera stands in. Created collects the
 * areas once. Update notices when the areas around the camera change, merges their rules into one
 * option for each known area and starts a job. The job walks the areas in passes spread over
 * frames, a later pass overwriting an earlier one in a map, and then switches everything in one
 * go. Until it ends, calculatingCulling keeps Update from changing the options that the job reads.
 */
#include "world/render/culling_camera_auto.h"

#include "engine/core/scene/scene.h"
#include "world/render/instancing/normal_instancing.h"

namespace world {

/// Lives in the job, and so ends with it, however the job ends.
struct CullingCamera_Auto::Calculation
{
    explicit Calculation(CullingCamera_Auto& owner) : camera(&owner) { owner.calculatingCulling = true; }
    ~Calculation()
    {
        if (!camera)
            return;
        camera->calculatingCulling = false;
        // A job that ends early leaves isFinished false, which lets the next Update past both its
        // distance check and its list check.
        camera->m_brokenOff = !isFinished;
    }

    Handle<CullingCamera_Auto> camera;
    bool isFinished = false;
};

void CullingCamera_Auto::Describe(ClassRecord<CullingCamera_Auto>& c)
{
    c.Field("outsideAllAreas", &CullingCamera_Auto::outsideAllAreas);
    c.Field("disableCullingForTest", &CullingCamera_Auto::disableCullingForTest);
}

void CullingCamera_Auto::Created()
{
    if (disableCullingForTest)
        return;
    for (CullingArea_Auto* area : Scene::FindComponents<CullingArea_Auto>()) {
        cullingAreas.push_back(area);
        currentCameraSettingsForAllAreas.push_back({area});
    }
}

void CullingCamera_Auto::Update(float)
{
    constexpr float leastMove = 0.05f;
    const Vector3 position = Transform().Position();
    if (disableCullingForTest || calculatingCulling || (!m_brokenOff && Distance(position, lastPos) < leastMove))
        return;
    lastPos = position;

    m_areasAround.clear();
    for (const Handle<CullingArea_Auto>& area : cullingAreas) {
        if (area && area->Contains(position))
            m_areasAround.push_back(area);
    }
    if (!m_brokenOff && SameAreaList(lastAreaList, m_areasAround))
        return;
    lastAreaList = m_areasAround;

    // Without this reset, options from areas that the camera has left would stay in force.
    for (CullingAreaSettings_Auto& state : currentCameraSettingsForAllAreas)
        state.cullingOptions = CullingOptions_Auto::_;
    for (const Handle<CullingArea_Auto>& area : lastAreaList)
        EnableGroupsFromCollider(*area);
    StartJob(RecalculateCulling(!lastAreaList.empty()));
}

bool CullingCamera_Auto::SameAreaList(const Areas& oldList, const Areas& newList)
{
    // Comparing place by place is enough, as both lists are picked from cullingAreas in its order.
    return std::ranges::equal(oldList, newList, [](auto& a, auto& b) { return a.InstanceId() == b.InstanceId(); });
}

void CullingCamera_Auto::EnableGroupsFromCollider(const CullingArea_Auto& area)
{
    using enum CullingOptions_Auto;
    for (const CullingAreaSettings_Auto& rule : area.areaList) {
        const auto state = std::ranges::find(currentCameraSettingsForAllAreas, rule.script.Get(),
                                             [](const CullingAreaSettings_Auto& s) { return s.script.Get(); });
        // AlwaysHide is final: Show and AlwaysHide for the same area end as AlwaysHide in either
        // order. A rule for an area that was not found at creation is passed over.
        if (state == currentCameraSettingsForAllAreas.end() || state->cullingOptions == AlwaysHide)
            continue;
        if (rule.cullingOptions == Show || rule.cullingOptions == AlwaysHide)
            state->cullingOptions = rule.cullingOptions;
    }
}

Job CullingCamera_Auto::RecalculateCulling(bool weAreInAtLeastOneArea)
{
    using enum CullingCameraOption_OutsideAllAreas_Auto;
    Calculation calculation(*this);
    RendererStates states;
    co_await Gather(CullingOptions_Auto::_, false, states);
    std::optional shown = CullingOptions_Auto::Show;
    // Outside all areas each option is still _, so a pass for Show matches nothing and all stays
    // hidden. Without the filter the pass takes every area: with 10 live areas the job then awaits
    // NextFrame 20 times instead of 10.
    if (!weAreInAtLeastOneArea && (outsideAllAreas == PrintErrorShowAllGroups || outsideAllAreas == ShowAllGroups))
        shown.reset();
    co_await Gather(shown, true, states);
    co_await Gather(CullingOptions_Auto::AlwaysHide, false, states);

    for (const auto& [target, isShown] : states) {
        // The target may have been destroyed in the frames since it was gathered.
        if (target)
            target->SetEnabled(isShown);
    }
    calculation.isFinished = true;
}

Job CullingCamera_Auto::Gather(std::optional<CullingOptions_Auto> option, bool show, RendererStates& states)
{
    for (const CullingAreaSettings_Auto& state : currentCameraSettingsForAllAreas) {
        if (!state.script || (option && state.cullingOptions != *option))
            continue;
        const auto output = std::make_shared<CullingArea_Auto::Output>();
        Job handOut = show ? state.script->GetShowRenderers(output) : state.script->GetHideRenderers(output);
        co_await std::move(handOut);
        if (output->GetOutput())
            SetRendererSetting(*output->GetOutput(), states, show);
        co_await NextFrame();
    }
}

void CullingCamera_Auto::SetRendererSetting(const CullingArea_Auto::Renderers& rens, RendererStates& dict, bool value)
{
    for (const Handle<Renderer>& renderer : rens) {
        // Renderers with the same ShownBy component share one entry, so the last value written
        // counts for all of them.
        if (renderer)
            dict[&NormalInstancing::ShownBy(*renderer)] = value;
    }
}

}   // namespace world
