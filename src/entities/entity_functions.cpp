/*
 * Fills the script table GameUtil with functions that work on a scene object and its
 * ECObjectComponent. Simple ones are lambdas or instances of one setter template; those that check
 * or read their arguments by hand take the raw Arguments. They differ in how they treat an object
 * without the component: the field setters, the follower and the distance call do nothing, while
 * the timer and region functions raise an error.
 */
#include "entities/entity_functions.h"

#include "entities/movement/motion.h"
#include "skills/store_player.h"

namespace entities {

namespace {

/// Nothing for an object without an entity component.
template <class V, auto Field>
void SetEntityField(GameObject& obj, V value)
{
    // Field is a template argument, so each instance, such as the one for CampMask, is a plain
    // function that can be registered without a capture.
    if (auto* entity = obj.Get<ECObjectComponent>())
        entity->*Field = value;
}

// A second argument that isn't an object, such as nil, ends the call before the offset is read, so
// the offset matters only when there is something to follow.
void SetECObjectFollowObj(Arguments& in, Results&)
{
    auto* entity = Required<GameObject>(in, 1).Get<ECObjectComponent>();
    if (!entity || in.Kind(2) != ValueKind::Object)
        return;
    const Vector3 offset = in.Read<Finite<Vector3>>(3);
    const ObjectRef* follower = in.Find(2);
    // An object argument that yields no GameObject still reaches the entity, as a null follower.
    entity->AddNewFollowObject(follower ? follower->As<GameObject>() : nullptr, offset);
}

void CalcDistanceToHost(GameObject& obj)
{
    const auto* entity = obj.Get<ECObjectComponent>();
    // The host is left out because its distance to itself tells nothing.
    if (entity && !entity->IsHost)
        entity->CalcDistToHost();
}

// Arguments are the object, a float, a flag and two script references; the result of AddTimer goes
// back to the script, which needs it as the id for RemoveTimer and ResetTimer.
void AddEntityTimer(Arguments& in, Results& out)
{
    const ObjectRef* object = in.Find(1);
    const GameObject* obj = object ? object->As<GameObject>() : nullptr;
    if (!obj) {
        // lua_touserdata gives null for a value that is no userdata, so passing nil by mistake
        // reads "objptr 0"; otherwise the address appears in decimal.
        const auto address = reinterpret_cast<std::uintptr_t>(lua_touserdata(script::StateOf(in), 1));
        throw std::invalid_argument("objptr " + std::to_string(address));
    }
    auto* entity = obj->Get<ECObjectComponent>();
    if (!entity)
        throw std::invalid_argument(obj->Name() + "has no ECObjectComponent");
    out.Push(entity->AddTimer(in.Read<float>(2), in.Flag(3), in.Read<script::LuaReference>(4),
                              in.Read<script::LuaReference>(5)));
}

// Hands a script three plain numbers in place of one vector value.
std::tuple<float, float, float> Components(const Vector3& v)
{
    return {v.x, v.y, v.z};
}

}   // namespace

void DescribeEntityFunctions(script::ScriptRegistry& r)
{
    using E = ECObjectComponent;
    script::FunctionTable& util = r.Table("GameUtil");

    // The script's reference is moved on into Bind, and the script gets the bound component back.
    util.Function("AddECObjectComponent", [](script::LuaReference entity, GameObject& obj, bool isHost) {
        return &E::Bind(obj, std::move(entity), isHost);
    });
    util.Function("SetECObjectIsPlayer", SetEntityField<bool, &E::IsPlayer>);
    util.Function("SetECObjectIsBoss", SetEntityField<bool, &E::IsBoss>);
    util.Function("SetECObjectIsBuilding", SetEntityField<bool, &E::IsBuilding>);
    util.Function("SetECObjectCampMask", SetEntityField<int, &E::CampMask>);
    util.Function("SetECObjectUnitType", SetEntityField<int, &E::UnitType>);
    util.Function("SetECObjectFollowObj", SetECObjectFollowObj);
    util.Function("CalcDistToHost", CalcDistanceToHost);
    util.Function("StoreHostPlayer", [](GameObject& obj) { skills::StorePlayer::SetPlayer(obj); });

    util.Function("AddTimer", AddEntityTimer);
    util.Function("RemoveTimer", [](Entity entity, int id) { entity->RemoveTimer(id); });
    util.Function("ResetTimer", [](Entity entity, int id) { entity->ResetTimer(id); });
    util.Function("AddRegion", [](Entity entity, int id, float left, float top, float right, float bottom) {
        entity->AddRegion(id, left, top, right, bottom);
    });
    util.Function("ClearRegions", [](Entity entity) { entity->ClearRegions(); });

    // The point goes through OnTerrain first, so the object is placed at that result and not at
    // the raw position passed in.
    util.Function("NotifyObjectPos", [](GameObject& obj, Finite<Vector3> at) { obj.SetPosition(OnTerrain(at)); },
                  {"gameobject", "vector3"});
    util.Function("MoveToNearestValidPos", [](Entity entity, int count) { entity->MoveToNearestValidPos(count); },
                  {"gameobject", "number"});
    util.Function("RawGetPosition", [](GameObject& obj) { return Components(obj.Position()); });
    util.Function("RawGetForward", [](GameObject& obj) { return Components(obj.Transform().Forward()); });

    // Scripts may call these. No timer log is kept (GetAllTimerDebugInfo lists the timers), and nothing pauses.
    util.Function("PrintTimerLog", [] {});
    util.Function("PauseTrigger", [] {});
}

}   // namespace entities
