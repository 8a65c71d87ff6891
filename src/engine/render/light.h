#pragma once

#include "engine/core/scene/component.h"
#include "engine/maths/color.h"

namespace engine {

/// Light from far away, along its object's forward. The first four that are enabled shine.
class Light final : public Component
{
public:
    static void Describe(ClassRecord<Light>& c);

    Color color = Color::White();
    float intensity = 1;

private:
    void Enabled() override;
    void Disabled() override;
};

}   // namespace engine
