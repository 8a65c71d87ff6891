#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/geometry.h"
#include "engine/render/shaders/material.h"

namespace engine {

/// Throws a material onto the opaque renderers in a box: marks on the ground, shadows.
///
/// The box lies along the object's forward; the object's scale doesn't count. Every camera that shows the object's
/// layer draws what it sees in the box once more with the material, after the opaque things and the sky and before the
/// transparent ones; not so with a replacement shader. Projectors draw by their materials' queues, then in the order in
/// which they were made. projected.glsl tells a shader where in the box it is.
class Projector final : public Component
{
public:
    static void Describe(ClassRecord<Projector>& c);

    /// The enabled ones.
    static const std::vector<Projector*>& All();

    /// From the world into the box, where x (right), y (up) and z (forward) run from 0 to 1. None when the settings
    /// give no box.
    std::optional<Matrix> WorldToBox() const;

    AssetRef<Material> material;   // shared: reading it never copies. None: nothing is drawn
    float nearPlane = 0.1f;        // units along the forward
    float farPlane = 100;
    float orthographicSize = 1;       // units up and down, above 0
    float aspectRatio = 1;            // width by height, above 0
    std::uint32_t ignoreLayers = 0;   // a mask of the layers that get nothing

private:
    void Enabled() override;
    void Disabled() override;
};

}   // namespace engine
