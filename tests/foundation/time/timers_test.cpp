/*
 * Drives ECTimerList from Lua the way scripts do and checks what fires, in which order and what is
 * released. The script functions and the tests share one static list and one static text, to which
 * callbacks add words. A frame first moves time on, then hands it to StartUpObject and ticks the
 * list. After each test the list is destroyed, and the count of timers and the Lua stack must both
 * be back at zero. ECCounter is checked at the end without Lua.
 */
#include "foundation/scene_fixture.h"
#include "foundation/start_up_object.h"
#include "foundation/time/ec_counter.h"
#include "foundation/time/ec_timer_list.h"
#include "fuzz.h"

namespace foundation {
namespace {

/// A script state whose functions add(ttl, once, f, parameter), remove(id), reset(id), clear() and finish() work on one
/// list, and in which hear(word) writes down what the timers do.
class TimersTest : public SceneFixture
{
protected:
    // The functions reach the list through static members, so registering them once serves the new
    // list of every test. The one named "reference" takes the number out of its holder and leaves
    // LUA_NOREF, so that the reference is not released when the holder dies.
    static void SetUpTestSuite()
    {
        SceneFixture::SetUpTestSuite();
        script::ScriptRegistry::Instance()
            .Table("_G")
            .Function("add",
                      [](float ttl, bool once, script::LuaReference f, script::LuaReference p) {
                          return list->AddTimer(ttl, once, std::move(f), std::move(p));
                      })
            .Function("remove", [](int id) { list->RemoveTimer(id); })
            .Function("reset", [](int id) { list->ResetTimer(id); })
            .Function("clear", [] { list->Clear(); })
            .Function("finish", [] { list.reset(); })
            .Function("reference", [](script::LuaReference r) { return std::exchange(r.ref, LUA_NOREF); })
            .Function("hear", [](std::string word) { heard += word; });
        script::wLua::L = new script::LuaState;
        script::ScriptRegistry::Instance().RegisterTable(script::wLua::L->L(), "_G");
    }
    void SetUp() override
    {
        list = std::make_unique<ECTimerList>();
        heard.clear();
    }
    void TearDown() override
    {
        list.reset();
        EXPECT_EQ(ECTimerList::total_count, 0);
        EXPECT_EQ(lua_gettop(script::wLua::L->L()), 0);
        SceneFixture::TearDown();
    }

    // A failed ASSERT leaves this function but not the test that called it.
    static void Run(const std::string& chunk) { ASSERT_TRUE(script::wLua::L->DoString(chunk)) << chunk; }

    /// What is heard in a frame of that many seconds.
    static std::string Frame(double seconds)
    {
        // Time has to reach CurTime between the frame and the tick, or timers would be judged by
        // the frame before. A callback may have destroyed the list, hence the check for null.
        heard.clear();
        engine::Frame::Run(seconds);
        foundation::StartUpObject::CurTime = Time::Now();
        if (list)
            list->Tick();
        return heard;
    }

    inline static std::unique_ptr<ECTimerList> list;
    inline static std::string heard;
};

TEST_F(TimersTest, TimersFireWhenTheyAreDue)
{
    // Ids follow one another in the order of adding. A nil callback is an error and adds nothing,
    // so the count below is 3.
    Run(R"(
        once = add(0.25, true, function(p) hear("once" .. p.x .. " ") end, {x = 7})
        often = add(0.25, false, function(p) hear("often" .. tostring(p) .. " ") end)
        always = add(0, false, function() hear("always ") end)
        assert(often == once + 1 and always == once + 2)
        assert(not pcall(add, 1, true, nil, {}))
    )");
    EXPECT_EQ(ECTimerList::total_count, 3);
    // At 0.125 the two timers of 0.25 are not yet due; at 0.25 they are, and fire in the order of
    // their ids. A ttl of 0 fires in every tick.
    EXPECT_EQ(Frame(0.125), "always ");
    EXPECT_EQ(Frame(0.125), "once7 oftennil always ");
    EXPECT_EQ(Frame(0.125), "always ");
    // The reset at 0.375 moves the repeating timer's end to 0.625, so the next frame is silent.
    // Removing a timer twice, removing one that has fired for good and resetting an unknown id do
    // nothing.
    Run("reset(often) remove(always) remove(always) remove(once) reset(0)");
    EXPECT_EQ(Frame(0.125), "");
    EXPECT_EQ(Frame(0.125), "oftennil ");
    EXPECT_EQ(Frame(0.3), "oftennil ") << "once a tick, counted from this tick, however late it is";
    EXPECT_EQ(Frame(0.125), "");
    EXPECT_EQ(Frame(0.125), "oftennil ");

    // Ids are shared by the lists: a timer added to another list takes the number before the next
    // one here. Its callback is a mere boolean, which does no harm as the list is never ticked.
    ECTimerList other;
    lua_State* L = script::wLua::L->L();
    lua_pushboolean(L, true);
    int id = other.AddTimer(1, true, script::LuaReference::Take(L));
    Run("assert(add(1, true, print) == " + std::to_string(id + 1) + ")");
}

// Timers a, b and c run in every tick; in its first, b does something to the list.
TEST_F(TimersTest, ACallbackMayDoAnythingToItsList)
{
    struct Case
    {
        const char* what;
        const char* firstTick;
        const char* secondTick;
        bool once = false;   // b
    };
    // A timer removed later in the order does not fire in the same tick, so remove(c) gives "ab".
    // One added during a tick waits for the next, even with a ttl of 0. Resetting a timer that
    // fires once does not save it, and an error stops neither c nor the removal of b. After
    // clear() or finish() the tick ends, but a timer added after clear() stays.
    const Case cases[] = {
        {"remove(a)", "abc", "bc"},
        {"remove(b)", "abc", "ac"},
        {"remove(b)", "abc", "ac", true},
        {"remove(c)", "ab", "ab"},
        {"reset(b)", "abc", "ac", true},
        {"add(0, true, Callback('d'))", "abc", "abcd"},
        {"remove(add(0, true, Callback('d')))", "abc", "abc"},
        {"error('no')", "abc", "ac", true},
        {"add(0, true, Callback('d')) clear()", "ab", ""},
        {"clear() add(0, true, Callback('d'))", "ab", "d"},
        {"clear()", "ab", "", true},
        {"finish()", "ab", ""},
        {"finish()", "ab", "", true},
    };
    // The action is dropped before it is called, so b acts in its first tick alone. The table
    // alive has weak keys: a callback disappears from it once nothing else holds it.
    Run(R"(
        function Callback(name, first)
            local function f()
                hear(name)
                local action = first
                first = nil
                if action then action() end
            end
            alive[f] = true
            return f
        end)");
    for (const Case& c : cases) {
        SCOPED_TRACE(std::string(c.what) + (c.once ? " once" : ""));
        list = std::make_unique<ECTimerList>();
        Run("alive = setmetatable({}, {__mode = 'k'}) a = add(0, false, Callback('a'), {})");
        Run("b = add(0, " + std::string(c.once ? "true" : "false") + ", Callback('b', function() " + c.what +
            " end), {}) c = add(0, false, Callback('c'), {})");
        EXPECT_EQ(Frame(0.1), c.firstTick);
        EXPECT_EQ(Frame(0.1), c.secondTick);
        // With the list gone, collecting garbage must empty the table alive. A callback still in
        // it would mean that the list had kept a reference.
        list.reset();
        EXPECT_EQ(ECTimerList::total_count, 0);
        Run("collectgarbage() assert(next(alive) == nil, 'a callback was not released')");
        // A reference released twice is handed out twice.
        Run("local t = {} for i = 1, 20 do local r = reference(t) assert(not t[r]) t[r] = true end");
    }
}

// A long list with many gaps against a plain one.
TEST_F(TimersTest, ALongListFiresTheSameTimersAsASimpleOne)
{
    // The simple model keeps its timers in a map ordered by id. As ids grow, that is also the
    // order of adding, in which the real list has to fire.
    struct Plain
    {
        float ttl;
        float end;
        bool once;
    };
    std::map<int, Plain> plain;
    std::vector<int> ids;
    // A timer's id is known after it has been added, but its parameter is needed before. So the
    // parameter is a running number, which this table turns into the id.
    Run("numbers = {} function Fire(i) hear(numbers[i] .. ' ') end");
    Fuzz fuzz(200);
    std::mt19937& random = fuzz.Random();
    int added = 0;
    for (int frame = 0; fuzz.NextRound(); ++frame) {
        for (int i = 0; i < 20; ++i) {
            // From 0 to 31 frames of a sixteenth of a second, so timers fall due together with a
            // tick as well as between others' ends.
            float ttl = static_cast<float>(random() % 32) / 16;
            bool once = random() % 2;
            lua_State* L = script::wLua::L->L();
            lua_getglobal(L, "Fire");
            script::LuaReference fire = script::LuaReference::Take(L);
            lua_pushinteger(L, ++added);
            int id = list->AddTimer(ttl, once, std::move(fire), script::LuaReference::Take(L));
            Run("numbers[" + std::to_string(added) + "] = " + std::to_string(id));
            plain[id] = {ttl, Time::Now() + ttl, once};
            ids.push_back(id);
        }
        for (int i = 0; i < 15; ++i) {
            // The ids of removed and finished timers stay in this vector, so some calls meet
            // timers that no longer exist. Those must change nothing, just as the model skips
            // them.
            int id = ids[random() % ids.size()];
            list->RemoveTimer(id);
            plain.erase(id);
            id = ids[random() % ids.size()];
            list->ResetTimer(id);
            if (auto found = plain.find(id); found != plain.end())
                found->second.end = Time::Now() + found->second.ttl;
        }
        std::string fired = Frame(0.0625);
        std::string expected;
        for (auto it = plain.begin(); it != plain.end();) {
            if (it->second.end > Time::Now()) {
                ++it;
                continue;
            }
            // A timer fires when its end is reached, not just passed. A repeating one counts anew
            // from this frame's time, so it fires once however late it is.
            expected += std::to_string(it->first) + " ";
            it->second.end = Time::Now() + it->second.ttl;
            it = it->second.once ? plain.erase(it) : std::next(it);
        }
        ASSERT_EQ(fired, expected) << "frame " << frame;
        ASSERT_EQ(ECTimerList::total_count, static_cast<int>(plain.size()));
    }
}

TEST_F(TimersTest, TheReportNamesOwnersAndSharedCallbacks)
{
    GameObject& hero = GameObject::Create("Hero");
    GameObject& arm = GameObject::Create("Arm", &hero);
    ECTimerList gone;
    ECTimerList::RegisterTimerList(*list, arm);
    ECTimerList::RegisterTimerList(gone, GameObject::Create("Gone"));
    // A list whose owner has been destroyed must drop out of the report, although the list itself
    // still exists.
    DestroyNow(Scene::Find("Gone"));
    // The report calls this global function to name a callback. Of the three timers with print one
    // is removed, so it is reported as 2, and a callback used once is not listed as duplicated.
    Run(R"(
        function FormatFunctionInfo(f) return f == print and "print" or "other" end
        local first = add(1.5, true, print)
        remove(add(1, true, print))
        add(2, false, print)
        add(3, false, function() end)
        hear(tostring(first)))");
    int first = std::stoi(heard);
    std::string due = ToText(Time::Now() + 1.5f);
    std::string report = ECTimerList::GetAllDebugInfo();
    // The first line, "Hero.Arm: ", ends at position 10, so searching from 12 finds the end of the
    // second line and the cut holds two lines.
    EXPECT_EQ(report.substr(0, report.find('\n', 12) + 1), "Hero.Arm: \n  id: " + std::to_string(first) +
                                                               ", ttl: 1.5, end_time: " + due +
                                                               ", once: True, cb: print\n");
    EXPECT_EQ(report.substr(report.find("---")),
              "------------------------------\n-- duplicated callbacks: \n  print = 2\n");
    EXPECT_EQ(report.find("Gone"), std::string::npos);
}

TEST(CounterTest, ACounterFiresAfterItsPeriodOrItsTicks)
{
    int fired = 0;
    // A float makes a counter of seconds, an int one of ticks. Four steps of 0.5 reach 2, and
    // IncCounter adds nothing here. Having fired, it rests until Restart, unless it loops.
    ECCounter seconds(2.0f);
    seconds.EventTrigger.Add([&] { ++fired; });
    EXPECT_FALSE(seconds.Tick(0.5f) || seconds.Tick(0.5f) || seconds.Tick(0.5f) || seconds.IncCounter(9));
    EXPECT_TRUE(seconds.Tick(0.5f));
    EXPECT_FALSE(seconds.Tick(5));
    seconds.SetLoop(true);
    seconds.Restart();
    EXPECT_TRUE(seconds.Tick(3) && seconds.Tick(2));
    EXPECT_EQ(fired, 3);

    ECCounter ticks(3);
    // Each Tick counts as one however long it lasts, so Tick(9), IncCounter(1) and Tick(0) make
    // three. After Reset it no longer counts, not even nine at once.
    EXPECT_FALSE(ticks.Tick(9) || ticks.IncCounter(1));
    EXPECT_TRUE(ticks.Tick(0));
    ticks.Restart();
    ticks.Reset();
    EXPECT_FALSE(ticks.IncCounter(9) || ticks.Tick(9));
}

}   // namespace
}   // namespace foundation
