#pragma once

#include "engine/render/material_loan.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"
#include "engine/toolkit/tweens/transform_tweens.h"
#include "skills/authoring/acts/act_records.h"
#include "skills/authoring/skill_act_component.h"

// Acts that change the actor itself. None of them stands still in a freeze.
namespace effects {
class CanYing;
}

namespace skills {

/// An act whose change lasts until Stop at the latest, also when its timeline is destroyed before.
template <class R>
class UndoingAct : public ActOf<R>
{
public:
    using ActOf<R>::ActOf;

    void Update(float time) override
    {
        SkillActComponent::Update(time);
        if (m_endTime && time >= *m_endTime) {
            m_endTime.reset();
            Expire();
        }
    }
    void Stop() override
    {
        SkillActComponent::Stop();
        m_endTime.reset();
        Undo();
    }
    void Destroy() override
    {
        if (this->m_trigger)
            Stop();
    }

protected:
    virtual void Undo() = 0;
    /// At the end time.
    virtual void Expire() { Undo(); }

    std::optional<float> m_endTime;   // on the timeline; for Trigger to set
};

/// Puts other materials on skinned renderers. Pairs whose renderer or material is missing are dropped.
class SkillActChangeMaterial final : public UndoingAct<SkillActChangeMaterialData>
{
public:
    SkillActChangeMaterial(std::shared_ptr<Record> record, Actor player);

    void Trigger() override;
    SkillActRecord GetActDataBase() override;

private:
    struct Swap
    {
        Handle<SkinnedMeshRenderer> renderer;
        AssetRef<Material> material;
        std::string materialName;
    };

    void Undo() override { m_loan.End(); }

    std::vector<Swap> m_materials;
    MaterialLoan m_loan;
};

class SkillActChangeFace final : public UndoingAct<SkillActChangeFaceData>
{
public:
    using UndoingAct::UndoingAct;

    void Trigger() override;

private:
    void Undo() override;
};

/// Grows or shrinks the model, keeps it so for a time, and brings it back. Where several do, the newest shows.
class SkillActScale final : public UndoingAct<SkillActScaleData>
{
public:
    using UndoingAct::UndoingAct;
    ~SkillActScale() override { std::erase(s_begun, this); }

    void Trigger() override;

private:
    void Expire() override;
    void Undo() override;
    /// What the model should have now, by those that have begun on it.
    Vector3 PresentScale() const;
    void ScaleTo(const Vector3& scale, float seconds);

    inline static std::vector<SkillActScale*> s_begun;   // on all models, the newest last

    Vector3 m_oriScale;   // of the model, without any such act
    Handle<TweenScale> m_scale;
};

/// Switches the model's afterimages on for a time.
class SkillActShadow final : public UndoingAct<SkillActShadowData>
{
public:
    using UndoingAct::UndoingAct;

    void Trigger() override;

private:
    void Undo() override;

    Handle<effects::CanYing> m_canYing;   // while this act has it switched on
};

/// Moves the model ahead and holds it there. Stop puts it back at its parent's origin; Destroy leaves it.
class SkillActMove final : public ActOf<SkillActMoveData>
{
public:
    using ActOf::ActOf;

    void Trigger() override;
    void Update(float time) override;
    void Stop() override;

private:
    float m_startTime = 0;
    Vector3 m_startPos;
    Vector3 m_endPos;
};

struct SkillActShaderColorData
{
    std::string_view Name;
    float Hit;
    Color MainColor;
    float FresnelPower;
    Color FresnelColor;
};

/// Tints the model for a time.
class SkillActShaderEffect final : public ActOf<SkillActShaderEffectData>
{
public:
    using ActOf::ActOf;

    /// The presets 1 to 12; null for other numbers.
    static const SkillActShaderColorData* ShaderColor(int colorId);

    void Trigger() override;
};

}   // namespace skills
