#pragma once

#include <deque>
#include <mutex>

namespace foundation {

/// First in, first out, between any threads. Nobody ever waits for longer than it takes to move one item.
template <class T>
class LockFreeQueue
{
public:
    void Enqueue(T item)
    {
        std::lock_guard lock(m_mutex);
        m_items.push_back(std::move(item));
    }

    /// False when there is nothing; `result` is then left as it was.
    bool TryDequeue(T& result)
    {
        std::lock_guard lock(m_mutex);
        if (m_items.empty())
            return false;
        result = std::move(m_items.front());
        m_items.pop_front();
        return true;
    }
    /// A default value when there is nothing.
    T Dequeue()
    {
        T result{};
        TryDequeue(result);
        return result;
    }

    /// As it was a moment ago.
    int Count() const
    {
        std::lock_guard lock(m_mutex);
        return static_cast<int>(m_items.size());
    }
    void Clear()
    {
        std::deque<T> dropped;   // ends after the lock: an item's own end may use this queue
        std::lock_guard lock(m_mutex);
        m_items.swap(dropped);
    }

private:
    mutable std::mutex m_mutex;
    std::deque<T> m_items;
};

}   // namespace foundation
