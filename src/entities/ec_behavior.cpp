/*
 * Recycles behaviours: the last BehaviorRef to go hands its object back through ReturnToCache,
 * CacheBehavior strips it of owner and finish function and stacks it by type, and GetBehavior pops
 * it for the next start.
 */
#include "entities/ec_behavior.h"

#include "entities/ec_object_component.h"

namespace entities {

void ECBehavior::SetECObj(ECObjectComponent* owner)
{
    m_ECObj = owner;
    m_Trans = owner ? &owner->Transform() : nullptr;
}

ECBehaviorCache& ECBehaviorCache::Instance()
{
    // Allocated and never deleted, so references dropped while statics are destroyed at exit still
    // find a cache.
    static ECBehaviorCache& cache = *new ECBehaviorCache;
    return cache;
}

ECBehaviorCache::ECBehaviorCache()
{
    for (std::size_t type = 0; type < BehaviorTypeCount; ++type)
        m_cache[type].reserve(MaxCacheNum[type]);
}

std::unique_ptr<ECBehavior> ECBehaviorCache::GetBehavior(BehaviorType tp)
{
    auto& stack = m_cache.at(static_cast<std::size_t>(tp));
    if (stack.empty())
        return nullptr;
    std::unique_ptr<ECBehavior> behavior = std::move(stack.back());
    stack.pop_back();
    return behavior;
}

void ECBehaviorCache::CacheBehavior(std::unique_ptr<ECBehavior> beh)
{
    beh->SetECObj(nullptr);
    beh->m_onFinish.unRef();
    beh->m_valid = true;
    const auto type = static_cast<std::size_t>(beh->Type());
    // When the stack is full, `beh` keeps its object and deletes it as the parameter goes.
    if (m_cache[type].size() < MaxCacheNum[type])
        m_cache[type].push_back(std::move(beh));
}

void ECBehaviorCache::Clear()
{
    for (auto& stack : m_cache)
        stack.clear();
}

void BehaviorRef::ReturnToCache(ECBehavior* behavior)
{
    ECBehaviorCache::Instance().CacheBehavior(std::unique_ptr<ECBehavior>(behavior));
}

}   // namespace entities
