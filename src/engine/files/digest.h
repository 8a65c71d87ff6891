#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace engine {

/// An MD5 digest: tells files and texts apart, protects nothing.
struct Md5Digest
{
    std::array<std::uint8_t, 16> bytes{};

    /// 32 hexadecimal digits.
    std::string LowerCase() const;
    std::string UpperCase() const;

    friend bool operator==(const Md5Digest&, const Md5Digest&) = default;
};

Md5Digest Md5(std::string_view bytes);
/// Reads the file piece by piece. Throws like File::ReadAll.
Md5Digest Md5OfFile(const std::string& path);

/// Prepares the crypto library. Threads may be at work in it until the very end of the process, so it must not take
/// itself down at exit: whoever uses it, or a library that does, calls this first.
void StartCrypto();

}   // namespace engine
