/*
 * Registers core, scene and maths classes together with the names by which their members are
 * reached. A class is described in a callback that gets its ClassRecord and chains constructors,
 * fields, properties, methods and static functions onto it. The maths types are declared as
 * values, unlike the engine and scene objects.
 */
#include "engine/core/core.h"

#include "engine/core/scene/game_object.h"
#include "engine/maths/color.h"
#include "engine/maths/curve.h"

namespace engine {

void DescribeCore(Registry& registry)
{
    registry.Class<EngineObject>([](ClassRecord<EngineObject>& c) {
        c.Property("name", &EngineObject::Name, &EngineObject::SetName);
        c.Method("GetInstanceID", &EngineObject::InstanceId);
    });
    // No callback is given for these three, so nothing is said here about their members.
    registry.Class<Component>().Class<Transform>().Class<GameObject>();
    registry.Class<Quaternion>([](ClassRecord<Quaternion>& c) {
        c.Value().Constructor<float, float, float, float>();
        c.Field("x", &Quaternion::x).Field("y", &Quaternion::y).Field("z", &Quaternion::z).Field("w", &Quaternion::w);
        // Comes with a getter and no setter, unlike the name of an EngineObject.
        c.Property("eulerAngles", &Quaternion::EulerAngles);
        // Overload picks one signature where the function's name alone would be ambiguous.
        c.Static("Euler", Overload<float, float, float>(&Quaternion::Euler));
        c.Static("AngleAxis", &Quaternion::AngleAxis);
        c.Static("FromTo", &Quaternion::FromTo);
        c.Static("Inverse", &Inverse);
        c.Static("Angle", Overload<const Quaternion&, const Quaternion&>(&Angle));
        c.Static("Slerp", Overload<const Quaternion&, const Quaternion&, float>(&Slerp));
    });
    registry.Class<Color>([](ClassRecord<Color>& c) {
        c.Value();
        // The order counts: a list such as [1, 0, 0, 1] fills the fields in turn, giving r = 1, g
        // = 0, b = 0, a = 1.
        c.Field("r", &Color::r).Field("g", &Color::g).Field("b", &Color::b).Field("a", &Color::a);
        c.Static("Lerp", [](Color a, Color b, float t) { return Lerp(a, b, t); });
    });
    registry.Class<Curve::Key>([](ClassRecord<Curve::Key>& c) {
        c.Name("CurveKey").Value().Constructor<float, float, float, float>();
        c.Field("time", &Curve::Key::time).Field("value", &Curve::Key::value);
        c.Field("inSlope", &Curve::Key::inSlope).Field("outSlope", &Curve::Key::outSlope);
    });
    registry.Class<Curve>([](ClassRecord<Curve>& c) {
        c.Value().Constructor<std::vector<Curve::Key>>();
        // Setting the keys assigns a newly built Curve over the old one, so they pass through the
        // constructor instead of being changed in place.
        c.Property("keys", &Curve::Keys,
                   [](Curve& curve, std::vector<Curve::Key> keys) { curve = Curve(std::move(keys)); });
        c.Method("Evaluate", &Curve::Evaluate);
    });
    registry.Class<Gradient::Stop>([](ClassRecord<Gradient::Stop>& c) {
        c.Name("GradientStop").Value().Constructor<float, Color>();
        c.Field("at", &Gradient::Stop::at).Field("color", &Gradient::Stop::color);
    });
    registry.Class<Gradient>([](ClassRecord<Gradient>& c) {
        c.Value().Constructor<std::vector<Gradient::Stop>>();
        c.Property("stops", &Gradient::Stops, [](Gradient& gradient, std::vector<Gradient::Stop> stops) {
            gradient = Gradient(std::move(stops));
        });
        c.Method("Evaluate", &Gradient::Evaluate);
    });
    registry.Class<Bounds>([](ClassRecord<Bounds>& c) {
        c.Value().Constructor<Vector3, Vector3>();
        c.Field("center", &Bounds::center).Field("extents", &Bounds::extents);
        // These have getters alone; the box is changed through center, extents or Grow.
        c.Property("size", &Bounds::Size).Property("min", &Bounds::Min).Property("max", &Bounds::Max);
        c.Method("Contains", &Bounds::Contains);
        c.Method("Grow", Overload<const Vector3&>(&Bounds::Grow));
    });
}

}   // namespace engine
