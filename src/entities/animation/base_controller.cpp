/*
 * Loads an animator controller by name and hands out a copy, or builds one from placeholder states
 * when the base controller isn't among the resources.
 */
#include "entities/animation/base_controller.h"

#include "engine/assets/resources.h"

namespace entities {

using namespace engine;

namespace {

void AddPlaceholders(AnimatorLayer& layer, const std::string& prefix)
{
    for (int i = 0; i < 4; ++i) {
        AnimatorState& state = layer.states.emplace_back();
        state.name = prefix + std::to_string(i + 1);
        state.speed = i % 2 == 0 ? 1 : -1;
        state.mirror = i >= 2;
    }
}

AssetRef<AnimatorController> MakeBaseController()
{
    auto controller = Make<AnimatorController>();
    controller->SetName(BaseControllerName);
    controller->layers.resize(2);
    AnimatorLayer &body = controller->layers[0], &bottom = controller->layers[1];
    // Filled in before the placeholders are added, since growing `states` may move its elements
    // and leave this reference dangling.
    AnimatorState& parked = body.states.emplace_back();
    parked.name = "Default";
    parked.mirrorParameter = "Mirror";
    AddPlaceholders(body, "State");
    AddPlaceholders(bottom, "BottomState");
    bottom.mask = {"leg", "thigh", "calf", "foot"};
    return controller;
}

}   // namespace

AssetRef<AnimatorController> InstantiateController(const std::string& name)
{
    const AssetRef<Asset> asset = Resources::Load(name);
    // Only a missing asset is replaced: one of this name but another class still throws below.
    if (!asset && name == BaseControllerName)
        return MakeBaseController();
    if (!asset || !asset->Class().IsA(ClassOf<AnimatorController>()))
        throw std::runtime_error("an AnimatorController expected as the resource \"" + name + "\", found " +
                                 ToText(asset.Get()));
    // Callers may change their copy without touching the loaded resource.
    return static_cast<AnimatorController&>(*asset).Copy();
}

}   // namespace entities
