#pragma once

#include "skills/authoring/sandbox/skill_summoned.h"

namespace skills::sandbox {

/// The actors of the sandbox. They stand below the scene's objects "Player", "Monsters" and "Sommoneds", which it makes
/// where they are missing. It forgets actors whose models are gone.
class SkillPlayerMgr
{
public:
    static void Describe(ClassRecord<SkillPlayerMgr>& c);

    using Players = std::vector<std::shared_ptr<SkillPlayer>>;

    static SkillPlayerMgr& Instance();

    /// Null when there is none.
    std::shared_ptr<SkillPlayer> GetPlayer() const { return m_player && !m_player->IsGone() ? m_player : nullptr; }
    const Players& GetMonsters() const { return m_monsters; }

    /// Destroys the one before.
    std::shared_ptr<SkillPlayer> CreatePlayer(const std::shared_ptr<PlayerData>& data);
    /// Below an object "Monster" of its own, where the player stands.
    std::shared_ptr<SkillPlayer> CreateMonster(const std::shared_ptr<PlayerData>& data);
    /// Below an object "Summoned" of its own.
    void CreateSummoned(const Transform& caster, const SkillSummonedData& data);
    /// The way from the caster to `destination`, turned by `angle` degrees; the caster's forward axis when that has no
    /// length.
    Vector3 GetSummonedForward(const Transform& caster, const Vector3& destination, float angle) const;

    void Update();

private:
    SkillPlayerMgr() { FindParents(); }

    /// Those that it doesn't have, or that ended with their scene.
    void FindParents();

    std::shared_ptr<SkillPlayer> m_player;
    Players m_monsters;
    std::vector<std::shared_ptr<SkillSummoned>> m_summoneds;
    Handle<GameObject> m_playerParent;
    Handle<GameObject> m_monsterParent;
    Handle<GameObject> m_summonedParent;
};

/// Drives the sandbox. Scene loads leave its object in place.
class SkillPlayScene final : public Component
{
public:
    static void Describe(ClassRecord<SkillPlayScene>&) {}

private:
    void Start() override;
    void Update(float dt) override;
};

}   // namespace skills::sandbox
