#include "richtext/richtext.h"

#include "richtext/chat/ec_chat_utility.h"
#include "richtext/text/inline_sprites.h"
#include "richtext/text/inline_text.h"
#include "richtext/text/sprite_asset.h"
#include "richtext/text/text_spacing.h"

namespace richtext {

void DescribeRichText(script::ScriptRegistry& r)
{
    LuaChatItemUtility::Describe(r);
    r.Class<CustomFont>().Class<SpriteAsset>().Class<AtlasImage>();
    r.Class<InlineText>().Class<TextSpacing>().Class<QGUITextColorSpaceSet>();
    r.Class<SpriteInforGroup>().Class<InlineSpriteAsset>().Class<SpriteGraphic>().Class<InlineManager>();
}

}   // namespace richtext
