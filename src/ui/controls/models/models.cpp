/*
 * Registers the model classes for scripts, together with two functions that read and set the
 * switch shared by the cameras of all QGUIModel elements.
 */
#include "ui/controls/models/models.h"

#include "script/known_object.h"
#include "ui/controls/models/qgui_model.h"
#include "ui/controls/models/touch_scene.h"
#include "ui/controls/models/ui_model.h"

namespace ui {

void DescribeModels(script::ScriptRegistry& r)
{
    r.Class<PartnerModelSetting>();
    r.Class<QGUIModel>();
    r.Class<UIParticle>();
    r.Class<UIModel>();
    r.Class<TouchScene>();
    r.Class<RTT>();

    script::FunctionTable& util = r.Table("GameUtil");
    util.Function("GetAllQGUIModelCamStatus", [] { return QGUIModel::enable_all_model_cam; });
    util.Function("SetAllQGUIModelCamStatus", [](Arguments& in, Results&) {
        // Lua's rules of truth apply: nil, false or a missing argument turns the cameras off, and
        // any other value, even 0, turns them on.
        QGUIModel::enable_all_model_cam = lua_toboolean(script::StateOf(in), 1);
    });
}

}   // namespace ui
