#pragma once

#include "engine/physics/colliders.h"
#include "engine/physics/world/bullet.h"
#include "engine/physics/world/sweeps.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

namespace engine {

/// The boxes around all enabled colliders, as a tree. Moving a collider costs nothing here until the next query, which
/// first refits those that have changed since the last. Visitors must not change colliders.
class ColliderTree
{
public:
    /// Made by the first collider: ask Exists before a query.
    static ColliderTree& Instance();
    static bool Exists() { return s_instance; }

    void Add(Collider& collider);
    void Remove(Collider& collider);
    void MarkStale(Collider& collider);

    /// Visits every collider whose box a moving ball may touch. The visitor may shorten `reach`.
    template <class F>
    void VisitAlong(const Ray& ray, float radius, const float& reach, F visit)
    {
        const Vector3 grown = Vector3::One() * radius;
        const auto touches = [&](const btDbvtVolume& box) {
            const Vector3 min = FromBullet(box.Mins()) - grown;
            return ClipRay(ray.origin, ray.direction, reach, min, FromBullet(box.Maxs()) + grown).has_value();
        };
        Visit(touches, visit);
    }

    template <class F>
    void VisitWithin(const Bounds& bounds, F visit)
    {
        const btDbvtVolume volume = btDbvtVolume::FromCE(ToBullet(bounds.center), ToBullet(bounds.extents));
        Visit([&](const btDbvtVolume& box) { return Intersect(box, volume); }, visit);
    }

private:
    template <class Touches, class F>
    void Visit(Touches touches, F& visit)
    {
        Refresh();
        m_stack.clear();
        if (m_tree.m_root)
            m_stack.push_back(m_tree.m_root);
        while (!m_stack.empty()) {
            const btDbvtNode* node = m_stack.back();
            m_stack.pop_back();
            if (!touches(node->volume))
                continue;
            if (node->isleaf()) {
                visit(*static_cast<Collider*>(node->data));
            } else {
                m_stack.push_back(node->childs[0]);
                m_stack.push_back(node->childs[1]);
            }
        }
    }

    void Refresh();
    void Refit(Collider& collider);
    void RemoveLeaf(Collider& collider);

    inline static ColliderTree* s_instance = nullptr;

    btDbvt m_tree;
    std::vector<Collider*> m_stale;
    std::vector<const btDbvtNode*> m_stack;
    int m_insertions = 0;   // since the tree was last balanced
};

}   // namespace engine
