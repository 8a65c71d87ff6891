#pragma once

#include "engine/render/cameras/camera.h"

namespace engine {

/// Tells which spheres a camera sees. All groups are judged once a frame, before the cameras draw, with or without a
/// picture. Only the camera's frustum counts; without a camera the verdicts stay.
class CullingGroup
{
public:
    struct Event
    {
        std::size_t index = 0;
        bool isVisible = false;
    };

    /// The spheres are in the world. The owner keeps them for as long as the group lives, and may change and grow them.
    explicit CullingGroup(const std::vector<Sphere>& spheres);
    CullingGroup(const CullingGroup&) = delete;
    ~CullingGroup();

    /// How many spheres are in use, from the first on. A new one counts as visible until it is judged.
    std::size_t Count() const { return m_verdicts.size(); }
    void SetCount(std::size_t count) { m_verdicts.resize(count, true); }

    /// Both take indices below Count.
    bool IsVisible(std::size_t index) const { return m_verdicts[index]; }
    /// For an owner that moves a sphere to another index.
    void MoveVerdict(std::size_t from, std::size_t to) { m_verdicts[to] = m_verdicts[from]; }

    Handle<Camera> targetCamera;
    /// Called for each verdict that has changed. It must not destroy a group.
    std::function<void(Event)> onStateChanged;

    /// The frame's step.
    static void JudgeAll();

private:
    void Judge();

    const std::vector<Sphere>& m_spheres;
    std::vector<std::uint8_t> m_verdicts;
};

}   // namespace engine
