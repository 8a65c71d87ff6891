#pragma once

#include "native/coroutine_action.h"

namespace foundation {

/// Runs stepwise work of the native library, from a job:
///
///     while (CoroutineAction::RunCoroutineActionStep(action))
///         co_await NextFrame();
///     CoroutineAction::DeleteCoroutineAction(action);
struct CoroutineAction
{
    static bool RunCoroutineActionStep(native::StepwiseAction* pAction)
    {
        return native::exp_RunCoroutineActionStep(pAction);
    }
    static void DeleteCoroutineAction(native::StepwiseAction* pAction) { native::exp_DeleteCoroutineAction(pAction); }
};

}   // namespace foundation
