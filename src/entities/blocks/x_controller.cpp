/*
 * Keeps the state that the controllers share, and steers a body after the server. UpdateSyncServer
 * turns the body itself, but only notes the step in `_movement`; moving is left to the derived
 * controller.
 */
#include "entities/blocks/x_controller.h"

#include "foundation/movement/x_physics_config.h"

namespace entities {

void XController::Init(const XPhysicEntity& entity)
{
    m_entity = entity;
    m_in_ground = false;
    if (IsInit())
        ResetPos(m_entity.m_trans->Position());
}

void XController::Uninit()
{
    m_entity = {};
    m_last_down_block.reset();
}

void XController::ResetPos(const Vector3& pos)
{
    if (!IsInit())
        return;
    m_entity.m_trans->SetPosition(pos);
    m_last_down_block.reset();
    // Else the next UpdateSyncServer would head back to the old server position.
    ServerPos = pos;
    m_speed_y = 0;
}

void XController::UpdateSyncServer(float dt)
{
    if (!IsInit())
        return;
    Transform& transform = *m_entity.m_trans;
    const Vector3 way = XPhysicsExtensions::XZ(ServerPos - transform.Position());
    // At 0.02 s a step is at most 0.06; a way of 0.04 is taken whole, so the step doesn't
    // overshoot.
    SyncServerMove(way.Normalized() * std::min(way.Length(), XPhysicEntity::MoveSpeed * dt));

    const Vector3 face = XPhysicsExtensions::XZ(ServerFace);
    if (face != Vector3()) {
        const Vector3 forward = XPhysicsExtensions::XZ(transform.Forward());
        transform.SetForward(RotateTowards(forward, face, XPhysicEntity::RotateSpeed * RadToDeg * dt));
    }
}

void XController::SyncServerMove(const Vector3& motion)
{
    // A step shorter than 0.001 counts as standing still.
    const bool moves = motion.SquaredLength() >= 1e-6f;
    _movement.x = moves ? motion.x : 0;
    _movement.z = moves ? motion.z : 0;
}

void XController::Jump()
{
    m_speed_y = foundation::XPhysicsConfig::jump_speed;
    m_in_ground = false;
}

}   // namespace entities
