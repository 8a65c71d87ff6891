/*
 * Extends canvas classes for scripts: RectTransform answers to the members of Transform, events
 * take script functions as listeners, and the enumerations of controls, layout and text are
 * registered.
 */
#include "engine/canvas/controls/scroll_view.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/layout/layout_element.h"
#include "engine/text/text_generator.h"
#include "script/engine/engine_classes.h"

namespace script {

namespace {

/// The transform's members, for which the rectangle stands in.
void AddTransformMembers(ClassRecord<RectTransform>& c)
{
    // Only what Transform has at this moment is taken over; a member added to it later would be
    // missing from the rectangle.
    const std::vector<Member>& members = ClassOf<engine::Transform>().Members();
    for (std::size_t i = 0; i < members.size(); ++i) {
        // The wrapper keeps the index and looks the member up again at each call, so the list must
        // not be reordered afterwards. The arguments go on untouched, with the rectangle still in
        // the first place.
        c.Method(members[i].name, [i](RectTransform&, Arguments& in, Results& out) {
            const Member& member = ClassOf<engine::Transform>().Members()[i];
            member.call(member, in, out);
        });
    }
}

}   // namespace

void DescribeCanvasClasses(ScriptRegistry& r)
{
    r.Extend<RectTransform>(AddTransformMembers);
    r.Extend<EventBase>([](ClassRecord<EventBase>& c) {
        // The listener is held by the event, so a function that refers to the event must be removed again.
        c.Method("AddListener", [](EventBase& event, Arguments& in, Results& out) {
            // Argument 1 is the event itself. Without a function the call throws before the event
            // is changed.
            std::shared_ptr<Callable> listener = in.Function(2);
            if (!listener)
                throw std::invalid_argument("AddListener: a function was expected");
            out.Push(event.AddListener(std::move(listener)));
        });
        c.Method("RemoveListener", &EventBase::RemoveListener);
    });
    r.Enumeration<Axis>();
    r.Enumeration<FillMethod>();
    r.Enumeration<FitMode>();
    r.Enumeration<FontStyle>();
    r.Enumeration<HorizontalOverflow>();
    r.Enumeration<ImageType>();
    r.Enumeration<MoveDirection>();
    r.Enumeration<ScrollMovement>();
    r.Enumeration<SelectableTransition>();
    r.Enumeration<SelectionState>();
    r.Enumeration<TextAnchor>();
    r.Enumeration<TrackDirection>();
    r.Enumeration<VerticalOverflow>();
}

}   // namespace script
