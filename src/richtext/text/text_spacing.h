#pragma once

#include "engine/canvas/graphics/graphic.h"

namespace richtext {

using namespace engine;

/// Spreads the canvas text beside it. Each line, wrapped ones too, keeps the place of its first character; tags take no
/// room.
class TextSpacing final : public MeshEffect
{
public:
    static void Describe(ClassRecord<TextSpacing>& c);

    /// Units between two characters.
    void SetSpacing(float spacing);
    void ModifyMesh(VertexList& mesh) override;

private:
    float _textSpacing = 1;
};

/// Two settings of a text that templates carry and the client doesn't read.
class QGUITextColorSpaceSet final : public Component
{
public:
    static void Describe(ClassRecord<QGUITextColorSpaceSet>& c);

    bool isGammaSpace = false;
    std::string colorBefore;
};

}   // namespace richtext
