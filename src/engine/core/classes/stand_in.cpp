/*
 * Keeps a list of class pairs and, when an object's class is paired with the wanted one, answers
 * with the wanted component of the same scene object.
 */
#include "engine/core/classes/stand_in.h"

#include "engine/core/scene/game_object.h"

#include <algorithm>

namespace engine {

namespace {

using StandInRule = std::pair<const ClassInfo*, const ClassInfo*>;

std::vector<StandInRule>& StandInRules()
{
    // Never freed, so the rules stay usable while other statics are built or destroyed.
    static auto& rules = *new std::vector<StandInRule>;
    return rules;
}

}   // namespace

void AllowStandIn(const ClassInfo& given, const ClassInfo& wanted)
{
    StandInRules().emplace_back(&given, &wanted);
}

const ObjectRef* FindStandIn(const ObjectRef& object, const ClassInfo& wanted)
{
    // Pairs match exactly: a class that merely descends from `given` finds no rule.
    if (!object || std::ranges::count(StandInRules(), StandInRule{object.Class(), &wanted}) == 0)
        return nullptr;
    Component* sibling = object.As<Component>()->Object().Get(wanted);
    if (!sibling)
        return nullptr;
    static std::array<ObjectRef, 16> recent;   // more than a call has arguments
    static std::size_t next = 0;
    // Slots are reused in turn: the 17th result overwrites the first, so callers must not keep the
    // pointer.
    return &(recent[next++ % recent.size()] = ObjectRef::Weak(sibling));
}

}   // namespace engine
