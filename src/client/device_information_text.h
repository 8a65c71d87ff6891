#pragma once

#include "engine/canvas/graphics/text.h"

namespace client {

using namespace engine;

/// Beside a Text: once a second writes the operating system, the graphics device and the main camera's size into it.
class DeviceInformationText final : public Component
{
public:
    static void Describe(ClassRecord<DeviceInformationText>&) {}

private:
    void Start() override;
    void Update(float dt) override;

    Handle<Text> text;
    float t = 1;   // seconds since the last refresh
};

}   // namespace client
