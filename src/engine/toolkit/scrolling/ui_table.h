#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/toolkit/event_delegate.h"

namespace engine {

/// Places its children when it starts and when it is asked to. In between it is switched off.
class UILayout : public Component
{
public:
    static void Describe(ClassRecord<UILayout>& c);

    /// The nearest one on the object or above it; null when there is none.
    static UILayout* Above(const GameObject& object);

    virtual void Reposition() = 0;
    /// True asks for that in this frame's late phase.
    void SetRepositionNow(bool now);

protected:
    void Start() override;
    void Late(float dt) override;

    bool m_hasStarted = false;
    bool m_isDue = false;
};

enum class UITableDirection
{
    Down,
    Up
};

/// Rows and columns that are as large as their largest cell, from the object's position to the right.
class UITableLayout : public UILayout
{
public:
    static void Describe(ClassRecord<UITableLayout>& c);

    int columns = 0;   // 0 or less: one row
    UITableDirection direction = UITableDirection::Down;
    Vector2 padding;                // around each cell
    bool keepWithinPanel = false;   // afterwards it is moved into its panel's clip region
    EventDelegates onReposition;

protected:
    /// Places them by the bounds of their widgets, each in the middle of its row's height, and calls `onReposition`.
    void Arrange(std::span<const Handle<GameObject>> items);
};

/// A table of its active children.
class UITable final : public UITableLayout
{
public:
    static void Describe(ClassRecord<UITable>& c) { c.Parent<UITableLayout>(); }

    void Reposition() override;
};

}   // namespace engine
