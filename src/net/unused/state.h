#pragma once

#include "engine/files/text.h"

#include <cstdint>
#include <map>
#include <set>

namespace net {

/// A named stage of a conversation: the types of record that are allowed in it, and how long it may last.
class State
{
public:
    /// Negative: for ever.
    explicit State(std::int64_t seconds) : timeout(seconds) {}

    /// Installs the states by their names, unless there are some already. Before any thread asks for one.
    static void Import(const std::map<std::string, State>& states)
    {
        if (!Known().empty())
            return;
        for (const auto& [name, state] : states)
            Known().emplace(engine::LowerCase(name), state);
    }
    /// By its name in any case; null when there is none.
    static const State* Get(const std::string& name)
    {
        auto found = Known().find(engine::LowerCase(name));
        return found == Known().end() ? nullptr : &found->second;
    }

    void AddProtocolType(int type) { set.insert(type); }
    bool TypePolicy(int type) const { return set.contains(type); }
    /// Whether it may go on after so many seconds.
    bool TimePolicy(std::int64_t seconds) const { return timeout < 0 || seconds < timeout; }

private:
    static std::map<std::string, State>& Known()
    {
        static std::map<std::string, State> states;
        return states;
    }

    std::set<int> set;
    std::int64_t timeout;
};

}   // namespace net
