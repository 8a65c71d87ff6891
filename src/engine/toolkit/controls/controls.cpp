/*
 * Makes the toolkit's event, tween, control and scrolling classes known to the registry, and hooks
 * the event camera into the frame. Registering a class and running it are separate here: only
 * UICamera gets a frame callback, while the rest are just described.
 */
#include "engine/toolkit/controls/controls.h"

#include "engine/core/frame.h"
#include "engine/toolkit/controls/ui_button.h"
#include "engine/toolkit/controls/ui_button_message.h"
#include "engine/toolkit/controls/ui_input.h"
#include "engine/toolkit/controls/ui_popup_list.h"
#include "engine/toolkit/controls/ui_progress_bar.h"
#include "engine/toolkit/controls/ui_toggle.h"
#include "engine/toolkit/events/ui_camera.h"
#include "engine/toolkit/events/ui_event_listener.h"
#include "engine/toolkit/scrolling/spring_panel.h"
#include "engine/toolkit/scrolling/ui_scroll_view.h"
#include "engine/toolkit/scrolling/ui_table.h"
#include "engine/toolkit/tweens/color_tweens.h"
#include "engine/toolkit/tweens/ui_play_tween.h"

namespace engine {

void DescribeToolkitControls(Registry& registry)
{
    registry.Class<UICamera>();
    registry.Class<UIEventListener>();

    registry.Class<TweenColor>();
    registry.Class<TweenAlpha>();
    registry.Class<UIPlayTween>();

    // The base goes first: the description of UIButton names UIButtonColor as its parent.
    registry.Class<UIButtonColor>();
    registry.Class<UIButton>();
    registry.Class<UIButtonMessage>();
    registry.Class<UIToggle>();
    registry.Class<UIProgressBar>();
    registry.Class<UISlider>();
    registry.Class<UIScrollBar>();
    registry.Class<UIInput>();
    registry.Class<UIPopupList>();

    registry.Class<UIScrollView>();
    registry.Class<UIScrollDragArea>();
    registry.Class<SpringPanel>();
    registry.Class<UILayout>();
    registry.Class<UITableLayout>();
    registry.Class<UITable>();

    // A static function, so the hook belongs to no single camera and is added here once for each
    // call of this function.
    Frame::On(Phase::Events, UICamera::RunEvents);
}

}   // namespace engine
