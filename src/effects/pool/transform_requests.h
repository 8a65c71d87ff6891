#pragma once

#include "engine/core/scene/game_object.h"
#include "foundation/containers/object_pools.h"

// The ways to place an effect's instance, as objects that can wait for it. Each kind has its own free list.
namespace effects {

using namespace engine;

class TransformReqBase : public foundation::IPoolNode
{
public:
    virtual ~TransformReqBase() = default;

    TransformReqBase& SetGameObject(GameObject* go)
    {
        m_stGameObject = go;
        return *this;
    }
    /// Places the object, unless it is missing, and ends the request.
    void HandleReq();
    virtual void ReturnSelfToPool() = 0;

    void Init() override {}
    void Clear() override { m_stGameObject = nullptr; }

private:
    virtual void HandleReqImp(Transform& placed) = 0;

    Handle<GameObject> m_stGameObject;
};

/// `Kind` holds a request's values and has `Place(Transform&)`.
template <class Kind>
class TransformReq final : public TransformReqBase
{
public:
    static TransformReqBase& Take(const Kind& values)
    {
        TransformReq& request = foundation::PoolSingleton<TransformReq>::Instance().CheckOut();
        request.m_values = values;
        return request;
    }
    void ReturnSelfToPool() override { foundation::PoolSingleton<TransformReq>::Instance().CheckIn(*this); }

private:
    void HandleReqImp(Transform& placed) override { m_values.Place(placed); }

    Kind m_values;
};

struct ReqSetLocalPosition
{
    void Place(Transform& placed) const { placed.SetLocalPosition(localPosition); }
    Vector3 localPosition;
};

struct ReqSetLocalEulerAngles
{
    void Place(Transform& placed) const { placed.SetLocalEulerAngles(localEulerAngles); }
    Vector3 localEulerAngles;
};

struct ReqSetLocalScale
{
    void Place(Transform& placed) const { placed.SetLocalScale(localScale); }
    Vector3 localScale;
};

struct ReqSetPosition
{
    void Place(Transform& placed) const { placed.SetPosition(position); }
    Vector3 position;
};

struct ReqSetParent
{
    void Place(Transform& placed) const;
    Handle<GameObject> parent;
};

struct ReqSetForwardBy
{
    void Place(Transform& placed) const;
    Handle<GameObject> baseGo;
    float yOffset = 0;
};

struct ReqMakeRot
{
    void Place(Transform& placed) const { placed.SetRotation(placed.Rotation() * Quaternion::Euler(rot)); }
    Vector3 rot;
};

}   // namespace effects
