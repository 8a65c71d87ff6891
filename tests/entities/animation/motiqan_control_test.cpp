// What of the driver only C++ reaches; tests/drive/animation has the rest.

#include "entities/animation/motiqan_control.h"

#include "entities/entities_test.h"

namespace entities {
namespace {

// A model with two hands, of which the clips move only the left. Whatever lifts the right hand is
// therefore the work of mirroring.
class MotiqanControlTest : public EntitiesTest
{
protected:
    /// Each clip takes a second to lift the left hand from its first height to its second.
    void SetUp() override
    {
        GameObject& model = GameObject::Create("model");
        left = &GameObject::Create("hand_l", &model);
        right = &GameObject::Create("hand_r", &model);
        model.Add<Animator>();
        driver = &model.Add<MotiqanControl>();
        auto add = [&](const char* name, float from, float to, WrapMode wrapMode) {
            auto clip = Make<AnimationClip>();
            // The path is the child's name below the model, and the two keys make the height run
            // evenly: "lift" is at 2 after a quarter of a second.
            clip->SetCurves({{"hand_l", "localPosition.y", Curve::Linear({{0, from}, {1, to}})}});
            driver->AddClip(clip.Get(), name, 1, wrapMode);
        };
        // The clip added first is the default one, which plays without a call and takes over when
        // another ends.
        add("idle", 2, 2, WrapMode::Loop);
        add("lift", 0, 8, WrapMode::Default);
        Frame::Run(0);
    }

    // The heights of the left and the right hand, in this order.
    Vector2 Hands() const { return {left->Position().y, right->Position().y}; }

    GameObject *left = nullptr, *right = nullptr;
    MotiqanControl* driver = nullptr;
};

TEST_F(MotiqanControlTest, WhatFadesOutKeepsItsSide)
{
    EXPECT_EQ(Hands(), (Vector2{2, 0})) << "the first clip plays from the start";
    driver->Play("idle");
    driver->SetMirror(true);
    EXPECT_EQ(Hands(), (Vector2{0, 2}));
    driver->CrossFade("lift", 0.5f, 0, false);
    Frame::Run(0.25);
    // Halfway through the fade both clips weigh 0.5: "idle" is still mirrored with (0, 2), "lift"
    // is at (2, 0) after 0.25 s, and their mean is (1, 1).
    EXPECT_EQ(Hands(), (Vector2{1, 1}));
    // The second argument is the least weight that counts as playing, and 0.5 itself is enough.
    EXPECT_TRUE(driver->IsPlaying("idle", 0.5f));
    EXPECT_FALSE(driver->IsPlaying("idle", 0.6f));
}

TEST_F(MotiqanControlTest, AFadeOutOfAClipThatRunsBackwardsStartsFromItsPose)
{
    driver->GetAnimationData("lift")->originalSpeed = -1;
    driver->Play("lift");
    Frame::Run(0.25);
    // Backwards from the end, 0.25 s leads to 0.75 of the clip, and 0.75 * 8 is 6.
    EXPECT_EQ(Hands(), (Vector2{6, 0}));
    driver->CrossFade("idle", 0.5f);
    // No time has passed in the fade, so the old pose must still have all the weight.
    EXPECT_EQ(Hands(), (Vector2{6, 0}));
}

TEST_F(MotiqanControlTest, TheProgressStepEndsAndRepeatsClips)
{
    std::string told;
    // The events are static and the listeners hold a reference to the local `told`, so both are
    // cleared before the test returns.
    MotiqanControl::OnAnimationEnd.Add([&](const AnimationEntry& entry) { told += "end " + entry->clipName + ", "; });
    MotiqanControl::OnAnimationLoop.Add([&](const AnimationEntry&) { told += "loop"; });
    driver->overrideAnimatorUpdate = driver->alwaysPlay = true;
    driver->Play("lift");
    driver->SetNormalizedSpeed("lift", 2);
    // At speed 2 the step of 0.25 leads to 0.5 of the clip, a height of 4. The frame after it adds
    // nothing.
    driver->ProUpdate(0.25f);
    Frame::Run(0.25);
    EXPECT_EQ(Hands(), (Vector2{4, 0})) << "only the step moves it";
    // Another 0.6 passes the end: the default clip takes over and "lift" gets its speed of 1 back.
    driver->ProUpdate(0.3f);
    EXPECT_EQ(driver->currentAnimationData, driver->defaultAnimation);
    EXPECT_EQ(driver->GetSpeed("lift"), 1);
    driver->ProUpdate(1);
    EXPECT_EQ(told, "end lift, loop");
    EXPECT_EQ(driver->GetCurrentClipPlayCount(), 1);
    MotiqanControl::OnAnimationEnd.Clear();
    MotiqanControl::OnAnimationLoop.Clear();
}

TEST_F(MotiqanControlTest, AClipThatPlaysCanBeMadeToLoop)
{
    driver->Play("lift");
    driver->SetWrapMode("lift", WrapMode::Loop);
    for (int quarter = 0; quarter < 5; ++quarter)
        Frame::Run(0.25);
    // Five quarters are one round and 0.25 more, so the height is 2 again and not the 8 of the
    // clip's end.
    EXPECT_EQ(Hands(), (Vector2{2, 0}));
}

TEST_F(MotiqanControlTest, AMissingBaseControllerIsAnError)
{
    // Without a controller the driver has to load one by its name, which fails when a clip is
    // played.
    driver->controller = nullptr;
    driver->rtAnimControllerName = "nowhere";
    EXPECT_THROW(driver->Play("lift"), std::runtime_error);
}

}   // namespace
}   // namespace entities
