#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/shaders/material.h"

namespace engine {

class Camera;

/// Beside a Light: adds a texture to the picture where the light comes from, half as high as the picture. It fades out
/// while something that writes depth stands in front of that point. Perspective cameras with `flares` draw it last, when
/// they show its object's layer.
class LensFlare final : public Component
{
public:
    static void Describe(ClassRecord<LensFlare>& c);

    AssetRef<Texture2D> flare;   // none: nothing is drawn
    float brightness = 1;        // a factor, 0 or more
    float fadeSpeed = 3;         // fades a second; 0 or less: at once

private:
    friend class CameraPass;

    /// How one camera sees it.
    struct Sight
    {
        Handle<Camera> camera;
        unsigned query = 0;        // of the graphics side: whether the light's point was drawn
        bool isAsking = false;     // the query's result has not been read yet
        bool isClear = false;      // nothing stands in front
        float strength = 0;        // 0 to 1
        std::optional<float> at;   // the game time of `strength`
    };

    /// The enabled ones.
    static std::vector<LensFlare*>& All();

    void Enabled() override;
    void Disabled() override;
    Sight& SightOf(Camera& camera);
    /// Takes the query's result when it has come.
    static void Receive(Sight& sight);
    /// By game time, so that drawing a frame again changes nothing. The first picture has no fade.
    void Fade(Sight& sight) const;

    std::vector<Sight> m_sights;
    AssetRef<Material> m_material;
};

}   // namespace engine
