#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/core/classes/value.h"
#include "engine/tweens/ease.h"

#include <vector>

namespace engine {

/// Something that plays over time, in loops, and then ends. tweens.h makes them.
///
/// A callback may kill, complete or make any tween, its own too; what it throws is logged. After the end every
/// operation does nothing.
class Tween
{
public:
    using Callback = std::function<void()>;
    static constexpr int Endless = -1;

    static void Describe(ClassRecord<Tween>& c);

    Tween(const Tween&) = delete;
    Tween& operator=(const Tween&) = delete;
    virtual ~Tween() = default;

    /// Neither complete nor killed. One in a sequence lives as long as the sequence.
    bool IsAlive() const { return m_isAlive; }
    /// With `complete` it first plays to its end, callbacks included, unless it is endless. Otherwise it stays where it
    /// is, and its callbacks are released uncalled.
    void Kill(bool complete = false);

    /// 0 counts as 1, less is endless. Fixed once it is in a sequence.
    void SetLoops(int count);
    /// Each replaces the one before. `OnStep` is called at the end of every loop.
    void OnComplete(Callback callback);
    void OnStep(Callback callback);

    /// Seconds into the present loop. What is set shows with the next step.
    float Position() const { return static_cast<float>(m_position); }
    void SetPosition(float seconds);

    // In a sequence these three have no effect.
    float timeScale = 1;
    bool isBackwards = false;   // it then waits at its start
    bool isUnscaled = false;    // ignores Time::Scale

    // See EaseAt. A sequence's own time is linear.
    float overshoot = DefaultOvershoot;
    float period = 0;

protected:
    /// `seconds` of one loop. With 0 or less it ends at its first step.
    explicit Tween(float seconds);

    /// Shows the state at the playhead. Callbacks are due only while it plays forwards.
    virtual void Show(bool forwards) = 0;
    /// Shows the state before the first loop.
    virtual void ShowStart() = 0;
    virtual void LoopBegins() {}
    virtual void Killed() {}

    double m_duration;       // seconds of one loop
    double m_position = 0;   // seconds into the loop
    std::int64_t m_loop = 0;

private:
    friend class Sequence;
    friend class Tweens;

    /// Seconds. Times that differ by less are the same, so that rounding costs no frame.
    static constexpr double Instant = 1e-6;

    /// One frame of a tween that plays by itself.
    void Step(float scaled, float unscaled)
    {
        const double seconds = (isUnscaled ? unscaled : scaled) * (isBackwards ? -timeScale : timeScale);
        if (!(seconds >= 0 && m_position + seconds < m_duration - Instant))
            return StepOverEdge(seconds);
        m_position += seconds;
        m_isMoving = true;
        Show(true);
        m_isMoving = false;
        if (m_mustComplete)
            Kill(true);
    }
    void StepOverEdge(double seconds);
    /// `seconds` may be infinite unless it is endless.
    void Advance(double seconds, bool calls);
    void Retreat(double seconds);
    void Rewind();
    /// Returns the seconds that are left of `seconds`.
    double SkipLoops(double seconds);
    void EndLoop(bool calls);
    void Call(Callback& callback);
    bool IsEndless() const { return m_loops < 0 && m_duration > 0; }
    int LoopCount() const { return std::max(m_loops, 1); }
    double Elapsed() const { return static_cast<double>(m_loop) * m_duration + m_position; }

    int m_loops = 1;
    bool m_isAlive = true;
    bool m_isNested = false;       // a sequence plays it
    bool m_isAtEnd = false;        // of its last loop
    bool m_isMoving = false;       // its setters or callbacks are running
    bool m_mustComplete = false;   // one of them asked for it

    /// What a frame seldom needs, apart, so that many tweens fit in the cache.
    struct Extras
    {
        Callback onComplete;
        Callback onStep;
        Value id;           // for scripts to tell tweens apart
        ObjectRef target;   // the same; at first what is tweened
    };
    Extras& GetExtras();
    virtual EngineObject* Owner() const { return nullptr; }
    std::unique_ptr<Extras> m_extras;
};

enum class LoopType
{
    Restart,
    Yoyo,         // every second loop plays backwards
    Incremental   // each loop goes on from where the last ended
};

/// A tween of one value. It reads the start value when it begins to play, and is killed when its owner is destroyed.
class Tweener : public Tween
{
public:
    static void Describe(ClassRecord<Tweener>& c) { c.Parent<Tween>(); }

    Ease ease = Ease::Unset;
    LoopType loopType = LoopType::Restart;

protected:
    using Tween::Tween;

    /// At the playhead: 0 at the start value and 1 at the end value; eases and incremental loops go beyond.
    float Progress() const
    {
        const float t = m_position < m_duration ? static_cast<float>(m_position) / static_cast<float>(m_duration) : 1;
        const bool isWayBack = loopType == LoopType::Yoyo && (m_loop & 1);
        const float progress = EaseAt(ease, isWayBack ? 1 - t : t, overshoot, period);
        return loopType == LoopType::Incremental ? static_cast<float>(m_loop) + progress : progress;
    }
};

/// Plays tweens, pauses and callbacks one after the other. Its loops restart.
class Sequence final : public Tween
{
public:
    static void Describe(ClassRecord<Sequence>& c) { c.Parent<Tween>(); }

    Sequence() : Tween(0) {}

    /// The tween no longer plays by itself; an endless one plays one loop. One that has ended or is in a sequence is
    /// ignored. A sequence that is in another takes nothing more.
    void Append(std::shared_ptr<Tween> tween);
    void AppendInterval(float seconds);
    void AppendCallback(Callback callback);

private:
    struct Entry
    {
        std::shared_ptr<Tween> tween;
        double start;   // seconds
        double end;
    };

    void Show(bool forwards) override;
    void ShowStart() override;
    void LoopBegins() override { ShowStart(); }
    void Killed() override;
    void RewindCurrent();

    std::vector<Entry> m_entries;
    std::size_t m_current = 0;   // the first entry that has not ended
    bool m_hasCurrentBegun = false;
};

}   // namespace engine
