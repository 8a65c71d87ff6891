// The camera effects that scripts don't reach.

#include "engine/core/scene/scene.h"
#include "world/camera/effects/camera_mgr.h"
#include "world/camera/effects/free_cameras.h"
#include "world/camera/effects/role_shaker.h"
#include "world_test.h"

namespace world {
namespace {

class CameraEffects : public WorldTest
{
protected:
    void TearDown() override { Scene::Clear(); }

    GameObject& eye = GameObject::Create("eye");
    GameObject& host = GameObject::Create("host");
};

TEST_F(CameraEffects, AFollowCameraSwingsWithinItsPitchAndStopsShortOfAWall)
{
    FollowCamera follow;
    follow.cameraTransform = &eye.Transform();
    follow.target = &host.Transform();
    follow.targetOffset = {0, 1, 0};
    follow.Update(1);
    EXPECT_LT(Distance(eye.Position(), {8, 1, 0}), 1e-4f);

    GameObject& wall = GameObject::Create("wall");
    wall.SetPosition({1.5f, 1, 0});
    wall.Add<BoxCollider>();
    follow.raycastLayer = 1;
    // The wall, 1 thick, spans x from 1 to 2, so the camera moves in from 8 to the side that faces
    // it.
    follow.Update(1);
    EXPECT_FLOAT_EQ(follow.distance(), 2);

    // A whole second takes the speeds to their goals, and those to 0.
    host.Transform().SetForward({0, 0, -1});
    follow.RotateToTargetForward();
    follow.Update(1);
    follow.Update(1);
    EXPECT_NEAR(follow.yawDegree(), 27, 1e-3);
    EXPECT_NEAR(follow.pitchDegree(), 4.5, 1e-3);
    // The yaw wraps round a full turn, 27 + 340 = 367 giving 7, and the pitch stops at its limit
    // of 75.
    follow.SetRotSpeed(3400, 900);
    follow.Update(1);
    EXPECT_NEAR(follow.yawDegree(), 7, 1e-3);
    EXPECT_EQ(follow.pitchDegree(), 75);
    // Whatever the angles, going the distance forward from the eye must end at the target plus its
    // offset.
    EXPECT_LT(Distance(eye.Position() + eye.Transform().Forward() * follow.distance(), {0, 1, 0}), 1e-3f);
}

TEST_F(CameraEffects, TheEditorScrubsAJoltBothWays)
{
    host.SetPosition({1, 0, 0});
    RoleShakerEditorMgr& editor = RoleShakerEditorMgr::Instance();
    editor.SetData(&host, 2, 0.5f, 4, 1);
    // At 0 the host is 4 off its place at x = 1, at 1 it is 2 off on the other side, and from 2 on
    // it rests there. The times go to and fro, so the pose has to follow from the time alone.
    for (const auto& [time, x] : {std::pair(1.0f, -1.0f), {3, 1}, {0, 5}, {2, 1}}) {
        editor.SetTimeAt(time);
        EXPECT_LT(Distance(host.Position(), {x, 0, 0}), 1e-4f) << time;
    }
    DestroyNow(&host);
    // The editor outlives its host and has to cope with the loss.
    editor.SetTimeAt(1);
}

TEST_F(CameraEffects, TheManagerReachesTheGrandparentWhereThereIsOne)
{
    eye.SetTag("MainCamera");
    eye.Add<Camera>();
    CameraMgr& manager = *CameraMgr::Instance();
    host.SetPosition({1, 2, 3});
    // The eye has no parent yet, so neither call may move it.
    manager.ResetParentPos(host.Transform());
    manager.PlayCameraPush(1, 1, 1, 1, 1, 1);
    EXPECT_EQ(eye.Position(), Vector3());

    GameObject& top = GameObject::Create("top");
    const auto& controller = top.Add<CameraController>();
    eye.Transform().SetParent(&GameObject::Create("holder", &top).Transform());
    manager.ResetParentPos(host.Transform());
    manager.SetCameraControllerEnabled(false);
    // The eye hangs two levels below top without an offset, so it lands where its grandparent is
    // put.
    EXPECT_EQ(eye.Position(), host.Position());
    EXPECT_FALSE(controller.IsEnabled());
}

}   // namespace
}   // namespace world
