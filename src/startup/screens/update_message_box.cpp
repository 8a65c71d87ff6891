/*
 * Shows the update's message box and turns its buttons into an answer. Show makes the dialog,
 * turns on the buttons for the type and stores up to two handles, which OnYES and OnNO call before
 * they close the box. Pop makes a job of this: its callback writes the answer to shared memory,
 * and the job looks each frame whether the box has gone. Ask and PopForever build on Pop.
 */
#include "startup/screens/update_message_box.h"

#include "startup/screens/ec_update_ui_manager.h"
#include "startup/screens/sleep_control.h"

namespace startup {

using foundation::SleepTimeoutManager;

void UIPanelUpdateMessageBox::Describe(ClassRecord<UIPanelUpdateMessageBox>& c)
{
    c.Field("MB_OK", &UIPanelUpdateMessageBox::MB_OK);
    c.Field("MB_YESNO", &UIPanelUpdateMessageBox::MB_YESNO);
    c.Field("MB_OKCANCEL", &UIPanelUpdateMessageBox::MB_OKCANCEL);
    c.Field("Txt_Message", &UIPanelUpdateMessageBox::Txt_Message);
    c.Method("OnYES", &UIPanelUpdateMessageBox::OnYES);
    c.Method("OnNO", &UIPanelUpdateMessageBox::OnNO);
    c.Method("OnOK", &UIPanelUpdateMessageBox::OnOK);
    c.Method("OnCANCEL", &UIPanelUpdateMessageBox::OnCANCEL);
    c.Method("OnClose", &UIPanelUpdateMessageBox::OnClose);
}

void UIPanelUpdateMessageBox::Start()
{
    m_sleepId = AddSleepController(UpdateMsgBoxSleepControl::Priority, Screen::NeverSleeps);
    // The id is captured by value, so the action needs nothing of the component when it runs.
    StartJob(DelayCall(UpdateMsgBoxSleepControl::WakeTime,
                       [id = m_sleepId] { SleepTimeoutManager::Instance().removeController(id); }));
}

void UIPanelUpdateMessageBox::Destroyed()
{
    SleepTimeoutManager::Instance().removeController(m_sleepId);
}

void UIPanelUpdateMessageBox::OnYES()
{
    // The handle is empty when Show got no callback, and calling an empty one would throw. It runs
    // before OnClose, because it is a member of the component that the close destroys.
    if (eventYes)
        eventYes();
    OnClose();
}

void UIPanelUpdateMessageBox::OnNO()
{
    if (eventNo)
        eventNo();
    OnClose();
}

UIPanelUpdateMessageBox& UpdateMessageBox::Show(const std::string& message, MessageBoxType type,
                                                std::function<void(MessageBoxResult)> callback)
{
    const std::string path = "ui/prefab/panel_updatemessagebox";
    GameObject& dialog = ECUpdateUIManagerInstance::Value().RequireDialog(path);
    auto* box = dialog.Get<UIPanelUpdateMessageBox>();
    // Checked before use, since the calls below dereference these handles without a test.
    if (!box || !box->MB_OK || !box->MB_YESNO || !box->MB_OKCANCEL || !box->Txt_Message)
        throw std::runtime_error("the template " + path + " needs a UIPanelUpdateMessageBox with its four widgets");
    dialog.SetActive(true);
    UpdateMsgBoxSleepControl::AddSleepControl(dialog);

    // Each handle gets its own copy of the callback with its result bound, so nothing refers to
    // this function's locals once it has returned.
    const auto answering = [&](MessageBoxResult result) {
        return callback ? UIPanelUpdateMessageBox::EventHandle(std::bind_front(callback, result)) : nullptr;
    };
    // The no handle carries CANCEL here. A button bound to OnCANCEL calls no handle, so Pop then
    // reports None. The type None matches no branch and leaves all buttons hidden.
    if (type == MessageBoxType::OK_CANCEL) {
        box->EnableYesCancle();
        box->SetYesHandle(answering(MessageBoxResult::OK));
        box->SetNoHandle(answering(MessageBoxResult::CANCEL));
    } else if (type == MessageBoxType::YES_NO) {
        box->EnabelYesNO();
        box->SetYesHandle(answering(MessageBoxResult::YES));
        box->SetNoHandle(answering(MessageBoxResult::NO));
    } else if (type == MessageBoxType::OK) {
        box->EnabelYes();
        box->SetYesHandle(answering(MessageBoxResult::OK));
    }
    box->Txt_Message->SetSupportEncoding(true);
    box->SetHint(message);
    return *box;
}

Job UpdateMessageBox::Pop(std::string message, MessageBoxType type, MessageBoxResult* result)
{
    if (result)
        *result = MessageBoxResult::None;
    const auto answer = std::make_shared<MessageBoxResult>(MessageBoxResult::None);   // the box may outlive this job
    const Handle<GameObject> box =
        &Show(message, type, [answer](MessageBoxResult button) { *answer = button; }).Object();
    // The handle turns null when the box is destroyed; a box that was only deactivated counts as
    // closed too.
    while (box && box->IsActive())
        co_await NextFrame();
    if (result)
        *result = *answer;
}

Job UpdateMessageBox::PopForever(std::string message)
{
    co_await Pop(std::move(message), MessageBoxType::None);
    // Even if other code ends the box, the job that waits for this one doesn't go on.
    co_await Forever();
}

Job UpdateMessageBox::Ask(std::string question, bool& isYes)
{
    auto result = MessageBoxResult::None;
    co_await Pop(std::move(question), MessageBoxType::YES_NO, &result);
    // A box closed without an answer leaves None, which counts as no.
    isYes = result == MessageBoxResult::YES;
}

}   // namespace startup
