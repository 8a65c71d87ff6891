/*
 * Turns attribute text into colours, numbers and flags, looks up attributes and spans, and writes
 * the values out as text. What can't be read gives the fallback that the caller passed, and
 * nothing is logged here. The number and colour readers rest on ReadWhole, which accepts a text as
 * a whole or not at all. Attribute lookups go through Find, so they agree on case and repeated
 * names.
 */
#include "richtext/html/ht_types.h"

#include "engine/files/text_pieces.h"
#include "richtext/html/ht_engine.h"

#include <charconv>
#include <cstdio>

namespace richtext {

// Defined here because HtColor is incomplete inside its own body; being constexpr, they can fill
// the table in Parse and are ready before any dynamic initialization.
constexpr HtColor HtColor::transparent = {};
constexpr HtColor HtColor::maroon = RGBA(0x80, 0, 0);
constexpr HtColor HtColor::red = RGBA(0xff, 0, 0);
constexpr HtColor HtColor::orange = RGBA(0xff, 0xa5, 0);
constexpr HtColor HtColor::yellow = RGBA(0xff, 0xff, 0);
constexpr HtColor HtColor::olive = RGBA(0x80, 0x80, 0);
constexpr HtColor HtColor::purple = RGBA(0x80, 0, 0x80);
constexpr HtColor HtColor::fuchsia = RGBA(0xff, 0, 0xff);
constexpr HtColor HtColor::silver = RGBA(0xc0, 0xc0, 0xc0);
constexpr HtColor HtColor::white = RGBA(0xff, 0xff, 0xff);
constexpr HtColor HtColor::lime = RGBA(0, 0xff, 0);
constexpr HtColor HtColor::green = RGBA(0, 0x80, 0);
constexpr HtColor HtColor::navy = RGBA(0, 0, 0x80);
constexpr HtColor HtColor::blue = RGBA(0, 0, 0xff);
constexpr HtColor HtColor::aqua = RGBA(0, 0xff, 0xff);
constexpr HtColor HtColor::teal = RGBA(0, 0x80, 0x80);
constexpr HtColor HtColor::black = RGBA(0, 0, 0);
constexpr HtColor HtColor::gray = RGBA(0x80, 0x80, 0x80);
constexpr HtColor HtColor::_error = red;

namespace {

// False for an empty text, for anything left over and for a number that T can't hold. `number` may
// have changed even so: "12px" leaves 12 in it.
template <class T>
bool ReadWhole(std::string_view text, T& number, int base)
{
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number, base);
    return error == std::errc() && end == text.data() + text.size();
}

}   // namespace

std::string HtPoint::ToString() const
{
    return HtFormat("(X:{0} Y:{1})", X, Y);
}

std::string HtSize::ToString() const
{
    return HtFormat("(Width:{0} Height:{1})", Width, Height);
}

std::string HtRect::ToString() const
{
    return HtFormat("(X:{0} Y:{1} Width:{2} Height:{3})", X, Y, Width, Height);
}

std::string HtColor::ToString() const
{
    char text[16];
    std::snprintf(text, sizeof(text), "%02X%02X%02X(%02X)", R, G, B, A);
    return text;
}

bool HtColor::TryParse(std::string_view text, std::uint8_t& part)
{
    return ReadWhole(Trimmed(text), part, 16);
}

HtColor HtColor::Parse(std::string_view text, HtColor onError)
{
    if (text.starts_with('#') && (text.size() == 4 || text.size() == 7 || text.size() == 9)) {
        // One digit per part in "#f80", two in the longer forms. "#f80" gives f, 8 and 0, which
        // times 0x11 become ff, 88 and 00; alpha stays 255, as only the nine-character form has a
        // fourth part.
        const std::size_t digits = text.size() == 4 ? 1 : 2;
        std::uint8_t parts[4] = {0, 0, 0, 255};
        for (std::size_t i = 0; 1 + i * digits < text.size(); ++i) {
            if (!TryParse(text.substr(1 + i * digits, digits), parts[i]))
                return onError;
            parts[i] *= digits == 1 ? 0x11 : 1;
        }
        return {parts[0], parts[1], parts[2], parts[3]};
    }
    static constexpr std::pair<std::string_view, HtColor> named[] = {{"transparent", transparent},
                                                                     {"maroon", maroon},
                                                                     {"red", red},
                                                                     {"orange", orange},
                                                                     {"yellow", yellow},
                                                                     {"olive", olive},
                                                                     {"purple", purple},
                                                                     {"fuchsia", fuchsia},
                                                                     {"silver", silver},
                                                                     {"white", white},
                                                                     {"lime", lime},
                                                                     {"green", green},
                                                                     {"navy", navy},
                                                                     {"blue", blue},
                                                                     {"aqua", aqua},
                                                                     {"teal", teal},
                                                                     {"black", black},
                                                                     {"gray", gray}};
    for (const auto& [name, color] : named) {
        if (name == text)
            return color;
    }
    return onError;
}

std::string_view Trimmed(std::string_view text)
{
    // Unsigned, because bytes of UTF-8 above 0x7f would be negative in a signed char and be cut
    // off as blanks.
    while (!text.empty() && static_cast<unsigned char>(text.front()) <= ' ')
        text.remove_prefix(1);
    while (!text.empty() && static_cast<unsigned char>(text.back()) <= ' ')
        text.remove_suffix(1);
    return text;
}

const std::string* HtAttributes::Find(std::string_view name) const
{
    // Searches from the back, so that the last of repeated names wins. The pointer returned holds
    // only until the next Add or Clear.
    const auto found = std::find_if(m_entries.rbegin(), m_entries.rend(),
                                    [&](const auto& entry) { return engine::EqualsIgnoringCase(entry.first, name); });
    return found == m_entries.rend() ? nullptr : &found->second;
}

std::string_view HtAttributes::Text(std::string_view name, std::string_view otherwise) const
{
    const std::string* value = Find(name);
    return value ? *value : otherwise;
}

int HtAttributes::Number(std::string_view name, int otherwise) const
{
    std::string_view text = Trimmed(Text(name));
    // from_chars knows no plus sign. "+5" loses it and reads as 5, while "+-5" keeps it and so
    // fails instead of giving -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);
    int number = 0;
    return ReadWhole(text, number, 10) ? number : otherwise;
}

bool HtAttributes::Flag(std::string_view name, bool otherwise) const
{
    const std::string_view text = Trimmed(Text(name));
    // Only the opposite word turns the default round: with a default of true, "no" is still true.
    return otherwise ? !engine::EqualsIgnoringCase(text, "false") : engine::EqualsIgnoringCase(text, "true");
}

// Plain destruction would recurse once for each ancestor and could exhaust the stack. While this
// span is its parent's sole owner, the loop takes the grandparent out first and then drops the
// parent, whose own destructor finds nothing left to do. It stops at a parent that others still
// hold, or at the end.
HtSpan::~HtSpan()
{
    // In a loop: the text decides how long the chain is.
    while (m_parent.use_count() == 1)
        m_parent = std::shared_ptr(std::move(m_parent->m_parent));
}

const HtSpan* HtSpan::FindRecursivelyById(std::string_view id) const
{
    const HtSpan* span = this;
    while (span && !(span->Id() && *span->Id() == id))
        span = span->m_parent.get();
    return span;
}

}   // namespace richtext
