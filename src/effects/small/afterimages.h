#pragma once

#include "engine/render/skinning/skinned_mesh_renderer.h"

namespace effects {

using namespace engine;

/// Leaves fading copies of a character's pose behind: of the active skinned renderers that are below it at that moment.
/// Enabling starts a trail; disabling destroys all its afterimages at once. At its start it switches itself off, also when
/// it was just switched on: add it a frame ahead.
class CanYing final : public Component
{
public:
    static void Describe(ClassRecord<CanYing>& c);

    float interval = 0.1f;    // seconds between two afterimages
    float lifeCycle = 2;      // seconds after enabling in which they are made
    float fadeSpeed = 10;     // seconds that each takes to fade
    AssetRef<Material> mat;   // none: the source's

private:
    void Start() override;
    void Enabled() override;
    void Disabled() override;
    void Update(float dt) override;

    GameObject& MakeAfterimage(const SkinnedMeshRenderer& source) const;

    float lastCombinedTime = 0;   // game time
    float _timeStartup = 0;
    std::vector<Handle<GameObject>> objs;
};

/// Fades the alpha of "_MainColor" of the mesh renderer beside it from 1 to 0, then destroys its object.
class FadeInOut final : public Component
{
public:
    static void Describe(ClassRecord<FadeInOut>& c);

    void ReplaceSharder() {}

    float lifeCycle = 2;    // only stored
    float fadeSpeed = 10;   // seconds; 0 or less: it ends in its first step

private:
    void Start() override;
    void Update(float dt) override;

    float startTime = 0;   // game time
    Handle<MeshRenderer> m_renderer;
};

}   // namespace effects
