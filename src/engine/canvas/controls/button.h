#pragma once

#include "engine/canvas/controls/selectable.h"

namespace engine {

/// Fires on a tap, a click with the left button, or a submit.
class Button : public Selectable, public PointerClickHandler, public SubmitHandler
{
public:
    static void Describe(ClassRecord<Button>& c);

    EventRef<> onClick = MakeEvent<>();

    void OnPointerClick(PointerEventData& data) override;
    void OnSubmit(BaseEventData& data) override;
};

}   // namespace engine
