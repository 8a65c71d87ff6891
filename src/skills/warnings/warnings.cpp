/*
 * Makes the projector, mesh and line components known to the script registry. Class hands back
 * something the next call can be chained to, so another component takes one more link in the chain
 * and its header above.
 */
#include "skills/warnings/warnings.h"

#include "skills/warnings/fx_area_warning_ctl.h"
#include "skills/warnings/fx_tween_projector_man.h"
#include "skills/warnings/sector_area.h"
#include "skills/warnings/small_warnings.h"

namespace skills {

void DescribeWarnings(script::ScriptRegistry& r)
{
    // With projectors.
    r.Class<FXTweenProjectorMan>().Class<FXTweenControl>();
    r.Class<FXTweenColor>().Class<FXTweenScale>().Class<FXTweenTilesScale>();
    r.Class<FXTweenGameObjectScale>().Class<FXTweenRotation>();

    // With meshes and lines.
    r.Class<FxAreaWarningCtl>().Class<SectorArea>().Class<ECTweenWarningArea>();
    r.Class<UnitAreawarningComponent>().Class<MonsterWarningArea>().Class<AlertRange>();
}

}   // namespace skills
