#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/cameras/draw_events.h"

#include <cstdint>
#include <string>

namespace foundation {

using namespace engine;

/// Frames a second, measured over at least a second of game time.
class FrameRate
{
public:
    /// Once a frame. True when a measurement has ended: Value is new.
    bool Update();
    float Value() const { return m_value; }
    /// Forgets what has been measured.
    void Restart() { *this = {}; }

private:
    float m_start = 0;   // of the measurement; 0: the next frame begins one
    std::int64_t m_startFrame = 0;
    float m_value = 0;
};

/// Shows the frame rate on top of the picture while its object is active.
class FPS final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<FPS>&) {}

private:
    void DrawGui() override;

    FrameRate m_rate;
    std::string curFPS;
};

}   // namespace foundation
