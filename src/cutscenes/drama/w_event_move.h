#pragma once

#include "cutscenes/drama/w_event.h"
#include "cutscenes/drama/w_path.h"

namespace cutscenes {

/// Drives the main camera or an object along a path, and finishes at its end. Without a path or a driver it waits; it
/// rests without a drama, and after its drama's end.
class WEventMove final : public WEvent
{
public:
    enum class DRIVERTYPE
    {
        MAINCAMERA = 0,   // also takes the path's field of view
        GAMEOBJECT = 1
    };
    enum class DIRTIONTYPE
    {
        CURVE = 0,   // looks along the path
        POINT = 1,   // turns as the points are turned
        TARGET = 2
    };

    static void Describe(ClassRecord<WEventMove>& c);

    std::string_view GetEventType() const override { return "Move"; }
    /// Starts over, from the path's start or backwards from its end.
    void BeginMove(bool forward);

    Handle<engine::Transform> mPath;   // of an object with a WPath
    DRIVERTYPE mDriverType = DRIVERTYPE::MAINCAMERA;
    Handle<engine::Transform> mDriver;
    DIRTIONTYPE mDirType = DIRTIONTYPE::CURVE;
    Handle<engine::Transform> mTarget;
    bool isRaycastHit = false;   // keeps the driver on the ground

private:
    void OnStart() override;
    void OnUpdate(float dt) override;

    const WPath* Path() const { return mPath ? mPath->Object().Get<WPath>() : nullptr; }
    /// Returns false at the end of the way.
    bool UpdateSpeed();
    /// Returns false when there is nothing to move, or no way to move it on.
    bool Place(float parameter);
    void Orient(engine::Transform& driver, const WPath& path, float parameter) const;

    float mPercent = 0;    // 0 to 100
    float mSpeed = 0;      // see WPath; below 0: backwards
    bool firstly = true;   // the next frame places the driver without advancing
};

}   // namespace cutscenes
