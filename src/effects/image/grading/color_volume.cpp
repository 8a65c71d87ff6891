/*
 * Moves a tiny trigger along with a transform and turns its contacts with volume colliders into
 * `EnterVolume` and `ExitVolume` calls on a colour component. The trigger events end in `Enter`
 * and `Leave`, which keep the list of contacts and report each through the volume's `Crossed`.
 * Both ends of a contact are handles, so the late step can find those whose collider is gone and
 * report them as left.
 */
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

void TessaryColorVolumeBase::Crossed(TessaryColorBase& owner, bool isEntering)
{
    // The shift binds tighter than `&`: on layer 3 a mask of 8 gives 8 >> 3 & 1 = 1, so the volume
    // counts.
    if (owner.UseVolumes && owner.VolumeCollisionMask >> Object().Layer() & 1)
        isEntering ? owner.EnterVolume(*this) : owner.ExitVolume(*this);
}

TessaryColorTriggerProxyBase& TessaryColorTriggerProxyBase::Create(TessaryColorBase& owner,
                                                                   engine::Transform& reference)
{
    GameObject& object = GameObject::Create(owner.Object().Name() + " volume proxy");
    TessaryColorTriggerProxyBase* proxy = nullptr;
    // The flat proxy needs `TriggerVolumeProxy` as well as a flat collider beside the reference.
    if (owner.TriggerVolumeProxy && reference.Object().Get<Collider2D>())
        proxy = &object.Add<TessaryColorTriggerProxy2D>();
    else
        proxy = &object.Add<TessaryColorTriggerProxy>();
    proxy->owner = &owner;
    proxy->reference = &reference;
    // Puts the proxy in place at once, instead of leaving it where it was created until the next
    // late step.
    proxy->Late(0);
    return *proxy;
}

void TessaryColorTriggerProxyBase::Late(float)
{
    // Comes before the test of the reference, so that exits are still reported once the reference
    // is gone.
    Leave(nullptr);
    if (!reference)
        return;
    Transform().SetPosition(reference->Position());
    Transform().SetRotation(reference->Rotation());
}

void TessaryColorTriggerProxyBase::TriggerEntered(Collider& other)
{
    Enter(other, ClassOf<TessaryColorVolume>());
}

void TessaryColorTriggerProxyBase::TriggerLeft(Collider& other)
{
    Leave(&other);
}

void TessaryColorTriggerProxyBase::TriggerEntered2D(Collider2D& other)
{
    Enter(other, ClassOf<TessaryColorVolume2D>());
}

void TessaryColorTriggerProxyBase::TriggerLeft2D(Collider2D& other)
{
    Leave(&other);
}

void TessaryColorTriggerProxyBase::Enter(Component& collider, const ClassInfo& volumeClass)
{
    for (Component* component : collider.Object().Components()) {
        if (!owner || !component->Class().IsA(volumeClass))
            continue;
        auto& volume = static_cast<TessaryColorVolumeBase&>(*component);
        // A collider with two volumes beside it gives two contacts, and one `Leave` ends both.
        m_contacts.push_back({&collider, &volume});
        volume.Crossed(*owner, true);
    }
}

void TessaryColorTriggerProxyBase::Leave(const Component* collider)
{
    const auto isLeft = [collider](const Contact& contact) { return contact.collider.Get() == collider; };
    for (const Contact& contact : m_contacts) {
        // A volume that was destroyed meanwhile gets no call; its contact is just dropped below.
        if (isLeft(contact) && contact.volume && owner)
            contact.volume->Crossed(*owner, false);
    }
    std::erase_if(m_contacts, isLeft);
}

void TessaryColorTriggerProxy::Created()
{
    auto& sphere = Object().Add<SphereCollider>();
    sphere.SetRadius(proxyRadius);
    sphere.isTrigger = true;
    auto& body = Object().Add<Rigidbody>();
    body.useGravity = false;
    // Forces don't move a kinematic body, so it stays where `Late` puts it.
    body.isKinematic = true;
}

void TessaryColorTriggerProxy2D::Created()
{
    auto& circle = Object().Add<CircleCollider2D>();
    circle.radius = proxyRadius;
    circle.isTrigger = true;
}

}   // namespace effects
