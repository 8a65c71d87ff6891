#pragma once

#include "script/script_registry.h"

// A scene in which a designer tries skills on monsters, without a server.
//
// SkillPlayScene drives it. The controls (sandbox_controls.h) move the player and use its skills; a skill (records.h)
// plays its timeline through the actor's state machine (fsm.h), moves the actor (skill_move.h) and leaves timed entries
// with the SkillConditionMgr, which hit monsters, give buffs and summon objects. "Now" is game time, in seconds.
namespace skills::sandbox {

void DescribeSandbox(script::ScriptRegistry& r);

}   // namespace skills::sandbox
