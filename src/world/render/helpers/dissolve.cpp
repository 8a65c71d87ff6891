/*
 * Drives "_DissolveFactor" on materials in two ways. The trigger component keeps an entry for a
 * collider from its entering on: TriggerEntered makes the material transparent, Update moves the
 * factor each frame, and after TriggerLeft the entry lives on until Advance has restored keyword,
 * blending and queue. The building component instead lends its renderer fading materials when it
 * comes into view, raises their factor by physics steps and ends the loan. Both can meet on one
 * renderer, which is why the material is looked up anew each time and not stored.
 */
#include "world/render/helpers/dissolve.h"

#include "engine/core/frame.h"
#include "engine/core/scene/game_object.h"
#include "engine/render/shaders/surface_mode.h"
#include "script/unstarted_job.h"

namespace world {

namespace {

constexpr std::string_view DissolveKeyword = "ENABLE_TRANSDISSOLVE";
constexpr float LowestFactor = 0.2f;
constexpr float FactorPerFrame = 0.036f;
constexpr float SecondsToRestore = 1.5f;
// Eleven steps reach 0.924 and the twelfth 1.008, which ends the fade.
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
    if (!shared || !shared->GetShader())
        return nullptr;
    // One that began while BuildingFadeInOut showed it may have a shader that can't: it must end all the same.
    const bool isMeant = shared->HasProperty(DissolveFactor()) || shared->IsKeywordEnabled(DissolveKeyword);
    // The own material is asked for only after the shared one has passed the test.
    return isMeant ? renderer->OwnMaterial() : nullptr;
}

// `queue` is where the material goes, and when switching off it also selects the surface mode: a
// queue other than the transparent and cutout constants counts as opaque.
void SwitchDissolve(Material& material, bool on, int queue)
{
    material.SetKeyword(DissolveKeyword, on);
    material.SetFloat("_trans_dissolve", on ? 1 : 0);
    material.SetRenderQueue(queue);
    if (!on) {
        using enum SurfaceMode;
        SetBlending(material, queue == TransparentQueue ? Transparent : queue == CutoutQueue ? Cutout : Opaque);
    }
    // Comes after SetBlending, so that a material returning to the transparent queue ends with
    // these two factors, whatever that call has set.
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
    c.Static("DelayToInvokeDo", &script::DelayToInvokeDo);
}

void PhyColliderTriger::Update(float)
{
    // Runs backwards, so erasing an entry moves only those that have already been advanced.
    for (std::size_t i = m_shaderlib.size(); i-- > 0;) {
        if (!Advance(m_shaderlib[i]))
            m_shaderlib.erase(m_shaderlib.begin() + i);
    }
}

bool PhyColliderTriger::Advance(_ColloderDate& entry)
{
    // A destroyed collider, or a material that can no longer dissolve, ends the entry without any
    // restoring.
    Material* material = entry.collider ? DissolvingMaterial(*entry.collider) : nullptr;
    if (!material)
        return false;
    const bool isInside = entry._state == _Colloderstate::colloderin;
    // A new entry starts at 0, so its first frame is lifted to 0.2; 23 more frames of 0.036 bring
    // it to 1. After leaving, the way down from 1 also takes 23 frames.
    entry._time = std::clamp(entry._time + (isInside ? FactorPerFrame : -FactorPerFrame), LowestFactor, 1.0f);
    material->SetFloat(DissolveFactor(), entry._time);
    // After leaving, both must hold before the end: the factor is down at its lowest and 1.5 s
    // have passed. At a high frame rate the time decides, at a low one the factor.
    if (isInside || entry._time > LowestFactor || Time::Now() - entry.leftAt < SecondsToRestore)
        return true;
    SwitchDissolve(*material, false, entry.renderqune);
    return false;
}

PhyColliderTriger::_ColloderDate* PhyColliderTriger::Find(Collider& collider)
{
    // The result points into the vector, so it holds only until an entry is added or erased.
    const auto entry = std::ranges::find(m_shaderlib, Handle<Collider>(&collider), &_ColloderDate::collider);
    return entry != m_shaderlib.end() ? &*entry : nullptr;
}

void PhyColliderTriger::TriggerEntered(Collider& other)
{
    Material* material = DissolvingMaterial(other);
    if (!material)
        return;
    // While it dissolves, by whichever collider and trigger, the material's own queue isn't known. While it is transparent
    // because it hides the host, its copy has that queue.
    const bool isDissolving = material->IsKeywordEnabled(DissolveKeyword);
    const int queue =
        isDissolving ? material->GetShader()->Source().renderQueue : Make<Material>(*material)->RenderQueue();
    // A collider that comes back before its entry is done reuses it, and its factor starts again
    // from 0.
    _ColloderDate* entry = Find(other);
    if (!entry)
        entry = &m_shaderlib.emplace_back();
    *entry = {.collider = &other, .renderqune = queue};
    SwitchDissolve(*material, true, TransparentQueue);
}

void PhyColliderTriger::TriggerLeft(Collider& other)
{
    _ColloderDate* entry = Find(other);
    Material* material = entry ? DissolvingMaterial(other) : nullptr;
    // An entry whose material no longer qualifies is left alone here; Advance drops it in the next
    // frame by the same test.
    if (!material)
        return;
    // An object with several colliders has an entry for each, all working on one material. While
    // another of them is still inside, this one's leaving must not start the restoring.
    const auto isOnSameObject = [&](const _ColloderDate& one) {
        return &one != entry && one._state == _Colloderstate::colloderin && one.collider &&
               &one.collider->Object() == &other.Object();
    };
    if (const auto inside = std::ranges::find_if(m_shaderlib, isOnSameObject); inside != m_shaderlib.end()) {
        // The remaining entry takes the higher factor, so the look doesn't jump: with 0.4 there
        // and 0.9 here it goes on from 0.9. This must precede the erasing, which invalidates both
        // positions.
        inside->_time = std::max(inside->_time, entry->_time);
        m_shaderlib.erase(m_shaderlib.begin() + (entry - m_shaderlib.data()));
        return;
    }
    entry->_state = _Colloderstate::colloderout;
    entry->leftAt = Time::Now();
    // Dissolving stays on, now in the opaque queue, until Advance puts the remembered queue back.
    SwitchDissolve(*material, true, OpaqueQueue);
}

void BuildingFadeInOut::Describe(ClassRecord<BuildingFadeInOut>& c)
{
    c.Field("_fadeinout", &BuildingFadeInOut::_fadeinout);
    c.Field("_meshshader", &BuildingFadeInOut::_meshshader);
    c.Field("_fadetype", &BuildingFadeInOut::_fadetype);
}

void BuildingFadeInOut::Fixed(float)
{
    auto* renderer = m_loan.IsOn() ? Object().Get<MeshRenderer>() : nullptr;
    if (!renderer)
        return;
    _time += FadePerStep;
    if (_time >= 1)
        return m_loan.End();
    // The first two steps, 0.084 and 0.168, are shown as 0.2; from the third, 0.252, the factor
    // follows `_time`.
    for (std::size_t slot = 0; slot < renderer->SharedMaterials().size(); ++slot)
        m_loan.On(*renderer, slot).SetFloat(DissolveFactor(), std::max(_time, LowestFactor));
}

void BuildingFadeInOut::BecameVisible()
{
    // Coming into view during a fade starts it over: the old loan ends before the slots are lent
    // again.
    m_loan.End();
    _time = 0;
    auto* renderer = Object().Get<MeshRenderer>();
    const AssetRef<Shader> shader = Shader::Find(FadeShaderName(_fadetype));
    for (std::size_t slot = 0; renderer && slot < renderer->SharedMaterials().size(); ++slot) {
        m_loan.Wear(*renderer, slot, shader);
        // Keeps the factor at 0 until the first physics step, whose value is at least 0.2.
        m_loan.On(*renderer, slot).SetFloat(DissolveFactor(), 0);
    }
}

}   // namespace world
