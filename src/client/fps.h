#pragma once

#include "engine/core/scene/component.h"
#include "engine/render/cameras/draw_events.h"
#include "foundation/time/frame_rate.h"

#include <string>

namespace client {

using namespace engine;

/// Shows the frame rate on top of the picture while its object is active.
class FPS final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<FPS>&) {}

private:
    void DrawGui() override;

    foundation::FrameRate m_rate;
    std::string curFPS;
};

}   // namespace client
