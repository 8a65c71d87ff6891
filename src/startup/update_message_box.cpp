/*
 * Stands in for a message box: Pop logs the text through Show, waits, and then writes the answer
 * that AcceptUpdateQuestions picks.
 */
#include "startup/update_message_box.h"

#include "engine/core/log.h"

namespace startup {

void UpdateMessageBox::Show(const std::string& message, MessageBoxType /*type*/)
{
    engine::Log::Warning("update message: " + message);
}

engine::Job UpdateMessageBox::Pop(std::string message, MessageBoxType type, std::shared_ptr<MessageBoxResult> result)
{
    if (!result)
        result = std::make_shared<MessageBoxResult>();
    *result = MessageBoxResult::None;
    Show(message, type);
    // Without buttons the job stays here, and the result remains None. Otherwise the answer comes
    // a frame later.
    co_await (type == MessageBoxType::None ? engine::Forever() : engine::NextFrame());
    // With the setting off, YES_NO gives NO and a plain OK box still gives OK; other boxes with
    // buttons give CANCEL.
    if (type == MessageBoxType::YES_NO)
        *result = AcceptUpdateQuestions ? MessageBoxResult::YES : MessageBoxResult::NO;
    else
        *result = AcceptUpdateQuestions || type == MessageBoxType::OK ? MessageBoxResult::OK : MessageBoxResult::CANCEL;
}

}   // namespace startup
