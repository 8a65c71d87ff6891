#pragma once

#include "engine/core/classes/class_record.h"
#include "engine/maths/vector.h"

// What a shake is like. Times are ticks of 1/30 s. A running shake shares its record with the script: change it
// only between shakes.
namespace world {

using namespace engine;

enum class ShakerType
{
    NormalShaker,
    RoundShaker,
    WaveShaker
};

struct CameraShakeDateBase
{
    static void Describe(ClassRecord<CameraShakeDateBase>& c);
    virtual ~CameraShakeDateBase() = default;

    int shake_length = 0;
    bool use_self_pause = false;   // it freezes after `self_pause_frame`, and still ends on time
    int self_pause_frame = 0;
    bool use_decay = false;   // it weakens from `decay_at` on
    int decay_at = 0;
    bool lerp_over = false;   // at its end the rig lets the camera glide back
};

/// Jolts back and forth.
struct NormalCameraEffectData final : CameraShakeDateBase
{
    enum class CameraMotionSpace
    {
        Camera,
        Self,   // the player's axes
        World
    };
    enum class TriggerType
    {
        ByTick,
        ByEvent
    };

    static void Describe(ClassRecord<NormalCameraEffectData>& c);

    int trigger_frame = 0;   // where it begins on a timeline
    float frequency = 0;     // jolts a second
    Vector3 amplitude;       // world units along each axis
    float FovAmp = 0;        // degrees
    // The axes along which the camera itself is moved; the offset that the rig shows always has all three.
    bool is_shake_x = true;
    bool is_shake_y = true;
    bool is_shake_z = true;
    CameraMotionSpace coordinate_type = CameraMotionSpace::Camera;
    bool is_random_factor = false;   // anywhere within the amplitude, instead of from side to side
    bool use_smooth = true;          // a jolt is spread over its frames

    // For scripts.
    TriggerType trigger_type = TriggerType::ByTick;
    int trigger_event_array_index = -1;
    bool trigger_by_hitResult = true;
};

/// A circle in the camera's right-up plane, whose top is where the camera starts.
struct RoundCameraShakeData final : CameraShakeDateBase
{
    static void Describe(ClassRecord<RoundCameraShakeData>& c);

    float time_for_one_round = 0;   // 0: no movement
    float radius = 0;               // world units
};

/// A wave up and down, or the wobble of a hand-held camera. Scripts don't see this record.
struct WaveCameraShakeData final : CameraShakeDateBase
{
    enum class WaveFunctionType
    {
        // These move the camera.
        LinearWave,
        TrigonometricFunctionWave,
        PerlinNoise,
        // These turn it.
        Handheld_normal_extreme,
        Handheld_normal_mild,
        Handheld_normal_strong,
        Handheld_tele_mild,
        Handheld_tele_strong,
        Handheld_wideangle_mild,
        Handheld_wideangle_strong,
        Vibration
    };

    WaveFunctionType wave_type = WaveFunctionType::LinearWave;
    float wave_speed = 0;       // multiplies the time
    float wave_amplitude = 0;   // multiplies the wave
};

}   // namespace world
