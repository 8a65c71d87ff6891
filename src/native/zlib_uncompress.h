#pragma once

#include <cstddef>

namespace native {

/// Inflates zlib data into the buffer. False when the data is damaged, or gives fewer or more bytes than the buffer has.
bool exp_zlib_uncompress(const char* data, std::size_t dataSize, char* buffer,
                         std::size_t uncompressedDataSize) noexcept;

}   // namespace native
