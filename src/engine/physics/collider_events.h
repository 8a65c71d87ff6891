#pragma once

// What a component may hear of the colliders on its object. It derives from these too and overrides what it wants:
//
//     class Trap final : public Component, public TriggerEvents { void TriggerEntered(Collider& other) override; };
//
// Only enabled components on active objects hear anything. A handler may destroy whatever it likes.
namespace engine {

class Collider;
class Collider2D;

/// Raised at the end of Physics::Simulate, on the objects of both colliders, in order of entering.
///
/// Two colliders count when one is a trigger and one belongs to a Rigidbody, kinematic or not; two flat ones, when one
/// is a trigger and one a circle. A collider that is switched off leaves; one that is destroyed goes without a word.
class TriggerEvents
{
public:
    virtual void TriggerEntered(Collider& /*other*/) {}
    virtual void TriggerLeft(Collider& /*other*/) {}
    virtual void TriggerEntered2D(Collider2D& /*other*/) {}
    virtual void TriggerLeft2D(Collider2D& /*other*/) {}

protected:
    ~TriggerEvents() = default;
};

/// The mouse, which follows the first finger, has come over the object or left it: over the nearest collider, flat or
/// not, of the topmost camera on the screen that has one there. Raised in the Events phase.
class ColliderPointerEvents
{
public:
    ColliderPointerEvents(const ColliderPointerEvents&) = delete;
    ColliderPointerEvents& operator=(const ColliderPointerEvents&) = delete;

    virtual void PointerEntered() {}
    virtual void PointerLeft() {}

    /// Once a frame. Casts no ray while no component listens.
    static void Raise();

protected:
    ColliderPointerEvents() { ++s_listeners; }
    ~ColliderPointerEvents() { --s_listeners; }

private:
    inline static int s_listeners = 0;
};

}   // namespace engine
