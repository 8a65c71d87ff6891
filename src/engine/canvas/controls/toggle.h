#pragma once

#include "engine/canvas/controls/selectable.h"

namespace engine {

/// A check box: a click or a submit switches it.
class Toggle : public Selectable, public PointerClickHandler, public SubmitHandler
{
public:
    static void Describe(ClassRecord<Toggle>& c);

    bool IsOn() const { return m_isOn; }
    void SetOn(bool on);
    /// The check mark, which fades in and out; optional.
    Graphic* GetGraphic() const { return m_graphic.Get(); }
    void SetGraphic(Graphic* graphic);

    EventRef<bool> onValueChanged = MakeEvent<bool>();

    void OnPointerClick(PointerEventData& data) override;
    void OnSubmit(BaseEventData& data) override;

protected:
    void Enabled() override;

private:
    void ShowMark(float seconds);

    Handle<Graphic> m_graphic;
    bool m_isOn = false;
};

}   // namespace engine
