/*
 * Checks the singletons, object pools, dictionaries, clock and scene helpers that other code
 * builds on. Tests that need game objects use SceneFixture, which describes the classes once and
 * clears the scene after each test. Several subjects live in static state, so those tests give
 * back pooled objects, destroy surviving singletons or unregister handlers before they end. Pool
 * and singleton tests compare addresses, since the point is which object comes back.
 */
#include "engine/assets/json.h"
#include "engine/assets/picture.h"
#include "foundation/containers/dictionaries.h"
#include "foundation/containers/object_pools.h"
#include "foundation/containers/singleton.h"
#include "foundation/main_thread_task.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "foundation/scene/ozmic_debug_helper.h"
#include "foundation/scene/transform_extension.h"
#include "foundation/time/ec_time_manager.h"
#include "scene_fixture.h"

namespace foundation {
namespace {

// The second name given in Describe is the one that appears in the name of an object made on
// demand.
struct One final : Singleton<One>
{
    static void Describe(ClassRecord<One>& c) { c.Name("One", "Test.One"); }
};

// Writes down when it begins and ends. The text is static because it has to outlast the instance
// and show the steps of two instances in a row.
struct Vero final : VeroSingleton<Vero>
{
    static void Describe(ClassRecord<Vero>&) {}
    void Init() override { steps += "init "; }
    void Dispose() override { steps += "dispose "; }
    inline static std::string steps;
};

class SingletonTest : public SceneFixture
{
protected:
    static void SetUpTestSuite()
    {
        // This function hides the base's one, so the base must be called by hand, or the core and
        // foundation classes would not be described.
        SceneFixture::SetUpTestSuite();
        Registry::Instance().Class<One>().Class<Vero>();
    }
};

TEST_F(SingletonTest, ASingletonIsFoundOrMadeOnce)
{
    // The component added first stays the instance; the one on "b" does not replace it.
    One& first = GameObject::Create("a").Add<One>();
    GameObject::Create("b").Add<One>();
    EXPECT_EQ(One::Instance(), &first);
    EXPECT_FALSE(One::IsDestroy());
    Scene::Clear();
    EXPECT_TRUE(One::IsDestroy());

    // With none left in the scene, asking makes one on an object of its own. That object survives
    // Scene::Clear, so it has to be destroyed explicitly at the end.
    One* made = One::Instance();
    EXPECT_EQ(made->Object().Name(), "(singleton) Test.One");
    Scene::Clear();
    EXPECT_EQ(One::Instance(), made);
    DestroyNow(&made->Object());
}

TEST_F(SingletonTest, AVeroSingletonHasABeginningAndAnEnd)
{
    Vero::instance()->Startup();
    EXPECT_EQ(Vero::instance()->Object().Parent(), nullptr);
    EXPECT_EQ(Vero::instance()->Object().Name(), "Vero");
    // The first instance was made while there was no "Boot" and has no parent. After DestroySelf
    // and a frame, the next call makes a new one, which goes under Boot.
    GameObject& boot = GameObject::Create("Boot");
    Vero::instance()->DestroySelf();
    Frame::Run(0.1);
    EXPECT_EQ(Vero::instance()->Object().Parent(), &boot);
    EXPECT_EQ(Vero::steps, "init dispose init ");
}

TEST(PoolTest, TheObjectGivenBackLastIsTakenFirst)
{
    // Counts the calls: Init belongs to CheckOut and Clear to CheckIn. Node a is taken twice and
    // given back once before the check, hence 2 and 1.
    struct Node final : IPoolNode
    {
        void Init() override { ++uses; }
        void Clear() override { ++ends; }
        int uses = 0;
        int ends = 0;
    };
    auto& pool = PoolSingleton<Node>::Instance();
    Node& a = pool.CheckOut();
    Node& b = pool.CheckOut();
    pool.CheckIn(a);
    pool.CheckIn(b);
    EXPECT_EQ(&pool.CheckOut(), &b);
    EXPECT_EQ(&pool.CheckOut(), &a);
    EXPECT_EQ(a.uses, 2);
    EXPECT_EQ(a.ends, 1);
    pool.CheckIn(a);
    pool.CheckIn(b);

    // An int has neither Init nor Clear, yet it can be pooled and comes back at the same address.
    auto& numbers = PoolSingleton<int>::Instance();
    int& number = numbers.CheckOut();
    numbers.CheckIn(number);
    EXPECT_EQ(&numbers.CheckOut(), &number);
    numbers.CheckIn(number);
}

TEST(PoolTest, APooledObjectKnowsItsPoolAndItsUse)
{
    // A local class can't use the function's ordinary local variables, so the count is static.
    static int disposed = 0;
    struct Revealer final : PooledClassObject
    {
        void OnInit() override { isValid = true; }
        void OnRelease() override { isValid = false; }
        void Dispose() override { ++disposed; }
        bool isValid = false;
    };
    Revealer& a = ClassObjPool<Revealer>::Get();
    Revealer& b = ClassObjPool<Revealer>::Get();
    // Uses are numbered across the pool's objects: a gets 1 and b gets 2. Release sets the number
    // back to 0, and the next use gets 3, so a holder can tell a later use of the same object from
    // its own.
    EXPECT_TRUE(a.isValid && a.usingSeq == 1 && b.usingSeq == 2);
    a.Release();
    b.Release();
    EXPECT_TRUE(!a.isValid && a.usingSeq == 0);
    // Here the object released first is taken first, the other way round than in PoolSingleton
    // above.
    EXPECT_EQ(&ClassObjPool<Revealer>::Get(), &a);
    EXPECT_EQ(a.usingSeq, 3u);
    a.Release();
    // Both objects are back in the pool by now, so both are disposed of.
    ClassObjPoolBase::Dispose();
    EXPECT_EQ(disposed, 2);
}

TEST(EditedDictionary, TheSecondOfTwoEqualKeysIsMarked)
{
    SpecDictionaryStringIntWarp dictionary;
    // The entry "y" starts out marked although its key is unique, so the check has to clear marks
    // as well as set them.
    dictionary.simuDic = {{"x"}, {"y", 1, true}, {"x"}};
    dictionary.OnCustomAttributeChange();
    const auto& entries = dictionary.simuDic;
    EXPECT_TRUE(!entries[0].illegal && !entries[1].illegal && entries[2].illegal);
    EXPECT_EQ(entries[2].SetAttributeNameColor(), Color(1, 0, 0));
    EXPECT_EQ(HashCode::Init().Append(1).Value(), 528);

    // Entries report a key change to the dictionary they belong to. Those of a copy must report to
    // the copy: with "z" in place of the first "x", its third entry becomes legal while the
    // original's stays marked.
    SpecDictionaryStringIntWarp copy = dictionary;
    copy.simuDic[0].key = "z";
    copy.simuDic[0].OnKeyChange();
    EXPECT_TRUE(!copy.simuDic[2].illegal && entries[2].illegal);
}

TEST(StoredDictionary, EqualKeysAreSkippedOrFail)
{
    // The first parameter serves to name the type T. Arguments are counted from 1, as in Lua.
    auto read = []<class T>(T, const char* json) {
        const Value value = ParseJson(json);
        return ValueArguments(nullptr, {&value, 1}).Read<T>(1);
    };
    // The plain dictionary keeps the first value, 1, and skips the second; the Spec one refuses
    // the whole text.
    const char* twice = R"([{"key": "a", "value": 1}, {"key": "a", "value": 2}])";
    EXPECT_EQ(read(DictionaryStringInt(), twice), (DictionaryStringInt{{"a", 1}}));
    EXPECT_THROW(read(SpecDictionaryStringInt(), twice), std::invalid_argument);

    using Lists = Serialization<std::string, int>;
    // Lists of unequal length are cut to the shorter, so "c" is dropped. Equal keys fail while
    // reading, before ToDictionary is called.
    EXPECT_EQ(read(Lists(), R"({"keys": ["a", "b", "c"], "values": [1, 2]})").ToDictionary(),
              (DictionaryStringInt{{"a", 1}, {"b", 2}}));
    EXPECT_THROW(read(Lists(), R"({"keys": ["a", "a"], "values": [1, 2]})"), std::invalid_argument);
    EXPECT_EQ(read(Serialization<int>(), R"({"target": [3, 4]})").ToList(), (std::vector{3, 4}));
}

class ClockTest : public testing::Test
{
protected:
    // Lets time move with Frame::Run, so that two readings within a frame are equal and can be
    // compared exactly.
    static void SetUpTestSuite() { Time::FollowFrames(); }
};

TEST_F(ClockTest, TheServersTimeGoesOnFromItsStamp)
{
    ECTimeManager clock;
    // Until a server time is set, the clock gives the local time and a delta of 0.
    double now = ECTimeManager::GetMillisecondsFromEpoch();
    EXPECT_EQ(clock.GetServerMillisecondsTime(), now);
    EXPECT_EQ(clock.GetSeverTimeStampDelta(), 0);

    constexpr double stamp = 1600000000900;
    clock.SetServerTime(stamp, 0);
    EXPECT_EQ(clock.GetServerMillisecondsTime(), stamp);
    // The first argument is a local time 250 ms ago, so the server's clock has moved on by as much
    // since its stamp. The two-second frame then adds 2000, which makes 2250. In seconds that is
    // 1600000003.15, within the tolerance of 1 below.
    clock.OnCmd_ServerTimeStamp(now - 250, stamp, 1);
    EXPECT_EQ(clock.GetServerMillisecondsTime(), stamp + 250);
    Frame::Run(2);
    EXPECT_EQ(clock.GetServerMillisecondsTime(), stamp + 2250);
    EXPECT_EQ(clock.GetSeverTimeStampDelta(), stamp + 2250);
    EXPECT_NEAR(clock.GetServerGMTTime(), 1600000003, 1);

    // This clock is static and counts in seconds: 1000 and a frame of 5 make 1005.
    ECTimeManager::SetChallengeServerTime(1000);
    Frame::Run(5);
    EXPECT_EQ(ECTimeManager::GetChallengeServerTime(), 1005);
}

TEST_F(ClockTest, TheZonesBiasLeadsFromLocalTimeToUtc)
{
    // POSIX zone texts give what must be added to local time to reach UTC, so eight hours east is
    // written -8. The bias has the same sign, in minutes: 3:30 gives 210. tzset makes the C
    // library take up the new value, and UTC0 stays set afterwards.
    for (auto [zone, bias] : {std::pair{"<+08>-8", -480}, {"<-0330>3:30", 210}, {"UTC0", 0}}) {
        setenv("TZ", zone, 1);
        tzset();
        EXPECT_EQ(ECTimeManager().GetTimeZoneBias(), bias) << zone;
    }
}

TEST_F(ClockTest, CooldownsCountDownToZero)
{
    ECTimeManager clock;
    EXPECT_EQ(clock.GetCoolDownData(7), nullptr);
    // A current time above the maximum is cut to it, so 5 becomes 3, and a negative one becomes 0.
    // The item's pointer stays good across ticks and shows the new values.
    clock.SetCoolDownData(7, 5, 3);
    const CoolDownItem* item = clock.GetCoolDownData(7);
    EXPECT_EQ(item->CurTime, 3);
    EXPECT_EQ(item->MaxTime, 3);
    clock.Tick(1);
    EXPECT_EQ(item->CurTime, 2);
    clock.Tick(10);
    clock.Tick(10);
    EXPECT_EQ(item->CurTime, 0);
    clock.SetCoolDownData(7, -1, 3);
    EXPECT_EQ(item->CurTime, 0);
}

class HelpersTest : public SceneFixture
{
protected:
    // hero: body (arm, leg), leg
    GameObject& hero = GameObject::Create("hero");
    // Members are made in the order of their declaration, so a parent has to stand before its
    // children.
    GameObject& body = GameObject::Create("body", &hero);
    GameObject& arm = GameObject::Create("arm", &body);
    GameObject& innerLeg = GameObject::Create("leg", &body);
    GameObject& leg = GameObject::Create("leg", &hero);

    template <class F>
    static std::string ErrorOf(F call)
    {
        // Gives an empty text when nothing is thrown, so a missing error shows up as a wrong
        // message. Other kinds of exception pass through and fail the test.
        try {
            call();
        } catch (const std::runtime_error& error) {
            return error.what();
        }
        return "";
    }
};

TEST_F(HelpersTest, ChildrenAreFoundByPathAndByName)
{
    using Helper = ECOzmicHelper;
    // A path goes down one level at a time, so "arm" alone is not found under hero. An empty path
    // is the start itself.
    EXPECT_EQ(Helper::FindChild(&hero, "body/arm"), &arm);
    EXPECT_EQ(Helper::FindChild(&hero, {"body", "leg"}), &innerLeg);
    EXPECT_EQ(Helper::FindChild(&hero, {}), &hero);
    EXPECT_EQ(Helper::FindChild(&hero, "arm"), nullptr);
    EXPECT_EQ(Helper::FindChild(nullptr, "arm"), nullptr);
    // This search goes deep first and includes the start: body's leg comes before hero's own.
    EXPECT_EQ(Helper::FindChildRecursively(&hero, "leg"), &innerLeg);
    EXPECT_EQ(Helper::FindChildRecursively(&body, "body"), &body);
    EXPECT_EQ(Helper::FindChild<Transform>(&hero, "leg"), &leg.Transform());
    // A child counts by its own flag: body's two children still count although body is inactive.
    body.SetActive(false);
    EXPECT_EQ(Helper::ActivedChildCount(hero.Transform()), 1);
    EXPECT_EQ(Helper::ActivedChildCount(body.Transform()), 2);

    // Unlike FindChildRecursively, this one prefers hero's own leg to the deeper one. Finding all
    // goes deep first again, and leaves out the start, so "hero" finds nothing.
    EXPECT_EQ(TransformExtension::TransformFindFirstChildByName(hero, "leg"), &leg);
    EXPECT_EQ(TransformExtension::TransformFindFirstChildByName(hero, "arm"), &arm);
    std::vector<GameObject*> legs;
    EXPECT_FALSE(TransformExtension::TransformFindAllChildByName(hero, legs, "hero"));
    EXPECT_TRUE(TransformExtension::TransformFindAllChildByName(hero, legs, "leg"));
    EXPECT_EQ(legs, (std::vector{&innerLeg, &leg}));
    EXPECT_EQ(TransformExtension::GetAllBindPointName(&hero),
              (std::vector<std::string>{"hero", "body", "arm", "leg", "leg"}));
    EXPECT_EQ(TransformExtension::GetAllBindPointName(nullptr), std::vector<std::string>{"无"});
}

TEST_F(HelpersTest, ATreeIsWrittenLineByLine)
{
    hero.SetPosition({1, 0, 0});
    // Positions are written in world space, so body and both legs show hero's 1. The 1.25 comes
    // out as 1.3, and a depth of 1 leaves out what lies below hero's children.
    arm.SetPosition({1, 1.25f, -2});
    EXPECT_EQ(OzmicDebugHelper::FormatObjectTree(&hero, 1),
              "hero ((1.0, 0.0, 0.0))\n  body ((1.0, 0.0, 0.0))\n  leg ((1.0, 0.0, 0.0))\n");
    EXPECT_EQ(OzmicDebugHelper::FormatObjectTree(&body),
              "body ((1.0, 0.0, 0.0))\n  arm ((1.0, 1.3, -2.0))\n  leg ((1.0, 0.0, 0.0))\n");
    EXPECT_EQ(OzmicDebugHelper::FormatObjectTree(nullptr), "(null)\n");
}

TEST_F(HelpersTest, WhatIsMissingIsNamed)
{
    using Helper = ECOzmicHelper;
    EXPECT_EQ(&Helper::RequireChild(&hero, "body/arm"), &arm);
    EXPECT_EQ(ErrorOf([&] { Helper::RequireChild(&hero, "tail"); }),
              "Child with name tail not found in hero (GameObject)");
    // A list of names is not repeated in the message, while a single text is. For components the
    // last name is given, which is empty when the list is.
    EXPECT_EQ(ErrorOf([&] { Helper::RequireChild(&hero, {"body", "tail"}); }), "Child not found in hero (GameObject)");
    EXPECT_EQ(ErrorOf([&] { Helper::RequireChild<MainThreadTask>(&hero, "leg"); }),
              "Component with child name leg and type MainThreadTask not found in hero (GameObject)");
    EXPECT_EQ(ErrorOf([&] {
                  Helper::RequireChild<MainThreadTask>(&hero, {"body", "leg"});
              }),
              "Component with type MainThreadTask (last child name: leg) not found in hero (GameObject)");
    EXPECT_EQ(ErrorOf([&] { Helper::RequireChild<MainThreadTask>(&hero, {}); }),
              "Component with type MainThreadTask (last child name: ) not found in hero (GameObject)");
}

TEST(LogCallbackTest, AHandlerHearsEachMessageOnce)
{
    static std::string heard;
    // The plus turns the lambda into a plain function pointer. That works because it captures
    // nothing, which is why the text is static.
    auto hear = +[](const std::string& text, const std::string&, LogKind) { heard += text; };
    ECOzmicHelper::RegisterLogCallback(hear);
    ECOzmicHelper::RegisterLogCallback(hear);
    Log::Message("a");
    ECOzmicHelper::UnregisterLogCallback(hear);
    Log::Message("b");
    EXPECT_EQ(heard, "a");

    // This text lowers an Error to a Warning but leaves an Exception alone. The first word by
    // itself is not enough.
    const char* known = "Unable to find shaders used for the terrain engine. Please";
    EXPECT_EQ(ECOzmicHelper::PreprocessLog(known, LogKind::Error), LogKind::Warning);
    EXPECT_EQ(ECOzmicHelper::PreprocessLog(known, LogKind::Exception), LogKind::Exception);
    EXPECT_EQ(ECOzmicHelper::PreprocessLog("Unable", LogKind::Error), LogKind::Error);
}

TEST(ColorTest, ColoursAreWrittenAsNumbersAndAsText)
{
    // The highest byte is alpha: 80 is 128, followed by red FF, green 01 and blue 02. The hex text
    // leaves alpha out.
    EXPECT_EQ(ECOzmicHelper::UInt32ToColor32(0x80FF0102), (Color32{255, 1, 2, 128}));
    EXPECT_EQ(ECOzmicHelper::RGBHexString({255, 128, 0, 7}), "ff8000");
}

TEST_F(HelpersTest, ATexturesAlphaComesFromElsewhere)
{
    std::string file = EncodePng({.width = 1, .height = 2, .bytesPerPixel = 3, .pixels = {1, 2, 3, 4, 5, 6}});
    // The second argument holds one alpha byte per pixel, here 7 and 255. One byte for two pixels,
    // a file cut short and empty input each give no texture.
    AssetRef<Texture2D> texture = ECOzmicHelper::GenAlphaTexFromJPG(file, "\x07\xff");
    EXPECT_EQ(texture->Pixels(), (std::vector<Color32>{{1, 2, 3, 7}, {4, 5, 6, 255}}));
    EXPECT_FALSE(ECOzmicHelper::GenAlphaTexFromJPG(file, "7"));
    EXPECT_FALSE(ECOzmicHelper::GenAlphaTexFromJPG(file.substr(0, 50), "78"));
    EXPECT_FALSE(ECOzmicHelper::GenAlphaTexFromJPG("", ""));
}

}   // namespace
}   // namespace foundation
