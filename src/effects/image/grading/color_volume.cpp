#include "effects/image/grading/color_volume.h"

#include "effects/image/grading/color_effect.h"
#include "engine/physics/colliders.h"
#include "engine/physics/colliders_2d.h"
#include "engine/physics/rigidbody.h"

namespace effects {

namespace {

constexpr float proxyRadius = 0.01f;

}   // namespace

void TessaryColorVolumeBase::Describe(ClassRecord<TessaryColorVolumeBase>& c)
{
    c.Field("LutTexture", &TessaryColorVolumeBase::LutTexture);
    c.Field("Exposure", &TessaryColorVolumeBase::Exposure);
    c.Field("EnterBlendTime", &TessaryColorVolumeBase::EnterBlendTime);
    c.Field("Priority", &TessaryColorVolumeBase::Priority);
    c.Field("ShowInSceneView", &TessaryColorVolumeBase::ShowInSceneView);
    c.Field("EffectContainer", &TessaryColorVolumeBase::EffectContainer);
}

void TessaryColorVolumeBase::Crossed(const Component& collider, bool isEntering)
{
    const auto* proxy = collider.Object().Get<TessaryColorTriggerProxyBase>();
    TessaryColorBase* owner = proxy ? proxy->owner.Get() : nullptr;
    if (owner && owner->UseVolumes && owner->VolumeCollisionMask >> Object().Layer() & 1)
        isEntering ? owner->EnterVolume(*this) : owner->ExitVolume(*this);
}

void TessaryColorVolume::TriggerEntered(Collider& other)
{
    Crossed(other, true);
}

void TessaryColorVolume::TriggerLeft(Collider& other)
{
    Crossed(other, false);
}

void TessaryColorVolume2D::TriggerEntered2D(Collider2D& other)
{
    Crossed(other, true);
}

void TessaryColorVolume2D::TriggerLeft2D(Collider2D& other)
{
    Crossed(other, false);
}

TessaryColorTriggerProxyBase& TessaryColorTriggerProxyBase::Create(TessaryColorBase& owner,
                                                                   engine::Transform& reference)
{
    GameObject& object = GameObject::Create(owner.Object().Name() + " volume proxy");
    TessaryColorTriggerProxyBase* proxy = nullptr;
    if (owner.TriggerVolumeProxy && reference.Object().Get<Collider2D>())
        proxy = &object.Add<TessaryColorTriggerProxy2D>();
    else
        proxy = &object.Add<TessaryColorTriggerProxy>();
    proxy->owner = &owner;
    proxy->reference = &reference;
    proxy->Late(0);
    return *proxy;
}

void TessaryColorTriggerProxyBase::Late(float)
{
    if (!reference)
        return;
    Transform().SetPosition(reference->Position());
    Transform().SetRotation(reference->Rotation());
}

void TessaryColorTriggerProxy::Created()
{
    auto& sphere = Object().Add<SphereCollider>();
    sphere.SetRadius(proxyRadius);
    sphere.isTrigger = true;
    auto& body = Object().Add<Rigidbody>();
    body.useGravity = false;
    body.isKinematic = true;
}

void TessaryColorTriggerProxy2D::Created()
{
    auto& circle = Object().Add<CircleCollider2D>();
    circle.radius = proxyRadius;
    circle.isTrigger = true;
}

}   // namespace effects
