#pragma once

#include "engine/physics/physics.h"

namespace entities {

using namespace engine;

/// Tilts a model along the slope that it stands on; it keeps the heading of its parent.
class VerticalToGround final : public Component
{
public:
    static void Describe(ClassRecord<VerticalToGround>& c);

    Vector3 _rayDirction{0, -1, 0};
    float _rayMaxDistance = 100;
    int _raycastLayer = 0;      // a mask; the start sets it to the layer "Terrain"
    Vector3 _offset{0, 1, 0};   // from the object to where the ray begins

private:
    void Start() override;
    void Update(float dt) override;

    Vector3 _tempDir{0, 1, 0};   // the smoothed forward
};

}   // namespace entities
