/*
 * Shows short texts as pooled labels that move, fade and end by their age. Both forms of Add go
 * through Show and differ in font, curves and callback. Each Update first animates the entries,
 * which may end some and run callbacks, and then stacks those that are left by the offsets just
 * computed. Registered fonts and default curves are shared by all instances, the labels belong to
 * one.
 */
#include "ui/hud/texts/hud_text2.h"

#include "engine/core/log.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "resources/loading/resource_manager.h"
#include "ui/hud/texts/registered_names.h"

namespace ui {

namespace {

constexpr float labelGravity = 100;   // units times the square of the age

struct LabelTextStatics
{
    const Curve alphaCurve{{{0.5f, 1}, {1, 0}}};
    const Curve scaleCurve{{{0, 0.1f}, {0.25f, 1}}};
    RegisteredNames<Handle<UIFont>> mFontsMap;
    Handle<GameObject> FontsRoot;
};

// Made at the first call and never destroyed, so no destructor of it runs while the program exits.
LabelTextStatics& LabelTexts()
{
    static auto& statics = *new LabelTextStatics;
    return statics;
}

void RegisterToolkitFont(const std::string& fontName, const std::string& prefabPath, const AssetRef<Asset>& asset)
{
    const GameObject* source = Template::RootOf(asset);
    if (!source)
        return Log::Warning("Failed to load Font " + fontName);
    // Made on first need, and again if the object was destroyed in the meantime.
    Handle<GameObject>& root = LabelTexts().FontsRoot;
    if (!root)
        root = &GameObject::Create("FontsRoot");
    GameObject& instance = Instantiate(*source, root.Get());
    auto* font = instance.Get<UIFont>();
    // A copy without a font, or one that the map refuses, has no further use and would otherwise
    // stay below the root.
    if (!font || !LabelTexts().mFontsMap.Add(fontName, font))
        Destroy(&instance);
    // Only tests the pointer, as its object may just have been given to Destroy. A refused name
    // gets no warning.
    if (!font)
        Log::Warning("The font prefab " + prefabPath + " has no UIFont Component");
}

}   // namespace

void HUDText2::Describe(ClassRecord<HUDText2>& c)
{
    c.Property("isVisible", &HUDText2::isVisible);
    c.Method("Add",
             Overload<std::string_view, std::string_view, int, float, const Vector3&, bool, bool>(&HUDText2::Add));
    c.Method("Clear", &HUDText2::Clear);
    c.Static("CreateKGUIFont", &CreateKGUIFont);
}

void HUDText2::CreateKGUIFont(std::string fontName, std::string prefabPath)
{
    resources::ResourceManager::AsyncLoadResourceAndCleanUp(
        prefabPath, false, false,
        [fontName, prefabPath](const AssetRef<Asset>& asset) { RegisterToolkitFont(fontName, prefabPath, asset); });
}

// Begins an entry and prepares its label, but leaves font, curves and callback to the caller,
// because a reused entry can still hold those of its last text.
HUDText2::Entry& HUDText2::Show(std::string_view text, int fontSize, float lifeTime, const Vector3& velocity,
                                bool useGravity, bool canOverlapped)
{
    Entry& entry = m_entries.Begin();
    entry.liftTime = FiniteOrZero(lifeTime);
    entry.moveSpeed = velocity;
    entry.useGravity = useGravity;
    entry.canOverlapped = canOverlapped;
    if (entry.label) {
        // The depth from its last use may lie below that of labels made since.
        entry.label->SetDepth(UITools::NextDepth(Object()));
        entry.label->Object().SetActive(true);
    } else {
        entry.label = &UITools::AddWidget<UILabel>(Object(), ToText(counter++));
        entry.label->SetOverflow(LabelOverflow::ResizeFreely);
        entry.label->Transform().SetLocalScale(Vector3::One() * SmallestTextScale);
    }
    entry.label->SetFontSize(fontSize);
    // Transparent until Animate sets the alpha, so the text isn't seen before it has its place and
    // scale.
    entry.label->SetColor({1, 1, 1, 0});
    entry.label->SetText(text);
    return entry;
}

void HUDText2::Add(std::string_view text, std::string_view fontName, int fontSize, float lifeTime,
                   const Vector3& velocity, bool useGravity, bool canOverlapped)
{
    if (!IsEnabled())
        return;
    Entry& entry = Show(text, fontSize, lifeTime, velocity, useGravity, canOverlapped);
    // An earlier text in this entry may have brought its own curves; without them the defaults
    // apply.
    entry.alphaCurve = entry.scaleCurve = std::nullopt;
    if (UIFont* font = LabelTexts().mFontsMap.Find(fontName))
        entry.label->SetBitmapFont(font);
}

void HUDText2::Add(std::string_view text, UIAtlas* atlas, std::string_view spritrName, const TextAsset* data,
                   int fontSize, float lifeTime, const Vector3& velocity, bool useGravity, bool canOverlapped,
                   const Curve* alphaCurve, const Curve* scaleCurve, OnEntryDisappear cb)
{
    if (!IsEnabled())
        return;
    Entry& entry = Show(text, fontSize, lifeTime, velocity, useGravity, canOverlapped);
    if (alphaCurve)
        entry.alphaCurve = *alphaCurve;
    if (scaleCurve)
        entry.scaleCurve = *scaleCurve;
    entry.cb = std::move(cb);

    // The label's own: a registered font is never written to.
    auto& font = entry.label->Object().GetOrAdd<UIFont>();
    entry.label->SetBitmapFont(&font);
    // Spares reading the description again for each text. The description itself isn't compared,
    // so new data under the same atlas and sprite name isn't read.
    if (font.atlas.Get() == atlas && font.spriteName == spritrName)
        return;
    font.atlas = atlas;
    font.spriteName = spritrName;
    ImportFontData(font.bmFont, data ? std::string_view(data->text) : "");
    // Last, when atlas, name and glyphs are all in place.
    font.MarkAsChanged();
}

void HUDText2::Delete(Entry& ent)
{
    if (!m_entries.End(ent))
        return;
    // Releases what the callback holds now instead of at the next use of the entry.
    ent.cb = nullptr;
    if (ent.label)
        ent.label->Object().SetActive(false);
}

void HUDText2::Clear()
{
    while (isVisible())
        Delete(*m_entries.Live().front());
}

void HUDText2::Update(float)
{
    m_entries.VisitNewestFirst([this](Entry& entry) { Animate(entry); });
    Stack();
}

void HUDText2::Animate(Entry& entry)
{
    UILabel* label = entry.label.Get();
    // The label was destroyed from outside. The text ends without its callback, which would need
    // the label's position.
    if (!label)
        return Delete(entry);
    const float t = entry.Age();
    // A vertical speed of 100 with gravity gives 50 - 25 = 25 after 0.5 s, and 0 after 1 s.
    entry.offset = {FiniteOrZero(entry.moveSpeed.x * t),
                    FiniteOrZero(entry.moveSpeed.y * t - (entry.useGravity ? labelGravity * t * t : 0)), 0};
    label->SetAlpha((entry.alphaCurve ? *entry.alphaCurve : LabelTexts().alphaCurve).Evaluate(t));
    const float scale = FiniteOrZero((entry.scaleCurve ? *entry.scaleCurve : LabelTexts().scaleCurve).Evaluate(t));
    label->Transform().SetLocalScale(Vector3::One() * std::max(scale, SmallestTextScale));
    if (t <= entry.liftTime)
        return label->SetEnabled(IsEnabled());   // a callback may have switched this off

    // The callback can delete this entry, or add a text that takes it over. A changed `life` shows
    // that, and the Delete below then spares the new text.
    const std::uint32_t life = entry.life;
    // Taken out of the entry first, so it runs once at most, and a Delete from inside it can't
    // destroy the function while it runs.
    if (const OnEntryDisappear cb = std::exchange(entry.cb, nullptr))
        RunLogged([&] { cb(Vector3(label->Transform().LocalPosition())); });
    if (entry.life == life)
        Delete(entry);
}

// Each stacked text lifts the older stacked ones by one and a half times its font size. Sizes 20
// and 30 put the second text at 30 and a third at 75, each plus its own offset. Texts that may
// overlap neither get nor add height.
void HUDText2::Stack()
{
    float height = 0;
    m_entries.VisitNewestFirst([&](const Entry& entry) {
        if (!entry.label)
            return;
        entry.label->Transform().SetLocalPosition(entry.offset + Vector3{0, entry.canOverlapped ? 0 : height, 0});
        if (!entry.canOverlapped)
            height += static_cast<float>(Round(1.5 * entry.label->FontSize()));
    });
}

void HUDText2::Disabled()
{
    // Hides the labels but keeps the entries, whose age runs on. Entries that lost their label end
    // here, without a callback.
    m_entries.VisitNewestFirst([this](Entry& entry) { entry.label ? entry.label->SetEnabled(false) : Delete(entry); });
}

}   // namespace ui
