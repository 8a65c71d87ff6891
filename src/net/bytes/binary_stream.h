#pragma once

#include "net/bytes/byte_array_helper.h"
#include "net/bytes/octets.h"
#include "script/lua_int64.h"

// How scripts read and write little-endian values.
namespace net {

/// Reads a buffer's bytes in place, as many as it had when the reader was made.
class BinaryReader
{
public:
    static void Describe(ClassRecord<BinaryReader>& c);

    explicit BinaryReader(const Octets& octets) : BinaryReader(octets, octets.View()) {}
    /// Reads just a part of the buffer's content.
    BinaryReader(const Octets& octets, std::string_view part) : m_storage(octets.Storage()), m_bytes(part) {}
    explicit BinaryReader(std::string bytes)
        : m_storage(std::make_shared<std::string>(std::move(bytes))), m_bytes(*m_storage)
    {}

    std::size_t Position() const { return m_position; }
    std::size_t Length() const { return m_bytes.size(); }

    /// Raises MarshalException when fewer bytes are left than the value has.
    template <class T>
    T Read()
    {
        T value = ByteArrayHelper::Read<T>(m_bytes, static_cast<std::int64_t>(m_position));
        m_position += sizeof(T);
        return value;
    }
    /// The same for bytes behind their number. Valid as long as the reader.
    template <class Number>
    std::string_view ReadCounted()
    {
        const auto count = Read<Number>();
        const std::string_view bytes =
            ByteArrayHelper::ReadBytes(m_bytes, static_cast<std::int64_t>(m_position), count);
        m_position += count;
        return bytes;
    }
    /// At the end, what is left. Valid as long as the reader.
    std::string_view ReadBytes(int count);
    std::string ReadUnicodeString(int bytes);

private:
    std::shared_ptr<const std::string> m_storage;
    std::string_view m_bytes;   // of it
    std::size_t m_position = 0;
};

class BinaryWriter
{
public:
    static void Describe(ClassRecord<BinaryWriter>& c);

    template <class T>
    void Write(T value)
    {
        m_bytes.append(reinterpret_cast<const char*>(&value), sizeof(T));
    }
    void WriteBytes(std::string_view bytes) { m_bytes += bytes; }
    std::string_view View() const { return m_bytes; }
    void Clear() { m_bytes.clear(); }

private:
    std::string m_bytes;
};

}   // namespace net
