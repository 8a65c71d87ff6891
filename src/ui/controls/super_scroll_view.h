#pragma once

#include "engine/assets/template.h"
#include "engine/canvas/controls/scroll_view.h"

namespace ui {

using namespace engine;

/// Beside a ScrollView: a fixed set of items, of which the one that leaves the view at one end goes to the other. Each is
/// named after the index that it stands for. Indices aren't bounded by the data: beyond it the content grows.
class SuperScrollView : public Component
{
public:
    static void Describe(ClassRecord<SuperScrollView>& c);

    StoredObject itemPrefab;
    float itemWidth = 0;   // units
    float itemHeight = 0;
    int maxItemCount = 0;   // one more than this is made
    int datasNum = 0;

    /// Sizes the content and makes the items, as the start does; every call adds another batch. Throws without a scroll
    /// view, its content, or the template.
    void SetScroller();

protected:
    /// Items follow each other towards its negative side.
    virtual Axis ScrollAxis() const = 0;

private:
    void Start() override;
    void Destroyed() override;

    float ItemLength() const { return ScrollAxis() == Axis::Horizontal ? itemWidth : itemHeight; }
    void FindParts();
    void OnScrolled();
    void Place(const Handle<RectTransform>& item, int place, int name) const;

    Handle<ScrollView> mScrollRect;
    Handle<RectTransform> mContentRect;
    int currentItemCount = 0;
    int firstIndex = 0;
    int lastIndex = 14;
    std::vector<Handle<RectTransform>> itemList;   // in the order in which they are shown
    EventBase::Token m_listener = 0;
};

class SuperScrollViewVertical final : public SuperScrollView
{
public:
    static void Describe(ClassRecord<SuperScrollViewVertical>& c) { c.Parent<SuperScrollView>(); }

private:
    Axis ScrollAxis() const override { return Axis::Vertical; }
};

class SuperScrollViewHorizontal final : public SuperScrollView
{
public:
    static void Describe(ClassRecord<SuperScrollViewHorizontal>& c) { c.Parent<SuperScrollView>(); }

private:
    Axis ScrollAxis() const override { return Axis::Horizontal; }
};

}   // namespace ui
