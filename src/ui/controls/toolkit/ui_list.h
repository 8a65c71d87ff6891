#pragma once

#include "engine/toolkit/scrolling/ui_table.h"

namespace ui {

using namespace engine;

/// A table of `itemCount` copies of one of its children, named "item_1", "item_2", ... The children that it had before its
/// first copy are hidden. Copies stay what they are when the count changes.
class UIList final : public UITableLayout
{
public:
    static void Describe(ClassRecord<UIList>& c);

    Handle<GameObject> itemTemplate;   // "template"
    int itemCount = 1;
    bool renameControl = false;   // copies are named after the template, and all below them get their number too

    /// Makes the copies, and before it has started leaves their layout to the start.
    void Resize();
    /// The same once it has started, or while it is inactive; otherwise that waits for the start.
    void Reposition() override;
    /// `itemIndex` counts from 0.
    void DragToMakeVisible(int itemIndex, float strength);
    const std::vector<Handle<GameObject>>& children() const { return m_children; }

private:
    void ResizeInternal();
    void HideChildren();
    void AddCopy(int number);

    std::vector<Handle<GameObject>> m_children;
    int m_resizeHiddenItems = -1;   // how many children come before the copies; -1 until the first resize
    bool m_isResizing = false;
};

}   // namespace ui
