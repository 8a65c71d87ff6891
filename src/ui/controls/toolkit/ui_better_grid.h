#pragma once

#include "engine/toolkit/scrolling/ui_scroll_view.h"

namespace ui {

using namespace engine;

/// A strip of rows in a horizontal or vertical scroll view, edge to edge by the size of the widget on each. It owns its
/// rows. A row without a widget is refused; one that somebody else destroys drops out at the next layout.
class UIBetterGrid : public Component
{
public:
    static void Describe(ClassRecord<UIBetterGrid>& c);

    bool cullContent = false;   // rows out of view are switched off, but for one that is pressed

    /// Behind the last row; with `fresh` all are laid out again.
    void AddChild(engine::Transform& child, bool fresh);
    /// It is placed before the first row, wherever it is listed, until the next layout.
    void InsertChild(engine::Transform& child, int pos);
    void AddChildList(const std::vector<Handle<engine::Transform>>& childs);
    /// These three destroy the rows.
    void Remove(engine::Transform* trans) { RemoveAt(GetIndex(trans)); }
    void RemoveAt(int index);
    void RemoveAll();

    /// Indices count from 0; null and -1 for none.
    engine::Transform* GetChild(int index) const;
    int GetIndex(engine::Transform* trans) const;
    int GetChildListCount() const { return static_cast<int>(m_children.size()); }
    const std::vector<Handle<engine::Transform>>& GetChildList() const { return m_children; }

    void Reposition();
    void DragToMakeVisible(int index, float strength);
    /// At the end of this frame, and again of the next.
    void AutoScrollDown();

protected:
    void Created() override;
    void Destroyed() override;
    /// Whenever the panel's clip region has moved.
    virtual void OnMove(UIPanel& panel);
    /// For every row during the first layout.
    virtual void UpdateItem(engine::Transform& /*item*/, int /*index*/) {}

private:
    /// False without a view that scrolls along one axis.
    bool FindScrollView();
    /// From a row to the next.
    Vector3 StepOver(const engine::Transform* row) const;
    void CheckRow(const engine::Transform* row) const;
    void Cull();

    std::vector<Handle<engine::Transform>> m_children;
    Handle<UIPanel> m_panel;
    Handle<UIScrollView> m_scroll;
    EventList<UIPanel&>::Token m_listening = 0;   // to that panel
    bool m_horizontal = false;
    bool m_firstTime = true;
    // How far out of view a row's position may lie: at the left or bottom, and at the right or top.
    float m_smallestRow = 36;
    float m_largestRow = 36;
};

}   // namespace ui
