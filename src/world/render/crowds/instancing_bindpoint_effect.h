#pragma once

#include "engine/core/scene/game_object.h"

namespace world {

using namespace engine;

class AnimationInstancing;

/// Where a figure's bind points are in each baked frame.
class InstancingBindpointEffectData final : public Asset
{
public:
    struct BindPointInfos
    {
        static void Describe(ClassRecord<BindPointInfos>& c);

        std::string bindPointName;
        // By baked frame, as seen from the point's parent; zero beyond their ends.
        std::vector<Vector3> poses;
        std::vector<Vector3> dirs;   // Euler angles, degrees
    };

    static void Describe(ClassRecord<InstancingBindpointEffectData>& c);

    std::vector<BindPointInfos> bpInfos;
    std::vector<int> animationStartIndex;   // the first baked frame of each animation
};

/// Moves objects as bones of a crowd figure do, so that effects can hang on them.
class InstancingBindpointEffect final : public Component
{
public:
    static void Describe(ClassRecord<InstancingBindpointEffect>& c);

    /// The figure beside it calls this whenever it has advanced.
    void Tick();

    AssetRef<InstancingBindpointEffectData> data;
    Handle<AnimationInstancing> ai;
    std::vector<Handle<engine::Transform>> bindPointsTrans;   // in the order of the data's; some may be none

private:
    void Created() override;

    bool m_hasComplained = false;
};

}   // namespace world
