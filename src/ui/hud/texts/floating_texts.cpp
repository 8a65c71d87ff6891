#include "ui/hud/texts/floating_texts.h"

#include "ui/hud/texts/hud_text2.h"

namespace ui {

void DescribeFloatingTexts(script::ScriptRegistry& r)
{
    r.Class<HUDText2>();

    script::FunctionTable& util = r.Table("GameUtil");
    util.Function("PreloadHUDFont", HUDText2::CreateKGUIFont, {"string", "string"});
}

}   // namespace ui
