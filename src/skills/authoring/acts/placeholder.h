#pragma once

#include "engine/assets/template.h"
#include "skills/authoring/acts/skill_effect.h"
#include "skills/authoring/skill_act_component.h"

namespace skills {

/// A template, with the name by which a record finds it.
struct EffectTemplate
{
    static EffectTemplate Load(std::string name);

    explicit operator bool() const { return bool(object); }

    std::string name;
    StoredObject object;   // none when it is missing
};

/// The placeholder of an effect: an empty, inactive object where the effect will appear, for an editor to move.
class SkillActTempInstance
{
public:
    // Each replaces the placeholder. Without a template there is none.

    /// With local values.
    void CreateTempInstance(EffectTemplate prefab, Transform* parent, const Vector3& position, const Vector3& rotation,
                            const Vector3& scale);
    /// Below the data's bind point; at the top of the scene when the actor lacks that.
    void CreateTempInstance(EffectTemplate prefab, const PlayerEntity& actor, const SkillEffectData& data);
    /// At the top of the scene: x to the actor's right, z ahead, and turned on top of the actor's rotation.
    void CreateTempInstance(EffectTemplate prefab, const PlayerEntity& actor, const Vector3& offset,
                            const Vector3& rotation);
    /// Below the main camera.
    void CreateCameraTempInstance(EffectTemplate prefab, const SkillEffectData& data);

    /// Stores another bind point in the data, and moves there if the actor has it.
    void SetBindPoint(const std::string& name, const PlayerEntity& actor, SkillEffectData& data);
    /// An active copy of the template in the placeholder's place; null without a placeholder. `low`: of its variant for
    /// the low effect level, if it has one.
    GameObject* GetCopyInstance(bool low) const;

    // These write where the placeholder is into what it was created from. Numbers that still say that stay as they are.
    void SetPosition(SkillEffectData& data) const;
    void SetPosition(const PlayerEntity& actor, Vector3& offset, Vector3& rotation) const;

    void Destroy();

    Handle<GameObject> Instance;

private:
    EffectTemplate m_prefab;
};

/// An act that makes copies of a template where its placeholder stands. Without the template it does nothing, and isn't
/// saved.
class PlaceholderAct : public SkillActComponent
{
public:
    static void Describe(ClassRecord<PlaceholderAct>& c);

    /// For editors: builds the placeholder anew from the record.
    virtual void CreateTempInstance() = 0;
    void Destroy() override;

    SkillActTempInstance TempInstance;

protected:
    using SkillActComponent::SkillActComponent;

    /// A live copy, kept until DestroyCopies; null without a placeholder. `byLevel`: the low variant at the level 1.
    GameObject* MakeCopy(bool byLevel);
    void DestroyCopies();
    void ApplyEffectLevel(GameObject& copy) const;

    EffectTemplate Prefab;

private:
    std::vector<Handle<GameObject>> m_copies;
};

/// The same for a record with an `EffectData`.
template <class R>
class BoundEffectAct : public ActOf<R, PlaceholderAct>
{
public:
    BoundEffectAct(std::shared_ptr<R> record, Actor player)
        : ActOf<R, PlaceholderAct>(std::move(record), std::move(player))
    {
        this->Prefab = EffectTemplate::Load(Effect().EffectName);
        BoundEffectAct::CreateTempInstance();
    }

    void CreateTempInstance() override
    {
        this->TempInstance.CreateTempInstance(this->Prefab, *this->m_player, Effect());
    }
    void SetBindPoint(const std::string& name) { this->TempInstance.SetBindPoint(name, *this->m_player, Effect()); }

    SkillActRecord GetActDataBase() override
    {
        if (!this->Prefab)
            return nullptr;
        Effect().EffectName = this->Prefab.name;
        this->TempInstance.SetPosition(Effect());
        return this->Saved(this->Data);
    }

protected:
    SkillEffectData& Effect() const { return this->Data->EffectData; }
};

}   // namespace skills
