/*
 * Runs the fog of war's objects: it takes revealers from their pools, hands them to FOWSystem, and
 * releases them when they are no longer valid. FOWInit drives it, passing on the calls of scripts
 * and the time of each frame. FOWLogic and FOWSystem hold the same revealer pointers, so a
 * revealer that expires leaves both before it goes back to its pool. Ending takes two steps in
 * order, Dispose for the contents and then Release for the instance.
 */
#include "world/render/fog_of_war/fow_logic.h"

#include "engine/assets/template.h"
#include "resources/loading/resource_manager.h"
#include "world/render/fog_of_war/fow_system.h"

namespace world {

namespace {

FOWSystem& FogSystem()
{
    FOWSystem* system = FOWSystem::instance();
    if (!system)
        throw std::runtime_error("fog of war: the application is ending");
    return *system;
}

}   // namespace

void FOWLogic::Init()
{
    FogSystem().Startup();
    fowRoot = &GameObject::Create("fowRoot");
    // The constructor calls FOWLogic::Instance().CreateRender. That works here because the
    // instance is stored before Init runs; otherwise it would start another one.
    m_mapFOWRender.emplace(&fowRoot->Transform());
}

void FOWLogic::Dispose()
{
    // The list is emptied before the loop starts, so no released revealer can be reached through
    // m_revealers.
    for (IFOWRevealer* revealer : std::exchange(m_revealers, {}))
        revealer->Release();
    for (const Handle<FOWRender>& render : std::exchange(m_renders, {})) {
        if (render) {
            render->SetEnabled(false);
            Destroy(&render->Object());
        }
    }
    m_mapFOWRender.reset();
    // Asks for the instance directly, since FogSystem() would throw when there is none and the
    // objects below would not be destroyed.
    if (FOWSystem* system = FOWSystem::instance())
        system->DestroySelf();
    Destroy(render_Obj.Get());
    Destroy(fowRoot.Get());
}

void FOWLogic::Add(IFOWRevealer& revealer)
{
    FOWSystem::AddRevealer(&revealer);
    m_revealers.push_back(&revealer);
}

void FOWLogic::AddCharactor(GameObject* obj, std::uint64_t charaID, float radius)
{
    if (FOWCharactorRevealer::IsLive(charaID))
        return;
    // InitInfo comes before Add, so the system never receives a revealer with values from an
    // earlier use.
    auto& revealer = foundation::ClassObjPool<FOWCharactorRevealer>::Get();
    revealer.InitInfo(charaID, radius, obj);
    Add(revealer);
}

void FOWLogic::RemoveRevealer(std::uint64_t charaID)
{
    if (!FOWCharactorRevealer::IsLive(charaID))
        return;
    for (IFOWRevealer* revealer : m_revealers) {
        // Only marks the revealer. Taking it off both lists and releasing it belong together, and
        // UpdateRevealers does that.
        if (revealer->GetId() == charaID)
            revealer->SetValid();
    }
}

void FOWLogic::AddTempRevealer(const Vector3& position, float radius, int leftMS)
{
    if (leftMS <= 0)
        return;
    auto& revealer = foundation::ClassObjPool<FOWTempRevealer>::Get();
    revealer.InitInfo(position, radius, leftMS);
    Add(revealer);
}

FOWRender* FOWLogic::CreateRender(Transform* parent)
{
    if (!parent)
        return nullptr;
    const AssetRef<Asset> asset = resources::ResourceManager::LoadResource("models/fowofwar/fowrender.prefab.z3kext");
    // The cast of a null pointer is null, so a failed load and an asset of another type end in the
    // same return.
    const auto* stored = dynamic_cast<const Template*>(asset.Get());
    if (!stored || !stored->Root())
        return nullptr;
    GameObject& object = Instantiate(*stored->Root(), &parent->Object(), true);
    render_Obj = &object;
    return m_renders.emplace_back(&object.Add<FOWRender>()).Get();
}

void FOWLogic::Update(int deltaMS)
{
    UpdateRenders();
    UpdateRevealers(deltaMS);
}

void FOWLogic::UpdateRenders()
{
    const bool isShown = FogSystem().enableRender;
    for (const Handle<FOWRender>& render : m_renders) {
        // Compared first, so that SetActive is called only on a change and not in every frame.
        if (render && render->IsActive() != isShown)
            ActivateRender(*render, isShown);
    }
}

void FOWLogic::UpdateRevealers(int deltaMS)
{
    // Runs backwards so that erasing moves only entries already updated: of three, erasing index 1
    // moves the last one to 1, and the loop goes on with 0. An empty list ends it at once, without
    // the unsigned index being used.
    for (std::size_t i = m_revealers.size(); i-- > 0;) {
        IFOWRevealer* revealer = m_revealers[i];
        revealer->Update(deltaMS);
        // Asked after Update, so a revealer that becomes invalid in this very step is removed
        // without waiting for another frame.
        if (revealer->IsValid())
            continue;
        m_revealers.erase(m_revealers.begin() + i);
        FOWSystem::RemoveRevealer(revealer);
        revealer->Release();
    }
}

void FOWInit::Describe(ClassRecord<FOWInit>& c)
{
    c.Field("characterRadius", &FOWInit::characterRadius);
    c.Field("blurIterations", &FOWInit::blurIterations);
    c.Field("blurPixel", &FOWInit::blurPixel);
    c.Field("fog_speed", &FOWInit::fog_speed);
    c.Method("AddCharactor", [](FOWInit&, GameObject* obj, std::uint64_t id, float radius) {
        FOWLogic::Instance().AddCharactor(obj, id, radius);
    });
    // Uses Existing, as removing a revealer is no reason to start a new FOWLogic.
    c.Method("RemoveRevealer", [](FOWInit&, std::uint64_t id) {
        if (FOWLogic* logic = FOWLogic::Existing())
            logic->RemoveRevealer(id);
    });
    c.Method("SetRenderSize", [](FOWInit&, float size) { FogSystem().SetRenderSize(size); });
    c.Method("SetRenderPos", [](FOWInit&, float x, float z) { FogSystem().SetRenderPos(x, z); });
    c.Method("SaveFogOfWarTex", [](FOWInit&) { FogSystem().SaveFogOfWarTex(); });
    c.Method("SetFogOfWarTex", [](FOWInit&) { FogSystem().SetFogOfWarTex(); });
    c.Method("Release", &FOWInit::Release);
}

void FOWInit::Start()
{
    characterRadius = 35;
    blurIterations = 2;
    blurPixel = 1;
    fog_speed = 1;
    FOWSystem& system = FogSystem();
    system.SetCharacterRadius(characterRadius);
    system.SetBlurIterations(blurIterations, blurPixel);
    system.fog_speed = fog_speed;
    // Instance() does the work here: its first use runs Init, which creates the map's fog object.
    // Startup itself is empty.
    FOWLogic::Instance().Startup();
}

void FOWInit::Update(float dt)
{
    // The fraction of a millisecond is dropped: a frame of 0.0167 s counts as 16. Existing keeps
    // this call from starting FOWLogic again after Release.
    if (FOWLogic* logic = FOWLogic::Existing())
        logic->Update(static_cast<int>(dt * 1000));
}

void FOWInit::Release()
{
    FOWLogic::Instance().Dispose();
    FOWLogic::Release();
}

void DescribeFogOfWar(script::ScriptRegistry& r)
{
    r.Class<FOWInit>().Class<FOWSystem>().Class<FOWRender>();
}

}   // namespace world
