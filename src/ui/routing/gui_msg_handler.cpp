/*
 * Ties a panel's widgets to one message table and sends "tick" to that table. SetMsgTable stores
 * the table and settles whether Update has anything to send, while TouchOrNot puts a GUITouch on
 * the objects it hooks. Hooks and table can be set in either order, because GUITouch asks for the
 * table only when an event arrives.
 */
#include "ui/routing/gui_msg_handler.h"

#include "engine/core/frame.h"
#include "engine/physics/colliders.h"
#include "ui/routing/gui_touch.h"

namespace ui {

namespace {

bool IsHookable(const GameObject& object)
{
    return object.Get<BoxCollider>() || object.Get<UIProgressBar>() || object.Get<SpringPanel>() ||
           object.Get<UIPlayTween>();
}

}   // namespace

void GUIMsgHandler::Describe(ClassRecord<GUIMsgHandler>& c)
{
    c.Field("m_tickCount", &GUIMsgHandler::m_tickCount);
    c.Field("m_LuaFile", &GUIMsgHandler::m_LuaFile).Hidden();
    DescribeRouter(c, &GUIMsgHandler::SetMsgTable);
}

void GUIMsgHandler::Update(float)
{
    // The test for 0 has to come before the modulo. With 3, frames 3, 6 and 9 pass.
    if ((m_funcmask & ONTICK) && (m_tickCount == 0 || Frame::Number() % m_tickCount == 0))
        m_table.Send(PlainMessage<"tick">, Object());
}

void GUIMsgHandler::SetMsgTable(script::LuaReference msgTable, script::LuaReference instance)
{
    m_table.Set(std::move(msgTable), std::move(instance));
    // Starts from all bits again, so a table with "tick" gets it even after one without.
    m_funcmask = std::numeric_limits<int>::max();
    if (!m_table.HasFunction("tick"))
        m_funcmask &= ~ONTICK;
}

void GUIMsgHandler::TouchOrNot(GameObject& go, bool isTouch)
{
    for (const engine::Transform* each : go.GetAllInChildren<engine::Transform>(true)) {
        GameObject& object = each->Object();
        if (!IsHookable(object))
            continue;
        if (isTouch)
            object.GetOrAdd<GUITouch>().Hook(*this);
        else if (auto* marker = object.Get<GUITouch>())
            marker->msgHandler = nullptr;
    }
}

}   // namespace ui
