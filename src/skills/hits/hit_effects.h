#pragma once

#include "engine/assets/template.h"
#include "engine/particles/particle_system.h"

#include <map>

// Hit effects are many and short. So each has one copy only, which is moved from hit to hit and emits a burst of
// particles at each; the particles stay where they were born.
namespace skills {

using namespace engine;

/// On the one copy of a hit effect, below the scene object "ParticleTemplateRoot".
class ParticleTemplate final : public Component
{
public:
    static void Describe(ClassRecord<ParticleTemplate>&) {}

    /// The copy of `asset`, made when there is none.
    static ParticleTemplate& Warm(GameObject& asset);
    static void Emit(GameObject& asset, const Vector3& pos, const Quaternion& rot = Quaternion::Identity(),
                     const Vector3& scale = Vector3::One(), float speed = 1);
    static void Emit(GameObject& asset, const engine::Transform& trans);
    /// Destroys all copies.
    static void Clear();

    /// Each system emits as many particles as its first burst has, or one. `speed` is that of all its particles'
    /// simulation. Nothing happens when a number isn't finite.
    void Emit(const Vector3& pos, const Quaternion& rot, const Vector3& scale, float speed);

private:
    struct Emitter
    {
        Handle<ParticleSystem> system;
        int emitCount;
    };

    void Destroyed() override;
    void Init();

    std::optional<std::vector<Emitter>> tempPars;   // none until the first hit
};

/// Plays hit effects by the paths of their templates. A hit whose template isn't loaded yet plays when it arrives.
class BehitFxEmitor
{
public:
    static void Describe(ClassRecord<BehitFxEmitor>& c);
    static BehitFxEmitor& Instance();

    /// Lets go of the templates and destroys their copies.
    void Clear();
    /// In the world; `rot` in degrees.
    void Emit(std::string_view resPath, const Vector3& pos, const Vector3& rot, const Vector3& scale, float speed);
    /// At `localPos` in the unit's axes, turned as GetWorldRotByBaseGoAndOffset says. Nothing for null.
    void PlayFxOnTarget(std::string_view resPath, GameObject* go, float yOffset, const Vector3& localPos,
                        const Vector3& localRot, const Vector3& scale, float speed);
    /// The Euler angles of looking from the unit to `yOffset` below the effect, then turning by `localRot`. Zero for null.
    Vector3 GetWorldRotByBaseGoAndOffset(GameObject* baseGo, const Vector3& fxWorldPos, float yOffset,
                                         const Vector3& localRot) const;

private:
    std::map<std::string, StoredObject, std::less<>> m_assets;   // by the path as it was given
};

}   // namespace skills
