/*
 * Turns script calls into behaviours on an entity. The functions here take checked arguments and
 * either add a behaviour or look up a running one by its type and adjust it, leaving the entity as
 * it is when it has none. Arguments typed Amount or Point raise for infinity and not-a-number
 * before a behaviour sees them. Functions that take Arguments read them by position, counted from
 * 1, and so settle the order of the tests themselves. DescribeMovementFunctions enters all of them
 * in the table GameUtil, through one helper for each group of moves.
 */
#include "entities/movement/movement_functions.h"

#include "entities/entity_functions.h"
#include "entities/movement/climb_and_jump.h"
#include "entities/movement/ec_charge_behavior.h"
#include "entities/movement/ec_force_move_behavior.h"
#include "entities/movement/ec_host_component_info.h"
#include "entities/movement/host_moves.h"
#include "entities/movement/motion.h"
#include "entities/movement/server_moves.h"
#include "entities/movement/steered_moves.h"
#include "foundation/start_up_object.h"
#include "foundation/time/ec_time_manager.h"
#include "skills/motions/jump_motion.h"

namespace entities {

namespace {

using Amount = Finite<float>;
using Point = Finite<Vector3>;

/// For the behaviours whose data are a vector and a speed.
template <class B>
void AddSimpleBehavior(Entity entity, Point dest, Amount speed, OnBehaviorFinsh onFinish)
{
    // What follows the callback stands in the order of B's SetData: first the vector, then the
    // speed.
    entity->AddBehavior<B>(std::move(onFinish), dest, speed);
}

// The unnamed parameters have no effect, but scripts pass arguments by position: without them the
// speed, the fifth argument, would be read from another place.
void AddMoveBehavior(Entity entity, Point dest, Vector3 /*serverPos*/, int /*dir*/, Amount speed, double /*sendTime*/,
                     int /*flag*/, OnBehaviorFinsh onFinish)
{
    entity->AddBehavior<ECMoveBehavior>(std::move(onFinish), dest, speed);
}

// The order differs from AddMoveBehavior: the speed is the third argument here, and the unused
// send time stands before the direction.
void AddShadowMoveBehavior(Entity entity, Point dest, Amount speed, double /*sendTime*/, int /*dir*/, int /*flag*/,
                           OnBehaviorFinsh onFinish)
{
    entity->AddBehavior<ECShadowMoveBehavior>(std::move(onFinish), dest, speed);
}

// Splits the movement between two behaviours without callbacks. The shadow move sets only the
// position and the turn only the rotation, so neither overwrites the other.
void MoveAndTurn(ECObjectComponent& entity, Amount x, Amount z, Amount speed, int dir, Amount turnSpeed)
{
    // Must come before the height is read: the destination takes that height, and SetData looks up
    // the floor from it.
    entity.Land();
    const float height = entity.Object().Position().y;   // chooses the floor where a map has two
    entity.AddBehavior<ECShadowMoveBehavior>({}, Vector3{x, height, z}, speed);
    entity.AddBehavior<ECTurnBehavior>({}, ECUtility::FloatToAngle(static_cast<float>(dir)), turnSpeed);
}

// Scripts give the limit in radians, while RotateTowards takes degrees: 0.5 becomes about 28.6.
// The result is a direction only; the lengths of the inputs are lost.
Vector3 RotateDirection(Vector3 current, Vector3 target, float maxRadians)
{
    return RotateTowards(current, target, maxRadians * RadToDeg).Normalized();
}

// The skill flag is accepted for the sake of the argument positions and changes nothing.
void AddHPMoveBehavior(Entity entity, Point dest, Amount speed, bool /*isSkillMove*/, OnBehaviorFinsh onFinish)
{
    entity->AddBehavior<ECHPMoveBehavior>(std::move(onFinish), dest, speed);
}

// Of the two points the destination comes first and the centre of the arc second, as in SetData.
void AddHPArcMoveBehavior(Entity entity, Point dest, Point o, Amount speed, OnBehaviorFinsh onFinish)
{
    entity->AddBehavior<ECHPArcMoveBehavior>(std::move(onFinish), dest, o, speed);
}

// ChangeSpeed sets the arc up again with the destination and centre it has kept, so scripts
// needn't repeat them. A speed of 0 holds the host until the next change.
void ChangeHPArcMoveSpeed(Entity entity, Amount speed)
{
    if (auto* arc = entity->GetBehavior<ECHPArcMoveBehavior>())
        arc->ChangeSpeed(speed);
}

void AddHPJoystickMoveBehavior(Entity entity, Amount forwardSpeed, float /*backwardSpeed*/, bool /*isSkillMove*/,
                               bool /*changeDir*/, bool hardToTurn, OnBehaviorFinsh onFinish)
{
    // The frame time goes along because SetData makes a first step of the forecast at once, before
    // any tick has supplied a time.
    entity->AddBehavior<ECHPJoystickMoveBehavior>(std::move(onFinish), forwardSpeed, hardToTurn,
                                                  foundation::StartUpObject::DeltaTime);
}

void ChangeHPJoystickMoveSpeed(Entity entity, Amount speed)
{
    if (auto* move = entity->GetBehavior<ECHPJoystickMoveBehavior>())
        move->ChangeSpeed(speed);
}

// The move keeps one speed throughout. The acceleration is ignored, but it holds the fourth
// position, so the callback stays the fifth.
void AddHPAutoMoveBehavior(Entity entity, Point dest, Amount speed, float /*acceleration*/, OnBehaviorFinsh onFinish)
{
    entity->AddBehavior<ECHPAutoMoveBehavior>(std::move(onFinish), dest, speed);
}

/// The second argument of the functions that test it only after they have found the entity.
Vector3 RequiredVector(Arguments& in, const std::string& function)
{
    // Tested before the read so that the message names the script function and the parameter. The
    // read below then still raises for a vector that isn't finite.
    if (in.Kind(2) != ValueKind::Record)
        throw script::CheckError(function + ": param 2 must be vector3");
    return in.Read<Point>(2);
}

void AddForceMoveBehavior(Arguments& in, Results&)
{
    // Read first, so a bad entity is reported before a bad vector.
    const Entity entity = in.Read<Entity>(1);
    // Braces evaluate from left to right, so the arguments are tested in the order of their
    // positions. The designators must also follow the order in which Data declares its members, or
    // this doesn't compile.
    const ECForceMoveBehavior::Data data{.speed = RequiredVector(in, "AddForceMoveBehavior"),
                                         .time = in.Read<Amount>(3),
                                         .middle_height = in.Read<Amount>(4),
                                         .face = in.Read<Amount>(5),
                                         .initTime = in.Read<Finite<double>>(6),
                                         .initPos = in.Read<Point>(7),
                                         .touchGoundType = in.Read<ECForceMoveBehavior::TouchGroundType>(8),
                                         .touchGroundHeight = in.Read<Amount>(9),
                                         .canCrossTerrain = in.Flag(10)};
    // The callback is read last, but still before AddBehavior runs: if any argument raises, no
    // behaviour has been added.
    entity->AddBehavior<ECForceMoveBehavior>(in.Read<OnBehaviorFinsh>(11), data);
}

void StopForceMove(Entity entity, Point endPos)
{
    if (auto* move = entity->GetBehavior<ECForceMoveBehavior>())
        move->Stop(endPos);
}

void AddChargeBehavior(Arguments& in, Results&)
{
    const Entity entity = in.Read<Entity>(1);
    // Read in order like the data of the force move. A new member has to keep both the order in
    // Data and the script's positions, which skip one here.
    const ECChargeBehavior::Data data{.move_speed = RequiredVector(in, "AddChargeBehavior"),
                                      .t = in.Read<Amount>(3),
                                      .middle_height = in.Read<Amount>(4),
                                      .passedTime = in.Read<Amount>(5),
                                      .turnSpeed = in.Read<Amount>(7),   // 6, the fall-at rate, has no effect
                                      .EasingMode = in.Flag(8)};
    entity->AddBehavior<ECChargeBehavior>(in.Read<OnBehaviorFinsh>(9), data);
}

// These three act on the charge, whatever their names say.

void PauseForceMove(Entity entity, bool isPause)
{
    if (auto* charge = entity->GetBehavior<ECChargeBehavior>())
        charge->SetPauseState(isPause);
}

// Arguments 1 and 2 are read in any case, so a wrong vector raises even when no charge is running.
// Arguments 3 and 4 are read only for a running charge.
void ResetForceMoveData(Arguments& in, Results&)
{
    const Entity entity = in.Read<Entity>(1);
    const Vector3 newSpeed = RequiredVector(in, "ResetForceMoveData");
    if (auto* charge = entity->GetBehavior<ECChargeBehavior>())
        charge->ResetMoveData(newSpeed, in.Read<Amount>(3), in.Read<Amount>(4));
}

// Gives scripts 0 when a running charge took the new target, and 1 when there was no charge to
// change.
int ChangeChargeTargetPos(Entity entity, Point dest)
{
    auto* charge = entity->GetBehavior<ECChargeBehavior>();
    if (charge)
        charge->ChangeTargetPos(dest);
    return charge ? 0 : 1;
}

// Works on the game object itself and adds a component to it, not a behaviour, so RemoveBehavior
// doesn't apply to this jump.
void JumpAction(Arguments& in, Results&)
{
    GameObject& obj = Required<GameObject>(in, 1);
    // Both tables are tested before either is read, so a wrong kind of argument 3 is reported
    // ahead of a bad element in argument 2.
    for (int position : {2, 3}) {
        if (in.Kind(position) != ValueKind::Record)
            throw script::CheckError("JumpAction: param " + std::to_string(position) + " must be table");
    }
    const auto locations = in.Read<std::vector<Vector3>>(2);
    const auto times = in.Read<std::vector<float>>(3);
    // Stands before Add: if the keys are refused, the object hasn't yet received a component.
    skills::JumpMotion::CheckKeys(locations, times);
    obj.Add<skills::JumpMotion>().StartMotion(locations, times);
}

void DescribeServerMoves(script::FunctionTable& util)
{
    util.Function("AddMoveBehavior", AddMoveBehavior,
                  {"gameobject", "vector3", "vector3", "int", "float", "double", "int", "[function]"});
    util.Function("AddShadowMoveBehavior", AddShadowMoveBehavior);
    util.Function("AddFlyMoveBehavior", AddSimpleBehavior<ECFlyMoveBehavior>,
                  {"gameobject", "vector3", "float", "[function]"});
    util.Function("AddClimbBehavior", AddSimpleBehavior<ECClimbBehavior>,
                  {"gameobject", "vector3", "float", "[function]"});
    // The vector is a direction here, not a place, and the speed is in degrees a second.
    util.Function("AddTurnBehavior", AddSimpleBehavior<ECTurnBehavior>);
    util.Function("MoveAndTurn", MoveAndTurn);
    // GetOrAdd makes a repeated call harmless: the object keeps the one component it has.
    util.Function("AddECStandGroundBehavior", [](GameObject& obj) { obj.GetOrAdd<ECStandGround>(); }, {"gameobject"});
    util.Function("RotateTowards", RotateDirection, {"vector3", "vector3", "float"});
    util.Function("JumpAction", JumpAction);
}

void DescribeHostMoves(script::FunctionTable& util)
{
    util.Function("AddHPMoveBehavior", AddHPMoveBehavior, {"gameobject", "vector3", "float", "bool", "[function]"});
    util.Function("AddHPArcMoveBehavior", AddHPArcMoveBehavior,
                  {"gameobject", "vector3", "vector3", "float", "[function]"});
    util.Function("ChangeHPArcMoveSpeed", ChangeHPArcMoveSpeed, {"gameobject", "float"});
    util.Function("AddHPJoystickMoveBehavior", AddHPJoystickMoveBehavior,
                  {"gameobject", "float", "float", "bool", "bool", "-", "[function]"});
    util.Function("ChangeHPJoystickMoveSpeed", ChangeHPJoystickMoveSpeed, {"gameobject", "float"});
    // Normalized, so scripts learn where the stick points but not how far it is pushed.
    util.Function("GetHPJoystickMoveDir", [] { return ECHPJoystickMoveBehavior::StickDirection().Normalized(); });
    util.Function("AddHPAutoMoveBehavior", AddHPAutoMoveBehavior,
                  {"gameobject", "vector3", "float", "[float]", "[function]"});
    util.Function("SetMoveStampSn", [](std::uint8_t serial) { foundation::ECTimeManager::MoveStampSn = serial; });
    util.Function("RestHostComponentInfo", ECHostComponentInfo::RestHostComponentInfo);
    // A running joystick move tests the flag in each tick. Once it is set, the move no longer
    // walks the host itself, and reports directions instead of positions.
    util.Function("SwitchMoveByServer", [](bool flag) { ECHostComponentInfo::MOVE_BY_SERVER = flag; });
}

void DescribeTimedMoves(script::FunctionTable& util)
{
    // The dashes leave the kinds open, because RequiredVector tests argument 2 itself, after the
    // entity has been found.
    util.Function("AddForceMoveBehavior", AddForceMoveBehavior,
                  {"gameobject", "-", "-", "-", "-", "-", "-", "-", "-", "-", "[function]"});
    util.Function("StopForceMove", StopForceMove, {"gameobject"});
    util.Function("AddChargeBehavior", AddChargeBehavior,
                  {"gameobject", "-", "-", "-", "-", "-", "-", "-", "[function]"});
    util.Function("PauseForceMove", PauseForceMove, {"gameobject"});
    util.Function("ResetForceMoveData", ResetForceMoveData, {"gameobject"});
    util.Function("ChangeChargeTargetPos", ChangeChargeTargetPos, {"gameobject", "vector3"});
}

}   // namespace

void DescribeMovementFunctions(script::ScriptRegistry& r)
{
    r.Class<ECStandGround>();
    script::FunctionTable& util = r.Table("GameUtil");
    // Scripts name the behaviour by number, so their numbers must agree with the values of
    // BehaviorType; renumbering that enumeration would make them remove another behaviour.
    util.Function("RemoveBehavior", [](Entity entity, BehaviorType type) { entity->RemoveBehavior(type); },
                  {"gameobject", "number"});
    util.Function("CheckExistBehaviorTypeOf",
                  [](Entity entity, BehaviorType type) { return entity->CheckExistTypeOf(type); },
                  {"gameobject", "number"});
    DescribeServerMoves(util);
    DescribeHostMoves(util);
    DescribeTimedMoves(util);
}

}   // namespace entities
