#pragma once

#include "engine/toolkit/current_sender.h"
#include "engine/toolkit/widgets/ui_label.h"

namespace engine {

/// A click opens a list of texts to choose from, above all panels and outside their clips: below its widget, or above
/// it where the screen has more room there. A press anywhere closes it.
class UIPopupList final : public Component, public CurrentSender<UIPopupList>
{
public:
    static void Describe(ClassRecord<UIPopupList>& c);

    std::vector<std::string> items;
    Handle<UILabel> label;   // shows the value, and gives the list its font; may be none
    Color textColor = Color::White();
    Color backgroundColor{0.1f, 0.1f, 0.1f, 1};
    Color highlightColor{0.3f, 0.3f, 0.3f, 1};   // behind the chosen item
    EventDelegates onChange;

    const std::string& GetValue() const { return m_value; }
    void SetValue(std::string value);
    /// The value's position in `items`, from 0; -1 when it isn't there.
    int SelectIndex() const;
    /// Throws std::out_of_range.
    void SetSelectIndex(int index);

    bool IsOpen() const { return static_cast<bool>(m_list); }
    void Show();
    void Close();

private:
    void Created() override { m_isLoaded = true; }
    void Start() override { ShowValue(); }
    void Disabled() override { Close(); }

    void OnClick();
    void Choose(int index, std::string value);
    void ShowValue();
    /// Makes `m_list` with the object's own pose.
    GameObject& CreateList();
    void AddRow(int index, const Box2& box, float padding);

    std::string m_value;
    int m_index = -1;   // tells equal items apart
    Handle<GameObject> m_list;
    bool m_isLoaded = false;
};

}   // namespace engine
