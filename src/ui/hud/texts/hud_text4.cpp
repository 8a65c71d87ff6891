/*
 * Shows texts that move away from points of the world, and scales and fades them by two curves
 * over their life. Add fills a pooled entry and leaves it invisible. Each Update runs Animate for
 * the live entries and then Stack, in this order because stacking needs the offsets and scales of
 * the same frame. Fonts and sprites come by name from a store that all HUDText4 share.
 */
#include "ui/hud/texts/hud_text4.h"

#include "engine/core/log.h"
#include "ui/hud/plates/pate_text.h"
#include "ui/hud/texts/hud_text2.h"

namespace ui {

namespace {

constexpr float canvasTextDrop = 0.7f;   // times the upward speed and the square of the age

struct CurveTextStatics
{
    // Over the share of its life that a text has lived.
    const Curve alphaTemplateCurve{{{0.3f, 1}, {0.31f, 1}, {0.7f, 0}}};
    const Curve scaleTemplateCurve{{{0, 0.2f}, {0.1f, 2.5f}, {0.15f, 1}, {1, 0.5f}}};
    CanvasTextAssets assets;
};

CurveTextStatics& CurveTexts()
{
    static auto& statics = *new CurveTextStatics;
    return statics;
}

// Animate repeats this in each frame, so a text keeps to its world point while the camera moves.
// With the camera gone, the root stays where it was.
void PlaceTextRoot(const HUDText4::Entry& entry)
{
    const HudCameras& cameras = QGUIPateTextComponent::settings;
    if (!cameras.IsCameraGone())
        cameras.PlaceFlat(entry.root->Transform(), cameras.Game().WorldToViewport(entry.hud_pos));
}

}   // namespace

void HUDText4::Describe(ClassRecord<HUDText4>& c)
{
    c.Field("bmfontSize", &HUDText4::bmfontSize).Hidden();
    c.Property("isVisible", &HUDText4::isVisible);
    c.Method("Add", &HUDText4::Add);
    c.Method("Clear", &HUDText4::Clear);
    c.Static("CreateQGUIFont", &CreateQGUIFont);
    c.Static("CreateQGUIFontObj", &CreateQGUIFontObj);
    c.Static("AddEffectSprite", &AddEffectSprite);
    c.Static("AddEffectSpriteObj", &AddEffectSpriteObj);
}

void HUDText4::CreateQGUIFont(std::string fontName, std::string prefabPath)
{
    CurveTexts().assets.LoadFont(std::move(fontName), std::move(prefabPath));
}

void HUDText4::CreateQGUIFontObj(std::string fontName, const GameObject* prefabObj)
{
    CurveTexts().assets.AddFont(fontName, prefabObj);
}

void HUDText4::AddEffectSprite(std::string spriteName, std::string path)
{
    CurveTexts().assets.LoadSprite(std::move(spriteName), std::move(path));
}

void HUDText4::AddEffectSpriteObj(std::string spriteName, const GameObject* resObj)
{
    CurveTexts().assets.AddSprite(spriteName, resObj);
}

std::string_view HUDText4::GetString(std::string_view s)
{
    return HUDText2::GetString(s);
}

int HUDText4::GetInt(std::string_view s)
{
    return HUDText2::GetInt(s);
}

void HUDText4::Add(std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
                   const Vector3& velocity, bool useGravity, std::string_view effectName, bool isCrit,
                   const Vector3& offset)
{
    if (!IsEnabled())
        return;
    // Comes before an entry is taken, so that a throw here leaves no half-filled text among the
    // live ones.
    QGUIPateTextComponent::settings.Require();
    Entry& entry = BeginCanvasText(m_entries, Object(), counter);
    entry.liftTime = FiniteOrZero(lifeTime);
    entry.moveSpeed = velocity;
    entry.useGravity = useGravity;
    // This is the way moved from the world point, not the parameter of the same name. A reused
    // entry still has its old value.
    entry.offset = {};
    entry.hud_pos = offset;
    PlaceTextRoot(entry);
    entry.animRoot->SetActive(true);
    entry.Dress(CurveTexts().assets, fontName, fontSize, effectName, isCrit);
    entry.animRoot->Transform().SetLocalScale(Vector3::One() * SmallestTextScale);
    entry.canvasGroup->SetAlpha(0);
    entry.label->SetText(text);
}

void HUDText4::Delete(Entry& ent)
{
    if (m_entries.End(ent) && ent.animRoot)
        ent.animRoot->SetActive(false);
}

void HUDText4::Clear()
{
    while (isVisible())
        Delete(*m_entries.Live().front());
}

void HUDText4::Update(float)
{
    m_entries.VisitNewestFirst([this](Entry& entry) { Animate(entry); });
    Stack();
}

void HUDText4::Animate(Entry& entry)
{
    if (!entry.IsWhole())
        return Delete(entry);
    PlaceTextRoot(entry);
    const float t = entry.Age();
    // With gravity the rise peaks at about 0.71 seconds and is back at 0 after about 1.43. At an
    // age of 1 second and a speed of 100 it gives 30 units, against 100 without gravity.
    const float rise = entry.useGravity ? t - canvasTextDrop * t * t : t;
    entry.offset = {FiniteOrZero(entry.moveSpeed.x * t), FiniteOrZero(entry.moveSpeed.y * rise), 0};

    // A life of 0 counts as fully lived, which avoids a division by zero. The clamp covers the
    // slightly negative age of the first frame.
    const float lived = entry.liftTime > 0 ? Clamp01(t / entry.liftTime) : 1;
    entry.canvasGroup->SetAlpha(CurveTexts().alphaTemplateCurve.Evaluate(lived));
    const float scale = std::max(CurveTexts().scaleTemplateCurve.Evaluate(lived), SmallestTextScale);
    // For font size 48 and bmfontSize 32 the limit is 1.5; while the curve is at or above it, the
    // group keeps its last scale. The casts keep the fraction, as integers would give 1.
    if (scale < static_cast<float>(entry.label->Settings().fontSize) / static_cast<float>(bmfontSize))
        entry.animRoot->Transform().SetLocalScale(Vector3::One() * scale);
    if (t <= entry.liftTime)
        return entry.animRoot->SetActive(true);

    // The callback may clear this text and add another that gets the same entry. Begin raises life
    // then, so the new text isn't deleted below.
    const std::uint32_t life = entry.life;
    if (const OnEntryDisappear2 cb = std::exchange(entry.cb, nullptr))
        RunLogged([&] { cb(Vector3(entry.label->Transform().LocalPosition())); });
    if (entry.life == life)
        Delete(entry);
}

// If the newest text has font size 40 and scale 0.5, it adds 20, and the next older one stands 20
// above its own offset. Those with canOverlapped are neither raised nor add height.
void HUDText4::Stack()
{
    float height = 0;
    m_entries.VisitNewestFirst([&](const Entry& entry) {
        if (!entry.IsWhole())
            return;
        engine::Transform& group = entry.animRoot->Transform();
        if (entry.canOverlapped)
            return group.SetLocalPosition(entry.offset);
        entry.animTransform->SetAnchoredPosition({entry.offset.x, height + entry.offset.y});
        height +=
            static_cast<float>(Round(group.LocalScale().y * static_cast<float>(entry.label->Settings().fontSize)));
    });
}

void HUDText4::Disabled()
{
    // Entries are switched off but not ended. Their age goes on, and the next Update shows again
    // those with time left.
    m_entries.VisitNewestFirst(
        [this](Entry& entry) { entry.animRoot ? entry.animRoot->SetActive(false) : Delete(entry); });
}

}   // namespace ui
