#pragma once

#include "entities/blocks/x_block.h"

#include <optional>

namespace entities {

/// What XBehaviorController and XMoveController have in common. A controller does nothing before Init, after Uninit,
/// and once its object is destroyed.
class XController
{
public:
    void Uninit();
    /// Places the body, at rest, and takes that for the server's position too.
    void ResetPos(const Vector3& pos);

    /// Sets the horizontal motion to a step towards `ServerPos`, and turns the body a step towards `ServerFace`.
    void UpdateSyncServer(float dt);
    /// Sets the horizontal part of the motion that has gathered for the next update.
    void SyncServerMove(const Vector3& motion);
    void AppendMove(const Vector3& motion) { _movement += motion; }
    static constexpr bool IsServerMove() { return true; }

    void Jump();
    bool CanJump() const { return m_in_ground; }

    bool EnablePhysics() const { return m_is_physics; }

    Vector3 ServerPos;
    Vector3 ServerFace;

protected:
    ~XController() = default;
    void Init(const XPhysicEntity& entity);
    bool IsInit() const { return m_entity.m_trans != nullptr; }

    XPhysicEntity m_entity;
    Vector3 _movement;
    float m_speed_y = 0;   // up is positive
    std::optional<XBlock> m_last_down_block;
    bool m_in_ground = false;
    bool m_is_physics = true;
    float m_delta_time = 0;   // of the last update
};

}   // namespace entities
