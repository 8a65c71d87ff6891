#include "richtext/text/text_spacing.h"

#include "engine/canvas/graphics/text.h"
#include "engine/core/log.h"
#include "engine/text/utf8.h"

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
    const std::string_view text = component->GetText();
    std::size_t vertex = 0;
    float column = 0;
    for (std::size_t at = 0; at < text.size();) {
        const char32_t character = NextCharacter(text, at);
        for (int units = character > 0xffff ? 2 : 1; units > 0; --units, ++column) {
            for (const std::size_t end = std::min(vertex + 4, mesh.vertices.size()); vertex < end; ++vertex)
                mesh.vertices[vertex].position.x += _textSpacing * column;
        }
        if (character == '\n')
            column = 0;
    }
}

void QGUITextColorSpaceSet::Describe(ClassRecord<QGUITextColorSpaceSet>& c)
{
    c.Field("isGammaSpace", &QGUITextColorSpaceSet::isGammaSpace);
    c.Field("colorBefore", &QGUITextColorSpaceSet::colorBefore);
}

}   // namespace richtext
