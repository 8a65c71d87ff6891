/*
 * Asks two questions with one template that has a group of widgets for each. OpenChoice makes the
 * dialog and shows the group that is wanted; WaitForButton then looks once a frame for a click on
 * one of two buttons and ends the dialog. The answer goes to the caller's reference, which must
 * stay valid until the job is over.
 */
#include "startup/screens/update_choose_box.h"

#include "engine/toolkit/events/ui_event_listener.h"
#include "engine/toolkit/widgets/ui_label.h"
#include "foundation/scene/ec_ozmic_helper.h"
#include "startup/screens/ec_update_ui_manager.h"
#include "startup/screens/sleep_control.h"

namespace startup {

using foundation::ECOzmicHelper;

namespace {

/// The dialog, with one of its two groups shown.
struct Choice
{
    Handle<GameObject> dialog;
    Handle<GameObject> group;
};

Choice OpenChoice(const char* shownGroup, const char* hiddenGroup)
{
    GameObject& dialog = ECUpdateUIManagerInstance::Value().RequireDialog("ui/prefab/panel_updatechoose");
    UpdateMsgBoxSleepControl::AddSleepControl(dialog);
    // Both groups are set explicitly, so it doesn't matter which of them the template has active.
    ECOzmicHelper::RequireChild(&dialog, {"Widget", hiddenGroup}).SetActive(false);
    GameObject& group = ECOzmicHelper::RequireChild(&dialog, {"Widget", shownGroup});
    group.SetActive(true);
    return {&dialog, &group};
}

/// Waits for a click on one of the two buttons, and ends the dialog.
Job WaitForButton(Choice choice, const char* first, const char* second, bool& isFirst)
{
    const auto clicked = std::make_shared<const char*>();   // the dialog may outlive this job
    for (const char* name : {first, second}) {
        GameObject& button = ECOzmicHelper::RequireChild(choice.group.Get(), name);
        UIEventListener::Get(button).onClick.Add([clicked, name](GameObject&) { *clicked = name; });
    }
    // The shared pointer's value starts as null, which means no click yet. Of two clicks within
    // one frame the later counts.
    while (!*clicked)
        co_await NextFrame();
    // The value is one of the two pointers passed in, so comparing addresses tells the buttons
    // apart: with "Btn_Yes" as the first, "Btn_No" gives false.
    isFirst = *clicked == first;
    // Something else may have ended the dialog by now; the handle is null then.
    if (choice.dialog)
        ECUpdateUIManagerInstance::Value().DestroyDialog(*choice.dialog);
}

void SetScrolledText(const Choice& choice, const char* label, std::string_view text)
{
    ECOzmicHelper::RequireChild<UILabel>(choice.group.Get(), {"Scroll View", label}).SetText(text);
}

}   // namespace

Job UpdateChooseBox::ChooseWhetherUpdate(std::string title, std::string content, bool& result)
{
    const Choice choice = OpenChoice("Group_UpdateChoose", "Group_UpdateTypeChoose");
    SetScrolledText(choice, "Txt_UpdateMessageTitle", title);
    SetScrolledText(choice, "Txt_UpdateMessage", content);
    result = false;
    co_await WaitForButton(choice, "Btn_Yes", "Btn_No", result);
}

Job UpdateChooseBox::ChooseYYBUpdateStyle(YYBUpdateStyle& result)
{
    const Choice choice = OpenChoice("Group_UpdateTypeChoose", "Group_UpdateChoose");
    result = YYBUpdateStyle::None;
    bool isInGame = false;
    // The answer goes into a local first, so the result stays None until a button is pressed.
    co_await WaitForButton(choice, "Btn_Type01", "Btn_Type02", isInGame);
    result = isInGame ? YYBUpdateStyle::InGame : YYBUpdateStyle::PopYYB;
}

}   // namespace startup
