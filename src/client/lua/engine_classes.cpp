/*
 * Gives scripts their view of engine classes: scene objects and components, value types, input,
 * screen and resources. DescribeEngineClasses, at the end, hands the Describe functions to the
 * registry, and each adds members under the names that scripts use. Most members are thin wrappers
 * over engine calls; those written on Arguments and Results look at the kind of each argument
 * themselves. Component searches take a class by its name and look it up on every call. Destroying
 * an object also has LuaStatic remove it, which scripts can ask for separately through
 * UnbindUserData.
 */
#include "client/lua/engine_classes.h"

#include "client/lua/lua_static.h"
#include "client/lua/scene_search.h"
#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/core/log.h"
#include "engine/core/scene.h"
#include "engine/device/device.h"
#include "engine/device/screen.h"
#include "engine/input/input.h"
#include "engine/maths/color.h"
#include "engine/render/primitives.h"

#include <algorithm>

namespace client {

namespace {

/// An argument of a comparison: null for nil, else a living object.
const ObjectRef* Compared(Arguments& in, int position)
{
    if (in.Kind(position) == ValueKind::Nil)
        return nullptr;
    // Two cases fail here with different errors: the value is no object at all, or it is a
    // reference that is empty. A null result therefore means nil and nothing else, which IsEq
    // relies on.
    const ObjectRef* object = in.Find(position);
    if (!object)
        throw std::invalid_argument(in.MissingText(position, AnyClass()));
    if (!*object)
        throw std::invalid_argument("nullobj call");
    return object;
}

void IsEq(Arguments& in, Results& out)
{
    const ObjectRef* a = Compared(in, 1);
    const ObjectRef* b = Compared(in, 2);
    // With nil on either side the pointers decide: two nils are both null and so equal, nil and an
    // object differ. IsSame is asked only when both are there. An empty reference has raised
    // before this, even when the other side is nil.
    out.Flag(a && b ? a->IsSame(*b) : a == b);
}

/// A copy of a scene object; of a component, a copy of its object, answered by the component's counterpart.
template <class... Place>
EngineObject* Copy(EngineObject& source, Place... place)
{
    if (source.Class().IsA(ClassOf<GameObject>()))
        return &Instantiate(static_cast<GameObject&>(source), place...);
    if (!source.Class().IsA(ClassOf<Component>()))
        throw std::invalid_argument("a " + source.Class().Name() + " can't be placed in the scene");
    // A component isn't copied alone: its whole object is, and the counterpart is then found by
    // position. The third component has index 2, so the answer is looked for at index 2 of the
    // copy.
    const GameObject& object = static_cast<Component&>(source).Object();
    const std::vector<Component*>& components = object.Components();
    auto index = std::find(components.begin(), components.end(), &source) - components.begin();
    // The copy's first steps may have ended some of its components.
    const std::vector<Component*>& copies = Instantiate(object, place...).Components();
    // The index must still lie within the copy, and the class there must be exactly the same, not
    // a derived one. With index 2 and only two components left the answer is null, which spares
    // the caller a component of another class.
    bool isThere = index < std::ssize(copies) && &copies[static_cast<std::size_t>(index)]->Class() == &source.Class();
    return isThere ? copies[static_cast<std::size_t>(index)] : nullptr;
}

/// What is destroyed is forgotten at once, so that scripts see it as gone before the frame ends.
template <void (*End)(EngineObject*)>
void DestroyAndForget(EngineObject& object, Arguments& in, Results&)
{
    // Position 1 is the object that the method was called on. It is destroyed first and removed
    // from the script side afterwards.
    End(&object);
    if (lua_State* L = StateOf(in))
        LuaStatic::RemoveGameObject(L, 1);
}

void DescribeObject(ClassRecord<EngineObject>& c)
{
    c.Static("IsEq", IsEq);
    c.Method("Instantiate", [](EngineObject& source) { return Copy(source); });
    c.Method("InstantiateEx", Copy<Vector3, Quaternion>);
    // Scripts give a transform as the parent, but the copy is placed under a scene object, so the
    // transform's object is passed on, or null when there is no parent.
    c.Method("InstantiateWithParent", [](EngineObject& source, engine::Transform* parent) {
        return Copy(source, parent ? &parent->Object() : nullptr);
    });
    c.Method("Destroy", DestroyAndForget<Destroy>);
    c.Method("DestroyImmediate", DestroyAndForget<DestroyNow>);
}

// These two overloads let DescribeSearches be written once for both classes: a scene object stands
// for itself, a component for the object it sits on.
GameObject& ObjectOf(GameObject& object)
{
    return object;
}
GameObject& ObjectOf(Component& component)
{
    return component.Object();
}

/// Members that scene objects and their components share: components by the name of their class, and messages.
template <class T>
void DescribeSearches(ClassRecord<T>& c)
{
    // A class name that isn't known gives null here and in GetComponentInParent, not an error.
    c.Method("GetComponent", [](T& self, std::string_view className) -> Component* {
        const ClassInfo* type = FindComponentClass(className);
        return type ? ObjectOf(self).Get(*type) : nullptr;
    });
    c.Method("GetComponentInChildren", [](T& self, std::string_view className) {
        return GetComponentInChildren(ObjectOf(self), className, false);
    });
    c.Method("GetComponentInParent", [](T& self, std::string_view className) -> Component* {
        const ClassInfo* type = FindComponentClass(className);
        return type ? ObjectOf(self).GetInParents(*type) : nullptr;
    });
    c.Method("GetComponents",
             [](T& self, std::string_view className) { return GetComponents(ObjectOf(self), className); });
    c.Method("GetComponentsInChildren", [](T& self, std::string_view className, bool includeInactive) {
        return GetComponentsInChildren(ObjectOf(self), className, includeInactive);
    });
    c.Method("GetComponentsInParent", [](T& self, std::string_view className, bool includeInactive) {
        std::vector<Component*> found;
        // The walk starts at the object itself and ends at the root, so its own components come
        // first, then its parent's, and so on. An inactive object is skipped unless asked for, but
        // the walk goes on above it.
        for (GameObject* object = &ObjectOf(self); object; object = object->Parent()) {
            if (!includeInactive && !object->IsActive())
                continue;
            for (Component* component : GetComponents(*object, className))
                found.push_back(component);
        }
        return found;
    });
    c.Method("SendMessage", [](T& self, std::string_view method, std::optional<Value> value) {
        // The span points into the optional parameter, which lives until this call returns.
        // Without a value the receiver gets an empty list of arguments.
        ObjectOf(self).SendMessage(method, value ? std::span<const Value>(&*value, 1) : std::span<const Value>());
    });
    // The options say whether a receiver is required; nobody is told when there is none.
    c.Method("SendMessageEx",
             [](T& self, std::string_view method, int /*options*/) { ObjectOf(self).SendMessage(method); });
}

std::vector<Component*> MainRenderers(GameObject& object)
{
    // Collects renderers of every class, inactive ones included, then drops those that are neither
    // of the two mesh classes. Derived classes stay, since IsA is asked. A class name that isn't
    // found matches nothing, so if both were unknown the result would be empty.
    std::vector<Component*> found = GetComponentsInChildren(object, "Renderer", true);
    const ClassInfo* mesh = FindComponentClass("MeshRenderer");
    const ClassInfo* skinned = FindComponentClass("SkinnedMeshRenderer");
    std::erase_if(found, [&](Component* renderer) {
        const ClassInfo& type = renderer->Class();
        return !(mesh && type.IsA(*mesh)) && !(skinned && type.IsA(*skinned));
    });
    return found;
}

void DescribeGameObject(ClassRecord<GameObject>& c)
{
    DescribeSearches(c);
    c.Method("AddComponent", [](GameObject& object, std::string_view className) -> Component* {
        const ClassInfo* type = FindComponentClass(className);
        return type ? &object.Add(*type) : nullptr;
    });

    using Found = OrNothing<GameObject*>;
    c.Method(
        "FindChild", [](GameObject& o, std::string_view path) -> Found { return FindChild(o, path); }, Self::Lookup);
    c.Method(
        "FindChildDirect",
        [](GameObject& o, std::string_view name, bool recursive) -> Found {
            return FindChildDirect(o, name, recursive);
        },
        Self::Lookup);
    c.Method(
        "FindChildByPrefix",
        [](GameObject& o, std::string_view prefix, bool recursive) -> Found {
            return FindChildByPrefix(o, prefix, recursive);
        },
        Self::Lookup);
    // When the third argument is left out it counts as true; a script that means this object alone
    // must pass false.
    c.Method(
        "SetLayer",
        [](GameObject& o, int layer, std::optional<bool> allChildren) {
            SetLayer(o, layer, allChildren.value_or(true));
        },
        Self::Lookup);
    c.Method("RenderHide", RenderHide, Self::Lookup);
    c.Method(
        "GetRenderersInChildren", [](GameObject& o) { return GetComponentsInChildren(o, "Renderer", true); },
        Self::Lookup);
    c.Method("GetMainRenderersInChildren", MainRenderers, Self::Lookup);
    c.Method("KeepOverSceneLoads", &GameObject::KeepOverSceneLoads);

    c.Static("CreatePrimitive", CreatePrimitive);
}

void MultiplyQuaternion(Arguments& in, Results& out)
{
    const ObjectRef* left = in.Find(1);
    const Quaternion* a = left ? left->As<Quaternion>() : nullptr;
    if (!a)
        throw std::invalid_argument("Quaternion_mul #1 must be Quaternion");
    // The kind of the right operand chooses the product: a quaternion gives a combined rotation, a
    // table is read as a vector and gives the rotated vector. The left operand stays on the left,
    // since the order of rotations matters.
    const ObjectRef* right = in.Find(2);
    if (const Quaternion* b = right ? right->As<Quaternion>() : nullptr)
        out.Push(*a * *b);
    else if (in.Kind(2) == ValueKind::Record)
        out.Push(*a * in.Read<Vector3>(2));
    else
        throw std::invalid_argument("Quaternion_mul #2 must be Quaternion or table");
}

void DescribeQuaternion(ClassRecord<Quaternion>& c)
{
    // Lua calls `__mul` for the operator `*`, and does so when either operand has it. The left one
    // may therefore be something else, such as a number, which the first check of
    // MultiplyQuaternion turns into an error.
    c.Static("Quaternion_mul", MultiplyQuaternion).Static("__mul", MultiplyQuaternion);
    c.Static("LookRotationEx", [](Vector3 forward, Vector3 up) { return Quaternion::LookRotation(forward, up); });
    // The present rotation is passed in as the third argument before the result replaces it.
    c.Method("SetLookRotationEx",
             [](Quaternion& self, Vector3 view, Vector3 up) { self = Quaternion::LookRotation(view, up, self); });
}

/// A copy of a colour, or one of up to four numbers: a missing one repeats the one before, but three give an opaque one.
Color MakeColor(Arguments& in)
{
    if (in.Kind(1) == ValueKind::Object)
        return Required<Color>(in, 1);
    // One number 0.5 fills all four values with 0.5. Two, 0.2 and 0.4, give 0.2, 0.4, 0.4 and 0.4.
    // Three, 0.2, 0.4 and 0.6, give those with alpha 1. No argument gives four zeros, and
    // arguments after the fourth are ignored.
    int count = in.Count();
    float values[4] = {};
    for (int i = 0; i < 4; ++i)
        values[i] = i < count ? static_cast<float>(in.Number(i + 1)) : i > 0 ? values[i - 1] : 0;
    return {values[0], values[1], values[2], count == 3 ? 1 : values[3]};
}

void DescribeColor(ClassRecord<Color>& c)
{
    c.Static("Color", [](Arguments& in, Results& out) { out.Push(MakeColor(in)); });
}

void DescribeBounds(ClassRecord<Bounds>& c)
{
    auto equal = [](const Bounds& a, const Bounds& b) { return a == b; };
    // Lua calls `__eq` for `==` and negates its result for `~=`, so inequality needs no
    // metamethod, only the named function.
    c.Static("op_Equality", equal).Static("__eq", equal);
    c.Static("op_Inequality", [](const Bounds& a, const Bounds& b) { return !(a == b); });
}

void DescribeScene(ClassRecord<Scene>& c)
{
    c.Static("Load", LoadScene);
    c.Static("Find", &Scene::Find).Static("FindWithTag", &Scene::FindWithTag);
}

void DescribeResources(ClassRecord<Resources>& c)
{
    c.Static("Load", [](std::string_view path) { return Resources::Load(path); });
}

void DescribeTouch(ClassRecord<Touch>& c)
{
    c.Value();
    c.Property("fingerId", &Touch::fingerId).Property("phase", &Touch::phase).Property("tapCount", &Touch::tapCount);
    c.Property("position", &Touch::position).Property("deltaPosition", &Touch::deltaPosition);
    c.Property("deltaTime", &Touch::deltaTime);
}

void DescribeInput(ClassRecord<Input>& c)
{
    // Each read builds a new vector from the present touches, so a script that loops over them
    // does better to read the property once.
    c.StaticProperty("touches", [] { return std::vector<Touch>(Input::Touches().begin(), Input::Touches().end()); });
    c.StaticProperty("mousePosition", &Input::MousePosition);
    c.StaticProperty("wheel", &Input::Wheel);
    c.StaticProperty("acceleration", &Input::Acceleration);
    c.Static("Axis", &Input::Axis);
    // Input has one name for keys and mouse buttons and tells them apart by parameter type.
    // Overload picks one of each pair, and scripts get a separate name for it.
    c.Static("IsKeyHeld", Overload<Key>(&Input::IsHeld));
    c.Static("KeyWentDown", Overload<Key>(&Input::WentDown));
    c.Static("KeyWentUp", Overload<Key>(&Input::WentUp));
    c.Static("IsButtonHeld", Overload<MouseButton>(&Input::IsHeld));
    c.Static("ButtonWentDown", Overload<MouseButton>(&Input::WentDown));
    c.Static("ButtonWentUp", Overload<MouseButton>(&Input::WentUp));
}

void DescribeScreen(ClassRecord<Screen>& c)
{
    c.StaticProperty("width", &Screen::Width).StaticProperty("height", &Screen::Height);
    c.StaticProperty("density", &Screen::Density);
    // This one has a setter as well; the properties above are registered with a getter alone.
    c.StaticProperty("sleepTimeout", &Screen::SleepTimeout, &Screen::SetSleepTimeout);
}

}   // namespace

void DescribeEngineClasses(ScriptRegistry& r)
{
    // Component gets DescribeSearches directly, while DescribeGameObject calls it for scene
    // objects, so a member added there appears on both.
    r.Extend<EngineObject>(DescribeObject);
    r.Extend<Component>(DescribeSearches<Component>);
    r.Extend<GameObject>(DescribeGameObject);
    r.Extend<Quaternion>(DescribeQuaternion);
    r.Extend<Color>(DescribeColor);
    r.Extend<Bounds>(DescribeBounds);

    r.Class<Scene>(DescribeScene).Class<Resources>(DescribeResources);
    r.Class<Touch>(DescribeTouch).Class<Input>(DescribeInput).Class<Screen>(DescribeScreen);

    r.Enumeration<LogKind>().Enumeration<Primitive>();
    r.Enumeration<TouchPhase>().Enumeration<MouseButton>().Enumeration<Key>();
    r.Enumeration<PlatformKind>().Enumeration<DeviceType>().Enumeration<NetworkReach>();
    // Written out by name and number; SendMessageEx accepts such a number and ignores it.
    r.Enumeration("SendMessageOptions", {{"RequireReceiver", 0}, {"DontRequireReceiver", 1}});

    // `unbind` of the objects themselves does nothing: this is how scripts let go of one.
    r.Table("GameUtil").Function("UnbindUserData", [](Arguments& in, Results&) {
        // The same removal that follows a Destroy, but the object itself is not destroyed.
        LuaStatic::RemoveGameObject(StateOf(in), 1);
    });
}

}   // namespace client
