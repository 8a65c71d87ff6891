#pragma once

#include "engine/maths/color.h"
#include "engine/maths/matrix.h"
#include "engine/render/textures/texture.h"

#include <memory>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

class MaterialLoan;

/// The name of a shader's value as a number that stays the same all through a run. Keep one for names used every frame.
class ShaderName
{
public:
    ShaderName(std::string_view name);
    ShaderName(const char* name) : ShaderName(std::string_view(name)) {}
    ShaderName(const std::string& name) : ShaderName(std::string_view(name)) {}
    explicit ShaderName(int number) : m_number(number) {}

    int Number() const { return m_number; }
    const std::string& Text() const;
    /// Where a texture's scale and offset are kept: the texture's name followed by "_ST".
    ShaderName Placement() const;

    friend bool operator==(ShaderName, ShaderName) = default;

private:
    int m_number;
};

/// Values and keywords for shaders: those of one material, or the ones that hold for all.
///
/// What was never set reads as the shader's default where there is one, and as 0 or none elsewhere. A MaterialLoan may hide
/// them behind others for a while.
class ShaderValues
{
public:
    void SetFloat(ShaderName name, float value) { SetVector(name, {value, 0, 0, 0}); }
    void SetVector(ShaderName name, const Vector4& value);
    void SetColor(ShaderName name, const Color& value) { SetVector(name, value.ToVector()); }
    void SetMatrix(ShaderName name, const Matrix& value);
    void SetTexture(ShaderName name, AssetRef<Texture> value);
    void SetTextureScale(ShaderName name, Vector2 scale);
    void SetTextureOffset(ShaderName name, Vector2 offset);

    float GetFloat(ShaderName name) const { return GetVector(name).x; }
    Vector4 GetVector(ShaderName name) const;
    Color GetColor(ShaderName name) const;
    Matrix GetMatrix(ShaderName name) const;
    Texture* GetTexture(ShaderName name) const;
    Vector2 GetTextureScale(ShaderName name) const;
    Vector2 GetTextureOffset(ShaderName name) const;
    /// Whether a value of that name was set here.
    bool Has(ShaderName name) const { return Find(name) != nullptr; }

    void EnableKeyword(std::string_view keyword);
    void DisableKeyword(std::string_view keyword);
    void SetKeyword(std::string_view keyword, bool on) { on ? EnableKeyword(keyword) : DisableKeyword(keyword); }
    bool IsKeywordEnabled(std::string_view keyword) const;
    /// The own ones; a lent one shows in IsKeywordEnabled only.
    const std::vector<std::string>& Keywords() const { return m_keywords; }
    void SetKeywords(std::vector<std::string> keywords);

protected:
    friend class MaterialLoan;
    friend class Program;
    friend class Renderer;

    using Content = std::variant<Vector4, AssetRef<Texture>, std::shared_ptr<const Matrix>>;
    struct Entry
    {
        ShaderName name;
        Content content;
        friend bool operator==(const Entry&, const Entry&) = default;
    };

    /// A value, a keyword as 0 or 1, or a render queue that hides the own one until its loan ends.
    struct Lent
    {
        const MaterialLoan* by;
        ShaderName name;
        Content content;
    };

    const Content* FindLent(ShaderName name) const;
    /// Drops what is lent under that name, before it is set directly.
    void Overrule(ShaderName name);
    /// Null when it was never set here.
    const Content* Find(ShaderName name) const;
    const Content* FindOrDefault(ShaderName name) const;
    void Set(ShaderName name, Content content);

    std::vector<Entry> m_entries;
    std::vector<std::string> m_keywords;
    std::vector<Lent> m_lent;   // of several with one name the last shows
    const ShaderValues* m_defaults = nullptr;
    std::uint32_t m_version = 0;   // grows with every change
};

}   // namespace engine
