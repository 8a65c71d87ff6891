/*
 * Passes a component's requests on: its transform comes from the scene object, its running state
 * is settled by GameObject::RefreshComponent, and its jobs and delayed calls are kept by Jobs.
 */
#include "engine/core/scene/component.h"

#include "engine/core/jobs/jobs.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"

namespace engine {

void Component::Describe(ClassRecord<Component>& c)
{
    // This is the object's name, not the one that the component holds itself.
    c.Computed(
        "name", [](Component& component) { return component.Object().Name(); },
        [](Component& component, std::string name) { component.Object().SetName(std::move(name)); });
    c.Property("enabled", &Component::IsEnabled, &Component::SetEnabled);
    c.Property("gameObject", &Component::Object);
    c.Property("transform", &Component::Transform);
}

Transform& Component::Transform() const
{
    return m_object->Transform();
}

void Component::SetEnabled(bool enabled)
{
    if (m_enabled == enabled)
        return;
    m_enabled = enabled;
    // Without an object, as in a constructor, only the flag is kept; the first refresh reads it.
    if (m_object)
        m_object->RefreshComponent(*this);
}

bool Component::IsActiveAndEnabled() const
{
    return m_enabled && m_object->IsActive();
}

JobHandle Component::StartJob(Job job)
{
    if (m_ending) {
        Log::Error("a job can't start on " + Name() + ": it is being destroyed");
        return {};
    }
    return Jobs::Start(*this, std::move(job));
}

void Component::StopAllJobs()
{
    Jobs::StopAll(*this);
}

void Component::CallLater(std::string method, float seconds)
{
    Jobs::CallLater(*this, std::move(method), seconds);
}

void Component::CancelCalls()
{
    Jobs::CancelCalls(*this);
}

}   // namespace engine
