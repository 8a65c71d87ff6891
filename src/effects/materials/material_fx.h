#pragma once

#include "engine/animation/animation.h"
#include "engine/render/material_loan.h"

namespace effects {

using namespace engine;

/// What the clips of material effects animate. Each field is named as the shader's value that it feeds, and begins as the
/// character shader's default.
class MaterialParameters final : public Component
{
public:
    static void Describe(ClassRecord<MaterialParameters>& c);

    /// Magenta for a name that is no colour field.
    Color GetColor(std::string_view properity) const;
    /// 0 for a name that is no number field.
    float GetValue(std::string_view properity) const;
    static bool IsColorProperity(std::string_view properity);

    Color _colDiffuse = Color::White();    // multiplies the light
    Color _colAmbient2 = Color::Black();   // added to the light
    float _fDiffusePower = 1;              // multiplies the light
    float _SpecularMultiple = 0;           // the highlight's strength
    Color _colMtlSpecular = Color::White();
    Color _RimColor = Color::Black();
    float _RimSpecular = 0;    // the rim's strength towards the light
    float _RimDiffuse = 1;     // and all around
    float _Roughness = 0.5f;   // 0 to 1: widens both highlights
    Color _colAniso = Color::White();
    float _AnisoMultiple = 0;                      // the stretched highlight's strength
    Color _SelfIlluminateColor = Color::Black();   // added to the surface
    float _SelfIlluminated = 0;                    // the share of its own colour that shows without light
    Color _colDiffuseFactor = Color::White();      // multiplies the surface
};

/// One effect for a MaterialFxPlayer.
class MaterialFxV2 final : public Component
{
public:
    enum class Mode
    {
        Normal = 0,   // lies over those that run
        StopOther = 1
    };

    static void Describe(ClassRecord<MaterialFxV2>& c);

    Mode mode = Mode::Normal;
    AssetRef<AnimationClip> clip;             // animates fields of MaterialParameters
    std::vector<std::string> propertyNames;   // of those fields
    std::vector<bool> isColor;                // for each name; where it is shorter, the field's kind decides
};

/// The older description of an effect. Only stored.
class MaterialFx final : public Component
{
public:
    static void Describe(ClassRecord<MaterialFx>& c);

    AssetRef<AnimationClip> clip;
    std::vector<std::string> propertyNames;
};

/// Plays effects on the model that is its object's parent: their clips animate the MaterialParameters beside it, and it
/// lends the values that they list to the model's materials.
class MaterialFxPlayer final : public Component
{
public:
    static void Describe(ClassRecord<MaterialFxPlayer>& c);

    /// One that plays already starts again. Nothing happens without an effect or its clip.
    void Play(MaterialFxV2* matFx);
    /// Null stops all.
    void Stop(MaterialFxV2* fx);
    /// Gives the materials all the values that they had when they were gathered. `bRelease` also forgets them, and
    /// disables the player.
    void SetMaterialToOris(bool bRelease);
    /// Takes the effects off, and gathers the materials of the new model.
    void OnModelChanged();

    bool IsPlaying = false;

private:
    struct Target
    {
        Handle<Renderer> renderer;
        std::size_t slot;
        AssetRef<Material> material;
        AssetRef<Material> original;   // a copy
    };
    struct Property
    {
        ShaderName name;
        bool isColor = false;
        friend bool operator==(const Property&, const Property&) = default;
    };
    /// Keeps what it needs of the effect, which may be destroyed while it plays.
    struct Running
    {
        Handle<MaterialFxV2> fx;
        std::string state;
        std::vector<Property> properties;
    };

    void Created() override;
    void Late(float dt) override;

    static Running Prepare(MaterialFxV2& fx);
    void Gather();
    void CopyParameters();
    /// Takes it out of `currentFxs`, and ends the values that only it has listed.
    void End(std::size_t index);
    void CleanUp();

    std::optional<std::vector<Target>> mats;   // none until they are gathered
    MaterialLoan m_loan;
    Handle<Animation> ani;
    Handle<MaterialParameters> materialParameters;
    std::vector<Running> currentFxs;
    std::vector<Property> m_properties;   // copied in each frame
    int currentLayer = 0;
};

}   // namespace effects
