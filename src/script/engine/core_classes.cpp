#include "engine/assets/kept_component.h"
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "script/engine/engine_classes.h"
#include "script/engine/scene_search.h"
#include "script/engine/search_members.h"
#include "script/lua_static.h"
#include "script/unstarted_job.h"

#include <algorithm>

namespace script {

namespace {

/// An argument of a comparison: null for nil, else a living object.
const ObjectRef* Compared(Arguments& in, int position)
{
    if (in.Kind(position) == ValueKind::Nil)
        return nullptr;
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
    out.Flag(a && b ? a->IsSame(*b) : a == b);
}

/// A copy of a scene object or of a template's top object; of a component, a copy of its object, of which the
/// component's counterpart is returned.
template <class... Place>
EngineObject* Copy(EngineObject& source, Place... place)
{
    if (source.Class().IsA(ClassOf<GameObject>()))
        return &Instantiate(static_cast<GameObject&>(source), place...);
    if (source.Class().IsA(ClassOf<Template>()))
        return &Instantiate(ObjectOf(static_cast<Template&>(source)), place...);
    if (!source.Class().IsA(ClassOf<Component>()))
        throw std::invalid_argument("a " + source.Class().Name() + " can't be placed in the scene");
    const GameObject& object = static_cast<Component&>(source).Object();
    const std::vector<Component*>& components = object.Components();
    auto index = std::find(components.begin(), components.end(), &source) - components.begin();
    // The copy's first steps may have ended some of its components.
    const std::vector<Component*>& copies = Instantiate(object, place...).Components();
    bool isThere = index < std::ssize(copies) && &copies[static_cast<std::size_t>(index)]->Class() == &source.Class();
    return isThere ? copies[static_cast<std::size_t>(index)] : nullptr;
}

/// The template whose top object this is, which would be of no use without it; else the object itself.
EngineObject& WhatEndsWith(EngineObject& object)
{
    const auto* top = dynamic_cast<GameObject*>(&object);
    Template* stored = top ? TemplateOf(*top) : nullptr;
    return stored && stored->Root() == top ? *stored : object;
}

/// What is destroyed is forgotten at once, so that scripts see it as gone before the frame ends.
template <void (*End)(EngineObject*)>
void DestroyAndForget(EngineObject& object, Arguments& in, Results&)
{
    End(&WhatEndsWith(object));
    if (lua_State* L = StateOf(in))
        LuaStatic::RemoveGameObject(L, 1);
}

void DescribeObject(ClassRecord<EngineObject>& c)
{
    c.Static("IsEq", IsEq);
    c.Method("Instantiate", [](EngineObject& source) { return Copy(source); });
    c.Method("InstantiateEx", Copy<Vector3, Quaternion>);
    c.Method("InstantiateWithParent", [](EngineObject& source, engine::Transform* parent) {
        return Copy(source, parent ? &parent->Object() : nullptr);
    });
    c.Method("Destroy", DestroyAndForget<Destroy>);
    c.Method("DestroyImmediate", DestroyAndForget<DestroyNow>);
}

std::vector<Component*> MainRenderers(GameObject& object)
{
    std::vector<Component*> found = GetComponentsInChildren(object, "Renderer", true);
    std::erase_if(found, [](Component* renderer) {
        const ClassInfo& type = renderer->Class();
        return !type.IsA(ClassOf<MeshRenderer>()) && !type.IsA(ClassOf<SkinnedMeshRenderer>());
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
    c.FixedTable();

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
}

}   // namespace

void DescribeCoreClasses(ScriptRegistry& r)
{
    r.Extend<EngineObject>(DescribeObject);
    r.Extend<Component>(DescribeSearches<Component>);
    r.Extend<GameObject>(DescribeGameObject);
    r.Class<UnstartedJob>().Enumeration<LogKind>();
    r.Enumeration("SendMessageOptions", {{"RequireReceiver", 0}, {"DontRequireReceiver", 1}});

    // `unbind` of the objects themselves does nothing: this is how scripts let go of one.
    r.Table("GameUtil").Function("UnbindUserData", [](Arguments& in, Results&) {
        LuaStatic::RemoveGameObject(StateOf(in), 1);
    });
}

}   // namespace script
