#pragma once

#include "engine/assets/text_asset.h"
#include "engine/maths/curve.h"
#include "engine/toolkit/widgets/ui_label.h"
#include "ui/hud/texts/timed_entries.h"

namespace ui {

using namespace engine;

/// Short texts that rise from its object and fade, in real time, as pooled labels of the toolkit. A text either keeps
/// to its own path, or is stacked above the newer ones.
class HUDText2 final : public Component
{
public:
    static void Describe(ClassRecord<HUDText2>& c);

    /// Gets the label's local position at the end of its life.
    using OnEntryDisappear = std::function<void(Vector3)>;

    struct Entry : TimedEntry
    {
        Handle<UILabel> label;
        Vector3 offset;       // of this frame
        float liftTime = 0;   // seconds that it lives
        Vector3 moveSpeed;    // units a second
        bool useGravity = false;
        bool canOverlapped = false;   // off: it is stacked
        // Over its age in seconds. None: it pops up within 0.25 s, and fades from 0.5 to 1 s.
        std::optional<Curve> alphaCurve;
        std::optional<Curve> scaleCurve;
        OnEntryDisappear cb;
    };

    // Both do nothing while the component's own flag is off.

    /// In a registered font; without one of that name the label keeps the font that it had.
    void Add(std::string_view text, std::string_view fontName, int fontSize, float lifeTime, const Vector3& velocity,
             bool useGravity, bool canOverlapped);
    /// In the bitmap font of a sprite and its description. A null curve keeps the one that the entry had.
    void Add(std::string_view text, UIAtlas* atlas, std::string_view spritrName, const TextAsset* data, int fontSize,
             float lifeTime, const Vector3& velocity, bool useGravity, bool canOverlapped, const Curve* alphaCurve,
             const Curve* scaleCurve, OnEntryDisappear cb);

    bool isVisible() const { return !m_entries.Live().empty(); }
    /// Oldest first.
    std::span<const std::unique_ptr<Entry>> Entries() const { return m_entries.Live(); }
    /// These two call no callback.
    void Delete(Entry& ent);
    void Clear();

    /// Loads a template with a UIFont in the background, and registers a copy of it below the object "FontsRoot".
    static void CreateKGUIFont(std::string fontName, std::string prefabPath);

    /// Reads the text form of the AngelCode BMFont format, whose values it takes by position. An error is logged and
    /// ends the reading; what was read until then stays.
    static void ImportFontData(BMFont& font, std::string_view bytes);
    /// What stands behind the first "=" of a piece; "" without one.
    static std::string_view GetString(std::string_view s);
    /// The same as a number; 0 when it is none.
    static int GetInt(std::string_view s);

private:
    void Update(float) override;
    void Disabled() override;
    Entry& Show(std::string_view text, int fontSize, float lifeTime, const Vector3& velocity, bool useGravity,
                bool canOverlapped);
    void Animate(Entry& entry);
    void Stack();

    TimedEntries<Entry> m_entries;
    int counter = 0;   // of the labels made; names them
};

}   // namespace ui
