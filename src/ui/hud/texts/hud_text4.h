#pragma once

#include "ui/hud/texts/canvas_text.h"

namespace ui {

/// Texts of the canvas, each with a picture if asked, that rise from points of the world, pop and fade in real time.
/// The template and the cameras are those of QGUIPateTextComponent.
class HUDText4 final : public Component
{
public:
    static void Describe(ClassRecord<HUDText4>& c);

    /// Gets the label's local position at the end of its life.
    using OnEntryDisappear2 = std::function<void(Vector3)>;

    struct Entry : CanvasTextEntry
    {
        Vector3 hud_pos;     // in the world
        Vector3 offset;      // from there, in this frame; units of the canvas
        Vector3 moveSpeed;   // units a second
        bool useGravity = false;
        // Add sets neither.
        bool canOverlapped = false;   // off: it is stacked above the newer ones
        OnEntryDisappear2 cb;
    };

    /// `offset` is the point of the world. Does nothing while the component's own flag is off. Throws without the
    /// template or a camera.
    void Add(std::string_view text, std::string_view fontName, int fontSize, float lifeTime, const Vector3& velocity,
             bool useGravity, std::string_view effectName, bool isCrit, const Vector3& offset);

    bool isVisible() const { return !m_entries.Live().empty(); }
    /// Oldest first.
    std::span<const std::unique_ptr<Entry>> Entries() const { return m_entries.Live(); }
    void Delete(Entry& ent);
    void Clear();

    // See CanvasTextAssets. The first registration of a name stays.
    static void CreateQGUIFont(std::string fontName, std::string prefabPath);
    static void CreateQGUIFontObj(std::string fontName, const GameObject* prefabObj);
    static void AddEffectSprite(std::string spriteName, std::string path);
    static void AddEffectSpriteObj(std::string spriteName, const GameObject* resObj);

    // As those of HUDText2.
    static std::string_view GetString(std::string_view s);
    static int GetInt(std::string_view s);

    int bmfontSize = 32;   // a text's scale follows its curve only below its font size divided by this

private:
    void Update(float) override;
    void Disabled() override;
    void Animate(Entry& entry);
    void Stack();

    TimedEntries<Entry> m_entries;
    int counter = 0;
};

}   // namespace ui
