/*
 * Reads and writes binary values, in memory or in a file, and registers both classes for Lua. The
 * reader keeps a view of the bytes that begin at its position; over a file, Load replaces that
 * view with a fresh piece when more is needed. The writer either collects bytes, which View hands
 * out, or passes them to a file and keeps none. Closing differs: a closed reader raises even when
 * asked for its position, while flushing or closing a closed writer does nothing.
 */
#include "net/bytes/binary_stream.h"

#include "engine/files/file.h"
#include "engine/files/text.h"

#include <algorithm>
#include <cerrno>
#include <climits>
#include <system_error>

namespace net {

using script::LuaUInt64;

void BinaryReader::Describe(ClassRecord<BinaryReader>& c)
{
    // For a file this is the piece held in memory, not the length of the file.
    c.Weight([](const BinaryReader& self) { return self.m_storage->size(); });
    c.Static("Create", [](Octets& octets) { return std::make_shared<BinaryReader>(octets); });
    c.Static("CreateFromLuaString", [](std::string bytes) { return std::make_shared<BinaryReader>(std::move(bytes)); });

    c.Method("ReadBoolean", [](BinaryReader& self) { return self.Read<std::uint8_t>() != 0; });
    c.Method("ReadByte", &BinaryReader::Read<std::uint8_t>);
    c.Method("ReadSByte", &BinaryReader::Read<std::int8_t>);
    c.Method("ReadInt16", &BinaryReader::Read<std::int16_t>);
    c.Method("ReadUInt16", &BinaryReader::Read<std::uint16_t>);
    c.Method("ReadInt32", &BinaryReader::Read<std::int32_t>);
    c.Method("ReadUInt32", &BinaryReader::Read<std::uint32_t>);
    c.Method("ReadSingle", &BinaryReader::Read<float>);
    c.Method("ReadDouble", &BinaryReader::Read<double>);
    c.Method("ReadUInt64", &BinaryReader::Read<LuaUInt64>, Self::Lookup);
    // Bound to the same read as ReadUInt64, so scripts get a LuaUInt64 from either.
    c.Method("ReadInt64", &BinaryReader::Read<LuaUInt64>, Self::Lookup);

    c.Method("ReadBytes", &BinaryReader::ReadBytes, Self::Lookup);
    c.Method("ReadUnicodeString", &BinaryReader::ReadUnicodeString, Self::Lookup);
    c.Static("ReadAllBytes", [](BinaryReader* self) {
        // A null reader gives nothing. INT_MAX stands for the rest, as ReadBytes cuts the count
        // down to what is left.
        return self ? OrNothing<std::string_view>(self->ReadBytes(INT_MAX)) : std::nullopt;
    });
    c.Method("get_position", &BinaryReader::Position, Self::Lookup);
    c.Method("get_length", &BinaryReader::Length, Self::Lookup);
}

BinaryReader BinaryReader::OpenFile(const std::string& path)
{
    BinaryReader reader{std::string()};
    // Only the length is taken here; contents are first read by Load.
    reader.m_length = static_cast<std::size_t>(File::Size(path));
    std::FILE* file = std::fopen(path.c_str(), "rbe");
    // errno is saved before the message is put together, which could change it.
    if (const int error = errno; !file)
        throw std::system_error(error, std::generic_category(), "read \"" + path + '"');
    reader.m_file.reset(file, [](std::FILE* opened) { std::fclose(opened); });
    return reader;
}

void BinaryReader::CheckOpen() const
{
    if (m_isClosed)
        throw std::logic_error("the reader's file is closed");
}

std::size_t BinaryReader::Position() const
{
    CheckOpen();
    return m_position;
}

std::size_t BinaryReader::Length() const
{
    CheckOpen();
    return m_length;
}

void BinaryReader::Close()
{
    m_isClosed = true;
    // With the view emptied, Load can't fall back on old bytes, and its call to Length raises.
    m_bytes = {};
    m_file = nullptr;
}

void BinaryReader::Load(std::size_t count)
{
    constexpr std::size_t pieceSize = 64 << 10;
    const std::size_t left = Length() - m_position;
    // The file stands behind the last piece read, not at m_position, hence the seek. Bytes of the
    // old view that are still unread are read again, so that a value across two pieces comes out
    // whole.
    if (m_file && count <= left && fseeko(m_file.get(), static_cast<off_t>(m_position), SEEK_SET) == 0) {
        // With 1000000 bytes left, a count of 4 loads 65536 and a count of 100000 loads 100000;
        // with 10 left it loads 10. The clamp needs count <= left, which is checked above.
        auto piece = std::make_shared<std::string>(std::clamp(pieceSize, count, left), '\0');
        piece->resize(std::fread(piece->data(), 1, piece->size(), m_file.get()));
        // The view points into the string that the shared pointer owns, so moving the pointer
        // below leaves it valid.
        m_bytes = *piece;
        m_storage = std::move(piece);
    }
    // Also reached by a reader in memory, which has nothing to load, and after a short read from
    // the file.
    if (count > m_bytes.size())
        throw MarshalException("a value of " + std::to_string(count) + " bytes was expected at " +
                               std::to_string(m_position) + " of " + std::to_string(m_length));
}

std::string_view BinaryReader::ReadBytes(int count)
{
    // Must come before the cast, which would turn -1 into a huge count and so return all the rest.
    if (count < 0)
        throw std::invalid_argument("can't read " + std::to_string(count) + " bytes");
    // Unlike a single value, a row of bytes may come out short: 10 bytes asked for at 95 of 100
    // give 5.
    return Take(std::min(static_cast<std::size_t>(count), Length() - m_position));
}

std::string BinaryReader::ReadUnicodeString(int bytes)
{
    // The count is in bytes, not letters: "Hi" takes 4.
    return DecodeText(ReadBytes(bytes), "UTF-16LE");
}

void BinaryWriter::Describe(ClassRecord<BinaryWriter>& c)
{
    c.Weight([](const BinaryWriter& self) { return self.m_bytes.capacity(); });
    c.Constructor<>("Create");

    c.Method("WriteBoolean", &BinaryWriter::Write<bool>);
    c.Method("WriteByte", &BinaryWriter::Write<std::uint8_t>);
    c.Method("WriteSByte", &BinaryWriter::Write<std::int8_t>);
    c.Method("WriteInt16", &BinaryWriter::Write<std::int16_t>);
    c.Method("WriteUInt16", &BinaryWriter::Write<std::uint16_t>);
    c.Method("WriteInt32", &BinaryWriter::Write<std::int32_t>);
    c.Method("WriteUInt32", &BinaryWriter::Write<std::uint32_t>);
    c.Method("WriteSingle", &BinaryWriter::Write<float>);
    c.Method("WriteDouble", &BinaryWriter::Write<double>);
    c.Method("WriteUInt64", &BinaryWriter::Write<LuaUInt64>, Self::Lookup);
    c.Method("WriteInt64", &BinaryWriter::Write<LuaUInt64>, Self::Lookup);

    c.Method("WriteBytes", &BinaryWriter::WriteBytes, Self::Lookup);
    c.Method(
        "WriteOctets", [](BinaryWriter& self, Octets& octets) { self.WriteBytes(octets.View()); }, Self::Lookup);
    c.Method(
        "ToOctets", [](BinaryWriter& self) { return std::make_shared<Octets>(self.View()); }, Self::Lookup);
}

// m_file is opened from m_path, so m_path must be declared first in the class. An existing file is
// emptied at once.
BinaryWriter::BinaryWriter(std::string path) : m_path(std::move(path)), m_file(std::fopen(m_path.c_str(), "wbe"))
{
    CheckFile(m_file != nullptr);
}

void BinaryWriter::CheckFile(bool succeeded) const
{
    // Must directly follow the call it judges, since it takes the reason from errno.
    if (const int error = errno; !succeeded)
        throw std::system_error(error, std::generic_category(), "write \"" + m_path + '"');
}

void BinaryWriter::WriteToFile(std::string_view bytes)
{
    if (!m_file)
        throw std::logic_error("the writer's file is closed");
    // Written as one block, so the result is 1 or 0. Empty input is let through first, as fwrite
    // returns 0 for it.
    CheckFile(bytes.empty() || std::fwrite(bytes.data(), bytes.size(), 1, m_file.get()) == 1);
}

std::string_view BinaryWriter::View() const
{
    // Goes by the path, not the file, so it still raises after Close.
    if (!m_path.empty())
        throw std::logic_error("a writer of a file keeps no bytes");
    return m_bytes;
}

void BinaryWriter::Flush()
{
    if (m_file)
        CheckFile(std::fflush(m_file.get()) == 0);
}

void BinaryWriter::Close()
{
    // Released first, because fclose ends the stream even when it fails and it must not be closed
    // twice. Buffered bytes are written only now, so a full disk may first show here.
    if (m_file)
        CheckFile(std::fclose(m_file.release()) == 0);
}

}   // namespace net
