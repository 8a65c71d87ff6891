/*
 * Marks each renderer with its group and a bit mask of the levels it stands in, and finds for a
 * view the one bit to draw. Link and Unlink both walk m_levels, so the old levels must be unlinked
 * before they are replaced.
 */
#include "engine/render/lod_group.h"

#include "engine/render/cameras/camera_pass.h"

namespace engine {

void LodLevel::Describe(ClassRecord<LodLevel>& c)
{
    c.Value().Constructor<>();
    c.Field("height", &LodLevel::height);
    c.Field("renderers", &LodLevel::renderers);
}

void LodGroup::Describe(ClassRecord<LodGroup>& c)
{
    c.Property("levels", &LodGroup::Levels, &LodGroup::SetLevels);
    c.Method("ForceLevel", &LodGroup::ForceLevel);
}

void LodGroup::Enabled()
{
    Link();
}

void LodGroup::Disabled()
{
    Unlink();
}

void LodGroup::SetLevels(const std::vector<LodLevel>& levels)
{
    // Checked before Unlink, so a refused list leaves the old one working. The limit is the width
    // of the mask.
    if (levels.size() > MostLevels)
        throw std::invalid_argument("LodGroup: 32 levels at most expected, found " + std::to_string(levels.size()));
    Unlink();
    m_levels = levels;
    if (IsActiveAndEnabled())
        Link();
}

void LodGroup::Link()
{
    m_lastView = 0;
    for (std::size_t i = 0; i < m_levels.size(); ++i) {
        for (const Handle<Renderer>& renderer : m_levels[i].renderers) {
            if (!renderer)
                continue;
            // The first meeting clears a mask left from earlier; further ones add to it. A
            // renderer in levels 0 and 2 ends with 1 + 4 = 5.
            if (std::exchange(renderer->m_lodGroup, this).Get() != this)
                renderer->m_lodLevels = 0;
            renderer->m_lodLevels |= 1u << i;
        }
    }
}

void LodGroup::Unlink()
{
    for (const LodLevel& level : m_levels) {
        for (const Handle<Renderer>& renderer : level.renderers) {
            // Another group may have taken the renderer since.
            if (renderer && renderer->m_lodGroup.Get() == this)
                renderer->m_lodGroup = nullptr;
        }
    }
}

std::optional<Bounds> LodGroup::AllBounds() const
{
    std::optional<Bounds> all;
    for (const LodLevel& level : m_levels) {
        for (const Handle<Renderer>& renderer : level.renderers) {
            if (renderer)
                all ? all->Grow(renderer->Bounds()) : void(all = renderer->Bounds());
        }
    }
    return all;
}

std::uint32_t LodGroup::LevelBit(const CameraView& view) const
{
    // Level 5 forced on three levels gives the last one's bit, 4.
    if (m_forced >= 0 && !m_levels.empty())
        return 1u << std::min(static_cast<std::size_t>(m_forced), m_levels.size() - 1);
    if (std::exchange(m_lastView, view.Number()) != view.Number()) {
        const std::optional<Bounds> bounds = AllBounds();
        const float share = bounds ? view.ShareOfHeight(*bounds) : 0;
        // With heights 0.5, 0.2 and 0.05, a share of 0.3 finds the second level, bit 2, and 0.01
        // finds none. Heights must fall from level to level, or a later one is never reached.
        const auto level = std::ranges::find_if(m_levels, [&](const LodLevel& l) { return share >= l.height; });
        m_lastBit = level == m_levels.end() ? 0 : 1u << (level - m_levels.begin());
    }
    return m_lastBit;
}

}   // namespace engine
