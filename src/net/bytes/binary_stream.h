#pragma once

#include "net/bytes/byte_array_helper.h"
#include "net/bytes/octets.h"
#include "script/lua_int64.h"

#include <cstdio>

// How scripts read and write little-endian values.
namespace net {

/// Reads a buffer's bytes in place, or a file piece by piece: as many bytes as there were when the reader was made.
class BinaryReader
{
public:
    static void Describe(ClassRecord<BinaryReader>& c);

    explicit BinaryReader(const Octets& octets) : m_storage(octets.Storage()), m_bytes(octets.View()) {}
    explicit BinaryReader(std::string bytes)
        : m_storage(std::make_shared<std::string>(std::move(bytes))), m_bytes(*m_storage)
    {}
    /// Throws std::system_error for a file that can't be opened.
    static BinaryReader OpenFile(const std::string& path);

    std::size_t Position() const;
    std::size_t Length() const;
    /// Every use from now on throws.
    void Close();

    /// Throws MarshalException when fewer bytes are left than the value has.
    template <class T>
    T Read()
    {
        return ByteArrayHelper::Read<T>(Take(sizeof(T)), 0);
    }
    /// The same for bytes behind their number. Valid until the next read.
    template <class Number>
    std::string_view ReadCounted()
    {
        return Take(Read<Number>());
    }
    /// At the end, what is left. Valid until the next read.
    std::string_view ReadBytes(int count);
    std::string ReadUnicodeString(int bytes);

private:
    std::string_view Take(std::size_t count)
    {
        if (count > m_bytes.size())
            Load(count);
        const std::string_view taken = m_bytes.substr(0, count);
        m_bytes.remove_prefix(count);
        m_position += count;
        return taken;
    }
    /// Brings at least `count` unread bytes into memory, or throws.
    void Load(std::size_t count);
    void CheckOpen() const;

    std::shared_ptr<const std::string> m_storage;
    std::string_view m_bytes;   // its unread part
    std::size_t m_position = 0;
    std::size_t m_length = m_bytes.size();
    std::shared_ptr<std::FILE> m_file;   // null for a buffer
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
