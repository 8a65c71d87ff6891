#pragma once

#include "engine/maths/curve.h"
#include "engine/post/post.h"

namespace effects {

using namespace engine;

/// Drives the radial blur of the PostVolume beside it along a curve, from the moment at which it is enabled; the volume
/// is on meanwhile and off afterwards.
class Ovik_post_effect_blur final : public Component
{
public:
    static void Describe(ClassRecord<Ovik_post_effect_blur>& c);

    Curve LightCurve{{{0, 0}, {1, 1}}};   // the amount, over the share of `endTime`
    float GraphIntensityMultiplier = 1;
    bool IsLoop = false;   // only stored
    bool canUpdate = false;
    float beginTime = 0;   // seconds; only counts in that nothing happens when it equals `endTime`
    float endTime = 0;     // seconds

private:
    void Created() override;
    void Enabled() override;
    void Update(float dt) override;

    float startTime = 0;   // game time
    Handle<PostVolume> post_vol;
    AssetRef<PostProfile> _blur;   // the profile whose radial blur it is
};

}   // namespace effects
