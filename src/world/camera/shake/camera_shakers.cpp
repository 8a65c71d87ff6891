/*
 * Turns the records of three kinds of shake into camera steps: jolts from side to side, a walk
 * round a circle, and a wave or a noisy turning. Each `InitForShakeData` accepts only its own kind
 * of record and resets the motion, and each `PostUpdateInner` builds a `ShakeStep` from the clock
 * of the base class and applies it. Positions are changed by differences, so a step depends on
 * what the ones before it have left behind.
 */
#include "world/camera/shake/camera_shakers.h"

#include "engine/maths/random.h"
#include "foundation/maths/float_extension.h"
#include "world/camera/camera_maths.h"

namespace world {

using foundation::FloatExtension;

// Jolts

bool NormalCameraShaker::InitForShakeData(const Record& data)
{
    // A record of another type casts to null, and the false returned for it makes `StartShake`
    // stop the shake.
    m_stShakeData = std::dynamic_pointer_cast<NormalCameraEffectData>(data);
    if (!m_stShakeData)
        return false;
    m_iMoveSign = 1;
    m_bUseRandom = m_stShakeData->is_random_factor;
    m_bUseSmooth = m_stShakeData->use_smooth;
    // Without a positive frequency it jolts about sixty times a second, which also keeps the
    // divisor in `PostUpdateInner` above zero.
    m_fOneShakeTime = m_stShakeData->frequency > 0 ? 1 / m_stShakeData->frequency : 1.0f / 60;
    // Smoothing spreads the current jolt over the frames, so one has to exist before the first
    // frame. It relies on `Init` having already stored the camera's field of view.
    if (m_bUseSmooth)
        Shake();
    return true;
}

void NormalCameraShaker::GenerateCameraOffsetVec3()
{
    m_axes.Choose(m_stShakeData->coordinate_type, m_stCamera.Get(), m_stPlayer.Get());
}

// Flips the side first, so the first jolt without randomness goes against the sign of the
// amplitude. Nothing moves here; the caller applies the jolt whole or in parts.
void NormalCameraShaker::Shake()
{
    // Full strength for the first 12 % of the decay, and 12 % of it at the end.
    const std::optional<Decay> decay = DecayOf(*m_stShakeData);
    // In between, the strength falls as 0.12 divided by the part passed: halfway it is 0.24.
    const float strength = decay ? Clamp01(FloatExtension::Div(0.12f, decay->passed)) : 1;

    m_iMoveSign = -m_iMoveSign;
    GenerateCameraOffsetVec3();
    m_jolt = Jolt(*m_stShakeData, m_stShakeData->amplitude * strength, m_bUseRandom, m_iMoveSign, m_axes);
    if (m_stCamera) {
        const float goal = m_fCameraPreFOV + strength * FovKick(*m_stShakeData, m_bUseRandom, m_iMoveSign);
        // The difference from the present value, since steps add to it. From 60 with a kick of 3
        // the first goal is 57, a step of -3, and the next is 63, a step of 6, so the kicks stay
        // centred on the start.
        m_jolt.fov = goal - m_stCamera->fieldOfView;
    }
}

// A jolt that is due is applied whole. Between jolts a smoothed shake moves by the frame's share
// of the current one: a frame of 0.02 s at 0.1 s a jolt adds a fifth of it, field of view
// included.
Vector3 NormalCameraShaker::PostUpdateInner(float fDeltaT)
{
    if (FloatExtension::IsGreater(m_fTimeInterval, m_fOneShakeTime)) {
        Shake();
        m_fTimeInterval = 0;
        return m_jolt.ApplyTo(m_stCamera.Get());
    }
    return m_bUseSmooth ? (m_jolt * (fDeltaT / m_fOneShakeTime)).ApplyTo(m_stCamera.Get()) : Vector3();
}

// The circle

bool RoundCameraShaker::InitForShakeData(const Record& data)
{
    m_stShakeData = std::dynamic_pointer_cast<RoundCameraShakeData>(data);
    if (!m_stShakeData)
        return false;
    m_fRadius = m_stShakeData->radius;
    // A new circle puts angle and place back to the top, so nothing of an earlier shake enters the
    // first step.
    m_circle = ShakeCircle(m_fRadius);
    return true;
}

Vector3 RoundCameraShaker::PostUpdateInner(float fDeltaT)
{
    // `time_for_one_round` is in ticks of 1/30 s: 60 of them are 2 s, which makes 180 degrees a
    // second.
    const float degreesASecond = FloatExtension::Div(360, m_stShakeData->time_for_one_round / 30);
    if (degreesASecond == 0)
        return {};
    const std::optional<Decay> decay = DecayOf(*m_stShakeData);
    // The decay slows the turning and shrinks the circle alike: with half of it left, 180 degrees
    // a second become 90, on half the radius.
    const float strength = decay ? decay->left : 1;

    // Kept before the axes are renewed, because the last place on the circle was turned into a
    // world position with these.
    const ShakeAxes before = m_axes;
    GenerateCameraOffsetVec3();
    return m_circle.Step(fDeltaT * degreesASecond * strength, m_fRadius * strength, before, m_axes)
        .ApplyTo(m_stCamera.Get());
}

// Waves

namespace {

using WaveType = WaveCameraShakeData::WaveFunctionType;

struct NoiseParams
{
    float Amplitude = 0;   // degrees
    float Frequency = 0;   // multiplies the time
};

/// One layer of noise on the turns about the camera's three axes.
struct TransformNoiseParams
{
    NoiseParams X{}, Y{}, Z{};
};

struct WobblePreset
{
    WaveType type;
    // A layer or an axis that a preset leaves out has amplitude 0 and adds no turn.
    TransformNoiseParams layers[3];
};

// clang-format off
constexpr WobblePreset wobblePresets[] = {
    {WaveType::Handheld_normal_extreme,   {{{15, 0.2f},     {7, 0.25f}},
                                           {{5, 0.9f},      {3, 1}},
                                           {{2, 2},         {1, 0}}}},
    {WaveType::Handheld_normal_mild,      {{{7, 0.15f},     {5, 0.1f}},
                                           {{4, 0.8f},      {2, 0.75f}},
                                           {{1, 1.2f},      {0.8f, 1.5f}}}},
    {WaveType::Handheld_normal_strong,    {{{10, 0.4f},     {10, 0.06f}},
                                           {{5, 1.44f},     {3, 0.73f}},
                                           {{3, 2.49f},     {1, 2}}}},
    {WaveType::Handheld_tele_mild,        {{{4, 0.2f},      {2, 0.15f}},
                                           {{2, 0.4f},      {2, 0.5f}},
                                           {{1, 0.7f},      {1, 0.6f}}}},
    {WaveType::Handheld_tele_strong,      {{{6.19f, 0.39f}, {4, 0.15f},   {1, 0.1f}},
                                           {{1.84f, 1.75f}, {0.5f, 0.9f}},
                                           {{2.3f, 2},      {0.5f, 1.4f}}}},
    {WaveType::Handheld_wideangle_mild,   {{{12, 0.15f},    {5, 0.1f}},
                                           {{5, 0.6f},      {4, 0.45f}},
                                           {{1, 1.5f},      {1, 1.2f}}}},
    {WaveType::Handheld_wideangle_strong, {{{17.46f, 0.5f}, {5, 0.25f},   {0, 0.1f}},
                                           {{12.47f, 0.94f}, {4, 0.5f},   {1, 0.4f}},
                                           {{4, 1.2f},      {2, 1.3f}}}},
    {WaveType::Vibration,                 {{{20, 3},        {5, 0.8f}},
                                           {{15, 4},        {5, 1}}}},
};
// clang-format on

/// -1 to 1; 0 for the types that turn the camera.
float WaveHeight(WaveType type, float time)
{
    // The sum of sine and cosine peaks at the square root of two, and this factor brings it back
    // to 1.
    constexpr float INV_SQRT_TWO = std::numbers::sqrt2_v<float> / 2;
    switch (type) {
    case WaveType::LinearWave: {
        // Brings the time into one period of 4, also when it is negative: 5.5 becomes 1.5, and -1
        // becomes 3. The height then runs 0, 1, 0, -1 at 0, 1, 2 and 3, so 1.5 gives 0.5.
        const float u = time - 4 * std::floor(time / 4);
        return FloatExtension::IsLessOrEqual(u, 1) ? u : FloatExtension::IsLessOrEqual(u, 3) ? 2 - u : u - 4;
    }
    case WaveType::TrigonometricFunctionWave:
        return (std::sin(time) + std::cos(time)) * INV_SQRT_TWO;
    case WaveType::PerlinNoise:
        return 2 * Noise(time, time) - 1;
    default:
        return 0;
    }
}

/// Euler angles; zero for a type without a preset.
Vector3 Wobble(WaveType type, float time, const Vector3& offset)
{
    const auto preset = std::ranges::find(wobblePresets, type, &WobblePreset::type);
    if (preset == std::end(wobblePresets))
        return {};
    auto turn = [time](const NoiseParams& noise, float start) {
        // Taking off 0.5 centres the turn on zero: amplitude 15 and a noise of 0.8 give 4.5
        // degrees.
        return noise.Amplitude * (Noise(noise.Frequency * time + start, 0) - 0.5f);
    };
    Vector3 sum;
    // The layers share one starting place per axis and differ in amplitude and frequency.
    for (const TransformNoiseParams& layer : preset->layers)
        sum += {turn(layer.X, offset.x), turn(layer.Y, offset.y), turn(layer.Z, offset.z)};
    return sum;
}

}   // namespace

bool WaveCameraShaker::InitForShakeData(const Record& data)
{
    m_stShakeData = std::dynamic_pointer_cast<WaveCameraShakeData>(data);
    if (!m_stShakeData)
        return false;
    // The range reaches below zero, so the wave functions must cope with negative times.
    auto anywhere = [] { return GlobalRandom().Float(-1234.5f, 1234.5f); };
    m_fStartOffset = anywhere();
    m_stNoiseOffset = {anywhere(), anywhere(), anywhere()};
    // The wobble is set from this rotation anew in each step and therefore doesn't pile up.
    m_stPreLocalRot = m_stCamera ? m_stCamera->Transform().LocalRotation() : Quaternion::Identity();
    return true;
}

Vector3 WaveCameraShaker::PostUpdateInner(float fDeltaT)
{
    const WaveCameraShakeData& data = *m_stShakeData;
    // The two ends of this frame in wave time. Only the change between them moves the camera, so
    // the random start causes no jump, and neither does the time spent in a pause. On the linear
    // wave, from 0.2 to 0.5 with amplitude 0.1, the step is 0.03 upwards.
    const float now = m_fTimeEscaped * data.wave_speed, before = (m_fTimeEscaped - fDeltaT) * data.wave_speed;
    const float rise =
        WaveHeight(data.wave_type, m_fStartOffset + now) - WaveHeight(data.wave_type, m_fStartOffset + before);
    const Vector3 local{0, data.wave_amplitude * rise, 0};
    GenerateCameraOffsetVec3();

    // Relies on the order of the enum: the types that turn the camera must come after
    // `PerlinNoise`. Their wave height is 0, so they don't shift it.
    if (data.wave_type > WaveType::PerlinNoise && m_stCamera) {
        const Vector3 degrees = Wobble(data.wave_type, now, m_stNoiseOffset) * data.wave_amplitude;
        // Numbers that aren't finite would spoil the rotation, so the camera keeps its last one.
        if (IsFinite(degrees))
            m_stCamera->Transform().SetLocalRotation(m_stPreLocalRot * Quaternion::Euler(degrees));
    }
    return ShakeStep{local, m_axes.ToWorld(local)}.ApplyTo(m_stCamera.Get());
}

}   // namespace world
