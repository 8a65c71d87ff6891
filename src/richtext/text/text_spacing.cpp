/*
 * Moves the finished quads of a text sideways, by a distance that grows along each line. A changed
 * spacing marks the graphic; ModifyMesh reads characters and lines from the generator of the Text
 * on the same object, so these must belong to the text that the mesh was made from.
 */
#include "richtext/text/text_spacing.h"

#include "engine/core/log.h"
#include "richtext/text/inline_text.h"

namespace richtext {

void TextSpacing::Describe(ClassRecord<TextSpacing>& c)
{
    c.Parent<MeshEffect>();
    c.Property(
        "_textSpacing", [](TextSpacing& self) { return self._textSpacing; }, &TextSpacing::SetSpacing);
}

void TextSpacing::SetSpacing(float spacing)
{
    if (Assign(_textSpacing, spacing))
        MarkGraphic();
}

void TextSpacing::ModifyMesh(VertexList& mesh)
{
    if (!IsActiveAndEnabled() || mesh.vertices.empty())
        return;
    const Text* component = Object().Get<Text>();
    if (!component)
        return Log::Error("Missing Text component");
    const std::span<const TextCharacter> characters = component->Generator().Characters();
    const std::span<const TextLine> lines = component->Generator().Lines();
    const auto* withEmoji = dynamic_cast<const InlineText*>(component);
    std::size_t line = 0;
    float column = 0;
    for (std::size_t quad = 0, i = 0; quad < mesh.vertices.size() / 4 && i < characters.size(); ++quad) {
        // A line start that i has reached sets the column back: with lines starting at 0 and 3, a
        // spacing of 2 and no tags, characters 0 to 3 move by 0, 2, 4 and 0.
        for (; line < lines.size() && lines[line].firstCharacter <= static_cast<int>(i); ++line)
            column = 0;
        for (UIVertex& vertex : std::span(mesh.vertices).subspan(quad * 4, 4))
            vertex.position.x += _textSpacing * column;
        if (characters[i].width > 0)
            ++column;
        // One quad of an InlineText can stand for several characters, so a step of 1 would pair
        // later quads with the wrong ones.
        i += withEmoji ? withEmoji->CharactersOfQuad(static_cast<int>(i)) : 1;
    }
}

void QGUITextColorSpaceSet::Describe(ClassRecord<QGUITextColorSpaceSet>& c)
{
    c.Field("isGammaSpace", &QGUITextColorSpaceSet::isGammaSpace);
    c.Field("colorBefore", &QGUITextColorSpaceSet::colorBefore);
}

}   // namespace richtext
