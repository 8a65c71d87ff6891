#include "native/zlib_uncompress.h"

#include <zlib.h>

namespace native {

bool exp_zlib_uncompress(const char* data, std::size_t dataSize, char* buffer,
                         std::size_t uncompressedDataSize) noexcept
{
    uLongf size = uncompressedDataSize;
    return uncompress(reinterpret_cast<Bytef*>(buffer), &size, reinterpret_cast<const Bytef*>(data), dataSize) ==
               Z_OK &&
           size == uncompressedDataSize;
}

}   // namespace native
