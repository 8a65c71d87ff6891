/*
 * Makes the HUD components and their helper functions known to scripts. The classes are registered
 * first, then the functions are put into the GameUtil table, where they forward to static members
 * of the text classes and of EntityTexts.
 */
#include "ui/hud/texts/floating_texts.h"

#include "entities/ec_object_component.h"
#include "ui/hud/plates/entity_texts.h"
#include "ui/hud/plates/follow_target.h"
#include "ui/hud/plates/pate_text.h"
#include "ui/hud/plates/talk.h"
#include "ui/hud/texts/hud_number.h"
#include "ui/hud/texts/hud_text3.h"

namespace ui {

namespace {

// Unwraps the entity that the script names and passes the other arguments on unchanged and in the
// same order.
void SetHudText(On<entities::ECObjectComponent> entity, std::string_view text, std::string_view fontName, int fontSize,
                float lifeTime, Vector3 velocity, bool useGravity, bool canOverlapped)
{
    EntityTexts::SetHudTextString(*entity, text, fontName, fontSize, lifeTime, velocity, useGravity, canOverlapped);
}

}   // namespace

void DescribeFloatingTexts(script::ScriptRegistry& r)
{
    r.Class<HUDText2>().Class<HUDText3>().Class<HUDText4>().Class<HUDNumber>();
    r.Class<HUDFollowTarget>().Class<UHUDFollowTarget>();
    r.Class<ECPateTextComponent>().Class<QGUIPateTextComponent>();
    r.Class<TopTalkSizeScale>().Class<BarrageResetTween>();

    script::FunctionTable& util = r.Table("GameUtil");
    // The preloads go to different owners: toolkit fonts to HUDText2, clips to HUDText3, and
    // canvas sprites and fonts to HUDText4.
    util.Function("PreloadHUDFont", HUDText2::CreateKGUIFont, {"string", "string"});
    util.Function("PreloadUHUDAnim", HUDText3::AddAnimClip, {"string", "string"});
    util.Function("PreloadUHUDSprite", HUDText4::AddEffectSprite, {"string", "string"});
    util.Function("PreloadUHUDFont", HUDText4::CreateQGUIFont, {"string", "string"},
                  "PreloadHUDFont: param {} must be {word}");
    // The eight kinds follow the parameters of SetHudText one by one, so a change there has to be
    // repeated here.
    util.Function("SetHudText", SetHudText,
                  {"gameobject",
                   "string",
                   "string",
                   "int",
                   "float",
                   {"vector3", "SetHudText: param 6 must be Vector3"},
                   "bool",
                   "bool"});
    // Sets one static flag, so it isn't tied to a single entity.
    util.Function("EnableHudText", [](bool enable) { EntityTexts::EnableHudText = enable; });
}

}   // namespace ui
