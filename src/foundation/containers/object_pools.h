#pragma once

#include <algorithm>
#include <cassert>
#include <cstdint>
#include <deque>
#include <memory>
#include <utility>
#include <vector>

// Two ways to use short-lived plain objects again instead of making new ones every frame. Pools never shrink and last as
// long as the process; an object that was taken out belongs to its taker until it is given back, once. Main thread only.
namespace foundation {

/// For objects of a PoolSingleton that want to know when they are taken out and given back.
class IPoolNode
{
public:
    virtual void Init() = 0;
    virtual void Clear() = 0;

protected:
    ~IPoolNode() = default;
};

/// The free objects of any type T; the one given back last is taken out first.
template <class T>
class PoolSingleton
{
public:
    static constexpr bool IsNotificationReceiver = std::is_base_of_v<IPoolNode, T>;

    static PoolSingleton& Instance()
    {
        static PoolSingleton& pool = *new PoolSingleton;
        return pool;
    }

    T& CheckOut()
    {
        if (m_arrPool.empty())
            m_arrPool.push_back(std::make_unique<T>());
        T& node = *m_arrPool.back().release();
        m_arrPool.pop_back();
        if constexpr (IsNotificationReceiver)
            node.Init();
        return node;
    }
    void CheckIn(T& node)
    {
        assert(std::ranges::none_of(m_arrPool, [&](const auto& free) { return free.get() == &node; }));
        if constexpr (IsNotificationReceiver)
            node.Clear();
        m_arrPool.emplace_back(&node);
    }

private:
    std::vector<std::unique_ptr<T>> m_arrPool;
};

class PooledClassObject;

class ClassObjPoolBase
{
public:
    /// Takes an object back.
    virtual void Release(PooledClassObject& obj) = 0;
    /// Ends all free objects.
    virtual void OnDispose() = 0;

    static void AddInstance(ClassObjPoolBase& instance) { instanceList.push_back(&instance); }
    /// Empties every pool.
    static void Dispose()
    {
        for (ClassObjPoolBase* pool : std::exchange(instanceList, {}))
            pool->OnDispose();
    }

protected:
    ~ClassObjPoolBase() = default;

private:
    inline static std::vector<ClassObjPoolBase*> instanceList;
};

/// An object that knows its pool: `ClassObjPool<Revealer>::Get()` gives one out, its Release gives it back.
class PooledClassObject
{
public:
    virtual ~PooledClassObject() = default;

    virtual void OnRelease() = 0;
    virtual void OnInit() = 0;
    virtual void Dispose() {}
    virtual void Release()
    {
        OnRelease();
        holder->Release(*this);
    }

    ClassObjPoolBase* holder = nullptr;
    std::uint32_t usingSeq = 0;   // of its present use, counted by the pool; 0 while it is free
};

/// The free objects of a class T; the one given back first is taken out first.
template <class T>
class ClassObjPool final : public ClassObjPoolBase
{
public:
    static T& Get()
    {
        static ClassObjPool& instance = *new ClassObjPool;
        return instance.TakeOut();
    }

    void Release(PooledClassObject& obj) override
    {
        assert(obj.usingSeq != 0 && "given back twice");
        obj.usingSeq = 0;
        pool.emplace_back(static_cast<T*>(&obj));
    }
    void OnDispose() override
    {
        for (const std::unique_ptr<T>& obj : pool)
            obj->Dispose();
        pool.clear();
    }

private:
    ClassObjPool() { AddInstance(*this); }

    T& TakeOut()
    {
        if (pool.empty())
            pool.push_back(std::make_unique<T>());
        T& obj = *pool.front().release();
        pool.pop_front();
        obj.usingSeq = ++reqSeq;
        obj.holder = this;
        obj.OnInit();
        return obj;
    }

    std::uint32_t reqSeq = 0;
    std::deque<std::unique_ptr<T>> pool;
};

}   // namespace foundation
