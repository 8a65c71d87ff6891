#pragma once

#include "engine/maths/curve.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "ui/hud/texts/timed_entries.h"

namespace ui {

using namespace engine;

/// Numbers made of an atlas's sprites, which rise from its object and fade in real time.
class HUDNumber final : public Component
{
public:
    static void Describe(ClassRecord<HUDNumber>& c);

    /// A kind of number: "Exp120" shows the sprites "ExpTitle", "Exp1", "Exp2" and "Exp0".
    struct AtlasStringPair
    {
        std::string_view stringPrefix;   // what the content begins with
        std::string_view atlasTitle;     // the first sprite; may be empty
        std::string_view atlasPrefix;    // with a character of the rest, the name of its sprite
    };

    struct Entry : TimedEntry
    {
        std::span<const Handle<UISprite>> Shown() const { return std::span(contents).first(count); }

        float stay = 0;     // seconds before it begins to move and fade
        float offset = 0;   // its height in this frame
        std::vector<Handle<UISprite>> contents;
        std::size_t count = 0;   // of those in use; the others wait, inactive, for a longer number
    };

    /// `content` begins with "Exp", "Money", "-HP", "+HP", "damage" or "crit"; anything else is a warning. Does nothing
    /// while the component's own flag is off.
    void Add(std::string_view content, float stayDuration);
    bool isVisible() const { return !m_entries.Live().empty(); }
    void Delete(Entry& ent);
    void Clear();

    float scale = 1;   // units for a pixel of the sprites
    KeptComponent<UIAtlas> atlas;
    // Over the seconds since it began to move. A number ends with the longest of the three.
    Curve offsetCurve{{{0, 0}, {3, 40}}};
    Curve alphaCurve{{{1, 1}, {3, 0}}};
    Curve scaleCurve{{{0, 0}, {0.25f, 1}}};   // over its age

private:
    void Update(float) override;
    void Disabled() override;
    /// Returns its width; 0 when the atlas has no such sprite.
    int AppendSprite(Entry& entry, std::string_view name);
    void Animate(Entry& entry, float lastKeyTime);
    void Stack();

    TimedEntries<Entry> m_entries;
    int counter = 0;   // of the sprites made; names them
};

}   // namespace ui
