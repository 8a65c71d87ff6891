#pragma once

#include "engine/core/jobs/job.h"
#include "patch/patch_engine.h"

#include <string>

namespace startup {

using patch::MessageBoxResult;
using patch::MessageBoxType;

/// The message box of the update. It has no panel yet: the text goes to the log, and a setting presses the button.
/// Main thread only.
struct UpdateMessageBox
{
    /// The start-up setting: whether questions are answered with "yes" and "OK", or with "no" and "cancel".
    inline static bool AcceptUpdateQuestions = true;

    /// Returns at once.
    static void Show(const std::string& message, MessageBoxType type);
    /// Ends when the box is closed, which one without buttons never is. `result` may be null.
    static engine::Job Pop(std::string message, MessageBoxType type, std::shared_ptr<MessageBoxResult> result = {});
};

}   // namespace startup
