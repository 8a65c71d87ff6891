/*
 * Each Update gathers the overlapping pairs, at least one of the two being a trigger, and compares
 * them with those already inside. Solid pairs come from the bodies' colliders by way of the
 * collider tree, flat ones from circles tested against the flat colliders. Pairs that are gone are
 * told first, then the new ones. Only m_inside carries meaning from one call to the next.
 */
#include "engine/physics/world/triggers.h"

#include "engine/physics/collider_events.h"
#include "engine/physics/colliders_2d.h"
#include "engine/physics/world/body_colliders.h"
#include "engine/physics/world/collider_tree.h"
#include "engine/physics/world/listeners.h"
#include "engine/physics/world/simulation.h"

namespace engine {

void Triggers::Update()
{
    m_found.clear();
    FindOverlaps();
    FindFlatOverlaps();
    // Puts doubles side by side for unique, and allows the binary search below.
    std::ranges::sort(m_found, {}, &Pair::Key);
    m_found.erase(std::ranges::unique(m_found, {}, &Pair::Key).begin(), m_found.end());

    m_left.clear();
    m_isKnown.assign(m_found.size(), false);
    std::erase_if(m_inside, [&](const Pair& pair) {
        const auto found = std::ranges::lower_bound(m_found, pair.Key(), {}, &Pair::Key);
        const bool stays = found != m_found.end() && found->Key() == pair.Key();
        if (stays)
            m_isKnown[static_cast<std::size_t>(found - m_found.begin())] = true;
        else
            m_left.push_back(pair);
        return !stays;
    });

    for (const Pair& pair : m_left)
        Raise(pair, false);
    for (std::size_t i = 0; i < m_found.size(); ++i) {
        // An earlier handler may have switched one of them off.
        const Pair& pair = m_found[i];
        // A pair refused here stays out of m_inside too, so it counts as new again at the next
        // step.
        if (!m_isKnown[i] && pair.a && pair.b && pair.a->IsActiveAndEnabled() && pair.b->IsActiveAndEnabled()) {
            m_inside.push_back(pair);
            Raise(pair, true);
        }
    }
}

void Triggers::FindOverlaps()
{
    for (Rigidbody* body : Rigidbody::All()) {
        VisitBodyColliders(body->Object(), [&](Collider& own) {
            ColliderTree::Instance().VisitWithin(own.Bounds(), [&](Collider& other) {
                if (!own.isTrigger && !other.isTrigger)
                    return;
                // Two bodies find each other: one test will do.
                const Rigidbody* otherBody = other.Body();
                // A collider without a body is never `own`, so it is kept whatever its id. With a
                // body on both sides, 5 tests 9 but 9 skips 5.
                if (otherBody == body || (otherBody && other.InstanceId() < own.InstanceId()))
                    return;
                if (Simulation::Instance().Overlap(own, other))
                    Found(own, other);
            });
        });
    }
}

void Triggers::FindFlatOverlaps()
{
    for (Collider2D* own : Collider2D::All()) {
        if (!own->Class().IsA(ClassOf<CircleCollider2D>()))
            continue;
        const auto& circle = static_cast<CircleCollider2D&>(*own);
        for (Collider2D* other : Collider2D::All()) {
            // Two circles find each other from both sides; Update drops the double.
            if (&other->Object() != &own->Object() && (own->isTrigger || other->isTrigger) &&
                other->Touches(circle.WorldCenter(), circle.WorldRadius()))
                Found(*own, *other);
        }
    }
}

void Triggers::Found(Component& a, Component& b)
{
    m_found.push_back(a.InstanceId() < b.InstanceId() ? Pair{&a, &b} : Pair{&b, &a});
}

void Triggers::Raise(const Pair& pair, bool entered)
{
    // Both ends hear of each other. If one is gone, neither is told: it has no listeners left, and
    // for the survivor both casts give null.
    for (const Pair& side : {pair, Pair{pair.b, pair.a}}) {
        if (!side.a)
            continue;
        TellListeners<TriggerEvents>(side.a->Object(), [&](TriggerEvents& listener) {
            if (auto* solid = dynamic_cast<Collider*>(side.b.Get()))
                entered ? listener.TriggerEntered(*solid) : listener.TriggerLeft(*solid);
            else if (auto* flat = dynamic_cast<Collider2D*>(side.b.Get()))
                entered ? listener.TriggerEntered2D(*flat) : listener.TriggerLeft2D(*flat);
        });
    }
}

}   // namespace engine
