#pragma once

#include "engine/core/scene/game_object.h"
#include "engine/render/cameras/draw_events.h"
#include "engine/render/renderer.h"

namespace effects {

using namespace engine;

/// Beside a shadow camera: while that draws, its casters wear the silhouette material, the only one that it shows. Their
/// own materials are neither copied nor changed by that.
class SilhouetteSwap : public Component, public DrawEvents
{
public:
    static void Describe(ClassRecord<SilhouetteSwap>& c);

    /// After the camera's next drawing, the casters' materials of that name get these values, as far as they have them.
    /// A second request for a name before that throws.
    void ResetPlayerMaterial(const std::string& materialName, float hit, float freshnelPower, const Color& mainColor,
                             const Color& fresnelColor);
    void ClearResetStatus() { mResetMatInfoList.clear(); }

protected:
    /// Before each drawing. Unless `needsAll`, those may be left out that the camera can't show.
    virtual void UpdateCasters(const Camera&, bool /*needsAll*/) {}

    std::vector<Handle<Renderer>> m_casters;

private:
    struct Resetmaterail
    {
        float hit = 0;
        float freshnelPower = 0;
        Color mainColor;
        Color freshnelColor;
    };

    void BeforeDrawing(Camera&) override;
    void AfterDrawing(Camera&) override;
    void Disabled() override { Dress(nullptr); }

    void Dress(Material* material) const;
    void ApplyReset(Material& material) const;

    AssetRef<Material> matCreateShadow;
    std::map<std::string, Resetmaterail> mResetMatInfoList;
};

/// Casts the renderers that are below the object "HostPlayer" at its start: of those whose materials have one name, only
/// the first.
class CreateHostPlayerVertsShadow final : public SilhouetteSwap
{
public:
    static void Describe(ClassRecord<CreateHostPlayerVertsShadow>& c) { c.Parent<SilhouetteSwap>(); }

private:
    void Start() override;
};

/// Casts all renderers that are below the object "Players" when the camera draws. That object must be there at its start.
class CreateElsePlayerVertsShadow final : public SilhouetteSwap
{
public:
    static void Describe(ClassRecord<CreateElsePlayerVertsShadow>& c) { c.Parent<SilhouetteSwap>(); }

private:
    void Start() override;
    void UpdateCasters(const Camera& camera, bool needsAll) override;

    Handle<GameObject> elsePlayer;
};

}   // namespace effects
