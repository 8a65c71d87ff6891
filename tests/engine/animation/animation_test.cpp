/*
 * Checks how clips turn time into poses, field values and events, first sampled directly, then
 * through Animation with its layers and wrap modes, and at last through Animator with fades, root
 * motion and mirroring. The tests build clips from straight curves of one second, so that the
 * expected numbers can be worked out by hand. Time moves by Advance, or by whole frames where
 * events are heard.
 */
#include "engine/animation/animation.h"
#include "engine/animation/animator.h"
#include "engine/core/core.h"
#include "engine/core/frame.h"
#include "engine/core/scene/scene.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

// Stands for a script component that clips reach by name: two fields directly, `glow` through a
// getter and a setter, and a method that collects the texts of events in the order of their
// arrival.
struct Lamp final : Component
{
    static void Describe(ClassRecord<Lamp>& c)
    {
        c.Field("power", &Lamp::power).Field("color", &Lamp::color);
        c.Property(
            "glow", [](Lamp& lamp) { return lamp.glow; }, [](Lamp& lamp, Color value) { lamp.glow = value; });
        c.Method("Hear", [](Lamp& lamp, const std::string& text) { lamp.heard += text; });
    }
    float power = 0;
    Color color{1, 1, 1, 1}, glow{1, 1, 1, 1};
    std::string heard;
};

// The curve lasts 1 s, so at time t it gives from + (to - from) * t, and seconds equal normalized
// time.
ClipCurve Line(std::string path, std::string field, float from, float to)
{
    return {std::move(path), std::move(field), Curve::Linear({{0, from}, {1, to}})};
}

AssetRef<AnimationClip> Clip(std::vector<ClipCurve> curves, WrapMode wrapMode = WrapMode::Default)
{
    auto clip = Make<AnimationClip>();
    clip->SetName("clip");
    clip->SetCurves(std::move(curves));
    clip->wrapMode = wrapMode;
    return clip;
}

class AnimationTest : public testing::Test
{
protected:
    static void SetUpTestSuite()
    {
        DescribeCore(Registry::Instance());
        DescribeAnimation(Registry::Instance());
        Registry::Instance().Class<Lamp>();
    }
    void SetUp() override
    {
        // Tests that loop over cases call SetUp again. The scene must be emptied here, and objects
        // of the case before must not be used afterwards.
        Scene::Clear();
        model = &GameObject::Create("model");
    }

    /// The states are called "a", "b", ...
    Animator& AddAnimator(const std::vector<AssetRef<AnimationClip>>& clips)
    {
        controller = Make<AnimatorController>();
        AnimatorLayer& layer = controller->layers.emplace_back();
        for (const auto& clip : clips)
            layer.states.push_back({std::string(1, static_cast<char>('a' + layer.states.size())), clip});
        auto& animator = model->Add<Animator>();
        animator.SetController(controller);
        return animator;
    }
    float X() const { return model->Position().x; }

    GameObject* model = nullptr;
    AssetRef<AnimatorController> controller;
};

TEST_F(AnimationTest, AClipGivesWhatItsCurvesGive)
{
    // Keys at other times in each lane, a late start, a jump; z has no curve.
    const Curve x({{0, 1, 0, 5}, {0.3f, -2, 1, -4}, {0.35f, 0, 9, 9}, {2, 4, -3, 0}});
    const Curve y({{0.5f, 3, 0, 2}, {1, 5}, {1, -5}, {1.7f, 0, 1, 1}});
    const auto clip =
        Clip({{"", "localPosition.x", x}, {"", "localPosition.y", y}, Line("nowhere", "localScale.x", 0, 1)});
    EXPECT_EQ(clip->Length(), 2);
    model->SetPosition({0, 0, 7});
    // The range begins before the first key and ends after the last. The step of 1/64 is exact in
    // binary, so a sample falls right on the jump at 1 s.
    for (float time = -0.25f; time < 2.5f; time += 1.0f / 64) {
        clip->SampleAnimation(*model, time);
        EXPECT_LT(Distance(model->Position(), {x.Evaluate(time), y.Evaluate(time), 7}), 1e-4f) << time;
    }
}

TEST_F(AnimationTest, WrapModesGiveTheirPosesAndEvents)
{
    // Seven frames of 0.25 s make 1.75 s. Loop gives 1.75 - 1 = 0.75, and backwards 2 - 1.75 =
    // 0.25. PingPong comes back to the same 0.25 and hears the event at the turn once. Once and
    // ClampForever both end on the last pose and differ in IsPlaying.
    const struct
    {
        WrapMode wrapMode;
        float speed, x;
        bool isPlaying;
        const char* heard;
    } cases[] = {{WrapMode::Once, 1, 1, false, "<m>"},
                 {WrapMode::ClampForever, 1, 1, true, "<m>"},
                 {WrapMode::Loop, 1, 0.75f, true, "<m><m"},
                 {WrapMode::Loop, -1, 0.25f, true, ">m<>m"},
                 {WrapMode::PingPong, 1, 0.25f, true, "<m>m"}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.heard);
        SetUp();
        const auto clip = Clip({Line("", "localPosition.x", 0, 1)}, c.wrapMode);
        clip->SetEvents({{0.5f, "Hear", "m"}, {0, "Hear", "<"}, {1, "Hear", ">"}});
        Lamp& lamp = model->Add<Lamp>();
        // The clip is set in the initializer, so it is there when the component wakes; the test
        // makes no call to Play.
        auto& animation = static_cast<Animation&>(
            model->Add(ClassOf<Animation>(), [&](Component& a) { static_cast<Animation&>(a).clip = clip; }));
        animation.State("clip")->speed = c.speed;
        for (int frame = 0; frame < 7; ++frame)
            Frame::Run(0.25);
        EXPECT_NEAR(X(), c.x, 1e-5);
        EXPECT_EQ(animation.IsPlaying(), c.isPlaying);
        EXPECT_EQ(lamp.heard, c.heard);
    }
}

TEST_F(AnimationTest, LayersDriveComponentFields)
{
    Lamp& lamp = model->Add<Lamp>();
    auto& animation = model->Add<Animation>();
    animation.AddClip(Clip({Line("", "power", 5, 7)}), "more");
    animation.AddClip(Clip({Line("", "color.g", 0, 0)}), "dark");
    animation.AddClip(Clip({Line("", "power", 0, 8), Line("", "color.g", 0, 1), Line("", "glow.a", 1, 0)}), "base");
    animation.State("more")->layer = 2;
    animation.State("more")->blendMode = AnimationBlendMode::Additive;
    animation.State("dark")->layer = 1;
    for (const char* name : {"more", "dark", "base"})
        animation.Play(name);
    lamp.color.r = 0.5f;
    animation.Advance(0.25f);
    // "base" gives 8 * 0.25 = 2. The additive clip adds its change since its start, 5.5 - 5 = 0.5,
    // and not its full value.
    EXPECT_NEAR(lamp.power, 2.5f, 1e-5);
    // "dark" lies on a higher layer and replaces the green of "base" by 0. Red has no curve and
    // keeps the 0.5 set by hand.
    EXPECT_EQ(lamp.color.ToVector(), (Vector4{0.5f, 0, 1, 1}));
    EXPECT_EQ(lamp.glow.ToVector(), (Vector4{1, 1, 1, 0.75f}));

    animation.Play("dark", PlayMode::StopAll);
    lamp.power = 20;
    animation.Advance(0.25f);
    EXPECT_FALSE(animation.IsPlaying("base"));
    EXPECT_EQ(lamp.power, 20) << "what no playing clip moves is left alone";
}

TEST_F(AnimationTest, AFadeThatIsBrokenOffGoesOnFromItsPose)
{
    Animator& animator =
        AddAnimator({Clip({Line("", "localPosition.x", 0, 0), Line("", "localPosition.y", 4, 4)}),
                     Clip({Line("", "localPosition.x", 8, 8)}), Clip({Line("", "localPosition.x", 20, 20)})});
    animator.CrossFade("b", 0.5f);
    animator.Advance(0.25f);
    EXPECT_EQ(model->Position(), (Vector3{4, 2, 0})) << "what only the old clip moves fades to its rest";
    EXPECT_TRUE(animator.CurrentState().IsName("a") && animator.NextState().IsName("b"));
    animator.CrossFade(HashText("c"), 1);
    animator.Advance(0.25f);
    // The new fade starts from the pose reached, (4, 2): x is 4 + (20 - 4) / 4 = 8 and y is 2 - 2
    // / 4 = 1.5.
    EXPECT_EQ(model->Position(), (Vector3{8, 1.5f, 0}));
    animator.Advance(1);
    EXPECT_EQ(X(), 20);
    // The state's time ran on during the fade: 0.25 + 1 s in a clip of 1 s.
    EXPECT_EQ(animator.CurrentState().normalizedTime, 1.25f);

    animator.ShowClip(Clip({Line("", "localPosition.x", 0, 2)}), 0.5f);
    animator.Advance(1);
    EXPECT_NEAR(X(), 1, 1e-5);

    // The hash 0 means the current state, which starts anew.
    animator.Play(0);
    EXPECT_TRUE(animator.CurrentState().IsName("c") && animator.CurrentState().normalizedTime == 0);
    // Switching the object off and on takes the animator back to its first state.
    model->SetActive(false);
    model->SetActive(true);
    EXPECT_TRUE(animator.CurrentState().IsName("a"));

    // The controller loses its states under it.
    animator.CrossFade("c", 1);
    controller->layers[0].states.clear();
    animator.Advance(0.5f);
    EXPECT_EQ(animator.CurrentState().nameHash, 0);
}

TEST_F(AnimationTest, RootMotionGoesOnOverTheEndOfALoop)
{
    Animator& animator = AddAnimator({Clip({Line("", "rootMotion.z", 0, 2)}, WrapMode::Loop)});
    model->Transform().SetEulerAngles({0, 90, 0});
    animator.Advance(0.75f);
    EXPECT_EQ(X(), 0);
    animator.applyRootMotion = true;
    animator.Advance(0.5f);
    // The time goes from 0.75 to 1.25 s: 2 * 0.25 before the loop's end and 2 * 0.25 after it make
    // 1. The bare difference of the two curve values would be 0.5 - 1.5 = -1. The turn by 90
    // degrees sends motion along z to x.
    EXPECT_NEAR(X(), 1, 1e-5);
}

TEST_F(AnimationTest, MirroringReflectsTheModelWhateverTheAxesOfItsBones)
{
    const struct
    {
        const char *left, *right;
        bool isPair;
    } cases[] = {{"LeftArm", "RightArm", true},
                 {"Bip L Hand", "Bip R Hand", true},
                 {"hand.l", "hand.r", true},
                 {"RArm", "LArm", true},
                 {"lock", "rock", false}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.left);
        SetUp();
        GameObject& spine = GameObject::Create("spine", model);
        spine.Transform().SetLocalEulerAngles({10, 70, 90});
        auto addArm = [&](const char* name, float x, const Vector3& axes) -> GameObject& {
            GameObject& arm = GameObject::Create(name, &spine);
            arm.Transform().SetPositionAndRotation({x, 1, 0}, Quaternion::Euler(axes));
            GameObject& tip = GameObject::Create("tip", &arm);
            // The tip lies away from the joint, so its position also shows whether the arm's
            // rotation is mirrored.
            tip.SetPosition({3 * x, 2, 1});
            return tip;
        };
        GameObject &left = addArm(c.left, -1, {20, 30, 40}), &right = addArm(c.right, 1, {-80, 5, 160});
        const std::string arm = std::string("spine/") + c.left;
        Animator& animator =
            AddAnimator({Clip({Line("spine", "localEulerAngles.y", 30, 30), Line(arm, "localEulerAngles.x", 75, 75),
                               Line(arm, "localPosition.z", 2, 2)})});
        controller->layers[0].states[0].mirrorParameter = "Mirror";
        animator.Advance(0);
        const Vector3 l = left.Position(), r = right.Position();
        animator.SetBool("Mirror", true);
        animator.Advance(0);
        // In a pair, either tip goes to where the other one was, with x negated. "lock" and "rock"
        // also differ just in l and r, but are no pair, so their tips stay.
        EXPECT_LT(Distance(right.Position(), c.isPair ? Scale(l, {-1, 1, 1}) : r), 1e-4f);
        EXPECT_LT(Distance(left.Position(), c.isPair ? Scale(r, {-1, 1, 1}) : l), 1e-4f);
    }
}

}   // namespace
}   // namespace engine
