/*
 * Parks scene objects below an inactive root and hands them out again by path, the oldest first.
 * AddResCache appends a stamped entry, FindResCache takes the front one, and UpdateResCache
 * destroys those that have stood too long. Whatever adds or removes entries must keep
 * cur_cahce_count equal to their number over all paths, and erase a list that becomes empty.
 */
#include "resources/loading/res_cache_man.h"

#include "engine/core/frame.h"

namespace resources {

namespace {

/// False when the entry has no living scene object.
bool DestroyParked(const ResCacheMan::entry& parked)
{
    // The object may be gone already, or the entry may hold something else; then nothing is
    // destroyed.
    GameObject* object = parked.res.As<GameObject>();
    if (object)
        Destroy(object);
    return object != nullptr;
}

}   // namespace

ResCacheMan& ResCacheMan::Instance()
{
    static ResCacheMan& m_instance = *new ResCacheMan;
    return m_instance;
}

void ResCacheMan::Init()
{
    if (res_cache_root)
        return;
    GameObject& root = GameObject::Create("ResCacheRoot");
    root.KeepOverSceneLoads();
    root.SetActive(false);
    res_cache_root = &root.Transform();
}

bool ResCacheMan::FindResCache(std::string_view respath, entry& ent)
{
    ent = {};
    const auto found = res_cache_tab.find(respath);
    if (found == res_cache_tab.end())
        return false;
    // front() needs no test, because no list in the table is empty.
    ent = std::move(found->second.front());
    found->second.pop_front();
    if (found->second.empty())
        res_cache_tab.erase(found);
    --cur_cahce_count;
    return true;
}

void ResCacheMan::AddResCache(const std::string& respath, ObjectRef res, ObjectRef asset)
{
    // First: this disables its components, which may call scripts that use the cache.
    if (GameObject* object = res.As<GameObject>()) {
        Init();
        object->Transform().SetParent(res_cache_root.Get());
    }
    // Looked up only after the reparenting: a script called there may empty this list, and
    // FindResCache would erase it under the reference.
    std::deque<entry>& parked = res_cache_tab[respath];
    // With a limit of 30 and 30 entries, a known path swaps its oldest for the new one and the
    // count stays 30, while a new path raises it to 31.
    if (parked.empty() || cur_cahce_count < max_cache_count) {
        ++cur_cahce_count;
    } else {
        DestroyParked(parked.front());
        parked.pop_front();
    }
    parked.push_back({std::move(res), std::move(asset), Time::Now()});
}

int ResCacheMan::UpdateResCache(int count)
{
    const float now = Time::Now();
    int destroyed = 0;
    auto hasRoom = [&] { return count < 1 || destroyed < count; };
    for (auto path = res_cache_tab.begin(); path != res_cache_tab.end() && hasRoom();) {
        std::deque<entry>& parked = path->second;
        // Each list is in order of age, so the first young entry ends the search in it. Parked at
        // 100 with a limit of 10, an entry still stays at 110.
        while (!parked.empty() && now > parked.front().stamp + max_cache_time && hasRoom()) {
            // An entry without a living object is dropped but adds 0, so it uses up none of
            // `count`.
            destroyed += DestroyParked(parked.front());
            parked.pop_front();
            --cur_cahce_count;
        }
        path = parked.empty() ? res_cache_tab.erase(path) : std::next(path);
    }
    return destroyed;
}

void ResCacheMan::RemoveAll()
{
    for (const auto& [path, parked] : res_cache_tab) {
        for (const entry& each : parked)
            DestroyParked(each);
    }
    res_cache_tab.clear();
    cur_cahce_count = 0;
}

}   // namespace resources
