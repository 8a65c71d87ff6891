// The tween base and its callbacks, through the tweens of a transform. Frames last 1/4 s.

#include "engine/animation/animation.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"
#include "engine/toolkit/toolkit.h"
#include "engine/toolkit/tweens/transform_tweens.h"
#include "engine/toolkit/tweens/ui_play_tween.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// Counts its calls. Ring is described to the registry so that a callback can be made from its
// name.
struct Bell final : Component
{
    static void Describe(ClassRecord<Bell>& c) { c.Method("Ring", &Bell::Ring); }
    void Ring() { ++rings; }
    int rings = 0;
};

using Floats = std::vector<float>;

class TweenerTest : public testing::Test
{
protected:
    void SetUp() override
    {
        // The registry outlives each fixture, so the types may be there from the test before. Bell
        // goes in last, so finding it means that the rest are there too.
        if (!Registry::Instance().Find("Bell")) {
            DescribeCore(Registry::Instance());
            DescribeAnimation(Registry::Instance());
            DescribeToolkit(Registry::Instance());
            Registry::Instance().Class<Bell>();
        }
        Scene::Clear();
        Time::SetScale(1);
    }

    /// From x 0 to 1 in a second.
    static TweenPosition& Slide() { return TweenPosition::Begin(GameObject::Create("slide"), 1, {1, 0, 0}); }

    static Floats Places(const TweenPosition& tween, std::size_t frames)
    {
        Floats places;
        while (places.size() < frames) {
            Frame::Run(0.25);
            // Read from the cached transform, not from the tween's own object, since one case has
            // the tween move another.
            places.push_back(tween.CachedTransform().LocalPosition().x);
        }
        return places;
    }
};

TEST_F(TweenerTest, ItsSettingsDecideItsWay)
{
    using Style = UITweener::Style;
    // Cases run in order and share the time scale: "real time" sets it to 0.5, and "game time"
    // relies on that for its 0.125, half of a 0.25 s frame. With a delay of 0.375 s, the second
    // frame ends at 0.5 s and gives 0.125.
    const struct
    {
        const char* name;
        void (*set)(TweenPosition&);
        Floats places;
        bool ends;
    } cases[] = {
        {"plain", [](auto&) {}, {0.25f, 0.5f, 0.75f, 1}, true},
        {"delay", [](auto& t) { t.delay = 0.375f; }, {0, 0.125f, 0.375f}, false},
        {"loop", [](auto& t) { t.style = Style::Loop; }, {0.25f, 0.5f, 0.75f, 1, 0.25f}, false},
        {"ping-pong",
         [](auto& t) { t.style = Style::PingPong, t.duration = 0.5f; },
         {0.5f, 1, 0.5f, 0, 0.5f, 1, 0.5f},
         false},
        {"ease in", [](auto& t) { t.method = UITweener::Method::EaseIn; }, {0.0625f, 0.25f}, false},
        {"ease out", [](auto& t) { t.method = UITweener::Method::EaseOut; }, {0.4375f, 0.75f}, false},
        {"overshoot",
         [](auto& t) {
             // The curve peaks at 2 in the middle, so the tween passes its target and comes back;
             // 0.75 s lies halfway between 2 and 1.
             t.curve = Curve::Linear({{0, 0}, {0.5f, 2}, {1, 1}});
         },
         {1, 2, 1.5f, 1},
         true},
        {"reverse", [](auto& t) { t.PlayReverse(), t.ResetToBeginning(), t.duration = 0.5f; }, {0.5f, 0}, true},
        {"no duration", [](auto& t) { t.duration = 0, t.style = Style::Loop; }, {1}, true},
        {"no number", [](auto& t) { t.duration = NAN, t.to.y = NAN; }, {0}, true},
        {"standing", [](auto& t) { t.duration = 0, t.SetProgressPerSecond(0); }, {0, 0}, false},
        {"real time", [](auto&) { Time::SetScale(0.5f); }, {0.25f}, false},
        {"game time", [](auto& t) { t.ignoreTimeScale = false; }, {0.125f}, false},
        {"another transform",
         [](auto& t) { t.SetCachedTransform(&GameObject::Create("").Transform()); },
         {0.25f},
         false},
    };
    for (const auto& [name, set, places, ends] : cases) {
        TweenPosition& tween = Slide();
        set(tween);
        EXPECT_EQ(Places(tween, places.size()), places) << name;
        EXPECT_EQ(tween.IsEnabled(), !ends) << name;
    }
}

TEST_F(TweenerTest, BeginTakesTheSameTweenOnFromThePresentValue)
{
    TweenPosition& tween = Slide();
    Places(tween, 2);
    tween.PlayReverse();
    // The tween stood at 0.5 and was turned back. Taken on, it runs forwards again from there, so
    // half of the 0.5 s brings it halfway to 2.5, at 1.5.
    EXPECT_EQ(&TweenPosition::Begin(tween.Object(), 0.5f, {2.5f, 0, 0}), &tween);
    EXPECT_EQ(Places(tween, 1), Floats{1.5f});
    // Without a duration the end is reached inside the call, with no frame run.
    TweenPosition::Begin(tween.Object(), 0, {7, 0, 0});
    EXPECT_EQ(tween.Object().Position().x, 7);
    EXPECT_FALSE(tween.IsEnabled());
}

TEST_F(TweenerTest, ACallbackMayStartItAgainOrDestroyIt)
{
    TweenPosition& tween = Slide();
    const Handle<TweenPosition> kept = &tween;
    int calls = 0;
    tween.AddOnFinished([] { throw std::runtime_error("a failing callback ends only itself"); });
    tween.AddOnFinished([&] {
        EXPECT_EQ(UITweener::Current(), &tween);
        EXPECT_FALSE(tween.IsEnabled());
        // The first end, at 1, sends it back; the second, at 0, destroys the object that owns the
        // running tween.
        ++calls == 1 ? tween.PlayReverse() : DestroyNow(&tween.Object());
    });
    EXPECT_EQ(Places(tween, 7), (Floats{0.25f, 0.5f, 0.75f, 1, 0.75f, 0.5f, 0.25f}));
    // The eighth frame ends the way back and destroys the tween, so from here on only the handle
    // may be asked. The ninth shows that no further call comes.
    Frame::Run(0.25);
    Frame::Run(0.25);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(kept);
    EXPECT_EQ(UITweener::Current(), nullptr);
}

TEST_F(TweenerTest, EqualCallbacksAreKeptOnceAndNamedOnesTurnToTheCopy)
{
    TweenPosition& tween = Slide();
    Bell& bell = GameObject::Create("bell", &tween.Object()).Add<Bell>();
    Bell& broken = GameObject::Create("broken").Add<Bell>();
    for (int twice = 0; twice < 2; ++twice) {
        // Component, transform and member pointer make three different callbacks on one bell, so
        // it rings three times, while the second round adds nothing. In the copy the two named
        // ones ring the copied bell, hence 2; the member pointer adds no ring to either.
        tween.AddOnFinished({bell, "Ring"});
        tween.AddOnFinished({bell.Transform(), "Ring"});
        tween.AddOnFinished({bell, &Bell::Ring});
        tween.AddOnFinished({broken, &Bell::Ring});
    }
    DestroyNow(&broken);
    const GameObject& copy = Instantiate(tween.Object());
    Places(tween, 5);
    EXPECT_EQ(bell.rings, 3);
    EXPECT_EQ(copy.GetInChildren<Bell>()->rings, 2);
}

TEST_F(TweenerTest, AClipPlaysBothWaysAndFinishesAtOnce)
{
    auto& animation = GameObject::Create("door").Add<Animation>();
    animation.clip = Make<AnimationClip>();
    animation.clip->SetName("open");
    // x runs from 0 to 4 in a second, so a frame moves it by 1.
    animation.clip->SetCurves({{"", "localPosition.x", Curve::Linear({{0, 0}, {1, 4}})}});
    auto xAfter = [&](int frames) {
        while (frames-- > 0)
            Frame::Run(0.25);
        return animation.Transform().LocalPosition().x;
    };

    PlayClip(animation, true);
    EXPECT_FLOAT_EQ(xAfter(3), 3);
    PlayClip(animation, false);
    EXPECT_FLOAT_EQ(xAfter(1), 2) << "back from where it is";
    // The third argument puts the clip at its end at once, so x is 4 with no frame run.
    PlayClip(animation, true, true);
    EXPECT_FLOAT_EQ(xAfter(0), 4);
    EXPECT_FALSE(animation.IsPlaying());
    PlayClip(animation, false);
    EXPECT_FLOAT_EQ(xAfter(1), 3) << "back from its end";
    EXPECT_FLOAT_EQ(xAfter(9), 0);
}

}   // namespace
}   // namespace engine
