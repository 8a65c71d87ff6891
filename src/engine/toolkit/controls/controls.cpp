#include "engine/toolkit/controls/controls.h"

#include "engine/core/frame.h"
#include "engine/toolkit/controls/ui_button_message.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/events/ui_event_listener.h"
#include "engine/toolkit/tweens/ui_play_tween.h"

namespace engine {

void DescribeToolkitControls(Registry& registry)
{
    registry.Class<UICamera>();
    registry.Class<UIEventListener>();
    registry.Class<UIPlayTween>();
    registry.Class<UIButtonMessage>();

    Frame::On(Phase::Events, UICamera::RunEvents);
}

}   // namespace engine
