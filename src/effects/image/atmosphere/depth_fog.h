#pragma once

#include "effects/image/game_image_effect.h"

namespace effects {

/// Lays the scene's fog (colour, mode, density, start, end) over the finished picture, whether `SceneSettings::fog` is on
/// or not. It switches itself off at its start: enable it afterwards.
class DepthFog final : public GameImageEffect
{
public:
    static void Describe(ClassRecord<DepthFog>& c);

    DepthFog() : GameImageEffect("Lumen Crest/DepthFog") {}

    bool distanceFog = true;
    bool useRadialDistance = false;   // from the camera, else along its view
    bool heightFog = true;
    float height = 1;          // the layer lies below this world y
    float heightDensity = 2;   // how many units of distance a unit of the way counts, for each unit below `height`
    float startDistance = 0;   // world units

private:
    void Start() override { SetEnabled(false); }
    void Apply(RenderTexture& source, const ImageTarget& destination, Material& material) override;
    bool IsIdle() const override { return !distanceFog && !heightFog; }
};

}   // namespace effects
