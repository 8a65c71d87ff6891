#pragma once

#include "engine/maths/geometry.h"

#include <cstdint>
#include <map>
#include <string>
#include <vector>

// The two kinds of code in the text of an InlineText. Texts are UTF-8; positions count UTF-16 units, as the text
// generator does.
//
//     [1#2#3#4#5_6#Shop]      a link: five identifiers, each of which may be empty, and its name
//     [12]                    an emoji: letters and digits, if the table has that key
namespace richtext {

struct HrefInfo
{
    std::int32_t ID1 = 0;
    std::uint32_t ID2 = 0;
    std::uint32_t ID3 = 0;
    std::int32_t ID4 = 0;
    std::string ID5;
    std::string name;
    int startIndex = 0;   // its vertices in the output text, four a unit
    int endIndex = 0;
    std::vector<engine::Rect> boxes;   // one for each line, in the text's own space; none until it is drawn
};

/// Returns the text with each link code replaced by "[name]"; by the bare name when its ID1 is 8, and by nothing when
/// that is negative. A code with a number that doesn't fit stays as it is, with a warning.
std::string ReplaceLinkCodes(std::string_view text, std::vector<HrefInfo>& links);

/// A square of the emoji sheet, in texture coordinates.
struct EmojiInfo
{
    float x = 0;   // of the lower left corner
    float y = 0;
    float size = 0;
    int len = 0;   // of its code, where it was found in a text
};

/// A header line, then lines of six columns between tabs: name, key, anything, x, y, size.
class EmojiTable
{
public:
    /// Ends with a logged error at a line that is damaged, or repeats a key or, with `hasNames`, a name.
    EmojiTable(std::string_view text, bool hasNames);

    /// The emoji of a text with their positions, in order.
    using Found = std::vector<std::pair<int, EmojiInfo>>;
    void FindIn(std::string_view text, Found& found) const;

    std::map<std::string, EmojiInfo, std::less<>> EmojiIndex;   // by key: the whole code
    std::map<int, std::string> EmojiKeys;                       // by line; the header is line 0
    std::map<std::string, std::string, std::less<>> names;      // to keys; without "{" and "}"

private:
    /// Returns what is wrong with it; "" when it was added.
    std::string AddLine(std::string_view line, int number, bool hasNames);
};

}   // namespace richtext
