/*
 * Lends values and materials to renderers and takes them back in any order. A lent value is an
 * entry in the material's or the globals' m_lent, tagged with its loan; a worn material leaves
 * what it hides as an entry in the renderer's m_covered. Remember notes where the loan has been,
 * and End visits just those places.
 */
#include "engine/render/material_loan.h"

#include <algorithm>

namespace engine {

void MaterialLoan::Values::Set(ShaderName name, ShaderValues::Content content) const
{
    assert(!renderer || !renderer->IsDestroyed());
    ShaderValues* values = &Shader::Globals();
    if (renderer)
        values = slot < renderer->m_materials.size() ? renderer->OwnMaterial(slot) : nullptr;
    if (!values)
        return;
    ++values->m_version;
    // Setting a value again keeps its place in the list. Only a new one goes to the back, which
    // keeps the entries in the order in which they began.
    for (ShaderValues::Lent& lent : values->m_lent) {
        if (lent.by == &loan && lent.name == name) {
            lent.content = std::move(content);
            return;
        }
    }
    values->m_lent.push_back({&loan, name, std::move(content)});
    loan.Remember(renderer);
}

void MaterialLoan::Wear(Renderer& renderer, std::size_t slot, AssetRef<Material> material)
{
    Cover(renderer, slot, std::move(material), false);
}

void MaterialLoan::Wear(Renderer& renderer, std::size_t slot, AssetRef<Shader> shader)
{
    const Material* own = slot < renderer.m_materials.size() ? renderer.m_materials[slot].Get() : nullptr;
    if (!own)
        return;
    const auto variant = Make<Material>(std::move(shader));
    variant->CopyValues(*own);
    // The second copy is a snapshot. KeepChanges compares against it to tell what others have set
    // since.
    m_variants.push_back({variant, Make<Material>(*variant)});
    Cover(renderer, slot, variant, true);
}

void MaterialLoan::Cover(Renderer& renderer, std::size_t slot, AssetRef<Material> material, bool isOwn)
{
    assert(!renderer.IsDestroyed());
    // Covering slot 3 of a renderer with one material creates slots 1 and 2 too, without
    // materials. Both lists must stay equally long.
    if (slot >= renderer.m_materials.size()) {
        renderer.m_materials.resize(slot + 1);
        renderer.m_isOwn.resize(slot + 1);
    }
    // The hidden material has to be noted before Show replaces it.
    renderer.m_covered.push_back({this, slot, renderer.m_materials[slot], renderer.m_isOwn[slot]});
    renderer.Show(slot, std::move(material), isOwn);
    Remember(&renderer);
}

void MaterialLoan::Remember(Renderer* renderer)
{
    if (!renderer)
        m_isOnGlobals = true;
    else if (std::ranges::find(m_renderers, Handle<Renderer>(renderer)) == m_renderers.end())
        m_renderers.emplace_back(renderer);
}

void MaterialLoan::End()
{
    EndValues(std::nullopt);
    for (const Handle<Renderer>& renderer : m_renderers) {
        if (renderer)
            EndMaterials(*renderer);
    }
    // The variants must last until here, since EndMaterials looks them up. A second End finds the
    // lists empty and changes nothing.
    m_renderers.clear();
    m_variants.clear();
    m_isOnGlobals = false;
}

void MaterialLoan::EndValues(std::optional<ShaderName> name) const
{
    const auto end = [&](ShaderValues& values) {
        const auto isMeant = [&](const ShaderValues::Lent& lent) {
            return lent.by == this && (!name || lent.name == *name);
        };
        if (std::erase_if(values.m_lent, isMeant) > 0)
            ++values.m_version;
    };
    if (m_isOnGlobals)
        end(Shader::Globals());
    for (const Handle<Renderer>& renderer : m_renderers) {
        for (std::size_t slot = 0; renderer && slot < renderer->m_materials.size(); ++slot) {
            if (Material* material = renderer->m_materials[slot].Get())
                end(*material);
        }
    }
}

void MaterialLoan::EndMaterials(Renderer& renderer) const
{
    std::vector<Renderer::Covered>& all = renderer.m_covered;
    // Backwards, so that erasing an entry leaves the indices still to come valid, and a slot
    // covered twice by this loan is uncovered newest first.
    for (std::size_t i = all.size(); i-- > 0;) {
        if (all[i].by != this)
            continue;
        Renderer::Covered ended = std::move(all[i]);
        all.erase(all.begin() + static_cast<std::ptrdiff_t>(i));
        // The next loan that covers the slot takes over what this one has hidden.
        const auto next = std::find_if(all.begin() + static_cast<std::ptrdiff_t>(i), all.end(),
                                       [&](const Renderer::Covered& other) { return other.slot == ended.slot; });
        // What this loan put on is in the slot, or hidden in the next entry. This comes before the
        // moves below because it may exchange ended.material for a copy.
        KeepChanges((next == all.end() ? renderer.m_materials[ended.slot] : next->material).Get(), ended);
        if (next == all.end()) {
            renderer.Show(ended.slot, std::move(ended.material), ended.isOwn);
        } else {
            next->material = std::move(ended.material);
            next->isOwn = ended.isOwn;
        }
    }
}

void MaterialLoan::KeepChanges(const Material* worn, Renderer::Covered& covered) const
{
    if (!worn || !covered.material)   // scripts may have destroyed either
        return;
    // Only materials made for a lent shader are listed, so changes to any other worn material are
    // dropped here.
    const auto variant = std::ranges::find(m_variants, worn, [](const Variant& one) { return one.worn.Get(); });
    if (variant == m_variants.end())
        return;
    // The copy is made at the first difference and just once. Without differences the covered
    // material stays shared.
    const auto own = [&]() -> Material& {
        if (!std::exchange(covered.isOwn, true))
            covered.material = Make<Material>(*covered.material);
        return *covered.material;
    };
    const Material& begun = *variant->begun;
    // Compared with the snapshot, not with the covered material, or the lent shader itself would
    // be carried over.
    if (worn->m_shader != begun.m_shader)
        own().SetShader(worn->m_shader);
    // Finds new and changed values alike. One that was set back to its starting value counts as
    // unchanged.
    for (const ShaderValues::Entry& entry : worn->m_entries) {
        if (std::ranges::find(begun.m_entries, entry) == begun.m_entries.end())
            own().Set(entry.name, entry.content);
    }
    for (const std::string& keyword : worn->m_keywords) {
        if (!begun.IsKeywordEnabled(keyword))
            own().EnableKeyword(keyword);
    }
    // The loop above finds keywords switched on since the start, this one those switched off.
    for (const std::string& keyword : begun.m_keywords) {
        if (std::ranges::find(worn->m_keywords, keyword) == worn->m_keywords.end())
            own().DisableKeyword(keyword);
    }
    if (worn->m_queue != begun.m_queue)
        own().SetRenderQueue(worn->m_queue);
}

}   // namespace engine
