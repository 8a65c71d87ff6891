/*
 * Registers the toolkit's classes and hooks its per-frame work into the Layout phase.
 */
#include "engine/toolkit/widgets/widgets.h"

#include "engine/core/frame.h"
#include "engine/toolkit/widgets/toolkit_update.h"
#include "engine/toolkit/widgets/ui_label.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_root.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace engine {

void DescribeWidgets(Registry& registry)
{
    registry.Class<UIRoot>().Class<UIViewer>().Class<UIAnchorPoint>().Class<UIRect>();
    registry.Class<UIWidget>().Class<UIPanel>().Class<UIDrawCall>().Class<UITools>();
    registry.Class<UIAtlas>().Class<UISprite>().Class<UITexture>().Class<UISpriteAnimation>();
    registry.Class<BMGlyph>().Class<BMFont>().Class<UIFont>().Class<UILabel>();

    // Widgets mostly just mark what has changed; this hook is what gets those marks served once a
    // frame, so without it changes would not reach the screen.
    Frame::On(Phase::Layout, ToolkitUpdate::Run);
}

}   // namespace engine
