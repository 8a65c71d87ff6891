#include "client/lua/lua_callback.h"
#include "client/lua/lua_static.h"
#include "client/lua/script_registry.h"
#include "engine/core/core.h"
#include "engine/core/scene.h"

#include <gtest/gtest.h>

namespace client {
namespace {

struct Counter
{
    static void Describe(ClassRecord<Counter>& c)
    {
        c.Constructor<>().Constructor<int>("Counter2");
        c.Method("Add", &Counter::Add).Method("Notify", &Counter::Notify);
        c.Field("total", &Counter::total);
        c.Static("Zero", [] { return std::make_shared<Counter>(); });
        c.Property("friends", &Counter::Friends);
    }

    Counter() = default;
    explicit Counter(int start) : total(start) {}
    double Add(double a, double b, double c) { return total += a + b + c; }
    void Notify(LUACALLBACKFUNC f) { f.Call(total, Vector3{1, 2, 3}); }
    std::vector<std::string> Friends() const { return {"a", "b"}; }

    double total = 0;
};

struct Models : Component
{
    static void Describe(ClassRecord<Models>& c) { c.Field("modelList", &Models::modelList); }
    std::vector<Handle<GameObject>> modelList;
};

/// A state with the classes above and a vector type, in which a chunk either runs or tells its error.
class BinderTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        if (wLua::L)
            return;
        DescribeCore(Registry::Instance());
        ScriptRegistry& r = ScriptRegistry::Instance();
        r.Class<Counter>().Class<Models>();
        r.Table("GameUtil")
            .Function("Move", [](GameObject& o, Vector3 to) { o.SetPosition(to); }, {"gameobject", "vector3", "[float]"},
                      "AddMove: param {} must be {word}");
        r.Table("GameUtil").Function("NewObject", [](std::string name) { return &GameObject::Create(name); });
        r.Table("GameUtil").Function("Find", [](std::string_view name) { return Scene::Find(name); });
        r.Table("GameUtil").Function("Destroy", [](GameObject* o) { DestroyNow(o); });
        wLua::L = new LuaState;
        wLua::L->RegisterCSFuncs();
        LuaStatic::MakeObjectReferenceTable(wLua::L->L());
        r.RegisterTable(wLua::L->L(), "GameUtil");
        Run("function _Vector3Ctor_(x, y, z) return {x = x, y = y, z = z} end");
    }

    static std::string Run(const std::string& chunk)
    {
        lua_State* L = wLua::L->L();
        if (luaL_loadstring(L, chunk.c_str()) || lua_pcall(L, 0, 1, 0)) {
            std::string text = lua_tostring(L, -1);
            lua_pop(L, 1);
            return "error: " + text.substr(0, text.find('\n'));
        }
        const char* text = lua_tostring(L, -1);
        std::string result = text ? text : "";
        lua_pop(L, 1);
        return result;
    }
};

TEST_F(BinderTest, WhatScriptsSeeOfAClass)
{
    const std::pair<const char*, const char*> cases[] = {
        {"return Counter.Counter():Add(1, 2, 3)", "6"},
        {"return mtCounter.Counter2(5).total", "5"},
        {"local c = Counter.Zero() c.total = 7 return c.total", "7"},
        {"return Counter.Zero().friends[2]", "b"},
        {"Counter.Zero().nothing = 1", "error: no property to set: nothing"},
        {"return tostring(Counter.Zero().nothing)", "nil"},
        {"local r Counter.Zero():Notify(function(t, v) r = v.z end) return r", "3"},
        {"return mtCounter.Add(nil, 1)", "error: nullobj call"},
        {"return mtCounter.Add(GameUtil.NewObject('x'), 1)", "error: nullobj call"},
        {"GameUtil.Move(1)", "error: AddMove: param 1 must be gameobject"},
        {"GameUtil.Move(GameUtil.NewObject('x'), 1)", "error: AddMove: param 2 must be vector3"},
        {"GameUtil.Move(GameUtil.NewObject('x'), {}, nil)", "error: AddMove: param 3 must be float"},
        {"local o = GameUtil.NewObject('x') GameUtil.Move(o, {x = 1}) return o.name", "x"},
        {"local o = GameUtil.NewObject('x') GameUtil.Destroy(o) return o.name", "error: nullobj call"},
    };
    for (auto [chunk, result] : cases)
        EXPECT_EQ(Run(chunk), result) << chunk;
}

TEST_F(BinderTest, AnObjectIsOneUserdataForAsLongAsScriptsHoldIt)
{
    GameObject& object = GameObject::Create("object");
    lua_State* L = wLua::L->L();
    int before = LuaStatic::GetObjectCount();
    Push(L, &object);
    Push(L, &object);
    EXPECT_TRUE(lua_rawequal(L, -1, -2));
    EXPECT_EQ(LuaStatic::GetObjectCount(), before + 1);
    lua_pop(L, 2);
    lua_gc(L, LUA_GCCOLLECT, 0);
    EXPECT_LE(LuaStatic::GetObjectCount(), before);

    // Pushed again after the weak entry is gone and before the finaliser has run: that leaves the new userdata alone.
    EXPECT_EQ(Run(R"(
        local object, first = GameUtil.Find("object"), newproxy(true)
        getmetatable(first).__gc = function() again = GameUtil.Find("object") end
        object, first = nil, nil
        collectgarbage()
        return tostring(again ~= nil and rawequal(again, GameUtil.Find("object"))))"),
              "true");
}

TEST_F(BinderTest, ListsKeepTheirHoles)
{
    GameObject& a = GameObject::Create("a");
    GameObject& b = GameObject::Create("b");
    Models& models = a.Add<Models>();
    models.modelList = {&a, &b, &a};
    DestroyNow(&b);
    Push(wLua::L->L(), &models);
    lua_setglobal(wLua::L->L(), "models");
    EXPECT_EQ(Run("local l = models.modelList return tostring(l[2]) .. l[3].name"), "nila");
    EXPECT_EQ(Run("models.modelList = {} return #models.modelList"), "0");
}

}   // namespace
}   // namespace client
