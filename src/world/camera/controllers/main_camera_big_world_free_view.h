#pragma once

#include "world/camera/controllers/orbit_controller.h"

namespace world {

/// Orbits a point of the world map that the player drags across a rectangle. Nothing pulls it in.
class MainCameraBigWorldFreeView final : public OrbitController
{
public:
    static void Describe(ClassRecord<MainCameraBigWorldFreeView>& c);

    MainCameraBigWorldFreeView();
    ~MainCameraBigWorldFreeView() override;

    /// The point, as an object that is made anew whenever it is missing.
    Transform& target();
    Transform* LookTarget() override { return &target(); }

    void SetTargetYaw(float value) { m_targetYaw = value; }
    void SetTargetPitch(float value) { m_targetPitch = CheckPitch(value); }
    /// Neither bound passes the other.
    void SetMaxFollowDistance(float value);
    void SetMinFollowistance(float value);

    /// A sideways drag is bounded in x only, a forward one in z only.
    void OnSetTouchDeltaX(float val) override;
    void OnSetTouchDeltaY(float val) override;
    void OnLateTick(float deltaTime, const Vector3& shakeOffset) override;

    // The world's x and z.
    Vector2 MinPosition{0, 0};
    Vector2 MaxPosition{1, 1};
    float ScrollSpeedFactor = 0.4f;   // an inch of drag moves the point by this many follow distances

private:
    /// Where a drag of `pixels` along one of the rig's axes takes the point.
    Vector3 Dragged(const Vector3& localAxis, float pixels);

    Handle<Transform> m_target;
};

}   // namespace world
