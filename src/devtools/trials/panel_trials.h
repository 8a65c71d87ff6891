#pragma once

#include "engine/assets/template.h"
#include "engine/canvas/controls/input_field.h"
#include "richtext/text/inline_text.h"
#include "ui/controls/ui_table_view.h"

// Components that try links, table views and chat bubbles.
namespace devtools {

using namespace engine;

/// While it is enabled, logs the links that are clicked in the InlineText beside it.
class ClickTest final : public Component
{
public:
    static void Describe(ClassRecord<ClickTest>&) {}

private:
    void Created() override { m_text = Object().Get<richtext::InlineText>(); }
    void Enabled() override;
    void Disabled() override;

    Handle<richtext::InlineText> m_text;
    EventBase::Token m_listener = 0;
};

/// Fills the UITableView beside it with 100 numbered cells.
class TestTableView final : public Component
{
public:
    static void Describe(ClassRecord<TestTableView>& c);

    /// A parked cell or a new one, which shows "cell_" and the index. Null without a table view or a template.
    ui::UITableViewCell* GetCellByIndex(int index);
    /// The table view doesn't ask for it.
    int TotalCellCount() const { return CellCount; }

    StoredObject CellTemplate;   // with a UITableViewCell, and a Text on it or below
    int CellCount = 10;

private:
    void Start() override;

    Handle<ui::UITableView> m_tableView;
};

/// Makes a bubble of each text that is sent, one below the other.
class ChatTest final : public Component
{
public:
    static void Describe(ClassRecord<ChatTest>& c);

    /// Sends what stands in the input field, which keeps it.
    void OnClickSend();

    Handle<InputField> _InputText;
    StoredObject _ChatItem;   // with the children "Text", an InlineText, and "BG", an Image
    Handle<GameObject> _ChatParent;
    Handle<RectTransform> _ViewContent;   // grows with the bubbles
    Vector2 _ChatTextSize{330, 26};       // a background's largest width and least height
    float _ViewHight = 0;                 // the y of the next bubble: 0 or below

private:
    Vector2 BackgroundSize(const richtext::InlineText& text) const;
};

}   // namespace devtools
