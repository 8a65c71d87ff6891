/*
 * Checks the binding between C++ and Lua by describing small classes and functions and running
 * chunks against them. SetUpTestSuite registers everything and defines Lua helpers before a chunk
 * runs, and the tests then share that one Lua state. Most tests are tables of a chunk and its
 * expected result or error as text. Others push objects through the Lua API and count boxes, to
 * check how long a userdata and its entry live.
 */
#include "engine/core/log.h"
#include "engine/core/scene/scene.h"
#include "engine/render/renderer.h"
#include "script/lua_callback.h"
#include "script/lua_int64.h"
#include "script_chunks.h"

namespace script {
namespace {

// Has no Describe, so it crosses the border by value, as a Lua table.
struct Hit
{
    Vector3 point;
    std::string name;
};

}   // namespace
}   // namespace script

// A specialisation must be declared in a namespace that encloses engine, so the script namespace
// is closed for it. It must also come before the function that takes a list of Hit.
template <>
struct engine::Marshal<script::Hit> : engine::MarshalFields<script::Hit>
{
    // The texts are the keys of the Lua table. A key may be missing: the chunk that calls Hits
    // passes an empty table as its first hit.
    static constexpr auto fields =
        std::tuple(NamedField{"point", &script::Hit::point}, NamedField{"name", &script::Hit::name});
};

namespace script {
namespace {

/// Begins with another described object, at the same address.
struct Inner
{
    static void Describe(ClassRecord<Inner>& c) { c.Field("x", &Inner::x); }
    double x = 0;
};

// Gathers the kinds of members that a class can show to scripts: constructors, overloads, statics,
// fields, properties and callbacks.
struct Counter
{
    static void Describe(ClassRecord<Counter>& c)
    {
        c.Constructor<>().Constructor<int>("Counter2");
        // Scripts get a separate name for each overload, and the explicit parameter types choose
        // which Add is meant.
        c.Method("Add", Overload<double, double, double>(&Counter::Add))
            .Method("Add_2", Overload<double>(&Counter::Add));
        // Adds to the other counter but returns `self`, so a chunk can check that a returned
        // reference becomes the userdata that scripts already hold.
        c.Method("AddTo", [](Counter& self, Counter& other) -> Counter& { return other.Add(self.total), self; });
        c.Method("Notify", &Counter::Notify).Method("NotifyEngine", &Counter::NotifyEngine);
        // Differs from the usual form in how a bad self is reported: nil gives a bare traceback
        // here, where Add gives "nullobj call".
        c.Method(
            "Looked", [](Counter& self) { return self.total; }, Self::Lookup);
        c.Method(
            "LookedLive", [](Counter& self) { return self.total; }, Self::LookupLive);
        // Arguments count from the object itself, so 2 is the first one that a script writes after
        // the colon.
        c.Method("SetMsgTable", [](Counter&, Value) {}).Check(2, ValueKind::Record, "SetMsgTable #2 must be a table");
        // The property returns a reference into the counter, so the userdata of the part has to
        // keep the whole alive.
        c.Field("total", &Counter::total).Property("inner", [](Counter& self) -> Inner& { return self.inner; });
        // The shared pointer lets the userdata own the counter, unlike Instance below, which
        // refers to a static object.
        c.Static("Zero", [] { return std::make_shared<Counter>(); });
        c.StaticProperty("Instance", []() -> Counter& { return instance; });
        c.StaticField("limit", &limit);
        c.Property("friends", &Counter::Friends);
    }

    Counter() = default;
    explicit Counter(int start) : total(start) {}
    double Add(double a, double b, double c) { return total += a + b + c; }
    double Add(double a) { return total += a; }
    void Notify(LUACALLBACKFUNC f) { f.Call(total, Vector3{1, 2, 3}); }
    double NotifyEngine(std::function<void(std::string, double)> f)
    {
        // A script value that is no function arrives as an empty std::function, and -1 makes that
        // visible. The cast to void gives both branches the same type.
        f ? f("called", total) : void(total = -1);
        // Read after the callback, which may have made scripts forget this very object.
        return total;
    }
    std::vector<std::string> Friends() const { return {"a", "b"}; }

    static Counter instance;
    inline static int limit = 3;

    // As the first data member it has the same address as its Counter. The binder therefore can't
    // tell objects apart by address alone; the type must count too.
    Inner inner;
    double total = 0;
};
// Defined outside the class, since Counter is still incomplete within its own body.
Counter Counter::instance;

struct Models : Component
{
    static void Describe(ClassRecord<Models>& c)
    {
        c.Field("modelList", &Models::modelList);
        // The lambda does nothing because the tests want only the messages of the argument checks.
        c.Method(
            "Typed", [](Models&, Models&, LUACALLBACKFUNC) {}, Self::Typed);
        c.Method("Receive", [](Models& self, double value) {
             self.received = value;
         }).Field("received", &Models::received);
    }
    // Handles notice when their object is destroyed, so such an entry reads as nil in Lua and
    // keeps its place.
    std::vector<Handle<GameObject>> modelList;
    double received = 0;
};

/// Scripts know it only by what it derives from.
struct MoreModels : Models
{
    static void Describe(ClassRecord<MoreModels>& c) { c.Parent<Models>(); }
};

// A renderer that is no MeshRenderer, which lets a chunk tell GetRenderersInChildren from
// GetMainRenderersInChildren.
struct OtherRenderer : Renderer
{
    static void Describe(ClassRecord<OtherRenderer>& c) { c.Parent<Renderer>(); }
    Shape GetShape() const override { return {}; }
};

// A plain function in Lua's own calling form, as Raw takes it as a template argument. It expects
// the table at index 1.
int CountKeys(lua_State* L)
{
    int count = 0;
    // lua_next needs the previous key on top of the stack, so only the value is popped in each
    // round. At the end it pops the last key and pushes nothing.
    for (lua_pushnil(L); lua_next(L, 1); lua_pop(L, 1))
        ++count;
    lua_pushinteger(L, count);
    return 1;
}

void DescribeFunctions(FunctionTable& t)
{
    // The words are checked before the lambda's arguments are converted. Brackets mark an argument
    // that may be left out, but an explicit nil is still refused, and '1' passes as a float.
    t.Function("Move", [](GameObject& o, Vector3 to) { o.SetPosition(to); }, {"gameobject", "vector3", "[float]"});
    // The placeholders take the argument's number and the demanded kind: Load(1, 2) fails with
    // "#2" and "function".
    t.Function(
        "Load", [](std::string_view) {}, {"string", "function"}, "Load: #{} param must be {word}");
    t.Function(
        "Sync", [] {}, {"bool", "int"}, "LuaSync: {nth} param must be {word}");
    // Here each argument brings its own full message, and "-" leaves the second one unchecked.
    t.Function("Post", [] {}, {{"string", "Post:#1 #2 must be a string"}, "-", {"number", "Post: [0-255]"}});
    // Takes a game object and finds the component on it. A derived component such as MoreModels
    // will do; having none is an error.
    t.Function("Models", [](On<Models> models) { return int(models->modelList.size()); });
    // A tuple becomes several Lua results. The list must not be empty, because back() is taken
    // from it.
    t.Function("Hits", [](std::vector<Hit> hits) { return std::tuple(hits.back(), hits.size()); });
    // An empty result returns no value at all, which differs from returning nil: count gives 0 for
    // it.
    t.Function("Maybe", [](bool there) { return there ? OrNothing<int>(1) : std::nullopt; });
    // A value that is no bool arrives as none, so Flip(1) is true, whereas Flip(true) would be
    // false.
    t.Function("Flip", [](std::optional<bool> flag) { return flag ? !*flag : true; });
    // Such numbers travel as texts of 8 bytes, lowest byte first: 255 is "\255" and seven zeros,
    // and adding 1 carries into the second byte.
    t.Function("Next", [](LuaUInt64 box) { return LuaUInt64{box.value + 1}; });
    t.Function("Parse", &LuaInt64::FromString);
    t.Function("CountKeys", Raw<CountKeys>);
    // The binder must turn a C++ exception into a Lua error that keeps its text.
    t.Function("Fail", [] { throw std::runtime_error("it failed"); });
}

class BinderTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        StartScripts([](ScriptRegistry& r) {
            r.Class<Inner>()
                .Class<Counter>()
                .Class<Models>()
                .Class<MoreModels>()
                .Class<OtherRenderer>();
            DescribeFunctions(r.Table("GameUtil"));
        });
        // `forget` leaves a userdata without its entry, while `gone` returns one whose object died
        // with its parent; the two fail with different messages. `count` tells no result from nil.
        // Clearing MoreModels hides that class from scripts, so its objects must appear as Models.
        RunChunk(R"(
            function _Vector3Ctor_(x, y, z) return {x = x, y = y, z = z} end
            function forget(o) GameUtil.UnbindUserData(o) return o end
            function gone()
                local parent, child = GameObject.New("parent"), GameObject.New("child")
                child.parent = parent
                parent:DestroyImmediate()
                return child
            end
            function count(...) return select("#", ...) end
            MoreModels = nil)");
    }
};

TEST_F(BinderTest, WhatScriptsSeeOfAClass)
{
    // Chunks share globals and static members, so the new limit and the added Twice outlast their
    // rows. The two collections in the last row would free the counter if its part didn't hold it.
    CheckChunks({
        {"return Counter.Counter():Add(1, 2, 3)", "6"},
        {"return mtCounter.Counter2(5):Add_2(2)", "7"},
        {"local c = Counter.Zero() c.total = 7 return c.total", "7"},
        {"return Counter.Zero().friends[2]", "b"},
        {"Counter.limit = 4 return Counter.limit", "4"},
        {"return Counter.Instance == Counter.Instance", "true"},
        {"return mtpCounter.__index == mtCounter and Counter.name", "Counter"},
        {"local c = Counter.Zero() Counter.__gc(c) Counter.__gc(c) c:Add(1, 2, 3)", "error: GetObj: obj not exist +"},
        {"function mtCounter.Twice(c) return 2 * c.total end return Counter.Counter2(4):Twice()", "8"},
        {"Counter.Zero().nothing = 1", "error: no property to set: nothing +"},
        {"return Counter.Zero().nothing", "nil"},
        {"return count(Counter.Zero():unbind())", "0"},
        {"local r Counter.Zero():Notify(function(t, v) r = v.z end) return r", "3"},
        {"local r Counter.Counter2(2):NotifyEngine(function(t, n) r = t .. n end) return r", "called2"},
        {"return Counter.Zero():NotifyEngine(1)", "-1"},
        // An object that is returned is the same to scripts; a part of it keeps the whole.
        {"local c = Counter.Zero() return c:AddTo(Counter.Zero()) == c", "true"},
        {"local c = Counter.Zero() local i = c.inner i.x = 3 return i == c.inner and i ~= c and c.inner.x", "3"},
        {"local i = Counter.Zero().inner collectgarbage() collectgarbage() i.x = 3 return i.x", "3"},
    });
}

TEST_F(BinderTest, WhoMayBeCalled)
{
    // Methods are often taken from the class table and called with a dot, because a colon call on
    // nil or a number would fail in Lua before it reached the binder.
    CheckChunks({
        // the usual form
        {"mtCounter.Add(nil, 1)", "error: nullobj call +"},
        {"mtCounter.Add(3, 1)", "error: nullobj call +"},
        {"mtCounter.Add(GameObject.New('x'), 1)", "error: nullobj call +"},
        {"gone():SetActive(true)", "error: nullobj call +"},
        {"mtCounter.Add({})", "error: GetObj: wrong value type: table +"},
        {"mtCounter.Add()", "error: GetObj: wrong value type: no value +"},
        {"forget(Counter.Zero()):Add(1)", "error: GetObj: obj not exist +"},
        {"mtCounter.Add(newproxy())", "error: GetObj: obj not exist +"},
        // looked up
        {"mtCounter.Looked(nil)", "error: Lua traceback: +"},
        {"forget(Counter.Zero()):LookedLive()", "error: Lua traceback: +"},
        {"mtCounter.Looked(GameObject.New('x'))", "error: a Counter was expected as argument 1, a GameObject came +"},
        {"return gone().position", "error: nullobj call +"},
        {"local o = GameObject.New('x') o:Destroy() return o.position", "error: Lua traceback: +"},
        // typed
        {"mtModels.Typed(1)", "error: bad param #1 to Typed (Models expected, got invalid userdata) +"},
        {"local m = GameObject.New('x'):AddComponent('Models') m:Typed(m.transform)",
         "error: bad param #2 to Typed (Models expected, got invalid userdata) +"},
        {"local m = GameObject.New('x'):AddComponent('Models') m:Typed(m, 1)",
         "error: bad param #3 to Typed (function expected, got number) +"},
        {"local m = GameObject.New('x'):AddComponent('Models') m:Typed(m, print)", "nil"},
        // whether there is anybody
        {"return GameObject.New('x').isnil", "false"},
        {"return gone().isnil", "true"},
        {"return forget(GameObject.New('x')).isnil", "true"},
        {"return EngineObject.IsEq(nil, nil)", "true"},
        {"local o = GameObject.New('x') return o:IsEq(o)", "true"},
        {"return GameObject.New('x'):IsEq(nil)", "false"},
        {"return EngineObject.IsEq(1, nil)", "error: Lua traceback: +"},
    });
}

TEST_F(BinderTest, WhatFunctionsDemand)
{
    // Counting matters as well as kind: Move with a third argument of nil is refused, though it
    // may be called with two. Where no words were given, as for Models, the conversion itself
    // raises the error.
    CheckChunks({
        {"GameUtil.Move(1)", "error: Move: param 1 must be gameobject"},
        {"GameUtil.Move(GameObject.New('x'), 1)", "error: Move: param 2 must be vector3"},
        {"GameUtil.Move(GameObject.New('x'), {}, nil)", "error: Move: param 3 must be float"},
        {"GameUtil.Move(GameObject.New('x'), {}, '1')", "nil"},
        {"GameUtil.Move(forget(GameObject.New('x')), {})", "error: Lua traceback: +"},
        {"GameUtil.Load(1, 2)", "error: Load: #2 param must be function"},
        {"GameUtil.Sync(true, {})", "error: LuaSync: second param must be int"},
        {"GameUtil.Post({})", "error: Post:#1 #2 must be a string"},
        {"GameUtil.Post('', nil, '')", "error: Post: [0-255]"},
        {"Counter.Zero():SetMsgTable(1)", "error: SetMsgTable #2 must be a table +"},
        {"GameUtil.Fail()", "error: it failed +"},
        {"GameUtil.Models(GameObject.New('x'))", "error: Lua traceback: +"},
        {"local o = GameObject.New('x') o:AddComponent('MoreModels') return GameUtil.Models(o)", "0"},
    });
}

TEST_F(BinderTest, ValuesGoBothWays)
{
    // Results are joined to save rows: "b22" is the name b, y = 2 and 2 hits. A rotation of 180
    // degrees about x has x = sin 90 = 1, which shows that a quaternion's fields are accepted as a
    // vector. Parse gives zero for "12a" instead of an error.
    CheckChunks({
        {"local hit, n = GameUtil.Hits({{}, {name = 'b', point = {y = 2}}}) return hit.name .. hit.point.y .. n",
         "b22"},
        {"return count(GameUtil.Maybe(false)) + 10 * count(GameUtil.Maybe(true))", "10"},
        {"return GameUtil.Flip(1)", "true"},
        {"return GameUtil.CountKeys({a = 1, b = 2})", "2"},
        {"GameObject.New('x'):AddComponent('Models').modelList = {Counter.Zero()}",
         "error: a GameObject was expected inside a table, a Counter came +"},
        {"return GameUtil.Next('\\255\\0\\0\\0\\0\\0\\0\\0') == '\\0\\1\\0\\0\\0\\0\\0\\0'", "true"},
        {"return GameUtil.Parse('-1') == ('\\255'):rep(8)", "true"},
        {"return GameUtil.Parse('12a') == ('\\0'):rep(8)", "true"},
        {"GameUtil.Next('1234567')",
         "error: a 64-bit integer, a text of 8 bytes, was expected as argument 1, 7 bytes came +"},
        {"local o = GameObject.New('x') o.position = o.postion",
         "error: a vector was expected as argument 2, nil came +"},
        {"GameObject.New('x').position = GameObject.New('y')",
         "error: a vector was expected as argument 2, userdata came +"},
        {"local o = GameObject.New('x') o.position = Quaternion.Euler(180, 0, 0) return math.floor(o.position.x + 0.5)",
         "1"},
        {"local c = Color.Color(0.5, 0.25, 1) return c.r .. c.g .. c.b .. c.a", "0.50.2511"},
        {"local c = Color.Color(0.5) return c.r + c.g + c.b + c.a", "2"},
        {"local a = Color.Color() local b = Color.Color(a) b.r = 1 return a.r + a.a", "0"},
        {"return Color.Color(newproxy())", "error: Lua traceback: +"},
        {"local v = Quaternion.Euler(0, 90, 0) * {x = 0, y = 0, z = 1} return math.floor(v.x + 0.5)", "1"},
        {"local q = Quaternion.Euler(0, 40, 0) return math.floor((q * q).eulerAngles.y + 0.5)", "80"},
        {"return Quaternion.Euler(0, 90, 0) * 2", "error: Quaternion_mul #2 must be Quaternion or table +"},
        {"local q = Quaternion.Quaternion() q:SetLookRotationEx({x = 1}, {y = 1}) return math.floor(q.eulerAngles.y + "
         ".5)",
         "90"},
        {"return Bounds.Bounds({x = 1}, {}) == Bounds.Bounds({x = 1}, {})", "true"},
        {"return LogKind.Exception + TouchPhase.Ended", "7"},
    });
}

TEST_F(BinderTest, SceneObjectsWithTheirTransformAndComponents)
{
    // Each path is hung under the object that its front part names, or under root. This gives root
    // the children a, late and deep, with b under a and a second deep under b, so a search for
    // "deep" shows its order.
    RunChunk(R"(
        root = GameObject.New("root")
        for name in ("a a/b a/b/deep late deep"):gmatch("%S+") do
            local o = GameObject.New(name:match("[^/]+$"))
            o.parent = root:FindDirect(name:match("(.+)/") or "") or root
        end)");
    // The rows build on each other and must keep their order: the component added to b is found,
    // sent 7 and cloned by later ones. The layer row gives 10 because SetLayer(6, false) leaves
    // the children at 5.
    CheckChunks({
        {"root.position = {x = 1, y = 2, z = 3} return root.transform.localPosition.z", "3"},
        {"return root.childCount .. root:GetChild(1).name .. root:GetChild(0).parent.name", "3lateroot"},
        {"GameObject.New('x').parent = gone()", "error: set_parent:parent is null +"},
        {"local o = root:FindDirect('late') o.parent = nil local p = o.parent o.parent = root return p", "nil"},
        {"return root:FindChild('deep').parent.name", "b"},   // depth first
        {"return root:FindChildDirect('deep', false).parent.name", "root"},
        {"return root:FindChild('a/deep').parent.name", "b"},
        {"return root:FindChild('a/../a/b').name", "b"},
        {"return root:FindChildByPrefix('la', true).name", "late"},
        {"return count(root:FindChild('b/deep')) + count(root:FindChild('/a')) + count(root:FindChild('a//b'))", "0"},
        {"return count(root:FindDirect('deep/a'))", "1"},
        {"root:SetLayer(5) local n = root:FindChild('deep').layer root:SetLayer(6, false) return n + "
         "root:GetChild(0).layer",
         "10"},
        // A component is seen as the nearest class that scripts know.
        {"return getmetatable(root:FindChild('b'):AddComponent('MoreModels')).name", "Models"},
        {"return root:GetComponentInChildren('Models').name", "b"},
        {"return #root:GetComponentsInChildren('Models') + #root:GetComponents('Component')", "2"},
        {"return root:FindChild('deep'):GetComponentInParent('Models').gameObject.name", "b"},
        {"return root:GetComponent('Counter')", "nil"},
        {"local m = root:GetComponentInChildren('Models') m:SendMessage('Receive', 7) return m.received", "7"},
        {"local m = root:GetComponentInChildren('Models') local c = m:InstantiateEx({x = 5}, nil) "
         "return c.received + c.transform.position.x",
         "12"},
        {"root:AddComponent('OtherRenderer') root:GetChild(0):AddComponent('MeshRenderer') root:RenderHide(true) "
         "return #root:GetRenderersInChildren() .. #root:GetMainRenderersInChildren() .. "
         "tostring(root:GetComponent('Renderer').enabled)",
         "21false"},
    });
}

// The chunk at the end relies on Lua 5.1 running finalisers in reverse order of creation. The
// proxy is created after the object's userdata, so its finaliser runs first and pushes the object
// again in between.
TEST_F(BinderTest, AnObjectIsOneUserdataForAsLongAsScriptsHoldIt)
{
    GameObject& object = GameObject::Create("object");
    lua_State* L = wLua::L->L();
    lua_gc(L, LUA_GCCOLLECT, 0);
    // The second collection takes what the finalisers of the first have released, so leftovers of
    // earlier tests can't disturb the count.
    lua_gc(L, LUA_GCCOLLECT, 0);
    int before = LuaStatic::GetObjectCount();
    Push(L, &object);
    Push(L, &object);
    EXPECT_TRUE(lua_rawequal(L, -1, -2));
    // Two pushes make one entry, as both give the same userdata.
    EXPECT_EQ(LuaStatic::GetObjectCount(), before + 1);
    lua_pop(L, 2);
    lua_gc(L, LUA_GCCOLLECT, 0);
    EXPECT_EQ(LuaStatic::GetObjectCount(), before);

    // Pushed again after the weak entry is gone and before the finaliser has run: that leaves the new userdata alone.
    EXPECT_EQ(RunChunk(R"(
        local object, first = GameObject.Find("object"), newproxy(true)
        getmetatable(first).__gc = function() again = GameObject.Find("object") end
        object, first = nil, nil
        collectgarbage()
        return again ~= nil and rawequal(again, GameObject.Find("object")))"),
              "true");
}

TEST_F(BinderTest, EveryUserdataIsForgottenInTheEndWhateverItsClassTable)
{
    // Named: a global that is no table, none, one that a script made. None of them may leave an entry behind.
    std::string logged;
    // Appends all messages, so the comparison below also proves that the missing name "none" and
    // the table made by the script were accepted silently.
    auto token = Log::Received().Add([&](const std::string& text, const std::string&, LogKind) { logged += text; });
    EXPECT_EQ(RunChunk(R"(
        noTable, ownTable = 5, {__index = function() return "own" end}
        local q = Quaternion.Euler(0, 0, 0)
        collectgarbage() collectgarbage()
        return getmetatable(Quaternion.LookRotationEx({z = 1}, {y = 1}, "noTable")).__index == nil
           and getmetatable(Quaternion.LookRotationEx({z = 1}, {y = 1}, "none")).__index == nil
           and Quaternion.LookRotationEx({z = 1}, {y = 1}, "ownTable").anything == "own")"),
              "true");
    // The listener refers to the local string and must be gone before that is.
    Log::Received().Remove(token);
    EXPECT_EQ(logged, "noTableis not lua table");

    lua_State* L = wLua::L->L();
    lua_gc(L, LUA_GCCOLLECT, 0);
    lua_gc(L, LUA_GCCOLLECT, 0);
    // Looks for leftover quaternions in particular, since other objects may still be held. The
    // list can contain empty places, hence the null check.
    for (LuaStatic::Box* box : LuaStatic::All())
        EXPECT_FALSE(box && box->object.As<Quaternion>());
}

TEST_F(BinderTest, AnObjectMayBeForgottenWhileItIsCalled)
{
    // The callback removes the entry while the method is still running on the object. The result 3
    // is read afterwards, so the call itself has to keep the counter alive.
    EXPECT_EQ(RunChunk("local c = Counter.Counter2(3) return c:NotifyEngine(function() forget(c) end)"), "3");
}

TEST_F(BinderTest, ListsKeepTheirHoles)
{
    GameObject& a = GameObject::Create("a");
    GameObject& b = GameObject::Create("b");
    Models& models = a.Add<Models>();
    models.modelList = {&a, &b, &a};
    // Destroys b at once, while the list still has its handle in the middle.
    DestroyNow(&b);
    Push(wLua::L->L(), &models);
    lua_setglobal(wLua::L->L(), "models");
    // Were the hole closed up, l[2] would be the second a and l[3] nil. "nila" shows that the
    // positions stay.
    EXPECT_EQ(RunChunk("local l = models.modelList return tostring(l[2]) .. l[3].name"), "nila");
    EXPECT_EQ(RunChunk("models.modelList = {} return #models.modelList"), "0");
}

// Gives distinct C++ types one script name, which a single type couldn't do.
template <int>
struct Twin
{
    static void Describe(ClassRecord<Twin>& c) { c.Name("Twin"); }
};

TEST_F(BinderTest, ANameGivenTwiceIsAnErrorAtTheStart)
{
    // A table and a registry of its own keep these attempts away from the ones that scripts use.
    FunctionTable table("Table");
    table.Function("Once", [] {});
    EXPECT_THROW(table.Function("Once", [] {}), std::logic_error);
    // A misspelt kind is refused on registration, before a script could call the function.
    EXPECT_THROW(table.Function("Other", [] {}, {"strnig"}), std::logic_error);

    Registry registry;
    EXPECT_THROW(registry.Class<Counter>(), std::logic_error);
    EXPECT_THROW(registry.Extend<Counter>([](auto& c) { c.Static("Zero", [] {}); }), std::logic_error);
    // Extending needs a class that the registry already has, and Twin<1> is added only on the next
    // line.
    EXPECT_THROW(registry.Extend<Twin<1>>([](auto&) {}), std::logic_error);
    registry.Class<Twin<1>>();
    // Another type, but the name Twin is taken by now.
    EXPECT_THROW(registry.Class<Twin<2>>(), std::logic_error);
    // Scripts hold the members of the one registry by now.
    EXPECT_THROW(Registry::Instance().Extend<Counter>([](auto&) {}), std::logic_error);
}

}   // namespace
}   // namespace script
