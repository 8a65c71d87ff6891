#pragma once

#include "engine/core/scene/transform.h"

#include <set>

namespace entities {

using namespace engine;

/// For testing a map: wanders along paths between random places, and logs where no collider is below it.
class RobotMove final : public Component
{
public:
    static void Describe(ClassRecord<RobotMove>& c);

    std::vector<Vector3> PathMap;    // the places; it waits while none is walkable
    std::vector<Vector3> pathlist;   // what is left of its path: the point that it comes from, and those ahead
    bool atpoint = false;            // it has reached a point
    Vector3 _endpos;                 // where its path began, then the point last taken from it

    // Stored with the object; they don't steer it.
    Vector3 roadpoint{100, 0, 100};
    Vector3 min;
    Vector3 max;

private:
    void Start() override { Plan(); }
    void Update(float dt) override;

    void Plan();
    void StepTowards(const Vector3& target);

    std::set<std::array<float, 3>> ErrorPoint;   // where a fall was logged
};

}   // namespace entities
