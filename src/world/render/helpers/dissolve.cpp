#include "world/render/helpers/dissolve.h"

#include "effects/image/blur/captures.h"
#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/shaders/surface_mode.h"

namespace world {

namespace {

constexpr float LowestFactor = 0.2f;
constexpr float FactorPerFrame = 0.036f;
constexpr float SecondsToRestore = 1.5f;
constexpr float FadePerStep = 0.084f;

ShaderName DissolveFactor()
{
    static const ShaderName name("_DissolveFactor");
    return name;
}

/// The own material of the collider's renderer; null when that can't dissolve.
Material* DissolvingMaterial(const Collider& collider)
{
    auto* renderer = collider.Object().Get<Renderer>();
    const Material* shared = renderer ? renderer->SharedMaterial() : nullptr;
    return shared && shared->HasProperty(DissolveFactor()) ? renderer->OwnMaterial() : nullptr;
}

void SwitchDissolve(Material& material, bool on, int queue)
{
    material.SetKeyword("ENABLE_TRANSDISSOLVE", on);
    material.SetFloat("_trans_dissolve", on ? 1 : 0);
    material.SetRenderQueue(queue);
    if (!on) {
        using enum SurfaceMode;
        SetBlending(material, queue == TransparentQueue ? Transparent : queue == CutoutQueue ? Cutout : Opaque);
    }
    if (on || queue == TransparentQueue) {
        material.SetFloat("_SrcBlend", float(BlendFactor::SourceAlpha));
        material.SetFloat("_DstBlend", float(BlendFactor::OneMinusSourceAlpha));
    }
}

const char* FadeShaderName(BuildingFadeInOut::FadeType type)
{
    switch (type) {
    case BuildingFadeInOut::FadeType::cutoff:
        return "Lumen Crest/BuildingFadeInOutCutOff";
    case BuildingFadeInOut::FadeType::treeleaf:
        return "Lumen Crest/BuildingFadeInOutTree_Leaf";
    case BuildingFadeInOut::FadeType::transparentcutoff:
        return "Lumen Crest/BuildingFadeInOutTransparentCutoff2";
    default:
        return "Lumen Crest/BuildingFadeInOut";
    }
}

}   // namespace

void PhyColliderTriger::Describe(ClassRecord<PhyColliderTriger>& c)
{
    c.Method("ClearData", &PhyColliderTriger::ClearData);
    c.Static("DelayToInvokeDo", [](std::function<void()> action, float delaySeconds) {
        Job job = effects::ImageEffectUIBlur::DelayToInvokeDo(std::move(action), delaySeconds);
        return std::make_shared<effects::UnstartedJob>(effects::UnstartedJob{std::move(job)});
    });
}

void PhyColliderTriger::Update(float)
{
    for (std::size_t i = m_shaderlib.size(); i-- > 0;) {
        if (!Advance(m_shaderlib[i]))
            m_shaderlib.erase(m_shaderlib.begin() + i);
    }
}

bool PhyColliderTriger::Advance(_ColloderDate& entry)
{
    Material* material = entry.collider ? DissolvingMaterial(*entry.collider) : nullptr;
    if (!material)
        return false;
    const bool isInside = entry._state == _Colloderstate::colloderin;
    entry._time = std::clamp(entry._time + (isInside ? FactorPerFrame : -FactorPerFrame), LowestFactor, 1.0f);
    material->SetFloat(DissolveFactor(), entry._time);
    if (isInside || entry._time > LowestFactor || Time::Now() - entry.leftAt < SecondsToRestore)
        return true;
    SwitchDissolve(*material, false, entry.renderqune);
    return false;
}

PhyColliderTriger::_ColloderDate* PhyColliderTriger::Find(Collider& collider)
{
    const auto entry = std::ranges::find(m_shaderlib, Handle<Collider>(&collider), &_ColloderDate::collider);
    return entry != m_shaderlib.end() ? &*entry : nullptr;
}

void PhyColliderTriger::TriggerEntered(Collider& other)
{
    Material* material = DissolvingMaterial(other);
    if (!material)
        return;
    if (_ColloderDate* entry = Find(other))
        *entry = {.collider = &other, .renderqune = material->GetShader()->Source().renderQueue};
    else
        m_shaderlib.push_back({.collider = &other, .renderqune = material->RenderQueue()});
    SwitchDissolve(*material, true, TransparentQueue);
}

void PhyColliderTriger::TriggerLeft(Collider& other)
{
    _ColloderDate* entry = Find(other);
    Material* material = entry ? DissolvingMaterial(other) : nullptr;
    if (!material)
        return;
    entry->_state = _Colloderstate::colloderout;
    entry->leftAt = Time::Now();
    SwitchDissolve(*material, true, OpaqueQueue);
}

void BuildingFadeInOut::Describe(ClassRecord<BuildingFadeInOut>& c)
{
    c.Field("_fadeinout", &BuildingFadeInOut::_fadeinout);
    c.Field("_meshshader", &BuildingFadeInOut::_meshshader);
    c.Field("_fadetype", &BuildingFadeInOut::_fadetype);
}

void BuildingFadeInOut::Start()
{
    if (_fadeinoutshader)   // seen already
        return;
    _mrtarget = Object().Get<MeshRenderer>();
    if (!_meshshader && _mrtarget && _mrtarget->SharedMaterial())
        _targetmats = _mrtarget->SharedMaterials();
}

void BuildingFadeInOut::Fixed(float)
{
    if (!fade || !_mrtarget)
        return;
    _time += FadePerStep;
    if (_time >= 1)
        return EndFade();
    for (const AssetRef<Material>& material : _mrtarget->OwnMaterials()) {
        if (material)
            material->SetFloat(DissolveFactor(), std::max(_time, LowestFactor));
    }
}

void BuildingFadeInOut::BecameVisible()
{
    _mrtarget = Object().Get<MeshRenderer>();
    if (!_mrtarget || _mrtarget->SharedMaterials().empty())
        return;
    if (_targetmats.empty())
        _targetmats = _mrtarget->SharedMaterials();
    if (!_fadeinoutshader)
        MakeFadeMaterials();
    _time = 0;
    fade = true;
    _mrtarget->SetSharedMaterials(_fademats);
}

void BuildingFadeInOut::MakeFadeMaterials()
{
    _fadeinoutshader = Shader::Find(FadeShaderName(_fadetype));
    for (const AssetRef<Material>& own : _mrtarget->SharedMaterials()) {
        AssetRef<Material>& fading = _fademats.emplace_back();
        if (!own)
            continue;
        fading = Make<Material>(_fadeinoutshader);
        fading->CopyValues(*own);
        fading->SetFloat(DissolveFactor(), 0);   // stays so: a fade changes the renderer's own copies
    }
}

void BuildingFadeInOut::EndFade()
{
    if (_mrtarget && !_targetmats.empty())
        _mrtarget->SetSharedMaterials(_targetmats);
    fade = false;
}

}   // namespace world
