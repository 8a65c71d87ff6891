/*
 * Turns a diagram into bytes and back. The writer numbers segment records through all cells; it
 * spells a segment out at its first record and names that record's number afterwards. The reader
 * rebuilds the same numbering as it goes, so a change to one side needs the same change to the
 * other. Counts, record numbers and points are checked as they are read, and a failed check throws
 * with the byte position.
 */
#include "grid/geometry/voronoi.h"

#include <bit>
#include <cstring>
#include <stdexcept>
#include <string>

namespace grid {

namespace {

// Append and Read copy values as they lie in memory, so the format depends on this.
static_assert(std::endian::native == std::endian::little);

template <class T>
void Append(std::vector<std::uint8_t>& bytes, T value)
{
    bytes.resize(bytes.size() + sizeof(T));
    std::memcpy(bytes.data() + bytes.size() - sizeof(T), &value, sizeof(T));
}

class BakedWriter
{
public:
    // -1 marks a segment that has no record yet.
    explicit BakedWriter(const VoronoiDiagram& diagram) : m_diagram(diagram), m_ordinals(diagram.segments.size(), -1)
    {
        Append(bytes, static_cast<std::int32_t>(diagram.cells.size()));
    }

    void WriteCell(const VoronoiCell& cell)
    {
        WritePoint(cell.center);
        Append(bytes, static_cast<std::int16_t>(cell.segments.size()));
        for (int index : cell.segments) {
            // Writes the -1 that announces a full segment, or the number of its first record. If
            // cell 0 has records 0 to 3 and shares its record 1, the first record of cell 1 is
            // number 4 and may hold just 1.
            Append(bytes, m_ordinals[index]);
            if (m_ordinals[index] < 0) {
                m_ordinals[index] = m_totalSegCount;
                const Segment& segment = m_diagram.segments[index];
                WritePoint(segment.start);
                WritePoint(segment.end);
                bytes.insert(bytes.end(), {segment.border, segment.deleted});
            }
            // Records that name an earlier one count too, as the reader keeps an entry for them.
            ++m_totalSegCount;
        }
    }

    std::vector<std::uint8_t> bytes;

private:
    void WritePoint(Point point)
    {
        Append(bytes, point.x);
        Append(bytes, point.y);
    }

    const VoronoiDiagram& m_diagram;
    std::vector<std::int32_t> m_ordinals;   // by segment: of its first record
    std::int32_t m_totalSegCount = 0;
};

class BakedReader
{
public:
    explicit BakedReader(std::span<const std::uint8_t> data) : m_data(data) {}

    /// Of records that take `leastBytes` each.
    template <class T>
    int ReadCount(std::size_t leastBytes)
    {
        const T count = Read<T>();
        // Stops an absurd count before a loop starts on it. The negative test comes first, because
        // the cast would make such a count huge.
        if (count < 0 || std::size_t(count) * leastBytes > m_data.size() - m_at)
            Fail("a count of " + std::to_string(count) + " doesn't fit the bytes that are left");
        return count;
    }

    void ReadCell(VoronoiDiagram& diagram)
    {
        // Braces have the reads run from left to right, in the order of the data; the same goes
        // for a new segment's fields below.
        VoronoiCell cell{ReadPoint(), {}};
        for (int left = ReadCount<std::int16_t>(4); left > 0; --left) {
            const auto ordinal = Read<std::int32_t>();
            if (ordinal >= std::ssize(m_indexedSegments))
                Fail("segment record " + std::to_string(ordinal) + " is named before it was read");
            // A new segment's index is the size of the list before it is appended below.
            cell.segments.push_back(ordinal < 0 ? int(diagram.segments.size()) : m_indexedSegments[ordinal]);
            m_indexedSegments.push_back(cell.segments.back());
            if (ordinal < 0)
                diagram.segments.push_back({ReadPoint(), ReadPoint(), ReadFlag(), ReadFlag()});
        }
        diagram.cells.push_back(std::move(cell));
    }

private:
    template <class T>
    T Read()
    {
        if (m_data.size() - m_at < sizeof(T))
            Fail("the data end early");
        T value;
        std::memcpy(&value, m_data.data() + m_at, sizeof(T));
        m_at += sizeof(T);
        return value;
    }

    bool ReadFlag() { return Read<std::uint8_t>() == 1; }

    Point ReadPoint()
    {
        const Point point{Read<double>(), Read<double>()};
        // Negated so that NaN, which compares as false, fails too.
        if (!(point.magnitude() < 1e6))
            Fail("a point is no number, or far from the grid");
        return point;
    }

    [[noreturn]] void Fail(const std::string& what) const
    {
        throw std::runtime_error("baked cells: " + what + ", at byte " + std::to_string(m_at));
    }

    std::span<const std::uint8_t> m_data;
    std::size_t m_at = 0;
    std::vector<int> m_indexedSegments;   // by record
};

}   // namespace

std::vector<std::uint8_t> VoronoiSerializeData(const VoronoiDiagram& diagram)
{
    BakedWriter writer(diagram);
    for (const VoronoiCell& cell : diagram.cells)
        writer.WriteCell(cell);
    // A member isn't moved by a plain return, so without the move the bytes would be copied.
    return std::move(writer.bytes);
}

VoronoiDiagram VoronoiDeserializeData(std::span<const std::uint8_t> data)
{
    VoronoiDiagram diagram;
    BakedReader reader(data);
    // The least a cell takes is two doubles and an int16: 18 bytes.
    for (int left = reader.ReadCount<std::int32_t>(18); left > 0; --left)
        reader.ReadCell(diagram);
    return diagram;
}

}   // namespace grid
