#pragma once

#include "effects/image/grading/volume_effect.h"
#include "engine/physics/collider_events.h"
#include "engine/render/textures/texture.h"

namespace effects {

/// A place with a colour mood of its own, beside a trigger collider. Like all triggers it fires only while physics steps.
/// It doesn't count while it is disabled.
class TessaryColorVolumeBase : public Component
{
public:
    static void Describe(ClassRecord<TessaryColorVolumeBase>& c);

    AssetRef<Texture> LutTexture;
    float Exposure = 1;
    float EnterBlendTime = 1;      // seconds
    int Priority = 0;              // the highest wins; among equals the one that was entered last
    bool ShowInSceneView = true;   // only stored
    VolumeEffectContainer EffectContainer;

    /// Tells a colour component that its proxy has come in or gone out, if it heeds volumes of this layer.
    void Crossed(TessaryColorBase& owner, bool isEntering);
};

class TessaryColorVolume final : public TessaryColorVolumeBase
{
public:
    static void Describe(ClassRecord<TessaryColorVolume>& c) { c.Parent<TessaryColorVolumeBase>(); }
};

/// Beside a flat collider.
class TessaryColorVolume2D final : public TessaryColorVolumeBase
{
public:
    static void Describe(ClassRecord<TessaryColorVolume2D>& c) { c.Parent<TessaryColorVolumeBase>(); }
};

/// A tiny trigger on an object of its own, which follows a transform and sets off volumes for a colour component. It
/// listens in their place, because a volume that is disabled hears nothing, nor one whose collider is destroyed.
class TessaryColorTriggerProxyBase : public Component, public TriggerEvents
{
public:
    static void Describe(ClassRecord<TessaryColorTriggerProxyBase>&) {}

    /// Flat when the reference has a flat collider.
    static TessaryColorTriggerProxyBase& Create(TessaryColorBase& owner, engine::Transform& reference);

    Handle<TessaryColorBase> owner;
    Handle<engine::Transform> reference;

private:
    struct Contact
    {
        Handle<Component> collider;
        Handle<TessaryColorVolumeBase> volume;
    };

    void Late(float dt) override;
    void TriggerEntered(Collider& other) override;
    void TriggerLeft(Collider& other) override;
    void TriggerEntered2D(Collider2D& other) override;
    void TriggerLeft2D(Collider2D& other) override;

    /// The volumes of that class beside the collider.
    void Enter(Component& collider, const ClassInfo& volumeClass);
    /// Null: those whose collider was destroyed.
    void Leave(const Component* collider);

    std::vector<Contact> m_contacts;
};

class TessaryColorTriggerProxy final : public TessaryColorTriggerProxyBase
{
public:
    static void Describe(ClassRecord<TessaryColorTriggerProxy>& c) { c.Parent<TessaryColorTriggerProxyBase>(); }

private:
    void Created() override;
};

class TessaryColorTriggerProxy2D final : public TessaryColorTriggerProxyBase
{
public:
    static void Describe(ClassRecord<TessaryColorTriggerProxy2D>& c) { c.Parent<TessaryColorTriggerProxyBase>(); }

private:
    void Created() override;
};

}   // namespace effects
