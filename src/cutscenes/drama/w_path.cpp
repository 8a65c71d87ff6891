/*
 * Turns the children of a path's object into a spline with keys for speed and field of view.
 * InitPathPoints and AddInitPoint fill the raw lists, which hold one entry per point and must stay
 * equally long. Both then call ComputeKeys, which derives the parameters and fields of view and
 * leaves the speeds to ComputeSpeeds. SampleSpline reads positions, directions, speeds and fields
 * of view alike.
 */
#include "cutscenes/drama/w_path.h"

#include "engine/render/overlays/gizmos.h"

#include <algorithm>

namespace cutscenes {

Vector3 SampleSpline(std::span<const Vector3> points, float t)
{
    const std::size_t last = points.size() - 1;
    const Vector3 gap = points[last] - points[0];
    // The ends count as one point when they are less than 0.00001 apart, as the gap is squared
    // here.
    const bool isLoop = Dot(gap, gap) < 1e-10f;

    const float along = t > 0 ? t * static_cast<float>(last) : 0;
    // With 5 points, t = 0.6 gives 2.4 along, so section 2 and u = 0.4. The limit keeps t = 1 in
    // section 3 with u = 1, and lets 1.05 run on there to u = 1.2.
    const auto section = static_cast<std::size_t>(std::min(along, static_cast<float>(last - 1)));
    const float u = along - static_cast<float>(section);

    // Beyond its ends an open spline has its neighbours mirrored.
    const Vector3 b = points[section], c = points[section + 1];
    // In a loop the first and last points coincide, so the neighbour across the seam is the one
    // next to the other end.
    const Vector3 a = section > 0 ? points[section - 1] : isLoop ? points[last - 1] : b + (b - c);
    const Vector3 d = section + 1 < last ? points[section + 2] : isLoop ? points[1] : c + (c - b);
    return 0.5f *
           ((-a + 3 * b - 3 * c + d) * (u * u * u) + (2 * a - 5 * b + 4 * c - d) * (u * u) + (c - a) * u + 2 * b);
}

void WPathPoint::Describe(ClassRecord<WPathPoint>& c)
{
    c.Name("WPathPoint", "WDE.WPathPoint");
    c.Field("mTime", &WPathPoint::mTime);
    c.Field("mTimeToNextSpeed", &WPathPoint::mTimeToNextSpeed);
    c.Field("mFov", &WPathPoint::mFov);
}

void WPathPoint::DrawGizmos()
{
    Gizmos::color = {1, 0, 1, 1};
    Gizmos::DrawWireSphere(Transform().Position(), 0.3f);
}

void WPath::Describe(ClassRecord<WPath>& c)
{
    c.Name("WPath", "WDE.WPath");
    c.Field("mInitSpeed", &WPath::mInitSpeed);
    c.Method("InitPathPoints", &WPath::InitPathPoints);
    c.Method("AddInitPoint", &WPath::AddInitPoint);
    c.Method("GetPointsPos", &WPath::GetPointsPos);
    c.Method("GetPointsForward", &WPath::GetPointsForward);
    c.Method("GetPointsUp", &WPath::GetPointsUp);
    c.Method("GetChange2NextSpeedTimes", &WPath::GetChange2NextSpeedTimes);
    c.Method("GetTime", &WPath::GetTime);
    c.Method("GetSpeeds", &WPath::GetSpeeds);
    c.Method("GetSpeedAtPoints", &WPath::GetSpeedAtPoints);
    c.Method("GetFovs", &WPath::GetFovs);
    c.Method("GetPointPercents", &WPath::GetPointPercents);
    c.Method("GetPointPercent", &WPath::GetPointPercent);
}

void WPath::Created()
{
    // Reading again after an earlier InitPathPoints would drop a point that AddInitPoint has put
    // in since.
    if (!mInited)
        InitPathPoints();
}

void WPath::InitPathPoints()
{
    mInited = true;
    mChildrenPos = mChildrenForward = mChildrenUp = {};
    mTimes = mChange2NextSpeedTimes = mPointFovData = {};
    for (const engine::Transform* child : Transform().Children()) {
        // A child without the component gets one with the default values, so each child is a
        // point.
        const WPathPoint& point = child->Object().GetOrAdd<WPathPoint>();
        mChildrenPos.push_back(child->Position());
        mChildrenForward.push_back(child->Forward());
        mChildrenUp.push_back(child->Up());
        mTimes.push_back(point.mTime);
        mChange2NextSpeedTimes.push_back(point.mTimeToNextSpeed);
        mPointFovData.push_back(point.mFov);
    }
    ComputeKeys();
}

void WPath::AddInitPoint(const Vector3& position, const Vector3& forward, const Vector3& up, float fov)
{
    auto prepend = [](auto& list, auto value) { list.insert(list.begin(), value); };
    prepend(mChildrenPos, position);
    prepend(mChildrenForward, forward);
    prepend(mChildrenUp, up);
    prepend(mTimes, 0.0f);
    prepend(mChange2NextSpeedTimes, -1.0f);
    prepend(mPointFovData, fov);
    ComputeKeys();
    if (mSpeedsAtPoint.size() > 2) {
        // The time of the new section is chosen to match the next section's speed. With three
        // points at 0, 0.5 and 1 and 2 seconds for the last section, that speed is 0.25, so the
        // new section gets 0.5 / 0.25 = 2 seconds. With only two points there is no next section,
        // and the time stays.
        mTimes[1] = mPointPercent[1] / mSpeedsAtPoint[2].y;
        ComputeKeys();
    }
}

void WPath::ComputeKeys()
{
    mPointPercent.clear();
    mSpeeds = mSpeedsAtPoint = mPointFov = {};
    if (!CanBeTravelled())
        return;

    // The parameters lie on a grid of 20 steps for each point, rounded down; authored travel times rely on that.
    const std::size_t count = mChildrenPos.size(), steps = 20 * count, stepsPerSection = steps / (count - 1);
    for (std::size_t i = 0; i + 1 < count; ++i)
        mPointPercent.push_back(static_cast<float>(i * stepsPerSection) / static_cast<float>(steps));
    mPointPercent.push_back(1);

    for (float fov : mPointFovData)
        mPointFov.push_back({fov >= 0 ? fov : s_defaultFov, 0, 0});
    ComputeSpeeds();
}

void WPath::ComputeSpeeds()
{
    mSpeeds = mSpeedsAtPoint = {Vector3()};
    for (std::size_t i = 1; i < mPointPercent.size(); ++i) {
        const float from = mPointPercent[i - 1], to = mPointPercent[i];
        const float seconds = mTimes[i] > 0 ? mTimes[i] : 0.01f;
        const float speed = (to - from) / seconds;
        // The extra key lies where the section is after that time: from 0 to 0.5 in 2 seconds, a
        // change at 0.5 gives the parameter 0.125.
        if (const float change = mChange2NextSpeedTimes[i]; change >= 0)
            mSpeeds.push_back({from + (to - from) * change / seconds, speed, 0});
        mSpeeds.push_back({to, speed, 0});
        mSpeedsAtPoint.push_back({to, speed, 0});
    }
    // Entry 0 was only a placeholder until the first section's speed was known. An initial speed
    // of 0 becomes 0.01, so that the move gets going.
    mSpeeds[0] = mSpeedsAtPoint[0] = mInitSpeed >= 0 ? Vector3{0, mInitSpeed + SlowSpeed, 0} : mSpeeds[1];
    // A section slower than SlowSpeed lowers the floor: with a lowest key of 0.004, SpeedAt may go
    // down to 0.004.
    m_leastSpeed = std::min(SlowSpeed, std::ranges::min(mSpeeds, {}, &Vector3::y).y);
}

// The keys count as evenly spaced, whatever parameter their x holds. The spline can swing below 0
// between them, which would reverse a WEventMove, hence the lower limit.
float WPath::SpeedAt(float parameter) const
{
    const float speed = SampleSpline(mSpeeds, parameter).y;
    return speed == 0 || !IsFinite(speed) ? SlowSpeed : std::max(speed, m_leastSpeed);
}

}   // namespace cutscenes
