#pragma once

#include "ui/routing/message_table.h"

namespace ui {

/// The router of a toolkit panel: turns the events of its widgets into calls of the panel's message table, and calls
/// "tick" there. GUITouch::Listen (gui_touch.cpp) lists the events.
///
///     local router = panel:AddComponent("GUIMsgHandler")
///     router:SetMsgTable(Bag, bag)        -- function Bag:onClick(name) ... end
///     router:Touch(panel)
class GUIMsgHandler final : public Component
{
public:
    static void Describe(ClassRecord<GUIMsgHandler>& c);

    /// The optional functions of a message table.
    enum FUNCMASK
    {
        ONTICK = 1
    };

    int m_tickCount = -1;    // "tick" comes in the frames whose number is a multiple of this; with 0 in all
    std::string m_LuaFile;   // only stored

    /// See MessageTable::Set. Whether there is a "tick" is looked up here only.
    void SetMsgTable(script::LuaReference msgTable = {}, script::LuaReference instance = {});
    const MessageTable& Table() const { return m_table; }

    /// Hooks the objects on and below `go` that have a box collider, a bar or a play-tween now, inactive ones too. One
    /// of another router moves to this one.
    void Touch(GameObject& go) { TouchOrNot(go, true); }
    /// Unhooks them from whichever router has them.
    void UnTouch(GameObject& go) { TouchOrNot(go, false); }

private:
    void Update(float) override;
    void Destroyed() override { m_table.Set(); }

    void TouchOrNot(GameObject& go, bool isTouch);

    MessageTable m_table;
    int m_funcmask = std::numeric_limits<int>::max();
};

}   // namespace ui
