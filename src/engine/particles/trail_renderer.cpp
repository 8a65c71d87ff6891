/*
 * Keeps a list of recent places with the time of each, newest first, and hands it on as a ribbon.
 * While the trail is enabled, Step adds or moves the front place, has CutAt trim the old end, and
 * then renews the box that QuadBounds widens. The two lists change together, so an index means the
 * same place in both.
 */
#include "engine/particles/trail_renderer.h"

#include "engine/render/facing/ribbon.h"

namespace engine {

namespace {

constexpr std::size_t mostPlaces = 4096;

}   // namespace

void TrailRenderer::Describe(ClassRecord<TrailRenderer>& c)
{
    c.Parent<Renderer>();
    c.Field("time", &TrailRenderer::time);
    c.Field("startWidth", &TrailRenderer::startWidth);
    c.Field("endWidth", &TrailRenderer::endWidth);
    c.Field("startColor", &TrailRenderer::startColor);
    c.Field("endColor", &TrailRenderer::endColor);
    c.Field("minVertexDistance", &TrailRenderer::minVertexDistance);
    c.Method("Clear", &TrailRenderer::Clear);
}

void TrailRenderer::Enabled()
{
    Renderer::Enabled();
    StepList<TrailRenderer>::Set(*this, true);
}

void TrailRenderer::Disabled()
{
    Renderer::Disabled();
    StepList<TrailRenderer>::Set(*this, false);
    Clear();
}

void TrailRenderer::Clear()
{
    m_places.clear();
    m_times.clear();
}

void TrailRenderer::Step(float dt)
{
    m_now += dt;
    const Vector3 place = Transform().Position();
    if (!(time > 0) || !std::isfinite(place.SquaredLength()))
        return Clear();

    const bool moved = m_places.empty() || place != m_places[0];
    // The front place follows the object until it is minVertexDistance from the second; only then
    // is another put before it. With 0.1, a gap of 0.04 moves the front and a gap of 0.12 adds
    // one.
    if (moved && (m_places.size() < 2 || !(Distance(m_places[0], m_places[1]) < minVertexDistance))) {
        m_places.insert(m_places.begin(), place);
        m_times.insert(m_times.begin(), m_now);
    } else if (moved || m_places.size() == 1) {
        m_places[0] = place;
        m_times[0] = m_now;
    }
    // Runs even when the object stands still, so the tail goes on catching up with it.
    CutAt(m_now - time);

    m_around = {place, {}};
    for (const Vector3& earlier : m_places)
        m_around.Grow(earlier);
}

void TrailRenderer::CutAt(double oldest)
{
    std::size_t count = std::min(m_places.size(), mostPlaces);
    // One place older than the limit may stay, as the far end of the segment that is cut.
    while (count > 1 && m_times[count - 2] <= oldest)
        --count;
    m_places.resize(count);
    m_times.resize(count);
    if (count > 1 && m_times.back() < oldest) {
        // With times 6 and 4 at the end and a limit of 5, the share is 0.5 and the end moves
        // halfway. The loop left the second last time above the limit, so the divisor isn't 0.
        const double share = (oldest - m_times.back()) / (m_times[count - 2] - m_times.back());
        m_places.back() = Lerp(m_places.back(), m_places[count - 2], static_cast<float>(share));
        m_times.back() = oldest;
    }
}

std::optional<Bounds> TrailRenderer::QuadBounds() const
{
    if (m_places.size() < 2 || IsResting(Transform()))
        return {};
    const float reach = std::max({0.0f, startWidth, endWidth}) / 2;
    return engine::Bounds{m_around.center, m_around.extents + Vector3::One() * reach};
}

void TrailRenderer::AddQuads(const Viewer& viewer, std::vector<QuadCorner>& corners) const
{
    AddRibbon(m_places, {startWidth, endWidth, startColor, endColor}, viewer, corners);
}

}   // namespace engine
