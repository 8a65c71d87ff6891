/*
 * Keeps one current map with its obstacles and flags and offers it through plain functions on
 * float arrays. Obstacle calls alter two lists, the present obstacles and the changed ones;
 * updateobstacle then has the map rebuild the tiles concerned and empties the second list. Files
 * are parsed completely before the state is touched, so a failing one leaves it as it was.
 * Triangles for debug views are a snapshot that get_vb_size takes and get_vb copies. The BitImage
 * functions at the end stand apart and work on objects that their caller holds.
 */
#include "native/navigation/navigation.h"

#include "native/file.h"
#include "native/file_packages.h"
#include "native/log.h"
#include "native/navigation/bytes.h"
#include "native/navigation/navigation_map.h"

#include <cerrno>
#include <fcntl.h>

namespace native {

namespace {

constexpr std::string_view obstaclesMagic = "OBS1";
constexpr float samePlace = 0.01f;   // how exactly an obstacle must be named to be removed

// The flags are kept here as well as in the map, so that they can be set before one is loaded and
// outlast a change of map.
struct CurrentMap
{
    std::unique_ptr<NavigationMap> map;
    std::uint16_t includeFlags = 0xffff;
    std::vector<Obstacle> obstacles;
    std::vector<Obstacle> changed;                 // added or removed since the last update
    std::optional<std::vector<Point>> triangles;   // as `get_vb_size` counted them
    // Set when the mesh changes. The snapshot itself stays until the next `get_vb_size`, as a
    // caller may have sized a buffer by it.
    bool areTrianglesStale = false;
};
constinit CurrentMap current;

Point PointAt(const float* p)
{
    return {p[0], p[1], p[2]};
}

/// False, and the reason in the log, when the work throws.
template <class Work>
bool WithFile(const char* path, Work work)
{
    if (!path)
        return false;
    // Catches std::exception only. The functions that use this are noexcept, so anything else
    // thrown would end the program.
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        WriteLog(0, std::string(path) + ": " + error.what());
        return false;
    }
}

template <class Parse>
auto ParseGameFile(const char* path, Parse parse)
{
    char* data = nullptr;
    int length = 0;
    if (!exp_af_ReadFileAllBytes(path, static_cast<int>(std::strlen(path)), &data, &length))
        throw std::runtime_error("the file can't be read");
    // Frees the buffer even when `parse` throws. The result must own its data, as the buffer is
    // gone on return; MapFile and the vector of obstacles do.
    const std::unique_ptr<char, void (*)(void*)> owner(data, exp_af_ReleaseFileBuffer);
    return parse(std::string_view(data, length));
}

void WritePlainFile(const char* path, std::string_view bytes)
{
    File file(path, O_WRONLY | O_CREAT | O_TRUNC);
    if (!file || !file.WriteAt(0, bytes.data(), bytes.size()))
        throw std::runtime_error(std::strerror(errno));
}

std::vector<Obstacle> ParseObstacles(std::string_view bytes)
{
    ValueReader in(bytes);
    if (in.Take(obstaclesMagic.size()) != obstaclesMagic)
        throw std::runtime_error("it is no file of obstacles");
    std::vector<Obstacle> obstacles(in.ReadCount(sizeof(Obstacle)));
    for (Obstacle& obstacle : obstacles) {
        obstacle = in.Read<Obstacle>();
        // One such obstacle fails the whole file, so that it is never loaded in part.
        if (!obstacle.IsSound())
            throw std::runtime_error("an obstacle has no proper shape or size");
    }
    return obstacles;
}

void AddObstacle(const Obstacle& obstacle)
{
    if (!obstacle.IsSound())
        return;
    // One list says what stands, the other where tiles have to be rebuilt.
    current.obstacles.push_back(obstacle);
    current.changed.push_back(obstacle);
}

/// Removes the obstacle for which `misfit` returns the least; it returns nothing for those that are not meant.
template <class Misfit>
void RemoveObstacle(Misfit misfit)
{
    auto best = current.obstacles.end();
    for (auto it = current.obstacles.begin(); it != current.obstacles.end(); ++it) {
        // Of equally good ones the first added wins, as only a smaller misfit replaces the best.
        if (misfit(*it) && (best == current.obstacles.end() || *misfit(*it) < *misfit(*best)))
            best = it;
    }
    if (best == current.obstacles.end())
        return;
    // Copied before it is erased. Without this entry the tiles where it stood would not be rebuilt
    // and would keep its gap.
    current.changed.push_back(*best);
    current.obstacles.erase(best);
}

float Apart(const Point& a, const Point& b)
{
    // The sum of the differences along the axes, not the straight distance: 0.004 off in both x
    // and z is 0.008 apart, still within samePlace.
    return std::abs(a[0] - b[0]) + std::abs(a[1] - b[1]) + std::abs(a[2] - b[2]);
}

}   // namespace

int mapload_bin(const char* path) noexcept
{
    return WithFile(path, [&] {
        current.map = std::make_unique<NavigationMap>(ParseGameFile(path, MapFile::Parse));
        current.map->SetIncludeFlags(current.includeFlags);
        // The new map is built from its file alone, without obstacles, so pending changes to the
        // old one mean nothing to it.
        current.obstacles.clear();
        current.changed.clear();
        current.areTrianglesStale = true;
    });
}

int is_valid_point(float x, float y, float z) noexcept
{
    return !current.map || current.map->IsOnMesh({x, y, z});
}

void raytest(const float* start, const float* end, float* pos) noexcept
{
    float normal[3];
    raynormaltest(start, end, pos, normal);
}

void raynormaltest(const float* start, const float* end, float* pos, float* normal) noexcept
{
    if (!start || !end || !pos || !normal)
        return;
    // Worked out completely before anything is written, so `pos` may be the same array as `start`
    // or `end`.
    const WalkEnd walk = current.map ? current.map->Walk(PointAt(start), PointAt(end)) : WalkEnd{PointAt(end)};
    std::ranges::copy(walk.position, pos);
    std::ranges::copy(walk.normal, normal);
}

void findPath(const float* start, const float* end, float* path, int* patchcount) noexcept
{
    if (!start || !end || !path || !patchcount)
        return;
    const std::vector<Point> points =
        current.map ? current.map->FindPath(PointAt(start), PointAt(end)) : std::vector{PointAt(start), PointAt(end)};
    *patchcount = std::clamp(*patchcount, 0, static_cast<int>(points.size()));
    // With room for 3, a path of 5 points writes 9 floats and leaves out the end. A negative room
    // counts as 0.
    for (int i = 0; i < *patchcount; ++i)
        std::ranges::copy(points[i], path + 3 * i);
}

void setincludeflags(std::uint16_t flags) noexcept
{
    current.includeFlags = flags;
    if (current.map)
        current.map->SetIncludeFlags(flags);
}

std::uint16_t getincludeflags() noexcept
{
    return current.includeFlags;
}

void addobstacle(const float* pos, float radius, float height) noexcept
{
    if (pos)
        AddObstacle(Obstacle::MakeCylinder(pos, radius, height));
}

void removeobstacle(const float* pos, float height) noexcept
{
    if (!pos)
        return;
    // `pos` is compared with the middle of the cylinder's base. The height rules nothing out and
    // only ranks: asked for 2.6, a cylinder of height 3 beats one of height 2, as 0.4 is less than
    // 0.6.
    RemoveObstacle([&](const Obstacle& o) -> std::optional<float> {
        if (o.shape == Obstacle::Cylinder && Apart({o.Middle(0), o.min[1], o.Middle(2)}, PointAt(pos)) <= samePlace)
            return std::abs(o.max[1] - o.min[1] - height);
        return {};
    });
}

void addboxobstacle(const float* bmin, const float* bmax) noexcept
{
    if (bmin && bmax)
        AddObstacle(Obstacle::MakeBox(bmin, bmax));
}

void removeboxobstacle(const float* bmin, const float* bmax) noexcept
{
    if (!bmin || !bmax)
        return;
    // Made the same way as when it was added, so the corners may be given in another order. All
    // six differences together may come to 0.01.
    RemoveObstacle([box = Obstacle::MakeBox(bmin, bmax)](const Obstacle& o) -> std::optional<float> {
        const float misfit = Apart(o.min, box.min) + Apart(o.max, box.max);
        return o.shape == Obstacle::Box && misfit <= samePlace ? std::optional(misfit) : std::nullopt;
    });
}

void clearAllTempObstacles() noexcept
{
    // Has to come before the list is emptied, as these copies tell which tiles to rebuild.
    current.changed.insert(current.changed.end(), current.obstacles.begin(), current.obstacles.end());
    current.obstacles.clear();
}

void updateobstacle() noexcept
{
    if (current.map && !current.changed.empty()) {
        // `changed` only picks the tiles; what they are rebuilt with is the whole list of present
        // obstacles.
        current.map->Rebuild(current.changed, current.obstacles);
        current.areTrianglesStale = true;
    }
    current.changed.clear();
}

int HitTestObstacle(const float* bmin, const float* bmax) noexcept
{
    if (!bmin || !bmax)
        return false;
    const Obstacle box = Obstacle::MakeBox(bmin, bmax);
    // Asks the list and not the mesh, so an obstacle counts as soon as it is added, even before
    // `updateobstacle`.
    return std::ranges::any_of(current.obstacles, [&](const Obstacle& o) { return o.Overlaps(box.min, box.max); });
}

void saveObstaclesAll(const char* path) noexcept
{
    WithFile(path, [&] {
        std::string bytes(obstaclesMagic);
        // The same order as ParseObstacles reads.
        AppendValues(bytes, static_cast<std::int32_t>(current.obstacles.size()));
        for (const Obstacle& obstacle : current.obstacles)
            AppendValues(bytes, obstacle);
        WritePlainFile(path, bytes);
    });
}

int maploadob_bin(const char* path) noexcept
{
    return WithFile(path, [&] {
        const std::vector<Obstacle> loaded = ParseGameFile(path, ParseObstacles);
        // Puts the old obstacles into `changed`, as AddObstacle does with the new ones, so the
        // mesh follows at the next `updateobstacle`.
        clearAllTempObstacles();
        std::ranges::for_each(loaded, AddObstacle);
    });
}

int get_vb_size() noexcept
{
    if (!current.triangles || current.areTrianglesStale)
        current.triangles = current.map ? current.map->Triangles() : std::vector<Point>();
    current.areTrianglesStale = false;
    // Three floats a point: 2 triangles are 6 points and give 18.
    return static_cast<int>(current.triangles->size() * 3);
}

int get_vb(float* pos) noexcept
{
    // Never more than the caller was told, even when the mesh has changed since.
    if (!pos || !current.triangles || current.triangles->empty())
        return false;
    // Points are copied as plain floats, 12 bytes each.
    std::memcpy(pos, current.triangles->data(), current.triangles->size() * sizeof(Point));
    return true;
}

void release_explorer() noexcept
{
    // From now on `get_vb` returns false, until `get_vb_size` takes a new snapshot.
    current.triangles.reset();
}

int exp_GetPixel(float x, float z) noexcept
{
    return !current.map || current.map->IsFree(x, z);
}

void* exp_CreateBitImage(int nWidth, int nHeight) noexcept
{
    // At the largest size a row takes 4096 bytes and the image 128 MiB.
    const bool isSound = std::min(nWidth, nHeight) >= 1 && std::max(nWidth, nHeight) <= 32768;
    // Belongs to the caller, who has to hand it to `exp_ReleaseBitImage`.
    return isSound ? new BitImage(nWidth, nHeight) : nullptr;
}

void exp_SetBitImagePixel(void* pImage, int u, int v, int bSet) noexcept
{
    if (pImage)
        static_cast<BitImage*>(pImage)->Set(u, v, bSet != 0);
}

int exp_SaveBitImage(void* pImage, const char* path) noexcept
{
    const auto* image = static_cast<const BitImage*>(pImage);
    return image && WithFile(path, [&] {
               const std::string size = std::to_string(image->width) + " " + std::to_string(image->height);
               // The bits are already laid out as binary PBM wants them, rows filled up to whole
               // bytes and the highest bit first, so they follow the header unchanged.
               WritePlainFile(path, "P4\n" + size + "\n" + image->bits);
           });
}

void exp_ReleaseBitImage(void* pImage) noexcept
{
    delete static_cast<BitImage*>(pImage);
}

}   // namespace native
