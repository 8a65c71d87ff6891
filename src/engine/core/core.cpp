#include "engine/core/core.h"

#include "engine/core/game_object.h"
#include "engine/maths/color.h"

namespace engine {

void DescribeCore(Registry& registry)
{
    registry.Class<EngineObject>([](ClassRecord<EngineObject>& c) {
        c.Property("name", &EngineObject::Name, &EngineObject::SetName);
        c.Method("GetInstanceID", &EngineObject::InstanceId);
    });
    registry.Class<GameObject>().Class<Component>().Class<Transform>();
    registry.Class<Quaternion>([](ClassRecord<Quaternion>& c) {
        c.Value();
        c.Field("x", &Quaternion::x).Field("y", &Quaternion::y).Field("z", &Quaternion::z).Field("w", &Quaternion::w);
    });
    registry.Class<Color>([](ClassRecord<Color>& c) {
        c.Value();
        c.Field("r", &Color::r).Field("g", &Color::g).Field("b", &Color::b).Field("a", &Color::a);
    });
}

}   // namespace engine
