/*
 * Runs small Lua chunks against a real LuaState and compares what they return, leave on the Lua
 * stack and log. The base fixture puts a state shared by its tests into wLua::L and collects log
 * entries; the derived one adds a temporary folder with a packed module and loose files for
 * require, dofile and loadfile to find. Since the state outlives a test, changed globals and
 * leftover stack values must be undone before the test ends.
 */
#include "engine/core/log.h"
#include "engine/files/app_folders.h"
#include "native/file_packages.h"
#include "native/package_writer.h"
#include "script/entry_point_settings.h"
#include "script/lua_callback.h"
#include "script/lua_static.h"
#include "script/native_runtime.h"
#include "script/script_registry.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <thread>

namespace script {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;
using testing::StartsWith;

/// A script state of its own, and what was logged. Test.Call(f) lets the client call f; Test.Fail() throws.
class ScriptHostTest : public testing::Test
{
protected:
    // The state and its Test table are made once and kept until the process ends, so the functions
    // are registered for the first test alone. m_before already holds the old wLua::L here, as
    // member initialisers run before this body.
    ScriptHostTest()
    {
        static LuaState& state = *new LuaState;
        static FunctionTable& functions = *new FunctionTable("Test");
        wLua::L = &state;
        if (functions.Functions().empty()) {
            functions.Function("Call", [](LUACALLBACKFUNC f) { f.Call(); });
            functions.Function("Fail", [] { throw std::runtime_error("refused"); });
            functions.SetFuncs(L());
        }
        m_token = Log::Received().Add(
            [this](const std::string& text, const std::string&, LogKind kind) { log.emplace_back(kind, text); });
    }

    ~ScriptHostTest() override
    {
        Log::Received().Remove(m_token);
        // A value left on the shared stack would shift the absolute indices used by the next test,
        // so the test that left it fails here.
        EXPECT_EQ(lua_gettop(L()), 0);
        wLua::L = m_before;
    }

    static lua_State* L() { return wLua::L->L(); }

    /// Pushes what the expression gives.
    static void Push(const std::string& expression)
    {
        ASSERT_EQ(luaL_loadstring(L(), ("return " + expression).c_str()), 0);
        lua_call(L(), 0, 1);
    }
    static std::string Text(int index) { return Read<std::string>(L(), index); }

    std::vector<std::pair<LogKind, std::string>> log;

private:
    LuaState* m_before = wLua::L;
    Log::Handlers::Token m_token = 0;
};

TEST_F(ScriptHostTest, AScriptErrorIsLoggedOnceWithItsStack)
{
    auto traced = Pair(LogKind::Error, AllOf(StartsWith("[string \"return function() error('broken') end\"]:1: broken"),
                                             HasSubstr("\nstack traceback:\n")));
    // The 7 is a marker below the function. Call(1) takes the function and its argument and leaves
    // nothing in their place on failure, so the height falls from 3 to 1.
    lua_pushinteger(L(), 7);
    Push("function() error('broken') end");
    lua_pushinteger(L(), 1);
    wLua::L->Call(1);
    EXPECT_THAT(log, ElementsAre(traced));
    EXPECT_EQ(lua_gettop(L()), 1);

    Push("function() error('broken') end");
    // Unlike Call, PCall leaves the error: the marker stays at 1 and the logged text, traceback
    // included, is at 2.
    EXPECT_FALSE(wLua::L->PCall(0, 1));
    EXPECT_THAT(log, ElementsAre(traced, traced));
    EXPECT_EQ(lua_gettop(L()), 2);
    EXPECT_EQ(Text(2), log[1].second);
    lua_settop(L(), 0);

    // Other error values reach the caller as they are.
    Push("function() error({}) end");
    EXPECT_FALSE(wLua::L->PCall(0, 1));
    EXPECT_TRUE(lua_istable(L(), 1));
    lua_settop(L(), 0);

    Push("function(...) return 1, ... end");
    lua_pushinteger(L(), 2);
    lua_pushinteger(L(), 3);
    EXPECT_TRUE(wLua::L->PCall(2, LUA_MULTRET));
    EXPECT_EQ(Text(1) + Text(2) + Text(3), "123");
    EXPECT_EQ(lua_gettop(L()), 3);
    lua_settop(L(), 0);

    log.clear();
    EXPECT_TRUE(wLua::L->DoString("return 1, 2"));
    EXPECT_FALSE(wLua::L->DoString("return return"));
    EXPECT_THAT(log, IsEmpty());
    // Adding 1 to the result keeps f() from being a tail call, which would reuse its frame and
    // loop for ever instead of filling the stack.
    EXPECT_FALSE(wLua::L->DoString("local function f() return 1 + f() end f()", "deep"));
    EXPECT_THAT(log, ElementsAre(Pair(LogKind::Error, HasSubstr("stack overflow"))));
}

TEST_F(ScriptHostTest, AnErrorTellsWhichCallbackItWas)
{
    // Calls a copy of the function and keeps the original at index 1. The call takes the copy and
    // its argument and puts the error at 2. Level 0 keeps error from adding a position, hence the
    // text starts with "broken" itself.
    auto fail = [] {
        Push("function(text) error(text, 0) end");
        lua_pushvalue(L(), 1);
        lua_pushliteral(L(), "broken");
        EXPECT_FALSE(wLua::L->PCallWithFunctionInfo(1, 0));
        EXPECT_EQ(lua_gettop(L()), 2);
        EXPECT_TRUE(lua_isfunction(L(), 1));
        std::string text = Text(2);
        lua_settop(L(), 0);
        return text;
    };
    // Neither the usual guard against misspelt globals nor globals that are made when needed get in the way.
    wLua::L->DoString("setmetatable(_G, {__index = function(_, name) error('undefined: ' .. name) end})");
    // FormatFunctionInfo does not exist yet and looking it up raises an error; the first error is
    // still the one reported, with a fixed note in place of the description.
    EXPECT_THAT(fail(), AllOf(StartsWith("broken\nstack traceback:"),
                              HasSubstr("\ncallback: failed to call FormatFunctionInfo")));
    wLua::L->DoString(
        "local function format(f) return 'a ' .. type(f) end "
        "getmetatable(_G).__index = function(_, name) return name == 'FormatFunctionInfo' and format end");
    EXPECT_THAT(fail(), HasSubstr("\ncallback: a function"));
    // The metatable sits on globals that later tests share, so it has to go again.
    wLua::L->DoString("setmetatable(_G, nil)");
}

TEST_F(ScriptHostTest, TheErrorOfAHostFunctionShowsEachStackOnce)
{
    const struct
    {
        const char* chunk;
        // How many tracebacks the one logged text holds. Recursion depth does not matter, raising
        // a caught text again adds a second, and with debug set to nil there is none. In that last
        // case Test.Call logs the failure and returns, so the chunk goes on to put debug back.
        int stacks;
    } cases[] = {
        {"Test.Fail()", 1},
        {"local function deep(n) if n == 0 then Test.Fail() else deep(n - 1) end return n end deep(50)", 1},
        {"local _, why = pcall(Test.Fail)\nerror(why, 0)", 2},   // raised again in another place
        {"local kept = debug debug = nil Test.Call(Test.Fail) debug = kept", 0},
    };
    for (const auto& c : cases) {
        log.clear();
        wLua::L->DoString(c.chunk);
        ASSERT_THAT(log, ElementsAre(Pair(LogKind::Error, StartsWith("refused")))) << c.chunk;
        int stacks = 0;
        // Searching from at + 1 avoids finding the same match again. Position 0 can be skipped, as
        // the text is known to start with "refused".
        for (std::size_t at = 0; (at = log[0].second.find("stack traceback:", at + 1)) != std::string::npos;)
            ++stacks;
        EXPECT_EQ(stacks, c.stacks) << log[0].second;
    }
}

TEST_F(ScriptHostTest, AnErrorOutsideAllCallsIsAnException)
{
    // On a thread of its own, since LuaJIT hands the error itself to whoever catches everything, as this program does.
    std::string text;
    std::thread([&] {
        try {
            lua_pushliteral(L(), "broken");
            lua_error(L());
        } catch (const LuaException& exception) {
            text = exception.what();
        }
    }).join();
    EXPECT_EQ(text, "unprotected error in call to Lua API (broken)");
    lua_settop(L(), 0);
    EXPECT_TRUE(wLua::L->DoString("assert(1 + 1 == 2)"));
}

TEST_F(ScriptHostTest, CallbacksRunInTheCoroutineThatCalledTheClient)
{
    // The first resume of outer records inner, then outer, because its callback resumes inner
    // before calling note; the main chunk adds "main". The second resume adds inner and outer
    // again, and "main" follows, which makes the six expected entries. The yields stand outside
    // the Test.Call of their own coroutine, since Lua cannot yield across a host function.
    EXPECT_TRUE(wLua::L->DoString(R"(
        local seen = {}
        local function note() seen[#seen + 1] = coroutine.running() or "main" end
        local outer, inner
        inner = coroutine.create(function()
            Test.Call(note)
            coroutine.yield()
            Test.Call(function() note() error("ends only the callback") end)
            error("ends only the coroutine")
        end)
        outer = coroutine.create(function()
            Test.Call(function() coroutine.resume(inner) note() end)
            coroutine.yield()
            assert(not pcall(error))
            assert(not coroutine.resume(inner))
            Test.Call(note)
        end)
        assert(coroutine.resume(outer))
        Test.Call(note)
        assert(coroutine.resume(outer))
        Test.Call(note)
        local expected = {inner, outer, "main", inner, outer, "main"}
        assert(#seen == #expected)
        for i, thread in ipairs(expected) do assert(seen[i] == thread, i) end
    )"));
    // Test.Call logs the callback's error; the one that ends inner goes to coroutine.resume, which
    // returns false, and is not logged.
    EXPECT_THAT(log, ElementsAre(Pair(LogKind::Error, HasSubstr("ends only the callback"))));
}

TEST_F(ScriptHostTest, ProtectedCallsGiveWhatTheFunctionGave)
{
    EXPECT_TRUE(wLua::L->DoString(R"(
        local function check(expected, ...)
            assert(select("#", ...) == #expected)
            for i, value in ipairs(expected) do assert(select(i, ...) == value, i) end
        end
        local value = {}
        check({true, 1, 2}, pcall(function(...) return ... end, 1, 2))
        check({false, value}, pcall(error, value))
        check({false, "broken"}, pcall(error, "broken", 0))
        check({false, "1 param expected, got 0"}, pcall(dofile))
        assert(not pcall(pcall))
    )"));
}

TEST_F(ScriptHostTest, Printing)
{
    // chatty prints while the outer print is still gathering its values, so "inner" is logged
    // first. The replaced tostring gives nil for 2, which logs an error and leaves that column
    // empty, but the rest of the line still appears.
    EXPECT_TRUE(wLua::L->DoString(R"(
        local chatty = setmetatable({}, {__tostring = function() print("inner") return "chatty" end})
        print(nil, 1, chatty, "a\0b")
        warn("careful", true)
        local tostring = tostring
        _G.tostring = function(value) if value ~= 2 then return tostring(value) end end
        print(1, 2, 3)
        _G.tostring = tostring
        assert(select("#", print()) == 0)
    )"));
    using namespace std::string_literals;
    // The s suffix keeps the length; as a plain literal the expected text would end at the zero
    // byte.
    EXPECT_THAT(log,
                ElementsAre(Pair(LogKind::Message, "LUA:inner"), Pair(LogKind::Message, "LUA:nil\t1\tchatty\ta\0b"s),
                            Pair(LogKind::Warning, "LUA:careful\ttrue"),
                            Pair(LogKind::Error, "lua print return null....  *******************************"),
                            Pair(LogKind::Message, "LUA:1\t\t3"), Pair(LogKind::Message, "LUA:")));

    log.clear();
    EntryPointSettings::LogLuaSrcInfo = true;
    EXPECT_TRUE(wLua::L->DoString("\nprint(1) logWarn(2)", "@place.lua"));
    EntryPointSettings::LogLuaSrcInfo = false;
    EntryPointSettings::EnableLuaPrint = false;
    // With printing off, print and warn are silent while logWarn and the Debug functions go on.
    // LogError logs nothing for a table, so the first error is the one for 4.
    EXPECT_TRUE(wLua::L->DoString("print(1) warn(1) logWarn(3) Debug.LogError({}) Debug.LogError(4) "
                                  "Debug.LogWarning('5') Debug.LogInfo('6')"));
    EntryPointSettings::EnableLuaPrint = true;
    EXPECT_THAT(log, ElementsAre(Pair(LogKind::Message, "LUA:[place.lua##@Line:2]:1"), Pair(LogKind::Warning, "LUA: 2"),
                                 Pair(LogKind::Warning, "LUA: 3"), Pair(LogKind::Error, "LuaError:4"),
                                 Pair(LogKind::Warning, "LuaWarning:5"), Pair(LogKind::Message, "[info] 6")));
}

/// Scripts in a package and as loose files.
class ScriptFilesTest : public ScriptHostTest
{
protected:
    ScriptFilesTest()
    {
        std::string name = std::filesystem::temp_directory_path() / "scripts.XXXXXX";
        m_folder = mkdtemp(name.data());
        // Vector2 lies in the package alone and Vector3 as a loose file alone, so loading both
        // shows that both places are searched.
        native::PackageWriter package(m_folder / "lua.pck", native::PackageWriter::Begin::Empty);
        package.Put("Types/Vector2.lua", "return {(...), debug.getinfo(1, 'S').source}");
        package.Commit();
        std::filesystem::create_directories(m_folder / "lua/Types");
        std::ofstream(m_folder / "lua/Types/Vector3.lua") << "return 'loose'";
        std::ofstream(m_folder / "lua/broken.lua") << "return return";
        std::ofstream(m_folder / "lua/sum.lua") << "local a, b = ... return a + b, ...";

        AppFolders::Instance().assets = m_folder;
        ANativeRuntime::Init();
        native::exp_af_SetAlgorithmID(161);
        native::exp_af_InitPackageLayer(2, "assets://", true);
        EXPECT_TRUE(OpenPackage("lua.pck"));
        LuaStatic::BaseDir = (m_folder / "./lua").string();
    }
    ~ScriptFilesTest() override
    {
        // This runs before the base destructor, so the library closes while the log handler is
        // still there, and before its folder is removed.
        LuaStatic::BaseDir.clear();
        native::exp_af_Finalize();
        std::filesystem::remove_all(m_folder);
    }

    static bool OpenPackage(const std::string& file)
    {
        return native::exp_af_OpenFilePackage(2, file.c_str(), static_cast<int>(file.size()), "lua", 3);
    }

private:
    std::filesystem::path m_folder;
};

TEST_F(ScriptFilesTest, ModulesAndFiles)
{
    // The search in fails is plain, so dots in paths are not patterns. sum.lua gets 1 and 2 and
    // returns 3, 1, 2: three values, of which a comparison sees the first. loadfile returns nil
    // and a message where dofile raises; it finds the folder lua although the script writes Lua,
    // and keeps the path as written for the chunk name.
    EXPECT_TRUE(wLua::L->DoString(R"(
        local function fails(text, f, ...)
            local done, error = pcall(f, ...)
            assert(not done and error:find(text, 1, true), error)
        end
        local name, source = unpack(require "Types.Vector2")
        assert(name == "Types.Vector2" and source == "@Types/Vector2.lua")
        assert(require "Types.Vector3" == "loose")
        fails("loader failed to read file with path: ", require, "nowhere.module")
        fails("/./lua/nowhere/module.lua", require, "nowhere.module")
        fails("broken.lua:1: unexpected symbol near 'return'", require, "broken")

        assert(select("#", dofile("lua/sum.lua", 1, 2)) == 3 and dofile("lua/sum.lua", 1, 2) == 3)
        fails("lua/broken.lua:1:", dofile, "lua/broken.lua")
        fails("loadfileFromAssetsPath failed to read file with path: nowhere.lua", dofile, "nowhere.lua")
        fails("lua/sum.lua:1: attempt to perform arithmetic", dofile, "lua/sum.lua")
        assert(debug.getinfo(loadfile("lua/../Lua/sum.lua"), "S").source == "@lua/../Lua/sum.lua")
        local nothing, error = loadfile("nowhere.lua")
        assert(nothing == nil and error == "loadfileFromAssetsPath failed to read file with path: nowhere.lua")
    )"));
    EXPECT_THAT(log, IsEmpty());

    EXPECT_FALSE(wLua::L->Preload());
    EXPECT_THAT(log, ElementsAre(Pair(LogKind::Error, HasSubstr("lua/Types/Rect.lua"))));
}

TEST_F(ScriptFilesTest, TheNativeLibraryTellsTheLogWhatIsWrong)
{
    EXPECT_FALSE(OpenPackage("nowhere.pck"));
    EXPECT_THAT(log, IsEmpty());
    // A missing package is reported by the result alone, but a file that exists and is no package
    // is also logged.
    EXPECT_FALSE(OpenPackage("lua/sum.lua"));
    EXPECT_THAT(log, ElementsAre(Pair(LogKind::Error, HasSubstr("sum.lua"))));

    log.clear();
    // Six kinds go in and five messages come out, so one of them is dropped.
    for (int kind : {0, 1, 2, 3, 4, 7})
        ANativeRuntime::OzmicLog(kind, "text");
    EXPECT_THAT(log,
                ElementsAre(Pair(LogKind::Error, "text"), Pair(LogKind::Error, "text"), Pair(LogKind::Warning, "text"),
                            Pair(LogKind::Message, "text"), Pair(LogKind::Error, "text")));
}

TEST(ANativeRuntime, ConvertsCodePages)
{
    char bytes[8] = {};
    // Under code page 936 the text comes out as UTF-8 here, 2 + 3 = 5 bytes. Without a buffer the
    // call gives that size; room for 4 gives -1 and an empty buffer; exactly 5 is enough, as the
    // terminator is not counted and comes from the zeroed array.
    EXPECT_EQ(ANativeRuntime::WcsToMbsConverter(936, u"é你", 2, nullptr, 0), 5);
    EXPECT_EQ(ANativeRuntime::WcsToMbsConverter(936, u"é你", 2, bytes, 4), -1);
    EXPECT_STREQ(bytes, "");
    EXPECT_EQ(ANativeRuntime::WcsToMbsConverter(936, u"é你", 2, bytes, 5), 5);
    EXPECT_STREQ(bytes, "é你");
    char16_t units[8] = {};
    EXPECT_EQ(ANativeRuntime::MbsToWcsConverter(936, bytes, 5, units, 2), 2);
    EXPECT_EQ(std::u16string(units), u"é你");
    EXPECT_EQ(ANativeRuntime::MbsToWcsConverter(1252, "\xe9", 1, units, 8), 1);
    EXPECT_EQ(units[0], u'é');
}

}   // namespace
}   // namespace script
