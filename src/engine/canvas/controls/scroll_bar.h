#pragma once

#include "engine/canvas/controls/track_control.h"

namespace engine {

/// A handle as long as the part of something that is in view.
class ScrollBar : public TrackControl
{
public:
    static void Describe(ClassRecord<ScrollBar>& c);

    /// 0 to 1.
    float Value() const { return m_value; }
    void SetValue(float value);
    /// The part of the track that the handle covers, 0 to 1.
    float Size() const { return m_size; }
    void SetSize(float size);

    float NormalizedValue() const override { return m_value; }
    void SetNormalizedValue(float part) override { SetValue(part); }

protected:
    float HandleLength() const override { return m_size; }

private:
    float m_value = 0;
    float m_size = 0.2f;
};

}   // namespace engine
