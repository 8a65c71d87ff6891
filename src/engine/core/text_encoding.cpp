#include "engine/core/text_encoding.h"

#include <algorithm>
#include <cerrno>
#include <iconv.h>
#include <memory>
#include <stdexcept>

namespace engine {

namespace {

/// The length of what stands at the start of `bytes` and is no valid text.
std::size_t FaultLength(std::string_view bytes, std::string_view encoding)
{
    if (encoding.starts_with("UTF-16"))
        return std::min<std::size_t>(2, bytes.size());
    std::size_t length = 1;
    while (encoding == "UTF-8" && length < bytes.size() && (bytes[length] & 0xC0) == 0x80)
        ++length;
    return length;
}

std::string Convert(std::string_view bytes, const char* from, const char* to, std::string_view replacement)
{
    iconv_t opened = iconv_open(to, from);
    if (opened == iconv_t(-1))
        throw std::invalid_argument(std::string("unknown text encoding: ") + from + " to " + to);
    std::unique_ptr<void, int (*)(iconv_t)> descriptor(opened, iconv_close);

    std::string text;
    while (!bytes.empty()) {
        char* in = const_cast<char*>(bytes.data());
        std::size_t left = bytes.size();
        char buffer[1024];
        char* out = buffer;
        std::size_t room = sizeof(buffer);
        bool failed = iconv(opened, &in, &left, &out, &room) == std::size_t(-1) && errno != E2BIG;
        text.append(buffer, out);
        bytes = bytes.substr(bytes.size() - left);
        if (failed) {
            bytes.remove_prefix(FaultLength(bytes, from));
            text += replacement;
        }
    }
    return text;
}

}   // namespace

std::string DecodeText(std::string_view bytes, const char* encoding)
{
    return Convert(bytes, encoding, "UTF-8", "\xEF\xBF\xBD");
}

std::string EncodeText(std::string_view text, const char* encoding)
{
    // Made valid first: what fails then is a character that the encoding lacks.
    return Convert(DecodeText(text, "UTF-8"), "UTF-8", encoding, "?");
}

}   // namespace engine
