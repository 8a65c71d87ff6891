/*
 * Lets a chain of nested coroutines go on through its outermost one, whose promise holds the wait
 * and the innermost handle for all of them.
 */
#include "engine/core/jobs/job.h"

namespace engine {

Job::~Job()
{
    if (m_root)
        m_root.destroy();
}

bool Job::HasEnded() const
{
    return !m_root || m_root.done();
}

bool Job::Step()
{
    if (HasEnded())
        return false;
    promise_type& promise = m_root.promise();
    JobWait& wait = promise.own.wait;
    if (wait.kind == JobWait::Kind::Forever)
        return true;
    if (wait.kind == JobWait::Kind::Result && !wait.isDone(wait.subject))
        return true;
    // Cleared before the resume, because the resumed code writes its next wait into the same
    // place.
    wait = {};
    promise.own.innermost.resume();
    // An inner job's exception reaches this point only if the outer jobs let it through.
    if (promise.exception)
        std::rethrow_exception(std::exchange(promise.exception, nullptr));
    return !m_root.done();
}

const JobWait& Job::Wait() const
{
    assert(m_root);
    return m_root.promise().own.wait;
}

}   // namespace engine
