#pragma once

#include "engine/core/scene/game_object.h"
#include "script/lua_callback.h"

#include <array>
#include <memory>

namespace entities {

using namespace engine;

class ECObjectComponent;

/// The slots of an entity. Scripts pass these numbers.
enum class BehaviorType
{
    Invalid = -1,
    Move,
    HPMove,
    Turn,
    Jump,
    Charge,
    HPJoystickMove,
    HPArcMove,
    HPAutoMove,
    FlyMove,
    ShadowMove,
    Climb,
    ForceMove,
    NumType
};
inline constexpr std::size_t BehaviorTypeCount = static_cast<std::size_t>(BehaviorType::NumType);

enum class BehaviorFinishState
{
    Cancel,    // replaced or removed
    Success,   // ended by itself
    Clear,     // its entity is destroyed: the finish function is released without a call
    BreakOff   // no behaviour reports it
};

/// A script's finish function. Called at most once, with a BehaviorFinishState.
using OnBehaviorFinsh = script::LUACALLBACKFUNC;

/// Moves or turns an entity over several frames. A subclass names its slot, `static constexpr BehaviorType type`, and
/// has a `SetData(...)` that starts it; see ECObjectComponent::AddBehavior. Objects are reused, so SetData must set
/// whatever Tick reads.
class ECBehavior
{
public:
    virtual ~ECBehavior() = default;

    BehaviorType Type() const { return m_Type; }

    /// Null in the cache, and for a behaviour that is ticked by hand.
    ECObjectComponent* ECObj() const { return m_ECObj; }
    virtual void SetECObj(ECObjectComponent* owner);

    /// Returns true when the behaviour has finished.
    virtual bool Tick(float dt) = 0;
    /// It has left its slot.
    virtual void OnRemoved() {}

    /// False once it has left its slot.
    bool IsValid() const { return m_valid; }
    /// What the finish function gets when Tick returns true.
    BehaviorFinishState FinishState() const { return m_finishState; }

    /// Scripts may remove or restart a behaviour in any call that it makes: take `Run()` before, ask `IsRunning` after.
    std::uint32_t Run() const { return m_run; }
    bool IsRunning(std::uint32_t run) const { return m_valid && m_run == run; }

protected:
    explicit ECBehavior(BehaviorType type) : m_Type(type) {}

    Vector3 Position() const { return m_Trans->Position(); }

    ECObjectComponent* m_ECObj = nullptr;
    Transform* m_Trans = nullptr;   // what is moved; outlives the behaviour's use
    BehaviorFinishState m_finishState = BehaviorFinishState::Success;

private:
    friend class BehaviorRef;
    friend class ECBehaviorCache;
    friend class ECObjectComponent;

    const BehaviorType m_Type;
    OnBehaviorFinsh m_onFinish;
    std::uint32_t m_run = 0;   // counts the starts
    int m_holders = 0;
    bool m_valid = true;
};

/// Behaviours that wait for their next use, by type.
class ECBehaviorCache
{
public:
    static ECBehaviorCache& Instance();

    static constexpr std::array<std::size_t, BehaviorTypeCount> MaxCacheNum = {600, 300, 300, 300, 300, 300,
                                                                               300, 300, 300, 600, 300, 600};

    /// Null when none is cached.
    std::unique_ptr<ECBehavior> GetBehavior(BehaviorType tp);
    /// Detaches the behaviour; deletes it when its stack is full.
    void CacheBehavior(std::unique_ptr<ECBehavior> beh);
    void Clear();

private:
    ECBehaviorCache();

    std::array<std::vector<std::unique_ptr<ECBehavior>>, BehaviorTypeCount> m_cache;
};

/// A counted reference: the last one returns the behaviour to the cache. Whoever calls into a behaviour holds one, so a
/// behaviour that a script removes during that call is neither deleted nor handed to another entity before it returns.
class BehaviorRef
{
public:
    /// From the cache, or a new one.
    template <class B>
    static BehaviorRef Create()
    {
        std::unique_ptr<ECBehavior> cached = ECBehaviorCache::Instance().GetBehavior(B::type);
        return BehaviorRef(cached ? cached.release() : new B);
    }

    BehaviorRef() = default;
    BehaviorRef(const BehaviorRef& other) : BehaviorRef(other.m_behavior) {}
    BehaviorRef& operator=(BehaviorRef other)
    {
        std::swap(m_behavior, other.m_behavior);
        return *this;
    }
    ~BehaviorRef()
    {
        if (m_behavior && --m_behavior->m_holders == 0)
            ReturnToCache(m_behavior);
    }

    ECBehavior* Get() const { return m_behavior; }
    ECBehavior* operator->() const { return m_behavior; }
    explicit operator bool() const { return m_behavior != nullptr; }

private:
    explicit BehaviorRef(ECBehavior* behavior) : m_behavior(behavior)
    {
        if (m_behavior)
            ++m_behavior->m_holders;
    }
    static void ReturnToCache(ECBehavior* behavior);

    ECBehavior* m_behavior = nullptr;
};

}   // namespace entities
