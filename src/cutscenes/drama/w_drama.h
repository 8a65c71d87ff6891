#pragma once

#include "cutscenes/drama/w_event.h"

#include <map>

namespace cutscenes {

/// The root of a cutscene: the events below its object are its steps.
class WDrama : public Component
{
public:
    static void Describe(ClassRecord<WDrama>& c);

    /// Whether every event of the tree has finished, or was destroyed.
    bool IsFinish() const;

    void RegisterEvent(WEvent& event) { mAllEvents.push_back(&event); }
    void UnRegisterEvent(WEvent& event);
    void RegisterObject(const std::string& id, ObjectRef object) { objs[id] = std::move(object); }
    void UnRegisterObject(const std::string& id) { objs.erase(id); }
    /// None for an unknown name.
    ObjectRef GetOzmicObject(const std::string& name) const;
    /// Releases the started events from the last to the first, and forgets them and the objects.
    void ReleaseResource();

    std::string m_identity;        // names it to scripts; its object's name at first
    bool isFinished = false;       // its end was reported; moves on paths stop then
    bool mayCarryEvents = false;   // on its own object, which is a mistake in an authored drama

protected:
    virtual void OnUpdate() {}

private:
    void Created() final { m_identity = Object().Name(); }
    void Start() final;
    void Update(float) final { OnUpdate(); }

    void GatherChildren(const engine::Transform& parent);

    std::vector<Handle<WEvent>> mAllEvents;     // in the order of their start
    std::vector<Handle<WEvent>> mChildEvents;   // the top of the tree
    std::map<std::string, ObjectRef> objs;
};

}   // namespace cutscenes
