#pragma once

#include "engine/core/jobs/job.h"
#include "script/script_registry.h"

#include <functional>
#include <memory>

namespace script {

/// A job for scripts to keep: they have nothing that starts it.
struct UnstartedJob
{
    static void Describe(engine::ClassRecord<UnstartedJob>&) {}

    engine::Job job;
};

/// The function of this name that several classes offer. The job waits for some seconds of game time, then calls the action.
std::shared_ptr<UnstartedJob> DelayToInvokeDo(std::function<void()> action, float delaySeconds);

}   // namespace script
