#pragma once

#include "engine/canvas/graphics/image.h"

// Animations that show one frame after the other, and at most one new frame in each frame of the client.
namespace ui {

using namespace engine;

/// Beside an image: shows its sprites at a frame rate. It plays while it is enabled.
class QGUISpriteAnimation final : public Component
{
public:
    static void Describe(ClassRecord<QGUISpriteAnimation>& c);

    bool isPlaying() const { return IsEnabled(); }
    /// Goes on; one that has played to its end starts again.
    void Play();
    void Pause() { SetEnabled(false); }
    /// Shows the first frame, or the last when it plays backwards.
    void ResetToBeginning();
    /// `val` wrapped into 0 to `max` - 1; 0 when `max` is 0 or less.
    static int RepeatIndex(int val, int max) { return max > 0 ? (val % max + max) % max : 0; }

    std::vector<AssetRef<Sprite>> frames;
    int framerate = 20;           // frames a second; negative plays backwards, 0 stands still
    bool _setNativeSize = true;   // the image takes the size of each sprite
    bool ignoreTimeScale = true;
    bool loop = true;
    float sleepTime = 0;   // seconds between two loops, in which the image is hidden

private:
    void Start() override;
    void Update(float dt) override;

    int Count() const { return static_cast<int>(frames.size()); }
    int FirstIndex() const { return framerate < 0 ? Count() - 1 : 0; }
    int NextIndex() const { return m_index + (framerate > 0 ? 1 : -1); }
    bool IsAtEnd() const { return NextIndex() < 0 || NextIndex() >= Count(); }
    void ShowFrame();

    Handle<Image> m_image;
    int m_index = 0;
    float m_due = 0;     // the time of the next frame
    float m_slept = 0;   // seconds
};

/// Beside an image: shows its sprites, each at its own size, in game time.
class FrameAnimation final : public Component
{
public:
    static void Describe(ClassRecord<FrameAnimation>& c);

    int FrameCount() const { return static_cast<int>(SpriteFrames.size()); }
    void Play() { IsPlaying = Foward = true; }
    void PlayReverse();
    void Pause() { IsPlaying = false; }
    void Resume() { IsPlaying = true; }
    /// Both show frame 0; `Rewind` then plays forwards.
    void Stop();
    void Rewind();
    /// Throws when there is no such frame, or no image.
    void SetSprite(int index);

    std::vector<AssetRef<Sprite>> SpriteFrames;
    float Seconds = 3;   // for `Count` frames; both are read when it is created
    int Count = 1;
    bool Foward = true;
    bool AutoPlay = false;
    bool Loop = false;
    bool IsPlaying = false;

private:
    void Created() override;
    void Start() override;
    void Update(float dt) override;

    int m_frame = 0;
    float m_gathered = 0;   // seconds since the last change
    float m_secondsPerFrame = 0.02f;
};

/// Keeps one of its objects active at a time, round and round.
class UIGameObjectAnimation final : public Component
{
public:
    static void Describe(ClassRecord<UIGameObjectAnimation>& c);

    std::vector<Handle<GameObject>> frames;
    float framerate = 1;   // steps a second; negative steps backwards, 0 stands still
    bool ignoreTimeScale = true;

private:
    void Start() override;
    void Update(float dt) override;

    int m_index = 0;
    float m_due = 0;   // the time of the next step
};

}   // namespace ui
