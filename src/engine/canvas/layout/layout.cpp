/*
 * Collects the objects whose layout has changed and rebuilds them from the topmost group down.
 * Mark climbs to that group and queues it; RebuildMarked takes the queue, sorts it and runs up to
 * two passes on each root. A pass handles one axis at a time: it gathers inputs from the children
 * up, then sets rectangles from the parent down. The queue and the root now being rebuilt are
 * shared state, which keeps a rebuild from marking itself again.
 */
#include "engine/canvas/layout/layout.h"

#include "engine/canvas/canvas_behaviour.h"
#include "engine/core/log.h"

#include <climits>

namespace engine {

namespace {

struct LayoutMark
{
    int depth;
    // A handle, as the object may be destroyed between the mark and the rebuild.
    Handle<GameObject> root;
};

struct LayoutState
{
    std::vector<LayoutMark> marks;
    const GameObject* rebuilding = nullptr;
};

LayoutState& Layouts()
{
    // Never deleted, so it stays usable while other statics are being destroyed.
    static auto& state = *new LayoutState;
    return state;
}

/// By index, as `visit` may add components.
template <class Role, class F>
void ForEachRole(const GameObject& object, F visit)
{
    // The active state and the count are read again at each step, so a visitor that deactivates
    // the object ends the loop.
    for (std::size_t i = 1; object.IsActive() && i < object.Components().size(); ++i) {
        Component* component = object.Components()[i];
        if (!component->IsEnabled() || &component->Class() == &ClassOf<RectTransform>())
            continue;
        if (auto* role = dynamic_cast<Role*>(component))
            visit(*role);
    }
}

bool HasController(const GameObject& object, bool onlyGroups)
{
    bool isFound = false;
    ForEachRole<LayoutController>(object, [&](LayoutController& c) { isFound |= !onlyGroups || c.ControlsChildren(); });
    return isFound;
}

// Without an enabled group on the object nothing is visited, which is where the recursion of a
// rebuild ends.
template <class F>
void ForEachControlledChild(GameObject& object, F visit)
{
    if (!HasController(object, true))
        return;
    for (int i = 0; i < object.Transform().ChildCount(); ++i)
        visit(object.Transform().Child(i)->Object());
}

void CalculateInputs(GameObject& object, Axis axis)
{
    ForEachControlledChild(object, [&](GameObject& child) { CalculateInputs(child, axis); });
    ForEachRole<LayoutSource>(object, [&](LayoutSource& source) { source.CalculateLayoutInput(axis); });
}

/// Returns whether an object below a group took another size than that group had counted with.
bool SetRectangles(GameObject& object, Axis axis, bool isInGroup)
{
    bool hasResized = false;
    // Fitters go first, so that a group on the same object shares out the final size.
    ForEachRole<LayoutController>(object, [&](LayoutController& controller) {
        if (controller.ControlsChildren())
            return;
        const RectTransform& rect = object.GetOrAdd<RectTransform>();
        const Vector2 before = rect.Size();
        controller.SetLayout(axis);
        // If a group gave a child 100 units and its fitter makes that 120, the siblings are
        // misplaced and a second pass is needed. The root passes false, as no group in this
        // rebuild has placed it.
        hasResized |= isInGroup && Distance(rect.Size(), before) > 0.01f;
    });
    ForEachRole<LayoutController>(object, [&](LayoutController& controller) {
        if (controller.ControlsChildren())
            controller.SetLayout(axis);
    });
    ForEachControlledChild(object, [&](GameObject& child) { hasResized |= SetRectangles(child, axis, true); });
    return hasResized;
}

/// Returns as SetRectangles.
bool RunPass(GameObject& root)
{
    bool hasResized = false;
    // Widths are finished for the whole tree before any height is measured, since the height of
    // wrapped text depends on its width.
    for (Axis axis : BothAxes) {
        CalculateInputs(root, axis);
        hasResized |= SetRectangles(root, axis, false);
    }
    return hasResized;
}

void RebuildLayout(GameObject& root)
{
    const GameObject* outer = std::exchange(Layouts().rebuilding, &root);
    RunLogged([&] {
        // No more than twice: a group and a fitter that disagree would go on for ever.
        if (RunPass(root))
            RunPass(root);
    });
    // Restored and not cleared, as RebuildNow can be called within another rebuild.
    Layouts().rebuilding = outer;
}

}   // namespace

void Layout::Mark(GameObject& object)
{
    GameObject* root = &object;
    // For a label in a row in a column, this ends at the column, provided the column's parent has
    // no enabled group. A parent without one stops the climb even if there are groups further up.
    while (root->Parent() && HasController(*root->Parent(), true))
        root = root->Parent();
    std::vector<LayoutMark>& marks = Layouts().marks;
    // The sizes that a rebuild sets don't ask for another one.
    if (root == Layouts().rebuilding || (!marks.empty() && marks.back().root.Get() == root))
        return;
    if (root == &object && !HasController(object, false))
        return;
    int depth = 0;
    for (const GameObject* above = root; above; above = above->Parent())
        ++depth;
    marks.push_back({depth, root});
}

void Layout::RebuildNow(RectTransform& root)
{
    RebuildLayout(root.Object());
}

bool Layout::HasMarks()
{
    return !Layouts().marks.empty();
}

void Layout::RebuildMarked()
{
    static auto& due = *new std::vector<LayoutMark>;
    if (Layouts().rebuilding)
        return;
    // Marks set during the rebuilds go into the emptied list and wait for the next call, so `due`
    // doesn't change while it is walked.
    due.swap(Layouts().marks);
    // Outer roots come before the roots inside them, and the id puts marks of the same object side
    // by side for the duplicate test below.
    std::ranges::sort(due, {}, [](const LayoutMark& mark) { return std::pair(mark.depth, mark.root.InstanceId()); });
    for (std::size_t i = 0; i < due.size(); ++i) {
        if (due[i].root && (i == 0 || due[i].root != due[i - 1].root))
            RebuildLayout(*due[i].root);
    }
    due.clear();
}

LayoutSizes Layout::Measure(GameObject& object, Axis axis)
{
    CalculateInputs(object, axis);
    return SizesOf(object, axis);
}

// Each of the three parts is chosen on its own. With preferred sizes of 80 and 50 at priority 0
// the result is 80; a source of priority 1 that says 30 then replaces it. A negative value is
// skipped whatever its priority, so a lower source can still fill that part.
LayoutSizes Layout::SizesOf(const GameObject& object, Axis axis)
{
    static constexpr float LayoutSizes::*parts[] = {&LayoutSizes::minimum, &LayoutSizes::preferred,
                                                    &LayoutSizes::flexible};
    LayoutSizes result{0, 0, 0};
    int priorities[] = {INT_MIN, INT_MIN, INT_MIN};
    ForEachRole<LayoutSource>(object, [&](LayoutSource& source) {
        const LayoutSizes sizes = source.GetLayoutSizes(axis);
        const int priority = source.LayoutPriority();
        for (int i = 0; i < 3; ++i) {
            const float value = sizes.*parts[i];
            if (value >= 0 && std::pair(priority, value) > std::pair(priorities[i], result.*parts[i])) {
                priorities[i] = priority;
                result.*parts[i] = value;
            }
        }
    });
    result.preferred = std::max(result.preferred, result.minimum);
    return result;
}

}   // namespace engine
