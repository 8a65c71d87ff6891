#pragma once

#include <string>
#include <string_view>

// Text in the client is UTF-8; this is where other forms come in and go out. A text encoding is named as the system
// knows it ("UTF-8", "UTF-16LE", "GBK", in any case); an unknown one throws std::invalid_argument.
namespace engine {

/// Whether DecodeText would leave the bytes as they are.
bool IsUtf8(std::string_view bytes);

/// What the encoding can't read becomes U+FFFD.
std::string DecodeText(std::string_view bytes, const std::string& encoding = "UTF-8");
/// What the encoding can't write becomes "?".
std::string EncodeText(std::string_view text, const std::string& encoding);

/// Of A to Z only; other letters stay. For paths and names that are compared without regard to case.
std::string LowerCase(std::string text);

/// Two digits a byte: "0AFF".
std::string EncodeHex(std::string_view bytes);

std::string EncodeBase64(std::string_view bytes);
/// White space is skipped; anything else that doesn't belong throws std::invalid_argument.
std::string DecodeBase64(std::string_view text);

}   // namespace engine
