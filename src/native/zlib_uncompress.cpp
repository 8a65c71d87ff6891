/*
 * Inflates a whole zlib stream in one call to libdeflate, for callers that know the exact size of
 * the result.
 */
#include "native/zlib_uncompress.h"

#include <libdeflate.h>

#include <memory>

namespace native {

bool exp_zlib_uncompress(const char* data, std::size_t dataSize, char* buffer,
                         std::size_t uncompressedDataSize) noexcept
{
    // One for each thread, made at its first call, because a decompressor can't serve two threads
    // at once.
    thread_local const std::unique_ptr<libdeflate_decompressor, void (*)(libdeflate_decompressor*)> decompressor(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    return decompressor && libdeflate_zlib_decompress(decompressor.get(), data, dataSize, buffer, uncompressedDataSize,
                                                      nullptr) == LIBDEFLATE_SUCCESS;
}

}   // namespace native
