#pragma once

#include "engine/maths/color.h"

#include <vector>

namespace engine {

/// "#rgb", "#rgba", "#rrggbb", "#rrggbbaa", or a common name such as "red". None for anything else.
std::optional<Color32> ParseColor(std::string_view text);

/// <b>, <i>, <size=20>, <color=#ff8000>, <material=1> or <material>, or the tag that closes one.
struct RichTag
{
    enum class Kind
    {
        Bold,
        Italic,
        Size,
        Color,
        Material
    };

    Kind kind = Kind::Bold;
    bool closes = false;
    int size = 0;
    Color32 color;
    std::size_t start = 0;    // byte of the text
    std::size_t length = 0;   // bytes, all ASCII
};

/// The tags of a text in their order. Only pairs count: a tag without its partner is text, like an unknown one.
void FindRichTags(std::string_view text, std::vector<RichTag>& tags);

}   // namespace engine
