/*
 * Turns a click into the message `functionName`, sent to the target or, without one, to the
 * clicked object itself.
 */
#include "engine/toolkit/controls/ui_button_message.h"

namespace engine {

void UIButtonMessage::Describe(ClassRecord<UIButtonMessage>& c)
{
    c.Field("target", &UIButtonMessage::target);
    c.Field("functionName", &UIButtonMessage::functionName);
    c.Method("OnClick", &UIButtonMessage::OnClick);
}

void UIButtonMessage::OnClick()
{
    // The exchange stands last, so a click refused by the other tests doesn't leave m_isSending
    // set.
    if (!IsEnabled() || functionName.empty() || std::exchange(m_isSending, true))
        return;
    const Value clicked[] = {ObjectRef::Weak(&Object())};
    (target ? *target : Object()).SendMessage(std::string(functionName), clicked);
    m_isSending = false;
}

}   // namespace engine
