/*
 * Shows the engine's input state to scripts: touches as values with properties, the rest as static
 * members of Input. Some script names differ from the engine's, because keys, mouse buttons and
 * named buttons each get names of their own here.
 */
#include "engine/input/input.h"
#include "script/engine/engine_classes.h"

namespace script {

namespace {

void DescribeTouch(ClassRecord<Touch>& c)
{
    c.Value();
    c.Property("fingerId", &Touch::fingerId).Property("phase", &Touch::phase).Property("tapCount", &Touch::tapCount);
    c.Property("position", &Touch::position).Property("deltaPosition", &Touch::deltaPosition);
    c.Property("deltaTime", &Touch::deltaTime);
}

void DescribeInput(ClassRecord<Input>& c)
{
    // Each read copies the touches into a new vector, so a loop in a script does better to read
    // the property once.
    c.StaticProperty("touches", [] { return std::vector<Touch>(Input::Touches().begin(), Input::Touches().end()); });
    c.StaticProperty("mousePosition", &Input::MousePosition);
    c.StaticProperty("wheel", &Input::Wheel);
    c.StaticProperty("acceleration", &Input::Acceleration);
    c.Static("Axis", &Input::Axis);
    c.Static("RawAxis", &Input::RawAxis);
    c.Static("IsOverUi", &Input::IsOverUi);
    // The engine's IsButtonHeld is the one for named buttons; the script's IsButtonHeld, further
    // down, asks about a mouse button. The same holds for ButtonWentDown and ButtonWentUp.
    c.Static("IsNamedButtonHeld", &Input::IsButtonHeld);
    c.Static("NamedButtonWentDown", &Input::ButtonWentDown);
    c.Static("NamedButtonWentUp", &Input::ButtonWentUp);
    // IsHeld, WentDown and WentUp are overloaded for Key and MouseButton, so the type has to be
    // spelled out to pick one.
    c.Static("IsKeyHeld", Overload<Key>(&Input::IsHeld));
    c.Static("KeyWentDown", Overload<Key>(&Input::WentDown));
    c.Static("KeyWentUp", Overload<Key>(&Input::WentUp));
    c.Static("IsButtonHeld", Overload<MouseButton>(&Input::IsHeld));
    c.Static("ButtonWentDown", Overload<MouseButton>(&Input::WentDown));
    c.Static("ButtonWentUp", Overload<MouseButton>(&Input::WentUp));
}

}   // namespace

void DescribeInputClasses(ScriptRegistry& r)
{
    r.Class<Touch>(DescribeTouch).Class<Input>(DescribeInput);
    r.Enumeration<TouchPhase>().Enumeration<MouseButton>().Enumeration<Key>();
}

}   // namespace script
