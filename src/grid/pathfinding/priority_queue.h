#pragma once

#include <algorithm>
#include <vector>

namespace grid {

/// A binary heap, the least first. Elements are compared as they are at that moment, and equal ones don't move: which of
/// several equally good ways a search finds depends on exactly this.
template <class T, class Less>
class PriorityQueueB
{
public:
    explicit PriorityQueueB(Less less = {}) : m_less(less) { m_innerList.reserve(4096); }

    int Count() const { return static_cast<int>(m_innerList.size()); }
    void Clear() { m_innerList.clear(); }
    T Peek() const { return m_innerList.empty() ? T() : m_innerList[0]; }
    const T& operator[](int place) const { return m_innerList[place]; }

    /// Returns its place.
    int Push(T item)
    {
        m_innerList.push_back(item);
        return SiftUp(Count() - 1);
    }

    /// Not of an empty one.
    T Pop()
    {
        const T least = m_innerList[0];
        m_innerList[0] = m_innerList.back();
        m_innerList.pop_back();
        SiftDown(0);
        return least;
    }

    /// After the element at this place has changed.
    void Update(int place)
    {
        if (SiftUp(place) == place)
            SiftDown(place);
    }

    void Set(int place, T item)
    {
        m_innerList[place] = item;
        Update(place);
    }

    /// Removes the first element that compares equal. The rest is no heap afterwards.
    void RemoveLocation(const T& item)
    {
        const auto found = std::ranges::find_if(
            m_innerList, [&](const T& other) { return !m_less(other, item) && !m_less(item, other); });
        if (found != m_innerList.end())
            m_innerList.erase(found);
    }

private:
    int SiftUp(int place)
    {
        for (; place > 0 && m_less(m_innerList[place], m_innerList[(place - 1) / 2]); place = (place - 1) / 2)
            std::swap(m_innerList[place], m_innerList[(place - 1) / 2]);
        return place;
    }

    void SiftDown(int place)
    {
        for (int least = place;; place = least) {
            for (int child = 2 * place + 1; child <= 2 * place + 2 && child < Count(); ++child) {
                if (m_less(m_innerList[child], m_innerList[least]))
                    least = child;
            }
            if (least == place)
                return;
            std::swap(m_innerList[place], m_innerList[least]);
        }
    }

    Less m_less;
    std::vector<T> m_innerList;
};

}   // namespace grid
