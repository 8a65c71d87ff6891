/*
 * Converts between UTF-8 and other encodings, and between bytes and their hexadecimal or Base64
 * form. MeasureCharacter is the one judge of UTF-8: IsUtf8 stops at its first refusal, MendUtf8
 * puts U+FFFD there. Other encodings go through the system's iconv in Convert, whose callers say
 * what replaces an unconvertible place and how far to skip. EncodeText mends its text first, so
 * that iconv gets valid UTF-8.
 */
#include "engine/files/text.h"

#include "engine/files/text_pieces.h"

#include <algorithm>
#include <array>
#include <cerrno>
#include <cstdint>
#include <iconv.h>
#include <stdexcept>

namespace engine {

namespace {

constexpr std::string_view ReplacementCharacter = "\xEF\xBF\xBD";

bool IsEncoding(std::string_view name, std::string_view wanted)
{
    // Only `name` is raised to upper case, so `wanted` must be given in it.
    return std::equal(name.begin(), name.end(), wanted.begin(), wanted.end(),
                      [](char a, char b) { return (a >= 'a' && a <= 'z' ? a - 32 : a) == b; });
}

/// Bytes of the UTF-8 character that `text` begins with. For a broken one `valid` is false and the bytes are those that
/// could have begun one, at least 1.
std::size_t MeasureCharacter(std::string_view text, bool& valid)
{
    const auto lead = static_cast<std::uint8_t>(text[0]);
    valid = true;
    if (lead < 0x80)
        return 1;
    // The second byte's range shuts out what is written too long, the halves of UTF-16 and what lies above U+10FFFF.
    const std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    // After E0 a second byte below A0 would be an overlong form, after F0 one below 90; after ED
    // one above 9F would be a surrogate, after F4 one above 8F lies beyond U+10FFFF.
    std::uint8_t low = lead == 0xE0 ? 0xA0 : lead == 0xF0 ? 0x90 : 0x80;
    std::uint8_t high = lead == 0xED ? 0x9F : lead == 0xF4 ? 0x8F : 0xBF;
    valid = lead >= 0xC2 && lead <= 0xF4;
    // The special range holds for the second byte only; the step sets the usual 80 to BF for the
    // rest.
    for (std::size_t i = 1; valid && i < length; ++i, low = 0x80, high = 0xBF) {
        if (i == text.size() || static_cast<std::uint8_t>(text[i]) < low || static_cast<std::uint8_t>(text[i]) > high) {
            valid = false;
            // For E2 82 41 this is 2: the broken start is given up and the "A" is looked at anew.
            return i;
        }
    }
    return valid ? length : 1;
}

std::string MendUtf8(std::string_view bytes)
{
    std::string text;
    text.reserve(bytes.size());
    // Start of the part not yet copied. Whole stretches are appended at once, so a valid text is
    // copied in one go.
    std::size_t kept = 0;
    for (std::size_t i = 0; i < bytes.size();) {
        if (static_cast<std::uint8_t>(bytes[i]) < 0x80) {
            ++i;
            continue;
        }
        bool valid;
        const std::size_t length = MeasureCharacter(bytes.substr(i), valid);
        if (!valid) {
            text.append(bytes, kept, i - kept).append(ReplacementCharacter);
            kept = i + length;
        }
        i += length;
    }
    return text.append(bytes, kept);
}

/// `step`: bytes to leave out where the source can't be converted, by what stands there.
template <class Step>
std::string Convert(std::string_view source, const char* from, const char* to, std::string_view replacement, Step step)
{
    iconv_t converter = iconv_open(to, from);
    if (converter == iconv_t(-1))
        throw std::invalid_argument(std::string("text encoding: \"") + from + "\" to \"" + to + "\" is not known");
    // Closes the converter on every way out, exceptions included.
    const struct Closer
    {
        iconv_t converter;
        ~Closer() { iconv_close(converter); }
    } closer{converter};

    std::string result;
    std::array<char, 1024> buffer;
    char* in = const_cast<char*>(source.data());
    std::size_t inLeft = source.size();
    while (inLeft > 0) {
        char* out = buffer.data();
        std::size_t outLeft = buffer.size();
        const std::size_t answer = iconv(converter, &in, &inLeft, &out, &outLeft);
        // Kept at once, since the append below may change errno.
        const int reason = answer == std::size_t(-1) ? errno : 0;
        result.append(buffer.data(), out);
        // E2BIG only means that the buffer is full; the next round goes on from where `in` stands.
        if (reason != 0 && reason != E2BIG) {
            result += replacement;
            // The step may be longer than what is left: a lone last byte of UTF-16LE has a step of
            // 2.
            const std::size_t skipped = std::min(inLeft, step(std::string_view(in, inLeft)));
            in += skipped;
            inLeft -= skipped;
        }
    }
    return result;
}

/// The system's converter takes suffixes that change its behaviour, and "" for the user's own encoding.
void CheckName(const std::string& encoding)
{
    if (encoding.empty() || encoding.find('/') != std::string::npos)
        throw std::invalid_argument("text encoding: \"" + encoding + "\" is not known");
}

constexpr std::string_view Base64Digits = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}   // namespace

bool IsUtf8(std::string_view bytes)
{
    bool valid = true;
    for (std::size_t i = 0; valid && i < bytes.size();)
        i += MeasureCharacter(bytes.substr(i), valid);
    return valid;
}

std::string DecodeText(std::string_view bytes, const std::string& encoding)
{
    if (IsEncoding(encoding, "UTF-8"))
        return MendUtf8(bytes);
    CheckName(encoding);
    // Skipping a single byte of UTF-16LE would shift all later units by half.
    const std::size_t unit = IsEncoding(encoding, "UTF-16LE") ? 2 : 1;
    return Convert(bytes, encoding.c_str(), "UTF-8", ReplacementCharacter, [unit](std::string_view) { return unit; });
}

std::string EncodeText(std::string_view text, const std::string& encoding)
{
    if (IsEncoding(encoding, "UTF-8"))
        return MendUtf8(text);
    CheckName(encoding);
    // Skips a whole character, so that it yields one "?" and not one for each byte.
    return Convert(MendUtf8(text), "UTF-8", encoding.c_str(), "?", [](std::string_view rest) {
        bool valid;
        return MeasureCharacter(rest, valid);
    });
}

std::string LowerCase(std::string text)
{
    std::ranges::transform(text, text.begin(), LowerCaseLetter);
    return text;
}

std::string EncodeHex(std::string_view bytes)
{
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string text;
    text.reserve(2 * bytes.size());
    for (char c : bytes) {
        const auto byte = static_cast<std::uint8_t>(c);
        text += digits[byte >> 4];
        text += digits[byte & 15];
    }
    return text;
}

std::string EncodeBase64(std::string_view bytes)
{
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (std::size_t i = 0; i < bytes.size(); i += 3) {
        std::uint32_t group = 0;
        for (std::size_t k = 0; k < 3; ++k)
            group = group << 8 | (i + k < bytes.size() ? static_cast<std::uint8_t>(bytes[i + k]) : 0);
        // A digit is real if at least one of its bits comes from the input. With one byte left,
        // two digits and two "=" follow: "A" gives "QQ==".
        for (std::size_t k = 0; k < 4; ++k)
            text += i + k <= bytes.size() ? Base64Digits[group >> (18 - 6 * k) & 63] : '=';
    }
    return text;
}

std::string DecodeBase64(std::string_view text)
{
    auto fail = [] { throw std::invalid_argument("Base64: groups of four letters, digits, \"+\" or \"/\" expected"); };
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    std::uint32_t group = 0;
    int digits = 0;
    int padding = 0;
    for (char c : text) {
        if (c == ' ' || c == '\t' || c == '\r' || c == '\n')
            continue;
        const std::size_t value = Base64Digits.find(c);
        // "=" can only be the third or fourth of a group. `padding` is never set back, so after a
        // padded group nothing but white space is accepted.
        if (c == '=' && digits >= 2)
            ++padding;
        else if (value == std::string_view::npos || padding > 0)
            fail();
        group = group << 6 | (padding ? 0 : static_cast<std::uint32_t>(value));
        if (++digits < 4)
            continue;
        // Each "=" takes one byte away: "QQ==" has a padding of 2 and gives one byte.
        for (int k = 0; k < 3 - padding; ++k)
            bytes += static_cast<char>(group >> (16 - 8 * k));
        digits = 0;
        group = 0;
    }
    // The text ended inside a group; missing padding isn't made up for.
    if (digits != 0)
        fail();
    return bytes;
}

}   // namespace engine
