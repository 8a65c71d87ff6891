#pragma once

#include "engine/assets/text_asset.h"
#include "engine/canvas/events/event.h"
#include "engine/canvas/events/handlers.h"
#include "engine/canvas/graphics/text.h"
#include "richtext/text/inline_codes.h"
#include "script/lua_callback.h"

namespace richtext {

using namespace engine;

/// Canvas text with links and emoji; inline_codes.h tells their codes. Emoji need a material of the shader "EmojiText"
/// with their sheet, and stay letters without rich text or where a pixel-perfect canvas moves the text.
///
/// The text behind an emoji closes up, but lines break, links are hit and sizes are preferred as if the codes were shown.
class InlineText final : public Text, public PointerClickHandler
{
public:
    static void Describe(ClassRecord<InlineText>& c);

    /// The table that all instances share. The first one counts, and only until an emoji is first asked for.
    AssetRef<TextAsset> emojiContent;
    /// A table of its own, in place of the shared one; read once.
    AssetRef<TextAsset> overrideEmojiContent;
    float emojiScale = 6;   // units added on each side of an emoji, which is otherwise as high as a "["
    Vector2 emojiOffset;    // units
    /// With the link's name.
    EventRef<const std::string&> OnHrefClick = MakeEvent<const std::string&>();

    /// Turns on rich text and alignment by geometry.
    void ActiveText();
    void SetVerticesDirty() override;
    /// The text as it is shown: with the names of its links.
    const std::string& OutputText() const { return _OutputText; }
    /// How many characters of that text the quad shows that begins with this one: an emoji has one quad for its code.
    int CharactersOfQuad(int character) const;
    float PreferredWidth() const override;
    float PreferredHeight() const override;

    // Of the shared table.
    int TotalCountOfEmoji() const;
    /// Lines count from 1; "" when there is none.
    std::string EmojiKey(int index) const;
    /// "[0]" without a table of its own; a name that this lacks throws.
    std::string GetOverrideEmojikey(std::string_view name) const;

    /// Called with ID1 to ID5 and the name.
    void RegisterHrefClickEvent(script::LUACALLBACKFUNC callback) { _OnHrefClick = std::move(callback); }
    void OnPointerClick(PointerEventData& data) override;

private:
    void Created() override;
    void OnPopulateMesh(VertexList& mesh) override;
    void TakeTables();
    void FindLinkBoxes(const TextGenerator& generator);
    /// In the generator's pixels.
    void AddQuadsWithEmoji(const TextGenerator& generator, VertexList& mesh) const;

    std::optional<EmojiTable> m_overrideTable;
    bool m_isOverrideEmpty = true;
    EmojiTable::Found emojiDic;   // those that are shown
    std::string m_parsedText;     // what the next two were made of
    std::string _OutputText;
    std::vector<HrefInfo> _ListHrefInfos;
    script::LUACALLBACKFUNC _OnHrefClick;
};

}   // namespace richtext
