/*
 * Registers the fields of lights by name and keeps RenderWorld::Lights in the order of enabling: a
 * light joins at the back, leaves when disabled, and loses its place if it is switched off and on.
 */
#include "engine/render/light.h"

#include "engine/render/cameras/render_world.h"

namespace engine {

void LightBaking::Describe(ClassRecord<LightBaking>& c)
{
    c.Value();
    c.Field("probeIndex", &LightBaking::probeIndex);
    c.Field("maskChannel", &LightBaking::maskChannel);
    c.Field("bakeType", &LightBaking::bakeType);
    c.Field("mixedMode", &LightBaking::mixedMode);
    c.Field("isBaked", &LightBaking::isBaked);
}

void Light::Describe(ClassRecord<Light>& c)
{
    c.Field("color", &Light::color).Field("intensity", &Light::intensity);
    c.Field("baking", &Light::baking);
}

void Light::Enabled()
{
    RenderWorld::Lights().push_back(this);
}

void Light::Disabled()
{
    std::erase(RenderWorld::Lights(), this);
}

}   // namespace engine
