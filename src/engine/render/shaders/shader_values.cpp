/*
 * Keeps shader values under names that are turned into numbers once, in a table shared by the
 * whole program. A read looks at the lent values first, then at the own entries, then at
 * m_defaults. A direct write first drops what is lent under its name, so that the new value shows
 * at once, and raises m_version.
 */
#include "engine/render/shaders/shader_values.h"

#include <algorithm>
#include <deque>
#include <unordered_map>

namespace engine {

namespace {

/// All names of this run. The texts stay where they are, so that the map can look at them.
struct ShaderNames
{
    struct Name
    {
        std::string text;
        // The number of the name with "_ST" added; -1 until Placement is first called.
        int placement = -1;
    };
    // A deque doesn't move its elements when it grows at the end. In a vector, short texts that
    // lie inside the string object would move, and the map's keys would dangle.
    std::deque<Name> names;
    std::unordered_map<std::string_view, int> numbers;
};

ShaderNames& Names()
{
    // Never deleted, so names still work in destructors that run at the end of the program.
    static ShaderNames& names = *new ShaderNames;
    return names;
}

}   // namespace

ShaderName::ShaderName(std::string_view name)
{
    ShaderNames& all = Names();
    auto known = all.numbers.find(name);
    if (known == all.numbers.end()) {
        all.names.push_back({std::string(name)});
        // The key must look at the stored text, not at the argument, which may be gone after the
        // call. The number is the index in `names`.
        known = all.numbers.emplace(all.names.back().text, static_cast<int>(all.names.size()) - 1).first;
    }
    m_number = known->second;
}

const std::string& ShaderName::Text() const
{
    return Names().names.at(static_cast<std::size_t>(m_number)).text;
}

ShaderName ShaderName::Placement() const
{
    ShaderNames::Name& name = Names().names.at(static_cast<std::size_t>(m_number));
    // This may add to `names` while the reference `name` is held, which a deque allows. Later
    // calls neither join the text nor search for it.
    if (name.placement < 0)
        name.placement = ShaderName(name.text + "_ST").Number();
    return ShaderName(name.placement);
}

const ShaderValues::Content* ShaderValues::FindLent(ShaderName name) const
{
    const auto shown =
        std::find_if(m_lent.rbegin(), m_lent.rend(), [&](const Lent& lent) { return lent.name == name; });
    return shown == m_lent.rend() ? nullptr : &shown->content;
}

void ShaderValues::Overrule(ShaderName name)
{
    // Drops every loan of that name, not just the one that shows; otherwise an earlier one would
    // come to light and hide the new value.
    if (std::erase_if(m_lent, [&](const Lent& lent) { return lent.name == name; }) > 0)
        ++m_version;
}

const ShaderValues::Content* ShaderValues::Find(ShaderName name) const
{
    if (const Content* lent = FindLent(name))
        return lent;
    for (const Entry& entry : m_entries) {
        if (entry.name == name)
            return &entry.content;
    }
    return nullptr;
}

const ShaderValues::Content* ShaderValues::FindOrDefault(ShaderName name) const
{
    // An entry of the wrong type still counts as found, so the default isn't asked and the typed
    // getters return their empty value.
    const Content* content = Find(name);
    return content || !m_defaults ? content : m_defaults->Find(name);
}

void ShaderValues::Set(ShaderName name, Content content)
{
    ++m_version;
    Overrule(name);
    // A name has one entry at most: a second Set replaces its content, whatever type it had.
    for (Entry& entry : m_entries) {
        if (entry.name == name) {
            entry.content = std::move(content);
            return;
        }
    }
    m_entries.push_back({name, std::move(content)});
}

void ShaderValues::SetVector(ShaderName name, const Vector4& value)
{
    Set(name, value);
}

void ShaderValues::SetMatrix(ShaderName name, const Matrix& value)
{
    // Must come before Find, which would otherwise return the lent matrix, and that would be
    // written instead of the own one.
    Overrule(name);
    // One that no copy of the material shares is written in place: no allocation for what is set in every frame.
    const Content* content = Find(name);
    const auto* own = content ? std::get_if<std::shared_ptr<const Matrix>>(content) : nullptr;
    // Copied values share the matrix through its pointer. With a count above 1 a new one is made,
    // so that the copy keeps the old numbers.
    if (!own || own->use_count() > 1)
        return Set(name, std::shared_ptr<const Matrix>(std::make_shared<Matrix>(value)));
    // The cast is allowed because the matrix was made as a non-const one above.
    const_cast<Matrix&>(**own) = value;
    ++m_version;
}

void ShaderValues::SetTexture(ShaderName name, AssetRef<Texture> value)
{
    Set(name, std::move(value));
}

void ShaderValues::SetTextureScale(ShaderName name, Vector2 scale)
{
    Overrule(name.Placement());   // a lent offset must not stay
    // Both halves lie in one vector, so the other is read first, from the default if need be. With
    // (1, 1, 0.5, 0) in place, a scale of (2, 3) stores (2, 3, 0.5, 0).
    Vector2 offset = GetTextureOffset(name);
    SetVector(name.Placement(), {scale.x, scale.y, offset.x, offset.y});
}

void ShaderValues::SetTextureOffset(ShaderName name, Vector2 offset)
{
    Overrule(name.Placement());
    Vector2 scale = GetTextureScale(name);
    SetVector(name.Placement(), {scale.x, scale.y, offset.x, offset.y});
}

Vector4 ShaderValues::GetVector(ShaderName name) const
{
    const Content* content = FindOrDefault(name);
    const Vector4* value = content ? std::get_if<Vector4>(content) : nullptr;
    return value ? *value : Vector4();
}

Color ShaderValues::GetColor(ShaderName name) const
{
    Vector4 value = GetVector(name);
    return {value.x, value.y, value.z, value.w};
}

Matrix ShaderValues::GetMatrix(ShaderName name) const
{
    const Content* content = FindOrDefault(name);
    const auto* value = content ? std::get_if<std::shared_ptr<const Matrix>>(content) : nullptr;
    return value ? **value : Matrix();
}

Texture* ShaderValues::GetTexture(ShaderName name) const
{
    const Content* content = FindOrDefault(name);
    const auto* value = content ? std::get_if<AssetRef<Texture>>(content) : nullptr;
    return value ? value->Get() : nullptr;
}

Vector2 ShaderValues::GetTextureScale(ShaderName name) const
{
    // Without this an unset scale would read as 0 instead of 1.
    if (!FindOrDefault(name.Placement()))
        return {1, 1};
    Vector4 placement = GetVector(name.Placement());
    return {placement.x, placement.y};
}

Vector2 ShaderValues::GetTextureOffset(ShaderName name) const
{
    Vector4 placement = GetVector(name.Placement());
    return {placement.z, placement.w};
}

void ShaderValues::EnableKeyword(std::string_view keyword)
{
    // Turning the keyword into a ShaderName costs a search in the table, so it is left out when
    // nothing is lent. Once the loan is dropped, the check below sees the own list and no keyword
    // is added twice.
    if (!m_lent.empty())
        Overrule(keyword);
    if (IsKeywordEnabled(keyword))
        return;
    m_keywords.emplace_back(keyword);
    ++m_version;
}

void ShaderValues::DisableKeyword(std::string_view keyword)
{
    if (!m_lent.empty())
        Overrule(keyword);
    if (std::erase(m_keywords, keyword) > 0)
        ++m_version;
}

bool ShaderValues::IsKeywordEnabled(std::string_view keyword) const
{
    if (const Content* lent = m_lent.empty() ? nullptr : FindLent(keyword))
        return std::get<Vector4>(*lent).x != 0;
    return std::find(m_keywords.begin(), m_keywords.end(), keyword) != m_keywords.end();
}

void ShaderValues::SetKeywords(std::vector<std::string> keywords)
{
    // A loan goes only where the old and the new list differ about its name. From FOG to FOG and
    // RIM, a lent RIM is dropped and a lent FOG stays, as do lent values that are in neither list.
    // It has to run before m_keywords is replaced.
    const auto changes = [&](const Lent& lent) {
        const auto isIn = [&](const std::vector<std::string>& list) {
            return std::ranges::find(list, lent.name.Text()) != list.end();
        };
        return isIn(keywords) != isIn(m_keywords);
    };
    std::erase_if(m_lent, changes);
    m_keywords = std::move(keywords);
    ++m_version;
}

}   // namespace engine
