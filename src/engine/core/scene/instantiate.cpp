/*
 * Copies an object with all that lies below it and wakes the copy. A first pass builds the dormant
 * tree and notes which new part stands for which old one; a second fills in the components' fields
 * and uses these pairs to turn references within the source towards the copy. Two passes are
 * needed because a field may refer to a part that is built later. The copy stays out of the scene
 * until Wake brings it in.
 */
#include "engine/core/scene/scene.h"

#include <unordered_map>

namespace engine {

namespace {

/// From what stands in the source to what stands in its place in the copy.
using Counterparts = std::unordered_map<const void*, EngineObject*>;

/// Another record with the same fields.
ObjectRef Duplicate(const ObjectRef& record)
{
    ObjectRef copy = ObjectRef::Shared(*record.Class(), record.Class()->NewShared());
    record.Class()->ForEachField([&](const ClassInfo& owner, const Field& field) {
        SetField(owner, field, copy.Get(), GetField(owner, field, record.Get()));
    });
    return copy;
}

// References to something outside the source stay as they are; lists and records are searched to
// their full depth.
void PointInside(Value& value, const Counterparts& counterparts)
{
    if (auto* object = std::get_if<ObjectRef>(&value.data)) {
        auto inside = counterparts.find(object->Identity());
        if (inside != counterparts.end()) {
            *object = ObjectRef::Weak(inside->second);
        } else if (object->Class() && object->Class()->Held() == Ownership::Value) {
            // A record with references of its own. The value holds a copy of it, unless its field shares it.
            if (object->Owner()->use_count() > 1)
                *object = Duplicate(*object);
            object->Class()->ForEachField([&](const ClassInfo& owner, const Field& field) {
                if (field.size > 0)
                    return;
                // The value is taken out, changed and stored again, so that references nested in
                // the record are turned too.
                Value inner = GetField(owner, field, object->Get());
                PointInside(inner, counterparts);
                SetField(owner, field, object->Get(), inner);
            });
        }
    } else if (auto* list = std::get_if<Value::List>(&value.data)) {
        for (Value& element : *list)
            PointInside(element, counterparts);
    } else if (auto* record = std::get_if<Value::Record>(&value.data)) {
        for (Value::Entry& entry : *record)
            PointInside(entry.value, counterparts);
    }
}

void CopyFields(Component& source, Component& copy, const Counterparts& counterparts)
{
    const ClassInfo& type = source.Class();
    // The two hooks enclose the transfer: BeforeStore precedes the first read, AfterLoad follows
    // the last write.
    type.BeforeStore(&source);
    type.ForEachField([&](const ClassInfo& owner, const Field& field) {
        if (field.size > 0) {
            // Both sides are of the same class, so one offset fits both: offset 24 and size 12
            // move bytes 24 to 35.
            std::memcpy(reinterpret_cast<std::byte*>(&copy) + field.offset,
                        reinterpret_cast<const std::byte*>(&source) + field.offset, field.size);
            return;
        }
        Value value = GetField(owner, field, &source);
        PointInside(value, counterparts);
        SetField(owner, field, &copy, value);
    });
    type.AfterLoad(&copy);
}

}   // namespace

GameObject& Scene::CopyDormant(const GameObject& source, GameObject* parent, Copies& copies)
{
    GameObject& copy = BuildDormant(source.Name(), parent);
    copy.m_layer = source.m_layer;
    copy.m_tag = source.m_tag;
    // Written directly, so no step runs while the tree is incomplete.
    copy.m_activeSelf = source.m_activeSelf;
    copy.m_transform.m_localPosition = source.m_transform.m_localPosition;
    copy.m_transform.m_localRotation = source.m_transform.m_localRotation;
    copy.m_transform.m_localScale = source.m_transform.m_localScale;
    copies.emplace_back(&source, &copy);
    for (std::size_t i = 0; i < source.m_components.size(); ++i) {
        Component& original = *source.m_components[i];
        // An object brings its transform along as component 0; the others are added in the
        // source's order.
        Component& twin = i == 0 ? copy.m_transform : copy.AddDormant(original.Class());
        twin.m_enabled = original.m_enabled;
        copies.emplace_back(&original, &twin);
    }
    for (const engine::Transform* child : source.m_transform.m_children)
        CopyDormant(child->Object(), &copy, copies);
    return copy;
}

GameObject& Scene::Copy(const GameObject& source)
{
    Copies copies;
    GameObject& copy = CopyDormant(source, nullptr, copies);
    Counterparts counterparts(copies.begin(), copies.end());
    for (auto [original, twin] : copies) {
        // Game objects give null here. Transforms are passed over because CopyDormant has already
        // set their pose.
        auto* component = dynamic_cast<Component*>(const_cast<EngineObject*>(original));
        if (component && !dynamic_cast<engine::Transform*>(component))
            CopyFields(*component, static_cast<Component&>(*twin), counterparts);
    }
    return copy;
}

GameObject& Instantiate(const GameObject& source, GameObject* parent, bool keepWorldPose)
{
    GameObject& copy = Scene::Copy(source);
    Scene::Wake(copy, parent, keepWorldPose);
    return copy;
}

GameObject& Instantiate(const GameObject& source, const Vector3& position, const Quaternion& rotation)
{
    GameObject& copy = Scene::Copy(source);
    // The pose is set before Wake, so the first steps already see it. The copy has no parent, so
    // its local and world pose agree.
    copy.Transform().SetLocalPosition(position);
    copy.Transform().SetLocalRotation(rotation);
    Scene::Wake(copy);
    return copy;
}

}   // namespace engine
