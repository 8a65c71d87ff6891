/*
 * Registers the pointer and axis event data with their class records: the parent BaseEventData, a
 * constructor without arguments, and the fields by name.
 */
#include "engine/canvas/events/event_data.h"

namespace engine {

void PointerEventData::Describe(ClassRecord<PointerEventData>& c)
{
    using P = PointerEventData;
    c.Parent<BaseEventData>().Constructor<>();
    // The string is what the record knows the field by. Renaming the C++ member leaves that name
    // as it is until the string is changed too.
    c.Field("pointerId", &P::pointerId);
    c.Field("button", &P::button);
    c.Field("position", &P::position);
    c.Field("delta", &P::delta);
    c.Field("pressPosition", &P::pressPosition);
    c.Field("scrollDelta", &P::scrollDelta);
    c.Field("pointerEnter", &P::pointerEnter);
    c.Field("enterEventCamera", &P::enterEventCamera);
    c.Field("pressEventCamera", &P::pressEventCamera);
    c.Field("pointerPress", &P::pointerPress);
    c.Field("pointerDrag", &P::pointerDrag);
    c.Field("dragging", &P::dragging);
    c.Field("eligibleForClick", &P::eligibleForClick);
    c.Field("useDragThreshold", &P::useDragThreshold);
}

void AxisEventData::Describe(ClassRecord<AxisEventData>& c)
{
    c.Parent<BaseEventData>().Constructor<>();
    c.Field("moveDir", &AxisEventData::moveDir);
    c.Field("moveVector", &AxisEventData::moveVector);
}

}   // namespace engine
