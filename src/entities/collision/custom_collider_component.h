#pragma once

#include "entities/ec_object_component.h"
#include "script/lua_int64.h"

namespace entities {

/// The shape of a unit on the ground plane, beside its entity component. Keeps the host out of other units.
///
/// While it is enabled and has an id it is listed by that id, and is an agent of DetourProximityGridMgr. There are two
/// lists, and `USE_Q7_COLLIDER` says into which one it goes: the host move looks at the Q7 list, the overlap tests and
/// TryMoveTo at the legacy list. Both are walked in the order of registration.
class CustomColliderComponent final : public Component, public foundation::UnitShape
{
public:
    ~CustomColliderComponent() override { Disabled(); }   // one that was never active isn't told of its end
    static void Describe(ClassRecord<CustomColliderComponent>& c);

    inline static bool USE_Q7_COLLIDER = true;
    inline static bool m_bCalHeightCollider = false;   // for scripts only

    bool cannotBeSelectByAttack = false;
    float colliderRadius = 0;   // for the host move; all other tests use `radius`

    /// Nothing for the id 0 and for one that is taken, unless its unit ends with this frame. The collider gives up the
    /// id that it had.
    static void AddNPCInner(std::uint64_t id, CustomColliderComponent& npc);
    static void RemoveNPCInner(std::uint64_t id);

    std::uint64_t ID() const { return _ID; }
    void SetID(std::uint64_t id) { _ID = id; }
    /// The id as scripts know it.
    script::LuaUInt64 UUID() const { return {_ID}; }
    script::LuaUInt64 UUIDString() const { return UUID(); }
    /// Whether it is listed.
    bool IsValid() const { return m_bIsValid; }

    /// Null when the object has none.
    ECObjectComponent* ECCom() const;
    bool IsHost() const;
    bool IsPlayer() const;
    int CampMask() const;

    void SetColliderState(bool haveCollider) { m_bHaveCollider = haveCollider; }
    /// Whether it collides with nothing.
    bool IsZeroCollider() const { return !(radius >= 0.001f && m_bHaveCollider); }

    /// Moves the host along walls, out of the units that it runs into, and onto walkable ground. Units of its own camp
    /// let it through, unless they are buildings. Any other unit is simply placed.
    void HostHeroTryMoveToInQ7(const Vector3& toPos);
    /// Whether the host would overlap a unit of another camp there.
    bool Q7HeroHitEnemy(const Vector3& pos) const;
    /// Pushes the host out of the units of other camps; returns whether it did.
    bool TestPullbackInQ7(bool needNotifyServer, bool needTestTerr);

    // On the legacy list: whether the collider would overlap a unit at `pos`. A missing one is logged.

    static bool HitNPC(const Vector3& pos, const CustomColliderComponent* collider);
    static bool HitHost(const Vector3& pos, const CustomColliderComponent* collider);
    static bool HitOthersWithOppositePlayerTag(const Vector3& pos, const CustomColliderComponent* collider);
    bool HitOthers(const Vector3& pos) const { return HitNPC(pos, this) || HitHost(pos, this); }
    bool NeedStopMove(const Vector3& pos) const { return HitOthersWithOppositePlayerTag(pos, this); }

    /// Pushes the host out of this unit or, if this is the host, out of all others; returns whether it did.
    bool TestPullbackByUseRound(bool needNotifyServer, bool needTestTerr);
    void TryMoveTo(const Vector3& toPos, bool needNotifyServer, bool targanMoveWhenHitTerr);

    /// How deep one circle lies in another, and the direction that leads out: zero when their centres coincide.
    struct Push
    {
        float depth;
        Vector3 direction;
    };
    static Push CalPushDis(const CustomColliderComponent& tester, const CustomColliderComponent& other);
    static Push CalPushDisInQ7(const Vector3& posA, const Vector3& posB, float rA, float rB);

private:
    void Enabled() override;
    void Disabled() override;

    /// Whether it can test at all; logs `missing` for a destroyed one.
    static bool CanTest(const CustomColliderComponent* collider, const char* missing);
    void PushBy(const Push& push, bool needTestTerr);
    void RequestReport() const;

    bool m_bHaveCollider = true;
    bool m_bIsValid = false;
    std::uint64_t _ID = 0;
    mutable Handle<ECObjectComponent> m_stECCom;
};

}   // namespace entities
