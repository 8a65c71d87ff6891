/*
 * Three separate components step through a list of frames, each from its own `Update` and by at
 * most one frame a call. Two swap the sprites of an `Image`, the third switches objects on and
 * off. `QGUISpriteAnimation` and `UIGameObjectAnimation` wait for a clock to pass `m_due`, while
 * `FrameAnimation` adds up the time that has gone by. All of them wrap their index with
 * `RepeatIndex`. The first plays exactly while it is enabled; `FrameAnimation` keeps a flag for
 * that.
 */
#include "ui/widgets/animation/frame_animations.h"

#include "engine/core/frame.h"

namespace ui {

namespace {

float AnimationClock(bool ignoreTimeScale)
{
    return ignoreTimeScale ? Time::UnscaledNow() : Time::Now();
}

}   // namespace

void QGUISpriteAnimation::Describe(ClassRecord<QGUISpriteAnimation>& c)
{
    using A = QGUISpriteAnimation;
    c.Field("frames", &A::frames).Hidden();
    c.Field("framerate", &A::framerate).Hidden();
    c.Field("_setNativeSize", &A::_setNativeSize).Hidden();
    c.Field("ignoreTimeScale", &A::ignoreTimeScale).Hidden();
    c.Field("loop", &A::loop).Hidden();
    c.Field("sleepTime", &A::sleepTime).Hidden();
    // A second name for `framerate`. `m_due` stays as it is, so a new pace counts from the next
    // frame shown.
    c.Computed("framesPerSecond", &A::framerate, [](A& animation, int rate) { animation.framerate = rate; });
}

void QGUISpriteAnimation::Start()
{
    m_index = FirstIndex();
    Play();
}

void QGUISpriteAnimation::Play()
{
    if (frames.empty())
        return;
    // A single run ends by disabling itself on its last frame, so it has to go back to the first
    // one here. One paused midway, or one that loops, goes on from `m_index`.
    if (!IsEnabled() && !loop && IsAtEnd())
        m_index = FirstIndex();
    SetEnabled(true);
    ShowFrame();
}

void QGUISpriteAnimation::ResetToBeginning()
{
    m_index = FirstIndex();
    if (!frames.empty())
        ShowFrame();
}

void QGUISpriteAnimation::Update(float dt)
{
    if (frames.empty())
        return SetEnabled(false);
    if (framerate == 0 || AnimationClock(ignoreTimeScale) <= m_due)
        return;
    if (IsAtEnd() && !loop)
        return SetEnabled(false);

    // Reached at the end only when looping. With a `sleepTime` of 1 and steps of 0.25, four
    // updates hide the image, and the fifth shows it again with the next frame.
    const bool sleeps = IsAtEnd() && sleepTime > m_slept;
    if (m_image)
        m_image->SetEnabled(!sleeps);
    if (sleeps) {
        m_slept += ignoreTimeScale ? Time::UnscaledDelta() : dt;
        return;
    }
    m_slept = 0;
    m_index = NextIndex();
    ShowFrame();
}

void QGUISpriteAnimation::ShowFrame()
{
    // Callers make sure that `frames` isn't empty. The index may be one step outside: of 4 frames,
    // -1 becomes 3 and 4 becomes 0.
    m_index = RepeatIndex(m_index, Count());
    if (!m_image)
        m_image = Object().Get<Image>();
    if (!m_image)
        return SetEnabled(false);
    // The cast avoids an integer division, which would make 1 / 20 zero instead of 0.05 seconds.
    // `std::abs` keeps the time ahead when the rate is negative.
    if (framerate != 0)
        m_due = AnimationClock(ignoreTimeScale) + std::abs(1 / static_cast<float>(framerate));
    m_image->SetSprite(frames[m_index]);
    if (_setNativeSize)
        m_image->SetNativeSize();
}

void FrameAnimation::Describe(ClassRecord<FrameAnimation>& c)
{
    c.Field("SpriteFrames", &FrameAnimation::SpriteFrames).Hidden();
    c.Field("Seconds", &FrameAnimation::Seconds).Hidden();
    c.Field("Count", &FrameAnimation::Count).Hidden();
    c.Field("Foward", &FrameAnimation::Foward).Hidden();
    c.Field("AutoPlay", &FrameAnimation::AutoPlay).Hidden();
    c.Field("Loop", &FrameAnimation::Loop).Hidden();
    c.Field("IsPlaying", &FrameAnimation::IsPlaying).Hidden();
}

void FrameAnimation::Created()
{
    // 3 seconds for a `Count` of 12 give 0.25 seconds each. With 0 the default pace stays.
    if (Count != 0)
        m_secondsPerFrame = Seconds / static_cast<float>(Count);
}

void FrameAnimation::Start()
{
    if (AutoPlay)
        Play();
    else
        Pause();
}

void FrameAnimation::PlayReverse()
{
    IsPlaying = true;
    Foward = false;
}

void FrameAnimation::Stop()
{
    // Comes first because it throws when there is no frame 0; the position and the playing flag
    // are then unchanged.
    SetSprite(0);
    m_frame = 0;
    Pause();
}

void FrameAnimation::Rewind()
{
    Stop();
    Play();
}

void FrameAnimation::SetSprite(int index)
{
    if (index < 0 || index >= FrameCount())
        throw std::out_of_range("FrameAnimation: no frame " + ToText(index) + " on " + ToText(&Object()));
    Image* image = Object().Get<Image>();
    if (!image)
        throw std::logic_error("FrameAnimation: an Image was expected on " + ToText(&Object()));
    image->SetSprite(SpriteFrames[index]);
    image->SetNativeSize();
}

void FrameAnimation::Update(float dt)
{
    if (!IsPlaying || SpriteFrames.empty())
        return;
    m_gathered += dt;
    if (m_gathered <= m_secondsPerFrame)
        return;
    // The surplus is dropped, so a long frame moves on by one sprite only.
    m_gathered = 0;
    const int next = m_frame + (Foward ? 1 : -1);
    if (!Loop && (next < 0 || next >= FrameCount()))
        return Pause();
    m_frame = QGUISpriteAnimation::RepeatIndex(next, FrameCount());
    SetSprite(m_frame);
}

void UIGameObjectAnimation::Describe(ClassRecord<UIGameObjectAnimation>& c)
{
    c.Field("frames", &UIGameObjectAnimation::frames).Hidden();
    c.Field("framerate", &UIGameObjectAnimation::framerate).Hidden();
    c.Field("ignoreTimeScale", &UIGameObjectAnimation::ignoreTimeScale).Hidden();
}

void UIGameObjectAnimation::Start()
{
    // Nothing is switched here; until the first step the objects stay as they are.
    if (framerate > 0)
        m_due = AnimationClock(ignoreTimeScale) + 1 / framerate;
}

void UIGameObjectAnimation::Update(float)
{
    const float now = AnimationClock(ignoreTimeScale);
    if (framerate == 0 || frames.empty() || now <= m_due)
        return;
    const int count = static_cast<int>(frames.size());
    m_index = QGUISpriteAnimation::RepeatIndex(m_index + (framerate > 0 ? 1 : -1), count);
    m_due = now + std::abs(1 / framerate);
    for (const Handle<GameObject>& frame : frames) {
        // Compares objects, not positions, so one that is listed twice stays active at both of its
        // turns.
        if (frame)
            frame->SetActive(frame == frames[m_index]);
    }
}

}   // namespace ui
