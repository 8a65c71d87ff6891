#pragma once

#include "script/script_registry.h"
#include "world/render/fog_of_war/fow_render.h"
#include "world/render/fog_of_war/revealers.h"

namespace world {

/// A plain object of which there is one from its first use until Release.
template <class T>
class FogOfWarSingleton
{
public:
    virtual ~FogOfWarSingleton() = default;

    static T& Instance()
    {
        if (!s_instance) {
            s_instance = new T;
            s_instance->Init();   // may ask for the instance
        }
        return *s_instance;
    }
    /// Null while there is none.
    static T* Existing() { return s_instance; }
    /// Ends the instance, without a call of Dispose.
    static void Release() { delete std::exchange(s_instance, nullptr); }

    /// Does nothing by itself: `Instance().Startup()` makes sure that there is one.
    void Startup() {}
    virtual void Init() {}
    virtual void Dispose() {}

private:
    inline static T* s_instance = nullptr;
};

/// Keeps the revealers and the objects that show the fog of war.
class FOWLogic final : public FogOfWarSingleton<FOWLogic>
{
public:
    /// Makes FOWSystem, the object "fowRoot", and the map's fog object below it.
    void Init() override;
    /// Ends all that, and all revealers.
    void Dispose() override;

    /// Nothing while a revealer of that id lives.
    void AddCharactor(GameObject* obj, std::uint64_t charaID, float radius);
    /// It goes with the next update.
    void RemoveRevealer(std::uint64_t charaID);
    /// Nothing for a time of 0 or less.
    void AddTempRevealer(const Vector3& position, float radius, int leftMS);

    /// A copy of the fog's template below `parent`. Null without either.
    FOWRender* CreateRender(Transform* parent);
    void ActivateRender(FOWRender& render, bool active) { render.Activate(active); }

    void Update(int deltaMS);
    void UpdateRenders();
    void UpdateRevealers(int deltaMS);

private:
    void Add(IFOWRevealer& revealer);

    std::optional<MapFOWRender> m_mapFOWRender;
    std::vector<IFOWRevealer*> m_revealers;   // taken from their pools
    std::vector<Handle<FOWRender>> m_renders;
    Handle<GameObject> render_Obj;   // the last one made
    Handle<GameObject> fowRoot;
};

/// The scripts' way to the fog of war. Starts FOWLogic and updates it in every frame.
class FOWInit final : public Component
{
public:
    static void Describe(ClassRecord<FOWInit>& c);

    /// Ends FOWLogic; the next AddCharactor starts a new one.
    void Release();

    // The start step resets these to their defaults, and copies them to FOWSystem.
    float characterRadius = 35;
    int blurIterations = 2;
    int blurPixel = 1;   // at most 2
    float fog_speed = 1;

private:
    void Start() override;
    void Update(float dt) override;
};

void DescribeFogOfWar(script::ScriptRegistry& r);

}   // namespace world
