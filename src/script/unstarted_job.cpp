/*
 * Wraps a coroutine that waits and then acts in a shared holder; its by-value parameters live in
 * its frame through the wait.
 */
#include "script/unstarted_job.h"

namespace script {

namespace {

engine::Job InvokeLater(std::function<void()> action, float delaySeconds)
{
    co_await engine::Seconds(delaySeconds);
    if (action)
        action();
}

}   // namespace

std::shared_ptr<UnstartedJob> DelayToInvokeDo(std::function<void()> action, float delaySeconds)
{
    return std::make_shared<UnstartedJob>(UnstartedJob{InvokeLater(std::move(action), delaySeconds)});
}

}   // namespace script
