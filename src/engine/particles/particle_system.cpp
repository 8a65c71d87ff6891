// Particles move exactly, whatever the length of a step, and each is born at its own instant within the step and aged by
// the rest. So a stream is even at any frame rate, and a very long step costs no more than the particles that outlive it.

#include "engine/particles/particle_system.h"

#include "engine/core/scene/game_object.h"
#include "engine/maths/limits.h"

#include <bit>

namespace engine {

namespace {

constexpr float farthest = 1e7f;      // units; beyond it, or at no number, a particle is lost
constexpr double longestStep = 1e6;   // seconds
constexpr double simulatedStep = 1.0 / 60;
constexpr int mostSimulatedSteps = 1800;
constexpr int mostRunsInAStep = 64;

}   // namespace

void ParticleBurst::Describe(ClassRecord<ParticleBurst>& c)
{
    c.Value().Constructor<>();
    c.Field("time", &ParticleBurst::time);
    c.Field("count", &ParticleBurst::count);
}

void ParticleSystem::Describe(ClassRecord<ParticleSystem>& c)
{
    using Flag = std::optional<bool>;
    c.Field("duration", &ParticleSystem::duration);
    c.Field("loop", &ParticleSystem::loop);
    c.Field("playOnEnable", &ParticleSystem::playOnEnable);
    c.Field("simulationSpeed", &ParticleSystem::simulationSpeed);
    c.Field("maxParticles", &ParticleSystem::maxParticles);
    c.Field("emission", &ParticleSystem::emission);
    c.Field("rate", &ParticleSystem::rate);
    c.Field("bursts", &ParticleSystem::bursts);
    c.Field("lifetime", &ParticleSystem::lifetime);
    c.Field("speed", &ParticleSystem::speed);
    c.Field("size", &ParticleSystem::size);
    c.Field("color", &ParticleSystem::color);
    c.Field("colorOverLife", &ParticleSystem::colorOverLife);
    c.Field("sizeOverLife", &ParticleSystem::sizeOverLife);
    c.Field("gravity", &ParticleSystem::gravity);
    c.Field("shape", &ParticleSystem::shape);
    c.Field("shapeSize", &ParticleSystem::shapeSize);
    c.Field("coneAngle", &ParticleSystem::coneAngle);
    c.Field("worldSpace", &ParticleSystem::worldSpace);
    c.Field("scalingMode", &ParticleSystem::scalingMode);
    c.Property("particleCount", &ParticleSystem::ParticleCount);
    c.Property("isPlaying", &ParticleSystem::IsPlaying);
    c.Method("Play", [](ParticleSystem& s, Flag withChildren) { s.Play(withChildren.value_or(true)); });
    c.Method("Stop", [](ParticleSystem& s, Flag withChildren) { s.Stop(withChildren.value_or(true)); });
    c.Method("Clear", [](ParticleSystem& s, Flag withChildren) { s.Clear(withChildren.value_or(true)); });
    c.Method("Simulate", [](ParticleSystem& s, float time, Flag withChildren, Flag restart) {
        s.Simulate(time, withChildren.value_or(true), restart.value_or(true));
    });
    c.Method("Emit", &ParticleSystem::Emit);
}

void ParticleSystem::Enabled()
{
    // Set before Play, whose UpdateListed needs it. The later call lists a system that was played
    // or given particles while it was off.
    m_isOn = true;
    if (playOnEnable)
        Play(false);
    UpdateListed();
}

void ParticleSystem::Disabled()
{
    m_isOn = false;
    Stop(false);
    Clear(false);
}

// Acts on this system and, if asked, on those below it, and relists each one, so an action may
// change the state or the particles without doing that itself. The visit begins at the children's
// objects, so that this system isn't acted on twice.
template <class F>
void ParticleSystem::ForFamily(bool withChildren, F action)
{
    auto act = [&action](Component& component) {
        auto& system = static_cast<ParticleSystem&>(component);
        action(system);
        system.UpdateListed();
    };
    act(*this);
    if (!withChildren)
        return;
    for (engine::Transform* child : Transform().Children())
        child->Object().VisitInChildren(ClassOf<ParticleSystem>(), false, act);
}

void ParticleSystem::Play(bool withChildren)
{
    ForFamily(withChildren, [](ParticleSystem& s) {
        // Begins anew also when it stands past its end with nothing alive. Living particles stay
        // through a Restart, which resets only the clock, the last place, the seed and the
        // emission.
        if (s.m_state == State::Stopped || (!s.m_emitting && s.m_particles.empty()))
            s.Restart();
        s.m_state = State::Playing;
    });
}

void ParticleSystem::Stop(bool withChildren)
{
    ForFamily(withChildren, [](ParticleSystem& s) {
        s.m_state = State::Stopped;
        s.m_emitting = false;
    });
}

void ParticleSystem::Clear(bool withChildren)
{
    ForFamily(withChildren, [](ParticleSystem& s) {
        s.m_particles.clear();
        s.m_lastPlace.reset();
    });
}

void ParticleSystem::Simulate(float time, bool withChildren, bool restart)
{
    ForFamily(withChildren, [=](ParticleSystem& s) {
        if (restart)
            s.m_particles.clear();
        // Without a restart, a stopped system with no particles begins anew too, as its emission
        // is off and nothing would be born.
        if (restart || (s.m_state == State::Stopped && s.m_particles.empty()))
            s.Restart();
        s.m_state = State::Standing;
        s.m_lastPlace.reset();

        // In steps as frames would take them: the dead make room for others.
        double left = Within<double>(time, 0, longestStep);
        if (left == 0)
            return;
        const Moment moment = s.Prepare();
        // For 40 s the first step is 10 s and 1800 of a 60th follow. For 0.04 s there are two of a
        // 60th, and the min cuts the third to 0.0067.
        double step = std::max(simulatedStep, left - mostSimulatedSteps * simulatedStep);
        for (; left > 0; left -= std::exchange(step, simulatedStep))
            s.Advance(moment, std::min(step, left));
    });
}

void ParticleSystem::Emit(int count)
{
    const Moment moment = Prepare();
    for (int left = std::min(count, Room()); left > 0; --left)
        Bear(moment, 0);
    UpdateListed();
}

void ParticleSystem::Restart()
{
    m_emitting = true;
    m_time = m_owed = 0;
    m_lastPlace.reset();
    m_random.Seed(InstanceId());
}

// To be called after each change of m_state, m_isOn or the particles. A stopped system is stepped
// until its last particle dies; a standing one isn't stepped.
void ParticleSystem::UpdateListed()
{
    const bool moves = m_state == State::Playing || (m_state == State::Stopped && !m_particles.empty());
    StepList<ParticleSystem>::Set(*this, m_isOn && moves);
}

// Local and Shape keep the place and rotation in the world and replace only the scale. Sizes take
// one factor, that of the longest axis: a scale of (1, 3, 2) gives 3.
ParticleSystem::Pose ParticleSystem::PresentPose() const
{
    const engine::Transform& transform = Transform();
    Matrix toWorld = transform.LocalToWorld();
    if (scalingMode == ParticleScaling::Local || scalingMode == ParticleScaling::Shape) {
        const Vector3 scale = scalingMode == ParticleScaling::Local ? transform.LocalScale() : Vector3::One();
        toWorld = Matrix::TRS(toWorld.Position(), transform.Rotation(), scale);
    }
    auto squared = [&](const Vector3& axis) { return toWorld.TransformVector(axis).SquaredLength(); };
    return {toWorld,
            std::sqrt(std::max({squared(Vector3::Right()), squared(Vector3::Up()), squared(Vector3::Forward())}))};
}

// Must run before particles are moved or born, because it also takes the living ones over to the
// other space when worldSpace has changed. wayBack stays zero here; Step sets it.
ParticleSystem::Moment ParticleSystem::Prepare()
{
    Moment moment{PresentPose(), shapeSize, {}, {}};
    const auto& [toWorld, scale] = moment.pose;
    if (scalingMode == ParticleScaling::Shape)
        moment.shapeSize = Scale(shapeSize, Transform().LossyScale());
    moment.fall = {0, -gravity * scale, 0};
    // Keeps gravity pointing down in the world however the system is turned. In Hierarchy mode,
    // gravity 10 at a scale of 2 falls by 20 in the world, which the inverse turns back into 10
    // local units.
    if (!worldSpace && gravity != 0)
        moment.fall = toWorld.AffineInverse().TransformVector(moment.fall);

    if (std::exchange(m_inWorld, worldSpace) != worldSpace) {
        // The living ones stay where they are.
        const Matrix change = worldSpace ? toWorld : toWorld.AffineInverse();
        for (Particle& particle : m_particles) {
            particle.position = change.TransformPoint(particle.position);
            particle.velocity = change.TransformVector(particle.velocity);
            particle.birthSize *= worldSpace ? scale : 1 / scale;
        }
        // No time passes and nothing is born; this renews the sizes and the box in the new space.
        Advance(moment, 0);
    }
    return moment;
}

void ParticleSystem::Step(float dt)
{
    const double seconds = Within<double>(dt * simulationSpeed, 0, longestStep);
    Moment moment = Prepare();
    const Vector3 place = moment.pose.toWorld.Position();
    // After a move from x = 0 to 2 in 0.5 s, wayBack is -4 along x: a particle born 0.25 s ago
    // starts from 1, where the system was then.
    if (m_lastPlace && seconds > 0)
        moment.wayBack = (*m_lastPlace - place) / static_cast<float>(seconds);
    m_lastPlace = place;

    Advance(moment, seconds);
    if (!m_emitting && m_particles.empty())
        m_state = State::Stopped;
    UpdateListed();
}

// Solves constant acceleration exactly: with velocity 10 and fall -10, 2 s lead to (10 - 10) * 2 =
// 0. The position needs the old velocity, so it is changed first.
inline bool ParticleSystem::Move(Particle& particle, const Vector3& fall, float seconds) const
{
    particle.age += particle.ageing * seconds;
    particle.position += (particle.velocity + fall * (seconds / 2)) * seconds;
    particle.velocity += fall * seconds;
    particle.size = particle.birthSize * (sizeOverLife.Keys().empty() ? 1 : sizeOverLife.Evaluate(particle.age));
    return particle.age < 1 && particle.position.SquaredLength() + particle.size * particle.size < farthest * farthest;
}

inline void ParticleSystem::Include(const Particle& particle)
{
    const Vector3& p = particle.position;
    m_least = Lowest(m_least, p);
    m_most = Highest(m_most, p);
    m_largest = std::max(m_largest, particle.size);
}

void ParticleSystem::Advance(const Moment& moment, double seconds)
{
    // Inside out at first, so that the first particle included sets both corners.
    m_least = Vector3::One() * farthest;
    m_most = -m_least;
    m_largest = 0;
    auto end = m_particles.begin();
    for (Particle& particle : m_particles) {
        if (!Move(particle, moment.fall, static_cast<float>(seconds)))
            continue;
        Include(particle);
        if (&*end != &particle)
            *end = particle;
        ++end;
    }
    m_particles.erase(end, m_particles.end());

    if (!m_emitting || seconds == 0)
        return;
    const double before = std::exchange(m_time, m_time + seconds);
    if (emission) {
        // Those born earlier would be dead by now.
        const double from = std::max(before, m_time - std::max(lifetime.x, lifetime.y));
        EmitBursts(moment, from, m_time);
        EmitByRate(moment, from, loop ? m_time : std::min<double>(m_time, duration));
    }
    // At exactly the duration it stays on, because a burst at that time falls into the next step:
    // EmitBursts leaves out the end of its span.
    m_emitting = loop || m_time <= duration;
}

void ParticleSystem::EmitByRate(const Moment& moment, double from, double to)
{
    // At rate 10, a step of 0.25 s owes 2.5: two are born, 0.15 and 0.05 s old, and 0.5 is carried
    // on.
    m_owed += Within(rate * Within<double>(to - from, 0, longestStep), 0, 1e15);
    const double due = std::floor(m_owed);
    m_owed -= due;
    // Room for the most that can be alive at this rate, so that a steady effect doesn't allocate by chance later.
    const double most = Within<double>(rate * std::max(lifetime.x, lifetime.y), 0, ParticleCount() + Room());
    if (static_cast<double>(m_particles.capacity()) < most)
        m_particles.reserve(std::bit_ceil(static_cast<std::size_t>(most) + 2));
    // The older first. When room is short, the oldest are left out and not made up for. At rate 0
    // nothing is due, so the division isn't reached.
    for (int i = static_cast<int>(std::min<double>(due, Room())) - 1; i >= 0; --i)
        Bear(moment, static_cast<float>(m_time - to + (m_owed + i) / rate));
}

void ParticleSystem::EmitBursts(const Moment& moment, double from, double to)
{
    const double period = loop ? Within<double>(duration, 0, longestStep) : 0;
    const double lastRun = period > 0 ? std::floor(to / period) : 0;
    // One run more than the span touches, as a burst at the full duration falls on the start of
    // the next run. With a duration of 5, run 0's burst at 5 comes when run 1 begins.
    const double earlierRuns =
        period > 0 ? Within<double>(lastRun - std::floor(from / period) + 1, 0, mostRunsInAStep) : 0;
    for (int back = static_cast<int>(std::min(earlierRuns, lastRun)); back >= 0; --back) {
        for (const ParticleBurst& burst : bursts) {
            const double time = (lastRun - back) * period + burst.time;
            // With the end left out, a burst on the border of two steps comes once.
            if (!(time >= from && time < to && burst.time <= duration))
                continue;
            for (int left = std::min(burst.count, Room()); left > 0; --left)
                Bear(moment, static_cast<float>(to - time));
        }
    }
}

// The random draws keep one order and all come before a particle can be turned down, so a seed
// leads to the same sequence whatever dies at birth.
void ParticleSystem::Bear(const Moment& moment, float age)
{
    const Vector3 spot = m_random.InUnitSphere();
    Vector3 direction = spot.Normalized();
    if (shape == ParticleShape::Cone) {
        // Drawing the cosine rather than the angle spreads the directions evenly over the cone's
        // cap; 0 degrees leaves only forward, 180 the whole sphere.
        const float ahead = m_random.Float(std::cos(coneAngle * DegToRad), 1);
        const Vector2 aside = Vector2{spot.x, spot.y}.Normalized() * std::sqrt(std::max(0.0f, 1 - ahead * ahead));
        direction = {aside.x, aside.y, ahead};
    }
    const Vector3 velocity = direction * m_random.Float(speed.x, speed.y);
    const float seconds = m_random.Float(lifetime.x, lifetime.y);
    const float width = m_random.Float(size.x, size.y);

    Particle particle{Scale(spot, moment.shapeSize) / 2, velocity, 0, 1 / seconds, width, width, color};
    if (m_inWorld) {
        particle.position = moment.pose.toWorld.TransformPoint(particle.position) + moment.wayBack * age;
        particle.velocity = moment.pose.toWorld.TransformVector(velocity);
        particle.birthSize *= moment.pose.scale;
    }
    // A lifetime of 0 is turned down before its ageing is used. Move is needed at age 0 too, since
    // it sets the size from the curve.
    if (!(seconds > 0) || !Move(particle, moment.fall, age))
        return;
    // After Clear the box is still that of the removed ones.
    if (m_particles.empty()) {
        m_least = m_most = particle.position;
        m_largest = 0;
    }
    Include(particle);
    m_particles.push_back(particle);
}

// Gives 0, not a negative number, when maxParticles is lowered below the count of the living,
// which stay.
int ParticleSystem::Room() const
{
    return std::max(std::clamp(maxParticles, 0, MostParticles) - ParticleCount(), 0);
}

}   // namespace engine
