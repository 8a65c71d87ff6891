#pragma once

#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"

namespace sound {

using namespace engine;

/// What both managers have in common: there is one, on an object named `T::ObjectName` that survives scene loads, and it
/// sorts its objects into folders below that.
template <class T>
class SoundManager : public Component
{
public:
    /// Found in the scene, or made. Null only while the client quits: nothing new is made then.
    static T* Instance()
    {
        if (!s_instance)
            s_instance = Scene::FindComponent<T>();
        if (!s_instance && !Frame::IsQuitting())
            s_instance = &GameObject::Create(T::ObjectName).template Add<T>();
        return s_instance.Get();
    }
    /// The same without making one.
    static T* Existing() { return s_instance.Get(); }

protected:
    /// Frames from one clean-up to the next.
    static constexpr int CleanUpPeriod = 60;

    /// A child object; it is made again when a script has destroyed it.
    GameObject& Folder(Handle<GameObject>& folder, const char* name)
    {
        if (!folder)
            folder = &GameObject::Create(name, &Object());
        return *folder;
    }

    /// The last child's component of that class; null when there is none.
    template <class C>
    static C* LastIn(const GameObject& folder)
    {
        const auto& children = folder.Transform().Children();
        return children.empty() ? nullptr : children.back()->Object().template Get<C>();
    }

private:
    inline static Handle<T> s_instance;
};

}   // namespace sound
