#pragma once

#include "engine/maths/curve.h"
#include "engine/maths/geometry.h"
#include "engine/maths/random.h"
#include "engine/particles/step_list.h"

#include <span>

namespace engine {

/// Particles that are born together.
struct ParticleBurst
{
    static void Describe(ClassRecord<ParticleBurst>& c);

    float time = 0;   // seconds into each run, 0 to the duration
    int count = 0;
};

enum class ParticleShape
{
    Ball,   // they fly away from its centre, in all directions
    Cone    // they fly along forward, fanned out by the cone's angle
};

/// Which scale a system takes.
enum class ParticleScaling
{
    Hierarchy,   // its scale in the world, for places, speeds, sizes and gravity
    Local,       // the same with its own scale only
    Shape        // its scale in the world, for the places of birth only
};

/// Emits particles and moves them, with or without a picture; a ParticleRenderer beside it draws them. It rests while
/// its scale in the world is 0, and loses its particles when it is switched off.
class ParticleSystem final : public Component
{
public:
    static void Describe(ClassRecord<ParticleSystem>& c);

    /// Goes on after Simulate, begins anew after Stop or the end, and changes nothing while playing. A burst at time 0
    /// comes with the next step.
    void Play(bool withChildren = true);
    /// Ends the emission; living particles run out.
    void Stop(bool withChildren = true);
    /// Removes the living particles.
    void Clear(bool withChildren = true);
    /// Leaves the system standing at that time of its own (without a restart: that much later) until Play. The same time
    /// from a restart gives the same particles.
    void Simulate(float time, bool withChildren = true, bool restart = true);
    /// At once, also with the emission off or before any Play.
    void Emit(int count);

    int ParticleCount() const { return static_cast<int>(m_particles.size()); }
    /// From Play until Stop, Simulate, or the death of the last particle after the duration.
    bool IsPlaying() const { return m_state == State::Playing; }

    static constexpr int MostParticles = 100000;

    float duration = 5;   // seconds of one run of the emission
    bool loop = true;
    bool playOnEnable = true;
    float simulationSpeed = 1;   // 0 and up
    int maxParticles = 1000;     // living at once, up to MostParticles
    bool emission = true;        // the switch for rate and bursts
    float rate = 10;             // particles a second
    std::vector<ParticleBurst> bursts;

    // At birth. Each pair is the least and the most.
    Vector2 lifetime{5, 5};   // seconds
    Vector2 speed{5, 5};      // units a second
    Vector2 size{1, 1};       // the whole width, in units
    Color color = Color::White();

    // Factors over a particle's life, from 0 to 1. Without stops or keys they are 1.
    Gradient colorOverLife;
    Curve sizeOverLife;
    float gravity = 0;   // units a second squared, downward in the world

    ParticleShape shape = ParticleShape::Ball;
    Vector3 shapeSize;         // the whole width along each axis of where particles are born
    float coneAngle = 25;      // degrees from forward, 0 to 180
    bool worldSpace = false;   // particles stay behind when the system moves
    ParticleScaling scalingMode = ParticleScaling::Hierarchy;

private:
    friend class ParticleRenderer;
    friend class StepList<ParticleSystem>;

    enum class State
    {
        Stopped,
        Playing,
        Standing
    };
    struct Particle
    {
        Vector3 position;
        Vector3 velocity;
        float age;      // 0 to 1
        float ageing;   // a second
        float birthSize;
        float size;
        Color color;   // at birth
    };
    /// Where the system is, as its scaling mode sees it.
    struct Pose
    {
        Matrix toWorld;
        float scale = 1;   // of sizes
    };
    /// What all particles have in common during one call.
    struct Moment
    {
        Pose pose;
        Vector3 shapeSize;
        Vector3 fall;      // the acceleration, in the particles' space
        Vector3 wayBack;   // to where the system was a second ago, at its present speed
    };

    void Enabled() override;
    void Disabled() override;

    template <class F>
    void ForFamily(bool withChildren, F action);
    void Restart();
    void UpdateListed();
    Pose PresentPose() const;
    Moment Prepare();

    void Step(float dt);
    void Advance(const Moment& moment, double seconds);
    /// Returns false when the particle's life is over.
    bool Move(Particle& particle, const Vector3& fall, float seconds) const;
    void EmitByRate(const Moment& moment, double from, double to);
    void EmitBursts(const Moment& moment, double from, double to);
    /// `age`: seconds since the birth.
    void Bear(const Moment& moment, float age);
    int Room() const;
    void Include(const Particle& particle);

    std::vector<Particle> m_particles;   // the oldest first
    bool m_inWorld = false;              // the space that they are in
    Vector3 m_least, m_most;             // around their centres
    float m_largest = 0;                 // of their sizes

    State m_state = State::Stopped;
    bool m_emitting = false;
    bool m_isOn = false;
    double m_time = 0;                    // seconds since the restart
    double m_owed = 0;                    // the fraction of a particle that the rate has gathered
    std::optional<Vector3> m_lastPlace;   // in the world, at the last step
    Random m_random{InstanceId()};
    StepList<ParticleSystem> m_listed;
};

}   // namespace engine
