/*
 * Makes the small panel components known to the script registry, with one call for each class. A
 * new one needs its header included here, a static `Describe` and a line in the list.
 */
#include "ui/widgets/small/small.h"

#include "ui/widgets/small/camera_passes.h"
#include "ui/widgets/small/clipping.h"
#include "ui/widgets/small/ec_return_component.h"
#include "ui/widgets/small/game_view.h"
#include "ui/widgets/small/image_states.h"
#include "ui/widgets/small/nested_prefab.h"
#include "ui/widgets/small/placement.h"
#include "ui/widgets/small/switches.h"

namespace ui {

void DescribeSmallWidgets(script::ScriptRegistry& r)
{
    r.Class<UIGaussianBlurLayer>();
    r.Class<UIGammaCorrection>();
    r.Class<UIEffectClip>();
    r.Class<MyMask>();
    r.Class<GrayImage>();
    r.Class<SelectImage>();
    r.Class<QGUIToggleObjects>();
    r.Class<UIEvaluation>();
    r.Class<ScreenOrientationSelector>();
    r.Class<UISelfDestory>();
    r.Class<UISelfDeactive>();
    r.Class<JQRightAlign>();
    r.Class<JQMark>();
    r.Class<SorterTag>();
    r.Class<GuideToPos>();
    r.Class<NestedPrefab>();
    r.Class<ECReturnComponent>();
    // Its `Describe` is empty, so it adds no fields or methods of its own.
    r.Class<GameView>();
}

}   // namespace ui
