/*
 * Moves a playhead through the loops of a tween and shows the state there, calling back on the
 * way. Step deals with a frame that stays inside the loop; the others come to StepOverEdge, which
 * passes them to Advance, loop by loop with callbacks, or to Retreat, one jump without them. A
 * Sequence is itself a tween, and its Show drives its entries through the same two methods. While
 * setters or callbacks run, m_isMoving is set, and a request to complete waits in m_mustComplete
 * until they have returned.
 */
#include "engine/tweens/tween.h"

#include "engine/core/log.h"
#include "engine/tweens/tweens.h"

#include <limits>

namespace engine {

namespace {

constexpr double forever = std::numeric_limits<double>::infinity();
// Bounds on the work of a frame, whatever the duration and the time scale.
constexpr double longestStep = 1e4;   // seconds
constexpr double mostLoopsInAStep = 1000;

/// Not-a-number gives 0.
double ToDuration(float seconds)
{
    // Not-a-number fails the comparison. The threshold keeps a duration either 0 or well above
    // Instant.
    return seconds > 1e-5f ? std::min(seconds, 1e9f) : 0;
}

}   // namespace

void Tween::Describe(ClassRecord<Tween>& c)
{
    c.Computed("position", &Tween::Position, &Tween::SetPosition);
    c.Field("timeScale", &Tween::timeScale);
    c.Field("isBackwards", &Tween::isBackwards);
    c.Field("overshoot", &Tween::overshoot);
    c.Field("period", &Tween::period);
    c.Computed(
        "id", [](Tween& tween) { return tween.GetExtras().id; },
        [](Tween& tween, Value id) { tween.GetExtras().id = tween.m_isAlive ? std::move(id) : Value(); });
    c.Computed(
        "target", [](Tween& tween) { return tween.GetExtras().target; },
        [](Tween& tween, ObjectRef target) { tween.GetExtras().target = tween.m_isAlive ? target : nullptr; });
    c.Method("Kill", &Tween::Kill);
}

Tween::Tween(float seconds) : m_duration(ToDuration(seconds)) {}

Tween::Extras& Tween::GetExtras()
{
    if (!m_extras) {
        m_extras = std::make_unique<Extras>();
        if (m_isAlive && Owner())
            m_extras->target = ObjectRef::Weak(Owner());
    }
    return *m_extras;
}

void Tween::Kill(bool complete)
{
    if (complete && m_isAlive && !IsEndless()) {
        // If a step is in progress, this is only a note: whoever moves the tween calls Kill(true)
        // again afterwards.
        m_mustComplete = true;
        if (m_isMoving)
            return;
        Advance(forever, true);
    }
    if (!std::exchange(m_isAlive, false))
        return;
    // Emptied, not freed: Call may hold a reference into it while a callback runs.
    if (m_extras)
        *m_extras = {};
    Killed();
}

void Tween::SetLoops(int count)
{
    if (!m_isNested)
        m_loops = count;
}

void Tween::OnComplete(Callback callback)
{
    if (m_isAlive && (callback || m_extras))
        GetExtras().onComplete = std::move(callback);
}

void Tween::OnStep(Callback callback)
{
    if (m_isAlive && (callback || m_extras))
        GetExtras().onStep = std::move(callback);
}

void Tween::SetPosition(float seconds)
{
    if (m_isAlive && !m_isNested && !std::isnan(seconds))
        m_position = std::clamp<double>(seconds, 0, m_duration);
}

void Tween::StepOverEdge(double seconds)
{
    seconds = std::isnan(seconds) ? 0 : std::clamp(seconds, -longestStep, longestStep);
    // Without a duration it goes forwards even when played backwards, since Retreat divides by the
    // duration.
    if (seconds < 0 && m_duration > 0)
        Retreat(-seconds);
    else
        Advance(std::max(seconds, 0.0), true);
    if (m_mustComplete)
        Kill(true);
}

void Tween::Advance(double seconds, bool calls)
{
    m_isMoving = true;
    seconds = SkipLoops(seconds);
    while (m_isAlive && !m_isAtEnd) {
        // With a duration of 1, a position of 0.75 and 0.5 seconds to go, the end is shown first
        // and 0.25 is left; EndLoop begins the next loop, which stops at 0.25.
        const double rest = m_duration - m_position;
        if (seconds < rest - Instant) {
            m_position += seconds;
            Show(calls);
            break;
        }
        seconds = std::max(seconds - rest, 0.0);
        m_position = m_duration;
        Show(calls);
        if (m_isAlive && m_position >= m_duration)   // unless a callback has made it longer
            EndLoop(calls);
        if (seconds == forever && IsEndless())   // a callback has made it so
            break;
    }
    m_isMoving = false;
    // A nested one stays alive at its end, so that its sequence can rewind it.
    if (m_isAtEnd && !m_isNested)
        Kill();
}

double Tween::SkipLoops(double seconds)
{
    // Loops beyond the bound are counted, but neither shown nor called back. For an endless tween
    // of 0.125 seconds, a step of 200 is 1600 loops: 600 are skipped and 125 seconds are left to
    // play.
    double passed = m_duration > 0 ? std::floor(seconds / m_duration) : forever;
    if (!IsEndless())
        passed = std::min(passed, static_cast<double>(LoopCount() - m_loop));
    const double skipped = std::max(passed - mostLoopsInAStep, 0.0);
    m_loop += static_cast<std::int64_t>(skipped);
    return seconds - skipped * m_duration;
}

void Tween::EndLoop(bool calls)
{
    if (calls && m_extras)
        Call(m_extras->onStep);
    if (!m_isAlive)
        return;
    // Judged after onStep, so a loop count that is set there already holds.
    m_isAtEnd = !IsEndless() && m_loop + 1 >= LoopCount();
    if (!m_isAtEnd) {
        ++m_loop;
        m_position = 0;
        LoopBegins();
    } else if (calls && m_extras) {
        Call(m_extras->onComplete);
    }
}

void Tween::Call(Callback& callback)
{
    // Out of its place while it runs: it may replace or release itself.
    Callback running = std::exchange(callback, nullptr);
    if (running)
        RunLogged(running);
    if (m_isAlive && !callback)
        callback = std::move(running);
}

void Tween::Retreat(double seconds)
{
    // With loops of 2 seconds, 1 second back from 0.5 in the second loop: 2.5 becomes 1.5, so loop
    // 0 at 1.5. The min keeps a rounded quotient from giving a later loop.
    const double time = std::max(Elapsed() - seconds, 0.0);
    m_loop = std::min(m_loop, static_cast<std::int64_t>(time / m_duration));
    m_position = time - static_cast<double>(m_loop) * m_duration;
    m_isAtEnd = false;
    m_isMoving = true;
    Show(false);
    m_isMoving = false;
}

void Tween::Rewind()
{
    m_loop = 0;
    m_position = 0;
    m_isAtEnd = false;
    if (m_isAlive)
        ShowStart();
}

void Sequence::Append(std::shared_ptr<Tween> tween)
{
    if (!m_isAlive || m_isNested || tween.get() == this || !tween->m_isAlive || tween->m_isNested || tween->m_isMoving)
        return;
    tween->m_isNested = true;
    tween->m_loops = tween->LoopCount();
    tween->m_loop = 0;
    tween->m_position = 0;
    const double start = m_duration;
    m_duration += tween->m_duration * tween->m_loops;
    m_entries.push_back({std::move(tween), start, m_duration});
}

void Sequence::AppendInterval(float seconds)
{
    if (m_isAlive && !m_isNested)
        m_duration += ToDuration(seconds);
}

void Sequence::AppendCallback(Callback callback)
{
    // Checked before the tween is made: DelayedCall puts it among the playing ones, and if Append
    // refused it, it would run by itself.
    if (m_isAlive && !m_isNested)
        Append(Tweens::DelayedCall(0, std::move(callback)));
}

void Sequence::Show(bool forwards)
{
    const double time = m_position + Instant;
    // Going back: the current entry returns to its start, and the one before, which had ended,
    // becomes current again.
    while (m_current > 0 && time < m_entries[m_current - 1].end) {
        RewindCurrent();
        --m_current;
        m_hasCurrentBegun = true;
    }
    if (m_current < m_entries.size() && time < m_entries[m_current].start)
        return RewindCurrent();

    // Callbacks may append: no reference into the list is kept over a call.
    while (m_isAlive && m_current < m_entries.size() && time >= m_entries[m_current].start) {
        Tween& tween = *m_entries[m_current].tween;
        const bool isOver = time >= m_entries[m_current].end;
        const double way = std::max(time - Instant - m_entries[m_current].start, 0.0) - tween.Elapsed();
        m_current += isOver;
        m_hasCurrentBegun = !isOver;
        // An entry that is over gets infinite time, so that it lands exactly on its end; Append
        // has made its loop count finite, as Advance requires.
        if (tween.m_isAlive && !isOver && way < 0)
            tween.Retreat(-way);
        else
            tween.Advance(isOver ? forever : way, forwards);
        if (tween.m_mustComplete)
            tween.Kill(true);
        if (!isOver)
            break;
    }
}

void Sequence::RewindCurrent()
{
    // The flag also guards the index: it is false whenever m_current is past the last entry.
    if (std::exchange(m_hasCurrentBegun, false))
        m_entries[m_current].tween->Rewind();
}

void Sequence::ShowStart()
{
    // Last to first, so that a value that several of them move ends at the first one's start.
    RewindCurrent();
    while (m_current > 0)
        m_entries[--m_current].tween->Rewind();
}

void Sequence::Killed()
{
    for (const Entry& entry : m_entries)
        entry.tween->Kill();
}

}   // namespace engine
