#pragma once

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"

namespace foundation {

using namespace engine;

/// A component of which there is one, made on first use on an object of its own that scene loads leave in place:
///
///     class OzmicPhysicMgr final : public Singleton<OzmicPhysicMgr> { ... };
///
/// Main thread only.
template <class T>
class Singleton : public Component
{
public:
    /// The first one that the scene holds, else a new one. Null only while the application ends: nothing new is made then.
    static T* Instance()
    {
        if (!_instance)
            _instance = Scene::FindComponent<T>();
        if (!_instance && !Frame::IsQuitting()) {
            GameObject& object = GameObject::Create("(singleton) " + ClassOf<T>().FullName());
            object.KeepOverSceneLoads();
            _instance = &object.Add<T>();
        }
        return _instance.Get();
    }

    /// Whether one has ever been destroyed.
    static bool IsDestroy() { return applicationIsQuitting; }

protected:
    /// To be called by an override.
    void Destroyed() override { applicationIsQuitting = true; }

private:
    inline static Handle<T> _instance;
    inline static bool applicationIsQuitting = false;
};

/// The same with steps of its own for its beginning and end, and a place below the object "Boot" where there is one.
template <class T>
class VeroSingleton : public Component
{
public:
    static T* instance()
    {
        if (!m_instance)
            m_instance = Scene::FindComponent<T>();
        if (!m_instance && !Frame::IsQuitting()) {
            GameObject& object = GameObject::Create(ClassOf<T>().Name());
            m_instance = &object.Add<T>();
            if (GameObject* boot = Scene::Find("Boot"))
                object.Transform().SetParent(&boot->Transform());
        }
        return m_instance.Get();
    }

    /// Does nothing by itself: `instance()->Startup()` makes sure that there is one.
    void Startup() {}
    void DestroySelf()
    {
        Dispose();
        m_instance = nullptr;
        Destroy(&Object());
    }

protected:
    virtual void Init() {}
    virtual void Dispose() {}

private:
    void Created() final
    {
        if (!m_instance)
            m_instance = static_cast<T*>(this);
        Object().KeepOverSceneLoads();
        Init();
    }

    inline static Handle<T> m_instance;
};

/// A plain object of which there is one, made on first use.
template <class T>
class SingleBase
{
public:
    static T& Instance()
    {
        if (!InstanceHandle())
            InstanceHandle() = std::make_unique<T>();
        return *InstanceHandle();
    }
    /// The object itself, to be looked at or put in place by hand.
    static std::unique_ptr<T>& InstanceHandle()
    {
        static std::unique_ptr<T> instance;
        return instance;
    }
};

}   // namespace foundation
