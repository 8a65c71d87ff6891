#pragma once

#include "engine/physics/collider_events.h"
#include "engine/physics/colliders.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/material_loan.h"

// Scenery that comes and goes by its materials' "_DissolveFactor".
namespace world {

using namespace engine;

/// Beside a trigger: dissolves the objects inside it whose material has a "_DissolveFactor", such as "Lit/Dissolve".
/// One that has left is whole again after 1.5 s, or once its factor has come down, which happens by the frame.
class PhyColliderTriger final : public Component, public TriggerEvents
{
public:
    static void Describe(ClassRecord<PhyColliderTriger>& c);

    /// Forgets the objects, as disabling does; their materials stay as they are.
    void ClearData() { m_shaderlib.clear(); }

private:
    enum class _Colloderstate
    {
        colloderin = 1,
        colloderout = 2
    };
    struct _ColloderDate
    {
        Handle<Collider> collider;
        _Colloderstate _state = _Colloderstate::colloderin;
        int renderqune = 0;   // the queue to restore
        float _time = 0;      // the factor
        float leftAt = 0;     // game time
    };

    void Disabled() override { ClearData(); }
    void Update(float dt) override;
    void TriggerEntered(Collider& other) override;
    void TriggerLeft(Collider& other) override;
    _ColloderDate* Find(Collider& collider);
    /// One frame. Returns false when the entry is done with.
    static bool Advance(_ColloderDate& entry);

    std::vector<_ColloderDate> m_shaderlib;
};

/// Fades its mesh renderer in, within twelve physics steps, whenever it comes into view.
class BuildingFadeInOut final : public Component, public DrawEvents
{
public:
    /// What the building's own materials are like.
    enum class FadeType
    {
        opacity = 0,
        cutoff = 1,
        treeleaf = 2,           // cut out, on both sides
        transparentcutoff = 3   // cut out and blended
    };

    static void Describe(ClassRecord<BuildingFadeInOut>& c);

    // Only stored.
    AssetRef<Shader> _fadeinout;
    AssetRef<Shader> _meshshader;

    FadeType _fadetype = FadeType::opacity;

private:
    void Fixed(float dt) override;
    void Disabled() override { m_loan.End(); }
    void BecameVisible() override;
    void BecameInvisible() override { m_loan.End(); }

    MaterialLoan m_loan;   // of the materials that fade
    float _time = 0;       // 0 to 1
};

}   // namespace world
