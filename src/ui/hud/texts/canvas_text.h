#pragma once

#include "engine/assets/template.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/graphics/image.h"
#include "engine/canvas/graphics/text.h"
#include "ui/hud/texts/registered_names.h"
#include "ui/hud/texts/timed_entries.h"

// What HUDText3 and HUDText4 share.
namespace ui {

using namespace engine;

/// The fonts and pictures of one class of canvas texts, by name. Failures are warnings and change nothing.
struct CanvasTextAssets
{
    // From a template with a CustomFont, or a SpriteAsset. These two load it in the background.
    void LoadFont(std::string fontName, std::string prefabPath);
    void LoadSprite(std::string spriteName, std::string path);
    // These two are silent without an object, or without that component on it.
    void AddFont(const std::string& fontName, const GameObject* source);
    void AddSprite(const std::string& spriteName, const GameObject* source);

    RegisteredNames<AssetRef<Font>> FontsMap;
    RegisteredNames<AssetRef<Sprite>> effectsMap;
};

/// A copy of the template QGUIPateTextComponent::hudTextPrefab:
///
///     root
///         canvasgroup            CanvasGroup
///             textroot/text      Text
///             effect, crit       Image
struct CanvasTextEntry : TimedEntry
{
    /// False before its first use, and after one of its parts was destroyed.
    bool IsWhole() const { return root && animTransform && canvasGroup && label && effectImage && critImage; }
    /// Takes a new copy. Throws when there is no template, or it lacks a part.
    void Make(GameObject& parent);
    /// An unknown font leaves the label's. An unknown picture is hidden; that of a critical hit stays as it was.
    void Dress(const CanvasTextAssets& assets, std::string_view fontName, int fontSize, std::string_view effectName,
               bool isCrit) const;

    Handle<GameObject> root;
    Handle<GameObject> animRoot;   // "canvasgroup"
    Handle<RectTransform> animTransform;
    Handle<CanvasGroup> canvasGroup;
    Handle<Text> label;
    Handle<Image> effectImage;
    Handle<Image> critImage;
    float liftTime = 0;   // seconds that it lives
};

/// Begins an entry whose objects lie below `owner`, named after `counter`, which counts the copies made. Throws as Make
/// does; no entry has begun then.
template <class Entry>
Entry& BeginCanvasText(TimedEntries<Entry>& entries, GameObject& owner, int& counter)
{
    Entry& entry = entries.Begin();
    if (!entry.IsWhole()) {
        try {
            entry.Make(owner);
        } catch (...) {
            entries.End(entry);
            throw;
        }
        ++counter;
    }
    if (entry.root->Parent() != &owner)
        entry.root->Transform().SetParent(&owner.Transform(), false);
    entry.root->SetName(ToText(counter));
    owner.Transform().SetLocalScale(Vector3::One());
    return entry;
}

}   // namespace ui
