/*
 * Shows a long list with few items by moving the one that scrolls out at one end to the other.
 * SetScroller sizes the content and makes the items; after that the ScrollView's change event
 * leads to OnScrolled, which measures the offset in item lengths and turns itemList until
 * firstIndex fits. firstIndex, lastIndex and the order of itemList must change together, since the
 * list's front is taken for firstIndex and its back for lastIndex.
 */
#include "ui/controls/super_scroll_view.h"

namespace ui {

void SuperScrollView::Describe(ClassRecord<SuperScrollView>& c)
{
    c.Field("itemPrefab", &SuperScrollView::itemPrefab).Hidden();
    c.Field("itemWidth", &SuperScrollView::itemWidth).Hidden();
    c.Field("itemHeight", &SuperScrollView::itemHeight).Hidden();
    c.Field("maxItemCount", &SuperScrollView::maxItemCount).Hidden();
    c.Field("datasNum", &SuperScrollView::datasNum).Hidden();
}

void SuperScrollView::Start()
{
    SetScroller();
}

void SuperScrollView::Destroyed()
{
    if (mScrollRect)
        mScrollRect->onValueChanged->Remove(m_listener);
}

void SuperScrollView::FindParts()
{
    auto* view = Object().Get<ScrollView>();
    if (!view || !view->content || !itemPrefab)
        throw std::runtime_error(Class().Name() + ": " + Object().Name() +
                                 " needs a ScrollView with a content, and an itemPrefab");
    mContentRect = view->content;
    // Stops if this view is already listened to; otherwise a second SetScroller would have each
    // scroll handled twice.
    if (std::exchange(mScrollRect, view).Get() == view)
        return;
    // Holds a handle instead of a bare `this`, so an event that comes after the component's end
    // does nothing.
    m_listener = view->onValueChanged->Add([self = Handle(this)](Vector2) {
        if (self)
            self->OnScrolled();
    });
}

void SuperScrollView::SetScroller()
{
    FindParts();
    mContentRect->SetSizeWithCurrentAnchors(ScrollAxis(), ItemLength() * float(datasNum));
    // With maxItemCount 9, 100 data give 10 items and 4 data give 4. The handles are tested each
    // round, as code run by a new item may end them.
    for (int k = 0; k < datasNum && k <= maxItemCount && itemPrefab && mContentRect; ++k) {
        const Handle<GameObject> object = &Instantiate(*itemPrefab, &mContentRect->Object());
        if (object)
            object->SetActive(true);
        if (!object)
            continue;
        auto& item = object->GetOrAdd<RectTransform>();
        item.SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        item.SetPivot({0.5f, 0.5f});
        item.Transform().SetLocalScale(Vector3::One());
        Place(&item, currentItemCount++, k);
        lastIndex = k;
        itemList.push_back(&item);
    }
}

void SuperScrollView::Place(const Handle<RectTransform>& item, int place, int name) const
{
    if (!item)
        return;
    Vector3 position;
    Along(position, ScrollAxis()) = -ItemLength() * float(place);
    item->SetAnchoredPosition3D(position);
    item->Object().SetName(ToText(name));
}

void SuperScrollView::OnScrolled()
{
    const float length = ItemLength();
    // Written as a negation so that NaN is turned away along with 0, by which the next step would
    // divide.
    if (!mContentRect || itemList.empty() || !(length > 0))
        return;
    const Vector2 position = mContentRect->AnchoredPosition();
    constexpr float farthest = 1e7f;   // items; a float counts no further
    const float scrolled = std::clamp(Along(position, ScrollAxis()) / length, -farthest, farthest);

    // Of a long jump only the last round through the list shows.
    const int count = static_cast<int>(itemList.size());
    // With 10 items, firstIndex 0 and scrolled 1000.5, rounds is 100 and skipped 980; the loop
    // below then makes the last 20 steps. Skipping whole rounds keeps the list's order, and the
    // rounds left over suffice to place each item anew.
    const int rounds = (static_cast<int>(scrolled) - firstIndex) / count;
    const int skipped = (rounds - std::clamp(rounds, -2, 2)) * count;
    firstIndex += skipped;
    lastIndex += skipped;

    // At most one of the two loops runs. They leave firstIndex between scrolled - 1 and scrolled:
    // 12 for 12.3, and -1 for -0.5.
    while (scrolled > float(firstIndex + 1)) {
        std::ranges::rotate(itemList, itemList.begin() + 1);
        ++firstIndex;
        ++lastIndex;
        Place(itemList.back(), lastIndex, lastIndex);
    }
    while (scrolled < float(firstIndex)) {
        std::ranges::rotate(itemList, itemList.end() - 1);
        --firstIndex;
        --lastIndex;
        Place(itemList.front(), firstIndex, firstIndex);
    }
    // With 100 data and lastIndex 104, beyond is 5 and the content 110 items long; back within the
    // data it is 0 and the length is as at the start.
    const float beyond = std::max({float(lastIndex) - float(datasNum) + 1, float(-firstIndex), 0.f});
    mContentRect->SetSizeWithCurrentAnchors(ScrollAxis(), length * (float(datasNum) + 2 * beyond));
}

}   // namespace ui
