/*
 * Registers the classes of widgets, tweens and controls, and has the frame step all tweeners in
 * its tween phase.
 */
#include "engine/toolkit/toolkit.h"

#include "engine/core/frame.h"
#include "engine/toolkit/controls/controls.h"
#include "engine/toolkit/tweens/transform_tweens.h"
#include "engine/toolkit/widgets/widgets.h"

namespace engine {

void DescribeToolkit(Registry& registry)
{
    DescribeWidgets(registry);
    registry.Class<UITweener>().Class<TweenPosition>().Class<TweenRotation>().Class<TweenScale>();

    Frame::On(Phase::Tweens, UITweener::StepAll);
    DescribeToolkitControls(registry);
}

}   // namespace engine
