#pragma once

#include "engine/canvas/controls/track_control.h"

namespace engine {

/// A number within a range, shown by a fill and a handle. Setters ignore what is no finite number.
class Slider : public TrackControl
{
public:
    static void Describe(ClassRecord<Slider>& c);

    /// Always within the range: a range that moves takes it along.
    float Value() const { return std::max(m_min, std::min(m_value, m_max)); }
    void SetValue(float value) { Change(m_value, value); }
    float MinValue() const { return m_min; }
    void SetMinValue(float value) { Change(m_min, value); }
    float MaxValue() const { return m_max; }
    void SetMaxValue(float value) { Change(m_max, value); }

    float NormalizedValue() const override { return Clamp01((Value() - m_min) / (m_max - m_min)); }
    void SetNormalizedValue(float part) override { SetValue(Lerp(m_min, m_max, part)); }

    /// Optional. A filled Image on it gets the value as its amount; any other is anchored from the start to the value.
    RectTransform* GetFill() const { return m_fill.Get(); }
    void SetFill(RectTransform* fill);

protected:
    void Created() override;
    RectTransform& Track() const override;
    void ShowValue() override;

private:
    void Change(float& field, float value);

    Handle<RectTransform> m_fill;
    float m_min = 0;
    float m_max = 1;
    float m_value = 0;   // may lie outside the range until it is created, so that fields load in any order
    bool m_isCreated = false;
};

}   // namespace engine
