/*
 * Keeps a scene object and its Lua entity table in step. Once Bind has attached the table, Update
 * runs timers and regions, and Late ticks the behaviours before it publishes, so the table gets
 * the pose of the same frame. The host publishes unthrottled and leaves HostPos for the others,
 * which write at intervals kept in m_throttles. Calls of the table's members go through
 * CallMember, plain numbers through EntityFields. FlyTo, LastFloor and Land share m_flight, the
 * memory of the floor that a flight passes over.
 */
#include "entities/ec_object_component.h"

#include "engine/animation/animation.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/physics/colliders.h"
#include "entities/movement/motion.h"
#include "foundation/start_up_object.h"
#include "script/lua_name.h"

namespace entities {

using foundation::ECTimerList;
using foundation::StartUpObject;

namespace {

// Seconds.
constexpr float distanceInterval = 0.5f;
constexpr float poseInterval = 0.03f;
constexpr double m_fMinPostDeltaTime = 0.1;

// Bounds the search whatever count is passed in: 4096 rings of 8 points reach 2048 units out.
constexpr int maxSearchRings = 4096;   // wider than any map

/// The entity table on the stack, for writing numbers into it. The writes are raw, so that no script runs unprotected.
class EntityFields
{
public:
    // The referenced value is pushed whether or not it is a table, and m_state is set only in that
    // case, so the destructor pops exactly what was pushed.
    explicit EntityFields(const script::LuaReference& entity)
    {
        if (!entity || !script::wLua::L)
            return;
        m_state = script::wLua::L->L();
        entity.PushValue(m_state);
        m_isTable = lua_istable(m_state, -1);
    }
    EntityFields(const EntityFields&) = delete;
    ~EntityFields()
    {
        if (m_state)
            lua_pop(m_state, 1);
    }

    template <script::Literal Name>
    void Set(float value) const
    {
        if (!m_isTable)
            return;
        // With key and value on top the table lies at -3. lua_rawset pops both, which leaves the
        // table on top for the next Set.
        script::PushName<Name>(m_state);
        lua_pushnumber(m_state, value);
        lua_rawset(m_state, -3);
    }

private:
    lua_State* m_state = nullptr;
    bool m_isTable = false;
};

/// (name, entity, ...): looks the member up inside the protected call, since the entity's __index may raise.
int CallMemberByName(lua_State* L)
{
    lua_pushvalue(L, 1);
    lua_gettable(L, 2);
    if (lua_isnil(L, -1))
        return luaL_error(L, "attempt to call the entity's member '%s' (a nil value)", lua_tostring(L, 1));
    // The function takes the place of the name in slot 1, so the entity in slot 2 becomes the
    // first argument, the `self` of a Lua method. With one further argument the top is 3 and the
    // call passes 2.
    lua_replace(L, 1);
    lua_call(L, lua_gettop(L) - 1, 0);
    return 0;
}

}   // namespace

void ECObjectComponent::Describe(ClassRecord<ECObjectComponent>& c)
{
    c.Order(Step::Late, -60);   // before the start-up object, whose camera follows the entities

    // Messages of the user interface.
    c.Method("OnClick", &ECObjectComponent::OnClick);
    c.Method("OnPress", &ECObjectComponent::OnPress);
}

ECObjectComponent& ECObjectComponent::Bind(GameObject& object, script::LuaReference entity, bool is_host)
{
    ECObjectComponent* component = object.Get<ECObjectComponent>();
    if (component && Scene::IsDestroyPending(*component))   // it would take the new entity with it
        DestroyNow(std::exchange(component, nullptr));
    if (component) {
        // Releases the old table too, so that InitObjRef below finds none and logs no error.
        component->Clear();
        component->IsPlayer = component->IsBoss = component->IsBuilding = false;
        component->CampMask = component->UnitType = -1;
        // The start values lie far in the past, so the next late phase writes distance and pose
        // without waiting.
        component->m_throttles = {};
        component->SetEnabled(true);
    } else {
        component = &object.Add<ECObjectComponent>();
    }
    component->InitObjRef(std::move(entity), is_host);
    return *component;
}

void ECObjectComponent::InitObjRef(script::LuaReference ObjRef, bool is_host)
{
    if (m_LuaECObject)
        Log::Error("set ObjRef only once");
    m_LuaECObject = std::move(ObjRef);
    IsHost = is_host;
}

void ECObjectComponent::Enabled()
{
    if (auto* animation = Object().GetInChildren<Animation>())
        animation->Play();
}

void ECObjectComponent::Update(float)
{
    if (m_TimerList)
        m_TimerList->Tick();
    if (m_Regions && m_Regions->Tick(foundation::VectorHelpers::GetXZ(Object().Position())))
        CallMember("OnChangeRegion", m_Regions->CurRegion());
}

void ECObjectComponent::Late(float)
{
    TickBehaviors(StartUpObject::DeltaTime);
    // A script called during the ticks may have destroyed the entity, and then nothing more of it
    // may be published.
    if (IsDestroyed())
        return;
    if (IsHost)
        PublishHost();
    else
        PublishThrottled();
    // Comes after the behaviours have moved the entity, or followers would trail by a frame. A
    // follower that was destroyed elsewhere is skipped.
    for (const FollowObjInfo& follower : m_arrFollowObjs) {
        if (follower.follow_obj)
            follower.follow_obj->SetPosition(Transform().TransformPoint(follower.follow_offset));
    }
}

void ECObjectComponent::Destroyed()
{
    if (!Frame::IsQuitting())
        Clear();
}

ECObjectComponent::~ECObjectComponent()
{
    if (!Frame::IsQuitting())
        ClearFollowObj();   // those of an entity that was never active, which has no Destroyed
}

void ECObjectComponent::Clear()
{
    ClearAllBehavior();
    Unref();
    ClearFollowObj();
    m_TimerList.reset();
    ClearRegions();
}

void ECObjectComponent::PublishHost()
{
    HostPos = Object().Position();
    // A request counts only in the frame that made it. One made in frame 100, 0.05 s after the
    // last post, is not sent, and in frame 101 the numbers no longer match.
    if (m_throttles.postFrame == Frame::Number()) {
        const double now = Time::SinceStartup();
        if (m_throttles.m_fLastPostTime < 0 || now - m_throttles.m_fLastPostTime > m_fMinPostDeltaTime) {
            m_throttles.m_fLastPostTime = now;
            SendHostPosToServer();
        }
    }
    CalcPosition();
    CalcForward();
}

void ECObjectComponent::PublishThrottled()
{
    const float now = StartUpObject::CurTime;
    if (now > m_throttles.m_LastUpdateTime + distanceInterval) {
        m_throttles.m_LastUpdateTime = now;
        CalcDistToHost();
    }
    // At 60 frames a second this holds every second frame: 0.017 s is not past the interval, 0.033
    // s is.
    if (now > m_throttles.m_LastMoveUpdateTime + poseInterval) {
        m_throttles.m_LastMoveUpdateTime = now;
        CalcPosition();
        CalcForward();
    }
}

template <class... A>
void ECObjectComponent::CallMember(std::string_view name, const A&... arguments) const
{
    if (!m_LuaECObject || !script::wLua::L)
        return;
    lua_State* L = script::wLua::L->L();
    luaL_checkstack(L, LUA_MINSTACK, "entity member");
    lua_pushcfunction(L, CallMemberByName);
    script::Push(L, name);
    m_LuaECObject.PushValue(L);
    (script::Push(L, arguments), ...);
    // The name and the entity count as arguments of CallMemberByName, so a member that gets two
    // values makes this 4.
    script::wLua::L->Call(2 + static_cast<int>(sizeof...(A)));
}

void ECObjectComponent::CallLuaMemberMethod(std::string_view methodName) const
{
    CallMember(methodName);
}

void ECObjectComponent::ReportContact(const Collider& other, bool entered) const
{
    const GameObject* parent = other.Object().Parent();
    if (const auto* entity = parent ? parent->Get<ECObjectComponent>() : nullptr)
        CallMember("OnTriggerEnterOrExit", entity->m_LuaECObject, entered);
}

void ECObjectComponent::CalcPosition() const
{
    const Vector3 position = Object().Position();
    const EntityFields fields(m_LuaECObject);
    fields.Set<"m_CPos_X">(position.x);
    fields.Set<"m_CPos_Y">(position.y);
    fields.Set<"m_CPos_Z">(position.z);
}

void ECObjectComponent::CalcForward() const
{
    const Vector3 forward = Object().Transform().Forward();
    const EntityFields fields(m_LuaECObject);
    fields.Set<"m_CFor_X">(forward.x);
    fields.Set<"m_CFor_Y">(forward.y);
    fields.Set<"m_CFor_Z">(forward.z);
}

void ECObjectComponent::CalcDistToHost() const
{
    // The temporary keeps the table on the stack until the end of the statement, after the write.
    EntityFields(m_LuaECObject).Set<"m_DistToHost">(ECUtility::DistH(HostPos, Object().Position()).Length());
}

void ECObjectComponent::ReqSendHostPosToServer()
{
    m_throttles.postFrame = Frame::Number();
}

void ECObjectComponent::SendHostPosToServer() const
{
    const Vector3 position = Object().Position();
    const float yaw = ECUtility::AngleToFloat(Horizontal(Transform().Forward()));
    script::CallGlobal("SendPlayerMove", position.x, position.y, position.z, yaw);
}

// The remembered floor stays good while the entity is where FlyTo left it, or less than 1 away. A
// shift of 1 or more makes it void, and so does a smaller one that starts below the upper mesh and
// ends no longer below it.
float ECObjectComponent::LastFloor() const
{
    const Vector3 at = Object().Position();
    if (m_flight.floor == AnyFloor || at == m_flight.place)
        return m_flight.floor;
    if (Distance(at, m_flight.place) >= 1)
        return AnyFloor;
    // It was pushed aside, unless it was lifted onto a deck.
    const float floor = ECUtility::GetNavMeshHeightInQ7(at);
    return ECUtility::IsBelow(m_flight.place, floor) && !ECUtility::IsBelow(at, floor) ? AnyFloor : m_flight.floor;
}

void ECObjectComponent::FlyTo(const Vector3& position)
{
    // Looked up before Place, while the entity is still at its old position. With a single floor
    // there is nothing to tell apart, and the lookup is saved.
    const float floor = ECUtility::HasTwoFloors() ? ECUtility::FloorBelow(*this, position) : AnyFloor;
    Place(Transform(), position);
    // Read back from the object instead of copied from `position`: LastFloor compares for
    // equality, and a transform need not return the very bits it was given.
    m_flight = {Object().Position(), floor};
}

// An entity that is not above its remembered floor stays where it is and only forgets the flight.
void ECObjectComponent::Land()
{
    const Vector3 at = Object().Position();
    if (const float lastFloor = LastFloor(); lastFloor < at.y) {
        // Who was pulled onto a deck may stand on the navigation mesh, which can run a little below it.
        constexpr float tolerance = 0.5f;
        // With the upper mesh at 10, an entity at 9.7 is set onto it, since 9.7 > 9.5. At 6, over
        // a remembered floor at 2, the mesh is looked up from height 2 instead, which keeps the
        // deck overhead out of the result.
        const float top = ECUtility::GetNavMeshHeightInQ7(at);
        const float floor = at.y > top - tolerance ? top : ECUtility::GetNavMeshHeightInQ7({at.x, lastFloor, at.z});
        Place(Transform(), {at.x, floor, at.z});
    }
    // From here LastFloor answers AnyFloor until the next FlyTo.
    m_flight.floor = AnyFloor;
}

// Rings are tried from the inside out and the first hit ends the search, so no walkable candidate
// on a smaller ring is passed over. The current position is not a candidate. A count of 3 tries up
// to 24 points, out to 1.5; zero or less tries none.
void ECObjectComponent::MoveToNearestValidPos(int iteratorCnt)
{
    const Vector3 center = Object().Position();
    std::array<Vector3, 8> directions;
    for (std::size_t k = 0; k < directions.size(); ++k)
        directions[k] = Quaternion::AngleAxis(45.0f * static_cast<float>(k), Vector3::Up()) * Transform().Forward();

    for (int ring = 1; ring <= std::min(iteratorCnt, maxSearchRings); ++ring) {
        for (const Vector3& direction : directions) {
            // The candidate is put on the floor first, so the walkable test and the final
            // placement use the same point.
            const Vector3 candidate = OnFloor(center + direction * (0.5f * static_cast<float>(ring)));
            if (IsWalkable(candidate))
                return Place(Transform(), candidate);
        }
    }
}

void ECObjectComponent::AddNewFollowObject(GameObject* follow_obj, const Vector3& follow_offset)
{
    m_arrFollowObjs.push_back({follow_obj, follow_offset});
}

void ECObjectComponent::ClearFollowObj()
{
    // The followers belong to the entity, so emptying the list also destroys their objects.
    for (const FollowObjInfo& follower : m_arrFollowObjs)
        Destroy(follower.follow_obj.Get());
    m_arrFollowObjs.clear();
}

int ECObjectComponent::AddTimer(float ttl, bool bOnce, script::LuaReference cb, script::LuaReference cbparam)
{
    // The list is registered with the object once, when the first timer creates it. After Clear
    // has dropped it, the next timer makes and registers a new one.
    if (!m_TimerList) {
        m_TimerList = std::make_unique<ECTimerList>();
        ECTimerList::RegisterTimerList(*m_TimerList, Object());
    }
    return m_TimerList->AddTimer(ttl, bOnce, std::move(cb), std::move(cbparam));
}

void ECObjectComponent::RemoveTimer(int id)
{
    if (m_TimerList)
        m_TimerList->RemoveTimer(id);
}

void ECObjectComponent::ResetTimer(int id)
{
    if (m_TimerList)
        m_TimerList->ResetTimer(id);
}

void ECObjectComponent::AddRegion(int id, float l, float t, float r, float b)
{
    if (!m_Regions)
        m_Regions = std::make_unique<foundation::RegionList>();
    m_Regions->AddRegion(id, l, t, r, b);
}

}   // namespace entities
