#pragma once

#include "engine/physics/collider_events.h"
#include "entities/ec_behavior.h"
#include "foundation/movement/ground.h"
#include "foundation/movement/region_list.h"
#include "foundation/time/ec_timer_list.h"

namespace entities {

/// Binds a scene object to the Lua table that holds its logic, the entity table. Ticks its timers and regions in the
/// update phase and its behaviours in the late phase, then writes position, facing and distance to the host into the
/// table.
///
/// Every call into Lua may add and remove behaviours, bind the component anew, or destroy it.
class ECObjectComponent final : public Component, public foundation::GroundedEntity, public TriggerEvents
{
public:
    static void Describe(ClassRecord<ECObjectComponent>& c);
    ~ECObjectComponent() override;

    /// The object's component, bound to `entity`. One that is there already is cleared and reused, unless it is about
    /// to be destroyed.
    static ECObjectComponent& Bind(GameObject& object, script::LuaReference entity, bool is_host);
    /// A second binding logs an error and replaces the first.
    void InitObjRef(script::LuaReference ObjRef, bool is_host);
    void Unref() { m_LuaECObject.unRef(); }

    /// Of the host player, as of its last late phase.
    inline static Vector3 HostPos;

    bool IsHost = false;
    bool IsPlayer = false;
    bool IsBuilding = false;   // pushes the host back even when of its own camp
    int CampMask = -1;         // 0 is nobody's enemy
    int UnitType = -1;         // a bit of the proximity grid's masks, 0 to 31

    // Calls of the entity table's members. A missing member or an error is logged.

    void CallLuaMemberMethod(std::string_view methodName) const;
    void OnClick() const { CallLuaMemberMethod("OnClick"); }
    void OnPress() const { CallLuaMemberMethod("OnPress"); }
    void OnLongClick() const { CallLuaMemberMethod("OnLongClick"); }

    // Writes into the entity table.

    void CalcPosition() const;
    void CalcForward() const;
    void CalcDistToHost() const;

    /// Asks for SendHostPosToServer in this frame's late phase. Dropped within 0.1 s of the last post.
    void ReqSendHostPosToServer();
    /// Calls the scripts' "SendPlayerMove" with position and yaw.
    void SendHostPosToServer() const;

    /// Moves to the first walkable point on rings 0.5 apart, eight points a ring; stays when there is none.
    void MoveToNearestValidPos(int iteratorCnt);

    /// The follower is kept at `follow_offset` in the entity's own space, and destroyed with the entity.
    void AddNewFollowObject(GameObject* follow_obj, const Vector3& follow_offset);
    void ClearFollowObj();

    /// See foundation::ECTimerList.
    int AddTimer(float ttl, bool bOnce, script::LuaReference cb, script::LuaReference cbparam);
    void RemoveTimer(int id);
    void ResetTimer(int id);

    /// x from `l` to `r`, z from `t` to `b`. The entity's "OnChangeRegion" gets the id, or -1 outside all regions.
    void AddRegion(int id, float l, float t, float r, float b);
    void ClearRegions() { m_Regions.reset(); }

    /// Entities have no physics of their own: both do nothing.
    void SetUsePhysic(bool) {}
    void SetPhysicLock(bool) {}

    // Behaviours: one slot a type, ticked in the order in which the slots were filled.

    /// Cancels what the slot of B runs, starts `B::SetData(data...)` there, and removes the move types that it excludes.
    template <class B, class... Data>
    void AddBehavior(OnBehaviorFinsh onFinish, const Data&... data)
    {
        const BehaviorRef behavior = OpenSlot(B::type, &BehaviorRef::Create<B>, std::move(onFinish));
        if (!behavior)
            return;
        const std::uint32_t run = behavior->Run();
        static_cast<B*>(behavior.Get())->SetData(data...);
        if (behavior->IsRunning(run))
            RemoveMoveBehaviorExcept(B::type);
    }
    /// Null for an empty slot, and for a number that names none.
    ECBehavior* GetBehavior(BehaviorType type) const
    {
        const auto slot = static_cast<std::size_t>(type);
        return slot < BehaviorTypeCount ? m_behaviors[slot].Get() : nullptr;
    }
    template <class B>
    B* GetBehavior() const
    {
        return static_cast<B*>(GetBehavior(B::type));
    }
    bool CheckExistTypeOf(BehaviorType type) const { return GetBehavior(type) != nullptr; }
    /// Its finish function gets Cancel.
    void RemoveBehavior(BehaviorType type);
    /// Move types exclude each other, but for a joystick move that the server drives. Nothing for other types.
    void RemoveMoveBehaviorExcept(BehaviorType type);
    /// Finish functions are released without a call.
    void ClearAllBehavior();

    bool IsCharging() const override;
    float LastFloor() const override;
    /// Places it on its way through the air. On a map with two floors it remembers which one it is over.
    void FlyTo(const Vector3& position);
    /// Before it walks: puts it on that floor. Who looks for the ground from higher up may find a deck.
    void Land();

private:
    struct FollowObjInfo
    {
        Handle<GameObject> follow_obj;
        Vector3 follow_offset;
    };

    /// Where it last flew, and the height of the floor there. Holds until something else moves it away or onto a deck.
    struct Flight
    {
        Vector3 place;
        float floor = AnyFloor;
    };

    /// The filled slots, in tick order.
    struct TypeList
    {
        std::array<std::uint8_t, BehaviorTypeCount> slots{};
        std::uint8_t count = 0;

        const std::uint8_t* begin() const { return slots.data(); }
        const std::uint8_t* end() const { return slots.data() + count; }
    };

    /// When the throttled work was last done, in seconds.
    struct Throttles
    {
        float m_LastUpdateTime = -1000;       // game time, of the distance
        float m_LastMoveUpdateTime = -1000;   // game time, of position and facing
        double m_fLastPostTime = -1;          // real time; negative: never
        std::int64_t postFrame = -1;          // the frame that asked for a post
    };

    void Enabled() override;
    void Update(float dt) override;
    void Late(float dt) override;
    void Destroyed() override;
    void TriggerEntered(Collider& other) override { ReportContact(other, true); }
    void TriggerLeft(Collider& other) override { ReportContact(other, false); }

    void Clear();
    /// Only of colliders directly below another entity's object.
    void ReportContact(const Collider& other, bool entered) const;
    void PublishHost();
    void PublishThrottled();
    template <class... A>
    void CallMember(std::string_view name, const A&... arguments) const;

    /// The slot's behaviour with `onFinish` in place; none when the old finish function destroyed the entity.
    BehaviorRef OpenSlot(BehaviorType type, BehaviorRef (*create)(), OnBehaviorFinsh onFinish);
    /// Empties a filled slot and returns what it held.
    BehaviorRef Retire(std::size_t slot);
    void TickBehaviors(float dt);

    script::LuaReference m_LuaECObject;
    TypeList m_behaviorTypes;
    Throttles m_throttles;
    std::unique_ptr<foundation::ECTimerList> m_TimerList;   // both made on first use
    std::unique_ptr<foundation::RegionList> m_Regions;
    std::vector<FollowObjInfo> m_arrFollowObjs;
    Flight m_flight;
    std::array<BehaviorRef, BehaviorTypeCount> m_behaviors;
};

}   // namespace entities
