#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/camera.h"

namespace ui {

using namespace engine;

/// Turns its object to a camera in every frame: that of the object "Main Camera" when it is made, else the main one.
class Billboard final : public Component
{
public:
    static void Describe(ClassRecord<Billboard>& c);

    Handle<Camera> cameraToLookAt;
    float srcRotationX = -90;   // degrees; the object's own tilt when it is made
    bool RotationY = true;      // only the yaw follows the camera

private:
    void Created() override;
    void Update(float dt) override;
};

/// Does nothing: stored objects carry it.
class YBillboard final : public Component
{
public:
    static void Describe(ClassRecord<YBillboard>& c);

    inline static bool IsUpdate = true;
    Handle<engine::Transform> cacheTrans;
    Handle<engine::Transform> cacheCameraTrans;
};

/// Does nothing: stored objects carry it.
class billboard final : public Component
{
public:
    static void Describe(ClassRecord<billboard>& c);

    Handle<engine::Transform> cacheTrans;
    Handle<engine::Transform> cacheCameraTrans;
};

}   // namespace ui
