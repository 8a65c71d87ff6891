/*
 * Keeps the circles of units apart on the ground plane. Registration under an id keeps three
 * things in step: the entry in the selected list, the validity flag and the agent in the proximity
 * grid. The tests and pushes walk one list, get a depth and a way out for each pair of circles,
 * and apply the push to the host or, in the moves, fall back to the starting position. Pushes take
 * effect at once, so each later unit in a walk is measured against the position that the earlier
 * ones left.
 */
#include "entities/collision/custom_collider_component.h"

#include "engine/core/scene/scene.h"
#include "entities/collision/detour_proximity_grid_mgr.h"
#include "entities/movement/motion.h"

#include <algorithm>

namespace entities {

namespace {

using Unit = CustomColliderComponent;

constexpr const char* missingHero = "尝试对一个不存在自定义碰撞组件的主角进行碰撞检测，请检查逻辑";
constexpr const char* missingUnit = "尝试对一个不存在自定义碰撞组件的单位进行碰撞检测，请检查逻辑";

/// Whether it is destroyed, or will be at the end of this frame.
bool IsEnding(Unit* unit)
{
    // A null unit counts as ended, which lets AddNPCInner treat a free id and a dying holder
    // alike.
    if (!unit || Scene::IsDestroyPending(*unit))
        return true;
    // A component goes down with any of its ancestors, so the whole chain up to the root is asked.
    for (GameObject* object = &unit->Object(); object; object = object->Parent()) {
        if (Scene::IsDestroyPending(*object))
            return true;
    }
    return false;
}

/// Colliders by id, in the order of their registration.
class UnitList
{
public:
    /// Null when there is none, or it was destroyed.
    Unit* Find(std::uint64_t id) const
    {
        const auto found = std::ranges::find(m_entries, id, &Entry::id);
        return found == m_entries.end() ? nullptr : found->unit.Get();
    }
    void Add(std::uint64_t id, Unit& unit) { m_entries.push_back({id, &unit}); }

    /// Returns the collider that had the id, unless it was destroyed.
    Unit* Remove(std::uint64_t id)
    {
        const auto found = std::ranges::find(m_entries, id, &Entry::id);
        if (found == m_entries.end())
            return nullptr;
        // Taken before the erase, which invalidates the iterator.
        Unit* unit = found->unit.Get();
        m_entries.erase(found);
        return unit;
    }
    /// Returns whether it was listed.
    bool Remove(Unit& unit)
    {
        // Compares handles instead of ids, so it removes this very collider whatever id it was
        // listed under.
        return std::erase_if(m_entries, [handle = Handle<Unit>(&unit)](const Entry& e) { return e.unit == handle; });
    }

    /// Visits the active colliders other than `tester`, until `test` returns true.
    template <class Test>
    bool Any(const Unit& tester, Test test) const
    {
        for (std::size_t i = 0; i < m_entries.size(); ++i) {   // by index: scripts hear of what is logged
            Unit* unit = m_entries[i].unit.Get();
            if (!unit)
                Log::Error("存在一个自定义碰撞组件，单位被删除了，但是其数据还留在内存中，其ID为" +
                           ToText(m_entries[i].id));
            else if (unit != &tester && !unit->IsZeroCollider() && test(*unit))
                return true;
        }
        return false;
    }
    template <class Visit>
    void ForEach(const Unit& tester, Visit visit) const
    {
        // The comma discards the visitor's result and yields false, so the walk goes through to
        // the end of the list.
        Any(tester, [&](Unit& unit) { return visit(unit), false; });
    }

private:
    struct Entry
    {
        std::uint64_t id;
        Handle<Unit> unit;
    };
    std::vector<Entry> m_entries;
};

UnitList m_arrQ7Box;
UnitList m_arrNPCBox;

UnitList& SelectedList()
{
    // Chosen anew at each call, by the value that the flag has at that moment.
    return Unit::USE_Q7_COLLIDER ? m_arrQ7Box : m_arrNPCBox;
}

/// How deep `tester` would lie in `other` at `pos`.
float DepthAt(const Vector3& pos, const Unit& tester, const Unit& other)
{
    return Unit::CalPushDisInQ7(pos, other.Object().Position(), tester.radius, other.radius).depth;
}

bool IsDeep(float depth)
{
    // Circles that merely touch, or overlap by no more than the tolerance, don't count as deep.
    return FloatExtension::IsGreater(depth, foundation::EPS::NORMAL);
}

}   // namespace

void CustomColliderComponent::Describe(ClassRecord<Unit>& c)
{
    c.Field("cannotBeSelectByAttack", &Unit::cannotBeSelectByAttack);
    c.Field("colliderRadius", &Unit::colliderRadius);
    c.Field("shapeType", &Unit::shapeType);
    c.Field("radius", &Unit::radius);
    c.Field("length", &Unit::length);
    c.Field("width", &Unit::width);
    c.Property("UUID", &Unit::UUID);
    c.Property("ECCom", &Unit::ECCom);
    c.Property("IsValid", &Unit::IsValid);
    c.StaticProperty(
        "USE_Q7_COLLIDER", [] { return USE_Q7_COLLIDER; }, [](bool on) { USE_Q7_COLLIDER = on; });
    c.StaticProperty(
        "m_bCalHeightCollider", [] { return m_bCalHeightCollider; }, [](bool on) { m_bCalHeightCollider = on; });

    c.Static("AddNPC", [](script::LuaUInt64 id, Unit& npc) { AddNPCInner(id.value, npc); });
    c.Static("RemoveNPC", [](script::LuaUInt64 id) { RemoveNPCInner(id.value); });
    c.Static("HitNPC", &Unit::HitNPC);
    c.Static("HitHost", &Unit::HitHost);
    c.Static("HitOthersWithOppositePlayerTag", &Unit::HitOthersWithOppositePlayerTag);
    c.Method("HitOthers", &Unit::HitOthers);
    c.Method("NeedStopMove", &Unit::NeedStopMove);
    c.Method("SetColliderState", &Unit::SetColliderState);
    c.Method("TestPullbackByUseRound", &Unit::TestPullbackByUseRound);
    c.Method("HostHeroTryMoveToInQ7", [](Unit& self, Finite<Vector3> toPos) { self.HostHeroTryMoveToInQ7(toPos); });
    c.Method("TryMoveTo", [](Unit& self, Finite<Vector3> toPos, bool needNotifyServer, bool slides) {
        self.TryMoveTo(toPos, needNotifyServer, slides);
    });
}

void CustomColliderComponent::AddNPCInner(std::uint64_t id, Unit& npc)
{
    // A holder that lives on keeps its id, and this also makes a second registration of the same
    // collider under the same id do nothing.
    if (id == 0 || !IsEnding(SelectedList().Find(id)))
        return;
    // The entry of an ending holder has to go first: Find returns the first match and would go on
    // answering with the old unit.
    RemoveNPCInner(id);
    DetourProximityGridMgr& grid = DetourProximityGridMgr::Instance();
    // A collider that is still listed under another id leaves both lists, as the flag may have
    // changed since, and the grid, which would otherwise hold it twice.
    if (npc.m_bIsValid) {
        m_arrQ7Box.Remove(npc);
        m_arrNPCBox.Remove(npc);
        grid.RemoveAgent(npc);
    }
    SelectedList().Add(id, npc);
    // The id stays with the collider after it is disabled; Enabled registers it again under the
    // same one.
    npc.SetID(id);
    npc.m_bIsValid = true;
    grid.AddAgent(npc);
}

void CustomColliderComponent::RemoveNPCInner(std::uint64_t id)
{
    // For a destroyed unit the entry is erased as well, but there is no flag left to clear; the
    // grid drops its own dead handle when it rebuilds.
    if (Unit* npc = SelectedList().Remove(id)) {
        npc->m_bIsValid = false;
        DetourProximityGridMgr::Instance().RemoveAgent(*npc);
    }
}

void CustomColliderComponent::Enabled()
{
    // Does nothing while the id is still 0, so a collider that is enabled before it gets an id is
    // listed by AddNPCInner later.
    AddNPCInner(_ID, *this);
}

void CustomColliderComponent::Disabled()
{
    // Not by id: another collider may have registered it meanwhile.
    if (m_bIsValid && SelectedList().Remove(*this)) {
        m_bIsValid = false;
        DetourProximityGridMgr::Instance().RemoveAgent(*this);
    }
}

ECObjectComponent* CustomColliderComponent::ECCom() const
{
    // Looked up again at each call until one is found, so an entity component that is added later
    // is picked up.
    if (!m_stECCom)
        m_stECCom = Object().Get<ECObjectComponent>();
    return m_stECCom.Get();
}

bool CustomColliderComponent::IsHost() const
{
    // ECCom() fills the cached handle, which is why it can be read directly after the check.
    return ECCom() && m_stECCom->IsHost;
}

bool CustomColliderComponent::IsPlayer() const
{
    return ECCom() && m_stECCom->IsPlayer;
}

int CustomColliderComponent::CampMask() const
{
    // Units without an entity component share the mask -1, so they count as one camp among
    // themselves.
    return ECCom() ? m_stECCom->CampMask : -1;
}

Unit::Push CustomColliderComponent::CalPushDis(const Unit& tester, const Unit& other)
{
    return CalPushDisInQ7(tester.Object().Position(), other.Object().Position(), tester.radius, other.radius);
}

Unit::Push CustomColliderComponent::CalPushDisInQ7(const Vector3& posA, const Vector3& posB, float rA, float rB)
{
    const Vector3 apart = ECUtility::DistH(posB, posA);
    // Radii 1 and 0.5 with centres 1.2 apart give a depth of 0.3; at a distance of 2 it is -0.5, a
    // gap.
    return {rA + rB - apart.Length(), apart.Normalized()};
}

bool CustomColliderComponent::CanTest(const Unit* collider, const char* missing)
{
    // A collider that is switched off or has no radius is a normal case: it fails without a log
    // entry.
    if (collider && !collider->IsDestroyed())
        return !collider->IsZeroCollider();
    Log::Error(missing);
    return false;
}

void CustomColliderComponent::PushBy(const Push& push, bool needTestTerr)
{
    const Vector3 from = Object().Position();
    // Moving by the full depth brings the two circles just into contact.
    const Vector3 to = from + push.direction * push.depth;
    // A push that isn't finite is dropped, and the unit stays where it is.
    if (IsFinite(to))
        Place(Transform(), needTestTerr ? ECUtility::ApplyToCorrectPosition(ECCom(), from, to).position : to);
}

void CustomColliderComponent::RequestReport() const
{
    if (ECObjectComponent* entity = ECCom())
        entity->ReqSendHostPosToServer();
}

void CustomColliderComponent::HostHeroTryMoveToInQ7(const Vector3& toPos)
{
    if (!IsHost())
        return Place(Transform(), toPos);
    // IsHost() has proved that there is an entity component, so the dereference holds.
    ECObjectComponent& host = *ECCom();
    const Vector3 start = Object().Position();
    // The terrain comes first, so that the units are tested against the position that was really
    // reached.
    Place(Transform(), ECUtility::ApplyToCorrectPosition(&host, start, toPos, true).position);

    m_arrQ7Box.ForEach(*this, [&](const Unit& unit) {
        if (unit.CampMask() == host.CampMask && !(unit.ECCom() && unit.ECCom()->IsBuilding))
            return;
        auto pushAt = [&](const Vector3& position) {
            return CalPushDisInQ7(position, unit.Object().Position(), colliderRadius, unit.colliderRadius);
        };
        // Measured afresh for each unit, because a push from an earlier one may have moved the
        // host.
        const Push push = pushAt(Object().Position());
        if (IsDeep(push.depth) && !IsDeep(pushAt(start).depth)) {   // who overlapped before may walk apart freely
            PushBy(push, true);
            host.ReqSendHostPosToServer();
        }
    });

    // The pushes may have left the host off walkable ground. It then returns to its start, and
    // only if that isn't walkable either is it sent to a valid position nearby and reported.
    if (IsWalkable(OnFloor(Object().Position())))
        return;
    Place(Transform(), start);
    if (!IsWalkable(OnFloor(start))) {
        host.MoveToNearestValidPos(50);
        host.ReqSendHostPosToServer();
    }
}

bool CustomColliderComponent::Q7HeroHitEnemy(const Vector3& pos) const
{
    return IsHost() && !IsZeroCollider() && m_arrQ7Box.Any(*this, [&](const Unit& unit) {
        return unit.CampMask() != CampMask() && IsDeep(DepthAt(pos, *this, unit));
    });
}

bool CustomColliderComponent::TestPullbackInQ7(bool needNotifyServer, bool needTestTerr)
{
    if (!CanTest(this, missingUnit) || !IsHost())
        return false;
    bool pushed = false;
    m_arrQ7Box.ForEach(*this, [&](const Unit& unit) {
        const Push push = CalPushDis(*this, unit);
        if (unit.CampMask() != CampMask() && IsDeep(push.depth)) {
            PushBy(push, needTestTerr);
            pushed = true;
        }
    });
    // One report after the walk covers all pushes.
    if (pushed && needNotifyServer)
        RequestReport();
    return pushed;
}

bool CustomColliderComponent::HitNPC(const Vector3& pos, const Unit* collider)
{
    // CanTest comes first because the walk dereferences the collider. Any positive depth is a hit
    // here, without a tolerance.
    return CanTest(collider, missingHero) &&
           m_arrNPCBox.Any(*collider, [&](const Unit& unit) { return DepthAt(pos, *collider, unit) > 0; });
}

bool CustomColliderComponent::HitHost(const Vector3& pos, const Unit* collider)
{
    return CanTest(collider, missingHero) && m_arrNPCBox.Any(*collider, [&](const Unit& unit) {
        return unit.IsHost() && DepthAt(pos, *collider, unit) > 0;
    });
}

bool CustomColliderComponent::HitOthersWithOppositePlayerTag(const Vector3& pos, const Unit* collider)
{
    // Looks only at pairs of a player and a non-player. The tolerance keeps units in mere contact
    // from stopping a move.
    return CanTest(collider, missingHero) && m_arrNPCBox.Any(*collider, [&](const Unit& unit) {
        return unit.IsPlayer() != collider->IsPlayer() && DepthAt(pos, *collider, unit) > foundation::EPS::NORMAL;
    });
}

bool CustomColliderComponent::TestPullbackByUseRound(bool needNotifyServer, bool needTestTerr)
{
    if (!CanTest(this, missingUnit))
        return false;
    const Unit* moved = nullptr;
    m_arrNPCBox.ForEach(*this, [&](Unit& unit) {
        // Goes on only with pairs in which exactly one is the host.
        if (unit.IsHost() == IsHost())
            return;
        // The host is the one that gives way, whichever side the call was made on.
        Unit& mover = IsHost() ? *this : unit;
        const Push push = CalPushDis(mover, IsHost() ? unit : *this);
        if (push.depth > 1e-5f) {
            mover.PushBy(push, needTestTerr);
            moved = &mover;
        }
    });
    // Whatever was moved is the host, so a single report is enough.
    if (moved && needNotifyServer)
        moved->RequestReport();
    return moved != nullptr;
}

void CustomColliderComponent::TryMoveTo(const Vector3& toPos, bool needNotifyServer, bool targanMoveWhenHitTerr)
{
    const Vector3 start = Object().Position();
    // Remembers whether the unit was already overlapping before the move; if so, it isn't sent
    // back for overlapping now, so that it can walk out.
    const bool blocked = NeedStopMove(start);
    // Placed at the target at first without regard to terrain, because the pullback measures from
    // the unit's current position.
    Place(Transform(), toPos);
    const bool pushed = TestPullbackByUseRound(needNotifyServer, true);
    // A free move is done again from the start with terrain correction. After a push the pullback
    // runs once more, and if it still finds an overlap the unit goes back to the start.
    if (!blocked && !pushed)
        Place(Transform(), ECUtility::ApplyToCorrectPosition(ECCom(), start, toPos, targanMoveWhenHitTerr).position);
    else if (!blocked && TestPullbackByUseRound(needNotifyServer, false))   // wedged between units
        Place(Transform(), start);
    // Holds for every branch above: the move ends on walkable terrain or where it began.
    if (!IsWalkable(OnTerrain(Object().Position())))
        Place(Transform(), start);
}

}   // namespace entities
