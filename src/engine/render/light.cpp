#include "engine/render/light.h"

#include "engine/render/cameras/render_world.h"

namespace engine {

void Light::Describe(ClassRecord<Light>& c)
{
    c.Field("color", &Light::color).Field("intensity", &Light::intensity);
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
