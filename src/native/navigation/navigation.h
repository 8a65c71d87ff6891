#pragma once

#include <cstdint>

// What the library offers of the current map. Points and corners are three floats, x, y and z, in world units; a call
// that lacks one does nothing. A flag is an integer, 0 for false. Without a map everything is walkable. Main thread
// only. Nothing here throws: what goes wrong is told through native/log.h.
namespace native {

/// Reads a map file (map_file.h) through the package layers. It takes the place of the current map and its obstacles;
/// after a failure these stay.
int mapload_bin(const char* path) noexcept;

/// Whether a polygon covers x and z at most 1 unit above or below y.
int is_valid_point(float x, float y, float z) noexcept;
/// `pos`: the farthest point on the mesh of the straight walk; `end` itself when that is reached, and `start` when that
/// is off the mesh.
void raytest(const float* start, const float* end, float* pos) noexcept;
/// The same with the unit normal of the wall that stops the walk; zero when none does.
void raynormaltest(const float* start, const float* end, float* pos, float* normal) noexcept;
/// The start, the corners and the end of a path, which ends as near as it can to a place that can't be reached. None
/// when an end is more than 2 units off the mesh. `patchcount` comes with the number of points that `path` has room
/// for, where a longer path is cut, and goes with the number written.
void findPath(const float* start, const float* end, float* path, int* patchcount) noexcept;

/// Queries see polygons that have one of these flags; every polygon has the flag 1. All flags at first.
void setincludeflags(std::uint16_t flags) noexcept;
std::uint16_t getincludeflags() noexcept;

// Obstacles. The mesh changes at the next `updateobstacle`. Sizes that are negative or no numbers are ignored.

void addobstacle(const float* pos, float radius, float height) noexcept;
/// Removes one cylinder that stands there: of several, the one nearest to that height.
void removeobstacle(const float* pos, float height) noexcept;
/// Any two opposite corners.
void addboxobstacle(const float* bmin, const float* bmax) noexcept;
void removeboxobstacle(const float* bmin, const float* bmax) noexcept;
void clearAllTempObstacles() noexcept;
void updateobstacle() noexcept;
/// Whether the box overlaps an obstacle.
int HitTestObstacle(const float* bmin, const float* bmax) noexcept;
/// Writes a plain file: "OBS1", a 32-bit count, and each `Obstacle` byte for byte.
void saveObstaclesAll(const char* path) noexcept;
/// Reads such a file through the package layers. Its obstacles take the place of the present ones.
int maploadob_bin(const char* path) noexcept;

// The mesh as triangles, for debug views: 9 floats each.

/// How many floats the next `get_vb` writes.
int get_vb_size() noexcept;
/// False when there are none.
int get_vb(float* pos) noexcept;
void release_explorer() noexcept;

// Bitmaps.

/// The current map's bitmap: whether the square unit at a world position is walkable. It knows no obstacles.
int exp_GetPixel(float x, float z) noexcept;
/// A bitmap with all pixels clear; null for a size that is not 1 to 32768.
void* exp_CreateBitImage(int nWidth, int nHeight) noexcept;
void exp_SetBitImagePixel(void* pImage, int u, int v, int bSet) noexcept;
/// Writes a binary PBM picture, row 0 first, in which set pixels are 1.
int exp_SaveBitImage(void* pImage, const char* path) noexcept;
void exp_ReleaseBitImage(void* pImage) noexcept;

}   // namespace native
