#pragma once

#include "engine/maths/vector.h"

#include <algorithm>
#include <tuple>

namespace entities {

using namespace engine;

/// A cell of the block world: the cube from its id less 0.5 to its id plus 0.5.
struct XCellId
{
    int x = 0;
    int y = 0;
    int z = 0;

    Vector3 Center() const { return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}; }

    friend bool operator==(const XCellId&, const XCellId&) = default;
    /// Column by column, each from the top down.
    friend bool operator<(const XCellId& a, const XCellId& b)
    {
        return std::tie(a.x, a.z, b.y) < std::tie(b.x, b.z, a.y);
    }
};

struct XPhysicsExtensions
{
    /// Halves go to the even cell.
    static XCellId ToID(const Vector3& v) { return {Nearest(v.x), Nearest(v.y), Nearest(v.z)}; }
    static XCellId To2DID(const Vector3& v) { return ToID(XZ(v)); }
    static Vector3 XZ(const Vector3& v) { return {v.x, 0, v.z}; }

    static XCellId XNextID(const XCellId& id, int x, int y, int z) { return {id.x + x, id.y + y, id.z + z}; }
    static XCellId XNextIDSign(const XCellId& id, float x, float y, float z)
    {
        return XNextID(id, (x > 0) - (x < 0), (y > 0) - (y < 0), (z > 0) - (z < 0));
    }
    static XCellId XUpID(const XCellId& id) { return XNextID(id, 0, 1, 0); }
    static XCellId XDownID(const XCellId& id) { return XNextID(id, 0, -1, 0); }
    static XCellId XRightID(const XCellId& id) { return XNextID(id, 1, 0, 0); }
    static XCellId XLeftID(const XCellId& id) { return XNextID(id, -1, 0, 0); }
    static XCellId XForwardID(const XCellId& id) { return XNextID(id, 0, 0, 1); }
    static XCellId XBackID(const XCellId& id) { return XNextID(id, 0, 0, -1); }

private:
    /// Leaves room for the neighbours of the farthest cell.
    static int Nearest(float value) { return Narrow<int>(std::nearbyint(std::clamp(value, -1e9f, 1e9f))); }
};

}   // namespace entities
