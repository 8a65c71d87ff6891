/*
 * Carries out a placement that had to wait for its instance, then gives the request back to its
 * free list even when the object is gone.
 */
#include "effects/pool/transform_requests.h"

#include "engine/core/log.h"
#include "foundation/maths/vector_extension.h"

namespace effects {

void TransformReqBase::HandleReq()
{
    if (m_stGameObject)
        RunLogged([&] { HandleReqImp(m_stGameObject->Transform()); });
    ReturnSelfToPool();
}

void ReqSetParent::Place(Transform& placed) const
{
    if (parent)
        placed.SetParent(&parent->Transform());
}

void ReqSetForwardBy::Place(Transform& placed) const
{
    if (!baseGo)
        return;
    const Vector3 away = placed.Position() - (baseGo->Position() + Vector3::Up() * yOffset);
    // A zero vector has no direction, so at that very point the object's own forward is used.
    placed.SetForward(foundation::Vector3Extension::IsZero(away) ? baseGo->Transform().Forward() : away.Normalized());
}

}   // namespace effects
