// The game server's frequent news of the world. A payload is a command of 2 bytes and its fields, back to back. Most
// commands are read by scripts; those that come thousands of times a second are read here and handed over as plain
// numbers, or in a table that is used again and again.

#include "engine/core/log.h"
#include "engine/files/file.h"
#include "foundation/time/ec_time_manager.h"
#include "net/bytes/binary_stream.h"
#include "net/game/ec_game_session.h"
#include "net/game/script_functions.h"
#include "script/lua_callback.h"
#include "script/lua_name.h"
#include "script/lua_static.h"

#include <map>

namespace net {

using script::CallGlobal;
using script::PushName;

namespace {

enum GameDataCommand
{
    ObjectMove = 26,
    ObjectTurn = 27,
    ServerTimeStamp = 31,
    ObjectNotifyPropDelta = 36,
    ObjectPerformSkill = 86,
    ObjectStopSession = 91,
    ObjectBeAttacked = 117
};

/// Calls the handler with the payload's next fields.
template <class... T>
void CallGlobalWithFields(const char* handler, BinaryReader& payload)
{
    const std::tuple<T...> fields{payload.Read<T>()...};   // braces keep the order
    std::apply([&](T... each) { CallGlobal(handler, 0, each...); }, fields);
}

/// Pushes a table that the handlers get again and again. It is never cleared: what a payload doesn't tell stays as an
/// earlier one left it.
template <script::Literal Name>
void PushCacheTable(lua_State* L)
{
    PushName<Name>(L);
    lua_rawget(L, LUA_REGISTRYINDEX);
    if (!lua_isnil(L, -1))
        return;
    lua_pop(L, 1);
    PushName<Name>(L);
    lua_newtable(L);
    lua_rawset(L, LUA_REGISTRYINDEX);
    PushCacheTable<Name>(L);
}

/// Of the table on top of the stack.
template <script::Literal Name, class T>
void SetField(lua_State* L, T value)
{
    PushName<Name>(L);
    script::Push(L, value);
    lua_rawset(L, -3);
}

template <script::Literal X, script::Literal Y, script::Literal Z>
void SetPosition(lua_State* L, BinaryReader& payload)
{
    SetField<X>(L, payload.Read<float>());
    SetField<Y>(L, payload.Read<float>());
    SetField<Z>(L, payload.Read<float>());
}

/// Elements 1 to `count` of the table on top of the stack.
template <class T>
void SetElements(lua_State* L, BinaryReader& payload, int count)
{
    for (int i = 1; i <= count; ++i) {
        lua_pushnumber(L, payload.Read<T>());
        lua_rawseti(L, -2, i);
    }
}

void NotifyPropDelta(lua_State* L, BinaryReader& payload)
{
    const auto id = payload.Read<std::int32_t>();
    const int count = 2 * payload.Read<std::int8_t>();   // pairs; scripts get a negative number as it is
    script::LuaState::PushGlobalFunction(L, "OnObjectNotifyPropDelta");
    for (const int argument : {0, id, count})
        lua_pushinteger(L, argument);
    PushCacheTable<"ct36">(L);
    SetElements<std::int8_t>(L, payload, count);
    script::wLua::L->Call(4);
}

void PerformSkill(lua_State* L, BinaryReader& payload)
{
    enum Flag
    {
        Targets = 1,
        SelfPosition = 2,
        MoveDirection = 4,
        PersistMove = 8,
        FirstPerformPosition = 0x40
    };

    script::LuaState::PushGlobalFunction(L, "OnObjectPerformSkill");
    lua_pushinteger(L, 0);
    PushCacheTable<"ct86">(L);
    SetField<"who">(L, payload.Read<std::int32_t>());
    SetField<"skill">(L, payload.Read<std::uint16_t>());
    SetField<"stage">(L, payload.Read<std::uint8_t>());
    const int flags = payload.Read<std::uint8_t>();
    SetField<"extra_flag">(L, flags);

    const int targetCount = flags & Targets ? payload.Read<std::uint8_t>() : 0;
    SetField<"target_count">(L, targetCount);
    PushName<"target_ids">(L);
    PushCacheTable<"ct86_target_ids">(L);
    SetElements<std::int32_t>(L, payload, targetCount);
    lua_rawset(L, -3);

    SetField<"selfpos_change">(L, (flags & SelfPosition) != 0);
    if (flags & SelfPosition)
        SetPosition<"self_pos_x", "self_pos_y", "self_pos_z">(L, payload);
    SetField<"selfdir_change">(L, (flags & MoveDirection) != 0);
    SetField<"skillmove_dir">(L, flags & MoveDirection ? payload.Read<std::uint16_t>() : 0);
    SetField<"persist_move">(L, (flags & PersistMove) != 0);
    SetField<"has_firstperformpos">(L, (flags & FirstPerformPosition) != 0);
    if (flags & FirstPerformPosition)
        SetPosition<"perform_pos_x", "perform_pos_y", "perform_pos_z">(L, payload);
    SetField<"perform_target_id">(L, flags & FirstPerformPosition ? payload.Read<std::int32_t>() : 0);
    script::wLua::L->Call(2);
}

void BeAttacked(lua_State* L, BinaryReader& payload)
{
    enum Flag
    {
        Crit = 1 << 10,
        Parry = 1 << 12,
        BrokenParry = 1 << 13,
        Moved = 1 << 15,   // tells the position and the direction
        Controled = 1 << 16,
        Position = 1 << 18,
        Turned = 1 << 19,   // tells the direction
        Pofang = 1 << 22
    };

    script::LuaState::PushGlobalFunction(L, "OnObjectBeAttacked");
    lua_pushinteger(L, 0);
    PushCacheTable<"ct117">(L);
    SetField<"attacker_id">(L, payload.Read<std::int32_t>());
    SetField<"target_id">(L, payload.Read<std::int32_t>());
    SetField<"damage">(L, payload.Read<float>());
    const auto flags = payload.Read<std::uint32_t>();
    SetField<"flags">(L, flags);
    SetField<"be_moved">(L, (flags & Moved) != 0);
    SetField<"be_turned">(L, (flags & Turned) != 0);

    const bool hasPosition = flags & (Moved | Position);
    if (hasPosition)
        SetPosition<"pos_x", "pos_y", "pos_z">(L, payload);
    SetField<"has_pos">(L, hasPosition);
    const bool hasDirection = flags & (Moved | Turned);
    if (hasDirection)
        SetField<"dir">(L, payload.Read<std::uint16_t>());
    SetField<"has_dir">(L, hasDirection);

    const bool isControled = flags & Controled;
    SetField<"be_controled">(L, isControled);
    SetField<"pre_ctrl_type">(L, isControled ? payload.Read<std::uint8_t>() : 0);
    SetField<"ctrl_type">(L, isControled ? payload.Read<std::uint8_t>() : 0);
    SetField<"ctrl_time">(L, isControled ? payload.Read<std::uint16_t>() : 0);
    SetField<"move_stamp">(L, isControled ? payload.Read<std::uint8_t>() : 0);

    SetField<"be_pofang">(L, (flags & Pofang) != 0);
    SetField<"be_crit">(L, (flags & Crit) != 0);
    SetField<"be_parry">(L, (flags & Parry) != 0);
    SetField<"be_broken_parry">(L, (flags & BrokenParry) != 0);
    script::wLua::L->Call(2);
}

/// `received`: local time in milliseconds since 1970; 0 counts as now.
void Dispatch(int command, BinaryReader& payload, double received, lua_State* L)
{
    using U16 = std::uint16_t;
    const bool isForScripts = ECGameSession::GameDataSendFilterList.contains(command);
    switch (isForScripts ? 0 : command) {
    case ObjectMove:
        return CallGlobalWithFields<std::int32_t, float, float, float, U16, U16, U16>("OnObjectMove", payload);
    case ObjectTurn:
        return CallGlobalWithFields<std::int32_t, U16, U16>("OnObjectTurn", payload);
    case ServerTimeStamp: {
        const auto time = payload.Read<double>();
        const auto shutdown = payload.Read<std::int32_t>();
        return foundation::ECTimeManager::Instance().OnCmd_ServerTimeStamp(received, time, shutdown);
    }
    case ObjectNotifyPropDelta:
        return NotifyPropDelta(L, payload);
    case ObjectPerformSkill:
        return PerformSkill(L, payload);
    case ObjectStopSession:
        return CallGlobalWithFields<std::int32_t, U16, U16, U16>("OnObjectStopSession", payload);
    case ObjectBeAttacked:
        return BeAttacked(L, payload);
    default:
        CallGlobal("ProcessGameDataSend", command, std::make_shared<BinaryReader>(std::move(payload)), 0);
    }
}

struct CommandStatistic
{
    int count = 0;
    double milliseconds = 0;
};

bool m_bProtoStaticEnable = false;
std::map<int, CommandStatistic> protocols;   // by command, since it was enabled

/// Reads the payload that comes next in a frame's stream. Afterwards scripts don't have the frame any more.
void OnPrtc_GameDataSend(Arguments& in, Results&)
{
    const CommonData& frame = Required<CommonData>(in, 1);
    // A copy: scripts may keep the reader, and fill the frame's stream anew.
    BinaryReader payload{std::string(frame.m_os->unmarshal_bytes())};
    const int command = payload.Read<std::uint16_t>();
    if (m_bProtoStaticEnable)
        ++protocols[command].count;

    using Clock = std::chrono::steady_clock;
    const Clock::time_point start = Clock::now();
    Dispatch(command, payload, frame.Syncinfo.RecvTime, script::StateOf(in));
    script::LuaStatic::RemoveGameObject(script::StateOf(in), 1);
    if (auto statistic = protocols.find(command); m_bProtoStaticEnable && statistic != protocols.end())
        statistic->second.milliseconds += std::chrono::duration<double, std::milli>(Clock::now() - start).count();
}

/// Counts from now on, or stops and writes what was counted into "prot_static.csv": command, number, mean milliseconds.
void ProtocolStatistic(bool enable)
{
    if (enable) {
        protocols.clear();
        m_bProtoStaticEnable = true;
        return;
    }
    std::string table;
    Log::Message("======= Protocol Statistic Start=======");
    for (const auto& [command, statistic] : protocols) {
        const std::string line = std::to_string(command) + "," + std::to_string(statistic.count) + "," +
                                 FormatNumber(statistic.milliseconds / statistic.count, "0.#########") + "\n";
        Log::Message(line);
        table += line;
    }
    Log::Message("======= Protocol Statistic End=======");
    m_bProtoStaticEnable = false;
    File::Write("prot_static.csv", table);
}

}   // namespace

void DescribeGameData(script::ScriptRegistry& r)
{
    r.Table("GameUtil")
        .Function("OnPrtc_GameDataSend", OnPrtc_GameDataSend)
        .Function("ProtocolStatistic", ProtocolStatistic);
}

}   // namespace net
