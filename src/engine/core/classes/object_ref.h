#pragma once

#include "engine/core/asset.h"
#include "engine/core/engine_object.h"

#include <memory>
#include <variant>

namespace engine {

class ClassInfo;
template <class T>
const ClassInfo& ClassOf();

/// A reference to any object of a described class, held the way its kind is held: scene objects and components weakly,
/// assets counted, plain objects and boxed values (a colour, a rotation) through a std::shared_ptr.
///
/// This is what scripts, messages and loaded fields pass around when they say "object".
class ObjectRef
{
public:
    ObjectRef() = default;
    ObjectRef(std::nullptr_t) {}

    /// A scene object or component.
    static ObjectRef Weak(EngineObject* object);
    static ObjectRef Counted(AssetRef<Asset> asset);
    /// A plain object; `type` describes what `object` points to.
    static ObjectRef Shared(const ClassInfo& type, std::shared_ptr<void> object);

    /// The class of the object itself; null for a reference to nothing.
    const ClassInfo* Class() const { return m_class; }
    /// The object, null when it was destroyed. It may be read as any class that Class() descends from.
    void* Get() const
    {
        if (const auto* handle = std::get_if<Handle<EngineObject>>(&m_holder))
            return *handle ? m_object : nullptr;
        if (const auto* asset = std::get_if<AssetRef<Asset>>(&m_holder))
            return *asset ? m_object : nullptr;
        return m_object;
    }
    /// The object as a T; null when there is none, or it is no T.
    template <class T>
    T* As() const;
    /// This reference when its class is `wanted` or descends from it, else an asset's `StandIn`, else null.
    const ObjectRef* Serving(const ClassInfo& wanted) const;
    /// The object's address, also when it was destroyed.
    const void* Identity() const { return m_object; }
    explicit operator bool() const { return Get() != nullptr; }
    /// Of two living objects: whether they are one. An object may begin with another, so the address is not enough.
    bool IsSame(const ObjectRef& other) const;

    /// The shared ownership of a plain object; none for the others.
    const std::shared_ptr<void>* Owner() const { return std::get_if<std::shared_ptr<void>>(&m_holder); }

private:
    const ClassInfo* m_class = nullptr;
    void* m_object = nullptr;
    std::variant<std::monostate, Handle<EngineObject>, AssetRef<Asset>, std::shared_ptr<void>> m_holder;
};

}   // namespace engine
