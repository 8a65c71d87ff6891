#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/draw_events.h"

#include <span>

namespace cutscenes {

using namespace engine;

/// The uniform Catmull-Rom spline through at least two points; closed when the last is the first. `t` runs from 0 to 1,
/// an equal share for each section; above 1 the last section goes on.
Vector3 SampleSpline(std::span<const Vector3> points, float t);

/// A child of a path's object: its place and rotation, and how it is reached.
class WPathPoint : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<WPathPoint>& c);

    float mTime = 1;               // seconds from the point before; 0 or less counts as 0.01
    float mTimeToNextSpeed = -1;   // seconds after the point before, at which this speed is reached; below 0: unset
    float mFov = -1;               // degrees; below 0: WPath::s_defaultFov

private:
    void DrawGizmos() override;
};

/// A spline through the children of its object, with speeds and fields of view. Speeds are parts of the spline's
/// parameter a second; a speed key is (parameter, speed, 0), a key of the field of view (degrees, 0, 0).
class WPath : public Component
{
public:
    static void Describe(ClassRecord<WPath>& c);

    /// Reads the points anew; that is done once by itself, when the path is created.
    void InitPathPoints();
    /// Puts a point before the first. The new section is travelled at the speed of the next.
    void AddInitPoint(const Vector3& position, const Vector3& forward, const Vector3& up, float fov);

    // In the world, one for each point.
    const std::vector<Vector3>& GetPointsPos() const { return mChildrenPos; }
    const std::vector<Vector3>& GetPointsForward() const { return mChildrenForward; }
    const std::vector<Vector3>& GetPointsUp() const { return mChildrenUp; }
    const std::vector<float>& GetChange2NextSpeedTimes() const { return mChange2NextSpeedTimes; }
    /// Throws std::out_of_range.
    float GetTime(int index) const { return mTimes.at(static_cast<std::size_t>(index)); }

    // Empty with fewer than two points.
    const std::vector<Vector3>& GetSpeeds() const { return mSpeeds; }
    const std::vector<Vector3>& GetSpeedAtPoints() const { return mSpeedsAtPoint; }
    const std::vector<Vector3>& GetFovs() const { return mPointFov; }
    const std::vector<float>& GetPointPercents() const { return mPointPercent; }
    /// The point's parameter, 0 to 1. Throws std::out_of_range.
    float GetPointPercent(int index) const { return mPointPercent.at(static_cast<std::size_t>(index)); }

    bool CanBeTravelled() const { return mChildrenPos.size() > 1; }
    /// Above 0, also where the spline through the keys dips below. For a path that can be travelled.
    float SpeedAt(float parameter) const;

    static constexpr float SlowSpeed = 0.01f;
    inline static float s_defaultFov = 60;
    float mInitSpeed = -1;   // below 0: that of the first section

private:
    void Created() override;

    void ComputeKeys();
    void ComputeSpeeds();

    std::vector<Vector3> mChildrenPos, mChildrenForward, mChildrenUp;
    std::vector<float> mTimes, mChange2NextSpeedTimes, mPointFovData;
    std::vector<float> mPointPercent;
    std::vector<Vector3> mSpeeds, mSpeedsAtPoint, mPointFov;
    float m_leastSpeed = SlowSpeed;
    bool mInited = false;
};

// The names that the game's cutscenes use.

class CGPathPoint final : public WPathPoint
{
public:
    static void Describe(ClassRecord<CGPathPoint>& c) { c.Parent<WPathPoint>(); }
};

class CGPath final : public WPath
{
public:
    static void Describe(ClassRecord<CGPath>& c) { c.Parent<WPath>(); }
};

}   // namespace cutscenes
