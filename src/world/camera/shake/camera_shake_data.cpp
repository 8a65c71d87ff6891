/*
 * Registers the fields of the shake records under the names that scripts use to build and fill
 * them. Both derived records name the base as their parent, so its length, pause and decay
 * settings are registered only once.
 */
#include "world/camera/shake/camera_shake_data.h"

namespace world {

void CameraShakeDateBase::Describe(ClassRecord<CameraShakeDateBase>& c)
{
    c.Constructor<>();
    // Counted in ticks: a length of 30 with a pause frame of 15 lasts 1 s and stands still for the
    // second half.
    c.Field("shake_length", &CameraShakeDateBase::shake_length);
    c.Field("use_self_pause", &CameraShakeDateBase::use_self_pause);
    c.Field("self_pause_frame", &CameraShakeDateBase::self_pause_frame);
    c.Field("use_decay", &CameraShakeDateBase::use_decay);
    c.Field("decay_at", &CameraShakeDateBase::decay_at);
    c.Field("lerp_over", &CameraShakeDateBase::lerp_over);
}

void NormalCameraEffectData::Describe(ClassRecord<NormalCameraEffectData>& c)
{
    c.Parent<CameraShakeDateBase>();
    c.Constructor<>();
    c.Field("trigger_frame", &NormalCameraEffectData::trigger_frame);
    // At 10 jolts a second, one jolt takes 0.1 s, or 3 ticks of `shake_length`.
    c.Field("frequency", &NormalCameraEffectData::frequency);
    c.Field("amplitude", &NormalCameraEffectData::amplitude);
    c.Field("FovAmp", &NormalCameraEffectData::FovAmp);
    c.Field("is_shake_x", &NormalCameraEffectData::is_shake_x);
    c.Field("is_shake_y", &NormalCameraEffectData::is_shake_y);
    c.Field("is_shake_z", &NormalCameraEffectData::is_shake_z);
    c.Field("coordinate_type", &NormalCameraEffectData::coordinate_type);
    c.Field("is_random_factor", &NormalCameraEffectData::is_random_factor);
    c.Field("use_smooth", &NormalCameraEffectData::use_smooth);
    c.Field("trigger_type", &NormalCameraEffectData::trigger_type);
    c.Field("trigger_event_array_index", &NormalCameraEffectData::trigger_event_array_index);
    c.Field("trigger_by_hitResult", &NormalCameraEffectData::trigger_by_hitResult);
}

void RoundCameraShakeData::Describe(ClassRecord<RoundCameraShakeData>& c)
{
    c.Parent<CameraShakeDateBase>();
    c.Constructor<>();
    // In ticks like the length: 15 in a shake of 30 makes two full circles.
    c.Field("time_for_one_round", &RoundCameraShakeData::time_for_one_round);
    c.Field("radius", &RoundCameraShakeData::radius);
}

}   // namespace world
