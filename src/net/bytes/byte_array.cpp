/*
 * Shows one byte string to scripts in two forms: copied into a list of numbers, or directly as
 * text.
 */
#include "net/bytes/byte_array.h"

namespace net {

void ByteArray::Describe(ClassRecord<ByteArray>& c)
{
    c.Weight([](const ByteArray& self) { return self.bytes.capacity(); });
    c.Property("bytes",
               [](ByteArray& self) { return std::vector<std::uint8_t>(self.bytes.begin(), self.bytes.end()); });
    c.Property("string", &ByteArray::bytes);
}

}   // namespace net
