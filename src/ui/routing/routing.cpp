#include "ui/routing/routing.h"

#include "ui/routing/drag_components.h"
#include "ui/routing/gui_msg_handler.h"
#include "ui/routing/gui_root.h"
#include "ui/routing/gui_touch.h"
#include "ui/routing/lua_ozmic_event_listener.h"
#include "ui/routing/picture_functions.h"
#include "ui/routing/qgui_msg_handler.h"
#include "ui/routing/small_components.h"
#include "ui/routing/toolkit_functions.h"
#include "ui/routing/ui_functions.h"

namespace ui {

void DescribeRouting(script::ScriptRegistry& r)
{
    r.Class<GUIRoot>();
    r.Class<GUIMsgHandler>();
    r.Class<GUITouch>();
    r.Class<GUIKeyInputDeliver>();
    r.Class<QGUIMsgHandler>();
    r.Class<QGUIEventListenner>();
    r.Class<QGUIDragEventListenner>();
    r.Class<OtherEventListenner>();
    r.Class<QGUIBtnOnClickEventLogic>();
    r.Class<LuaOzmicEventListener>();
    r.Class<Dragable>();
    r.Class<DragGameObject>();
    r.Class<DragImage>();
    r.Class<InputFieldExtend>();
    r.Class<UIDelayNotify>();
    r.Class<UIActivator>();
    r.Class<CommonTips>();
    r.Class<UIUserData>();
    r.Extend<GameObject>(LuaOzmicEventListener::DescribeObjectMembers);
    r.Extend<GameObject>(UIUserData::DescribeObjectMembers);
    DescribeUiFunctions(r.Table("GameUtil"));
    DescribeToolkitFunctions(r.Table("GameUtil"));
    DescribePictureFunctions(r.Table("GameUtil"));
}

}   // namespace ui
