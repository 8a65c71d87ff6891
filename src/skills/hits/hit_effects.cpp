/*
 * Plays short hit effects by moving one copy per template and letting it emit a burst.
 * BehitFxEmitor finds the template by its path, loading it if needed, and hands it to
 * ParticleTemplate, which makes the copy on first use and emits from it. Two caches are involved:
 * the loaded templates by path in BehitFxEmitor and the copies by template in Warmed. Clear on the
 * emitter empties both.
 */
#include "skills/hits/hit_effects.h"

#include "engine/core/log.h"
#include "entities/utils_for_lua.h"
#include "resources/loading/resource_manager.h"

#include <unordered_map>

namespace skills {

namespace {

constexpr int mostHitParticles = 1000;   // of one system

struct WarmedCopies
{
    Handle<GameObject> ParticleTemplateRoot;
    std::unordered_map<Handle<GameObject>, Handle<ParticleTemplate>> byAsset;
};

WarmedCopies& Warmed()
{
    // Allocated and not deleted, so that Destroyed can still use it while the program's statics
    // are torn down.
    static WarmedCopies& copies = *new WarmedCopies;
    return copies;
}

}   // namespace

ParticleTemplate& ParticleTemplate::Warm(GameObject& asset)
{
    auto& [root, byAsset] = Warmed();
    if (auto found = byAsset.find(&asset); found != byAsset.end()) {
        // The handle is empty when the copy was destroyed. The stale entry has to go first, since
        // emplace below wouldn't replace it.
        if (found->second)
            return *found->second;
        byAsset.erase(found);
        Log::Error("null particle template.");
    }
    // Also makes a new root when the old one was destroyed, for instance along with its scene.
    if (!root)
        root = &GameObject::Create("ParticleTemplateRoot");
    ParticleTemplate& copy = Instantiate(asset, root.Get()).GetOrAdd<ParticleTemplate>();
    byAsset.emplace(&asset, &copy);
    return copy;
}

void ParticleTemplate::Emit(GameObject& asset, const Vector3& pos, const Quaternion& rot, const Vector3& scale,
                            float speed)
{
    Warm(asset).Emit(pos, rot, scale, speed);
}

void ParticleTemplate::Emit(GameObject& asset, const engine::Transform& trans)
{
    Emit(asset, trans.Position(), trans.Rotation(), trans.LossyScale());
}

void ParticleTemplate::Clear()
{
    // The map is emptied before the copies are destroyed. Destroyed erases from that map, which
    // would otherwise break this loop.
    for (const auto& [asset, copy] : std::exchange(Warmed().byAsset, {})) {
        if (copy)
            Destroy(&copy->Object());
    }
}

void ParticleTemplate::Emit(const Vector3& pos, const Quaternion& rot, const Vector3& scale, float speed)
{
    // The systems are set up at the first hit and not in Warm, so a copy can be warmed ahead
    // without that work.
    if (!tempPars)
        Init();
    // The dot product checks the four parts of the rotation at once: squares can't cancel out, so
    // one bad part makes the sum infinite or NaN.
    if (!IsFinite(pos) || !IsFinite(Dot(rot, rot)) || !IsFinite(scale) || !IsFinite(speed))
        return;
    // Particles of earlier hits stay behind, because Init made their systems simulate in the
    // world.
    Transform().SetPositionAndRotation(pos, rot);
    Transform().SetLocalScale(scale);
    for (const auto& [system, emitCount] : *tempPars) {
        if (!system)
            continue;
        system->simulationSpeed = speed;
        system->Emit(emitCount);
    }
}

void ParticleTemplate::Init()
{
    // Filled with an empty list first, so that a copy without particle systems counts as set up
    // too.
    tempPars = std::vector<Emitter>();
    for (ParticleSystem* system : Object().GetAllInChildren<ParticleSystem>()) {
        system->worldSpace = true;
        // One copy serves all hits of its effect, so many bursts may be alive at once and need the
        // room. A limit of 0 is kept.
        if (system->maxParticles > 0)
            system->maxParticles = mostHitParticles;
        // The systems no longer emit by themselves; particles come from the calls in Emit.
        system->emission = false;
        tempPars->push_back({system, system->bursts.empty() ? 1 : system->bursts.front().count});
    }
}

void ParticleTemplate::Destroyed()
{
    // Searched by the copy, because the component doesn't keep the asset that is the key.
    std::erase_if(Warmed().byAsset, [this](const auto& entry) { return entry.second.InstanceId() == InstanceId(); });
}

void BehitFxEmitor::Describe(ClassRecord<BehitFxEmitor>& c)
{
    c.StaticProperty("Instance", [] { return Permanent(Instance()); });
    c.Method("Init", [](BehitFxEmitor&) {});   // scripts call it; there is nothing to prepare
    c.Method("Clear", &BehitFxEmitor::Clear);
    c.Method("Emit", &BehitFxEmitor::Emit);
    c.Method("PlayFxOnTarget", &BehitFxEmitor::PlayFxOnTarget);
    c.Method("GetWorldRotByBaseGoAndOffset", &BehitFxEmitor::GetWorldRotByBaseGoAndOffset);
}

BehitFxEmitor& BehitFxEmitor::Instance()
{
    static BehitFxEmitor& m_pInstance = *new BehitFxEmitor;
    return m_pInstance;
}

void BehitFxEmitor::Clear()
{
    m_assets.clear();
    ParticleTemplate::Clear();
}

void BehitFxEmitor::Emit(std::string_view resPath, const Vector3& pos, const Vector3& rot, const Vector3& scale,
                         float speed)
{
    if (resPath.empty())
        return;
    // Copies the vectors, since the caller's references may be gone by the time a load completes.
    auto play = [=](GameObject& asset) { ParticleTemplate::Emit(asset, pos, Quaternion::Euler(rot), scale, speed); };
    // A stored template may have become empty; then it is dropped and loaded again below.
    if (auto cached = m_assets.find(resPath); cached != m_assets.end()) {
        if (cached->second)
            return play(*cached->second);
        m_assets.erase(cached);
    }
    // The path is copied into a string, because the view may not outlive this call.
    auto loaded = [this, play, path = std::string(resPath)](const AssetRef<Asset>& asset) {
        // The cast gives null for a failed load and for an asset that isn't a template. Neither is
        // stored, so the next hit tries again.
        const StoredObject stored(AssetRef<Template>(dynamic_cast<Template*>(asset.Get())));
        if (!stored)
            return Log::Error("BehitFxEmitor 加载资源Asset的时候出错，资源路径为" + path);
        // Several hits may ask for one path before it has loaded. The first answer is stored,
        // emplace ignores the others, and each hit still plays.
        m_assets.emplace(path, stored);
        play(*stored);
    };
    resources::ResourceManager::AsyncLoadResourceAndCleanUp(resPath, false, false, std::move(loaded));
}

void BehitFxEmitor::PlayFxOnTarget(std::string_view resPath, GameObject* go, float yOffset, const Vector3& localPos,
                                   const Vector3& localRot, const Vector3& scale, float speed)
{
    if (!go)
        return;
    const Vector3 position = entities::UtilsForLua::localToGameSpacePosWithoutScaleEffect(*go, localPos);
    Emit(resPath, position, GetWorldRotByBaseGoAndOffset(go, position, yOffset, localRot), scale, speed);
}

Vector3 BehitFxEmitor::GetWorldRotByBaseGoAndOffset(GameObject* baseGo, const Vector3& fxWorldPos, float yOffset,
                                                    const Vector3& localRot) const
{
    if (!baseGo)
        return {};
    // Lowering the effect's point by the height at which it sits makes the direction level. With
    // the unit at the origin, the effect at (0, 1.2, 0.5) and a `yOffset` of 1.2, the way is (0,
    // 0, 0.5).
    const Vector3 way = fxWorldPos - Vector3::Up() * yOffset - baseGo->Position();
    const Quaternion looking = Quaternion::LookRotation(way, Vector3::Up(), baseGo->Transform().Rotation());
    // Multiplied on the right, so `localRot` turns about the axes of the looking direction, not
    // those of the world.
    return (looking * Quaternion::Euler(localRot)).EulerAngles();
}

}   // namespace skills
