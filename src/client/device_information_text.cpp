/*
 * Looks up its Text once in Start, then rewrites it from Update whenever the timer runs out.
 */
#include "client/device_information_text.h"

#include "engine/device/device.h"
#include "engine/render/cameras/camera.h"
#include "foundation/platform/sys_info.h"

namespace client {

void DeviceInformationText::Start()
{
    text = Object().Get<Text>();
    if (!text)
        throw std::logic_error("DeviceInformationText: a Text was expected on " + ToText(&Object()));
}

void DeviceInformationText::Update(float dt)
{
    // As t starts at 1, the first update with a positive dt writes at once.
    t += dt;
    if (t <= 1)
        return;
    // Reset before the camera is looked for: without one, the next try comes a second later.
    t = 0;
    if (const Camera* camera = Camera::Main(); camera && text) {
        const Rect pixels = camera->PixelRect();
        text->SetText(Device::system + " / " + foundation::SysInfo::getGPUDeviceName() + " / " +
                      ToText(Narrow<int>(pixels.width)) + "x" + ToText(Narrow<int>(pixels.height)));
    }
}

}   // namespace client
