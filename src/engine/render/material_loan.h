#pragma once

#include "engine/render/renderer.h"

namespace engine {

/// Temporary changes to renderers' materials, to single values of these, or to Shader::Globals.
///
///     m_loan.On(renderer).SetFloat("_Hit", 3);   // m_loan is a member of the component that flashes
///     m_loan.End();                              // the material's own value shows again; the destructor does the same
///
/// Nobody has to save originals: such changes may overlap and end in any order.
/// - Of several changes to the same thing, the one that began last shows. What it hides comes back when it ends.
/// - What is set directly on a material, as scripts do, shows at once and stays. The loan's next change hides it again.
/// - Lent values belong to the renderer's slot: they stay when its material changes. A copy of a material has none.
class MaterialLoan
{
public:
    /// The setters of Material, for values that last until the loan ends. Setting one again doesn't allocate.
    struct Values
    {
        void SetVector(ShaderName name, const Vector4& value) const { Set(name, value); }
        void SetColor(ShaderName name, const Color& value) const { Set(name, value.ToVector()); }
        void SetFloat(ShaderName name, float value) const { Set(name, Vector4{value, 0, 0, 0}); }
        void SetTexture(ShaderName name, AssetRef<Texture> value) const { Set(name, std::move(value)); }
        void SetKeyword(std::string_view keyword, bool on) const { SetFloat(keyword, on ? 1 : 0); }
        void SetRenderQueue(int queue) const { SetFloat(Material::QueueName(), static_cast<float>(queue)); }
        void Set(ShaderName name, ShaderValues::Content content) const;

        MaterialLoan& loan;
        Renderer* renderer;   // null: the globals
        std::size_t slot;
    };

    MaterialLoan() = default;
    MaterialLoan(const MaterialLoan&) = delete;
    MaterialLoan& operator=(const MaterialLoan&) = delete;
    ~MaterialLoan() { End(); }

    /// Does nothing in a slot without a material.
    Values On(Renderer& renderer, std::size_t slot = 0) { return {*this, &renderer, slot}; }
    Values OnGlobals() { return {*this, nullptr, 0}; }
    /// Shows another material in a slot. What others set on it meanwhile is gone when it ends.
    void Wear(Renderer& renderer, std::size_t slot, AssetRef<Material> material);
    /// Shows a slot's material with another shader. What others set on it meanwhile stays when it ends.
    void Wear(Renderer& renderer, std::size_t slot, AssetRef<Shader> shader);

    /// Ends the values of one name.
    void End(ShaderName name) { EndValues(name); }
    /// Ends everything.
    void End();
    /// Whether anything has begun since everything ended last.
    bool IsOn() const { return !m_renderers.empty() || m_isOnGlobals; }

private:
    /// The copy of a slot's own material that shows another shader, and a copy of it as it began.
    struct Variant
    {
        AssetRef<Material> worn, begun;
    };

    void Remember(Renderer* renderer);
    void Cover(Renderer& renderer, std::size_t slot, AssetRef<Material> material, bool isOwn);
    void EndValues(std::optional<ShaderName> name) const;
    void EndMaterials(Renderer& renderer) const;
    /// Carries what others have set on a variant over to the material below it.
    void KeepChanges(const Material* worn, Renderer::Covered& covered) const;

    std::vector<Handle<Renderer>> m_renderers;
    std::vector<Variant> m_variants;
    bool m_isOnGlobals = false;
};

}   // namespace engine
