#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/core/classes/value.h"
#include "engine/core/engine_object.h"
#include "engine/core/jobs/job.h"

#include <array>

namespace engine {

class GameObject;
class Transform;

/// A started job, for stopping it. Reads as none once the job has ended.
class JobHandle
{
public:
    JobHandle() = default;
    explicit JobHandle(std::uint64_t id) : m_id(id) {}

    bool IsRunning() const;
    void Stop() const;

private:
    std::uint64_t m_id = 0;
};

/// What gives a scene object its behaviour. The scene owns it; refer to it by Handle.
///
/// Its life: constructor, fields of the template, Created, Enabled, Start (before its first frame), then Update and Late
/// every frame while it is enabled and its object active, Disabled, Destroyed. An exception that leaves a step is logged
/// and ends that step only.
class Component : public EngineObject
{
public:
    static void Describe(ClassRecord<Component>& c);

    GameObject& Object() const
    {
        assert(m_object && "a constructor runs before the component has its object");
        return *m_object;
    }
    engine::Transform& Transform() const;

    bool IsEnabled() const { return m_enabled; }
    void SetEnabled(bool enabled);
    /// Enabled, and its object active in the hierarchy.
    bool IsActiveAndEnabled() const;

    /// Runs the job's first step now and the others once a frame, until it ends, its host is destroyed, or its host's
    /// object is switched off. Refused and logged on an inactive object.
    JobHandle StartJob(Job job);
    void StopAllJobs();

    /// Calls a described method of this component after some seconds of game time, never within this call. Goes on while
    /// the object is inactive.
    void CallLater(std::string method, float seconds);
    void CancelCalls();

protected:
    virtual void Created() {}
    virtual void Enabled() {}
    virtual void Disabled() {}
    virtual void Destroyed() {}
    virtual void Start() {}

    // A class that overrides none of these costs nothing in a frame.
    virtual void Fixed(float /*dt*/) {}
    virtual void Update(float /*dt*/) {}
    virtual void Late(float /*dt*/) {}

    /// The application was put aside, or came back.
    virtual void Paused(bool /*paused*/) {}
    virtual void Quitting() {}

private:
    friend class GameObject;
    friend class Scene;
    friend class StepLists;
    friend class Frame;
    friend class engine::Transform;
    friend void DestroyNow(EngineObject*);

    GameObject* m_object = nullptr;
    bool m_enabled = true;
    bool m_created : 1 = false;   // bits: another byte would push transforms over the edge of a cache line
    bool m_started : 1 = false;
    bool m_running = false;                           // between Enabled and Disabled
    bool m_ending = false;                            // its destruction has begun; a transform's: that of its object
    std::array<std::uint32_t, StepCount> m_place{};   // in the step lists, from 1
};

}   // namespace engine
