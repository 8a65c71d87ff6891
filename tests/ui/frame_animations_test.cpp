/*
 * Plays three kinds of frame animation and compares their whole course with a short string. The
 * sprites are 1, 2 and 3 wide, so that Watch can read the index from the image's width after each
 * frame; the animation of game objects is read from which of them are active. The time scale is
 * shared by the tests, so TearDown puts it back to 1.
 */
#include "ui/widgets_test.h"

namespace ui {
namespace {

class FrameAnimationsTest : public WidgetsTest
{
protected:
    void SetUp() override
    {
        WidgetsTest::SetUp();
        image = &AddImage({0, 0, 50, 50});
        for (int width = 1; width <= 3; ++width)
            sprites.push_back(Make<Sprite>(Make<Texture2D>(width, 1)));
    }
    void TearDown() override { Time::SetScale(1); }

    /// What the image shows after each of so many frames of 1/8 s: the index by its native width, or "-".
    std::string Watch(int frames) const
    {
        std::string shown;
        for (int i = 0; i < frames; ++i) {
            Frame::Run(0.125);
            shown += image->IsEnabled() ? ToText(image->GetRectTransform().Size().x - 1) : "-";
        }
        return shown;
    }

    Image* image = nullptr;
    std::vector<AssetRef<Sprite>> sprites;
};

TEST_F(FrameAnimationsTest, ASpriteAnimationLoopsSleepsAndPlaysBackwards)
{
    // At 5 per second a sprite is due after 0.2 s, which takes two frames of 0.125 s; the rest
    // isn't carried over, so each index shows twice. A sleep of 0.5 s hides the image for four
    // frames. A negative rate runs from the last sprite to the first.
    const struct
    {
        int framerate;
        bool loop;
        float sleepTime;
        const char* shown;
    } cases[] = {{10, true, 0, "012012012"},  {5, true, 0, "001122001"},    {10, true, 0.5f, "012----01"},
                 {-10, true, 0, "210210210"}, {-10, false, 0, "210000000"}, {0, true, 0, "000000000"}};
    // The animations must run all the same, as they ignore the time scale by default.
    Time::SetScale(0);
    for (const auto& c : cases) {
        auto& animation = AddTo<QGUISpriteAnimation>(*image);
        animation.frames = sprites;
        animation.framerate = c.framerate;
        animation.loop = c.loop;
        animation.sleepTime = c.sleepTime;
        EXPECT_EQ(Watch(9), c.shown);
        EXPECT_EQ(animation.isPlaying(), c.loop);
        DestroyNow(&animation);
    }
}

TEST_F(FrameAnimationsTest, ASpriteAnimationGoesOnAfterAPauseAndStartsOverAfterItsEnd)
{
    auto& animation = AddTo<QGUISpriteAnimation>(*image);
    animation.frames = sprites;
    animation.loop = animation.ignoreTimeScale = false;
    EXPECT_EQ(Watch(2), "01");
    animation.Pause();
    EXPECT_EQ(Watch(2), "11");
    animation.Play();
    EXPECT_EQ(Watch(3), "222");
    animation.Play();
    Time::SetScale(0);
    EXPECT_EQ(Watch(2), "00");
}

TEST_F(FrameAnimationsTest, AFrameAnimationStepsAfterMoreThanItsShareOfTheSeconds)
{
    image->Object().SetActive(false);
    auto& animation = AddTo<FrameAnimation>(*image);
    animation.SpriteFrames = sprites;
    animation.Seconds = 1.5f;
    animation.Count = 6;
    animation.AutoPlay = true;
    animation.SetSprite(0);
    image->Object().SetActive(true);
    // The share is Seconds / Count = 0.25 s. Two frames make just 0.25, which isn't more, so the
    // third one steps and the timer begins at 0 again.
    EXPECT_EQ(Watch(12), "001112222222");
    EXPECT_FALSE(animation.IsPlaying);
    animation.Loop = true;
    animation.PlayReverse();
    EXPECT_EQ(Watch(9), "221110002");
    animation.Rewind();
    EXPECT_EQ(Watch(3), "001");
    animation.Stop();
    EXPECT_EQ(Watch(4), "0000");
    EXPECT_THROW(animation.SetSprite(3), std::out_of_range);
}

TEST_F(FrameAnimationsTest, AnObjectAnimationShowsOneObjectAtATime)
{
    GameObject &a = GameObject::Create("a"), &b = GameObject::Create("b");
    auto& animation = AddTo<UIGameObjectAnimation>(*image);
    animation.frames = {&a, &b, nullptr};
    animation.framerate = 10;
    std::string shown;
    for (int frame = 0; frame < 7; ++frame) {
        animation.framerate = frame < 5 ? 10 : -10;
        Frame::Run(0.125);
        shown += std::string(a.IsActive() ? "a" : "") + (b.IsActive() ? "b" : "") + ",";
    }
    // The first frame leaves both as they were, the null entry shows nothing, and the negative
    // rate goes from b back to a and round to the null entry.
    EXPECT_EQ(shown, "ab,b,,a,b,a,,");
}

}   // namespace
}   // namespace ui
