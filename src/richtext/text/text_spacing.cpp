#include "richtext/text/text_spacing.h"

#include "engine/canvas/graphics/text.h"
#include "engine/core/log.h"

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
    const std::size_t quads = std::min(mesh.vertices.size() / 4, characters.size());
    std::size_t line = 0;
    float column = 0;
    for (std::size_t i = 0; i < quads; ++i) {
        if (line < lines.size() && lines[line].firstCharacter == static_cast<int>(i)) {
            column = 0;
            ++line;
        }
        for (UIVertex& vertex : std::span(mesh.vertices).subspan(i * 4, 4))
            vertex.position.x += _textSpacing * column;
        if (characters[i].width > 0)
            ++column;
    }
}

void QGUITextColorSpaceSet::Describe(ClassRecord<QGUITextColorSpaceSet>& c)
{
    c.Field("isGammaSpace", &QGUITextColorSpaceSet::isGammaSpace);
    c.Field("colorBefore", &QGUITextColorSpaceSet::colorBefore);
}

}   // namespace richtext
