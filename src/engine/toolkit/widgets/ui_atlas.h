#pragma once

#include "engine/assets/kept_component.h"
#include "engine/quads/quad_batch.h"
#include "engine/quads/sprite.h"

namespace engine {

/// Named sprites with their borders, and the material that draws them. Mostly the one component of a template, which
/// `pack` makes of a folder "NAME.uiatlas".
class UIAtlas final : public Component
{
public:
    static void Describe(ClassRecord<UIAtlas>& c);

    /// The sprite's name without ".png".
    static std::string_view NameOf(const Sprite& sprite);

    const std::vector<AssetRef<Sprite>>& SpriteList() const { return m_sprites; }
    void SetSpriteList(std::vector<AssetRef<Sprite>> sprites);
    /// Null when there is none of that name.
    Sprite* GetSprite(std::string_view name) const;

    /// None: the built-in one. Where it has a main texture, that stands in for the sprites' own.
    Material* SpriteMaterial() const { return m_material.Get(); }
    void SetSpriteMaterial(AssetRef<Material> material);
    /// The same, with a note of where its picture came from.
    void SetExternalMaterial(AssetRef<Material> material, std::string imagePath);
    const std::string& ExternalMaterialImagePath() const { return m_externalImagePath; }

    QuadStyle StyleOf(const Sprite& sprite) const;

    /// After a change to one of its sprites, or to its material's texture: all that shows it is made again.
    void MarkAsChanged();
    /// Another number after every change, and for every atlas.
    std::uint64_t Stamp() const { return std::uint64_t(InstanceId()) << 32 | m_version; }

private:
    void Destroyed() override { MarkAsChanged(); }

    std::vector<AssetRef<Sprite>> m_sprites;
    std::map<std::string, std::size_t, std::less<>> m_indices;   // by name
    AssetRef<Material> m_material;
    std::string m_externalImagePath;
    std::uint32_t m_version = 0;
};

}   // namespace engine
