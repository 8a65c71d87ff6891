#pragma once

#include "richtext/html/ht_engine.h"

#include <map>
#include <utility>

// Tokens, chunks, lines and compilers are recycled with the memory that they have grown, so that compiling a text again
// allocates nothing.
//
//     Pooled<HtmlChunkWord> word = Pool<HtmlChunkWord>::Shared().Acquire();   // goes back with its owner
namespace richtext {

class OP_Base;

/// Keeps its fields when it goes back, unless OnRelease clears them.
class PoolableObject
{
public:
    PoolableObject() = default;
    PoolableObject(const PoolableObject&) = delete;
    virtual ~PoolableObject() = default;

    /// Gives it back; does nothing when it isn't taken from a pool.
    void Dispose();

protected:
    virtual void OnAcquire() {}
    virtual void OnRelease() {}

private:
    friend class OP_Base;

    OP_Base* _handler = nullptr;   // while it is taken
    PoolableObject* m_nextFree = nullptr;
};

struct Disposer
{
    void operator()(PoolableObject* object) const { object->Dispose(); }
};
template <class T>
using Pooled = std::unique_ptr<T, Disposer>;

/// Hands out the object that has been free the longest. When none is, it makes as many as its capacity, which doubles.
class OP_Base
{
public:
    OP_Base(const OP_Base&) = delete;
    /// Warns of each object that is still taken.
    ~OP_Base();

    /// The free objects.
    int Count() const { return m_freeCount; }
    int Capacity() const { return _capacity; }

protected:
    using Factory = PoolableObject* (*)();
    OP_Base(int capacity, Factory createInstance);
    PoolableObject* AcquireInternal();

private:
    friend class PoolableObject;

    void Grow();
    void Enqueue(PoolableObject& object);

    int _capacity;
    Factory m_createInstance;
    std::vector<std::unique_ptr<PoolableObject>> m_objects;
    PoolableObject* m_firstFree = nullptr;
    PoolableObject* m_lastFree = nullptr;
    int m_freeCount = 0;
};

template <class T>
class Pool final : public OP_Base
{
public:
    explicit Pool(int capacity) : OP_Base(capacity, []() -> PoolableObject* { return new T; }) {}

    /// The engine's own, made on first use.
    static Pool& Shared()
    {
        static auto& pool = *new Pool(16);
        return pool;
    }

    Pooled<T> Acquire() { return Pooled<T>(static_cast<T*>(AcquireInternal())); }
};

/// A standard container that is emptied when it goes back.
template <class Container>
class PooledContainer : public PoolableObject, public Container
{
protected:
    void OnRelease() override { this->clear(); }
};

template <class T>
class PList : public PooledContainer<std::vector<T>>
{
public:
    /// "[a],[b],[null]", for items that point to something with a ToString.
    std::string ToString() const
    {
        std::string text;
        for (const T& item : *this)
            text.append(text.empty() ? "[" : ",[").append(item ? item->ToString() : "null").append("]");
        return text;
    }
};

template <class K, class V>
class PDictionary : public PooledContainer<std::map<K, V>>
{
public:
    /// Null for a missing key.
    const V* Find(const K& key) const
    {
        const auto found = this->find(key);
        return found == this->end() ? nullptr : &found->second;
    }
};

/// Despite its name it compares keys exactly.
template <class V>
using PIgnoreCaseDictionary = PDictionary<std::string, V>;
using PStringBuilder = PooledContainer<std::u16string>;

}   // namespace richtext
