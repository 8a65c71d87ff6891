/*
 * Names the stored fields of the sprite classes for the engine and gives SpriteGraphic its
 * behaviour: which texture it draws, and what happens when it is enabled and started.
 */
#include "richtext/text/inline_sprites.h"

#include "engine/canvas/canvas.h"

namespace richtext {

void SpriteInforGroup::Describe(ClassRecord<SpriteInforGroup>& c)
{
    c.Value();
    c.Field("tag", &SpriteInforGroup::tag);
    c.Field("listSpriteInfor", &SpriteInforGroup::listSpriteInfor);
    c.Field("width", &SpriteInforGroup::width);
    c.Field("size", &SpriteInforGroup::size);
}

void InlineSpriteAsset::Describe(ClassRecord<InlineSpriteAsset>& c)
{
    c.Field("ID", &InlineSpriteAsset::ID);
    c.Field("_IsStatic", &InlineSpriteAsset::_IsStatic);
    c.Field("texSource", &InlineSpriteAsset::texSource);
    c.Field("listSpriteGroup", &InlineSpriteAsset::listSpriteGroup);
}

void SpriteGraphic::Describe(ClassRecord<SpriteGraphic>& c)
{
    c.Parent<Graphic>();
    c.Field("m_spriteAsset", &SpriteGraphic::m_spriteAsset);
}

void SpriteGraphic::Enabled()
{
    Canvas::MarkOrder(Object());
}

void SpriteGraphic::Start()
{
    // A handle, because code that runs while the object is switched off may destroy it; then it
    // must not be switched on again.
    const Handle<GameObject> object = &Object();
    object->SetActive(false);
    if (object)
        object->SetActive(true);
}

// Without an asset, or with one that has no texSource, the texture of the base class is used.
Texture* SpriteGraphic::MainTexture() const
{
    return m_spriteAsset && m_spriteAsset->texSource ? m_spriteAsset->texSource.Get() : Graphic::MainTexture();
}

void InlineManager::Describe(ClassRecord<InlineManager>& c)
{
    c.Field("emojiContent", &InlineManager::emojiContent);
}

}   // namespace richtext
