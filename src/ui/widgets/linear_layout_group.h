#pragma once

#include "engine/canvas/layout/layout_groups.h"

namespace ui {

using namespace engine;

enum class LinearLayoutOrientation
{
    ScreenLongSide,
    ScreenShortSide,
    Horizontal,
    Vertial
};

/// A row or a column, as the screen's shape says. Write settings through Change.
class LinearLayoutGroup final : public HorizontalOrVerticalLayoutGroup
{
public:
    static void Describe(ClassRecord<LinearLayoutGroup>& c);

    LinearLayoutOrientation m_Orientation = LinearLayoutOrientation::ScreenLongSide;
    bool m_SplitSetting = false;   // the set of the present axis, below, replaces the group's own settings

    RectOffset m_HorizontalPadding;
    RectOffset m_VerticalPadding;
    float m_HorizontalSpacing = 0;
    float m_VerticalSpacing = 0;
    TextAnchor m_HorizontalChildAlignment = TextAnchor::UpperLeft;
    TextAnchor m_VerticalChildAlignment = TextAnchor::UpperLeft;
    bool m_HorizontalChildForceExpandWidth = true;
    bool m_VerticalChildForceExpandWidth = true;
    bool m_HorizontalChildForceExpandHeight = true;
    bool m_VerticalChildForceExpandHeight = true;

    /// `group.Change(&LinearLayoutGroup::m_VerticalSpacing, 8)`
    template <class T>
    void Change(T LinearLayoutGroup::*setting, std::type_identity_t<T> value)
    {
        if (Assign(this->*setting, value))
            ApplySettings();
    }

    Axis MainAxis() const override;

private:
    template <auto Setting>
    static void DescribeOwn(ClassRecord<LinearLayoutGroup>& c, const char* name);

    void Update(float dt) override;

    void ApplySettings();

    std::optional<Axis> m_lastOrientation;
};

}   // namespace ui
