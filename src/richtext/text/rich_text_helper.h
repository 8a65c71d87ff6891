#pragma once

#include "richtext/peg/substring.h"

#include <span>
#include <vector>

namespace richtext {

enum class TagType
{
    None,
    Bold,
    Italic,
    Size,
    Color
};

/// A tag, or a run of text.
struct RichTextTagInfo
{
    Substring content;
    TagType tagType = TagType::None;   // None: text
    bool isClose = false;
    Substring tagParam = {};   // behind the "="
};

struct RichTextSpanInfo
{
    Substring text;
    bool isVisible = false;   // false: a tag
    bool isBold = false;
    bool isItalic = false;
    int size = 0;   // -1: no size tag is in force
};

/// Splits the markup of canvas text: <b>, <i>, <size=20>, <color=red>, and the escapes \n, \t and \x for any other x.
/// The results are views of the text. Its start reads as if a "<" stood before it: "b>x</b>" is a bold x.
struct RichTextHelper
{
    static TagType TagNameToTagType(std::u16string_view name);
    static std::vector<RichTextTagInfo> ExtractRichTextSpans(std::u16string_view richText);
    /// A tag without its partner is visible text.
    static std::vector<RichTextSpanInfo> ParseRichText(std::u16string_view richText, bool defaultBold,
                                                       bool defaultItalic);
    /// The style inside `tag`, of that outside it.
    static RichTextSpanInfo CalculateTextStyle(RichTextSpanInfo style, const RichTextTagInfo& tag);
    /// Of a size tag's digits: 0 for none, -1 for too many.
    static int ReadSize(std::u16string_view digits);
};

}   // namespace richtext
