/*
 * Classifies a slot's freshly sampled touch as new or continued, and records where it began and
 * ended.
 */
#include "entities/input/touch_state.h"

namespace entities {

bool TouchState::Update(bool wasEmpty)
{
    const TouchPhase phase = ThisTouch.phase();
    if (phase == TouchPhase::Ended)
        EndTouch = ThisTouch;

    IsNew = phase == TouchPhase::Began || wasEmpty || LastTouch.IsOver();
    if (IsNew) {
        BeginTouch = ThisTouch;
        HasMoved = false;
    } else if (phase == TouchPhase::Moved && !IsInScope(BeginTouch.position(), ThisTouch.position())) {
        // Stays set until the next new touch, even if the finger returns.
        HasMoved = true;
    }
    return true;
}

}   // namespace entities
