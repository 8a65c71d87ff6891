// What scripts don't reach of the cameras; the rest is in tests/drive/camera.

#include "engine/core/scene/scene.h"
#include "world/camera/main_camera.h"
#include "world/camera/main_camera_touch_ctl.h"
#include "world/camera/shake/camera_shake_config.h"
#include "world/camera/shake/camera_shake_mgr.h"
#include "world_test.h"

namespace world {
namespace {

using Wave = WaveCameraShakeData::WaveFunctionType;

class Cameras : public WorldTest
{
protected:
    // The shakes stop while their camera still exists. The current rig and the test flag outlast a
    // test, but the rig itself doesn't, so both are reset.
    void TearDown() override
    {
        shakes.StopAllShaker();
        MainCamera::SetCurrent(nullptr);
        CameraShakeMgr::TestCameraFlag = false;
        Scene::Clear();
    }

    // Puts the eye back to the origin and tilts it, so that each wave starts from the same pose
    // and moving up shows as x.
    void StartWave(Wave type)
    {
        auto data = std::make_shared<WaveCameraShakeData>();
        data->shake_length = 3000;
        data->wave_type = type;
        data->wave_speed = 2;
        data->wave_amplitude = 0.5f;
        eye.SetPositionAndRotation({}, tilted);
        shakes.StartShake(ShakerType::WaveShaker, &camera, nullptr, data, {}, 0, false);
    }

    const Quaternion tilted = Quaternion::Euler(0, 0, -90);   // its up is +x
    CameraShakeConfig& shakes = CameraShakeConfig::Instance();
    Camera& camera = GameObject::Create("eye").Add<Camera>();
    Transform& eye = camera.Transform();
};

TEST_F(Cameras, WavesMoveAlongTheCamerasUpAndDontTurnIt)
{
    struct
    {
        Wave type;
        float period;   // seconds; 0: none
    } const cases[] = {{Wave::LinearWave, 2}, {Wave::TrigonometricFunctionWave, 3.14159f}, {Wave::PerlinNoise, 0}};
    // Each call returns one step, so the sum is the offset so far, which must be the eye's x. One
    // period is cut into 400 steps; at a speed of 2 the sine takes 2 * pi / 2 s. The height then
    // is back near 0, having spanned 1, twice the amplitude. Noise has no period and gets 20 s
    // with a wide tolerance.
    for (const auto& [type, period] : cases) {
        StartWave(type);
        float height = 0, lowest = 0, highest = 0;
        for (int i = 0; i < 400; ++i) {
            height += shakes.PostUpdate((period > 0 ? period : 20) / 400, true).y;
            lowest = std::min(lowest, height);
            highest = std::max(highest, height);
            ASSERT_LT(Distance(eye.Position(), {height, 0, 0}), 1e-3f);
        }
        EXPECT_EQ(eye.Rotation(), tilted);
        EXPECT_NEAR(highest - lowest, 1, period > 0 ? 0.02f : 0.7f);
        EXPECT_TRUE(period == 0 || std::abs(height) < 0.02f) << height;
    }
}

TEST_F(Cameras, WobblesTurnWithinTheirPresetAndDontMove)
{
    // Half of the layers' sum, times the amplitude.
    for (auto [type, reach] : {std::pair(Wave::Handheld_tele_mild, 2.2f), std::pair(Wave::Vibration, 9.1f)}) {
        StartWave(type);
        float widest = 0;
        // These 90 seconds have to turn the eye by more than a sixth of its reach, but not by the
        // whole.
        for (int i = 0; i < 900; ++i) {
            ASSERT_EQ(shakes.PostUpdate(0.1f, true), Vector3());
            widest = std::max(widest, Angle(eye.Rotation(), tilted));
        }
        EXPECT_GT(widest, reach / 6);
        EXPECT_LT(widest, reach);
        EXPECT_EQ(eye.Position(), Vector3());
    }
}

TEST_F(Cameras, ATimelineGetsTheSamePoseForTheSameTick)
{
    auto data = std::make_shared<NormalCameraEffectData>();
    data->trigger_frame = 10;
    data->shake_length = 30;
    data->frequency = 10;
    data->amplitude = {1, 2, 3};
    data->FovAmp = 4;
    CameraShakeMgr manager;
    const CameraState start{.position = {10, 0, 0}, .fov = 50};
    // The ticks jump to and fro and 19 comes twice: a pose must follow from the start pose and the
    // tick, not from the last pose. Tick 19 gives {10, 0, 0} - {1, 2, 3} and a field of view of 50
    // - 4 = 46. Tick 5 is before the trigger and 43 after 10 + 30, so both give the start pose.
    for (auto [tick, side] : {std::pair(19, -1), {16, 0}, {13, -1}, {19, -1}, {12, 0}, {43, 0}, {5, 0}}) {
        manager.ForceUpdateCamera(tick, data, &camera, nullptr, start);
        EXPECT_EQ(eye.Position(), start.position + data->amplitude * side) << tick;
        EXPECT_EQ(camera.fieldOfView, 50 + 4 * side) << tick;
    }

    // Six steps of 15 degrees.
    CameraShakeMgr::TestCameraFlag = true;
    data->frequency = 15;
    manager.ForceUpdateCamera(13, data, &camera, nullptr, start);
    EXPECT_LT(Distance(eye.Position(), {11, -1, 0}), 1e-4f);
}

TEST_F(Cameras, OnlyOneStateIsSaved)
{
    CameraShakeMgr manager;
    manager.PushCameraState({.position = {}, .fov = 30});
    manager.PushCameraState({.position = {}, .fov = 40});
    // The second push is ignored while a state is saved. Popping with false only reads the state,
    // with true it also removes it, so the last call finds nothing.
    EXPECT_EQ(manager.PopCameraState(false)->fov, 30);
    EXPECT_EQ(manager.PopCameraState(true)->fov, 30);
    EXPECT_FALSE(manager.PopCameraState(true));
}

TEST_F(Cameras, TheDistanceIsAnnouncedAndADragHoldsTheAutoRotation)
{
    const auto rig = std::make_shared<MainCamera>(MainCamera::Follow);
    MainCamera::SetCurrent(rig.get());
    std::vector<float> distances;
    rig->OnCameraDefaultFollowDisChange.Add([&](float distance) { distances.push_back(distance); });
    rig->camera = &camera;
    rig->camMain.target = &GameObject::Create("host").Transform();
    rig->camMain.AutoRotateYaw = true;
    rig->camMain.SetLockPosition({10, 0, -10});

    auto& touch = GameObject::Create("touch").Add<MainCameraTouchCtl>();
    touch.isTouchDrag = true;
    // During a drag the lock position must not turn the camera, even over a whole second; once the
    // drag is over, the same second turns the target yaw by 7.
    rig->LateTick(1);
    EXPECT_EQ(rig->camMain.TargetYaw(), 0);
    touch.isTouchDrag = false;
    rig->LateTick(1);
    EXPECT_EQ(rig->camMain.TargetYaw(), 7);
    // The distance is announced again although it is still 6.
    EXPECT_EQ(distances, std::vector<float>({6, 6}));
}

}   // namespace
}   // namespace world
