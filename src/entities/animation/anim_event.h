#pragma once

#include "engine/core/scene/component.h"
#include "script/lua_callback.h"

namespace entities {

using namespace engine;

/// Hands the events of a model's clips to a script: `table.Event_Common(instance, text)` and
/// `table.Event_Common_Int(instance, integer)`. A table may lack either.
class AnimEvent final : public Component
{
public:
    static void Describe(ClassRecord<AnimEvent>& c);

    void SetMsgTable(script::LuaReference table, script::LuaReference instance);

    void Event_Common(const std::string& text);
    void Event_Common_Int(int number);

private:
    template <class T>
    void Forward(const char* member, const T& argument);

    script::LuaReference m_luaTableRef;
    script::LuaReference m_luaInstanceRef;
};

}   // namespace entities
