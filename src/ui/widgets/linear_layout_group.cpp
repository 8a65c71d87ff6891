#include "ui/widgets/linear_layout_group.h"

#include "engine/device/screen.h"

namespace ui {

template <auto Setting>
void LinearLayoutGroup::DescribeOwn(ClassRecord<LinearLayoutGroup>& c, const char* name)
{
    using T = std::remove_cvref_t<decltype(std::declval<LinearLayoutGroup&>().*Setting)>;
    c.Property(
        name, [](LinearLayoutGroup& self) { return self.*Setting; },
        [](LinearLayoutGroup& self, T value) { self.Change(Setting, value); });
}

void LinearLayoutGroup::Describe(ClassRecord<LinearLayoutGroup>& c)
{
    using G = LinearLayoutGroup;
    c.Parent<HorizontalOrVerticalLayoutGroup>();
    DescribeOwn<&G::m_Orientation>(c, "Orientation");
    DescribeOwn<&G::m_SplitSetting>(c, "SplitSetting");
    DescribeOwn<&G::m_HorizontalPadding>(c, "horizontalPadding");
    DescribeOwn<&G::m_VerticalPadding>(c, "verticalPadding");
    DescribeOwn<&G::m_HorizontalSpacing>(c, "horizontalSpacing");
    DescribeOwn<&G::m_VerticalSpacing>(c, "verticalSpacing");
    DescribeOwn<&G::m_HorizontalChildAlignment>(c, "horizontalChildAlignment");
    DescribeOwn<&G::m_VerticalChildAlignment>(c, "verticalChildAlignment");
    DescribeOwn<&G::m_HorizontalChildForceExpandWidth>(c, "horizontalChildForceExpandWidth");
    DescribeOwn<&G::m_VerticalChildForceExpandWidth>(c, "verticalChildForceExpandWidth");
    DescribeOwn<&G::m_HorizontalChildForceExpandHeight>(c, "horizontalChildForceExpandHeight");
    DescribeOwn<&G::m_VerticalChildForceExpandHeight>(c, "verticalChildForceExpandHeight");
    c.Method("CalculateLayoutInputHorizontal", [](G& self) { self.CalculateLayoutInput(Axis::Horizontal); });
    c.Method("CalculateLayoutInputVertical", [](G& self) { self.CalculateLayoutInput(Axis::Vertical); });
    c.Method("SetLayoutHorizontal", [](G& self) { self.SetLayout(Axis::Horizontal); });
    c.Method("SetLayoutVertical", [](G& self) { self.SetLayout(Axis::Vertical); });
}

void LinearLayoutGroup::Update(float)
{
    if (Assign(m_lastOrientation, MainAxis()))
        ApplySettings();
}

Axis LinearLayoutGroup::MainAxis() const
{
    using enum LinearLayoutOrientation;
    const bool isLandscape = Screen::Width() > Screen::Height();
    const bool isVertical =
        m_Orientation == Vertial || m_Orientation == (isLandscape ? ScreenShortSide : ScreenLongSide);
    return isVertical ? Axis::Vertical : Axis::Horizontal;
}

void LinearLayoutGroup::ApplySettings()
{
    if (m_SplitSetting) {
        const bool isVertical = MainAxis() == Axis::Vertical;
        padding = isVertical ? m_VerticalPadding : m_HorizontalPadding;
        spacing = isVertical ? m_VerticalSpacing : m_HorizontalSpacing;
        childAlignment = isVertical ? m_VerticalChildAlignment : m_HorizontalChildAlignment;
        forceExpandWidth = isVertical ? m_VerticalChildForceExpandWidth : m_HorizontalChildForceExpandWidth;
        forceExpandHeight = isVertical ? m_VerticalChildForceExpandHeight : m_HorizontalChildForceExpandHeight;
    }
    SetLayoutDirty();
}

}   // namespace ui
