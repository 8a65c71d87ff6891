/*
 * Plays animation clips as material effects. `Play` starts a clip as a state of the Animation
 * beside the player; the clip moves fields of `MaterialParameters`, and `Late` lends the listed
 * fields to each gathered material slot in every frame. Once a state has stopped, `End` takes back
 * the values that no other listed effect uses. The materials are gathered at the first `Play` and
 * kept until they are released or the model changes.
 */
#include "effects/materials/material_fx.h"

#include "engine/core/scene/game_object.h"
#include "engine/particles/particle_renderer.h"

namespace effects {

namespace {

template <class T>
struct Parameter
{
    std::string_view name;
    T MaterialParameters::*field;
};

// This table and the next serve both the description and the lookup by name. A field that is in
// neither is not described, and counts as unknown in `GetColor` and `GetValue`.
constexpr Parameter<Color> colorProperities[] = {
    {"_colDiffuse", &MaterialParameters::_colDiffuse},
    {"_colAmbient2", &MaterialParameters::_colAmbient2},
    {"_colMtlSpecular", &MaterialParameters::_colMtlSpecular},
    {"_RimColor", &MaterialParameters::_RimColor},
    {"_colAniso", &MaterialParameters::_colAniso},
    {"_SelfIlluminateColor", &MaterialParameters::_SelfIlluminateColor},
    {"_colDiffuseFactor", &MaterialParameters::_colDiffuseFactor},
};
constexpr Parameter<float> floatProperities[] = {
    {"_fDiffusePower", &MaterialParameters::_fDiffusePower},
    {"_SpecularMultiple", &MaterialParameters::_SpecularMultiple},
    {"_RimSpecular", &MaterialParameters::_RimSpecular},
    {"_RimDiffuse", &MaterialParameters::_RimDiffuse},
    {"_Roughness", &MaterialParameters::_Roughness},
    {"_AnisoMultiple", &MaterialParameters::_AnisoMultiple},
    {"_SelfIlluminated", &MaterialParameters::_SelfIlluminated},
};

/// Null for an unknown name.
template <class T, std::size_t N>
T MaterialParameters::*FieldNamed(const Parameter<T> (&table)[N], std::string_view name)
{
    const auto found = std::ranges::find(table, name, &Parameter<T>::name);
    return found == std::end(table) ? nullptr : found->field;
}

// One of the four properties is enough. A material with none of them is not gathered, so effects
// pass it by.
bool SupportsEffects(const Material& material)
{
    const auto marks = {"_SelfIlluminateColor", "_colDiffuse", "_RimColor", "_colDiffuseFactor"};
    return std::ranges::any_of(marks, [&](const char* name) { return material.HasProperty(name); });
}

}   // namespace

void MaterialParameters::Describe(ClassRecord<MaterialParameters>& c)
{
    for (const auto& [name, field] : colorProperities)
        c.Field(std::string(name), field);
    for (const auto& [name, field] : floatProperities)
        c.Field(std::string(name), field);
    c.Method("GetColor", &MaterialParameters::GetColor);
    c.Method("GetValue", &MaterialParameters::GetValue);
    c.Method("IsColorProperity", [](MaterialParameters&, std::string_view name) { return IsColorProperity(name); });
}

Color MaterialParameters::GetColor(std::string_view properity) const
{
    const auto field = FieldNamed(colorProperities, properity);
    return field ? this->*field : Color(1, 0, 1);
}

float MaterialParameters::GetValue(std::string_view properity) const
{
    const auto field = FieldNamed(floatProperities, properity);
    return field ? this->*field : 0;
}

bool MaterialParameters::IsColorProperity(std::string_view properity)
{
    return FieldNamed(colorProperities, properity) != nullptr;
}

void MaterialFxV2::Describe(ClassRecord<MaterialFxV2>& c)
{
    c.Field("mode", &MaterialFxV2::mode);
    c.Field("clip", &MaterialFxV2::clip);
    c.Field("propertyNames", &MaterialFxV2::propertyNames);
    c.Field("isColor", &MaterialFxV2::isColor);
}

void MaterialFx::Describe(ClassRecord<MaterialFx>& c)
{
    c.Field("clip", &MaterialFx::clip);
    c.Field("propertyNames", &MaterialFx::propertyNames);
}

void MaterialFxPlayer::Describe(ClassRecord<MaterialFxPlayer>& c)
{
    c.Property("IsPlaying", &MaterialFxPlayer::IsPlaying);
    c.Method("SetMaterialToOris", &MaterialFxPlayer::SetMaterialToOris);
    c.Method("Play", &MaterialFxPlayer::Play);
    c.Method("Stop", &MaterialFxPlayer::Stop);
    c.Method("OnModelChanged", &MaterialFxPlayer::OnModelChanged);
}

void MaterialFxPlayer::Created()
{
    materialParameters = &Object().GetOrAdd<MaterialParameters>();
    ani = &Object().GetOrAdd<Animation>();
    // Clips run only when `Play` starts them.
    ani->playAutomatically = false;
}

void MaterialFxPlayer::Late(float)
{
    if (!IsPlaying)
        return;
    // Nothing plays any more, so everything is taken off at once and the player sleeps until the
    // next `Play` enables it.
    if (!ani || !ani->IsPlaying()) {
        CleanUp();
        IsPlaying = false;
        SetEnabled(false);
        return;
    }
    CopyParameters();
    // Counts down because `End` erases the entry: removing index 2 leaves 0 and 1 in place.
    // Testing before the decrement keeps the unsigned index from wrapping when the list is empty.
    for (std::size_t i = currentFxs.size(); i-- > 0;) {
        if (!ani->IsPlaying(currentFxs[i].state))
            End(i);
    }
}

MaterialFxPlayer::Running MaterialFxPlayer::Prepare(MaterialFxV2& fx)
{
    // A clip that was made in code may have no name, and a state needs one.
    const std::string& name = fx.clip->Name();
    Running running{&fx, name.empty() ? std::to_string(fx.clip->InstanceId()) : name, {}};
    for (std::size_t i = 0; i < fx.propertyNames.size(); ++i) {
        const std::string& property = fx.propertyNames[i];
        // With the names "_RimColor" and "_Roughness" and `isColor` holding just one true, the
        // first is a colour by that entry, and the second a number by its field.
        const bool isColor = i < fx.isColor.size() ? fx.isColor[i] : MaterialParameters::IsColorProperity(property);
        running.properties.push_back({property, isColor});
    }
    return running;
}

void MaterialFxPlayer::Play(MaterialFxV2* matFx)
{
    if (!ani || !matFx || !matFx->clip)
        return;
    SetEnabled(true);
    // Without a parent object `mats` stays unset, and the next `Play` tries again.
    if (!mats)
        Gather();

    const Running running = Prepare(*matFx);
    if (!ani->State(running.state))
        ani->AddClip(matFx->clip, running.state);
    // The stopped effects lose their values here, but stay in `currentFxs` until `Late` finds that
    // their states no longer play. The layer stays as it is.
    if (matFx->mode == MaterialFxV2::Mode::StopOther) {
        m_properties.clear();
        ani->Stop();
        m_loan.End();
    } else {
        // The first normal effect gets layer 1, the next layer 2, so a later one lies over the
        // earlier ones. `CleanUp` starts again from 0.
        ++currentLayer;
    }
    AnimationState& state = *ani->State(running.state);
    // The state has to end by itself, since that is what `Late` waits for; a looping one would
    // keep its values lent until it is stopped.
    state.wrapMode = WrapMode::Once;
    state.blendMode = AnimationBlendMode::Blend;
    state.layer = currentLayer;

    // Effects may list the same property; it is entered once, so that it is copied once per frame.
    for (const Property& property : running.properties) {
        if (std::ranges::find(m_properties, property) == m_properties.end())
            m_properties.push_back(property);
    }
    // Each effect has at most one entry, so a repeated start rewinds its state instead of adding
    // another.
    if (std::ranges::find(currentFxs, running.fx, &Running::fx) != currentFxs.end())
        ani->Rewind(running.state);
    else
        currentFxs.push_back(running);
    ani->Play(running.state);
    IsPlaying = true;
}

void MaterialFxPlayer::Stop(MaterialFxV2* fx)
{
    if (!ani)
        return;
    if (!fx) {
        // `IsPlaying` stays set here; `Late` clears it when it finds nothing playing.
        ani->Stop();
        return CleanUp();
    }
    const auto running = std::ranges::find(currentFxs, Handle<MaterialFxV2>(fx), &Running::fx);
    if (running != currentFxs.end() && ani->IsPlaying(running->state)) {
        ani->Stop(running->state);
        End(static_cast<std::size_t>(running - currentFxs.begin()));
    }
}

void MaterialFxPlayer::SetMaterialToOris(bool bRelease)
{
    // Effects that run are not stopped: unless the player is released, the next `Late` lends their
    // values again.
    m_loan.End();
    if (mats) {
        for (const Target& target : *mats) {
            if (target.material)
                target.material->CopyValues(*target.original);
        }
    }
    if (bRelease) {
        mats.reset();
        SetEnabled(false);
    }
}

void MaterialFxPlayer::OnModelChanged()
{
    // Unlike `SetMaterialToOris`, this copies no values back into the old materials.
    m_loan.End();
    mats.reset();
    SetEnabled(false);
    Gather();
}

void MaterialFxPlayer::Gather()
{
    const GameObject* model = Object().Parent();
    if (!model)
        return;
    // Set before the search, so a model without suitable materials leaves an empty list, and
    // `Play` doesn't search again each time.
    mats.emplace();
    for (Renderer* renderer : model->GetAllInChildren<Renderer>()) {
        if (dynamic_cast<ParticleRenderer*>(renderer))
            continue;
        const std::vector<AssetRef<Material>>& materials = renderer->OwnMaterials();
        for (std::size_t slot = 0; slot < materials.size(); ++slot) {
            // The copy holds the values of this moment, and these are what `SetMaterialToOris`
            // brings back.
            if (const AssetRef<Material>& material = materials[slot]; material && SupportsEffects(*material))
                mats->push_back({renderer, slot, material, Make<Material>(*material)});
        }
    }
}

void MaterialFxPlayer::CopyParameters()
{
    if (!mats || !materialParameters)
        return;
    for (const auto& [name, isColor] : m_properties) {
        // Numbers and colours take the same path as vectors: a roughness of 0.5 becomes (0.5, 0,
        // 0, 0).
        const Vector4 value = isColor ? materialParameters->GetColor(name.Text()).ToVector()
                                      : Vector4{materialParameters->GetValue(name.Text()), 0, 0, 0};
        for (const Target& target : *mats) {
            // A renderer may have been destroyed since it was gathered.
            if (target.renderer)
                m_loan.On(*target.renderer, target.slot).SetVector(name, value);
        }
    }
}

void MaterialFxPlayer::End(std::size_t index)
{
    // Moved out first: its properties are still needed below, and the search must not find the
    // ended effect itself. If A lists "_RimColor" and "_Roughness" and B lists "_RimColor", ending
    // A takes back only "_Roughness".
    const Running ended = std::move(currentFxs[index]);
    currentFxs.erase(currentFxs.begin() + static_cast<std::ptrdiff_t>(index));
    for (const Property& property : ended.properties) {
        const auto listsIt = [&](const Running& other) {
            return std::ranges::count(other.properties, property.name, &Property::name) > 0;
        };
        if (std::ranges::any_of(currentFxs, listsIt))
            continue;
        std::erase(m_properties, property);
        m_loan.End(property.name);
    }
}

// Doesn't stop the animation, so both callers come here only once nothing plays. The gathered
// materials stay for the next `Play`.
void MaterialFxPlayer::CleanUp()
{
    m_properties.clear();
    currentFxs.clear();
    currentLayer = 0;
    m_loan.End();
}

}   // namespace effects
