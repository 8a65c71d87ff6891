/*
 * Tries three pieces of canvas interface: links, a table view that reuses cells, and a growing
 * chat list. The link logger listens from being enabled to being disabled. The table component
 * registers a callback at its start and then fills cells on request. The chat component acts on
 * each send, and carries a running offset from one bubble to the next.
 */
#include "devtools/trials/panel_trials.h"

#include "engine/canvas/graphics/image.h"
#include "foundation/scene/ec_ozmic_helper.h"

namespace devtools {

void ClickTest::Enabled()
{
    if (m_text)
        m_listener = m_text->OnHrefClick->Add([](const std::string& name) { Log::Message("点击了 " + name); });
}

void ClickTest::Disabled()
{
    if (m_text)
        m_text->OnHrefClick->Remove(m_listener);
}

void TestTableView::Describe(ClassRecord<TestTableView>& c)
{
    c.Field("CellTemplate", &TestTableView::CellTemplate);
    c.Field("CellCount", &TestTableView::CellCount);
    c.Method("GetCellByIndex", &TestTableView::GetCellByIndex);
    c.Method("TotalCellCount", &TestTableView::TotalCellCount);
}

void TestTableView::Start()
{
    m_tableView = Object().Get<ui::UITableView>();
    if (!m_tableView)
        return;
    // Set before Reload, so that cells asked for during it have a source. The callback holds a
    // Handle, and gives null once the component is gone.
    m_tableView->SetCellByIndexCallback(
        [self = Handle(this)](int index) { return self ? self->GetCellByIndex(index) : nullptr; });
    m_tableView->Reload(100, true);
}

ui::UITableViewCell* TestTableView::GetCellByIndex(int index)
{
    if (!m_tableView)
        return nullptr;
    ui::UITableViewCell* cell = m_tableView->GetReUseCell();
    // The template is checked before it is copied, so that one without a UITableViewCell leaves no
    // stray object in the scene.
    if (!cell && CellTemplate && CellTemplate->Get<ui::UITableViewCell>())
        cell = Instantiate(*CellTemplate).Get<ui::UITableViewCell>();
    if (!cell)
        return nullptr;
    cell->index = index;
    if (Text* text = cell->Object().GetInChildren<Text>(true))
        text->SetText("cell_" + ToText(index));
    return cell;
}

void ChatTest::Describe(ClassRecord<ChatTest>& c)
{
    c.Field("_InputText", &ChatTest::_InputText);
    c.Field("_ChatItem", &ChatTest::_ChatItem);
    c.Field("_ChatParent", &ChatTest::_ChatParent);
    c.Field("_ViewContent", &ChatTest::_ViewContent);
    c.Field("_ChatTextSize", &ChatTest::_ChatTextSize);
    c.Field("_ViewHight", &ChatTest::_ViewHight);
    c.Method("OnClickSend", &ChatTest::OnClickSend);
}

void ChatTest::OnClickSend()
{
    using foundation::ECOzmicHelper;
    constexpr float spacing = 20;
    if (!_InputText || _InputText->GetText().empty() || !_ChatItem || !_ChatParent)
        return;
    const std::string message = _InputText->GetText();
    GameObject& item = Instantiate(*_ChatItem, _ChatParent.Get());
    auto* text = ECOzmicHelper::FindChild<richtext::InlineText>(&item, "Text");
    auto* background = ECOzmicHelper::FindChild<Image>(&item, "BG");
    // Destroyed before `_ViewHight` changes, so a copy that lacks a child leaves no gap.
    if (!text || !background)
        return DestroyNow(&item);

    text->SetText(message);
    text->ActiveText();
    const Vector2 size = BackgroundSize(*text);
    background->GetRectTransform().SetSizeDelta(size);
    item.GetOrAdd<RectTransform>().SetAnchoredPosition({0, _ViewHight});
    // With the default sizes, two texts 20 high get backgrounds 26 high: the bubbles stand at 0
    // and -46, and the content becomes 92 high.
    _ViewHight -= spacing + size.y;
    if (_ViewContent)
        _ViewContent->SetSizeDelta({_ViewContent->SizeDelta().x, std::abs(_ViewHight)});
}

// By default a text of 400 by 52 gets 330 by 52.8, and one of 100 by 20 gets 100.3 by 26.
Vector2 ChatTest::BackgroundSize(const richtext::InlineText& text) const
{
    const float width = text.PreferredWidth(), height = text.PreferredHeight();
    return {width < _ChatTextSize.x ? width + 0.3f : _ChatTextSize.x,
            height > _ChatTextSize.y ? height + 0.8f : _ChatTextSize.y};
}

}   // namespace devtools
