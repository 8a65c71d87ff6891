/*
 * Builds the drop-down as new objects on each opening and destroys them on closing. The value is
 * kept as text, and the index beside it is only a hint. A press on a row closes the list and then
 * selects by index; selecting by index or by text ends in Choose, which stores first, then shows
 * the value and notifies.
 */
#include "engine/toolkit/controls/ui_popup_list.h"

#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/events/ui_event_listener.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace engine {

void UIPopupList::Describe(ClassRecord<UIPopupList>& c)
{
    c.Field("items", &UIPopupList::items);
    c.Field("label", &UIPopupList::label);
    c.Field("textColor", &UIPopupList::textColor);
    c.Field("backgroundColor", &UIPopupList::backgroundColor);
    c.Field("highlightColor", &UIPopupList::highlightColor);
    c.Field("onChange", &UIPopupList::onChange);
    c.Property("value", &UIPopupList::GetValue, &UIPopupList::SetValue);
    c.Computed("selectIndex", &UIPopupList::SelectIndex, &UIPopupList::SetSelectIndex);
    c.Property("isOpen", &UIPopupList::IsOpen);
    c.StaticProperty("current", &UIPopupList::Current);
    c.Method("Show", &UIPopupList::Show);
    c.Method("Close", &UIPopupList::Close);
    c.Method("OnClick", &UIPopupList::OnClick);
    c.Method("OnSelect", [](UIPopupList& self, bool isSelected) {
        if (!isSelected)
            self.Close();
    });
}

int UIPopupList::SelectIndex() const
{
    // The remembered index counts only while the item there still equals the value, as `items` is
    // open to change. With items a, b, a and the last one chosen this gives 2, where the search
    // below would give 0.
    if (m_index >= 0 && m_index < std::ssize(items) && items[static_cast<std::size_t>(m_index)] == m_value)
        return m_index;
    const auto found = std::ranges::find(items, m_value);
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

void UIPopupList::SetSelectIndex(int index)
{
    if (index < 0 || index >= std::ssize(items)) {
        throw std::out_of_range("selectIndex: one of " + std::to_string(items.size()) + " items expected, found " +
                                std::to_string(index));
    }
    if (index != SelectIndex())
        Choose(index, items[static_cast<std::size_t>(index)]);
}

void UIPopupList::SetValue(std::string value)
{
    if (value != m_value)
        Choose(-1, std::move(value));
}

void UIPopupList::Choose(int index, std::string value)
{
    m_index = index;
    m_value = std::move(value);
    // While loading, the value is only stored; Start shows it later, without a notification.
    if (!m_isLoaded)
        return;
    ShowValue();
    Notify(onChange);
}

void UIPopupList::ShowValue()
{
    if (label)
        label->SetText(m_value);
}

void UIPopupList::OnClick()
{
    if (!UICamera::IsSideButton())
        IsOpen() ? Close() : Show();
}

void UIPopupList::Close()
{
    // The handle is emptied first, so IsOpen is already false during the teardown and a second
    // Close finds nothing.
    if (GameObject* list = std::exchange(m_list, {}).Get()) {
        Destroy(list);
        list->SetActive(false);
    }
}

GameObject& UIPopupList::CreateList()
{
    GameObject& list = UITools::AddChild(Object(), "Drop-down List");
    // Beside the topmost panel that clips, so that none does.
    for (const UIPanel* panel = UIPanel::Above(&Object()); panel; panel = panel->ParentPanel()) {
        // No break here: a clipping panel further up moves the list again, so the topmost one
        // decides.
        if (panel->HasClipping())
            list.Transform().SetParent(panel->Transform().Parent());
    }
    list.Add<UIPanel>().SetDepth(std::numeric_limits<int>::max() / 2);
    m_list = &list;
    return list;
}

void UIPopupList::Show()
{
    UICamera::SetSelected(&Object());   // so that a press elsewhere is told
    // Checked after the selection, as what reacts to that may have destroyed, disabled or opened
    // this one.
    if (IsDestroyed() || !IsActiveAndEnabled() || IsOpen() || items.empty())
        return;
    const LabelStyle style = label ? label->GetStyle() : LabelStyle{};
    const float padding = std::round(static_cast<float>(style.fontSize) / 4);
    auto* own = Object().Get<UIWidget>();
    const Box2 box = own ? own->LocalBox() : Box2{};
    // The rows share one size: the widest and tallest text with padding on both sides, and at
    // least the widget's width. A text 90 wide with padding 5 gives rows of 100 under a widget of
    // 80.
    Vector2 row{box.Size().x, 0};
    for (const std::string& item : items) {
        const Vector2 size = UILabel::Measure(item, style);
        row = {std::max(row.x, size.x + 2 * padding), std::max(row.y, size.y + 2 * padding)};
    }

    const Box2 screen = CreateList().Get<UIPanel>()->LocalBox();
    const float height = row.y * static_cast<float>(items.size());
    const float below = box.min.y - screen.min.y, above = screen.max.y - box.max.y;
    // Five rows of 30 need 150: with 100 free below and 200 above, the top lies 150 over the
    // widget's upper edge, so the last row ends on that edge. If neither side has room the larger
    // one wins, and on a tie the list goes below.
    float top = height > below && above > below ? box.max.y + height : box.min.y;
    for (int i = 0; i < std::ssize(items); ++i, top -= row.y)
        AddRow(i, {{box.min.x, top - row.y}, {box.min.x + row.x, top}}, padding);
}

void UIPopupList::AddRow(int index, const Box2& box, float padding)
{
    const Vector2 size = box.Size();
    auto& background = UITools::AddChild(*m_list, std::to_string(index)).Add<UITexture>();
    background.SetRect(box.min.x, box.min.y, size.x, size.y);
    background.SetColor(index == SelectIndex() ? highlightColor : backgroundColor);
    background.AddCollider();
    UIEventListener::Get(background.Object()).onPress.Add([self = Handle(this), index](GameObject&, bool isPressed) {
        if (!self || !isPressed || UICamera::IsSideButton())
            return;
        // Closed before selecting, so that onChange callbacks find no open list. `items` may have
        // shrunk since the row was made, and SetSelectIndex throws for an index out of range.
        self->Close();
        if (self && index < std::ssize(self->items))
            self->SetSelectIndex(index);
    });

    auto& text = UITools::AddChild(*m_list, "Label").Add<UILabel>();
    if (label) {
        label->BitmapFont() ? text.SetBitmapFont(label->BitmapFont()) : text.SetTrueTypeFont(label->TrueTypeFont());
        text.SetFontSize(label->FontSize());
    }
    text.SetPivot(UIPivot::Left);
    text.SetRect(box.min.x + padding, box.min.y, size.x - padding, size.y);
    text.SetDepth(1);
    text.SetColor(textColor);
    text.SetText(items[static_cast<std::size_t>(index)]);
}

}   // namespace engine
