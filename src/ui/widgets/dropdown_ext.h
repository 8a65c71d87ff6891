#pragma once

#include "engine/canvas/controls/dropdown.h"
#include "engine/canvas/graphics/image.h"

namespace ui {

using namespace engine;

/// A dropdown with marks for open and closed, whose list can fit its items.
class DropdownExt final : public Dropdown
{
public:
    static void Describe(ClassRecord<DropdownExt>& c);

    // Their objects are switched; both are optional.
    Handle<Image> openMark;
    Handle<Image> closeMark;
    bool useContentSize = false;   // a frame after opening the list is as high as its items, at most as the template
    /// False when it is created, true whenever the list opens; nothing when that closes.
    EventRef<bool> onShowDropList = MakeEvent<bool>();

    /// Also puts the template's item text into the caption.
    void OnSubmit(BaseEventData& data) override;

private:
    void Created() override;
    GameObject* CreateDropdownList(GameObject& source) override;
    void DestroyBlocker(GameObject& blocker) override;

    void ShowMarks(bool isOpen);
    void ShowDropList(bool show);
    Job FitList(Handle<GameObject> list);

    float templateMaxHeight = 0;   // units; 0 or less: no limit
};

}   // namespace ui
