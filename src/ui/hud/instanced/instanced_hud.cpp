/*
 * Registers the instanced bars and billboards with the script layer and adds three functions to
 * the GameUtil table. Each of the three only forwards to the BillBoardHudComponent it is called
 * on, so no state is kept here.
 */
#include "ui/hud/instanced/instanced_hud.h"

#include "ui/hud/instanced/bill_board_hud_component.h"
#include "ui/hud/instanced/billboard.h"
#include "ui/hud/instanced/billboard_logic.h"

namespace ui {

namespace {

void SetUHudText(GameObject& object, std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
                 std::string_view effectName, bool isCrit, Vector3 velocity, bool useGravity, float x, float y, float z,
                 On<BillBoardHudComponent> hud, float attackType, float scale, float image)
{
    hud->Add(object, text, fontName, fontSize, lifeTime, effectName, isCrit, velocity, useGravity, {x, y, z},
             attackType, scale, image);
}

}   // namespace

void DescribeInstancedHud(script::ScriptRegistry& r)
{
    r.Class<BillboardLogic>().Class<BillBoardHudComponent>();
    r.Class<Billboard>().Class<YBillboard>().Class<billboard>();

    script::FunctionTable& util = r.Table("GameUtil");
    // The list gives the types of the first nine parameters in order, from object to useGravity;
    // velocity is the eighth, and its own message repeats that number. Whoever reorders
    // SetUHudText must reorder this list too.
    util.Function("SetUHudText", SetUHudText,
                  {"gameobject",
                   "string",
                   "string",
                   "int",
                   "float",
                   "string",
                   "boolean",
                   {"vector3", "SetHudText: param 8 must be Vector3"},
                   "bool"},
                  "SetHudText: param {} must be {word}");
    util.Function("UpdateUHudOffset", [](On<BillBoardHudComponent> hud) { hud->UpdateOffset(); });
    util.Function("InitUHudData", [](On<BillBoardHudComponent> hud) { hud->InitData(); });
}

}   // namespace ui
