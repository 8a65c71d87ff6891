#pragma once

#include "engine/animation/animation.h"
#include "ui/hud/texts/canvas_text.h"

namespace ui {

/// Texts of the canvas that an animation clip moves. It copies the template of HUDText4, and has its own fonts and
/// pictures.
class HUDText3 final : public Component
{
public:
    static void Describe(ClassRecord<HUDText3>& c);

    using Entry = CanvasTextEntry;

    /// At the local position `offset`, for `lifeTime` and `animTime` together. An unknown `animName` keeps the clip
    /// that was used last. Does nothing while the component's own flag is off. Throws without the template.
    void Add(std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
             std::string_view effectName, bool isCrit, std::string_view animName, const Vector3& offset);

    bool isVisible() const { return !m_entries.Live().empty(); }
    void Delete(Entry& ent);
    /// The texts stay on the screen until their entries are used again.
    void Clear();

    // They load in the background. The first registration of a name stays.
    static void AddAnimClip(std::string animName, std::string path);
    static void CreateQGUIFont(std::string fontName, std::string prefabPath);
    static void AddEffectSprite(std::string spriteName, std::string path);

    AssetRef<AnimationClip> moveAnim;   // played on "canvasgroup"
    float animTime = 3;                 // seconds; the length of the clip once there is one

private:
    void Update(float) override;
    void Disabled() override;
    void PlayMove(GameObject& animRoot);

    TimedEntries<Entry> m_entries;
    int counter = 0;
};

}   // namespace ui
