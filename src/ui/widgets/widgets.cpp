/*
 * Makes the widget classes and enumerations known to the script registry in one call of
 * `DescribeWidgets`. It holds no state. `ToggleExt`, `ToggleGroupExt` and `SubPanel` list what
 * scripts may use in a static `Describe` of their own, so a new member of theirs goes there and
 * only a new type needs a line here.
 */
#include "ui/widgets/widgets.h"

#include "ui/widgets/animation/button_scale.h"
#include "ui/widgets/animation/canvas_tweens.h"
#include "ui/widgets/animation/do_swing_utils.h"
#include "ui/widgets/animation/ec_play_tween.h"
#include "ui/widgets/animation/frame_animations.h"
#include "ui/widgets/animation/slider_animation.h"
#include "ui/widgets/button_ex.h"
#include "ui/widgets/dropdown_ext.h"
#include "ui/widgets/empty4_raycast.h"
#include "ui/widgets/images/advance_image.h"
#include "ui/widgets/images/gua_gua_le.h"
#include "ui/widgets/images/radar_chart.h"
#include "ui/widgets/linear_layout_group.h"
#include "ui/widgets/mall/ec_mall.h"
#include "ui/widgets/small/small.h"
#include "ui/widgets/sub_panel.h"
#include "ui/widgets/toggle_ext.h"

namespace ui {

void DescribeWidgets(script::ScriptRegistry& r)
{
    r.Class<ButtonEx>();
    r.Class<DropdownExt>();
    r.Class<Empty4Raycast>();
    r.Class<LinearLayoutGroup>();
    r.Class<SubPanel>();
    r.Class<ToggleExt>();
    r.Class<ToggleGroupExt>();
    // Enumerations are registered apart from the classes that use them; `ToggleEventType`, for
    // one, is the type of a field that `ToggleExt` offers.
    r.Enumeration<LinearLayoutOrientation>();
    r.Enumeration<ToggleEventType>();
    r.Enumeration<ToggleTransition>();

    // Animations.
    r.Class<DOSwingUtils>();
    r.Class<ButtonScale>();
    r.Class<FrameAnimation>();
    r.Class<QGUISpriteAnimation>();
    r.Class<SliderAnimation>();
    r.Class<UIGameObjectAnimation>();
    r.Class<QGUITweenPosition>();
    r.Class<QGUITweenRotation>();
    r.Class<QGUITweenScale>();
    r.Class<QGUITweenAlpha>();
    r.Class<TweenRotation360>();
    r.Class<ECPlayTween>();

    // Images.
    r.Class<AlphaTestedImage>();
    r.Class<AdvanceImage>();
    r.Class<MeshImage>();
    r.Class<PolygonImage>();
    r.Class<RadarChart>();
    r.Class<GuaGuaLe>();

    // The mall.
    r.Class<ECMall>();
    r.Class<ECMallCatalog>();
    r.Class<ECMallCatalogItem>();
    r.Class<ECMallItem>();

    // The small widgets are registered by a function of their own, into the same registry.
    DescribeSmallWidgets(r);
}

}   // namespace ui
