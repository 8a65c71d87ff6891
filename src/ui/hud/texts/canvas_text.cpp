/*
 * Keeps fonts and sprites by name, and builds and fills the copied template that shows one text.
 * The loading and the adding functions both end in the same two maps, which Dress searches by
 * name. Make has to bind the part handles before Dress, which uses them unchecked.
 */
#include "ui/hud/texts/canvas_text.h"

#include "engine/core/log.h"
#include "resources/loading/resource_manager.h"
#include "richtext/text/sprite_asset.h"
#include "ui/hud/plates/pate_text.h"

namespace ui {

namespace {

/// Calls back with the top object of the template at `path`, unless there is none.
template <class F>
void LoadTextAssetSource(const std::string& name, const std::string& path, F onLoaded)
{
    // Captures by copy, because the callback can run after this function and its arguments are
    // gone.
    resources::ResourceManager::AsyncLoadResourceAndCleanUp(path, false, false, [=](const AssetRef<Asset>& asset) {
        const GameObject* source = Template::RootOf(asset);
        source ? onLoaded(*source) : Log::Warning("Failed to load Font " + name);
    });
}

template <class T>
T& RequireTextPart(const GameObject& root, const char* path)
{
    const Transform* found = root.Transform().Find(path);
    T* part = found ? found->Object().Get<T>() : nullptr;
    if (!part)
        throw std::invalid_argument("hudTextPrefab: " + ClassOf<T>().Name() + " expected on \"" + path + "\"");
    return *part;
}

// Binds the handles to the parts below `root`, and throws at the first part that is lacking.
// animRoot comes last because it is read from canvasGroup.
void FindTextParts(const GameObject& root, CanvasTextEntry& entry)
{
    entry.animTransform = &RequireTextPart<RectTransform>(root, "canvasgroup");
    entry.canvasGroup = &RequireTextPart<CanvasGroup>(root, "canvasgroup");
    entry.label = &RequireTextPart<Text>(root, "canvasgroup/textroot/text");
    entry.effectImage = &RequireTextPart<Image>(root, "canvasgroup/effect");
    entry.critImage = &RequireTextPart<Image>(root, "canvasgroup/crit");
    entry.animRoot = &entry.canvasGroup->Object();
}

}   // namespace

void CanvasTextAssets::LoadFont(std::string fontName, std::string prefabPath)
{
    LoadTextAssetSource(fontName, prefabPath, [this, fontName, prefabPath](const GameObject& source) {
        const auto* holder = source.Get<richtext::CustomFont>();
        if (holder && holder->font)
            FontsMap.Add(fontName, holder->font);
        else
            Log::Warning("The font asset " + prefabPath + " is not font asset");
    });
}

void CanvasTextAssets::LoadSprite(std::string spriteName, std::string path)
{
    LoadTextAssetSource(spriteName, path,
                        [this, spriteName](const GameObject& source) { AddSprite(spriteName, &source); });
}

void CanvasTextAssets::AddFont(const std::string& fontName, const GameObject* source)
{
    const auto* holder = source ? source->Get<richtext::CustomFont>() : nullptr;
    // A name that is already registered ends here silently, before the new source's font is looked
    // at.
    if (!holder || FontsMap.Find(fontName))
        return;
    if (holder->font)
        FontsMap.Add(fontName, holder->font);
    else
        Log::Warning("The font asset " + fontName + " is not font asset");
}

void CanvasTextAssets::AddSprite(const std::string& spriteName, const GameObject* source)
{
    const auto* atlas = source ? source->Get<richtext::SpriteAsset>() : nullptr;
    if (!atlas || effectsMap.Find(spriteName))
        return;
    if (Sprite* sprite = atlas->GetSpriteWithName(spriteName))
        effectsMap.Add(spriteName, sprite);
    else
        Log::Warning("The sprite asset " + spriteName + " not in Atlas");
}

void CanvasTextEntry::Make(GameObject& parent)
{
    const GameObject* source = QGUIPateTextComponent::hudTextPrefab.Get();
    if (!source)
        throw std::invalid_argument("QGUIPateTextComponent.hudTextPrefab must be set before the first text");
    // Receives the template's own parts and is then dropped. It serves only as a test, so a
    // template that lacks a part leaves the entry and its old copy untouched.
    CanvasTextEntry probe;
    FindTextParts(*source, probe);   // throws before anything is made

    // When only a part was destroyed, the rest of the old copy still exists and would stay below
    // its parent beside the new one.
    Destroy(root.Get());
    root = &Instantiate(*source, &parent);
    root->SetName("HUD");
    FindTextParts(*root, *this);
}

void CanvasTextEntry::Dress(const CanvasTextAssets& assets, std::string_view fontName, int fontSize,
                            std::string_view effectName, bool isCrit) const
{
    label->Set(&TextSettings::fontSize, fontSize);
    if (Font* font = assets.FontsMap.Find(fontName))
        label->SetFont(font);

    Sprite* sprite = assets.effectsMap.Find(effectName);
    // At most one of the two images is active. A critical hit shows critImage even for an unknown
    // name, while effectImage also needs a sprite.
    critImage->Object().SetActive(isCrit);
    effectImage->Object().SetActive(!isCrit && sprite);
    if (sprite) {
        Image& shown = isCrit ? *critImage : *effectImage;
        shown.SetSprite(sprite);
        // Comes after SetSprite, since the native size is that of the sprite now set.
        shown.SetNativeSize();
    }
}

}   // namespace ui
