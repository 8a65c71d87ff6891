#pragma once

#include "engine/toolkit/widgets/ui_label.h"
#include "patch/patch_engine.h"

#include <functional>

namespace startup {

using namespace engine;
using patch::MessageBoxResult;
using patch::MessageBoxType;

/// On the template of the message box, which sets its four widgets and binds its buttons to the methods below.
class UIPanelUpdateMessageBox final : public Component
{
public:
    static void Describe(ClassRecord<UIPanelUpdateMessageBox>& c);

    using EventHandle = std::function<void()>;

    // Groups of buttons, hidden at first.
    Handle<GameObject> MB_OK;
    Handle<GameObject> MB_YESNO;
    Handle<GameObject> MB_OKCANCEL;
    Handle<UILabel> Txt_Message;

    void EnabelYes() { MB_OK->SetActive(true); }
    void EnabelYesNO() { MB_YESNO->SetActive(true); }
    void EnableYesCancle() { MB_OKCANCEL->SetActive(true); }
    void SetHint(std::string_view text) { Txt_Message->SetText(text); }
    void SetYesHandle(EventHandle handle) { eventYes = std::move(handle); }
    void SetNoHandle(EventHandle handle) { eventNo = std::move(handle); }

    // All of them close the box.
    void OnYES();
    void OnNO();
    void OnOK() { OnYES(); }
    /// Calls no handle.
    void OnCANCEL() { OnClose(); }
    void OnClose() { Destroy(&Object()); }

private:
    void Start() override;
    void Destroyed() override;

    EventHandle eventYes;
    EventHandle eventNo;
    int m_sleepId = 0;   // keeps the screen on for a while
};

/// The message box of the update. Its text may have the toolkit's markup. Main thread only.
struct UpdateMessageBox
{
    /// Returns at once. Throws when the template "ui/prefab/panel_updatemessagebox" is missing or incomplete.
    static UIPanelUpdateMessageBox& Show(const std::string& message, MessageBoxType type = MessageBoxType::OK,
                                         std::function<void(MessageBoxResult)> callback = {});

    /// Shows the box and ends when it is closed; the player can't close one without buttons. `result` is None when no
    /// button has closed it.
    static Job Pop(std::string message, MessageBoxType type, MessageBoxResult* result = nullptr);
    /// The last screen of an update that can't go on: a box without buttons. Never ends.
    static Job PopForever(std::string message);
    /// A box with "yes" and "no".
    static Job Ask(std::string question, bool& isYes);
};

}   // namespace startup
