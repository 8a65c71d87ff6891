#include "engine/physics/world/collider_tree.h"

#include "engine/core/scene/game_object.h"

#include <random>

namespace engine {

ColliderTree& ColliderTree::Instance()
{
    if (!s_instance)
        s_instance = new ColliderTree;
    return *s_instance;
}

void ColliderTree::Add(Collider& collider)
{
    collider.m_listed = true;
    MarkStale(collider);
}

void ColliderTree::Remove(Collider& collider)
{
    collider.m_listed = false;
    RemoveLeaf(collider);
    if (collider.m_staleIndex < 0)
        return;
    // The last one takes its place.
    m_stale[static_cast<std::size_t>(collider.m_staleIndex)] = m_stale.back();
    m_stale.back()->m_staleIndex = collider.m_staleIndex;
    m_stale.pop_back();
    collider.m_staleIndex = -1;
}

void ColliderTree::MarkStale(Collider& collider)
{
    if (collider.m_staleIndex >= 0)
        return;
    collider.m_staleIndex = static_cast<int>(m_stale.size());
    m_stale.push_back(&collider);
}

void ColliderTree::Refresh()
{
    assert(m_stack.empty() && "a visitor starts a query");
    for (const Handle<Transform>& moved : Transform::Moved()) {
        if (!moved)
            continue;
        for (Component* component : moved->Object().Components()) {
            if (component->Class().IsA(ClassOf<Collider>()) && static_cast<Collider*>(component)->m_listed)
                MarkStale(*static_cast<Collider*>(component));
        }
    }
    Transform::Moved().clear();

    // Scenery comes in rows. A sorted one would make a chain, and each insertion walks down the whole of it.
    if (m_stale.size() > 64)
        std::ranges::shuffle(m_stale, std::minstd_rand());   // the same in every run
    for (Collider* collider : m_stale) {
        collider->m_staleIndex = -1;
        Refit(*collider);
    }
    m_stale.clear();

    // Insertions one by one make a lopsided tree.
    if (m_insertions > 16 + m_tree.m_leaves / 2) {
        m_tree.optimizeTopDown(4);
        m_insertions = 0;
    }
}

void ColliderTree::Refit(Collider& collider)
{
    constexpr float slack = 0.01f;   // for rounding
    constexpr float leeway = 0.2f;   // what has moved once may move this far before its leaf does again

    collider.Transform().ReportNextMove();
    const Bounds bounds = collider.Bounds();
    if (!IsSane(bounds))
        return RemoveLeaf(collider);
    btDbvtVolume box = btDbvtVolume::FromCE(ToBullet(bounds.center), ToBullet(bounds.extents + Vector3::One() * slack));
    if (collider.m_leaf) {
        m_tree.update(collider.m_leaf, box, leeway);
    } else {
        collider.m_leaf = m_tree.insert(box, &collider);
        ++m_insertions;
    }
}

void ColliderTree::RemoveLeaf(Collider& collider)
{
    assert(m_stack.empty() && "a visitor changes colliders");
    if (collider.m_leaf)
        m_tree.remove(std::exchange(collider.m_leaf, nullptr));
}

}   // namespace engine
