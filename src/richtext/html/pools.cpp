/*
 * Recycles objects through a first-in, first-out list that is linked through the objects
 * themselves. m_objects owns each of them, taken or free; a set _handler marks the taken ones.
 * AcquireInternal sets it, and Dispose clears it.
 */
#include "richtext/html/pools.h"

#include <cstdlib>
#include <cxxabi.h>

namespace richtext {

namespace {

std::string TypeNameOf(const PoolableObject& object)
{
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(typeid(object).name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : typeid(object).name();
}

}   // namespace

void PoolableObject::Dispose()
{
    // Clearing _handler first makes a second Dispose do nothing. OnRelease runs before the object
    // is in the list again.
    if (OP_Base* pool = std::exchange(_handler, nullptr)) {
        OnRelease();
        pool->Enqueue(*this);
    }
}

OP_Base::OP_Base(int capacity, Factory createInstance)
    : _capacity(std::max(capacity, 1)), m_createInstance(createInstance)
{
    Grow();
}

OP_Base::~OP_Base()
{
    for (const auto& object : m_objects) {
        if (object->_handler)
            HtEngine::Log(HtLogLevel::Warning, "Poolable object is not disposed: {0}", TypeNameOf(*object));
    }
}

void OP_Base::Grow()
{
    for (int i = 0; i < _capacity; ++i)
        Enqueue(*m_objects.emplace_back(m_createInstance()));
}

// The count tells whether the list is empty, since its pointers may be stale then.
void OP_Base::Enqueue(PoolableObject& object)
{
    (m_freeCount++ == 0 ? m_firstFree : m_lastFree->m_nextFree) = &object;
    m_lastFree = &object;
}

PoolableObject* OP_Base::AcquireInternal()
{
    if (m_freeCount == 0) {
        // Grows before doubling: a capacity of 16 gives 16 objects, then 32, then 64 in all.
        Grow();
        _capacity *= 2;
    }
    PoolableObject* object = std::exchange(m_firstFree, m_firstFree->m_nextFree);
    --m_freeCount;
    object->_handler = this;
    object->OnAcquire();
    return object;
}

}   // namespace richtext
