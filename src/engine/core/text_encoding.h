#pragma once

#include <string>
#include <string_view>

// Text is UTF-8 everywhere inside. These are for bytes from outside, and for those that must go there.
namespace engine {

/// `encoding`: "UTF-8", "UTF-16LE", "GBK" or another name that the system knows; any other raises. What is no valid text
/// becomes U+FFFD.
std::string DecodeText(std::string_view bytes, const char* encoding);
/// What the encoding can't say becomes "?".
std::string EncodeText(std::string_view text, const char* encoding);

}   // namespace engine
