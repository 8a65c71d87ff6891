/*
 * Keeps a list of timed requests and tweens skinned materials toward the targets of one of them,
 * m_currentId. Begin builds a request and hands it to Play, which stores it and reads the start
 * values; Update then drops what has ended, interpolates, and holds. When the current request is
 * gone, MoveOn picks a successor or stops the component. Values are written through m_loan, and
 * ending a loan gives a property back to its material.
 */
#include "effects/materials/tween_shader_effect.h"

#include "engine/core/frame.h"
#include "engine/render/skinning/skinned_mesh_renderer.h"

namespace effects {

namespace {

void SetFlash(TweenShaderEffect::MaterialData& data, float hit, const Color& mainColor, float fresnelPower,
              const Color& fresnelColor)
{
    // Leaves `_Alphabias` unset, so a flash doesn't touch the value that a fade of another id may
    // drive.
    data.SetValue("_Hit", hit);
    data.SetValue("_FresnelPower", fresnelPower);
    data.SetColor("_MainColor", mainColor);
    data.SetColor("_FresnelColor", fresnelColor);
}

}   // namespace

void TweenShaderEffect::Describe(ClassRecord<TweenShaderEffect>& c)
{
    c.Static("Stop", Overload<GameObject*, int>(&TweenShaderEffect::Stop));
    c.Static("Begin", Overload<GameObject*, int, float, float, float, const Color&, float, const Color&>(&Begin));
    c.Static("Begin_2", Overload<GameObject*, int, float, float, float>(&Begin));
    c.Static("ChangeColorData", &ChangeColorData);
}

void TweenShaderEffect::Created()
{
    for (SkinnedMeshRenderer* renderer : Object().GetAllInChildren<SkinnedMeshRenderer>(true))
        renderer->OwnMaterial();
}

void TweenShaderEffect::Disabled()
{
    Stop();
}

void TweenShaderEffect::Update(float)
{
    const float now = Time::Now();
    // Comes before the lookup: erasing moves the elements, and a current request that has ended
    // must be missing for MoveOn to take over.
    Remove([&](const MaterialData& data) { return data.LifeTime <= now; });
    const MaterialData* data = m_currentId ? Find(*m_currentId) : nullptr;
    if (!data)
        return MoveOn();
    if (m_isHolding)
        return;
    if (now >= data->Duration)
        return Reach(*data);

    // A start of 10 and a `Duration` of 12 give 0.25 at 10.5. A request of zero length has already
    // gone to Reach, so it doesn't divide by 0 here.
    const float factor = (now - data->StartTime) / (data->Duration - data->StartTime);
    for (const Target& target : m_targets) {
        Values values = data->targets;
        for (std::size_t slot = 0; slot < SlotCount; ++slot) {
            if (values[slot] && target.start[slot])
                values[slot] = Lerp(*target.start[slot], *values[slot], factor);
        }
        Write(target, values);
    }
}

const ShaderName& TweenShaderEffect::NameOf(std::size_t slot)
{
    // The order must be that of Slot, as the slot is the index.
    static const ShaderName names[SlotCount] = {"_Hit", "_FresnelPower", "_Alphabias", "_MainColor", "_FresnelColor"};
    return names[slot];
}

std::size_t TweenShaderEffect::SlotOf(ShaderName property)
{
    for (std::size_t slot = 0; slot < SlotCount; ++slot) {
        if (NameOf(slot) == property)
            return slot;
    }
    throw std::invalid_argument("TweenShaderEffect doesn't drive " + property.Text());
}

TweenShaderEffect::MaterialData TweenShaderEffect::NewRequest(int id, float duration, float lifeTime)
{
    const float now = Time::Now();
    // Turns lengths into moments: at 10, a duration of 2 and a life of 3 give a start of 10,
    // targets reached at 12 and an end at 15.
    return {id, now, now + duration, now + duration + lifeTime, {}};
}

TweenShaderEffect* TweenShaderEffect::Begin(GameObject* go, int id, float duration, float lifeTime, float hit,
                                            const Color& mainColor, float fresnelPower, const Color& fresnelColor)
{
    if (!go)
        return nullptr;
    MaterialData data = NewRequest(id, duration, lifeTime);
    SetFlash(data, hit, mainColor, fresnelPower, fresnelColor);
    auto& effect = go->GetOrAdd<TweenShaderEffect>();
    effect.Play(data);
    return &effect;
}

TweenShaderEffect* TweenShaderEffect::Begin(GameObject* go, int id, float duration, float lifeTime, float alpha)
{
    if (!go)
        return nullptr;
    MaterialData data = NewRequest(id, duration, lifeTime);
    data.SetValue("_Alphabias", alpha);
    auto& effect = go->GetOrAdd<TweenShaderEffect>();
    effect.Play(data);
    return &effect;
}

void TweenShaderEffect::ChangeColorData(GameObject* go, int id, float hit, const Color& mainColor, float fresnelPower,
                                        const Color& fresnelColor)
{
    auto* effect = go ? go->Get<TweenShaderEffect>() : nullptr;
    MaterialData* data = effect ? effect->Find(id) : nullptr;
    if (!data)
        return;
    SetFlash(*data, hit, mainColor, fresnelPower, fresnelColor);
    // Play reads new start values from the materials. A request that isn't current just keeps its
    // new targets until MoveOn picks it.
    if (effect->m_currentId == id)
        effect->Play(*data);
}

void TweenShaderEffect::Stop(GameObject* go, int id)
{
    auto* effect = go ? go->Get<TweenShaderEffect>() : nullptr;
    if (!effect || !effect->IsEnabled())
        return;
    // Removed first, or MoveOn could choose the same request again.
    effect->Remove([&](const MaterialData& data) { return data.Id == id; });
    if (effect->m_currentId == id)
        effect->MoveOn();
}

void TweenShaderEffect::Stop()
{
    m_loan.End();
    m_materialDatas.clear();
    m_currentId.reset();
    SetEnabled(false);
}

void TweenShaderEffect::Play(const MaterialData& data)
{
    SetEnabled(true);
    // `data` may be an element of this list, when MoveOn or ChangeColorData calls. Its id is then
    // found, so nothing is appended and the reference stays valid.
    if (MaterialData* stored = Find(data.Id))
        *stored = data;
    else
        m_materialDatas.push_back(data);
    m_currentId = data.Id;
    m_targets.clear();
    for (SkinnedMeshRenderer* renderer : Object().GetAllInChildren<SkinnedMeshRenderer>(true)) {
        Target& target = m_targets.emplace_back(renderer);
        const Material* material = renderer->SharedMaterial();
        for (std::size_t slot = 0; material && slot < SlotCount; ++slot) {
            // An absent property leaves its start empty, and Update and Write skip that slot.
            if (material->HasProperty(NameOf(slot)))
                target.start[slot] = material->GetVector(NameOf(slot));
        }
    }
    m_isHolding = false;
    // True for a duration of 0, and for an older request that MoveOn brings back after its tween
    // time has passed.
    if (data.Duration <= Time::Now())
        Reach(data);
}

TweenShaderEffect::MaterialData* TweenShaderEffect::Find(int id)
{
    const auto found = std::ranges::find(m_materialDatas, id, &MaterialData::Id);
    return found == m_materialDatas.end() ? nullptr : &*found;
}

void TweenShaderEffect::Reach(const MaterialData& data)
{
    m_isHolding = true;
    for (const Target& target : m_targets)
        Write(target, data.targets);
}

void TweenShaderEffect::Remove(const std::function<bool(const MaterialData&)>& isMeant)
{
    if (std::erase_if(m_materialDatas, isMeant) == 0)
        return;
    // A value is released once no remaining request has a target for it. If a flash ends while a
    // fade lives, `_Hit` and the colours go back and `_Alphabias` stays.
    for (std::size_t slot = 0; slot < SlotCount; ++slot) {
        const auto drivesIt = [&](const MaterialData& data) { return data.targets[slot].has_value(); };
        if (std::ranges::none_of(m_materialDatas, drivesIt))
            m_loan.End(NameOf(slot));
    }
}

void TweenShaderEffect::MoveOn()
{
    if (m_materialDatas.empty())
        Stop();
    else
        Play(*std::ranges::max_element(m_materialDatas, {}, &MaterialData::LifeTime));
}

void TweenShaderEffect::Write(const Target& target, const Values& values)
{
    // A renderer may be destroyed during a request; its handle is then empty and the target is
    // skipped.
    for (std::size_t slot = 0; target.renderer && slot < SlotCount; ++slot) {
        if (values[slot] && target.start[slot])
            m_loan.On(*target.renderer).SetVector(NameOf(slot), *values[slot]);
    }
}

}   // namespace effects
