#pragma once

#include <cassert>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>

namespace engine {

class ClassInfo;
class EngineObject;

/// Tells a living object from a destroyed one. Slots are never freed, only used again under a new id, so a handle
/// may look at its slot for as long as it likes.
struct ObjectSlot
{
    EngineObject* object = nullptr;
    std::uint32_t id = 0;
};

/// Whatever can be destroyed while somebody still refers to it: scene objects, components, assets.
///
/// Keep a Handle (weak) or, for assets, an AssetRef (counted); keep a plain pointer no longer than a function runs.
class EngineObject
{
public:
    EngineObject();
    EngineObject(const EngineObject&) = delete;
    EngineObject& operator=(const EngineObject&) = delete;

    /// A number of its own among all objects of this run, for logs and reports.
    std::uint32_t InstanceId() const { return m_id; }
    /// True from the moment its destruction is over; code that runs inside the object may still see it.
    bool IsDestroyed() const { return m_slot->id != m_id; }

    const ClassInfo& Class() const { return *m_class; }

    /// Living objects of a class and the classes derived from it, those of templates included.
    static int Count(const ClassInfo& type);

    const std::string& Name() const { return m_name; }
    void SetName(std::string name) { m_name = std::move(name); }

protected:
    virtual ~EngineObject();
    /// Every handle reads as none from here on.
    void MarkDestroyed();

private:
    template <class T>
    friend class Handle;
    friend class ClassInfo;

    ObjectSlot* m_slot;
    std::uint32_t m_id;
    const ClassInfo* m_class = nullptr;   // set by whoever creates the object through its class
    std::string m_name;
};

/// "Hero (GameObject)", for messages; "null" for none.
std::string ToText(const EngineObject* object);

/// A weak reference: reads as none once its target is destroyed. Equality is identity, and stays what it was after the
/// target's end, so that handles can be keys of maps.
template <class T>
class Handle
{
public:
    Handle() = default;
    Handle(std::nullptr_t) {}
    Handle(T* object)
    {
        if (object) {
            m_slot = static_cast<const EngineObject*>(object)->m_slot;
            m_id = static_cast<const EngineObject*>(object)->m_id;
        }
    }
    template <class U>
        requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>)
    Handle(const Handle<U>& other) : m_slot(other.m_slot), m_id(other.m_id) {}

    T* Get() const { return m_slot && m_slot->id == m_id ? static_cast<T*>(m_slot->object) : nullptr; }
    T* operator->() const
    {
        assert(*this);
        return Get();
    }
    T& operator*() const
    {
        assert(*this);
        return *Get();
    }
    explicit operator bool() const { return m_slot && m_slot->id == m_id; }

    /// 0 for a handle that never had a target.
    std::uint32_t InstanceId() const { return m_id; }

    friend bool operator==(const Handle& a, const Handle& b) { return a.m_id == b.m_id; }
    friend bool operator==(const Handle& a, std::nullptr_t) { return !a; }

private:
    template <class U>
    friend class Handle;

    ObjectSlot* m_slot = nullptr;
    std::uint32_t m_id = 0;
};

}   // namespace engine

template <class T>
struct std::hash<engine::Handle<T>>
{
    std::size_t operator()(const engine::Handle<T>& handle) const { return handle.InstanceId(); }
};
