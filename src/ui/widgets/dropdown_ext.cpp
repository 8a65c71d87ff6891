/*
 * Adds to the dropdown's own steps of opening and closing. When the list is created, the marks
 * change, listeners are told, and a job may then fit the list's height; when the blocker goes, the
 * marks change back. The template's height, read once at creation, limits the fitting.
 */
#include "ui/widgets/dropdown_ext.h"

namespace ui {

void DropdownExt::Describe(ClassRecord<DropdownExt>& c)
{
    c.Name("DropdownExt", "OzmicEngine.ExtUI.DropdownExt");
    c.Parent<Dropdown>();
    c.Field("openMark", &DropdownExt::openMark);
    c.Field("closeMark", &DropdownExt::closeMark);
    c.Field("useContentSize", &DropdownExt::useContentSize);
    c.Property("onShowDropList", &DropdownExt::onShowDropList);
    c.Method("OnSubmit", &DropdownExt::OnSubmit);
}

void DropdownExt::Created()
{
    Dropdown::Created();
    ShowDropList(false);
    if (listTemplate)
        templateMaxHeight = listTemplate->Size().y;
}

void DropdownExt::ShowMarks(bool isOpen)
{
    if (openMark)
        openMark->Object().SetActive(isOpen);
    if (closeMark)
        closeMark->Object().SetActive(!isOpen);
}

void DropdownExt::ShowDropList(bool show)
{
    ShowMarks(show);
    onShowDropList->Invoke(show);
}

GameObject* DropdownExt::CreateDropdownList(GameObject& source)
{
    // Held by a handle because a listener called in `ShowDropList` may destroy the list; the check
    // below then finds it empty.
    const Handle<GameObject> list = Dropdown::CreateDropdownList(source);
    ShowDropList(true);
    if (!list || !IsUsable())
        ShowMarks(false);   // a listener has kept it from opening
    else if (useContentSize)
        StartJob(FitList(list));
    return list.Get();
}

Job DropdownExt::FitList(Handle<GameObject> list)
{
    // The list may be gone after this wait, so it is checked again.
    co_await NextFrame();
    const DropdownItem* item = list ? list->GetInChildren<DropdownItem>() : nullptr;
    if (!item)
        co_return;
    // The items' parent gives the height: 200 under a limit of 150 becomes 150, while 90 stays 90.
    const float height = item->Object().Parent()->GetOrAdd<RectTransform>().Size().y;
    list->GetOrAdd<RectTransform>().SetSizeWithCurrentAnchors(
        Axis::Vertical, templateMaxHeight > 0 ? std::min(height, templateMaxHeight) : height);
}

void DropdownExt::DestroyBlocker(GameObject& blocker)
{
    Dropdown::DestroyBlocker(blocker);
    ShowMarks(false);
}

void DropdownExt::OnSubmit(BaseEventData& data)
{
    Dropdown::OnSubmit(data);
    if (Caption() && itemText)
        Caption()->SetText(itemText->GetText());
}

}   // namespace ui
