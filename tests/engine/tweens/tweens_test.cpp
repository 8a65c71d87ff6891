/*
 * Drives tweens by hand with Tweens::Step, so no frame loop takes part, and checks where the
 * object stands and which callbacks were heard. Note makes callbacks that write a word and the x
 * they see into one string, which shows their order; Heard returns it and empties it. The running
 * tweens are shared by the whole process, so each test ends by destroying the object and stepping
 * once more to let go of the tweens aimed at it.
 */
#include "engine/core/core.h"
#include "engine/core/log.h"
#include "engine/core/scene/game_object.h"
#include "engine/tweens/transform_tweens.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

class TweensTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        DescribeCore(Registry::Instance());
        DescribeTweens(Registry::Instance());
    }
    void TearDown() override
    {
        DestroyNow(object.Get());
        Step(1);
    }

    static void Step(float seconds) { Tweens::Step(seconds, seconds); }
    /// The object's x, linearly.
    std::shared_ptr<Tweener> MoveTo(float x, float seconds)
    {
        auto tween = TweenLocalPosition(object->Transform(), {x, 0, 0}, seconds);
        tween->ease = Ease::Linear;
        return tween;
    }
    float X() const { return object->Transform().LocalPosition().x; }
    float XAfter(float seconds) const { return Step(seconds), X(); }
    /// A callback that notes the word and the object's x.
    Tween::Callback Note(std::string word)
    {
        return [this, word] { notes += word + ToText(X()) + " "; };
    }
    std::string Heard() { return std::exchange(notes, {}); }

    Handle<GameObject> object = &GameObject::Create("moved");
    std::string notes;
};

TEST_F(TweensTest, ReadsItsStartAtTheFirstStepAndMeetsTheEndExactly)
{
    auto tween = TweenLocalPosition(object->Transform(), {0.1f, 0, 0}, 1);
    tween->OnComplete(Note("done"));
    // Moved after the tween was made but before its first step, so the way is 1000 long from here.
    // Out-quadratic covers 0.75 of it in half the time: 1000.1 - 750 = 250.1.
    object->SetPosition({1000.1f, 0, 0});
    EXPECT_NEAR(XAfter(0.5f), 250.1f, 1e-3) << "out-quadratic";
    for (int frame = 0; frame < 25; ++frame)
        Step(0.02f);
    EXPECT_EQ(X(), 0.1f);
    EXPECT_EQ(Heard(), "done0.1 ");
    EXPECT_FALSE(tween->IsAlive());
}

TEST_F(TweensTest, LoopsOfEachKindCallBackInOrderWithinALongFrame)
{
    // After 1.25 s one loop is done and a quarter of the next has passed: x is 1 from the start
    // again, 3 on the way back, or 5 when the loops add up. Zero loops count as one. The following
    // step of 3 s passes several ends at once, and each callback still sees x at its own end.
    const struct
    {
        LoopType type;
        int loops;
        float xAfterFiveQuarters;
        const char* heard;
    } cases[] = {{LoopType::Restart, 3, 1, "step4 step4 step4 done4 "},
                 {LoopType::Yoyo, 2, 3, "step4 step0 done0 "},
                 {LoopType::Incremental, 3, 5, "step4 step8 step12 done12 "},
                 {LoopType::Yoyo, Tween::Endless, 3, "step4 step0 step4 step0 "},
                 {LoopType::Restart, 0, 4, "step4 done4 "}};
    for (const auto& c : cases) {
        object->SetPosition({});
        auto tween = MoveTo(4, 1);
        tween->loopType = c.type;
        tween->SetLoops(c.loops);
        tween->OnStep(Note("step"));
        tween->OnComplete(Note("done"));
        EXPECT_EQ(XAfter(1.25f), c.xAfterFiveQuarters) << c.heard;
        Step(3);
        tween->Kill(true);
        EXPECT_EQ(Heard(), c.heard);
    }
}

TEST_F(TweensTest, OddNumbersNeitherHangNorReachTheTransform)
{
    // Each of these durations ends at the first step, even one of 0 s, and moves x on by 1; hence
    // the 3 expected below.
    for (float seconds : {0.0f, -1.0f, NAN}) {
        MoveTo(X() + 1, seconds)->OnComplete(Note("done"));
        EXPECT_EQ(notes, "") << "never inside the making call";
        Step(0);
        EXPECT_NE(Heard(), "");
    }
    MoveTo(NAN, 1);
    TweenWorldRotation(object->Transform(), {NAN, 0, 0}, 1);
    TweenShakeRotation(object->Transform(), {{INFINITY, 0, 0}, 2000000000, NAN}, 1);
    EXPECT_EQ(XAfter(0.5f), 3);
    EXPECT_EQ(object->Transform().LocalRotation().w, 1);

    auto hasty = MoveTo(4, 1e-4f);
    hasty->SetLoops(Tween::Endless);
    for (float scale : {INFINITY, -INFINITY, NAN}) {
        hasty->timeScale = scale;
        EXPECT_NEAR(XAfter(0.25f), 3.5f, 0.5f);
    }
}

TEST_F(TweensTest, ThePlayheadCanBeMovedSlowedAndTurned)
{
    auto tween = MoveTo(8, 1);
    tween->SetLoops(2);
    tween->OnComplete(Note("done"));
    tween->timeScale = 0.5f;
    EXPECT_EQ(XAfter(0.5f), 2);
    // 0.75 and half of the next second make 1.25, a quarter into the second loop, so x is 2. Going
    // back by 0.5 returns to 0.75 and x to 6.
    tween->SetPosition(0.75f);
    EXPECT_EQ(XAfter(1), 2);
    tween->isBackwards = true;
    EXPECT_EQ(XAfter(1), 6) << "into the loop before";
    EXPECT_EQ(XAfter(9), 0);
    tween->isBackwards = false;
    tween->isUnscaled = true;
    Tweens::Step(0, 4);
    EXPECT_EQ(Heard(), "done8 ");
}

TEST_F(TweensTest, KillingOrADeadTargetReleasesCallbacksUncalled)
{
    auto held = std::make_shared<int>();
    auto killed = MoveTo(4, 1), orphan = MoveTo(4, 1);
    for (const auto& tween : {killed, orphan})
        tween->OnComplete([held] { ADD_FAILURE(); });
    Step(0.5f);
    killed->Kill();
    // There were three owners: held and one callback each. Kill lets go at once, though killed
    // still points to the tween; the dead target is noticed at the next step.
    EXPECT_EQ(held.use_count(), 2);
    DestroyNow(object.Get());
    Step(1);
    EXPECT_EQ(held.use_count(), 1);
    orphan->Kill(true);
}

TEST_F(TweensTest, CallbacksMayFailKillAndMakeTweens)
{
    auto first = MoveTo(1, 1), second = MoveTo(5, 1);
    first->SetLoops(3);
    first->loopType = LoopType::Incremental;
    // Killing first with true carries it to the end of its three loops, at 3, and second no longer
    // sets x. The tween made by the completion waits for the next step, even without a duration.
    first->OnStep([&] {
        second->Kill();
        first->Kill(true);
        throw std::runtime_error("logged");
    });
    first->OnComplete([&] { MoveTo(7, 0)->OnComplete(Note("next")); });
    EXPECT_EQ(XAfter(1), 3);
    EXPECT_EQ(Heard(), "");
    Step(0);
    EXPECT_EQ(Heard(), "next7 ");
}

TEST_F(TweensTest, ASequencePlaysItsStepsInTurnForwardsAndBackwards)
{
    // 0 s: to 4    1 s: a pause    2 s: the callback, and on to 12    4 s
    auto sequence = Tweens::NewSequence();
    auto out = MoveTo(4, 1);
    out->OnComplete(Note("out"));
    sequence->Append(out);
    sequence->AppendInterval(1);
    sequence->AppendCallback(Note("call"));
    sequence->Append(MoveTo(12, 2));
    // Neither the sequence itself nor a tween it already holds is taken in, so a loop stays 4 s
    // long.
    sequence->Append(sequence);
    sequence->Append(out);
    sequence->SetLoops(2);
    sequence->OnComplete(Note("done"));

    EXPECT_EQ(XAfter(0.5f), 2);
    EXPECT_EQ(XAfter(1), 4);
    EXPECT_EQ(XAfter(1), 6) << "from where the first one ended";
    EXPECT_EQ(Heard(), "out4 call4 ");
    sequence->isBackwards = true;
    EXPECT_EQ(XAfter(1), 4);
    EXPECT_EQ(XAfter(1.25f), 1);
    EXPECT_EQ(Heard(), "");
    sequence->isBackwards = false;
    EXPECT_EQ(XAfter(4), 1) << "the second loop starts over";
    Step(9);
    EXPECT_EQ(Heard(), "out4 call4 out4 call4 done12 ");
    EXPECT_FALSE(out->IsAlive());
}

TEST_F(TweensTest, ASequenceOutlivesATargetAndGrowsWhileItPlays)
{
    GameObject& other = GameObject::Create("other");
    auto sequence = Tweens::NewSequence(), inner = Tweens::NewSequence();
    auto orphan = TweenWorldPosition(other.Transform(), {1, 0, 0}, 1), endless = MoveTo(2, 1);
    orphan->OnComplete(Note("orphan"));
    endless->SetLoops(Tween::Endless);
    inner->Append(orphan);
    inner->Append(endless);
    sequence->Append(inner);
    sequence->AppendCallback([&] { sequence->Append(MoveTo(6, 1)); });
    sequence->OnComplete(Note("done"));
    Step(0.5f);
    DestroyNow(&other);
    EXPECT_EQ(XAfter(1), 1);
    // The orphan keeps its second and the endless tween counts as one loop, so the callback comes
    // at 2 s; half a second later x is halfway from 2 to 6.
    EXPECT_EQ(XAfter(1), 4);
    sequence->Kill(true);
    EXPECT_EQ(Heard(), "done6 ");
}

TEST_F(TweensTest, RotationsGoTheShortWayOrByAnyAngle)
{
    Transform& transform = object->Transform();
    transform.SetEulerAngles({0, 20, 0});
    // From 20 to 300 the short way is 80 down through 0, so half of it ends at 340. The local turn
    // isn't shortened: an eighth of 720 is 90.
    TweenWorldRotation(transform, {0, 300, 0}, 1)->ease = Ease::Linear;
    Step(0.5f);
    EXPECT_NEAR(transform.EulerAngles().y, 340, 1e-2);
    Step(0.5f);
    TweenLocalTurn(transform, {0, 0, 720}, 1)->ease = Ease::Linear;
    Step(0.125f);
    EXPECT_EQ(transform.Rotation(), Quaternion::Euler(0, 300, 90));
}

TEST_F(TweensTest, AShakeSwingsBothWaysWithinItsStrengthAndEndsWhereItBegan)
{
    object->SetPosition({10, 1, 0});
    TweenShakePosition(object->Transform(), {{2, 0, 0}}, 1)->ease = Ease::Linear;
    float least = 10, most = 10;
    for (int frame = 0; frame < 100; ++frame) {
        least = std::min(least, XAfter(0.01f));
        most = std::max(most, X());
        EXPECT_EQ(object->Position().y, 1);
    }
    // The bounds keep x within 2 of the start, give or take 0.01, and ask for a swing of about 1.5
    // at least to each side.
    EXPECT_NEAR(least, 8.25f, 0.26f);
    EXPECT_NEAR(most, 11.75f, 0.26f);
    EXPECT_EQ(X(), 10);
}

}   // namespace
}   // namespace engine
