/*
 * Holds a shader together with the values, keywords, tags and queue that a surface sets for
 * itself, and turns them into the form that files store. Reading goes from the most particular to
 * the most general: what is lent, then the material's own, then the shader's. Changes of shader or
 * values raise m_version, by which Program::Use sees that it must send the uniforms again.
 */
#include "engine/render/shaders/material.h"

#include "engine/core/log.h"

namespace engine {

void MaterialValue::Describe(ClassRecord<MaterialValue>& c)
{
    c.Value();
    c.Field("name", &MaterialValue::name).Field("value", &MaterialValue::value);
    c.Field("texture", &MaterialValue::texture);
}

void Material::Describe(ClassRecord<Material>& c)
{
    c.Property(
        "shader", [](Material& m) { return m.m_shader ? m.m_shader->Name() : std::string(); },
        [](Material& m, const std::string& name) {
            m.SetShader(Shader::Find(name));
            // An empty name is a valid way to have no shader, so only an unknown one is reported.
            if (!m.m_shader && !name.empty())
                Log::Warning("material " + m.Name() + ": there is no shader " + name);
        });
    c.Property("values", &Material::StoredValues, &Material::SetStoredValues);
    c.Property("keywords", &Material::Keywords, &Material::SetKeywords);
    c.Property("renderQueue", &Material::RenderQueue, &Material::SetRenderQueue);
    c.Field("instancing", &Material::instancing);
}

Material::Material(const Material& source)
    : Asset(), ShaderValues(source), instancing(source.instancing), m_shader(source.m_shader), m_tags(source.m_tags),
      m_queue(source.m_queue)
{
    // The loan belongs to the source alone; the copy must not go on holding its lent entries.
    m_lent.clear();
    SetName(source.Name());
}

AssetRef<Material> Material::CopyAsShown() const
{
    const auto copy = Make<Material>(*this);
    // What is lent to the source becomes the copy's own value and so outlives the loan.
    for (const Lent& lent : m_lent) {
        if (HasProperty(lent.name))   // else it is a keyword or the queue
            copy->Set(lent.name, lent.content);
    }
    return copy;
}

void Material::SetShader(AssetRef<Shader> shader)
{
    m_shader = std::move(shader);
    // Points into the shader's own source, so it has to change together with m_shader.
    m_defaults = m_shader ? &m_shader->Source().defaults : nullptr;
    ++m_version;
}

bool Material::HasProperty(ShaderName name) const
{
    return m_shader && m_shader->Source().defaults.Has(name);
}

void Material::CopyValues(const Material& source)
{
    m_entries = source.m_entries;
    m_keywords = source.m_keywords;
    ++m_version;
}

ShaderName Material::QueueName()
{
    static const ShaderName name = "renderQueue";
    return name;
}

void Material::SetRenderQueue(int queue)
{
    Overrule(QueueName());
    m_queue = queue;
}

int Material::RenderQueue() const
{
    const Content* lent = FindLent(QueueName());
    // A lent queue travels as a Vector4 with the number in x. With m_queue at -1 and a shader
    // whose queue is 2000 the answer is 2000; without a shader it stays -1.
    const int queue = lent ? static_cast<int>(std::get<Vector4>(*lent).x) : m_queue;
    return queue >= 0 || !m_shader ? queue : m_shader->Source().renderQueue;
}

std::string Material::Tag(std::string_view name) const
{
    auto own = m_tags.find(name);
    if (own != m_tags.end())
        return own->second;
    return m_shader ? m_shader->Tag(name) : std::string();
}

std::vector<MaterialValue> Material::StoredValues() const
{
    std::vector<MaterialValue> values;
    // Only vectors and textures are stored; entries of another kind, such as matrices, are left
    // out.
    for (const Entry& entry : m_entries) {
        if (const auto* vector = std::get_if<Vector4>(&entry.content))
            values.push_back({.name = entry.name.Text(), .value = *vector});
        else if (const auto* texture = std::get_if<AssetRef<Texture>>(&entry.content))
            values.push_back({.name = entry.name.Text(), .texture = *texture});
    }
    return values;
}

void Material::SetStoredValues(const std::vector<MaterialValue>& values)
{
    // Values that the list doesn't name stay as they are. Beside a texture, `value` is its scale
    // and offset and goes to the placement name; an entry with neither is skipped.
    for (const MaterialValue& value : values) {
        ShaderName name = value.name;
        if (value.texture) {
            SetTexture(name, value.texture);
            if (value.value)
                SetVector(name.Placement(), *value.value);
        } else if (value.value) {
            SetVector(name, *value.value);
        }
    }
}

}   // namespace engine
