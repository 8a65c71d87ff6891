#include "native/navigation/tile_regions.h"

#include <recastnavigation/DetourTileCacheBuilder.h>

#include <algorithm>
#include <numeric>
#include <utility>

namespace native {

namespace {

constexpr int toLowerX = 1, toLowerZ = 8;   // of a cell's links
constexpr int mostRegions = 0xf8;           // the library takes the numbers from there on for other layers

/// Linked cells of one row.
struct Run
{
    std::uint8_t region = NoRegion;   // at first the only one of the row before that it touches, then its own
    int contacts = 0;                 // its cells that touch that one
};

/// A place where one region ends at another. A pair that touches in several places has several.
struct Border
{
    std::uint8_t region;
    std::uint8_t other;
};

/// Joins each row's runs to the regions before them, as long as both touch only each other.
std::optional<int> JoinRuns(const TileLayer::Cells& areas, const TileLayer::Cells& links, TileLayer::Cells& regions)
{
    int count = 0;
    std::vector<Run> runs;
    for (int row = 0; row < TileCells * TileCells; row += TileCells) {
        std::array<int, NoRegion> contacts{};   // by region of the row before
        runs.clear();
        for (int cell = row; cell < row + TileCells; ++cell) {
            regions[cell] = NoRegion;
            if (areas[cell] == DT_TILECACHE_NULL_AREA)
                continue;
            if (!(links[cell] & toLowerX))
                runs.emplace_back();
            regions[cell] = static_cast<std::uint8_t>(runs.size() - 1);
            if (!(links[cell] & toLowerZ))
                continue;
            Run& run = runs.back();
            const std::uint8_t before = regions[cell - TileCells];
            if (run.contacts == 0)
                run.region = before;
            if (run.region == before) {
                ++run.contacts;
                ++contacts[before];
            } else {
                run.region = NoRegion;
            }
        }

        for (Run& run : runs) {
            if (run.region != NoRegion && contacts[run.region] == run.contacts)
                continue;
            if (count == NoRegion)
                return {};
            run.region = static_cast<std::uint8_t>(count++);
        }
        for (int cell = row; cell < row + TileCells; ++cell) {
            if (regions[cell] != NoRegion)
                regions[cell] = runs[regions[cell]].region;
        }
    }
    return count;
}

std::vector<Border> FindBorders(const TileLayer::Cells& links, const TileLayer::Cells& regions)
{
    std::vector<Border> borders;
    std::array<std::uint8_t, NoRegion> last;   // by region, where its last border leads
    last.fill(NoRegion);
    auto add = [&](std::uint8_t region, std::uint8_t other) {
        if (std::exchange(last[region], other) != other)
            borders.push_back({region, other});
    };
    for (int cell = TileCells; cell < TileCells * TileCells; ++cell) {
        if (const int before = cell - TileCells; links[cell] & toLowerZ && regions[cell] != regions[before]) {
            add(regions[cell], regions[before]);
            add(regions[before], regions[cell]);
        }
    }
    return borders;
}

/// Whether a region has many neighbours, as between rows of posts. Joined, they would have outlines of hundreds of
/// corners, for which the library takes long, or gives up.
bool IsCrowded(const std::vector<Border>& borders)
{
    std::array<int, NoRegion> counts{};
    return std::ranges::any_of(borders, [&](const Border& border) { return ++counts[border.region] > 16; });
}

/// Returns the number of regions that are left.
int JoinNeighbours(const std::vector<Border>& borders, int count, TileLayer::Cells& regions)
{
    std::array<int, NoRegion + 1> sizes{};
    for (std::uint8_t region : regions)
        ++sizes[region];

    // Each joins its largest neighbour among those with a single common border. With two, there could be a hole between.
    std::array<std::uint8_t, NoRegion + 1> merged;
    std::iota(merged.begin(), merged.end(), std::uint8_t(0));
    for (int region = 0; region < count; ++region) {
        int largest = 0;
        std::uint8_t target = merged[region];
        for (const Border& border : borders) {
            const std::uint8_t own = merged[region], other = merged[border.other];
            if (border.region == region && other != own && sizes[border.other] > largest &&
                std::ranges::count_if(borders, [&](const Border& b) {
                    return merged[b.region] == own && merged[b.other] == other;
                }) == 1) {
                largest = sizes[border.other];
                target = other;
            }
        }
        std::ranges::replace(merged, std::uint8_t(merged[region]), target);
    }

    // Numbers without gaps.
    std::array<std::uint8_t, NoRegion + 1> numbers{};
    for (int region = 0; region < count; ++region)
        numbers[merged[region]] = 1;
    std::uint8_t next = 0;
    for (std::uint8_t& number : numbers)
        number = number ? next++ : NoRegion;
    for (std::uint8_t& region : regions)
        region = region == NoRegion ? NoRegion : numbers[merged[region]];
    return next;
}

}   // namespace

std::optional<int> FindRegions(const TileLayer::Cells& areas, const TileLayer::Cells& links, TileLayer::Cells& regions)
{
    std::optional<int> count = JoinRuns(areas, links, regions);
    if (!count)
        return {};
    if (const std::vector<Border> borders = FindBorders(links, regions); !IsCrowded(borders))
        count = JoinNeighbours(borders, *count, regions);
    return *count <= mostRegions ? count : std::nullopt;
}

}   // namespace native
