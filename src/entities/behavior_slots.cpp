// The behaviour slots of ECObjectComponent.
//
// Finish functions are scripts, and scripts start the next move in them, remove others, or destroy the entity. So:
//
// - A finish function is taken out of its behaviour before it runs; it can't run twice, and may set its successor.
// - Whoever calls one holds a BehaviorRef, and asks the behaviour afterwards whether the same run is still on.
// - No position in the list of types is kept across such a call. The walk remembers which slots it has ticked instead,
//   so each slot is ticked once a frame at most, also when moves that end at once keep starting each other.

#include "entities/ec_object_component.h"
#include "entities/movement/ec_charge_behavior.h"
#include "entities/movement/ec_host_component_info.h"

#include <algorithm>

namespace entities {

namespace {

constexpr BehaviorType MOVE_BEHAVIOR_TYPES[] = {
    BehaviorType::Charge,     BehaviorType::Climb,          BehaviorType::Move,   BehaviorType::ShadowMove,
    BehaviorType::HPAutoMove, BehaviorType::HPJoystickMove, BehaviorType::HPMove, BehaviorType::ForceMove};

bool ExcludesOtherMoves(BehaviorType type)
{
    if (type == BehaviorType::HPJoystickMove && ECHostComponentInfo::MOVE_BY_SERVER)
        return false;
    return std::ranges::find(MOVE_BEHAVIOR_TYPES, type) != std::end(MOVE_BEHAVIOR_TYPES);
}

}   // namespace

BehaviorRef ECObjectComponent::OpenSlot(BehaviorType type, BehaviorRef (*create)(), OnBehaviorFinsh onFinish)
{
    if (ECBehavior* running = GetBehavior(type))
        running->m_onFinish.CallOnce(BehaviorFinishState::Cancel);
    if (IsDestroyed())
        return {};

    const auto slot = static_cast<std::uint8_t>(type);
    BehaviorRef& behavior = m_behaviors[slot];
    if (!behavior) {
        behavior = create();
        m_behaviorTypes.slots[m_behaviorTypes.count++] = slot;
        behavior->SetECObj(this);
    }
    ++behavior->m_run;
    behavior->m_finishState = BehaviorFinishState::Success;
    behavior->m_onFinish = std::move(onFinish);   // releases what an add inside the call above left here
    return behavior;
}

BehaviorRef ECObjectComponent::Retire(std::size_t slot)
{
    const auto first = m_behaviorTypes.slots.begin();
    m_behaviorTypes.count = static_cast<std::uint8_t>(std::remove(first, first + m_behaviorTypes.count, slot) - first);
    const BehaviorRef behavior = std::exchange(m_behaviors[slot], {});
    behavior->m_valid = false;
    behavior->OnRemoved();
    return behavior;
}

void ECObjectComponent::RemoveBehavior(BehaviorType type)
{
    if (CheckExistTypeOf(type))
        Retire(static_cast<std::size_t>(type))->m_onFinish.CallOnce(BehaviorFinishState::Cancel);
}

void ECObjectComponent::RemoveMoveBehaviorExcept(BehaviorType type)
{
    if (!ExcludesOtherMoves(type))
        return;
    for (const std::uint8_t slot : TypeList(m_behaviorTypes)) {
        const auto other = static_cast<BehaviorType>(slot);
        if (other != type && ExcludesOtherMoves(other))
            RemoveBehavior(other);
    }
}

void ECObjectComponent::ClearAllBehavior()
{
    for (const std::uint8_t slot : TypeList(m_behaviorTypes)) {
        if (m_behaviors[slot])
            Retire(slot)->m_onFinish.unRef();
    }
}

void ECObjectComponent::TickBehaviors(float dt)
{
    unsigned ticked = 0;   // a bit a slot
    auto isDue = [&ticked](std::uint8_t slot) { return !(ticked >> slot & 1); };
    while (true) {
        const std::uint8_t* next = std::ranges::find_if(m_behaviorTypes, isDue);
        if (next == m_behaviorTypes.end())
            return;
        const std::size_t slot = *next;
        ticked |= 1u << slot;

        const BehaviorRef behavior = m_behaviors[slot];
        const std::uint32_t run = behavior->Run();
        if (!behavior->Tick(dt) || !behavior->IsRunning(run))
            continue;
        behavior->m_onFinish.CallOnce(behavior->FinishState());
        if (behavior->IsRunning(run))
            Retire(slot);
    }
}

bool ECObjectComponent::IsCharging() const
{
    const ECChargeBehavior* charge = GetBehavior<ECChargeBehavior>();
    return charge && !charge->IsEnd();
}

}   // namespace entities
