/*
 * Registers the chat, HTML and text classes of this folder with the script registry in a single
 * call.
 */
#include "richtext/richtext.h"

#include "richtext/chat/ec_chat_utility.h"
#include "richtext/html/toolkit/ec_chat_entry.h"
#include "richtext/html/toolkit/kgui_html.h"
#include "richtext/text/inline_sprites.h"
#include "richtext/text/inline_text.h"
#include "richtext/text/sprite_asset.h"
#include "richtext/text/text_spacing.h"

namespace richtext {

void DescribeRichText(script::ScriptRegistry& r)
{
    // Gets the registry itself, while the others are named by type.
    LuaChatItemUtility::Describe(r);
    r.Class<KGUIHTML>().Class<KGUILinkText>().Class<KGUIHTMLTest>().Enumeration<AutoScrollType>();
    r.Class<KGUIHtmlComponent>().Class<ECTextItemComponent>();
    r.Class<CustomFont>().Class<SpriteAsset>().Class<AtlasImage>();
    r.Class<InlineText>().Class<TextSpacing>().Class<QGUITextColorSpaceSet>();
    // SpriteInfor isn't in this list; a Marshal specialisation names its fields instead.
    r.Class<SpriteInforGroup>().Class<InlineSpriteAsset>().Class<SpriteGraphic>().Class<InlineManager>();
}

}   // namespace richtext
