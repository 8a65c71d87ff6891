/*
 * Makes the toolkit's enumerations known to scripts and adds to game objects a method that raises
 * their panels to a given depth through UITools.
 */
#include "engine/toolkit/controls/ui_progress_bar.h"
#include "engine/toolkit/scrolling/ui_scroll_view.h"
#include "engine/toolkit/scrolling/ui_table.h"
#include "engine/toolkit/tweens/ui_tweener.h"
#include "engine/toolkit/widgets/ui_label.h"
#include "engine/toolkit/widgets/ui_panel.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "script/engine/engine_classes.h"

namespace script {

void DescribeToolkitClasses(ScriptRegistry& r)
{
    r.Enumeration<AnchorUpdate>();
    r.Enumeration<BarDirection>();
    r.Enumeration<CountedWidgets>();
    r.Enumeration<LabelAlignment>();
    r.Enumeration<LabelCrispness>();
    r.Enumeration<LabelEffect>();
    r.Enumeration<LabelOverflow>();
    r.Enumeration<UIClipping>();
    r.Enumeration<UIMovement>();
    r.Enumeration<UIPivot>();
    r.Enumeration<UISpriteType>();
    r.Enumeration<UITableDirection>();
    // These two are nested in UITweener, so their script names are written out with the class in
    // front.
    r.Enumeration("UITweenerMethod", Enumerators<UITweener::Method>());
    r.Enumeration("UITweenerStyle", Enumerators<UITweener::Style>());

    r.Extend<GameObject>([](ClassRecord<GameObject>& c) {
        // The object counts as argument 1, which makes the depth number 2 in the check and its
        // message.
        c.Method(
             "BringUIPanelTopDepth",
             [](GameObject& object, int depth) { return UITools::BringPanelsAbove(object, depth); }, Self::Lookup)
            .Check(2, ValueKind::Number, "BringUIPanelTopDepth #2 must be a integer");
    });
}

}   // namespace script
