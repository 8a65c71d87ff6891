#pragma once

#include "engine/render/cameras/camera.h"
#include "engine/render/image/image_effect.h"
#include "engine/render/light.h"

namespace effects {

using namespace engine;

/// The moving light under water. It loads its material (see caustics.glsl) from the packages when it is created, and
/// leaves the picture alone until that is there.
class CausticsImageEffect final : public ImageEffect
{
public:
    static void Describe(ClassRecord<CausticsImageEffect>& c);

    void ImageStep(RenderTexture& source, const ImageTarget& destination) override;

    AssetRef<Material> mat;
    Handle<Light> sun;         // the lower it stands, the weaker the light
    float patternAngle0 = 0;   // degrees, 0 to 360: where the patterns drift
    float patternAngle1 = 100;
    float patternSpeed0 = 1;   // world units a second, not below 0
    float patternSpeed1 = 0.5f;
    Vector2 patternOffset0;   // world units
    Vector2 patternOffset1;
    bool EnableCaustics = false;   // its start sets it

private:
    void Created() override;
    void Start() override { EnableCaustics = true; }
    void Update(float dt) override;
    bool IsIdle() const override { return !EnableCaustics || !mat; }
    void SetValues(const Camera& camera) const;

    Handle<Camera> cam;
};

}   // namespace effects
