/*
 * Lets the player drag the map under an orbiting camera. `Dragged` turns a touch delta into a way
 * along one of the rig's axes, and the touch methods move the looked-at point by it within the
 * bounds. `OnLateTick` then follows that point and poses the rig at the default distance. The way
 * grows with that distance, so a drag covers more ground from farther off.
 */
#include "world/camera/controllers/main_camera_big_world_free_view.h"

#include "engine/device/screen.h"
#include "world/camera/camera_maths.h"

namespace world {

namespace {

/// Scripts may cross the bounds.
float Bounded(float value, float min, float max)
{
    // With crossed bounds, which `std::clamp` doesn't allow, the lower one is tested first: for a
    // minimum of 5 and a maximum of 1, a value of 3 gives 5 and 7 gives 1.
    return value < min ? min : value > max ? max : value;
}

}   // namespace

void MainCameraBigWorldFreeView::Describe(ClassRecord<MainCameraBigWorldFreeView>& c)
{
    DescribeOrbit(c);
    c.Field("MinPosition", &MainCameraBigWorldFreeView::MinPosition);
    c.Field("MaxPosition", &MainCameraBigWorldFreeView::MaxPosition);
    c.Field("ScrollSpeedFactor", &MainCameraBigWorldFreeView::ScrollSpeedFactor);
    c.Property("target", &MainCameraBigWorldFreeView::target);
}

MainCameraBigWorldFreeView::MainCameraBigWorldFreeView() : OrbitController("MainCameraBigWorldFreeView")
{
    SetMinFollowistance(2);
}

MainCameraBigWorldFreeView::~MainCameraBigWorldFreeView()
{
    // Reads the handle, since `target()` would create a missing object just to destroy it.
    if (m_target)
        Destroy(&m_target->Object());
}

Transform& MainCameraBigWorldFreeView::target()
{
    if (!m_target)
        m_target = &GameObject::Create("BigWorldFreeViewLookTarget").Transform();
    return *m_target;
}

void MainCameraBigWorldFreeView::SetMaxFollowDistance(float value)
{
    // With a minimum of 2, a value of 1 gives 2.
    m_maxFollowDistance = std::max(m_minFollowistance, value);
    SetDefaultFollowDistance(DefaultFollowDistance());
}

void MainCameraBigWorldFreeView::SetMinFollowistance(float value)
{
    m_minFollowistance = std::min(std::max(0.0f, value), m_maxFollowDistance);
    SetDefaultFollowDistance(DefaultFollowDistance());
}

Vector3 MainCameraBigWorldFreeView::Dragged(const Vector3& localAxis, float pixels)
{
    // With a factor of 0.4 and a distance of 10, a drag of one inch gives 4 units.
    const float way = ScrollSpeedFactor * DefaultFollowDistance() * pixels / Screen::Density();
    const Vector3 axis = transform() ? transform()->TransformDirection(localAxis) : Vector3();
    // The point moves against the drag, so that the map seems to follow the finger.
    return target().Position() - axis * way;
}

void MainCameraBigWorldFreeView::OnSetTouchDeltaX(float val)
{
    const Vector3 to = Dragged(Vector3::Right(), val);
    Place(target(), {Bounded(to.x, MinPosition.x, MaxPosition.x), to.y, to.z});
}

void MainCameraBigWorldFreeView::OnSetTouchDeltaY(float val)
{
    const Vector3 to = Dragged(Vector3::Forward(), val);
    // The rig's forward axis may slope, so the point's own height is kept.
    Place(target(), {to.x, target().Position().y, Bounded(to.z, MinPosition.y, MaxPosition.y)});
}

void MainCameraBigWorldFreeView::OnLateTick(float deltaTime, const Vector3& shakeOffset)
{
    if (!enable)
        return;
    Follow(target().Position(), deltaTime);
    Pose(DefaultFollowDistance(), deltaTime, shakeOffset);
}

}   // namespace world
