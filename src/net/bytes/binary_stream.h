#pragma once

#include "net/bytes/byte_array_helper.h"
#include "net/bytes/octets.h"
#include "script/lua_int64.h"

#include <cstdio>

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

    std::size_t Position() const { return std::min(m_position, Length()); }
    std::size_t Length() const { return Content().size(); }
    /// Every use from now on throws.
    void Close() { m_isClosed = true; }

    /// Raises MarshalException when fewer bytes are left than the value has.
    template <class T>
    T Read()
    {
        T value = ByteArrayHelper::Read<T>(Content(), static_cast<std::int64_t>(m_position));
        m_position += sizeof(T);
        return value;
    }
    /// The same for bytes behind their number. Valid as long as the reader.
    template <class Number>
    std::string_view ReadCounted()
    {
        const auto count = Read<Number>();
        const std::string_view bytes =
            ByteArrayHelper::ReadBytes(Content(), static_cast<std::int64_t>(m_position), count);
        m_position += count;
        return bytes;
    }
    /// At the end, what is left. Valid as long as the reader.
    std::string_view ReadBytes(int count);
    std::string ReadUnicodeString(int bytes);

private:
    std::string_view Content() const
    {
        if (m_isClosed)
            throw std::logic_error("the reader's file is closed");
        return m_bytes;
    }

    std::shared_ptr<const std::string> m_storage;
    std::string_view m_bytes;   // of it
    std::size_t m_position = 0;
    bool m_isClosed = false;
};

/// Writes into memory, or into a file.
class BinaryWriter
{
public:
    static void Describe(ClassRecord<BinaryWriter>& c);

    BinaryWriter() = default;
    /// Creates the file, or empties it. What fails with the file throws std::system_error. What is still buffered is
    /// written when the writer or the process ends.
    explicit BinaryWriter(std::string path);

    template <class T>
    void Write(T value)
    {
        WriteBytes({reinterpret_cast<const char*>(&value), sizeof(T)});
    }
    void WriteBytes(std::string_view bytes) { m_path.empty() ? void(m_bytes += bytes) : WriteToFile(bytes); }

    /// All that was written into memory; throws for a file.
    std::string_view View() const;

    // Of a file. Writing after it was closed throws.
    void Flush();
    void Close();

private:
    struct CloseFile
    {
        void operator()(std::FILE* file) const { std::fclose(file); }
    };

    void WriteToFile(std::string_view bytes);
    void CheckFile(bool succeeded) const;

    std::string m_bytes;
    std::string m_path;                             // "" for memory
    std::unique_ptr<std::FILE, CloseFile> m_file;   // null once it is closed
};

}   // namespace net
