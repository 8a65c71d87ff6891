/*
 * Writes and reads single files packed behind a 20-byte header. Constructing a DataBlock checks
 * only the header and the lengths; whether the data itself is whole shows when Unpack has passed
 * all of it on. AFilePackage_Compress goes through the same two steps first, so packing a file a
 * second time leaves it alone. Checks that fail while a block is read end in Refuse, and so in
 * BadArchive.
 */
#include "patch/data_block.h"

#include "engine/files/file.h"
#include "native/log.h"
#include "native/package_writer.h"
#include "patch/bad_archive.h"

#include <cstring>
#include <fcntl.h>
#include <zlib.h>

namespace patch {
namespace {

struct BlockHeader
{
    // The default is the expected value: a new header takes it along when written, and the
    // constructor compares what it has read with a fresh one.
    char magic[8] = {'F', 'I', 'L', 'E', 'B', 'L', 'O', 'K'};
    std::uint32_t size = 0;
    std::uint32_t crc = 0;
    std::uint32_t method = 0;
};
// The header is written and read as raw bytes, so padding would shift the data: 8 + 3 * 4 = 20.
static_assert(sizeof(BlockHeader) == 20);

std::uint32_t AddToCrc(std::uint32_t crc, std::string_view bytes)
{
    // An empty view may hold a null pointer, for which zlib returns its start value and so would
    // lose the CRC so far.
    if (bytes.empty())
        return crc;
    return static_cast<std::uint32_t>(crc32_z(crc, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

/// Unpacks a zlib stream that arrives in pieces.
class Inflater
{
public:
    Inflater()
    {
        if (inflateInit(&m_stream) != Z_OK)
            throw std::bad_alloc();
    }
    // zlib's inner state belongs to this one z_stream; a copy would end it twice.
    Inflater(const Inflater&) = delete;
    ~Inflater() { inflateEnd(&m_stream); }

    /// False when the stream is damaged, or has bytes behind its end.
    bool Add(std::string_view bytes, const std::function<void(std::string_view)>& piece)
    {
        // zlib only reads its input; the cast is there because next_in isn't declared const.
        m_stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
        m_stream.avail_in = static_cast<uInt>(bytes.size());
        // A full output buffer may mean that more is waiting. Input that unpacks to 150 KB takes
        // three rounds: 64, 64 and 22 KB. When the output stops just at the buffer's edge, the
        // extra round may give Z_BUF_ERROR and no bytes, which is no damage.
        do {
            m_stream.next_out = reinterpret_cast<Bytef*>(m_output.get());
            m_stream.avail_out = outputSize;
            const int result = inflate(&m_stream, Z_NO_FLUSH);
            if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR)
                return false;
            m_hasEnded = result == Z_STREAM_END;
            piece({m_output.get(), outputSize - m_stream.avail_out});
        } while (!m_hasEnded && m_stream.avail_out == 0);
        // Input is left over only when the stream has ended before it. A later call with more
        // bytes fails in the same way.
        return m_stream.avail_in == 0;
    }
    bool HasEnded() const { return m_hasEnded; }

private:
    static constexpr uInt outputSize = 64 * 1024;

    z_stream m_stream{};
    std::unique_ptr<char[]> m_output{new char[outputSize]};
    bool m_hasEnded = false;
};

bool IsDataBlock(const std::string& path)
{
    // The whole content is unpacked, so a file that merely begins like a block still gets packed.
    // A missing file is no block either. Exceptions other than BadArchive go on to the caller,
    // which returns -1.
    try {
        DataBlock(path, path).Unpack([](std::string_view) {});
        return true;
    } catch (const BadArchive&) {
        return false;
    }
}

}   // namespace

int AFilePackage_Compress(const std::string& path, const char* data, int dataSize) noexcept
{
    try {
        if (dataSize < 0)
            throw std::length_error(path + " is longer than 2 GB");
        if (IsDataBlock(path))
            return 0;
        const std::string_view content(data, static_cast<std::size_t>(dataSize));
        const std::string packed = native::CompressContent(content);
        BlockHeader header;
        header.size = static_cast<std::uint32_t>(dataSize);
        header.crc = AddToCrc(0, content);
        // An empty result of CompressContent selects Stored, and then the content itself goes
        // behind the header.
        header.method =
            static_cast<std::uint32_t>(packed.empty() ? native::PackageMethod::Stored : native::PackageMethod::Zlib);
        std::string block(reinterpret_cast<const char*>(&header), sizeof header);
        engine::File::Write(path, block.append(packed.empty() ? content : packed));
        return 0;
    } catch (const std::exception& exception) {
        native::WriteException(exception);
        return -1;
    }
}

DataBlock::DataBlock(const std::string& path, std::string name) : m_name(std::move(name)), m_file(path, O_RDONLY)
{
    if (!m_file)
        Refuse("is missing");
    BlockHeader header;
    // The order matters: the fields mean something only after the whole header has been read.
    if (!m_file.ReadAt(0, &header, sizeof header) ||
        std::memcmp(header.magic, BlockHeader().magic, sizeof header.magic) != 0 ||
        header.method > static_cast<std::uint32_t>(native::PackageMethod::Zlib))
        Refuse("is no data block");
    // The subtraction can't fall below zero, since a full header was read before.
    if (header.size > native::MaxFileSize || m_file.Size() - sizeof header > native::MaxFileSize)
        Refuse("is longer than 2 GB");
    m_entry.offset = sizeof header;
    m_entry.storedSize = static_cast<std::uint32_t>(m_file.Size() - sizeof header);
    m_entry.size = header.size;
    m_entry.crc = header.crc;
    m_entry.method = static_cast<native::PackageMethod>(header.method);
}

void DataBlock::Unpack(const std::function<void(std::string_view)>& piece) const
{
    std::uint64_t size = 0;
    std::uint32_t crc = 0;
    const std::function take = [&](std::string_view content) {
        // Tested before the piece is passed on, so the receiver never gets more than the header
        // promises, however much the stream unpacks to.
        if ((size += content.size()) > m_entry.size)
            Refuse("is longer than its block says");
        crc = AddToCrc(crc, content);
        piece(content);
    };
    if (m_entry.method == native::PackageMethod::Stored) {
        m_file.ReadInPieces(m_entry.offset, m_entry.storedSize, take);
    } else {
        Inflater inflater;
        m_file.ReadInPieces(m_entry.offset, m_entry.storedSize, [&](std::string_view bytes) {
            if (!inflater.Add(bytes, take))
                Refuse("can't be unpacked");
        });
        // A stream that breaks off raises no error in Add; only its missing end tells.
        if (!inflater.HasEnded())
            Refuse("is cut short");
    }
    if (size != m_entry.size)
        Refuse("is shorter than its block says");
    // Known only at the end: by now the receiver has the whole content, and must drop it when this
    // throws.
    if (crc != m_entry.crc)
        Refuse("has a wrong CRC");
}

void DataBlock::Refuse(const char* reason) const
{
    throw BadArchive('"' + m_name + "\" " + reason);
}

}   // namespace patch
