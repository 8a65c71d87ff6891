#pragma once

#include "engine/core/scene/game_object.h"
#include "world/camera/shake/shake_steps.h"

namespace world {

/// A camera's pose and field of view.
struct CameraState
{
    void ApplyTo(Camera& camera) const;

    Vector3 position;
    Quaternion rotation = Quaternion::Identity();
    float fov = 60;
};

/// A plain shaker beside those of `CameraShakeConfig`: jolts without smoothing or decay, and puts the camera back at the
/// end. `ECGame` steps it after the rig. Timelines can ask it for the pose at any tick.
class CameraShakeMgr
{
public:
    using Record = std::shared_ptr<NormalCameraEffectData>;

    static void Describe(ClassRecord<CameraShakeMgr>& c);
    static CameraShakeMgr& Instance();

    /// Ends a running shake first. Without a camera or a record nothing happens.
    void StartShake(Camera* camera, GameObject* player, Record data, float havePassedTime);
    bool IsShaking() const { return m_shaking; }
    /// A paused shake doesn't age.
    void SetPaused(bool paused);
    /// One frame; returns the offset of its jolt, or zero.
    Vector3 PostUpdate(float fDeltaT);
    /// Takes the jolts back: the camera is as it was at the start, or where somebody else has put it meanwhile.
    void StopShake();
    /// The same, but only while it shakes.
    void ForceStopShake();

    /// Poses the camera as the shake would have left it at a timeline's tick, starting from `initState`. A call with the
    /// same tick as the last one does nothing.
    void ForceUpdateCamera(int nowShakeTickCnt, Record data, Camera* camera, GameObject* player,
                           const CameraState& initState);
    /// Takes the record and goes to the top of a circle of radius 1.
    void InitRoundShakeData(Record data);
    /// One step on it, of the record's `frequency` in degrees; returns the offset.
    Vector3 ShakeForRound();

    /// Room for one saved state; a second one, or taking from none, is logged as an error.
    void PushCameraState(const CameraState& state);
    std::optional<CameraState> PopCameraState(bool popTop);
    bool CameraStateStackIsEmpty() const { return !m_savedState; }

    static bool IsGreater(float a, float b) { return a > b; }
    /// Equal but for rounding counts.
    static bool IsGreaterOrEqual(float a, float b);

    inline static bool TestCameraFlag = false;   // `ForceUpdateCamera` goes round the circle instead of jolting

private:
    void Take(Record data);
    void UpdateAxes();
    ShakeStep NextJolt();
    float Length() const;

    Handle<Camera> m_camera;
    Handle<GameObject> m_player;
    Record m_data;
    Vector3 m_amplitude;   // the record's at the start
    Vector3 m_place;       // the camera's in its parent, without the jolts
    Vector3 m_joltedTo;    // where the start or the last jolt has left it there
    float m_fov = 60;      // at the start
    std::optional<CameraState> m_savedState;
    ShakeAxes m_axes;
    ShakeCircle m_circle;
    float m_elapsed = 0;     // seconds
    float m_sinceJolt = 0;   // seconds
    int m_sign = 1;
    int m_iLastShakeTickCnt = 0;
    bool m_isRandom = false;
    bool m_shaking = false;
    bool m_paused = false;
};

}   // namespace world
