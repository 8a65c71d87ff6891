#pragma once

#include "engine/render/renderer.h"

namespace engine {

class CameraView;

struct LodLevel
{
    static void Describe(ClassRecord<LodLevel>& c);

    float height = 0;   // the least that the group must reach, as a share of the picture's height
    std::vector<Handle<Renderer>> renderers;
};

/// Levels of detail: of its renderers, each camera draws only those of the first level whose height the group reaches in
/// that camera's picture, and none below the last. The group's size is the longest side of the box around all of them.
///
/// A renderer may stand in several levels, but in one group only. Its `enabled` is left alone, so a disabled group draws
/// all its levels.
class LodGroup final : public Component
{
public:
    static void Describe(ClassRecord<LodGroup>& c);

    static constexpr std::size_t MostLevels = 32;

    /// The finest first.
    const std::vector<LodLevel>& Levels() const { return m_levels; }
    /// Throws std::invalid_argument for more than MostLevels.
    void SetLevels(const std::vector<LodLevel>& levels);

    /// Every camera draws this level; beyond the last, the last. Below 0: each chooses again.
    void ForceLevel(int level) { m_forced = level; }

private:
    friend class CameraView;

    void Enabled() override;
    void Disabled() override;
    void Link();
    void Unlink();
    /// The bit of the level that the view draws; 0 for none.
    std::uint32_t LevelBit(const CameraView& view) const;
    std::optional<Bounds> AllBounds() const;

    std::vector<LodLevel> m_levels;
    int m_forced = -1;
    mutable std::uint64_t m_lastView = 0;   // a view asks once for each renderer
    mutable std::uint32_t m_lastBit = 0;
};

}   // namespace engine
