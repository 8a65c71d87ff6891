#pragma once

#include "engine/canvas/controls/selectable.h"
#include "engine/canvas/graphics/text.h"

namespace engine {

/// One of several texts, chosen from a list that opens over everything on its canvas.
///
/// The list is a copy of `listTemplate`, an inactive object. The first Toggle in it is the item, which is copied for each
/// option; the item's parent is made as high as they need, and may be the content of a ScrollView. Behind the list lies a
/// blocker that closes it, and arrow keys stay inside it. Without a template the value is set by code alone.
class Dropdown : public Selectable, public PointerClickHandler, public SubmitHandler, public CancelHandler
{
public:
    static void Describe(ClassRecord<Dropdown>& c);

    Handle<RectTransform> listTemplate;
    Handle<Text> itemText;   // in the template's item; optional

    const std::vector<std::string>& Options() const { return m_options; }
    /// The value is kept as far as the new options reach. An open list closes.
    void SetOptions(std::vector<std::string> options);
    /// The index of an option, from 0; one that is out of range becomes the nearest. 0 without options.
    int Value() const;
    void SetValue(int value);
    /// Shows the chosen option; optional.
    Text* Caption() const { return m_caption.Get(); }
    void SetCaption(Text* caption);

    /// The open list; null while it is closed.
    GameObject* List() const { return m_list.Get(); }
    /// Throws when the template has no item.
    void Show();
    void Hide();
    /// Scrolls an open list so that the option's item is in view.
    void ScrollTo(int option);

    EventRef<int> onValueChanged = MakeEvent<int>();

    void OnPointerClick(PointerEventData& data) override;
    void OnSubmit(BaseEventData&) override { Show(); }
    void OnCancel(BaseEventData&) override { Hide(); }
    void OnMove(AxisEventData& data) override;

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;

    /// Returns an inactive copy beside the template; null when that was destroyed meanwhile.
    virtual GameObject* CreateDropdownList(GameObject& source);
    virtual void DestroyDropdownList(GameObject& list);
    virtual GameObject* CreateBlocker(Canvas& root);
    virtual void DestroyBlocker(GameObject& blocker);

private:
    void ShowCaption();
    /// Returns the item of the present value.
    Handle<GameObject> AddItems(GameObject& list);
    void PlaceList(RectTransform& list);

    std::vector<std::string> m_options;
    Handle<Text> m_caption;
    Handle<GameObject> m_list;
    Handle<GameObject> m_blocker;
    int m_value = 0;   // may lie outside the options until it is created, so that fields load in any order
    bool m_isCreated = false;
    bool m_isOpening = false;
};

/// On each item of an open list, and on its blocker: takes the player's choice to the dropdown.
class DropdownItem final : public Component,
                           public PointerClickHandler,
                           public SubmitHandler,
                           public CancelHandler,
                           public MoveHandler
{
public:
    static void Describe(ClassRecord<DropdownItem>&) {}

    Handle<Dropdown> dropdown;
    std::optional<int> option;   // none: it only closes the list

    void OnPointerClick(PointerEventData&) override { Choose(option); }
    void OnSubmit(BaseEventData&) override { Choose(option); }
    void OnCancel(BaseEventData&) override { Choose({}); }
    /// After the item's toggle has passed the selection on: the list follows.
    void OnMove(AxisEventData&) override;

private:
    void Choose(std::optional<int> value);
};

}   // namespace engine
