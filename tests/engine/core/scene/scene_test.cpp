/*
 * Drives the scene through whole frames and compares what its components wrote down with the exact
 * order expected. Talker and Rogue append a word for each step they hear to one shared list, which
 * Heard() hands over and empties, so a check covers just what happened since the last one. Rogue
 * also runs an act that the test has set for a step, which is how objects get ended, moved or
 * switched off in the middle of one. The remaining tests cover stored fields, copies, jobs, timed
 * calls and world positions.
 */
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

std::vector<std::string> heard;

struct Seat
{
    int row = 0;
    Handle<GameObject> guest;
};

struct Talker : Component
{
    // The names given here are the ones that SetFields, SendMessage and CallLater go by. A member
    // that isn't listed, such as onRing, can't be reached by name.
    static void Describe(ClassRecord<Talker>& c)
    {
        c.Field("word", &Talker::word).Field("partner", &Talker::partner).Field("numbers", &Talker::numbers);
        c.Field("seats", &Talker::seats).Field("ages", &Talker::ages);
        c.Method("Say", [](Talker& t, int n) { t.Hear("say" + std::to_string(n)); });
        // The word is written down before onRing runs, so what onRing causes comes later in the
        // list.
        c.Method("Ring", [](Talker& t) { t.Hear("ring"), t.onRing(); });
    }

    void Hear(const std::string& what) { heard.push_back(word + " " + what); }
    void Created() override { Hear("created"); }
    void Enabled() override { Hear("enabled"); }
    void Disabled() override { Hear("disabled"); }
    void Destroyed() override { Hear("destroyed"); }
    void Start() override { Hear("start"); }
    void Update(float) override { Hear("update"); }

    // Add() runs Created and Enabled before it returns, so a word set afterwards is too late for
    // them and they are heard as "?". Tests that need the name earlier pass a function to Add() or
    // build the object dormant.
    std::string word = "?";
    Handle<GameObject> partner;
    std::vector<int> numbers;
    std::vector<Seat> seats;
    std::map<std::string, int> ages;
    // Holds an empty function from the start because Ring calls it without a check, and a
    // std::function with no target throws.
    std::function<void()> onRing = [] {};
};

// Its Update is silent, so that in a list shared with a plain Talker "update" can come from the
// Talker alone.
struct LateTalker final : Talker
{
    static void Describe(ClassRecord<LateTalker>& c) { c.Parent<Talker>(); }
    void Update(float) override {}
    void Late(float) override { Hear("late"); }
};

/// Looks in its first step for the objects around it.
struct Seeker final : Component
{
    static void Describe(ClassRecord<Seeker>&) {}
    void Created() override { heard.push_back(Scene::Find("below") && Scene::Find("beside") ? "found" : "missed"); }
};

/// Does something unkind in one of its steps.
struct Rogue final : Component
{
    static void Describe(ClassRecord<Rogue>&) {}

    void Act(const char* step)
    {
        // The step is written down before the act, and nothing of this component is touched after
        // it, since the act may end the component or its whole object.
        heard.push_back(std::string(Object().Name()) + " " + step);
        if (auto found = acts.find(step); found != acts.end())
            found->second(*this);
    }
    void Created() override { Act("created"); }
    void Enabled() override { Act("enabled"); }
    void Start() override { Act("start"); }
    void Fixed(float) override { Act("fixed"); }
    void Update(float) override { Act("update"); }
    void Late(float) override { Act("late"); }
    void Disabled() override { Act("disabled"); }
    void Destroyed() override { Act("destroyed"); }

    // Shared by all Rogues, because a "created" act has to be in place before the Rogue exists.
    // The keys are views and don't own their text, so they must outlive the map's entries; string
    // literals do.
    inline static std::map<std::string_view, std::function<void(Rogue&)>> acts;
};

class SceneTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        DescribeCore(Registry::Instance());
        Registry::Instance().Class<Seat>(
            [](ClassRecord<Seat>& c) { c.Value().Field("row", &Seat::row).Field("guest", &Seat::guest); });
        Registry::Instance().Class<Talker>().Class<LateTalker>().Class<Seeker>().Class<Rogue>();
    }
    void SetUp() override { heard.clear(); }
    void TearDown() override
    {
        // The acts go first: clearing the scene makes living Rogues hear "disabled" and
        // "destroyed", and an act may hold references to locals of a test that has already
        // returned.
        Rogue::acts.clear();
        Scene::Clear();
        Frame::Run(0);
    }

    using Words = std::vector<std::string>;
    static Words Heard() { return std::exchange(heard, {}); }
};

TEST_F(SceneTest, AComponentLivesFromCreatedToDestroyed)
{
    GameObject& object = GameObject::Create("a");
    // The function runs on the new component before Created, which is why even the first word is
    // "a created".
    auto& talker =
        static_cast<Talker&>(object.Add(ClassOf<Talker>(), [](Component& c) { static_cast<Talker&>(c).word = "a"; }));
    EXPECT_EQ(Heard(), (Words{"a created", "a enabled"}));
    Frame::Run(0.1);
    EXPECT_EQ(Heard(), (Words{"a start", "a update"}));
    object.SetActive(false);
    Frame::Run(0.1);
    EXPECT_EQ(Heard(), (Words{"a disabled"}));
    // Being switched on again brings a second "enabled" but no second "start".
    object.SetActive(true);
    Handle<Talker> handle = &talker;
    Destroy(&object);
    // Destroy() only marks the object: the handle still holds, and the component gets one more
    // update before it ends within the next frame. DestroyNow() doesn't wait.
    EXPECT_TRUE(handle);
    Frame::Run(0.1);
    EXPECT_EQ(Heard(), (Words{"a enabled", "a update", "a disabled", "a destroyed"}));
    EXPECT_FALSE(handle);
}

TEST_F(SceneTest, FilesHoldADictionaryAsAListOfRecords)
{
    auto& talker = GameObject::Create("a").Add<Talker>();
    auto entry = [](const char* key, int value) { return Value(Value::Record{{"key", key}, {"value", value}}); };
    SetFields(ClassOf<Talker>(), &talker,
              Value(Value::Record{{"ages", Value::List{entry("b", 2), entry("a", 1), entry("b", 3)}}}));
    EXPECT_EQ(talker.ages, (std::map<std::string, int>{{"a", 1}, {"b", 2}}));

    const Value stored = GetField(ClassOf<Talker>(), *ClassOf<Talker>().FindField("ages").second, &talker);
    const auto& entries = std::get<Value::List>(stored.data);
    ASSERT_EQ(entries.size(), 2u);
    EXPECT_EQ(std::get<std::string>(entries[0].Find("key")->data), "a");
    EXPECT_EQ(std::get<double>(entries[1].Find("value")->data), 2);
}

TEST_F(SceneTest, OnlyAComponentWithALateStepStartsBeforeTheLatePhase)
{
    GameObject& object = GameObject::Create("a");
    Frame::On(Phase::Update, [&, done = false]() mutable {
        // The flag lives in the callback and lets it add the two components once, though it may be
        // called in each frame.
        if (!std::exchange(done, true))
            object.Add<Talker>(), object.Add<LateTalker>();
    });
    Frame::Run(0.1);
    // Both were added during the update phase. The "start" is that of the LateTalker, which has a
    // late step still to come in this frame; the plain Talker starts in the next one, just before
    // its first update.
    EXPECT_EQ(Heard(), (Words{"? created", "? enabled", "? created", "? enabled", "? start", "? late"}));
    Frame::Run(0.1);
    EXPECT_EQ(Heard(), (Words{"? start", "? update", "? late"}));
}

TEST_F(SceneTest, ACopyOfATemplateRefersToItself)
{
    GameObject& source = Scene::BuildDormant("source");
    GameObject& child = Scene::BuildDormant("child", &source);
    auto& talker = source.Add<Talker>();
    talker.partner = &child;
    talker.numbers = {1, 2, 3};
    talker.seats = {{7, &child}};
    talker.word = "x";
    // A dormant object hears no steps, so its fields can be filled in first.
    EXPECT_EQ(Heard(), Words{});

    GameObject& copy = Instantiate(source, {1, 2, 3}, {});
    EXPECT_EQ(Heard(), (Words{"x created", "x enabled"}));
    EXPECT_EQ(copy.Name(), "source");
    // The source pointed to its own child, and the copy points to the copy's child. The same holds
    // for a handle inside a record in a list, as the guest of a seat shows.
    EXPECT_EQ(copy.Get<Talker>()->partner.Get(), &copy.Transform().Child(0)->Object());
    EXPECT_EQ(copy.Get<Talker>()->numbers, talker.numbers);
    EXPECT_EQ(copy.Get<Talker>()->seats.at(0).row, 7);
    EXPECT_EQ(copy.Get<Talker>()->seats.at(0).guest, copy.Get<Talker>()->partner);
    EXPECT_EQ(copy.Position(), (Vector3{1, 2, 3}));
    copy.SendMessage("Say", std::vector<Value>{5});
    EXPECT_EQ(Heard(), (Words{"x say5"}));
    DestroyNow(&source);
}

TEST_F(SceneTest, WhatWakesTogetherStandsBeforeTheFirstStep)
{
    GameObject& seeker = Scene::BuildDormant("seeker");
    seeker.Add<Seeker>();
    Scene::BuildDormant("below", &seeker);
    GameObject* roots[] = {&seeker, &Scene::BuildDormant("beside")};
    // The Seeker is the first to be created, yet it finds its child and a root that stands after
    // it in the list: all of them are in the scene before the first Created runs.
    Scene::Wake(roots);
    EXPECT_EQ(Heard(), (Words{"found"}));
}

TEST_F(SceneTest, AStepMayEndItsOwnComponentOrObject)
{
    const std::function<void(Rogue&)> ends[] = {[](Rogue& r) { DestroyNow(&r); },
                                                [](Rogue& r) { DestroyNow(&r.Object()); },
                                                [](Rogue& r) { DestroyNow(&r.Transform().Root().Object()); }};
    // Eight steps with three ways to end make 24 rounds, each with objects of its own.
    for (const char* step : {"created", "enabled", "start", "fixed", "update", "late", "disabled", "destroyed"}) {
        for (const auto& end : ends) {
            GameObject& top = GameObject::Create("top");
            Handle<Talker> last = &GameObject::Create("child", &top).Add<Talker>();
            // Set before the Rogue is added, since its "created" and "enabled" steps already run
            // inside Add().
            Rogue::acts = {{step, end}};
            Handle<Rogue> rogue = &top.Transform().Child(0)->Object().Add<Rogue>();
            Frame::Run(0.1);
            // For "disabled" and "destroyed" this call is what brings the step about, so the act
            // ends a component that is already ending. It must still be told of its end just once.
            DestroyNow(rogue.Get());
            Frame::Run(0.1);
            EXPECT_FALSE(rogue) << step;
            EXPECT_EQ(std::count(heard.begin(), heard.end(), "child destroyed"), 1) << step;
            Scene::Clear();
            EXPECT_FALSE(last);
            EXPECT_EQ(std::count(heard.begin(), heard.end(), "? destroyed"), 1) << step;
            heard.clear();
        }
    }
}

TEST_F(SceneTest, StepsReachEveryoneWhateverAStepDoesToTheOthers)
{
    // The Rogue is the first component of the top object, so its act runs before the others have
    // heard the same step. The words are set while the family is dormant and so are known from
    // "created" on.
    auto family = [] {
        GameObject& top = Scene::BuildDormant("top");
        top.Add<Rogue>();
        top.Add<Talker>().word = "self";
        Scene::BuildDormant("first", &top).Add<Talker>().word = "first";
        Scene::BuildDormant("second", &top).Add<Talker>().word = "second";
        return &top;
    };
    // A component that ends itself doesn't hide the next one.
    Rogue::acts = {{"created", [](Rogue& r) { DestroyNow(&r); }}};
    Scene::Wake(*family());
    // The Rogue ended in "created" and was never enabled, so it is destroyed without a "disabled".
    EXPECT_EQ(Heard(), (Words{"top created", "top destroyed", "self created", "self enabled", "first created",
                              "first enabled", "second created", "second enabled"}));
    // Nor does a child that is moved away miss its first steps.
    Rogue::acts = {{"enabled", [](Rogue& r) { r.Transform().Child(0)->SetParent(nullptr); }}};
    GameObject& top = *family();
    Scene::Wake(top);
    EXPECT_EQ(Heard(), (Words{"top created", "top enabled", "self created", "self enabled", "first created",
                              "first enabled", "second created", "second enabled"}));
    // A child that is switched off while its parent is being switched off is told all the same.
    Rogue::acts = {{"disabled", [](Rogue& r) { r.Transform().Child(0)->Object().SetActive(false); }}};
    top.SetActive(false);
    // The child "first" was moved to the roots above and hears nothing. Child(0) is now "second",
    // which is told once, and in its usual place after the components of its parent.
    EXPECT_EQ(Heard(), (Words{"top disabled", "self disabled", "second disabled"}));
}

TEST_F(SceneTest, WhatHasEndedComesBackNowhere)
{
    GameObject& other = GameObject::Create("other");
    Rogue::acts = {{"update", [&](Rogue& r) {
                        // The object is ended at once, yet the step goes on with it. The calls
                        // that follow must neither fail nor bring it back, and a child made under
                        // it must not live on either.
                        DestroyNow(&r.Object());
                        r.Transform().SetParent(&other.Transform());
                        r.Transform().SetSiblingIndex(0);
                        r.Object().SetActive(true);
                        r.SetEnabled(true);
                        EXPECT_FALSE(r.StartJob([]() -> Job { co_await NextFrame(); }()).IsRunning());
                        GameObject::Create("late", &r.Object()).Add<Talker>();
                    }}};
    GameObject::Create("rogue").Add<Rogue>();
    Frame::Run(0.01);
    EXPECT_EQ(Heard(), (Words{"rogue created", "rogue enabled", "rogue start", "rogue update", "rogue disabled",
                              "rogue destroyed"}));
    EXPECT_EQ(other.Transform().ChildCount(), 0);
    // The one root left is "other".
    EXPECT_EQ(Scene::Roots().size(), 1u);
    EXPECT_EQ(EngineObject::Count(ClassOf<Talker>()), 0);
    Frame::Run(0.1);
    EXPECT_EQ(Heard(), Words{});
    EXPECT_THROW(Destroy(&other.Transform()), std::invalid_argument);
}

TEST_F(SceneTest, NothingRunsBeforeItsStart)
{
    Rogue::acts = {{"start", [](Rogue& r) {
                        if (r.Object().Name() == "a")
                            GameObject::Create("b").Add<Rogue>();
                    }}};
    GameObject::Create("a").Add<Rogue>();
    Frame::Run(0.02);
    Frame::Run(0.02);
    for (const char* name : {"a ", "b "}) {
        // Leaves out "created" and "enabled", which rightly come before "start"; the first word
        // that remains must be "start". The name ends in a space so that it matches a whole word.
        auto isStep = [&](const std::string& s) {
            return s.starts_with(name) && !s.ends_with("created") && !s.ends_with("enabled");
        };
        EXPECT_EQ(*std::find_if(heard.begin(), heard.end(), isStep), name + std::string("start"));
    }
}

// Keeps a reference across its waits, so the list must outlive the job. It ends by an exception,
// which comes out at the co_await of whoever waits for it.
Job Steps(std::vector<int>& seen)
{
    seen.push_back(1);
    co_await NextFrame();
    seen.push_back(2);
    co_await Seconds(0.25f);
    seen.push_back(3);
    throw std::runtime_error("broke");
}

Job Outer(std::vector<int>& seen)
{
    try {
        co_await Steps(seen);
    } catch (const std::runtime_error&) {
        seen.push_back(4);
    }
}

TEST_F(SceneTest, JobsGoOnAsTheyWaitOrAsTheyAreStepped)
{
    std::vector<int> seen;
    GameObject& object = GameObject::Create("host");
    JobHandle job = object.Add<Talker>().StartJob(Outer(seen));
    // StartJob() runs the job up to its first wait before it returns.
    EXPECT_EQ(seen, (std::vector{1}));
    Frame::Run(0.1);
    EXPECT_EQ(seen, (std::vector{1, 2}));
    Frame::Run(0.1);
    Frame::Run(0.1);
    // Two frames make 0.2 seconds, less than the 0.25 asked for. The next one reaches 0.3, and
    // then 3 and the caught exception's 4 come in the same frame.
    EXPECT_EQ(seen.size(), 2u);
    Frame::Run(0.1);
    EXPECT_EQ(seen, (std::vector{1, 2, 3, 4}));
    EXPECT_FALSE(job.IsRunning());

    seen.clear();
    Job byHand = Outer(seen);
    // A step by hand goes on to the next wait without regard to time, so three steps do what took
    // four frames. Step() returns false once the job is over.
    EXPECT_TRUE(byHand.Step() && byHand.Step());
    EXPECT_FALSE(byHand.Step());
    EXPECT_EQ(seen, (std::vector{1, 2, 3, 4}));
}

TEST_F(SceneTest, AJobThatEndsItselfLeavesTheOthersToTheirHost)
{
    auto& host = GameObject::Create("host").Add<Talker>();
    const JobHandle other = host.StartJob([]() -> Job { co_await Forever(); }());
    JobHandle itself;
    // The handle is a parameter and not a capture: a lambda's captures go with the lambda at the
    // end of this statement, while parameters are kept with the coroutine. The wait for the next
    // frame gives the assignment time to fill the handle before Stop() uses it.
    itself = host.StartJob([](JobHandle& itself) -> Job {
        co_await NextFrame();
        itself.Stop();
    }(itself));
    Frame::Run(0.1);
    EXPECT_FALSE(itself.IsRunning());
    EXPECT_TRUE(other.IsRunning());
    host.Object().SetActive(false);
    EXPECT_FALSE(other.IsRunning());
}

TEST_F(SceneTest, TimedCallsComeByTimeThenByAgeAndNeverInTheirOwnFrame)
{
    auto talker = [](const char* word, std::initializer_list<float> delays) -> Talker& {
        auto& made = GameObject::Create(word).Add<Talker>();
        made.word = word;
        // Calls go on while the object is switched off; this also keeps updates out of the list.
        made.Object().SetActive(false);
        for (float seconds : delays)
            made.CallLater("Ring", seconds);
        return made;
    };
    talker("late", {0.2f, 0.4f, NAN, INFINITY});
    talker("old", {0.1f});
    Talker& young = talker("young", {0.1f});
    Talker& cancelled = talker("cancelled", {0.15f, 0.16f, 0.3f});
    DestroyNow(&talker("destroyed", {0}).Object());
    young.onRing = [&] {
        // Takes back the calls at 0.15 and 0.16, which are due in this very frame, and the one at
        // 0.3. The new call is overdue at once with its -1, but comes only in the next frame.
        cancelled.CancelCalls();
        young.CallLater("Ring", -1);
    };
    Heard();

    Frame::Run(0.25);
    // "old" and "young" are both due at 0.1 and come by age; "late" was made first but is due at
    // 0.2. The endless delay and the one that is no number never ring.
    EXPECT_EQ(Heard(), (Words{"old ring", "young ring", "late ring"}));
    Frame::Run(0.25);
    EXPECT_EQ(Heard(), (Words{"young ring", "late ring"}));
    young.CancelCalls();
    Frame::Run(0.25);
    EXPECT_EQ(Heard(), Words{});
}

TEST_F(SceneTest, WorldValuesFollowAtOnce)
{
    GameObject& parent = GameObject::Create("parent");
    GameObject& child = GameObject::Create("child", &parent);
    parent.Transform().SetLocalEulerAngles({0, 90, 0});
    parent.Transform().SetLocalScale({2, 2, 2});
    child.Transform().SetLocalPosition({0, 0, 1});
    // The scale makes (0, 0, 1) into (0, 0, 2), and the quarter turn about y takes z to x.
    EXPECT_EQ(child.Position(), (Vector3{2, 0, 0}));
    child.Transform().SetParent(nullptr);
    EXPECT_EQ(child.Position(), (Vector3{2, 0, 0}));
    EXPECT_EQ(child.Transform().LocalScale(), (Vector3{2, 2, 2}));
    parent.SetPosition({1, 1, 1});
    child.Transform().SetParent(&parent.Transform(), false);
    // Without keeping its place the child takes its (2, 0, 0) as local: doubled to 4 and turned
    // from x to -z, it lands at 1 - 4 = -3.
    EXPECT_EQ(child.Position(), (Vector3{1, 1, -3}));

    // Only a rotation of length 1 turns, and nothing else; four zeros turn nothing.
    parent.Transform().SetLocalScale(Vector3::One());
    for (const Quaternion& turn : {Quaternion{}, Quaternion{0, 3, 0, 3}}) {
        parent.Transform().SetRotation(turn);
        child.Transform().SetEulerAngles({0, 90, 0});
        EXPECT_NEAR((child.Transform().Forward() - Vector3::Right()).Length(), 0, 1e-5);
        EXPECT_NEAR(parent.Transform().Forward().Length(), 1, 1e-5);
    }
}

TEST(TimeTest, AnInstantIsToldInTheLocalTimeOfItsOwnSeason)
{
    setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
    tzset();
    // Both instants are midnight in UTC. The zone is one hour ahead in winter and two in summer,
    // whatever the season at the time of the call.
    EXPECT_EQ(Time::LocalText("%Y/%m/%d %H:%M", 1'704'067'200'000), "2024/01/01 01:00");
    EXPECT_EQ(Time::LocalText("%Y/%m/%d %H:%M", 1'719'792'000'000), "2024/07/01 02:00");
}

}   // namespace
}   // namespace engine
