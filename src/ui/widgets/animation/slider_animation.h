#pragma once

#include "engine/canvas/controls/slider.h"
#include "script/lua_callback.h"

namespace ui {

using namespace engine;

/// Beside a slider of the range 0 to 1: fills it up to a target at an even pace. A lower target is taken at once.
class SliderAnimation final : public Component
{
public:
    static void Describe(ClassRecord<SliderAnimation>& c);

    /// `duration`: the seconds for the whole slider.
    void SetSpeed(float duration) { m_speed = 1 / duration; }
    void SetMaxValue(int max) { m_maxValue = max; }
    /// The target becomes this part of the maximum.
    void SetTotalValue(int total);
    /// Called in every frame in which the slider is at its target.
    void SetOnFinish(script::LUACALLBACKFUNC callback) { m_luaPlayEndCB = std::move(callback); }

private:
    void Created() override { m_slider = Object().Get<Slider>(); }
    void Update(float dt) override;
    void Destroyed() override { m_luaPlayEndCB.unRef(); }

    int m_maxValue = 0;
    int m_totalValue = 0;
    float m_toValue = 0;   // 0 to 1
    float m_speed = 0;     // of the slider's value, a second
    script::LUACALLBACKFUNC m_luaPlayEndCB;
    Handle<Slider> m_slider;
};

}   // namespace ui
