#pragma once

#include "engine/core/frame.h"
#include "engine/maths/limits.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <span>
#include <vector>

namespace ui {

/// Keeps a text that pops up from vanishing into a point.
inline constexpr float SmallestTextScale = 0.001f;

/// The base of what a TimedEntries holds.
struct TimedEntry
{
    /// Real seconds, whatever the time scale. In the frame of its birth it may be slightly below 0.
    float Age() const { return engine::Time::UnscaledNow() - bornTime; }

    float bornTime = 0;       // real seconds since the start
    std::uint32_t life = 0;   // counts its uses: tells whether a callback has ended and reused it
};

/// The live texts of one HUD object, and the ended ones that wait for their next use. An entry keeps its address and
/// its values, so a warm pool makes and allocates nothing.
template <class Entry>
class TimedEntries
{
public:
    /// Oldest first.
    std::span<const std::unique_ptr<Entry>> Live() const { return mList; }

    /// The entry that ended last, or else a new one; born now, and the newest of the live ones.
    Entry& Begin()
    {
        if (mUnused.empty())
            mUnused.push_back(std::make_unique<Entry>());
        Entry& entry = *mList.emplace_back(std::move(mUnused.back()));
        mUnused.pop_back();
        entry.bornTime = static_cast<float>(engine::Time::SinceStartup());
        ++entry.life;
        return entry;
    }

    /// Returns false when it isn't live.
    bool End(const Entry& entry)
    {
        const auto found = std::ranges::find(mList, &entry, [](const auto& live) { return live.get(); });
        if (found == mList.end())
            return false;
        mUnused.push_back(std::move(*found));
        mList.erase(found);
        return true;
    }

    /// Moves the newest entry back before those whose `key(entry)` is greater. After every Begin, it keeps the live
    /// ones sorted.
    template <class F>
    void SortInNewest(F key)
    {
        for (std::size_t i = mList.size(); i > 1 && key(*mList[i - 1]) < key(*mList[i - 2]); --i)
            std::swap(mList[i - 1], mList[i - 2]);
    }

    /// `visit` may begin and end entries, any of them.
    template <class F>
    void VisitNewestFirst(F visit)
    {
        for (std::size_t i = mList.size(); i > 0; i = std::min(i - 1, mList.size()))
            visit(*mList[i - 1]);
    }

private:
    std::vector<std::unique_ptr<Entry>> mList;
    std::vector<std::unique_ptr<Entry>> mUnused;
};

}   // namespace ui
