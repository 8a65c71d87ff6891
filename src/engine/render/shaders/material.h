#pragma once

#include "engine/render/shaders/shader.h"

namespace engine {

/// One value of a material as files hold it: {"name": "_Color", "value": [1, 0, 0, 1]}, or
/// {"name": "_MainTex", "texture": ...} with the texture's scale and offset in `value` ([1, 1, 0, 0] when absent).
struct MaterialValue
{
    static void Describe(ClassRecord<MaterialValue>& c);

    std::string name;
    std::optional<Vector4> value;
    AssetRef<Texture> texture;
};

/// How a surface looks: a shader and the values that it is given.
///
/// In files: `shader` (its name), `values` (a list of MaterialValue), `keywords` (a list of texts), `renderQueue`.
class Material final : public Asset, public ShaderValues
{
public:
    static void Describe(ClassRecord<Material>& c);

    Material() = default;
    explicit Material(AssetRef<Shader> shader) { SetShader(std::move(shader)); }
    /// A copy with all values but those that a MaterialLoan lends; it keeps the source's name.
    Material(const Material& source);
    /// A copy that also keeps the lent values, though no lent keywords or queue.
    AssetRef<Material> CopyAsShown() const;

    /// Null when there is none of the name that the file gave; such a material draws nothing.
    Shader* GetShader() const { return m_shader.Get(); }
    /// The values stay; those that the new shader doesn't know wait for one that does.
    void SetShader(AssetRef<Shader> shader);
    /// Whether the shader has a value of that name.
    bool HasProperty(ShaderName name) const;
    /// Takes over the own values and keywords of another material. What is lent to this one still hides them.
    void CopyValues(const Material& source);

    // The shader's main ones.
    Color MainColor() const { return GetColor("_Color"); }
    void SetMainColor(const Color& color) { SetColor("_Color", color); }
    Texture* MainTexture() const { return GetTexture("_MainTex"); }
    void SetMainTexture(AssetRef<Texture> texture) { SetTexture("_MainTex", std::move(texture)); }

    /// Up to 2500 is opaque and drawn first, what is above from far to near.
    int RenderQueue() const;
    /// -1: the shader's own.
    void SetRenderQueue(int queue);

    /// A tag of the shader's, or what the material says instead.
    std::string Tag(std::string_view name) const;
    void SetTag(const std::string& name, std::string value) { m_tags[name] = std::move(value); }

    /// Whether instanced draws of this material show, see DrawQueue.
    bool instancing = false;

private:
    friend class MaterialLoan;

    /// The name under which a render queue is lent.
    static ShaderName QueueName();
    std::vector<MaterialValue> StoredValues() const;
    void SetStoredValues(const std::vector<MaterialValue>& values);

    AssetRef<Shader> m_shader;
    ShaderTags m_tags;
    int m_queue = -1;
};

}   // namespace engine
