#pragma once

namespace native {

/// Looks up the IPv6 address of a host and writes it as a text, with zeros behind it, into the 32 bytes at `buffer`. The
/// result is 0, or an error of the look-up; then, and when the text is too long for the buffer, there are only zeros.
int ex_get_ipv6_addr(const char* host, char* buffer) noexcept;

}   // namespace native
