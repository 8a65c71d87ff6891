#pragma once

#include "engine/maths/vector.h"
#include "native/navigation/navigation.h"

#include <string>
#include <vector>

// The bridge to the native library's navigation: each operation is the one of the same name in
// native/navigation/navigation.h, which tells its rules. Without a map everything is walkable. Main thread only.
namespace script {
class ScriptRegistry;
}

namespace entities {

using namespace engine;

/// The walkable mesh of the current map, and its temporary obstacles.
struct RecastMove
{
    static constexpr const char* dll_name = "QHVEngine";
    static constexpr int MaxPathPoints = 768;

    /// Reads a game file that `pack navigation` made. After a failure, which is logged, the old map stays.
    static bool mapload_bin(const std::string& path);

    /// Whether the mesh is at most 1 unit above or below the point.
    static bool is_valid_point(float x, float y, float z) { return native::is_valid_point(x, y, z); }
    static bool is_valid_point(const Vector3& p) { return is_valid_point(p.x, p.y, p.z); }
    /// How far the straight walk stays on the mesh: `end` when it does all the way, `start` when that is off the mesh.
    static Vector3 raytest(const Vector3& start, const Vector3& end);
    /// The same as `pos`, with the normal of the wall that stops the walk; zero when none does.
    static void raynormaltest(const Vector3& start, const Vector3& end, Vector3& pos, Vector3& normal);
    /// Start, corners and end, cut after `MaxPathPoints`; empty when an end is far from the mesh.
    static std::vector<Vector3> findPath(const Vector3& start, const Vector3& end);

    static void setincludeflags(std::uint16_t flags) { native::setincludeflags(flags); }
    static std::uint16_t getincludeflags() { return native::getincludeflags(); }

    // Obstacles change the mesh at the next `updateobstacle`.
    static void addobstacle(const Vector3& pos, float radius, float height);
    static void removeobstacle(const Vector3& pos, float height);
    static void addboxobstacle(const Vector3& bmin, const Vector3& bmax);
    static void removeboxobstacle(const Vector3& bmin, const Vector3& bmax);
    static void clearAllTempObstacles() { native::clearAllTempObstacles(); }
    static void updateobstacle() { native::updateobstacle(); }
    static bool HitTestObstacle(const Vector3& bmin, const Vector3& bmax);
    static bool maploadob_bin(const std::string& path) { return native::maploadob_bin(path.c_str()); }
    static void saveObstaclesAll(const std::string& path) { native::saveObstaclesAll(path.c_str()); }

    // The mesh for debug views.
    static int get_vb_size() { return native::get_vb_size(); }
    /// `pos` becomes 9 floats for each triangle; false when there are none.
    static bool get_vb(std::vector<float>& pos);
    static void release_explorer() { native::release_explorer(); }
};

/// The walkability bitmap of the current map, and bitmaps for tools.
struct AutoMove
{
    static constexpr const char* dll_name = RecastMove::dll_name;

    static bool exp_GetPixel(float x, float z) { return native::exp_GetPixel(x, z); }

    static void* exp_CreateBitImage(int nWidth, int nHeight) { return native::exp_CreateBitImage(nWidth, nHeight); }
    static void exp_SetBitImagePixel(void* pImage, int u, int v, bool bSet)
    {
        native::exp_SetBitImagePixel(pImage, u, v, bSet);
    }
    static bool exp_SaveBitImage(void* pImage, const std::string& str)
    {
        return native::exp_SaveBitImage(pImage, str.c_str());
    }
    static void exp_ReleaseBitImage(void* pImage) { native::exp_ReleaseBitImage(pImage); }
};

/// Gives scripts the table `RecastMove`.
void DescribeNavigation(script::ScriptRegistry& r);

}   // namespace entities
