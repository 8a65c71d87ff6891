#pragma once

#include "engine/core/scene/game_object.h"

#include <deque>
#include <map>
#include <string>

namespace resources {

using namespace engine;

/// Parks scene objects that scripts no longer show, by the path that they were made from, so that they can be taken
/// back instead of being made again. Main thread only.
class ResCacheMan
{
public:
    struct entry
    {
        ObjectRef res;
        ObjectRef asset;   // that it was made from; kept loaded. May be none
        float stamp = 0;   // game time at which it was parked
    };

    static ResCacheMan& Instance();

    /// Makes "ResCacheRoot", the inactive object below which the parked ones hang. It survives scene loads.
    void Init();

    int CacheCount() const { return cur_cahce_count; }

    /// Takes the path's oldest entry out. Its object still hangs below the root.
    bool FindResCache(std::string_view respath, entry& ent);
    /// In a full cache the object takes the place of its path's oldest, which is destroyed. A new path always has room.
    void AddResCache(const std::string& respath, ObjectRef res, ObjectRef asset);
    /// Destroys objects that have been idle too long, at most `count` when that is 1 or more, and returns their number.
    int UpdateResCache(int count);
    void RemoveAll();

    int max_cache_count = 30;
    float max_cache_time = 10;   // seconds of game time

private:
    Handle<Transform> res_cache_root;
    std::map<std::string, std::deque<entry>, std::less<>> res_cache_tab;   // oldest first; no list is empty
    int cur_cahce_count = 0;
};

}   // namespace resources
