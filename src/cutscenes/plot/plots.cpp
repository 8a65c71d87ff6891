#include "cutscenes/plot/plots.h"

#include "cutscenes/plot/plot_mgr.h"
#include "cutscenes/plot/plot_stage_actions.h"

namespace cutscenes {

void DescribePlots(script::ScriptRegistry& r)
{
    r.Class<PlotEventData>().Class<PlotActionData>();
    r.Class<PlotAnimEventData>().Class<PlotEyesActionData>().Class<PlotMouthActionData>().Class<PlotFaceActionData>();
    r.Class<PlotEffectActionData>().Class<PlotFaceLibActionData>().Class<PlotSpeakOnSideActionData>();
    r.Class<PlotData>().Class<PlotCharacterData>().Class<PlotHelper>();

    r.Class<PlotEvent>().Class<PlotAction>().Class<PlotAnimEvent>();
    r.Class<PlotPlayerMeterialAction>().Class<PlotEyesAction>().Class<PlotMouthAction>().Class<PlotFaceAction>();
    r.Class<PlotFaceLibAction>().Class<PlotEffectAction>().Class<PlotSpeakOnSideAction>();
    r.Class<PlotMgr>();
}

}   // namespace cutscenes
