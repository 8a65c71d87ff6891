/*
 * Keeps the list of tweens that play by themselves and moves each of them once a frame. New tweens
 * join the list through Play, and Step drops those that have ended or have gone into a sequence,
 * which then holds and drives them. A delayed call is a tween that shows nothing and only
 * completes.
 */
#include "engine/tweens/tweens.h"

#include "engine/core/frame.h"
#include "engine/core/log.h"

namespace engine {

namespace {

class PlainTweener final : public Tweener
{
public:
    PlainTweener(float seconds, std::function<void(float)> apply) : Tweener(seconds), m_apply(std::move(apply)) {}

private:
    void Show(bool) override { Apply(Progress()); }
    void ShowStart() override { Apply(0); }
    void Apply(float progress)
    {
        // Empty for a delayed call.
        if (m_apply)
            m_apply(progress);
    }

    std::function<void(float)> m_apply;
};

}   // namespace

std::vector<std::shared_ptr<Tween>>& Tweens::Playing()
{
    static auto& playing = *new std::vector<std::shared_ptr<Tween>>;   // never ends: callbacks hold script values
    return playing;
}

std::shared_ptr<Tweener> Tweens::Float(float start, float end, float seconds, std::function<void(float)> set)
{
    return Play(std::make_shared<PlainTweener>(seconds, [start, end, set = std::move(set)](float progress) {
        if (const float value = Between(start, end, progress); IsNumber(value))
            set(value);
    }));
}

std::shared_ptr<Tween> Tweens::DelayedCall(float seconds, Tween::Callback callback)
{
    auto tween = Play(std::make_shared<PlainTweener>(seconds, nullptr));
    tween->OnComplete(std::move(callback));
    return tween;
}

void Tweens::Step(float scaledSeconds, float unscaledSeconds)
{
    std::vector<std::shared_ptr<Tween>>& playing = Playing();
    auto playsByItself = [](const Tween& tween) { return tween.m_isAlive && !tween.m_isNested; };
    bool hasLeavers = false;
    // The count is taken beforehand, so tweens that callbacks add wait for the next frame. Access
    // is by index because such an addition may move the list's storage.
    for (std::size_t i = 0, count = playing.size(); i < count; ++i) {
        Tween& tween = *playing[i];
        try {
            if (playsByItself(tween))
                tween.Step(scaledSeconds, unscaledSeconds);
        } catch (const std::exception& exception) {   // of a setter, which would throw in every frame
            Log::Exception(exception);
            tween.Kill();
        }
        hasLeavers |= !playsByItself(tween);
    }
    // Removed only after the loop, so that no index shifts under it. A tween killed after its turn
    // may stay until a later frame, where it is passed over.
    if (hasLeavers)
        std::erase_if(playing, [&](const std::shared_ptr<Tween>& tween) { return !playsByItself(*tween); });
}

void DescribeTweens(Registry& registry)
{
    registry.Class<Tween>();
    registry.Class<Tweener>();
    registry.Class<Sequence>();
    Frame::On(Phase::Tweens, [] { Tweens::Step(Time::Delta(), Time::UnscaledDelta()); });
}

}   // namespace engine
