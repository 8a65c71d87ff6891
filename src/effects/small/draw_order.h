#pragma once

#include "effects/image/blur/captures.h"
#include "engine/canvas/canvas.h"
#include "engine/particles/particle_system.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/lod_group.h"

// Components that say in which order, in which detail and with what their renderers are drawn.
namespace effects {

/// Beside a canvas: keeps the particles below it as far in front of or behind the canvas as they were, when the canvas's
/// sorting order changes.
class ParticleOrderLayerAuto final : public Component
{
public:
    static void Describe(ClassRecord<ParticleOrderLayerAuto>& c);

    /// Takes the canvas, and records all particle systems below it, active or not, against the canvas's order as that was
    /// last applied. Happens at its start.
    void ReGetCompenent();
    /// Records the system's order against the canvas's present one. Both ignore null.
    void AddComponent(ParticleSystem* system);
    void RemoveConponent(ParticleSystem* system);
    /// Applies the recorded offsets.
    void UpdateSortingOder();

private:
    void Created() override;
    void Start() override { ReGetCompenent(); }
    void Update(float) override { Check(); }
    void Check();
    int PresentOrder() const;
    void Record(ParticleSystem* system, int canvasOrder);

    int m_canvasOrder = 0;   // as last applied
    Handle<Canvas> m_canvas;
    std::unordered_map<Handle<Renderer>, int> m_particleDeltaDic;
};

/// Sets the sorting order of the particle renderers that were below it when it was created, active or not.
class ParticleLayerControl final : public Component
{
public:
    static void Describe(ClassRecord<ParticleLayerControl>& c);

    void SetOrderInLayer(int ordreInLayer);

private:
    void Created() override;

    std::vector<Handle<Renderer>> particleRenderers;
};

/// The same for mesh renderers.
class MeshRenderLayerControl final : public Component
{
public:
    static void Describe(ClassRecord<MeshRenderLayerControl>& c);

    void SetOrderInLayer(int ordreInLayer);

private:
    void Created() override;

    std::vector<Handle<Renderer>> meshRenderers;
};

/// Forces the LodGroup beside it to a level, from its start on.
class LodGroupCmp final : public Component
{
public:
    static void Describe(ClassRecord<LodGroupCmp>& c);

    void SetLodIndex(int idx);

    int index = 0;   // as LodGroup::ForceLevel takes it

private:
    void Start() override;

    Handle<LodGroup> lod;
};

/// On an effect that shows the grabbed screen: while a camera sees its object, it asks the ImageGrab of the object "Model
/// Outline Camera" for a picture.
class EffectGrabHelper final : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<EffectGrabHelper>&) {}

private:
    void Created() override;
    void Disabled() override { Request(false); }
    void AboutToBeDrawn(Camera&) override { Request(true); }
    void Request(bool isWanted);

    Handle<ImageGrab> camobj;
};

}   // namespace effects
