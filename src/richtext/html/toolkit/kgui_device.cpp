/*
 * Draws the laid-out parts of an HTML text as objects of the UI toolkit: labels for text, sprites
 * for pictures and fills, and plain objects for embedded ones. KGUIDevice makes the fonts, images
 * and game objects, and keeps the fonts and images for later calls. A draw finds its parent, the
 * root, as a Handle<Transform> in userData and places its child there by the middle of the
 * rectangle. Drawing and measuring also read the shared KGUIHTML::current, so its settings must be
 * in place before either.
 */
#include "richtext/html/toolkit/kgui_device.h"

#include "engine/assets/resources.h"
#include "engine/assets/template.h"
#include "engine/core/log.h"
#include "engine/files/text_pieces.h"
#include "engine/physics/colliders.h"
#include "engine/text/utf16.h"
#include "engine/toolkit/controls/ui_button.h"
#include "engine/toolkit/controls/ui_button_message.h"
#include "engine/toolkit/widgets/ui_sprite.h"
#include "engine/toolkit/widgets/ui_tools.h"
#include "richtext/html/toolkit/kgui_html.h"
#include "ui/controls/toolkit/ui_button_color_ext.h"

#include <chrono>
#include <ctime>

namespace richtext {

namespace {

Color ToEngineColor(HtColor color)
{
    return ToColor(Color32{color.R, color.G, color.B, color.A});
}

// Null when userData is empty or holds another type, or when the handle itself is empty. The
// pointer form of any_cast reports a wrong type as null instead of throwing.
GameObject* FindRoot(const std::any& userData)
{
    const auto* root = std::any_cast<Handle<Transform>>(&userData);
    return root && *root ? &(*root)->Object() : nullptr;
}

GameObject* RequireRoot(const std::any& userData)
{
    GameObject* root = FindRoot(userData);
    if (!root)
        HtEngine::Log(HtLogLevel::Error, "Can't draw without root.");
    return root;
}

/// Of the rectangle's middle; the toolkit's y grows upwards.
Vector3 PositionOf(const HtRect& rect, float z)
{
    // The halves are whole numbers: X 10 and Width 25 give 10 + 12 = 22, and Y 20 and Height 30
    // give 20 + 15 = 35, which becomes -35.
    return {static_cast<float>(SaturatedSum(rect.X, rect.Width / 2)),
            -static_cast<float>(SaturatedSum(rect.Y, rect.Height / 2)), z};
}

template <class T>
T& AddWidgetAt(GameObject& root, std::string_view name, const HtRect& rect, float z, HtColor color)
{
    GameObject& object = UITools::AddChild(root, std::string(name));
    object.Transform().SetLocalPosition(PositionOf(rect, z));
    T& widget = object.Add<T>();
    widget.SetDepth(KGUIHTML::current.depth);
    widget.SetColor(ToEngineColor(color));
    return widget;
}

/// A trigger box that sends `message` to `target` when it is clicked.
void MakeClickable(GameObject& object, const Vector3& size, GameObject& target, const std::string& message)
{
    auto& box = object.Add<BoxCollider>();
    box.isTrigger = true;
    box.SetCenter({0, 0, -0.25f});
    box.SetSize(size);
    auto& sender = object.Add<UIButtonMessage>();
    sender.target = &target;
    sender.functionName = message;
}

/// Returns its Feedback, which has the colours of a link.
template <class Feedback>
Feedback& MakeLink(UIWidget& widget, GameObject& root, const HtmlLink& link, std::shared_ptr<const HtSpan> span)
{
    // The click box and the pressed colour are taken from the widget as it is now, so callers must
    // set its size and colour first.
    GameObject& object = widget.Object();
    MakeClickable(object, {static_cast<float>(widget.Width()), static_cast<float>(widget.Height()), 1}, root,
                  HtEngine::LinkFunctionName);
    auto& linkText = object.Add<KGUILinkText>();
    // Only the part before the first "#" is kept: "item5#red" gives "item5". Without a "#", find
    // returns npos and substr takes the whole text.
    linkText.linkText = link.linkText.substr(0, link.linkText.find('#'));
    linkText.span = std::move(span);

    // The pressed colour is a multiple of the widget's own: with a factor of 0.5, (0.8, 0.4, 0.2)
    // becomes (0.4, 0.2, 0.1). Alpha is left out, so the link doesn't turn more transparent.
    const Color color = widget.GetColor();
    const float factor = HtEngine::LinkPressedFactor;
    auto& feedback = object.GetOrAdd<Feedback>();
    feedback.hover = ToEngineColor(HtEngine::LinkHoverColor);
    feedback.pressed = {color.r * factor, color.g * factor, color.b * factor, color.a};
    feedback.duration = 0;
    return feedback;
}

/// The labels of a link light up together.
void JoinLinkLabels(HtmlLink& link, ui::UIButtonColorExt& added)
{
    using Label = Handle<ui::UIButtonColorExt>;
    const Label* last = std::any_cast<Label>(&link.labelList);
    // labelList holds the label of this link that was drawn last. The first label finds none and
    // joins itself; each later one joins its predecessor and then takes its place in labelList,
    // which makes a chain in drawing order.
    added.Join(last && *last ? **last : added);
    link.labelList = Label(&added);
}

/// Null unless the asset is a template with a T.
template <class T>
T* ComponentOf(const AssetRef<Asset>& asset)
{
    const GameObject* root = Template::RootOf(asset);
    return root ? root->Get<T>() : nullptr;
}

/// Null, which draws as the built-in font, when there is none.
AssetRef<Font> LoadFace(const std::string& face)
{
    // The face "default" means the font from the settings if there is one, else the built-in font,
    // unless a loader is registered; then the loader is asked for "default" like for any other
    // face. The loader gets the bare face, while Resources gets it with "fonts/" in front.
    if (face == "default" && KGUIHTML::current.defaultFont)
        return KGUIHTML::current.defaultFont.Get();
    if (face == "default" && !HtEngine::m_loadRes)
        return &Font::Default();
    const AssetRef<Asset> loaded = HtEngine::m_loadRes ? HtEngine::m_loadRes(face) : Resources::Load("fonts/" + face);
    const UIFont* holder = ComponentOf<UIFont>(loaded);
    // The asset may be a template with a UIFont, whose dynamicFont is used, or a font itself. A
    // UIFont without a dynamicFont counts as a failure, and the asset isn't tried as a font then.
    const AssetRef<Font> font = holder ? holder->dynamicFont.Get() : dynamic_cast<Font*>(loaded.Get());
    if (!font) {
        Log::Warning("could't load resource " + face);
        Log::Error("Could not load font: " + face);
    }
    return font;
}

// Measures and draws with one font asset in one style. m_font may be null, so LineSpacing goes
// through OrDefault before it asks for a height.
class KGUIFont final : public HtFont
{
public:
    explicit KGUIFont(const HtFontStyle& style) : HtFont(style), m_font(LoadFace(Face))
    {
        // The width of a blank is found as a difference: if " ." measures 9 and "." measures 4, it
        // is 5. This needs m_font, which is loaded in the initializer list.
        whiteSize = Measure(u" .").Width - Measure(u".").Width;
    }

    int LineSpacing() override
    {
        return SaturatedSum(Narrow<int>(Font::OrDefault(m_font.Get()).LineHeight(Size)), SpacingY);
    }
    int WhiteSize() override { return whiteSize; }

    HtSize Measure(std::u16string_view text) override
    {
        // The density is the inverse of the root's adjustment: 2 units to a pixel give 0.5.
        // Without a root it is 1.
        const UIRoot* root = KGUIHTML::current.root.Get();
        const Vector2 size =
            UILabel::Measure(LabelText(text), {.font = m_font.Get(),
                                               .fontSize = Size,
                                               .fontStyle = Style(),
                                               .spacingX = SpacingX,
                                               .spacingY = SpacingY,
                                               .pixelDensity = root ? 1 / root->PixelSizeAdjustment() : 1});
        return {Narrow<int>(size.x), Narrow<int>(size.y)};
    }

    void Draw(const HtText& text, const std::any& userData) override
    {
        // Effect copies of a text are passed over without an error, because the label draws its
        // own shadow or outline, which SetEffect turns on.
        GameObject* root = text.isEffect ? nullptr : RequireRoot(userData);
        if (!root)
            return;
        auto& label = AddWidgetAt<UILabel>(*root, text.id.empty() ? "label" : text.id, text.rect, 0, text.color);
        label.SetTrueTypeFont(m_font);
        label.SetFontSize(Size);
        label.SetFontStyle(Style());
        label.SetSpacingX(SpacingX);
        label.SetSpacingY(SpacingY);
        SetEffect(label, text.effect);
        SetFrame(label, text.rect);
        label.SetText(LabelText(text.text));
        label.MakePixelPerfect();
        if (text.link && !text.link->linkText.empty())
            JoinLinkLabels(*text.link, MakeLink<ui::UIButtonColorExt>(label, *root, *text.link, text.span));
    }

private:
    // Gives 0 for plain, 1 for bold, 2 for italic and 3 for both; the cast relies on FontStyle
    // being numbered that way.
    FontStyle Style() const { return static_cast<FontStyle>(Bold + 2 * Italic); }

    /// With each backslash doubled, since a label takes a single one for an escape. Valid until the next call.
    std::string_view LabelText(std::u16string_view text)
    {
        // Measure and Draw both pass their text through here, so what is measured has the same
        // escapes as what is drawn. The buffer is a member, so its memory is used again from call
        // to call.
        m_labelText.clear();
        for (std::size_t at; (at = text.find('\\')) != text.npos; text.remove_prefix(at + 1)) {
            AppendUtf8(m_labelText, text.substr(0, at));
            m_labelText += "\\\\";
        }
        AppendUtf8(m_labelText, text);
        return m_labelText;
    }

    static void SetEffect(UILabel& label, const HtEffect& effect)
    {
        if (effect.Effect == DrawTextEffect::None)
            return;
        // Whatever is neither None nor Shadow is drawn as an outline.
        label.SetEffectStyle(effect.Effect == DrawTextEffect::Shadow ? LabelEffect::Shadow : LabelEffect::Outline);
        label.SetEffectColor(ToEngineColor(effect.EffectColor));
        label.SetEffectDistance(Vector2::One() * static_cast<float>(effect.EffectAmount));
    }

    static void SetFrame(UILabel& label, const HtRect& rect)
    {
        const KGUIHTML::Settings& settings = KGUIHTML::current;
        // With a margin: glyphs that are made for the screen's pixels needn't add up to what was measured.
        const bool hasMargin =
            settings.labelOverflow == LabelOverflow::ShrinkContent && settings.labelCrispness != LabelCrispness::Never;
        // Adds a twentieth of the length, but at least 1, because the division gives 0 for short
        // sides: 100 becomes 105, and 18 becomes 19.
        auto side = [&](int length) { return hasMargin ? SaturatedSum(length, std::max(1, length / 20)) : 0; };
        label.SetDimensions(side(rect.Width), side(rect.Height));
        label.SetOverflow(settings.labelOverflow);
        label.SetCrispness(settings.labelCrispness);
    }

    AssetRef<Font> m_font;
    std::string m_labelText;
    int whiteSize = 0;
};

/// The time of day at which it is drawn.
class KGUIClock final : public HtImage
{
public:
    explicit KGUIClock(HtFontRef font) : timeFont(std::move(font)) {}
    int Width() override { return 120; }
    int Height() override { return 20; }

    void Draw(std::string_view, const HtRect& rect, HtColor color, HtmlLink* link, const std::any& userData) override
    {
        using namespace std::chrono;
        const auto now = duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
        // The whole seconds go through localtime_r for the local time, and the remainder gives the
        // last three digits: 3723045 milliseconds are 3723 seconds and 045.
        const std::time_t seconds = now / 1000;
        std::tm local{};
        localtime_r(&seconds, &local);
        char text[48];
        std::snprintf(text, sizeof(text), "%02d:%02d:%02d.%03d", local.tm_hour, local.tm_min, local.tm_sec,
                      static_cast<int>(now % 1000));
        timeFont->Draw({.id = "time", .rect = rect, .color = color, .text = ToUtf16(text), .link = link}, userData);
    }

private:
    HtFontRef timeFont;
};

class KGUIImage final : public HtImage
{
public:
    KGUIImage(std::string_view src, int fps, bool snap) : FPS(fps), PixelSnap(snap)
    {
        // The last colon parts the atlas from the sprite: "ui/icons:coin" gives the path
        // "ui/icons" and the name "coin". Without a colon the path is empty, and npos + 1 wraps to
        // 0, so the whole src becomes the name and no atlas is loaded.
        const std::size_t colon = src.rfind(':');
        const std::string path(src.substr(0, colon == src.npos ? 0 : colon));
        spriteName = src.substr(colon + 1);
        if (!path.empty()) {
            const AssetRef<Asset> loaded = HtEngine::m_loadRes ? HtEngine::m_loadRes(path) : Resources::Load(path);
            uiAtlas = ComponentOf<UIAtlas>(loaded);
        }
        // Without an atlas or a matching sprite, m_size keeps its 1 by 1. Layout then still gets a
        // size that isn't zero.
        if (!uiAtlas.Get())
            HtEngine::Log(HtLogLevel::Warning, "Could not load html image atlas from {0}:{1}", path, spriteName);
        else if (const Sprite* sprite = IsAnim() ? FirstFrame() : uiAtlas.Get()->GetSprite(spriteName))
            m_size = {Narrow<int>(sprite->rect.width), Narrow<int>(sprite->rect.height)};
    }

    int Width() override { return m_size.Width; }
    int Height() override { return m_size.Height; }

    void Draw(std::string_view id, const HtRect& rect, HtColor color, HtmlLink* link, const std::any& userData) override
    {
        // A missing atlas was already reported by the constructor, so it ends the draw before the
        // root is asked for and a second message is logged.
        GameObject* root = uiAtlas.Get() ? RequireRoot(userData) : nullptr;
        if (!root)
            return;
        auto& sprite = AddWidgetAt<UISprite>(*root, id.empty() ? "image" : id, rect, -1, color);
        sprite.SetAtlas(uiAtlas.Get());
        sprite.SetDimensions(std::max(rect.Width, 1), std::max(rect.Height, 1));
        if (IsAnim()) {
            auto& animation = sprite.Object().Add<UISpriteAnimation>();
            animation.framesPerSecond = FPS;
            animation.snap = PixelSnap;
            // The same prefix that FirstFrame searches with, so the size given to layout comes
            // from one of the frames that are played.
            animation.SetNamePrefix(spriteName);
            animation.ResetToBeginning();
        } else {
            sprite.SetSpriteName(spriteName);
            sprite.MakePixelPerfect();
        }
        if (link && !link->linkText.empty()) {
            // A picture gets a feedback of its own that tints only this sprite. It isn't joined to
            // the labels of the link, so they don't light up together with it.
            MakeLink<UIButtonColor>(sprite, *root, *link, nullptr).tweenTarget = &sprite.Object();
            sprite.autoResizeBoxCollider = true;
        }
    }

private:
    // A rate of 0 still makes an animation; only a negative one means a still picture.
    bool IsAnim() const { return FPS >= 0; }
    const Sprite* FirstFrame() const
    {
        // Takes the first match in the order of the list, which needn't be the frame with the
        // lowest number. The prefix "coin" matches "coin_01", but "coins" too.
        for (const auto& sprite : uiAtlas.Get()->SpriteList()) {
            if (sprite && UIAtlas::NameOf(*sprite).starts_with(spriteName))
                return sprite.Get();
        }
        return nullptr;
    }

    KeptComponent<UIAtlas> uiAtlas;
    std::string spriteName;   // of an animation: what the names of its frames begin with
    int FPS;
    bool PixelSnap;
    HtSize m_size{1, 1};
};

class KGUIGameObject final : public HtGameObject
{
public:
    KGUIGameObject(std::string_view command, bool hasBoxCollider) : _command(command), _hasboxcollider(hasBoxCollider)
    {}

    void Draw(std::string_view id, const HtRect& rect, const std::any& userData) override
    {
        GameObject* root = FindRoot(userData);
        if (!root)
            return;
        // Only an object with an id, under a root that has a KGUIHTML, can be found again at a
        // later draw. Otherwise keeper is null and each draw adds a new object.
        KGUIHTML* keeper = id.empty() ? nullptr : root->Get<KGUIHTML>();
        GameObject* object = keeper ? keeper->Reuse(id) : nullptr;
        if (!object) {
            object = &UITools::AddChild(*root, std::string(id.empty() ? "gameobj" : id));
            if (keeper)
                keeper->Keep(id, *object);
            // Done only for a new object, since a reused one already has its box and sender.
            // Without a command the click goes to the root, as for a link; with one, the object
            // itself receives the command as the message.
            if (_hasboxcollider && _command.empty())
                MakeClickable(*object, Vector3::One(), *root, HtEngine::LinkFunctionName);
            else if (_hasboxcollider)
                MakeClickable(*object, Vector3::One(), *object, _command);
        }
        // Runs for reused objects too, as their parent, layer and rectangle may have changed since
        // the last draw.
        object->Transform().SetParent(&root->Transform(), false);
        object->SetLayer(root->Layer());
        object->Transform().SetLocalPosition(PositionOf(rect, -1));
        // The object is one unit wide and high, as is its click box, so the scale gives it the
        // size of the rectangle: 64 by 32 makes a box of 64 by 32.
        object->Transform().SetLocalScale({static_cast<float>(rect.Width), static_cast<float>(rect.Height), 1});
    }

private:
    std::string _command;
    bool _hasboxcollider;
};

}   // namespace

HtFontRef KGUIDevice::LoadFont(const HtFontStyle& style)
{
    // Looking up a new style adds an empty entry, which is filled through the reference. Equal
    // styles then share one font, and the asset is loaded once for each style.
    HtFontRef& font = fonts[style];
    if (!font)
        font = std::make_shared<KGUIFont>(style);
    return font;
}

std::shared_ptr<HtImage> KGUIDevice::LoadImageEx(std::string_view src, int fps, bool snap, int, int)
{
    // A later call with the same src gets the same object. That holds for an image whose atlas
    // failed to load too, so its warning isn't repeated at each call.
    if (const auto found = images.find(src); found != images.end())
        return found->second;
    if (EqualsIgnoringCase(src, "#time"))
        return images[std::string(src)] = std::make_shared<KGUIClock>(LoadFont({"code", 16}));
    return images[std::string(src)] = std::make_shared<KGUIImage>(src, fps, snap);
}

std::shared_ptr<HtGameObject> KGUIDevice::MakeGameObject(std::string_view command, bool hasBoxCollider,
                                                         std::string_view, std::string_view)
{
    return std::make_shared<KGUIGameObject>(command, hasBoxCollider);
}

void KGUIDevice::FillRect(const HtRect& rect, HtColor color, const std::any& userData)
{
    if (!m_whiteAtlas.Get())
        m_whiteAtlas = ComponentOf<UIAtlas>(Resources::Load("RichHtml/white"));
    // Loading is tried again at each fill while the atlas is missing, but the exchange lets the
    // warning through only the first time.
    if (!m_whiteAtlas.Get() && !std::exchange(m_isWhiteMissing, true))
        HtEngine::Log(HtLogLevel::Warning, "Could not load html image atlas from RichHtml/white:white");
    GameObject* root = RequireRoot(userData);
    if (!root)
        return;
    // At half its height it must still cover a row of the screen's pixels.
    const UIRoot* scaled = KGUIHTML::current.root.Get();
    // PixelSizeAdjustment is the number of units to a screen pixel. At 1.5 the least height is 3,
    // which the scale below halves to 1.5, just one pixel.
    const int leastHeight = Narrow<int>(std::ceil(2 * (scaled ? scaled->PixelSizeAdjustment() : 1)));
    auto& sprite = AddWidgetAt<UISprite>(*root, "fill", rect, 0, color);
    sprite.SetAtlas(m_whiteAtlas.Get());
    sprite.SetSpriteName("white");
    sprite.SetType(UISpriteType::Sliced);
    sprite.SetDimensions(std::max(rect.Width, 1), std::max(rect.Height, leastHeight));
    // Halves the drawn height around the middle of the rectangle, so a fill 10 high shows as 5.
    sprite.Transform().SetLocalScale({1, 0.5f, 1});
}

}   // namespace richtext
