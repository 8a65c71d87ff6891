/*
 * Spells a number as a row of pooled sprites and animates it until its curves end. Add picks the
 * kind by prefix, builds the row around x = 0 and starts the entry. Each Update first animates or
 * ends the entries, then stacks the rest; Stack reads the offset and the scale that Animate has
 * just written, so that order matters.
 */
#include "ui/hud/texts/hud_number.h"

#include "engine/core/log.h"
#include "engine/toolkit/widgets/ui_tools.h"

namespace ui {

namespace {

// Searched from the top for the first prefix that fits. "-HP25" shows "Reduce-", "Reduce2" and
// "Reduce5"; "damage7" has no title and shows just "Attack7".
constexpr HUDNumber::AtlasStringPair spriteNumberKinds[] = {
    {"Exp", "ExpTitle", "Exp"},         {"Money", "MoneyTitle", "Money"}, {"-HP", "Reduce-", "Reduce"},
    {"+HP", "AttackAdd+", "AttackAdd"}, {"damage", "", "Attack"},         {"crit", "CritTitle", "Crit"},
};

/// Bytes of the UTF-8 character that the text begins with.
std::size_t FirstCharacterLength(std::string_view text)
{
    // The first byte counts unseen, then every continuation byte (10xxxxxx) after it. The result
    // is at least 1, so the loop in Add moves on even through malformed text.
    std::size_t length = 1;
    while (length < text.size() && (static_cast<unsigned char>(text[length]) & 0xc0) == 0x80)
        ++length;
    return length;
}

template <class F>
void VisitShownSprites(const HUDNumber::Entry& entry, F visit)
{
    for (const Handle<UISprite>& sprite : entry.Shown()) {
        if (sprite)
            visit(*sprite);
    }
}

}   // namespace

void HUDNumber::Describe(ClassRecord<HUDNumber>& c)
{
    c.Field("scale", &HUDNumber::scale);
    c.Field("atlas", &HUDNumber::atlas);
    c.Field("offsetCurve", &HUDNumber::offsetCurve);
    c.Field("alphaCurve", &HUDNumber::alphaCurve);
    c.Field("scaleCurve", &HUDNumber::scaleCurve);
    c.Property("isVisible", &HUDNumber::isVisible);
    c.Method("Add", &HUDNumber::Add);
    c.Method("Clear", &HUDNumber::Clear);
}

void HUDNumber::Add(std::string_view content, float stayDuration)
{
    if (!IsEnabled())
        return;
    const auto* kind = std::ranges::find_if(
        spriteNumberKinds, [&](const AtlasStringPair& pair) { return content.starts_with(pair.stringPrefix); });
    // Checked before an entry begins, so wrong content leaves nothing to undo.
    if (kind == std::end(spriteNumberKinds))
        return Log::Warning("Content formate is wrong");

    Entry& entry = m_entries.Begin();
    entry.stay = FiniteOrZero(stayDuration);
    entry.offset = 0;
    entry.count = 0;
    int width = kind->atlasTitle.empty() ? 0 : AppendSprite(entry, kind->atlasTitle);
    for (content.remove_prefix(kind->stringPrefix.size()); !content.empty();) {
        const std::size_t length = FirstCharacterLength(content);
        width += AppendSprite(entry, std::string(kind->atlasPrefix).append(content.substr(0, length)));
        content.remove_prefix(length);
    }

    // Centres the row. Widths 20 and 30 start at -25 and put the sprites at -15 and 10. Halves are
    // whole numbers, so an odd width of 15 advances by only 14.
    int x = -width / 2;
    VisitShownSprites(entry, [&](UISprite& sprite) {
        const int half = sprite.Width() / 2;
        sprite.Transform().SetLocalPosition({static_cast<float>(x + half), 0, 0});
        x += 2 * half;
    });
    // The key is the time at which movement starts: born at 10 with a stay of 2 counts as 12.
    m_entries.SortInNewest([](const Entry& live) { return live.bornTime + live.stay; });
}

// Takes the next sprite of the entry's pool, and makes one only when the pool is too short or that
// sprite was destroyed.
int HUDNumber::AppendSprite(Entry& entry, std::string_view name)
{
    if (entry.count == entry.contents.size())
        entry.contents.emplace_back();
    Handle<UISprite>& sprite = entry.contents[entry.count++];
    if (!sprite)
        sprite = &UITools::AddWidget<UISprite>(Object(), ToText(counter++));
    sprite->Object().SetActive(true);
    // Hides the scale left from an earlier number until Animate sets the new one.
    sprite->Transform().SetLocalScale(Vector3::One() * SmallestTextScale);
    sprite->SetAtlas(atlas.Get());
    sprite->SetSpriteName(name);
    const Sprite* picture = sprite->AtlasSprite();
    if (!picture)
        return 0;
    auto scaled = [this](float pixels) {
        // Keeps the conversion to int defined: what isn't finite or is negative becomes 0, and
        // 10000 is the limit.
        return static_cast<int>(std::clamp(FiniteOrZero(scale * pixels), 0.0f, 1e4f));
    };
    sprite->SetDimensions(scaled(picture->Size().x), scaled(picture->Size().y));
    return sprite->Width();
}

void HUDNumber::Delete(Entry& ent)
{
    // An entry that has already ended is left alone. The sprites are only switched off and stay in
    // `contents` for reuse.
    if (m_entries.End(ent))
        VisitShownSprites(ent, [](UISprite& sprite) { sprite.Object().SetActive(false); });
}

void HUDNumber::Clear()
{
    while (isVisible())
        Delete(*m_entries.Live().front());
}

void HUDNumber::Update(float)
{
    // Read anew in each frame, so changed curves count at once. The default curves give 3, so a
    // number with a stay of 1 ends after an age of 4 seconds.
    const float lastKeyTime = std::max({offsetCurve.EndTime(), alphaCurve.EndTime(), scaleCurve.EndTime()});
    m_entries.VisitNewestFirst([&](Entry& entry) { Animate(entry, lastKeyTime); });
    Stack();
}

void HUDNumber::Animate(Entry& entry, float lastKeyTime)
{
    // Negative while the number stays: an age of 0.5 with a stay of 2 gives -1.5. The scale goes
    // by age instead, so the number pops up during its stay.
    const float moved = entry.Age() - entry.stay;
    if (moved > lastKeyTime)
        return Delete(entry);
    entry.offset = FiniteOrZero(offsetCurve.Evaluate(moved));
    const float alpha = alphaCurve.Evaluate(moved);
    const float size = std::max(FiniteOrZero(scaleCurve.Evaluate(entry.Age())), SmallestTextScale);
    VisitShownSprites(entry, [&](UISprite& sprite) {
        sprite.SetAlpha(alpha);
        sprite.Transform().SetLocalScale(Vector3::One() * size);
        sprite.SetEnabled(true);
    });
}

// Sets heights from the newest up; x stays as Add laid it out. With `scale` 20 and full size,
// offsets 0, 12 and 50 give heights 0, 20 and 50: an older number is pushed up by those below, but
// never pulled down.
void HUDNumber::Stack()
{
    float height = 0;
    m_entries.VisitNewestFirst([&](const Entry& entry) {
        const UISprite* first = entry.count > 0 ? entry.contents.front().Get() : nullptr;
        if (!first)
            return;
        height = std::max(height, entry.offset);
        VisitShownSprites(entry, [&](UISprite& sprite) {
            sprite.Transform().SetLocalPosition({sprite.Transform().LocalPosition().x, height, 0});
        });
        height += static_cast<float>(Round(FiniteOrZero(first->Transform().LocalScale().y * scale)));
    });
}

void HUDNumber::Disabled()
{
    // The entries stay live; Animate switches their sprites on again at the next update.
    for (const auto& entry : m_entries.Live())
        VisitShownSprites(*entry, [](UISprite& sprite) { sprite.SetEnabled(false); });
}

}   // namespace ui
