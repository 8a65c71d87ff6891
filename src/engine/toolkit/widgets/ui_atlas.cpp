/*
 * Finds sprites by name and tells with which material and textures they are drawn. Lookups go
 * through an index of names that only MarkAsChanged rebuilds, so a sprite renamed in place keeps
 * its old name here until that is called. The setters end in it as well, and it also moves the
 * version on that Stamp is made of.
 */
#include "engine/toolkit/widgets/ui_atlas.h"

#include "engine/toolkit/widgets/toolkit_update.h"

namespace engine {

void UIAtlas::Describe(ClassRecord<UIAtlas>& c)
{
    c.Property("spriteList", &UIAtlas::SpriteList, &UIAtlas::SetSpriteList);
    c.Property("spriteMaterial", &UIAtlas::SpriteMaterial, &UIAtlas::SetSpriteMaterial);
    c.Property("externalMaterialImagePath", &UIAtlas::ExternalMaterialImagePath);
    c.Method("GetSprite", &UIAtlas::GetSprite);
    c.Method("SetExternalMaterial", &UIAtlas::SetExternalMaterial);
    c.Method("MarkAsChanged", &UIAtlas::MarkAsChanged);
}

std::string_view UIAtlas::NameOf(const Sprite& sprite)
{
    constexpr std::string_view ending = ".png";
    const std::string_view name = sprite.Name();
    // "star.png" has eight characters and gives the first four, "star"; a name without the ending
    // stays whole.
    return name.ends_with(ending) ? name.substr(0, name.size() - ending.size()) : name;
}

void UIAtlas::SetSpriteList(std::vector<AssetRef<Sprite>> sprites)
{
    m_sprites = std::move(sprites);
    std::erase(m_sprites, nullptr);
    MarkAsChanged();
}

Sprite* UIAtlas::GetSprite(std::string_view name) const
{
    const auto found = m_indices.find(name);
    return found == m_indices.end() ? nullptr : m_sprites[found->second].Get();
}

void UIAtlas::SetSpriteMaterial(AssetRef<Material> material)
{
    m_material = std::move(material);
    MarkAsChanged();
}

void UIAtlas::SetExternalMaterial(AssetRef<Material> material, std::string imagePath)
{
    SetSpriteMaterial(std::move(material));
    m_externalImagePath = std::move(imagePath);
}

QuadStyle UIAtlas::StyleOf(const Sprite& sprite) const
{
    Texture* external = m_material ? m_material->MainTexture() : nullptr;
    // The material's main texture replaces only the color picture; the alpha texture stays the
    // sprite's own.
    return {m_material.Get(), external ? external : sprite.texture.Get(), sprite.alphaTexture.Get()};
}

void UIAtlas::MarkAsChanged()
{
    m_indices.clear();
    for (std::size_t i = 0; i < m_sprites.size(); ++i) {
        // emplace keeps the first entry, so of "ok.png" and a later "ok" the earlier sprite is
        // found.
        if (m_sprites[i])
            m_indices.emplace(NameOf(*m_sprites[i]), i);
    }
    ++m_version;
    ToolkitUpdate::NoteSourceChange();
}

}   // namespace engine
